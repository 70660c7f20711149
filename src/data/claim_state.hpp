// How far a player is with a reward. Messages have many ways to say so: whoever reads one turns it into this.
#pragma once

#include <cstdint>

enum class ClaimState
{
    Locked,      // something else comes first: a purchase, another day
    BelowTarget, // under way
    Claimable,
    Claimed
};

// For rewards that are earned by reaching a number.
[[nodiscard]] constexpr ClaimState claimState(std::int64_t have, std::int64_t need, bool claimed)
{
    return claimed ? ClaimState::Claimed : have >= need ? ClaimState::Claimable : ClaimState::BelowTarget;
}
