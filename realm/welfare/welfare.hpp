// What the pages of the welfare window and the offers share. Their rewards are rows of activityStep, and what
// a lord has taken of them is noted as an activity's is.
#pragma once

#include "realm/activities/calendar.hpp"
#include "realm/buttons.hpp"

namespace realm::welfare {

// Column `type` of the products.
inline constexpr int CARD = 20, FUND = 21, FIRST_OFFER = 22, LIMITED_OFFER = 23, FESTIVAL_OFFER = 24,
                     WAR_OFFER = 25, RESOURCE_OFFER = 26, RETURN_OFFER = 27, DAILY_PACK = 28;

// Tasks open the window, the sign-in with the seven days, and the offers, one after the other.
[[nodiscard]] inline bool hasWindow(const Player& player)
{
    return hasEarned(player, OpenButtonID_Bonus);
}

inline void requireWindow(const Player& player)
{
    requireEarned(player, OpenButtonID_Bonus);
}

// The two lines of a pack's card, in which clients put a number in place of the bar.
[[nodiscard]] std::string diamondLine(const Player& reader);
[[nodiscard]] std::string worthLine(const Player& reader);

} // namespace realm::welfare
