#include "land/strongholds.hpp"

#include "data/config/buildings.hpp"
#include "data/map/floor.hpp"
#include "model/map.hpp"
#include "model/session.hpp"

namespace land {

const std::map<std::int64_t, BastionData>& strongholds()
{
    return gameMap().lasting<BastionsPart>().bastionData;
}

const BastionData* strongholdAt(Tile tile)
{
    for (const auto& [id, stronghold] : strongholds())
        if (stronghold.pos == tile)
            return &stronghold;
    return nullptr;
}

std::string strongholdCountText()
{
    const Config& config = session().config;
    const BuildIngData* const centre = session().user.city.centerBuild(config);
    return concat('(', strongholds().size(), '/',
                  centre ? allowedBuildings(config[centre->defid], "city") : 0, ')');
}

const LandRow& landAt(Tile tile)
{
    return getMapConfigData(session().config, gameMap().get<MapFloor>(), tile);
}

} // namespace land
