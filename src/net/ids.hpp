// What messages name, and the record or the tables too. An id that only the requests of one family name stands
// in its header in msg/.
#pragma once

#include "engine/base/id.hpp"

// Rows of the configuration.
using BuffListId = Id<struct BuffListRow>;
using BuffSaleId = Id<struct BuffSaleRow>;
using BuildingId = Id<struct BuildingRow>;
using CountryId = Id<struct CountryRow>;
using HeroId = Id<struct HeroRow>;
using ItemId = Id<struct ItemRow>;
using MarchSpeedId = Id<struct MarchSpeedRow>;
using SoldierId = Id<struct SoldierRow>;

// What the server names.
namespace thing {
struct Alliance;
struct Goods;
struct Mail;
struct March;
struct OceanWar;
struct Player;
struct Plot;
struct Rally;
struct Shop;
struct Stack;
} // namespace thing
using AllianceId = Id<thing::Alliance>;
using GoodsId = Id<thing::Goods>; // an offer of a shop
using MailId = Id<thing::Mail>;
using MarchId = Id<thing::March>;
using OceanWarId = Id<thing::OceanWar>;
using PlayerId = Id<thing::Player>;
using RallyId = Id<thing::Rally>;
using ShopId = Id<thing::Shop>;
using StackId = Id<thing::Stack>; // items of one kind in a bag

// Places.
using PlotId = Id<thing::Plot>;    // of the city: the code of its ground × 1000 + its number there
using FortId = Id<struct FortRow>; // x × 10000 + y
struct Tile                        // of a world map
{
    int x = 0;
    int y = 0;
    friend constexpr bool operator==(Tile, Tile) = default;
};
