// The forts on the map: their guards and walls, how they are stormed and given up. What holding one brings
// stands in alliance/forts.hpp.
#pragma once

#include "data/config/troops.hpp"
#include "data/map/forts.hpp"
#include "realm/alliance/forts.hpp"

namespace realm::forts {

struct Fort
{
    const FortRow* row = nullptr; // never null
    std::int64_t holder = 0;      // an alliance
    int waves = 0;                // of guards, that are left
    std::int64_t defense = 0;     // the same of its walls
    Millis mendedAt{0};           // both are whole again then
    Millis protectedUntil{0};
    Millis abandonedAt{0}; // 0 unless it is being given up
    bool wasTaken = false; // ever

    [[nodiscard]] Tile tile() const { return {row->x, row->y}; }
    [[nodiscard]] FortWorldState stateAt(Millis now) const;
};

[[nodiscard]] Fort fortOf(const World& world, const FortRow& row);
// Refuses where none stands.
[[nodiscard]] Fort fortNamedBy(const World& world, const Json& place);
// Saves all but its holder, and tells who sees it.
void keepAndTell(World& world, const Fort& fort);

// The share of their defence that the guards of a ring have lost with those who have fallen.
[[nodiscard]] double weakeningOf(const World& world, int ring);

// Those soldiers have more power than its next wave of guards, if one is left.
[[nodiscard]] bool outweighsWave(const World& world, const Fort& fort, const SoldierCounts& soldiers);

// WORLD_FORTRESS_FAMILY_INIT: who holds each fort of the world.
void tellHolders(const Player& viewer);

// A hook: a feature's members of a fort, in a block of the map and among its holders.
struct InEntry
{
    void (*write)(const Player& viewer, const FortRow&, JsonWriter& entry);
};

// A hook that throws its Refusal while no fort may be attacked.
struct MayAttack
{
    void (*check)(const Player&);
};

} // namespace realm::forts
