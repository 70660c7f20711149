// The shops, as the servers number them in requests and answers.
#pragma once

#include "net/ids.hpp"

inline constexpr ShopId GETMORESHOP_TYPE{1}; // behind the plus beside an item
inline constexpr ShopId VIPSHOP_TYPE{2};
inline constexpr ShopId POWERSHOP_TYPE{3}; // energy
inline constexpr ShopId ALLIANCESHOP_TYPE{4};
inline constexpr ShopId ARMY_ADD_TYPE{5};           // larger marches
inline constexpr ShopId HORN_SHOP_TYPE{8};          // for the tower's research
inline constexpr ShopId GOLD_SHOP_VIEW_MYSTERY{10}; // bargains
inline constexpr ShopId FARMERSHOP_TYPE{11};        // workers
inline constexpr ShopId NORMALSHOP_TYPE{12};        // at fair prices
inline constexpr ShopId GOLD_SHOP_VIEW_BLACK{13};   // the black market
inline constexpr ShopId PRESTIGE_SHOP_TYPE{14};
inline constexpr ShopId HERO_FIGHTSHOP{15}; // of the god-generals' battle
inline constexpr ShopId SEAWAR_SHOP{16};
inline constexpr ShopId CITY_MOVESHOP{17};
inline constexpr ShopId VIP_NEWSHOP_TYPE{18};   // packs
inline constexpr ShopId ZHONGQIU_SHOP_TYPE{19}; // of the mid-autumn festival
inline constexpr ShopId HEROSOUL_SHOP_TYPE{20};
inline constexpr ShopId MATERIAL_EXCHANGE{21};  // only in the table of offers
inline constexpr ShopId EXCHANGE_SHOP_TYPE{61}; // for recruitment points; the number of its activity
