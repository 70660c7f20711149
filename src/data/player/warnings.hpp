// The marches of others that are on their way to the lord's city and land.
#pragma once

#include "data/end_time.hpp"
#include "engine/base/json.hpp"

struct WarningData
{
    enum class Kind
    {
        Attack,
        Scout,
        Rally
    };
    WarningData() = default;
    WarningData(const Json& c, const Clock& clock);

    std::int64_t uid = 0;
    std::string name;   // of the attacker
    std::string family; // and of their alliance, if any
    Millis time{0};     // when it set out, on the server's clock
    int ox = 0;         // from where
    int oy = 0;
    int x = 0; // to where
    int y = 0;
    Kind status = Kind::Attack;
    bool city = false; // else it goes for land
    EndTime arrival;
};

struct WarningsPart // of each map: `gameMap().lasting<WarningsPart>()`
{
    std::vector<WarningData> warningList; // the soonest first

    // Takes the place of an earlier one with its uid.
    void add(WarningData warning, const Clock& clock);
    void remove(std::int64_t uid);
};
