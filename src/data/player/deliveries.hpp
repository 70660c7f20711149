// What coach and market hold for the lord.
#pragma once

#include "data/config/items.hpp"

struct DeliveriesPart
{
    ItemAmounts coachresdata; // what the coach gathers in an hour
    ItemAmounts resInfo;      // and what waits there, as last told
    ItemAmounts tradingRes;   // of finished trades
};
