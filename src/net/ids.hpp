// What the messages of several families name. An id that only one family names stands in its header in msg/.
#pragma once

#include "engine/base/id.hpp"

// Rows of the configuration.
using BuffListId = Id<struct BuffListRow>;
using BuildingId = Id<struct BuildingRow>;
using CountryId = Id<struct CountryRow>;
using HeroId = Id<struct HeroRow>;
using ItemId = Id<struct ItemRow>;
using MarchSpeedId = Id<struct MarchSpeedRow>;
using SoldierId = Id<struct SoldierRow>;

// What the server names.
namespace thing {
struct Alliance;
struct Mail;
struct March;
struct Player;
struct Plot;
struct Stack;
} // namespace thing
using AllianceId = Id<thing::Alliance>;
using MailId = Id<thing::Mail>;
using MarchId = Id<thing::March>;
using PlayerId = Id<thing::Player>;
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
