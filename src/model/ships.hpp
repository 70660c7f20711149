// The player's ship, and what the dock does for it.
#pragma once

#include "data/config/ocean.hpp"
#include "data/end_time.hpp"

struct ShipData
{
    SoldierId shipId; // none while he has no ship; see findShip
    PlotId bid;       // its dock
    int shipState = 0;
    bool maxHP = false;

    [[nodiscard]] bool exists() const { return shipId && shipState > 0; }
};

struct ShipJob
{
    PlotId bid;
    SoldierId defId;
    bool isRepair = false;
    EndTime end;
};

struct ShipsPart
{
    ShipData shipData;
    std::optional<ShipJob> produceShipData; // one at a time
};
[[nodiscard]] const ShipsPart& ships();
// nullptr while he has none.
[[nodiscard]] const ShipRow* ownShip();
