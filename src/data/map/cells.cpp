#include "data/map/cells.hpp"

#include "data/map/building_type.hpp"
#include "data/map/footprints.hpp"
#include "data/map/forts.hpp"
#include "data/reading.hpp"
#include "data/tagged_name.hpp"
#include "engine/base/find.hpp"
#include "engine/base/json.hpp"
#include "engine/base/text.hpp"

namespace {

const StayingMarch* findStay(const MapState& map, Tile tile, MarchStatus status)
{
    const auto [first, last] = map.get<CellsPart>().stays.equal_range(map.grid.tile(tile));
    const auto found =
        std::find_if(first, last, [status](const auto& at) { return at.second.status == status; });
    return found == last ? nullptr : &found->second;
}

std::pair<PointType, std::vector<Tile>> baseOf(const MapCellData& cell)
{
    switch (cell.pointType) {
    case POINT_FORT:
        return {POINT_FBASE, getNearCrood(cell.crood)};
    case POINT_THRONE:
        return {POINT_TBASE, getThroneNearCrood(cell.crood)};
    case POINT_UNIONCITY:
        return {POINT_UNIONCITY_BASE, getUnionCityNearCrood(cell.crood)};
    case POINT_STORY_UNIONCITY:
        return {POINT_STORY_UNIONCITY_BASE, getUnionCityNearCrood(cell.crood)};
    default:
        return {POINT_NONE, {}};
    }
}

void storeOne(MapState& map, MapCellData cell)
{
    if (!map.grid.contains(cell.crood.x, cell.crood.y))
        return; // what stands at the rim reaches over it
    const TileId id = map.grid.tile(cell.crood);
    map.get<CellsPart>().mapCellDatas.insert_or_assign(id, std::move(cell));
}

} // namespace

void OverLordData::update(const Json& entry, const Clock& clock)
{
    name = entry["name"].toText(name);
    centerId = BuildingId(std::abs(entry["centerId"].toInt(centerId.number())));
    familyName = entry["familyName"].toText(familyName);
    shorName = entry["shorName"].toText(shorName);
    familyFlag = FlagId(entry["familyFlag"].toInt(familyFlag.number()));
    protectedType = ProtectedType(entry["protectedType"].toInt(int(protectedType)));
    if (entry.has("protectedTime"))
        protectedTime = endInSeconds(entry["protectedTime"], clock);
    cityDefense = entry["cityDefense"].toInt(cityDefense);
    cityMaxDefense = entry["cityMaxDefense"].toInt(cityMaxDefense);
    cityMasterName = entry["cityMasterName"].toText(cityMasterName);
    origin = entry["origin"].toInt(origin) == 1;
    isInCross = entry["isInCross"].toInt(isInCross) == 1;
}

std::string OverLordData::taggedName() const
{
    return ::taggedName(shorName, name);
}

FortId MapCellData::getFortId() const
{
    if (buildingType(pointType) != POINT_FORT)
        return {};
    const Tile fort = centerPos.value_or(crood);
    return fortAt(fort.x, fort.y);
}

const MapCellData* getMapCellData(const MapState& map, Tile tile)
{
    if (!map.grid.contains(tile.x, tile.y))
        return nullptr;
    return findIn(map.get<CellsPart>().mapCellDatas, map.grid.tile(tile));
}

const OverLordData* getOwnerData(const MapState& map, const MapCellData& cell)
{
    return findIn(map.get<CellsPart>().overLordDatas, cell.ownerId);
}

const OverLordData* getCrossThroneData(const MapState& map, const MapCellData& cell)
{
    return findIn(map.get<CellsPart>().throneDatas, FortId(cell.ownerId.number()));
}

const StayingMarch* bHaveArch(const MapState& map, Tile tile)
{
    return findStay(map, tile, EXPED_STATE_ARCHING);
}

const StayingMarch* bHaveStation(const MapState& map, Tile tile)
{
    const StayingMarch* const stationed = findStay(map, tile, EXPED_STATE_STATIONED);
    return stationed ? stationed : findStay(map, tile, THRONE_DEFEND);
}

const StayingMarch* bHaveCollecting(const MapState& map, Tile tile)
{
    return findStay(map, tile, EXPED_STATE_COLLECTING);
}

OccState getOccState(const MapState& map, const MapCellData& cell)
{
    const FortData* const fort = getFortData(map, cell);
    if (!fort || !fort->famdata)
        return cell.occState;
    return fort->famdata->mine ? OCC_STATE_ALLIED : OCC_STATE_HOSTILE;
}

Tile buildingTileOf(const MapState& map, Tile tile)
{
    const MapCellData* const cell = getMapCellData(map, tile);
    if (!cell)
        return tile;
    if (cell->pointType == POINT_CBASE)
        for (const Tile near : getNearCrood(tile)) {
            const MapCellData* const city = getMapCellData(map, near);
            if (city && city->pointType == POINT_CITY && city->ownerId == cell->ownerId)
                return near;
        }
    return cell->centerPos.value_or(tile);
}

void storeCell(MapState& map, MapCellData cell)
{
    if (!map.grid.contains(cell.crood.x, cell.crood.y))
        return;
    const auto [baseType, baseTiles] = baseOf(cell);
    for (const Tile tile : baseTiles)
        storeOne(map, {.crood = tile,
                       .pointType = baseType,
                       .ownerId = cell.ownerId,
                       .occState = cell.occState,
                       .centerPos = cell.crood,
                       .eventId = cell.eventId,
                       .etime = cell.etime,
                       .eventData = cell.eventData,
                       .buildingId = cell.buildingId});
    storeOne(map, std::move(cell));
}
