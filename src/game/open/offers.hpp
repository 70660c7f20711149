// What a lord is offered or given.
#pragma once

#include "data/feature_buttons.hpp"
#include "data/player/recharge.hpp"
#include "engine/base/json.hpp"
#include "kit/opener.hpp"

// The welfare window on the page of that feature; OpenButtonID_None for any.
inline constinit Opener<OpenButtonID> openInitNewActivityWealView;
// The shop of diamonds and packages.
inline constinit Opener<> jumpToPackageShopView;
// Where material is exchanged for the items that special soldiers cost.
inline constinit Opener<> openCourageExchangeView;
// Buys a product for money.
inline constinit Opener<RechargeData> checkChooseIap;
// The window of one package, as the server describes it.
inline constinit Opener<Json> openPackageOffer;
