// How a cell looks, as plain data: what every kind of map object shows is decided here, and drawn by MapObj.
#pragma once

#include "data/map/cells.hpp"
#include "engine/base/colour.hpp"
#include "game/map_pictures.hpp"
#include "world/land/world_land.hpp"

class Session;

struct CellLook
{
    std::string_view overlay{}; // whose the tile is
    Colour overlayTint = WHITE;

    std::string icon{}; // the main picture
    Footing footing{};
    float iconScale = 1;
    std::optional<Colour> halo{}; // under a carriage: how good it is
    CellFigure figure{};          // who stands before the picture

    std::string flag{};
    bool shield = false;
    std::string_view mark{};   // an effect that hovers over it,
    std::string markPicture{}; // and what that surrounds
    std::vector<std::string_view> pins{};

    std::string name{};
    bool isOwn = false;
    std::optional<EndTime> protection{};
    std::optional<EndTime> abandonment{};
    std::optional<EndTime> work{}; // a bar

    // Nothing but bare terrain.
    [[nodiscard]] bool empty() const { return overlay.empty() && icon.empty() && pins.empty() && !work; }
};

[[nodiscard]] CellLook describeCell(const Session& session, const MapState& map, const MapCellData& cell);
