#include "model/map.hpp"

#include "data/config/map.hpp"
#include "data/map/building_type.hpp"
#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "data/map/forts.hpp"
#include "data/map/marches.hpp"
#include "model/session.hpp"

namespace {

struct Maps
{
    MapState home{HOME_GRID};
    MapState cross{CROSS_GRID};
    MapState story{HOME_GRID};
    MapKind shown = MapKind::Home;
    int showings = 0; // the next scene is made before the last one ends
};

const MapCellData* findHeroTaskSet(const MapState& map)
{
    for (const auto& [id, cell] : map.get<CellsPart>().mapCellDatas)
        if (cell.pointType == POINT_HERO_TASK_SET)
            return &cell;
    return nullptr;
}

} // namespace

MapState& mapOf(Session& session, MapKind kind)
{
    Maps& maps = session.part<Maps>();
    if (kind == MapKind::Story)
        return maps.story;
    return kind == MapKind::Cross ? maps.cross : maps.home;
}

MapKind mapKindOf(const Content& message)
{
    return message.from() == Server::Cross ? MapKind::Cross : MapKind::Home;
}

MapState& mapOf(Session& session, const Content& message)
{
    return mapOf(session, mapKindOf(message));
}

MapKind gameMapKind()
{
    return session().part<Maps>().shown;
}

MapState& gameMap()
{
    return mapOf(session(), gameMapKind());
}

Scoped showGameMap(Session& session, MapKind kind)
{
    const auto show = [](Session& of, MapKind which) {
        of.part<Maps>().shown = which;
        of.crossMapShown = which == MapKind::Cross;
    };
    show(session, kind);
    return Scoped([show, weak = Weak<Session>(&session), mine = ++session.part<Maps>().showings] {
        if (weak && weak->part<Maps>().showings == mine)
            show(*weak, MapKind::Home);
    });
}

void initFortData(Session& session)
{
    FortsPart& forts = mapOf(session, MapKind::Home).get<FortsPart>();
    for (const FortRow& row : session.config.all<FortRow>())
        forts.add(row.id);
}

void initUnionCity(MapState& map, Tile centre)
{
    storeCell(map,
              {.crood = centre, .pointType = POINT_UNIONCITY, .buildingId = map.grid.tile(centre).number()});
}

std::optional<Tile> getUnionCityData(const MapState& map, Tile tile)
{
    const MapCellData* const cell = getMapCellData(map, tile);
    if (!cell || buildingType(cell->pointType) != POINT_UNIONCITY)
        return {};
    return cell->centerPos.value_or(tile);
}

void placeHeroTaskSet(MapState& map, Tile tile, std::int64_t building)
{
    if (!findHeroTaskSet(map))
        storeCell(map, {.crood = tile, .pointType = POINT_HERO_TASK_SET, .buildingId = building});
}

void removeHeroTaskSet(MapState& map)
{
    if (const MapCellData* const cell = findHeroTaskSet(map))
        map.get<CellsPart>().mapCellDatas.erase(map.grid.tile(cell->crood));
}

const OverLordData* getUserLordData()
{
    return getOwnerData(gameMap(), {.crood = {}, .ownerId = session().user.lord.uid});
}

const TroopLineData* ownCaravan()
{
    for (const TroopLineData* const line : linesOf(mapOf(session(), MapKind::Home), session().user.lord.uid))
        if (line->isTrade())
            return line;
    return nullptr;
}

bool isBorder(const MapState& map, Tile tile, bool captive)
{
    return std::ranges::any_of(getNearCrood(tile), [&map, captive](Tile near) {
        const MapCellData* const cell = getMapCellData(map, near);
        const OccState state = cell ? getOccState(map, *cell) : OCC_STATE_NONE;
        return state == OCC_STATE_OWN ||
               (!captive && (state == OCC_STATE_ALLIED || state == OCC_STATE_CAPTIVE));
    });
}

bool isGrid(const MapState& map, Tile tile)
{
    const auto isOwnLand = [&map](Tile at) {
        const MapCellData* const cell = getMapCellData(map, at);
        return cell && cell->pointType == POINT_NORMAL && cell->occState == OCC_STATE_OWN;
    };
    return isOwnLand(tile) && std::ranges::all_of(getUnionCityNearCrood(tile), isOwnLand) &&
           isWallState(map.get<MapFloor>(), tile);
}
