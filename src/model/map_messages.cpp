// What the servers tell of their maps: blocks and single cells with their lords, forts and the roads between
// them, strongholds.
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "data/player/warnings.hpp"
#include "engine/base/find.hpp"
#include "model/domain.hpp"
#include "model/map.hpp"
#include "model/reconnect.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "rules/march_time.hpp"

namespace {

FortId fortOf(const Json& entry)
{
    const Tile tile = readTile(entry);
    return fortAt(tile.x, tile.y);
}

FortData* findFort(MapState& map, FortId id)
{
    return findIn(map.get<FortsPart>().fortDatas, id);
}

// --- Cells ---

std::optional<BossData> readBoss(const Json& entry, const Clock& clock)
{
    if (!entry.has("bossId") || !entry.has("bossTime") || !entry.has("bossHp"))
        return {};
    return BossData{.bossId = BossId(entry["bossId"].toInt()),
                    .bossTime = endInMillis(entry["bossTime"], clock),
                    .bossHp = entry["bossHp"].toInt(),
                    .bossType = int(entry["bossType"].toInt()),
                    .bossun = entry["bossUn"].toText(),
                    .newType = entry["isMagicGod"].toBool()};
}

CellStronghold readStronghold(const Json& entry, const Clock& clock)
{
    return {.strongHoldId = entry["strongHoldId"].toInt(),
            .strongHoldLv = int(entry["strongHoldLv"].toInt()),
            .strongHoldtime = endInSeconds(entry["strongHoldtime"], clock),
            .strongHoldName = entry["strongHoldName"].toText(),
            .strongHoldNew = entry["strongHoldNew"].toBool(),
            .strongHoldDef = entry["strongHoldDef"].toInt()};
}

// `owner` holds the lord's fields: a group of a block, or the entry itself.
MapCellData readCell(const Json& entry, PointType type, const Json& owner, const Clock& clock)
{
    MapCellData cell{.crood = readTile(entry),
                     .pointType = type,
                     .ownerId = PlayerId(owner["uid"].toInt()),
                     .occState = OccState(entry["state"].toInt()),
                     .origin = entry["origin"].toInt() == 1,
                     .cityMasterName = entry["cityMasterName"].toText(),
                     .masterCamp = entry["masterCamp"].toText()};
    if (type == POINT_THRONE || cell.origin) {
        cell.ownerId = PlayerId(fortOf(entry).number() * (type == POINT_THRONE ? 1 : -1));
        return cell;
    }
    cell.eventId = MapEventId(entry["eventId"].toInt());
    cell.etime = endInMillis(entry["etime"], clock);
    cell.eventData = entry["data"].toInt();
    if (entry.has("carriageState"))
        cell.carriageState = int(entry["carriageState"].toInt());
    if (entry.has("time") && entry.has("pstatus")) {
        cell.pstatus = LandStatus(entry["pstatus"].toInt());
        cell.gtime = endInSeconds(entry["time"], clock);
    }
    if (const Tile road = readTile(entry["px"], entry["py"]); road != NO_TILE)
        cell.postPos = road;
    for (const Json& buff : owner["buffs"])
        cell.buffs.push_back({buff["id"].toInt(), endInMillis(buff["tm"], clock)});
    if (type == POINT_NORMAL)
        cell.boss = readBoss(entry, clock);
    if (type == POINT_STRONG_HOLD)
        cell.stronghold = readStronghold(entry, clock);
    return cell;
}

// The server knows nothing of what heroes' tasks have put on the map.
bool belongsToHeroes(const MapState& map, Tile tile)
{
    const MapCellData* const cell = getMapCellData(map, tile);
    return cell && cell->buildingId != 0;
}

void takeCell(MapState& map, const Json& entry, const Json& owner, const Clock& clock)
{
    if (!belongsToHeroes(map, readTile(entry)))
        storeCell(map, readCell(entry, PointType(entry["type"].toInt()), owner, clock));
}

void takeLord(MapState& map, const Json& group, const Clock& clock)
{
    CellsPart& cells = map.get<CellsPart>();
    const auto store = [&clock](OverLordData& lord, const Json& entry) {
        lord = {};
        lord.uid = PlayerId(entry["uid"].toInt());
        lord.update(entry, clock);
    };
    const Json first = group["list"].at(0);
    if (group.has("name") && group["uid"].toInt() != 0)
        store(cells.overLordDatas[PlayerId(group["uid"].toInt())], group);
    else if (first["origin"].toInt() == 1 && first["type"].toInt() == POINT_CITY)
        store(cells.overLordDatas[PlayerId(-fortOf(first).number())], first);
    else if (first["type"].toInt() == POINT_THRONE)
        store(cells.throneDatas[fortOf(first)], first);
}

void takeHolder(FortData& fort, const Json& entry, const Clock& clock)
{
    fort.famdata.reset();
    fort.familyFlag = {};
    fort.abandonTime.reset();
    if (!entry.has("name"))
        return;
    fort.famdata = {entry["name"].toText(), entry["mine"].toInt() == 1};
    take(entry["familyFlag"], fort.familyFlag);
    fort.familyDegree = int(entry["familyDegree"].toInt());
    fort.appointName = entry["appointName"].toText();
    if (const Millis left(entry["abandonTime"].toInt()); left > 0ms)
        fort.abandonTime = EndTime(clock, left);
}

void takeDefence(FortData& fort, const Json& entry, const Clock& clock)
{
    fort.oType = FortWorldState(entry["type"].toInt());
    fort.dtime = endInMillis(entry["countDown"], clock);
    take(entry["defense"], fort.defense);
    take(entry["srcDefense"], fort.srcDefense);
    take(entry["npc"], fort.npc);
    take(entry["srcNpc"], fort.srcNpc);
}

void fortressFamilyUpdate(Session& session, const Content& c)
{
    FortData* const fort = findFort(mapOf(session, c), fortOf(c));
    if (!fort)
        return;
    if (c.has("name"))
        fort->famdata = {c["name"].toText(), c["mine"].toInt() == 1};
    takeDefence(*fort, c, session.device.clock);
}

void fortressExperUpdate(Session& session, const Content& c)
{
    if (FortData* const fort = findFort(mapOf(session, c), fortOf(c)))
        fort->start = c["st"].toInt() == 1;
}

void updateFortDatas(Session& session, const Content& c)
{
    for (const Json entry : c["list"])
        if (FortData* const fort = findFort(mapOf(session, c), fortOf(entry));
            fort && entry["mine"].toInt() == 1) {
            fort->occ = 1;
            fort->appointName = entry["appointName"].toText();
        }
}

void takeFort(FortData& fort, const Json& entry, const Clock& clock)
{
    takeHolder(fort, entry, clock);
    if (entry.has("act")) {
        fort.fortState = entry["act"].toInt() == 1;
        fort.armyNum = entry["snum"].toInt();
        fort.godState = entry.has("st") ? std::optional(MarchStatus(entry["st"].toInt())) : std::nullopt;
        if (entry.has("time"))
            fort.ActTime = endInMillis(entry["time"], clock);
    }
    takeDefence(fort, entry, clock);
    fort.start = entry["start"].toInt() == 1;
    fort.firstOccupy = entry["firstOccupy"].toInt() == 1;
}

// Whoever scrolls for long would collect the whole world. What is far comes again with its block.
void clearnNormalCells(MapState& map, Tile centre, std::int64_t most)
{
    constexpr int KEPT_AROUND = 30;
    auto& cells = map.get<CellsPart>().mapCellDatas;
    if (std::ssize(cells) <= most)
        return;
    std::erase_if(cells, [centre](const auto& entry) {
        const MapCellData& cell = entry.second;
        return cell.pointType == POINT_NORMAL && cell.occState != OCC_STATE_OWN &&
               std::max(std::abs(cell.crood.x - centre.x), std::abs(cell.crood.y - centre.y)) > KEPT_AROUND;
    });
}

void worldMapView(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    const Clock& clock = session.device.clock;
    if (c.has("max_cell_nums") && c.has("x") && c.has("y"))
        clearnNormalCells(map, readTile(c), c["max_cell_nums"].toInt());
    for (const Json& group : c["list"]) {
        takeLord(map, group, clock);
        for (const Json& entry : group["list"])
            takeCell(map, entry, group, clock);
    }
    for (const Json& dot : c["mini"])
        if (dot.at(2).toInt() == FORTRESS_TAG)
            storeCell(map, {.crood = readTile(dot.at(0), dot.at(1)), .pointType = POINT_FORT});
    for (const Json& entry : c["flist"]) {
        storeCell(map, readCell(entry, POINT_FORT, entry, clock));
        if (FortData* const fort = findFort(map, fortOf(entry)))
            takeFort(*fort, entry, clock);
    }
}

void worldPoint(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    const Clock& clock = session.device.clock;
    CellsPart& cells = map.get<CellsPart>();
    const PlayerId uid(c["uid"].toInt());
    if (auto* const lord = findIn(cells.overLordDatas, uid))
        lord->update(c, clock);
    if (auto* const throne = findIn(cells.throneDatas, fortOf(c));
        throne && c["type"].toInt() == POINT_THRONE)
        throne->update(c, clock);
    takeCell(map, c, c, clock);
    if (c["type"].toInt() == POINT_CITY && uid == session.user.lord.uid)
        takeDomain(session, c);
}

void removeData(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    if (getMapCellData(map, readTile(c)))
        map.get<CellsPart>().mapCellDatas.erase(map.grid.tile(readTile(c)));
}

void unionCityList(Session& session, const Content& c)
{
    for (const Json& entry : c["list"])
        initUnionCity(mapOf(session, c), readTile(entry));
}

// --- Roads ---

void setSegment(MapState& map, Tile from, Tile to, bool connected, Tile home)
{
    const double dis = getMarchDis(home, {(from.x + to.x) / 2, (from.y + to.y) / 2});
    map.lasting<RoadsPart>().lineSegmentDatas[segmentBetween(map.grid.tile(from), map.grid.tile(to))] = {
        connected, dis};
}

// A road is laid from one end only, so that a neighbour who isn't held doesn't close it again.
void layRoads(MapState& map, FortData& fort, Tile at, Tile home)
{
    if (fort.occ == 1)
        fort.resetDirGroups();
    const auto within = [&map](int coordinate) { return std::clamp(coordinate, 0, map.grid.width() - 1); };
    for (const Tile step : std::vector(fort.dirGroups)) {
        const Tile end{within(at.x + step.x * STEP_SEG), within(at.y + step.y * STEP_SEG)};
        setSegment(map, at, end, fort.occ == 1, home);
        if (FortData* const neighbour = findFort(map, fortAt(end.x, end.y)))
            neighbour->removeDirGroups(step);
    }
}

// From the lord's relay post to its fort.
void layPostRoad(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    const Tile from = readTile(c["post"].at(0));
    const Tile to = readTile(c["post"].at(1));
    if (map.grid.contains(from.x, from.y) && map.grid.contains(to.x, to.y))
        setSegment(map, from, to, true, domainOf(session, c).city());
}

void updateRoadState(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    const Tile home = domainOf(session, c).city();
    for (const Json& entry : c["list"])
        if (FortData* const fort = findFort(map, fortOf(entry))) {
            fort->occ = int(entry["occ"].toInt());
            layRoads(map, *fort, readTile(entry), home);
        }
    layPostRoad(session, c);
}

// --- Strongholds, and what else the lord has out there ---

void takeBastion(Session& session, const Content& c, const Json& entry)
{
    if (const BastionData bastion(entry, session.device.clock); bastion.id != 0)
        mapOf(session, c).lasting<BastionsPart>().bastionData[bastion.id] = bastion;
}

void updatastrongHoldList(Session& session, const Content& c)
{
    for (const Json& entry : c["list"])
        takeBastion(session, c, entry);
}

void revBastionDelete(Session& session, const Content& c)
{
    mapOf(session, c).lasting<BastionsPart>().bastionData.erase(c["strongHoldId"].toInt());
}

WorldPart& worldOf(Session& session)
{
    return session.user.get<WorldPart>();
}

void takeRims(Session& session, const Content& c)
{
    take(c["step"], worldOf(session).fortRimState);
    mapOf(session, MapKind::Home).get<MapFloor>().setOpenRims(worldOf(session).fortRimState);
}

// His city's label follows.
void renameLord(Session& session, const Content& c)
{
    auto& lords = mapOf(session, MapKind::Home).get<CellsPart>().overLordDatas;
    if (auto* const lord = findIn(lords, session.user.lord.uid))
        take(c["name"], lord->name);
}

template<class Part>
Part& lastingAtHome(Session& session)
{
    return mapOf(session, MapKind::Home).lasting<Part>();
}

// But a fallen city stays one until its server says that it is free.
const ForgottenOnReconnect lasting(lastingAtHome<WarningsPart>, lastingAtHome<BastionsPart>,
                                   lastingAtHome<RoadsPart>);

void setBuildAttackFire(Session& session, const Content& lost)
{
    if (!lost["win"].toBool() && readTile(lost) == session.user.home.city())
        worldOf(session).cityBurns = EndTime(session.device.clock, 10min);
}

const Handles maps({
    {MsgCode::WORLD_MAP_VIEW, worldMapView},
    {MsgCode::WORLD_POINT, worldPoint},
    {MsgCode::MSG_WORLD_REMOVE, removeData},
    {MsgCode::SERVANT_PVE_GET_UNIONCITY_LIST, unionCityList},
    {MsgCode::WORLD_FORTRESS_INIT, layPostRoad},
    {MsgCode::WORLD_FORTRESS_UPDATE, updateRoadState},
    {MsgCode::WORLD_FORTRESS_FAMILY_UPDATE, fortressFamilyUpdate},
    {MsgCode::WORLD_FORT_HERO_OPEN, fortressExperUpdate},
    {MsgCode::FAMILY_FORT_LIST, updateFortDatas},
    {MsgCode::WORLD_STRONG_HOLD_LIST, updatastrongHoldList},
    {MsgCode::WORLD_STRONG_HOLD_UPDATE, [](Session& s, const Content& c) { takeBastion(s, c, c); }},
    {MsgCode::WORLD_STRONG_HOLD_REMOVE, revBastionDelete},
    {MsgCode::WORLD_MAP_DP_TRADINGPOST, [](Session& s, const Content& c) { worldOf(s).stage = readTile(c); }},
    {MsgCode::FORT_RIM_STATE, atHome<takeRims>},
    {MsgCode::LORD_RENAME, renameLord},
    {MsgCode::ATTACKEDFAILED_SHOWFIR, setBuildAttackFire},
});

} // namespace
