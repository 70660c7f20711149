// Buffs: rows of the table `buff` whose effects count among a lord's properties for a time. An item starts
// the one that its `useEffect` names, for the seconds of its `seeEffect`.
#pragma once

#include "data/config/buffs.hpp"
#include "realm/player.hpp"

namespace realm {

struct Buff
{
    const BuffRow* row = nullptr;
    Millis ends{0};
};

[[nodiscard]] std::vector<Buff> buffsOf(const Player& player);
// It adds to the time of one of its type, and ends one of another type that improves the same.
void startBuff(Player& player, BuffId id, Millis time);

// HOWMANYBUFFS_HAVEACTIVE: all that his display shows as running.
void tellRunning(const Player& player);

// A hook: what else runs for him, as entries with its id, kind and time.
struct Runs
{
    void (*write)(const Player&, std::vector<JsonWriter>& entries);
};

} // namespace realm
