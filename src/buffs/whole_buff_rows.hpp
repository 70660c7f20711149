// What the four tabs of the list of bonuses and penalties show of the server's answers.
#pragma once

#include "data/config/boosts.hpp"
#include "data/end_time.hpp"
#include "engine/base/json.hpp"

namespace buffs {

// What an alliance can switch on.
struct Activation
{
    bool usable = false;
    std::int64_t cost = 0; // in activity points
    bool cooling = false;  // while its row's time runs; else it is active
};

struct WholeBuffRow
{
    std::int64_t id = 0;
    std::string title;
    std::string desc;
    std::string picture;
    bool active = true;
    bool saysActive = false;
    bool unfolds = false;
    std::optional<EndTime> end{};
    std::optional<Activation> activation{};

    // From a list's record of an alliance's buff, or from the answer to its activation.
    void takePhase(const Json& record);
};

// In the order of the screen. What the tables lack is left out.
[[nodiscard]] std::vector<WholeBuffRow> readWholeBuffs(const Json& reply);

} // namespace buffs
