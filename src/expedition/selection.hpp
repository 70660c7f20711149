// Which of the soldiers at a march's start go along. No way of choosing exceeds the limit that it is given.
#pragma once

#include "data/config/troops.hpp"

#include <set>

namespace expedition {

class Selection
{
public:
    // Traps and ships are nobody's choice.
    Selection(const Config& config, const SoldierCounts& army, std::set<SoldierId> leftAtHome);

    // These stand there now. Who was chosen still goes, if he is left.
    void follow(const SoldierCounts& army);

    [[nodiscard]] const SoldierCounts& available() const { return available_; }
    [[nodiscard]] const SoldierCounts& chosen() const { return chosen_; } // also the kinds of which none go
    [[nodiscard]] std::int64_t total() const { return sumOf(chosen_); }
    [[nodiscard]] bool goes(SoldierId kind) const { return !leftAtHome_.contains(kind); }

    // More than none of a kind that was left at home takes it along again. A finger may pass the limit here.
    void choose(SoldierId kind, std::int64_t count);
    // Takes from that kind what is too much, and tells whether it had to.
    bool cutBack(SoldierId kind, std::int64_t limit);
    // Leaves a kind at home, or takes as many of it as still find room.
    void toggle(SoldierId kind, std::int64_t limit);

    // From the highest id down: as many as the limit allows, or only until their `carry` reaches that load.
    void fill(std::int64_t limit, std::int64_t load = 0);
    void clear();
    // The share of one of so many marches.
    void split(std::int64_t limit, std::int64_t marches);
    // The kinds that it doesn't name keep their counts, as far as they still find room.
    void apply(const SoldierCounts& preset, std::int64_t limit);
    // The lowest ids give way first.
    void trim(std::int64_t limit);

private:
    const Config& config_;
    SoldierCounts available_;
    SoldierCounts chosen_;
    std::set<SoldierId> leftAtHome_;
};

} // namespace expedition
