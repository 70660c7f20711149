/*
 * Builds the ranking lists afresh for each request, from the tables of lords and alliances and
 * from the tally of deeds. `tellRanks` finds the RankKind for the asked type and sends the rows it
 * returns, whose values are told apart by position alone. The plunder and fighter lists share
 * `standingsBy`, which sums a deed for each lord. `countBattle` feeds the tally with real battles,
 * and `warsOfADay` supplies made-up deeds for neighbours.
 */
#include "realm/ranks/ranks.hpp"

#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/buttons.hpp"
#include "realm/city/buildings.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/reports.hpp"

#include <algorithm>

namespace realm {
namespace {

// Caps each of the four lists, not all of them together.
constexpr int MOST_RANKED = 500;
constexpr int OPENS_AT_CENTRE = 3;
constexpr std::string_view FOUGHT_A_LORD = "pvpBattle";

// By their tally of a deed; among equals the mightier comes first.
std::vector<Standing> standingsBy(World& world, std::string_view deed)
{
    // The LEFT JOIN keeps lords who never did the deed, with a score of 0. Their joined score is
    // NULL, which SQLite sorts lowest, so they come last. The id settles what is still equal and
    // keeps the order the same from one request to the next.
    std::vector<Standing> standings;
    for (const DbRow& row : world.db().query("SELECT id, ifnull(score, 0) FROM lord LEFT JOIN"
                                             " (SELECT player, sum(count) AS score FROM tally WHERE deed = ?"
                                             " GROUP BY player) ON player = id"
                                             " ORDER BY score DESC, power DESC, id LIMIT ?",
                                             deed, MOST_RANKED))
        standings.push_back({{world, row.integer(0)}, row.integer(1)});
    return standings;
}

std::vector<RankItem> rankLords(const Player& asker)
{
    std::vector<RankItem> items;
    for (const Player& lord :
         lordsFrom(asker.world(), "SELECT id FROM lord ORDER BY power DESC, id LIMIT ?", MOST_RANKED))
        items.push_back(rankItem(lord.id(), powerOf(lord), nameOf(lord), levelOf(lord),
                                 centreOf(lord).id.number(), landsOf(lord).size()));
    return items;
}

std::vector<RankItem> rankAlliances(const Player& asker)
{
    World& world = asker.world();
    // A multimap, because alliances may have equal power and none must be lost. All are sorted
    // before the cut, but members and forts are looked up only for those that make the list.
    std::multimap<std::int64_t, Alliance, std::greater<>> byPower;
    for (const Alliance& one : alliance::all(world))
        byPower.emplace(alliance::powerOf(world, one.id), one);
    std::vector<RankItem> items;
    for (const auto& [power, one] : byPower | std::views::take(MOST_RANKED))
        items.push_back(rankItem(one.id, power, one.name, one.level,
                                 alliance::membersOf(world, one.id).size(),
                                 alliance::fortsOf(world, one.id).size(), one.shortName,
                                 alliance::levelOf(world, one).maxMember, one.flag));
    return items;
}

std::vector<RankItem> rankPlunderers(const Player& asker)
{
    std::map<std::pair<std::int64_t, std::int64_t>, std::int64_t> taken; // by lord and resource
    // Split by resource, whereas `standingsBy` gives the sum over all of them that decides the
    // rank.
    for (const DbRow& row : asker.db().query(
             "SELECT player, subject, sum(count) FROM tally WHERE deed = 'pillage' GROUP BY 1, 2"))
        taken[{row.integer(0), row.integer(1)}] = row.integer(2);
    std::vector<RankItem> items;
    for (const auto& [lord, loot] : standingsBy(asker.world(), "pillage")) {
        RankItem& item = items.emplace_back(
            rankItem(lord.id(), loot, nameOf(lord), levelOf(lord), tally(lord, "pvpCenterVic")));
        // `[]` yields 0 for a resource he never took, so each row has a value for every resource.
        // Those after it would otherwise shift.
        for (const Resource& resource : RESOURCES)
            item.push_back(concat(taken[{lord.id(), resource.item.number()}]));
        const Tile home = homeOf(lord);
        // Power and home stand behind the resources, so their positions depend on how many
        // RESOURCES has.
        item.insert(item.end(), {concat(powerOf(lord)), concat(home.x), concat(home.y)});
    }
    return items;
}

// Ranked by kills. The last value is the number of battles, which `countBattle` keeps.
std::vector<RankItem> rankFighters(const Player& asker)
{
    std::vector<RankItem> items;
    for (const auto& [lord, kills] : standingsBy(asker.world(), "pvpKillNum"))
        items.push_back(rankItem(lord.id(), kills, nameOf(lord), levelOf(lord), centreOf(lord).id.number(),
                                 tally(lord, FOUGHT_A_LORD)));
    return items;
}

void countBattle(World& world, const war::BattleReport& battle)
{
    const auto isLord = [](const war::Member& member) { return member.party.lord != 0; };
    // A battle counts only if it was really fought and at least one lord was among the defenders.
    if (battle.contest != NoFight::Fought || std::ranges::none_of(battle.defenders, isLord))
        return;
    // Both sides count, winners and losers alike. Members without a lord are skipped.
    for (const auto* const side : {&battle.attackers, &battle.defenders})
        for (const war::Member& member : *side)
            if (isLord(member))
                did({world, member.party.lord}, FOUGHT_A_LORD);
}

// Neighbours fight each other where nobody sees it. This is what one of that size would have won in a day.
std::string warsOfADay(int level)
{
    // Level 10 gives 2 battles, 100 kills and 2 for pvpCenterVic. The division is whole, so
    // battles rise by one every 8 levels.
    std::string deeds = concat("did ", FOUGHT_A_LORD, ' ', 1 + level / 8, "; did pvpKillNum ", level * 10,
                               "; did pvpCenterVic ", 1 + level % 3);
    // Grows with the square of the level: 10000 of each resource at level 10. The item number is
    // the subject by which `rankPlunderers` splits the loot.
    for (const Resource& resource : RESOURCES)
        deeds += concat("; did pillage ", level * level * 100, ' ', resource.item.number());
    return deeds;
}

void tellRanks(Player& player, const Json& content)
{
    const std::int64_t typeId = content["typeId"].toInt();
    std::vector<JsonWriter> list;
    // A type that no feature has brought still gets a reply, with an empty list.
    if (const RankKind* const kind = findHook<RankKind>(typeId))
        for (const RankItem& item : kind->items(player))
            list.push_back(JsonWriter().member("item", item));
    JsonWriter reply;
    // `duid` goes back just as it was asked.
    reply.member("typeId", typeId).member("duid", content["duid"].toInt()).member("list", list);
    player.send(MsgCode::WORLD_RANK_LIST, reply);
}

const Feature feature({
    .name = "ranks",
    .requests = {{MsgCode::WORLD_RANK_LIST, tellRanks}},
    .hooks = {RankKind{rankView::PERSONAL, rankLords}, RankKind{rankView::ALLIANCE, rankAlliances},
              RankKind{rankView::PLUNDER, rankPlunderers}, RankKind{rankView::PVPSCORE, rankFighters},
              war::HearsOfWar{.battle = countBattle}, Lift{warsOfADay},
              Opens{OpenButtonID_Ranking,
                    [](const Player& player) { return centreLevel(player) >= OPENS_AT_CENTRE; }}},
});

} // namespace
} // namespace realm
