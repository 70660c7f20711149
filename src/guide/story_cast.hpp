// Who fights in the battle story.
#pragma once

#include "data/config/heroes.hpp"
#include "data/config/troops.hpp"

namespace guide {

inline constexpr HeroId STORY_HERO{202}; // a knight errant, who rides on afterwards
inline constexpr int STORY_HERO_STAGE = 7;
inline constexpr int STORY_HERO_LEVEL = 100;
inline constexpr HeroId HENCHMEN[]{HeroId(504), HeroId(107)}; // the baron's
inline constexpr std::int64_t STORY_ARMY = 874;
inline constexpr SoldierId GUARDS{110};
inline constexpr SoldierId RAIDERS[]{SoldierId(101), SoldierId(201), SoldierId(301)};

} // namespace guide
