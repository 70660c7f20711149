// A save of any earlier version is brought up to this one, step by step, and its lords get what is new.
#pragma once

#include "realm/player.hpp"

namespace realm {

// A hook: a table for what ends with the connections. It is new at each start, and nobody waits for the disk.
struct PassingTable
{
    const char* definition; // "name (column …)"
};

// Takes the steps that the save lacks, all or none. Returns why not; a newer save stays as it is.
[[nodiscard]] std::string upgradeSave(Database& db);

// Runs each feature's `found` that hasn't run for this lord.
void foundFeatures(Player& player);

} // namespace realm
