#include "model/ocean.hpp"

#include "data/player/army.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

#include <algorithm>
#include <cmath>

namespace {

OceanManger& storeOf(Session& session)
{
    return session.user.get<OceanManger>();
}

OceanLineData readLine(Session& session, const Json& line)
{
    const OceanManger& war = storeOf(session);
    return {.id = MarchId(line["id"].toInt()),
            .uid = PlayerId(line["uid"].toInt()),
            .ncId = OceanWarId(line["navyCopyId"].toInt(war.ncId.number())),
            .seaAreaId = SeaAreaId(line["seaAreaId"].toInt()),
            .tagSeaAreaId = SeaAreaId(line["targetSeaAreaId"].toInt()),
            .shipId = SoldierId(line["shipId"].toInt()),
            .status = FleetState(int(line["state"].toInt())),
            .ori = readTile(line["ox"], line["oy"]),
            .tag = readTile(line),
            .end = EndTime(session.device.clock, readTime(line["countdown"]), readTime(line["time"])),
            .pro = war.speed > 0 ? war.extSpeedPct / war.speed : 0};
}

OceanBattleResult readResult(const Json& result)
{
    return {.uid = PlayerId(result["uid"].toInt()),
            .name = result["name"].toText(),
            .groupId = ForceId(result["groupId"].toInt()),
            .strongholdId = ShipNpcId(result["strongholdId"].toInt()),
            .isWin = result["isWin"].toInt() > 0};
}

void record(OceanManger& war, OceanRecord entry)
{
    war.resultData.push_back(std::move(entry));
    if (war.resultData.size() > OceanManger::MOST_RECORDS)
        war.resultData.pop_front();
}

void storeForce(OceanManger& war, const Json& force)
{
    const ForceId id(force["groupId"].toInt());
    war.forceData[id] = {id, force["groupName"].toText(), int(force["color"].toInt()),
                         force["score"].toInt()};
    for (const Json share : force["list"])
        war.areaOccupyData[SeaAreaId(share["seaAreaId"].toInt())][id] = share["occupancy"].toNumber();
}

void initOceanData(Session& session, const Content& c)
{
    OceanManger& war = storeOf(session);
    war.clearData();
    take(c["ncId"], war.ncId);
    take(c["groupId"], war.groupId);
    take(c["hp"], war.curHp);
    take(c["allHp"], war.hp);
    take(c["speed"], war.speed);
    take(c["extSpeedPct"], war.extSpeedPct);
    war.entered = c["entered"].isBool() ? c["entered"].toBool() : c["entered"].isNumber();
    war.countdown = EndTime(session.device.clock, readTime(c["countdown"]));
    for (const Json line : c["lineData"])
        war.oceanLineData.push_back(readLine(session, line));
    for (const Json entry : c["groupData"]) {
        const OceanMember member{PlayerId(entry["uid"].toInt()), entry["name"].toText(),
                                 SeaAreaId(entry["seaAreaId"].toInt()), SoldierId(entry["shipId"].toInt())};
        war.groupData[member.uid] = member;
        if (member.uid == session.user.lord.uid)
            war.curOceanId = member.seaAreaId;
    }
    for (const Json force : c["list"])
        storeForce(war, force);
    for (const Json result : c["nlist"])
        record(war, readResult(result));
}

// --- Lines ---

void moveTo(OceanManger& war, SeaAreaId area)
{
    if (std::exchange(war.curOceanId, area) != area)
        war.pointOccupyData.clear();
}

void followLine(OceanManger& war, const OceanLineData& line)
{
    if (line.status == SHIP_STATE_BATTLE_RETURNING)
        return;
    if (&line == war.fleet())
        moveTo(war, line.seaAreaId);
    if (!line.isStopped())
        record(war, line);
}

auto lineOf(OceanManger& war, const Content& c)
{
    return std::ranges::find(war.oceanLineData, MarchId(c["id"].toInt()), &OceanLineData::id);
}

void addLineData(Session& session, OceanManger& war, const Content& c)
{
    const OceanLineData line = readLine(session, c);
    std::vector<OceanLineData>& lines = war.oceanLineData;
    std::erase_if(lines, [&line](const OceanLineData& known) { return known.id == line.id; });
    followLine(war, *lines.insert(isReinforc(line.status) ? lines.end() : lines.begin(), line));
}

void updateLine(Session& session, OceanManger& war, const Content& c)
{
    if (const auto line = lineOf(war, c); line != war.oceanLineData.end())
        followLine(war, *line = readLine(session, c));
}

void deleteLine(Session&, OceanManger& war, const Content& c)
{
    const auto line = lineOf(war, c);
    if (line == war.oceanLineData.end())
        return;
    if (&*line == war.fleet()) {
        moveTo(war, {});
        if (auto* const own = findIn(war.groupData, line->uid))
            own->seaAreaId = {};
    }
    war.oceanLineData.erase(line);
}

void updateLineTime(Session& session, OceanManger& war, const Content& c)
{
    if (const auto line = lineOf(war, c); line != war.oceanLineData.end())
        line->end = EndTime(session.device.clock, readTime(c["countdown"]), line->end.whole());
}

void updateMember(Session&, OceanManger& war, const Content& c)
{
    auto* const member = findIn(war.groupData, PlayerId(c["uid"].toInt()));
    if (!member)
        return;
    const bool leaves = c["state"].toInt() == SHIP_STATE_RETURNING;
    member->seaAreaId = SeaAreaId(leaves ? 0 : c["seaAreaId"].toInt());
    take(c["shipId"], member->shipId);
}

// --- Strongholds and forces ---

void storePoints(Session& session, OceanManger& war, const Content& c)
{
    take(c["seaAreaId"], war.curOceanId);
    war.pointOccupyData.clear();
    for (const Json entry : c["list"])
        war.pointOccupyData[ShipNpcId(entry["stonId"].toInt())] = {
            entry["hp"].toNumber(), ForceId(entry["group"].toInt()),
            EndTime(session.device.clock, readTime(entry["protectionTime"]))};
}

void changeHands(Session& session, OceanManger& war, const Content& c)
{
    const SeaAreaId area(c["seaAreaId"].toInt());
    const ForceId winner(c["groupId"].toInt());
    const bool ruled = war.rulerOf(area) == war.groupId;
    std::map<ForceId, double>& shares = war.areaOccupyData[area];
    if (auto* const loser = findIn(shares, ForceId(c["oldGroupId"].toInt()))) {
        const std::size_t all = session.config[area].defenders.size();
        *loser = occupancyOf(std::llround(*loser * double(all)) - 1, all);
    }
    shares[winner] = c["occupancy"].toNumber();
    if (const bool rules = war.rulerOf(area) == war.groupId; rules != ruled)
        session.signals.raise(DominionChanged{area, rules});
}

void storeResult(Session& session, OceanManger& war, const Content& c)
{
    const OceanBattleResult result = readResult(c);
    if (auto* const live = findIn(war.pointOccupyData, result.strongholdId)) {
        take(c["hp"], live->hp);
        if (result.isWin)
            live->group = result.groupId;
    }
    if (result.uid == session.user.lord.uid)
        take(c["ownHp"], war.curHp);
    record(war, result);
    if (result.isWin)
        changeHands(session, war, c);
}

void storeScore(Session&, OceanManger& war, const Content& c)
{
    if (auto* const force = findIn(war.forceData, ForceId(c["groupId"].toInt())))
        take(c["score"], force->score);
}

void storeCountdown(Session& session, OceanManger& war, const Content& c)
{
    war.countdown = EndTime(session.device.clock, readTime(c["countdown"]));
}

// Who has left the sea still hears of it; his next entry tells him all.
template<auto HANDLE>
void inWar(Session& session, const Content& c)
{
    if (OceanManger& war = storeOf(session); war.ncId)
        HANDLE(session, war, c);
}

const Handles oceanWar({
    {MsgCode::MSG_OCEAN_WAR_INFO, initOceanData},
    {MsgCode::MSG_OCEAN_WAR_ADD_LINE, inWar<addLineData>},
    {MsgCode::MSG_OCEAN_WAR_UPDATE_LINE, inWar<updateLine>},
    {MsgCode::MSG_OCEAN_WAR_DELETE_LINE, inWar<deleteLine>},
    {MsgCode::MSG_OCEAN_WAR_SPEED_UP, inWar<updateLineTime>},
    {MsgCode::MSG_OCEAN_WAR_RETURN_SPEED_UP, inWar<updateLineTime>},
    {MsgCode::MSG_OCEAN_WAR_UPDATE_LINE_OTHER, inWar<updateMember>},
    {MsgCode::MSG_OCEAN_WAR_AREA_POINTS, inWar<storePoints>},
    {MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT, inWar<storeResult>},
    {MsgCode::MSG_OCEAN_WAR_FORCE_SCORE, inWar<storeScore>},
    {MsgCode::MSG_OCEAN_WAR_SCORE_COUNTDOWN, inWar<storeCountdown>},
});

std::string wordsOf(const Config& config, const OceanLineData& line)
{
    const ShipNpcRow* const stronghold = seaStrongholdAt(config, line.tag);
    switch (line.status) {
    case SHIP_STATE_RETURNING:
        return std::string(tr("OCEAN_WAR_HINT_LEAVE"));
    case SHIP_STATE_TRANSFERING:
        return std::string(tr("OCEAN_WAR_HINT_ENTER"));
    case SHIP_STATE_MOVING:
        return tr("OCEAN_WAR_HINT_MOVE", config[line.tagSeaAreaId].name);
    case SHIP_STATE_BATTLEING:
        return stronghold ? tr("OCEAN_WAR_HINT_BATTLE", stronghold->name) : "";
    case SHIP_STATE_REINFORCING:
        return stronghold ? tr("OCEAN_WAR_HINT_REINFORC", stronghold->name) : "";
    default:
        return {};
    }
}

} // namespace

