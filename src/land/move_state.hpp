// What the lord's city could do about a tile of the shown map.
#pragma once

#include "net/ids.hpp"

namespace land {

enum class MoveState
{
    Enable,        // a normal move, or one after the alliance
    Disable,       // it lacks four plain tiles of his own
    IsAllianceNow, // the tile's ring is below the alliance's
    IsHigh,        // nobody's land: an advanced move
    LandQuelity,   // too rich, while the alliance moves
    Ishuan,        // in the alliance's square, but in a ring that the server may refuse
    LandWall       // a road or the map's edge is near
};
[[nodiscard]] MoveState moveStateAt(Tile tile);

// The alliance is moving, and the tile lies in its square.
[[nodiscard]] bool isInAllianceMove(Tile tile);

} // namespace land
