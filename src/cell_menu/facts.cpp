#include "cell_menu/facts.hpp"

#include "data/config/buildings.hpp"
#include "data/config/cross.hpp"
#include "data/map/building_type.hpp"
#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "model/alliance.hpp"
#include "model/city.hpp"
#include "model/feature_buttons.hpp"
#include "model/session.hpp"
#include "model/strongholds.hpp"

namespace cell_menu {
namespace {

bool isCityBorder(const MapState& map, Tile tile, bool captured)
{
    const Tile city = buildingTileOf(map, tile);
    const auto touches = [&map, captured](Tile part) { return isBorder(map, part, captured); };
    return touches(city) || std::ranges::any_of(getUnionCityNearCrood(city), touches);
}

void readCell(MapState& map, const MapCellData& cell, Facts& facts)
{
    const Clock& clock = session().device.clock;
    facts.owner = getOwnerData(map, cell);
    facts.event = getEventDataById(session().config, cell.eventId);
    facts.fort = getFortData(map, cell);
    facts.fortRow = GFortData(session().config, cell.getFortId());
    facts.stronghold = cell.stronghold ? strongholdAt(cell.crood) : nullptr;
    facts.state = getOccState(map, cell);
    facts.isProtected = cell.bHaveProtect(clock);
    facts.isGivenUp = facts.fort ? facts.fort->abandonTime && !facts.fort->abandonTime->over(clock)
                                 : cell.bHaveDroping() && !cell.gtime.over(clock);
    facts.cityBorder = facts.type() == POINT_CITY && isCityBorder(map, facts.tile, facts.captured);
}

} // namespace

PointType Facts::type() const
{
    return cell ? buildingType(cell->pointType) : POINT_NONE;
}

Facts factsOf(Tile tile)
{
    MapState& map = gameMap();
    Facts facts{.map = gameMapKind(),
                .tile = tile,
                .land = &getMapConfigData(session().config, map.get<MapFloor>(), tile),
                .cell = getMapCellData(map, tile),
                .centreLevel = townCentreLevel(),
                .captured = isCaptured(),
                .archOpen = isFeatureOpen(OpenButtonID_Arch),
                .news = newsOf(tile)};
    if (facts.cell)
        readCell(map, *facts.cell, facts);
    return facts;
}

} // namespace cell_menu
