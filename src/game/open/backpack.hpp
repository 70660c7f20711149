// The lord's backpack, and what is done with its items.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// On the tab of the items.
inline constinit Opener<> openBackpackView;
// With a hand that points at that item.
inline constinit Opener<ItemId> openBackpackAt;
// On the tab of archaeology's finds.
inline constinit Opener<> openBackpackMaterials;
// What the lord chose there last, in his record.
struct ChosenInBackpack
{
    StackId uid;
};

// Asks how many of a stack to use, and uses them.
inline constinit Opener<StackId> openItemUse;

// Speed-up items for whatever that building is busy with; and for the recruiting at a fort.
inline constinit Opener<PlotId> openSpeedUp;
inline constinit Opener<> openRecruitSpeedUp;

// --- Where items lead that other features have a use for ---
inline constinit Opener<> openGoldShopView;      // the hall of the shops
inline constinit Opener<> openConvergeView;      // the rallies
inline constinit Opener<> openMoveCityInfo;      // how a city is moved
inline constinit Opener<> openAdditionEquipView; // enhancing gear
