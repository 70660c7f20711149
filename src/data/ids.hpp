// The ids that only the data knows; those that requests name stand in net/ids.hpp.
#pragma once

#include "net/ids.hpp"

// Rows that other tables name all over the game. Any other id stands beside its row.
using TaskId = Id<struct TaskRow>;
using TechId = Id<struct TechRow>;

// Places of a world map.
namespace thing {
struct Tile;
struct Segment;
} // namespace thing
using TileId = Id<thing::Tile>;       // x + y × the width of its map
using SegmentId = Id<thing::Segment>; // a road between two tiles