OceanManger& oceanManger()
{
    return storeOf(session());
}

std::string_view areaColor(int color)
{
    constexpr std::string_view COLOURS[] = {"sea-neutral", "sea-red", "sea-green", "sea-blue", "sea-yellow"};
    return COLOURS[color > 0 && color < std::ssize(COLOURS) ? color : 0];
}

std::string_view OceanLineData::icon() const
{
    switch (status) {
    case SHIP_STATE_TRANSFERING:
        return "icon/ship-transfer";
    case SHIP_STATE_MOVING:
    case SHIP_STATE_BATTLEING:
        return "icon/ship-moving";
    case SHIP_STATE_REINFORCING:
        return "icon/ship-reinforcing";
    case SHIP_STATE_RETURNING:
    case SHIP_STATE_BATTLE_RETURNING:
        return "icon/ship-returning";
    default:
        return "icon/ship-standing";
    }
}

std::vector<Tile> OceanLineData::route(const Config& config) const
{
    std::vector<Tile> points;
    if (status == SHIP_STATE_MOVING)
        points = getPathByOceanId(config, seaAreaId, tagSeaAreaId);
    return points.empty() ? std::vector{ori, tag} : points;
}

const OceanLineData* OceanManger::fleet() const
{
    if (oceanLineData.empty())
        return nullptr;
    const OceanLineData& first = oceanLineData.front();
    return first.shipId && !isReinforc(first.status) ? &first : nullptr;
}

