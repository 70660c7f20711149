// What happens to the player's data, for those who show it or report it. Whoever changes the data raises
// these and knows no screen: `session.signals.raise(ItemsReceived{items})`.
#pragma once

#include "data/config/items.hpp"
#include "data/stock.hpp"

#include <string>

struct ShortNews // floats by as a tip
{
    std::string text;
};
struct ItemsReceived // worth a show of their own
{
    ItemAmounts items;
};
struct StackUsedUp // a stack of the bag is gone
{
    ItemId item;
};
struct StockReceived // all four resources at once
{
    Stock amount;
};
struct LevelReached
{
    enum Of : int
    {
        Lord,
        Vip
    };
    Of of = Lord;
    int level = 0;
};
// What publishing channels want to know of a lord, as they number it.
struct LordReported
{
    enum Reason : int
    {
        Created = 1,
        Entered = 2,
        LevelChanged = 3,
        Renamed = 4
    };
    Reason reason = Entered;
};
