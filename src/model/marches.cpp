// What the servers tell of all that moves on their maps.
#include "data/map/marches.hpp"

#include "data/config/march_speed.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

#include <cmath>

namespace {

using std::chrono::seconds;

Millis readMillis(const Json& value)
{
    return Millis(value.toInt());
}

template<class ThingId>
std::vector<ThingId> readIds(const Json& list)
{
    std::vector<ThingId> ids;
    for (const Json& id : list)
        ids.emplace_back(id.toInt());
    return ids;
}

std::vector<Tile> readWay(const Json& list)
{
    std::vector<Tile> way;
    for (const Json& point : list)
        way.push_back(readTile(point));
    return way;
}

MarchLine readLine(const Json& c, const Clock& clock)
{
    return {.id = MarchId(c["id"].toInt()),
            .ori = readTile(c["ox"], c["oy"]),
            .tag = readTile(c),
            .end = EndTime(clock, readMillis(c["countdown"]), readMillis(c["time"])),
            .revTime = clock.elapsed(),
            .speed = c["speed"].toNumber(),
            .uid = PlayerId(c["uid"].toInt()),
            .power = c["power"].toInt()};
}

// --- Armies ---

TroopLineData readArmy(const Json& c, const Clock& clock)
{
    TroopLineData line{readLine(c, clock)};
    line.status = MarchStatus(c["status"].toInt());
    line.army = readIds<SoldierId>(c["army"]);
    line.pro = c["pro"].toNumber();
    line.speed *= 1 + line.pro;
    return line;
}

void revTroopLineData(Session& session, const Content& c)
{
    const Clock& clock = session.device.clock;
    const auto wholeSeconds = [&c](std::string_view key) {
        return std::chrono::ceil<seconds>(readMillis(c[key]));
    };
    TroopLineData line = readArmy(c, clock);
    line.end = EndTime(clock, wholeSeconds("countdown"), wholeSeconds("time"));
    line.occ = MarchRelation(c["type"].toInt(MARCH_OTHER));
    line.name = c["name"].toText();
    line.shorName = c["shorName"].toText();
    line.familyName = c["familyName"].toText();
    line.hero = readIds<HeroId>(c["servants"]);
    line.armyType = ArmyType(c["armyType"].toInt(line.armyType));
    if (line.status == EXPED_STATE_COLLECTING)
        line.gathering = {.cTotalData = c["cTotalData"].toInt(),
                          .cData = c["cData"].toInt(),
                          .cSpeed = c["cSpeed"].toNumber(),
                          .aSpeed = c["aSpeed"].toNumber()};
    line.isAdd = c["isAdd"].toInt() == 1;
    line.archBookTime = readMillis(c["archBookTime"]);
    line.leader = c["leader"].toInt() > 0;
    take(c["gatherSpeedUpState"], line.gatherSpeedUpState);
    take(c["isLight"], line.isLight);
    take(c["teamUid"], line.teamUid);
    take(c["degree"], line.degree);
    take(c["slefType"], line.slefType);
    take(c["targetType"], line.targetType);
    storeLine(mapOf(session, c), std::move(line));
}

void revRemoveArmy(Session& session, const Content& c)
{
    removeLine(mapOf(session, c), MarchId(c["id"].toInt()));
}

void revRemoveArmyTable(Session& session, const Content& c)
{
    for (const MarchId id : readIds<MarchId>(c["ids"]))
        removeLine(mapOf(session, c), id);
}

// --- The god-generals' battle ---

void revgodGeneralData(Session& session, const Content& c)
{
    TroopLineData line = readArmy(c, session.device.clock);
    line.occ = MARCH_OWN;
    line.name = c["userName"].toText();
    line.hero = readIds<HeroId>(c["heros"]);
    storeLine(mapOf(session, c), std::move(line));
}

void storeParticipant(MapState& map, const Json& entry, const Clock& clock)
{
    constexpr double BATTLE_SPEED = 10;
    constexpr Millis CLASH = seconds(3); // the columns meet half way, and this much earlier
    TroopLineData line{readLine(entry, clock)};
    line.status = MarchStatus(entry["st"].toInt());
    line.speed = BATTLE_SPEED;
    const auto duration = [&entry, fights = line.status == GODGENERAL_FIGHT, CLASH](std::string_view key) {
        return std::max(Millis(0), readMillis(entry[key]) - (fights ? CLASH : Millis(0)));
    };
    line.end = EndTime(clock, duration("countDown"), duration("time"));
    if (line.status == GODGENERAL_FIGHT) {
        line.tag = {(line.ori.x + line.tag.x) / 2, (line.ori.y + line.tag.y) / 2};
        HeroFightTroopLineData column{line};
        column.occ = MARCH_GOD_BATTLE;
        map.get<MarchesPart>().heroFightTroopData.insert_or_assign(line.id, std::move(column));
    }
    line.occ = MarchRelation(entry["occ"].toInt(MARCH_OWN));
    line.army = readIds<SoldierId>(entry[entry["army"].size() > 0 ? "army" : "disableArmy"]);
    if (entry.has("totalTime"))
        line.teamTime = EndTime(clock, readMillis(entry["leftTime"]), readMillis(entry["totalTime"]));
    storeLine(map, std::move(line));
}

void revHeroFightTroopLineData(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    for (const Json& entry : c["list"]) {
        const auto status = MarchStatus(entry["st"].toInt());
        if (status == HERO_FIGHT_LINE_REMOVE || status == HERO_FIGHT_TEAM_NORMAL ||
            status == HERO_FIGHT_TEAM_SLEEP || status == HERO_FIGHT_TEAM_END) {
            const MarchId id(entry["id"].toInt());
            removeLine(map, id);
            map.get<MarchesPart>().heroFightTroopData.erase(id);
        } else {
            storeParticipant(map, entry, session.device.clock);
        }
    }
}

// Who has waited marches in his god-general's column from now on.
void heroFightBattle(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    std::vector<MarchId> waiting;
    for (const auto& [id, line] : map.get<MarchesPart>().troopData)
        if (line.status == HERO_FIGHT_LINE_WAIT && c["list"].at(0)["st"].toInt() == HERO_FIGHT_TEAM_FIGHT)
            waiting.push_back(id);
    for (const MarchId id : waiting)
        removeLine(map, id);
    revHeroFightTroopLineData(session, c);
}

void speedUp(Session& session, const Content& c)
{
    MapState& map = mapOf(session, c);
    const Clock& clock = session.device.clock;
    if (const TroopLineData* const known = findLine(map, MarchId(c["id"].toInt()))) {
        TroopLineData line = *known;
        line.end = EndTime(clock, readMillis(c["countDown"]), line.end.whole());
        line.revTime = clock.elapsed();
        line.quickReturn = MarchSpeedId(c["etcId"].toInt()) == QUICK_RETURN;
        storeLine(map, std::move(line));
    } else if (c.has("ox") && c.has("x")) { // without tiles it would be a line from nowhere
        storeParticipant(map, c, clock);
    }
}

// --- Troops of heroes ---

HeroTroopLineData readHeroTroop(const Json& c, const Clock& clock)
{
    HeroTroopLineData line{readLine(c, clock)};
    line.list = readWay(c["list"]);
    line.name = c["userName"].toText();
    line.shorName = c["fsName"].toText();
    line.familyName = c["fName"].toText();
    line.hero = readIds<HeroId>(c["heros"]);
    if (const std::int64_t action = c["opt"].toInt();
        action >= HERO_TROOP_ACTION_GOHOME && action <= HERO_TROOP_ACTION_REMOVE)
        line.status = HeroTroopAction(action);
    line.countdown = readMillis(c["countdown"]);
    line.flag = FlagId(c["flag"].toInt());
    if (c["archTime"].toInt() > 0)
        line.archTime = readMillis(c["archTime"]);
    return line;
}

void revHeroTroopLineData(Session& session, const Content& c)
{
    HeroTroopLineData line = readHeroTroop(c, session.device.clock);
    if (line.uid == session.user.lord.uid) {
        line.occ = MARCH_OWN;
        for (const HeroId id : line.hero)
            if (ServantData* const hero = session.user.get<HeroesPart>().find(id))
                hero->state = heroStateOf(line.status).value_or(hero->state);
    }
    auto& troops = mapOf(session, c).get<MarchesPart>().heroTroopData;
    if (line.status == HERO_TROOP_ACTION_REMOVE)
        troops.erase(line.id);
    else
        troops.insert_or_assign(line.id, line);
}

// The heroes of others only wander about near where they are said to be.
void letWander(HeroTroopLineData& line, Session& session)
{
    constexpr int WORTH_A_WALK = 10; // tiles
    const auto roll = [&session](int highest) {
        return std::uniform_int_distribution<int>(1, highest)(session.device.random);
    };
    line.tag = {line.tag.x - 4 + roll(8), line.tag.y - 2 + roll(4)};
    line.ori = {line.tag.x - 10 + roll(20), line.tag.y - 20 + roll(40)};
    const int tiles = int(std::ceil(std::hypot(line.tag.x - line.ori.x, line.tag.y - line.ori.y)));
    const bool walks = tiles > WORTH_A_WALK;
    line.status = walks ? HERO_TROOP_ACTION_MOVE : HERO_TROOP_ACTION_WAIT;
    line.end = EndTime(session.device.clock, walks ? seconds(2 * tiles) : seconds(30));
    line.speed = 50;
}

void revHeroTroopLineListData(Session& session, const Content& c)
{
    constexpr std::size_t ENOUGH = 5;
    auto& troops = mapOf(session, c).get<MarchesPart>().heroTroopData;
    if (troops.size() >= ENOUGH)
        return;
    for (const Json& entry : c["list"]) {
        HeroTroopLineData line = readHeroTroop(entry, session.device.clock);
        if (line.uid == session.user.lord.uid || troops.contains(line.id))
            continue;
        letWander(line, session);
        troops.emplace(line.id, line);
    }
}

const Handles marches({
    {MsgCode::WORLD_ARMY_DP, revTroopLineData},
    {MsgCode::MSG_TRADING_EXCHANGE, revTroopLineData},
    {MsgCode::WORLD_MAP_ARMY_REMOVE, revRemoveArmy},
    {MsgCode::WORLD_MAP_ARMY_REMOVE_TABLE, revRemoveArmyTable},
    {MsgCode::HERO_FIGHT_RALLY, revgodGeneralData},
    {MsgCode::HERO_FIGHT_WAR, heroFightBattle},
    {MsgCode::HERO_FIGHT_STATE_CHANGE, revHeroFightTroopLineData},
    {MsgCode::GODGENERAL_FIGHT_SPEED, speedUp},
    {MsgCode::GODGENERAL_HOME_SPEED, speedUp},
    {MsgCode::SERVANT_TROOP_STATE_CHANGE, revHeroTroopLineData},
    {MsgCode::SERVANT_PVE_OTHER_PLAYERS, revHeroTroopLineListData},
});

} // namespace