const OceanLineData* OceanManger::findLine(MarchId id) const
{
    const auto line = std::ranges::find(oceanLineData, id, &OceanLineData::id);
    return line == oceanLineData.end() ? nullptr : &*line;
}

std::vector<OceanForce> OceanManger::setInfoMsg(SeaAreaId area) const
{
    const auto* const shares = findIn(areaOccupyData, area);
    std::vector<OceanForce> rows;
    for (const auto& [id, force] : forceData) {
        rows.push_back(force);
        if (shares && shares->contains(id))
            rows.back().occupy = shares->at(id);
    }
    std::ranges::stable_sort(rows, std::greater(), &OceanForce::occupy);
    return rows;
}

ForceId OceanManger::rulerOf(SeaAreaId area) const
{
    const std::vector<OceanForce> rows = setInfoMsg(area);
    return !rows.empty() && rows.front().occupy >= SHARE_THAT_RULES ? rows.front().groupId : ForceId();
}

std::string OceanManger::setResultMsg(const Config& config, const OceanRecord& entry) const
{
    if (const auto* const line = std::get_if<OceanLineData>(&entry))
        return wordsOf(config, *line);
    const OceanBattleResult& result = std::get<OceanBattleResult>(entry);
    const auto* const known = findIn(forceData, result.groupId);
    const std::string force = known ? known->groupName : "";
    const std::string& stronghold = config[result.strongholdId].name;
    return result.isWin ? tr("OCEAN_TEXT_RESULT_WIN", force, result.name, stronghold)
                        : tr("OCEAN_TEXT_RESULT_LOSE", force, result.name, stronghold);
}
