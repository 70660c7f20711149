// What screens ask of the lord's alliance.
#pragma once

#include "data/player/alliance.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "rules/alliance.hpp"

// The lord has left, been expelled or seen it dissolved: features drop what they know of it.
struct AllianceLeft
{};

[[nodiscard]] inline AlliancePart& ownAlliance()
{
    return session().user.get<AlliancePart>();
}
[[nodiscard]] inline bool hasAlliance()
{
    return session().user.home.familyUid.number() > 0;
}
// Both of these in the world that is shown.
[[nodiscard]] inline bool isCaptured()
{
    return gameMap().lasting<CaptivePart>().isCaptured();
}
[[nodiscard]] inline const AllianceConvergeHint& rallyHint()
{
    return session().crossMapShown ? ownAlliance().crossConvergeHint : ownAlliance().allianceConvergeHint;
}
[[nodiscard]] Degree ownDegree();
[[nodiscard]] inline bool hasRight(AllianceRight right)
{
    return hasRight(ownDegree(), right);
}

// Of the reply to FAMILY_MEMBER_ESC.
[[nodiscard]] bool hasLeftAlliance(const Json& reply);
