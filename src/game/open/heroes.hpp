// The lord's heroes.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

#include <functional>
#include <vector>

inline constinit Opener<> showServantInfoView;

enum class HeroJump
{
    NONE,
    SUMMON,
    SERVANTLEVELUP,
    SERVANTSTAGEUP
};
// The same screen with that hero selected, and a pointer at the button for that, or at "Level up" where a
// promotion needs that first. Without a hero: one for whom it can be done, or who lacks least for a
// promotion.
inline constinit Opener<HeroId, HeroJump> openHero;

// Where heroes are summoned.
inline constinit Opener<> openDrawCard;

// The player picks one of these own heroes. The call comes only then; it must check that its screen still
// stands.
inline constinit Opener<std::vector<HeroId>, std::function<void(HeroId)>> showSelectView;
