#include "land/strongholds.hpp"

#include "data/config/buildings.hpp"
#include "data/map/floor.hpp"
#include "model/city.hpp"
#include "model/map.hpp"
#include "model/session.hpp"

namespace land {

std::string strongholdCountText()
{
    return concat('(', strongholds().size(), '/', townCentre() ? allowedBuildings(*townCentre(), "city") : 0,
                  ')');
}

const LandRow& landAt(Tile tile)
{
    return getMapConfigData(session().config, gameMap().get<MapFloor>(), tile);
}

} // namespace land
