// Work that a building does for some time: construction, training, research, healing. It ends by itself, at
// once for diamonds, or by being called off. A building does one thing at a time. Each kind of work is a
// feature's own, which says what its end and its calling off bring:
//
//     .hooks = {WorkRules{WorkKind::Research, finishResearch, refundResearch}},
#pragma once

#include "realm/city/buildings.hpp"
#include "rules/price.hpp"

namespace realm {

struct Work
{
    PlotId plot;
    WorkKind kind{};
    std::int64_t subject = 0; // the row of what comes out of it
    Millis ends{0};
};

struct WorkRules
{
    WorkKind kind;
    void (*finish)(Player&, const Work&);
    void (*callOff)(Player&, const Work&);

    [[nodiscard]] int key() const { return int(kind); }
};

[[nodiscard]] std::vector<Work> workOf(const Player& player);
[[nodiscard]] std::optional<Work> workAt(const Player& player, PlotId plot);
// Refuses a plot that is busy.
void beginWork(const Player& player, const Work& work);
void moveEnd(const Player& player, Work work, Millis ends);
// At once, if there is any.
void finishWork(Player& player, PlotId plot);

} // namespace realm
