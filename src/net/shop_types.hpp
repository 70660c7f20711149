// The shops, as the servers number them in requests and answers.
#pragma once

enum ShopType
{
    GETMORESHOP_TYPE = 1, // behind the plus beside an item
    VIPSHOP_TYPE = 2,
    POWERSHOP_TYPE = 3, // energy
    ALLIANCESHOP_TYPE = 4,
    ARMY_ADD_TYPE = 5,    // larger marches
    FARMERSHOP_TYPE = 11, // workers
    NORMALSHOP_TYPE = 12, // at fair prices
    HERO_FIGHTSHOP = 15,  // of the god-generals' battle
    SEAWAR_SHOP = 16,
    CITY_MOVESHOP = 17,
    VIP_NEWSHOP_TYPE = 18,   // packs
    ZHONGQIU_SHOP_TYPE = 19, // of the mid-autumn festival
    HEROSOUL_SHOP_TYPE = 20
};
