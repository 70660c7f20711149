#include "model/strongholds.hpp"

#include "model/map.hpp"

const std::map<std::int64_t, BastionData>& strongholds()
{
    return gameMap().lasting<BastionsPart>().bastionData;
}

const BastionData* strongholdAt(Tile tile)
{
    const auto found =
        std::ranges::find(strongholds(), tile, [](const auto& entry) { return entry.second.pos; });
    return found == strongholds().end() ? nullptr : &found->second;
}
