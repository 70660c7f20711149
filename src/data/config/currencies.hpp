// What rewards and prices name as items although it never lies in the bag. The four resources and diamonds
// stand in items.hpp.
#pragma once

#include "data/ids.hpp"

inline constexpr ItemId EXP_GET{9006};
inline constexpr ItemId ENERGY{9007};        // a lord's stamina
inline constexpr ItemId SUMMON_POINTS{9010}; // from drawing heroes
inline constexpr ItemId CONTRIBUTION{9012};  // to an alliance
inline constexpr ItemId PRESTIGE{9016};      // among the city-states
inline constexpr ItemId SACRED_EMBLEM{9018}; // from the god-generals' battles
inline constexpr ItemId SILVER_COIN{9019};   // from the ocean war
inline constexpr ItemId MOON_CAKE{9033};     // of the mid-autumn festival
inline constexpr ItemId HERO_SOUL{649};      // from heroes' fragments
inline constexpr ItemId SETTLERS{68};        // workers who stay for good, and are seen in the city only
