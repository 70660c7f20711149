// The pages of the welfare window, 800 × 556. Each is made when its reply has come.
#pragma once

#include "data/player/recharge.hpp"
#include "kit/screen.hpp"

namespace welfare {

using Page = std::unique_ptr<Screen>;

[[nodiscard]] Page makeSignIn(const Json& reply);
[[nodiscard]] Page makeSevenDays(const Json& reply);
[[nodiscard]] Page makeFestivalDays(const Json& reply);
[[nodiscard]] Page makeHolidayDays(const Json& reply);
[[nodiscard]] Page makeCards(const Json& reply);
[[nodiscard]] Page makeFund(const Json& reply);
[[nodiscard]] Page makeRechargeGifts(const Json& reply);
[[nodiscard]] Page makeVipTogether(const Json& reply);

// The `select` of a request for cards.
inline constexpr int MONTH_TAB = 1, WEEK_TAB = 2, HALF_MONTH_TAB = 3;
// A card of that tab can be collected today.
[[nodiscard]] bool cardWaits(int tab);

} // namespace welfare
