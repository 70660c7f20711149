// Who works where. Workers live in the town centre and in houses, or are hired for a time; they go nowhere
// unless their lord sends them.
#pragma once

#include "realm/city/buildings.hpp"

namespace realm {

struct Workers
{
    int owned = 0;
    int busy = 0;
    [[nodiscard]] int idle() const { return owned - busy; }
};
[[nodiscard]] Workers workersOf(const Player& player);

// Refuses to take more than are idle.
void requireIdle(const Player& player, int more);
// Refuses a number that the place can't have, or the city can't spare; otherwise returns it.
[[nodiscard]] int requireStaff(const Player& player, const Staff& before, std::int64_t wanted);

// When hired workers have gone, those who are missing leave their places: first where work only slows down.
void recallSurplus(const Player& player);
// For set-ups: every building gets its fewest, as far as there are idle ones.
void sendIdleWorkers(const Player& player);

} // namespace realm
