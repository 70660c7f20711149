// Who fights in the battle story.
#pragma once

#include "data/config/heroes.hpp"
#include "data/config/troops.hpp"

namespace guide {

inline constexpr HeroId STORY_HERO{202}; // a knight errant, who rides on afterwards
inline constexpr std::int64_t STORY_ARMY = 874;
inline constexpr SoldierId GUARDS{110};
inline constexpr SoldierId RAIDERS[]{SoldierId(101), SoldierId(201), SoldierId(301)};

} // namespace guide
