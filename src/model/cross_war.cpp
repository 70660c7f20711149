#include "model/cross_war.hpp"

#include "data/config/cross.hpp"
#include "data/player/army.hpp"
#include "data/player/cross_bonus.hpp"
#include "model/domain.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "rules/marches.hpp"

#include <limits>

namespace {

CrossWarPart& warOf(Session& session)
{
    return session.user.get<CrossWarPart>();
}

// --- The lord over there ---

void enter(Session& session, const Content& c)
{
    mapOf(session, c).forgetLasting();
    takeDomain(session, c);
    CrossPlacePart& place = session.user.get<CrossPlacePart>();
    place.Maxlansize = int(c["maxLansize"].toInt());
    place.officeDegree = int(c["deg"].toInt());
    place.throne_plot.clear();
    for (const Json throne : c["ts"])
        place.throne_plot.push_back({readTile(throne), throne["my"].toInt() == 1});
}

void setMarkKing(Session& session, const Content& c)
{
    auto& mark = session.user.get<CrossPlacePart>().markKingPos;
    mark.reset();
    if (c.has("x") && c.has("y"))
        mark = CrossPlacePart::KingsMark{readTile(c["ox"], c["oy"]), readTile(c)};
}

void takeBonus(Session& session, const Content& c)
{
    auto& bonus = session.user.get<CrossBonusPart>().propertyValue_Server;
    bonus.clear();
    for (const Json entry : c["list"])
        if (entry["name"].isText())
            take(entry["value"], bonus[entry["name"].toText()]);
    reckonMarchLimit(session);
}

// --- Rounds, ranks and results ---

void OpenCrossThron(Session& session, const Content& c)
{
    CrossWarPart& war = warOf(session);
    war.OpenThrone = c["op"].toInt() == 1;
    war.OpenCrossThroneTime.clear();
    for (const Json entry : c["list"])
        war.OpenCrossThroneTime[int(entry["id"].toInt())] = {
            CrossPhase(entry["st"].toInt()), endInMillis(entry["time"], session.device.clock)};
}

void takeRounds(Session& session, const Content& c)
{
    std::vector<Cross_PolicyData>& rounds = warOf(session).Cross_PolicyData_Military;
    rounds.clear();
    for (const Json entry : c["list"])
        rounds.push_back({.id = int(entry["id"].toInt()),
                          .name = entry["name"].toText(),
                          .des = entry["des"].toText(),
                          .status = CrossPhase(entry["status"].toInt()),
                          .Time = endInMillis(entry["time"], session.device.clock),
                          .ExtOut = entry["ext"].toInt() == 1});
}

void takeScores(Session& session, const Content& c)
{
    std::vector<CrossScoreRank>& ranks = warOf(session).scoreRank;
    ranks.clear();
    for (const Json entry : c["list"]) {
        const Json item = entry["item"];
        ranks.push_back({PlayerId(item.at(0).toInt()), item.at(1).toInt(), item.at(2).toText(),
                         item.at(3).toText(), item.at(4).toText(), int(item.at(5).toInt())});
    }
}

void takeRankList(Session& session, const Content& c)
{
    if (c["typeId"].toInt() == CROSS_SCORE_RANK && c["list"].size() > 0)
        takeScores(session, c);
}

void setThroneOccupy(Session& session, const Content& c)
{
    warOf(session).Cross_Throne_Occupy = {c["mstShortName"].toText(), c["mstName"].toText(),
                                          c["shortName"].toText(), c["name"].toText(), c["win"].toInt() != 0};
}

void setThroneEnd(Session& session, const Content& c)
{
    CrossWarPart& war = warOf(session);
    war.Cross_Throne_End.clear();
    for (const Json entry : c["list"])
        war.Cross_Throne_End.push_back({entry["id"].toInt(), entry["sn"].toText(), entry["nm"].toText(),
                                        entry["sc"].toInt(), entry["mstSn"].toText(),
                                        entry["mstNm"].toText()});
    war.CrossSeverRank.clear(); // both are of other rounds now
    war.CrossSeverLastRank.clear();
}

const Handles crossWar({
    {MsgCode::MSG_CROSS_PLAYER_ENTRY, enter},
    {MsgCode::MAP_MARK_KING, setMarkKing},
    {MsgCode::ROLE_PROPERTY_UPDATE_SERVER, takeBonus},
    {MsgCode::CROSS_SEVER_STATUS, OpenCrossThron},
    {MsgCode::CROSS_SEVER_PROMOTION_LIST, takeRounds},
    {MsgCode::CROSS_SEVER_FIGHT_RECORD,
     [](Session& s, const Content& c) { warOf(s).CrossSeverRank = readServerRanks(c["list"]); }},
    {MsgCode::CROSS_SEVER_SCORE_RANK, takeScores},
    {MsgCode::WORLD_RANK_LIST, takeRankList},
    {MsgCode::CROSS_THRONE_OCCUPY, setThroneOccupy},
    {MsgCode::CROSS_THRONE_END, setThroneEnd},
});

// "1000:North:4200:0,2000:South:900:1000"; an empty entry ends it.
std::vector<Cross_SeverRank::Entry> readEntries(const std::string& text)
{
    std::vector<Cross_SeverRank::Entry> entries;
    for (const std::string_view piece : split(text, ',')) {
        if (piece.empty())
            break;
        std::vector<std::string_view> fields = split(piece, ':');
        fields.resize(4);
        entries.push_back({parseInt(fields[0]).value_or(0), std::string(fields[1]), std::string(fields[2]),
                           parseInt(fields[3]).value_or(0)});
    }
    return entries;
}

} // namespace

std::vector<Cross_SeverRank> readServerRanks(const Json& list)
{
    std::vector<Cross_SeverRank> ranks;
    for (const Json entry : list)
        ranks.push_back(
            {readEntries(entry["data"].toText()), 1s * entry["begin"].toInt(), 1s * entry["close"].toInt()});
    return ranks;
}

Properties propertiesAtWar(const Session& session)
{
    Properties properties = session.user.lord.propertyValue;
    if (session.crossMapShown)
        for (const auto& [name, value] : session.user.get<CrossBonusPart>().propertyValue_Server)
            if (name != PROPERTYVALUE_BINGLIADD) // only shows what the others make of it
                properties[name] += value;
    return properties;
}

void reckonMarchLimit(Session& session)
{
    const Properties properties = propertiesAtWar(session);
    auto& bonus = session.user.get<CrossBonusPart>().propertyValue_Server;
    if (session.crossMapShown && bonus.contains("BingliAddPct"))
        bonus[std::string(PROPERTYVALUE_BINGLIADD)] =
            double(marchLimit(properties)) - propertyOf(properties, PROPERTYVALUE_BINGLIADD);
    if (const std::int64_t most = marchLimit(properties); most >= 1 && most < std::numeric_limits<int>::max())
        session.user.get<ArmyPart>().maxTroopsNum = int(most);
}
