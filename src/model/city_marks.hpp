// Which buildings are new to the player. The device remembers it: 0 not there yet, 1 new, 2 seen.
#pragma once

#include "data/settings_keys.hpp"
#include "model/session.hpp"

inline constexpr std::int64_t MARK_NEW = 1;
inline constexpr std::int64_t MARK_SEEN = 2;
inline constexpr int PAGE_OF_BUILD_BUTTON = 0; // the pages of the shop are counted from 1

// Marks what the buildings that stand now have opened, with its page in the shop and the way there.
void flushNewBuildings(Session& session);
