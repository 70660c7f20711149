// All that the menu reads of a tile, gathered once when it opens. The records are those of the shown map, so
// nobody keeps this beyond that moment.
#pragma once

#include "data/config/map.hpp"
#include "data/map/forts.hpp"
#include "game/cell_actions.hpp"

namespace cell_menu {

struct Facts
{
    MapKind map = MapKind::Home;
    Tile tile{};
    const LandRow* land = nullptr;     // never null
    const MapCellData* cell = nullptr; // this and the following: null where there is none
    const OverLordData* owner = nullptr;
    const MapEventRow* event = nullptr;
    const FortData* fort = nullptr;
    const FortRow* fortRow = nullptr;
    const BastionData* stronghold = nullptr; // only one of the player's
    OccState state = OCC_STATE_NONE;
    bool isProtected = false;
    bool isGivenUp = false;
    bool fortRank = false;   // the ranks of its trial have just come
    bool cityBorder = false; // a city that touches the player's land

    // Of the player.
    int centreLevel = 0;
    bool captured = false;
    bool archOpen = false;
    CellNews news{};

    // A base tile counts as its building.
    [[nodiscard]] PointType type() const;
    [[nodiscard]] bool isOwnFort() const { return fort && fort->famdata && fort->famdata->mine; }
};

[[nodiscard]] Facts factsOf(Tile tile);

} // namespace cell_menu
