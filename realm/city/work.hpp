// Work that a building does for some time: construction, training, research, healing. It ends by itself, at
// once for diamonds, or by being called off. A building does one thing at a time. Each kind of work is a
// feature's own, which says what its end and its calling off bring:
//
//     .hooks = {WorkRules{WorkKind::Research, finishResearch, refundResearch}},
//
// It begins with the time that the present workers need. From then on, more or fewer of them change its end,
// and too few halt it, whatever its kind.
#pragma once

#include "realm/city/buildings.hpp"
#include "rules/price.hpp"
#include "rules/work.hpp"

namespace realm {

struct Work
{
    PlotId plot;
    WorkKind kind{};
    std::int64_t subject = 0; // the row of what comes out of it
    Millis ends{0};
    Millis whole{0};                // at the present pace; by default from its beginning until `ends`
    std::optional<Millis> halted{}; // since when it stands still

    [[nodiscard]] Millis left(Millis now) const { return std::max(Millis(0), ends - halted.value_or(now)); }
};

struct WorkRules
{
    WorkKind kind;
    void (*finish)(Player&, const Work&);
    void (*callOff)(Player&, const Work&);
    // Its new times, for a kind whose clients want others than `countdown` (left) and `time` (whole).
    void (*describe)(const Player&, const Work&, JsonWriter& entry) = nullptr;

    [[nodiscard]] int key() const { return int(kind); }
};

[[nodiscard]] std::vector<Work> workOf(const Player& player);
[[nodiscard]] std::optional<Work> workAt(const Player& player, PlotId plot);
// Refuses a plot that is busy, and a building's own work while it has too few workers.
void beginWork(const Player& player, Work work);
// For speed-ups and help: tells the new times, or finishes it.
void shorten(Player& player, Work work, Millis time);
// Those who do it were `before`, and are `count` now.
Work retime(const Player& player, Work work, const Staff& before, int count);
// An entry of CITY_BUILDING_FARMERCHANGE: who does it, and how long it takes them.
[[nodiscard]] JsonWriter describeTimes(const Player& player, const Work& work);
// At once, if there is any.
void finishWork(Player& player, PlotId plot);

} // namespace realm
