// Ids as types of their own: a plot can't be taken for a soldier, and an id of a table row finds its row.
#pragma once

#include <compare>
#include <cstdint>

template<class Thing>
class Id
{
public:
    constexpr Id() = default; // names nothing
    constexpr explicit Id(std::int64_t number) : number_(number) {}

    [[nodiscard]] constexpr std::int64_t number() const { return number_; }
    [[nodiscard]] constexpr explicit operator bool() const { return number_ != 0; }
    friend constexpr auto operator<=>(Id, Id) = default;

private:
    std::int64_t number_ = 0;
};

// Rows that requests and other tables name all over the game. Any other id stands beside its row.
using BuildingId = Id<struct BuildingRow>;
using CountryId = Id<struct CountryRow>;
using HeroId = Id<struct HeroRow>;
using ItemId = Id<struct ItemRow>;
using SoldierId = Id<struct SoldierRow>;
using TaskId = Id<struct TaskRow>;
using TechId = Id<struct TechRow>;

// What the server names.
namespace thing {
struct Alliance;
struct Mail;
struct March;
struct Player;
struct Stack;
struct Plot;
struct Tile;
struct Segment;
} // namespace thing
using AllianceId = Id<thing::Alliance>;
using MailId = Id<thing::Mail>;
using MarchId = Id<thing::March>;
using PlayerId = Id<thing::Player>;
using StackId = Id<thing::Stack>; // items of one kind in a bag

// Places.
using PlotId = Id<thing::Plot>;       // of the city: the code of its ground × 1000 + its number there
using TileId = Id<thing::Tile>;       // x + y × the width of its map
using FortId = Id<struct FortRow>;    // x × 10000 + y
using SegmentId = Id<thing::Segment>; // a road between two tiles
