#include "model/ranks.hpp"

#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

void takeInOrder(const Json& item, auto&... fields)
{
    std::size_t place = 0;
    (take(item.at(place++), fields), ...);
}

void read(const Json& item, RankData& row)
{
    takeInOrder(item, row.uid, row.fight, row.rname, row.level, row.defId, row.landbnum);
}

void read(const Json& item, RankAllianceData& row)
{
    std::string unread;
    takeInOrder(item, row.uid, row.fight, row.rname, row.level, row.member, row.fortnum, unread,
                row.maxmember, row.familyFlag);
}

void read(const Json& item, RankPlunderData& row)
{
    std::string unread;
    takeInOrder(item, row.uid, unread, row.rname, row.level, row.num, row.loot.food, row.loot.wood,
                row.loot.stone, row.loot.gold, row.fight, row.city.x, row.city.y);
}

void read(const Json& item, ScoreData& row)
{
    takeInOrder(item, row.uid, row.score, row.rname, row.level, row.defId, row.fighttime);
}

void read(const Json& item, LimitData& row)
{
    takeInOrder(item, row.uid, row.num, row.name, row.level, row.unit);
}

template<class Row>
void replace(std::vector<Row>& rows, const Json& list)
{
    rows.clear();
    for (const Json entry : list)
        read(entry["item"], rows.emplace_back());
}

void rankData(Session& session, const Content& reply)
{
    RanksPart& ranks = session.user.get<RanksPart>();
    const Json list = reply["list"];
    switch (reply["typeId"].toInt()) {
    case rankView::PERSONAL:
        return replace(ranks.rankdata, list);
    case rankView::ALLIANCE:
        return replace(ranks.rankAlliancedata, list);
    case rankView::PLUNDER:
        return replace(ranks.plunderData, list);
    case rankView::PVPSCORE:
        return replace(ranks.scoreData, list);
    case rankView::INVADE_SCORE:
        return replace(ranks.invade_ScoreList, list);
    case rankView::PROMITION_SINGLE:
    case rankView::PROMITION_TOTAL:
    case rankView::PROMITION_HISTORY:
        return replace(ranks.promotin_LimitList, list);
    default:
        return;
    }
}

const Handles rankLists({{MsgCode::WORLD_RANK_LIST, rankData}});

} // namespace
