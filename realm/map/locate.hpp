// A client asks where something can be done. What no feature looks for is nowhere.
#pragma once

#include "net/crood_types.hpp"
#include "realm/map/cells.hpp"
#include "realm/player.hpp"

namespace realm {

struct Located
{
    Tile tile;
    bool hasTool = true;
};

// A hook for one kind of place.
struct Locates
{
    CroodType type;
    std::optional<Located> (*find)(const Player&, std::int64_t param);

    [[nodiscard]] std::int64_t key() const { return type; }
};

} // namespace realm
