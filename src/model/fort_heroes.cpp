#include "model/fort_heroes.hpp"

#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

FortHeroesPart& partOf(Session& session)
{
    return session.user.get<FortHeroesPart>();
}

void takeTrials(Session& session, const Content& c)
{
    std::vector<FortHeroData>& trials = partOf(session).fortheroData = {};
    for (const Json entry : c["list"])
        trials.push_back({.open = entry["st"].toInt() == 1,
                          .place = readTile(entry),
                          .startId = entry["stid"].toInt(),
                          .heroDefid = GodGeneralId(entry["id"].toInt()),
                          .amityLevel = int(entry["lv"].toInt()),
                          .amityExp = entry["exp"].toInt(),
                          .CurNum = int(entry["nm"].toInt()),
                          .countdown = endInMillis(entry["tm"], session.device.clock),
                          .surplusBlood = entry["hp"].toInt(),
                          .cooling = endInMillis(entry["ct"], session.device.clock),
                          .allNum = int(entry["allNum"].toInt()),
                          .nowNum = int(entry["nowNum"].toInt()),
                          .active = entry["active"].toInt(),
                          .addHurt = entry["addHurt"].toNumber(),
                          .owner = entry["own"].toInt() == 1,
                          .cur = entry["cur"].toInt() == 1});
}

void takeRanks(Session& session, const Content& c)
{
    FortHeroRankData& ranks = partOf(session).fortheroRankList.emplace();
    take(c["id"], ranks.heroid);
    ranks.CountTime = endInMillis(c["tm"], session.device.clock);
    take(c["cnm"], ranks.SurplusNum);
    take(c["hp"], ranks.surplusBlood);
    ranks.CountExperTime = endInMillis(c["cd"], session.device.clock);
    take(c["nowNum"], ranks.nowNum);
    take(c["allNum"], ranks.allNum);
    take(c["addHurt"], ranks.addHurt);
    for (const Json entry : c["list"])
        ranks.RankList.push_back({int(entry["rk"].toInt()), entry["nm"].toText(), entry["ht"].toText()});
    if (const Json own = c["mrk"]; own.isObject())
        ranks.meInfo = {int(own["rk"].toInt()), tr("USE_MY"), own["ht"].toText()};
}

// "uid,name,level,damage,points"; a name may hold commas itself.
FortHeroHistoryRankInfo readPastRank(int rank, std::string_view text)
{
    constexpr std::size_t FIELDS = 5;
    const std::vector<std::string_view> parts = split(text, ',');
    std::vector<std::string> fields(parts.begin(), parts.end());
    while (fields.size() > FIELDS) {
        fields[1] += ',' + fields[2];
        fields.erase(fields.begin() + 2);
    }
    fields.resize(FIELDS);
    return {rank, fields[0], fields[1], fields[2], fields[3], fields[4]};
}

void takePastRanks(Session& session, const Content& c)
{
    FortHeroHistoryRankData& past = partOf(session).fortheroHistoryRankList = {};
    take(c["id"], past.heroid);
    take(c["nm"], past.heroName);
    past.time = std::chrono::seconds(c["tm"].toInt());
    take(c["kn"], past.killNum);
    take(c["nowNum"], past.nowNum);
    take(c["allNum"], past.allNum);
    for (const Json entry : c["dt"])
        past.RankList.push_back(readPastRank(int(past.RankList.size()) + 1, entry.toText()));
}

void takeSoldiers(Session& session, const Content& c)
{
    std::vector<FortHeroSoldier>& soldiers = partOf(session).fortHeroSoldierList = {};
    for (const Json entry : c["list"])
        soldiers.push_back({GodGeneralId(entry["id"].toInt()), entry["sd"].toInt()});
}

void takeOrders(Session& session, const Content& c)
{
    std::vector<FortRecuritSoldier>& orders = partOf(session).fortRecuritSoldierList = {};
    for (const Json entry : c["list"])
        orders.push_back({.index = int(orders.size()),
                          .soldierid = SoldierId(entry["id"].toInt()),
                          .num = entry["nm"].toInt(),
                          .recuritType = FortRecuritSoldier::Payment(entry["tp"].toInt()),
                          .needmak = readItemAmounts(entry["nd"]),
                          .halfrecurit = entry["hs"].toInt() == 1});
    partOf(session).fortRecuritSoldierData = {c["id"].toInt(), int(c["cn"].toInt()),
                                              endInMillis(c["cd"], session.device.clock)};
}

void takePurchase(Session& session, const Content& c)
{
    FortHeroesPart& part = partOf(session);
    take(c["tm"], part.fortRecuritSoldierData.recuritNum);
    for (FortRecuritSoldier& order : part.fortRecuritSoldierList)
        order.halfrecurit = order.halfrecurit || order.index == c["dx"].toInt(-1);
}

const Handles fortHeroes({{MsgCode::WORLD_FORT_HERO_GENERAL, takeTrials},
                          {MsgCode::WORLD_FORT_HERO_RANK, takeRanks},
                          {MsgCode::WORLD_FORT_HERO_HOSTORY_GENERAL, takePastRanks},
                          {MsgCode::WORLF_FORT_HERO_SOLDIER, takeSoldiers},
                          {MsgCode::WORLD_FORT_RECURIT_SOLDIER, takeOrders},
                          {MsgCode::WORLD_FORT_SOLDIER_BUY, takePurchase}});

} // namespace
