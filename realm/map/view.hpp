// What a connection sees of its map: the tiles around the place that it asked for last. A client forgets
// nothing by itself, so the realm also notes what it was sent, until it loads a map anew.
#pragma once

#include "realm/map/cells.hpp"

namespace realm {

inline constexpr int VIEW_REACH = 12;

// Nothing before the first block.
[[nodiscard]] std::optional<Area> viewOf(const Player& player);
// The connections that see a tile.
[[nodiscard]] std::vector<Player> watchersOf(World& world, Place place);
// Tells them how it is now. The cells call it for their own changes, a feature for what its hooks write.
void showCell(World& world, Place place);
// The whole view again, as when the lord's alliance has changed.
void showView(const Player& player);

// A hook: what a feature knows of a kind of point besides what its cell holds.
struct Site
{
    PointType type;
    void (*tell)(const Player& viewer, const Cell& cell, JsonWriter& entry);
    int map = HOME_MAP;
    OccState (*stateFor)(const Player& viewer, const Cell& cell) = nullptr; // where no lord holds it

    [[nodiscard]] int key() const { return keyOf(type, map); }
};

// A hook: a feature's members of a lord as the map shows him, such as his shield or his alliance's flag.
// After a change: showCell(world, {homeOf(lord)}).
struct LordOnMap
{
    void (*tell)(const Player& lord, JsonWriter& entry);
};

// A hook: what follows the block of a view, such as the marches in it.
struct InView
{
    void (*tell)(const Player& viewer, Area view);
};

} // namespace realm
