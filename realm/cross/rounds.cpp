// The rounds of the cross-server war as the calendar turns them: their announcement, their ranks, and the
// results and prizes at their end.
#include "data/config_row.hpp"
#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "realm/accounts.hpp"
#include "realm/activities/prize_tables.hpp"
#include "realm/cross/round.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/tickets.hpp"

namespace realm::cross {
namespace {

using calendar::Run;

constexpr std::string_view THRONES_OPEN = "cross thrones open";
constexpr MailTemplateId MAIL_OF_A_RANK{3401}, MAIL_OF_CONQUESTS{3402};

// What each lord of a server gets for so many thrones that it has taken.
struct ConquestRow : ActivityPrizeRow
{
    static const Table<ConquestRow> TABLE;
};
const Table<ConquestRow> ConquestRow::TABLE("crossConquest");

std::vector<const ActivityPrizeRow*> conquestPrizes(const Config& config)
{
    std::vector<const ActivityPrizeRow*> rows;
    for (const ConquestRow& row : config.all<ConquestRow>())
        rows.push_back(&row);
    return rows;
}

// --- What clients see ---

void describe(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> servers;
    for (const ServerRow& server : player.config().all<ServerRow>())
        servers.push_back(JsonWriter().member("name", nameOf(player, server)));
    detail.member("server", servers)
        .member("time", run.left(player.now()).count())
        .member("status", int(run.isOpen()));
}

// Those of the day.
void tellRounds(const Player& lord)
{
    const auto& rows = lord.config().all<CrossRoundRow>();
    const std::int64_t current = roundOf(lord.world()).number;
    std::int64_t number = current - current % std::ssize(rows);
    std::vector<JsonWriter> list;
    for (const CrossRoundRow& row : rows) {
        const Run run = calendar::runNumbered(lord, ACTIVITY_ID_CROSSSERVER, number++);
        list.push_back(JsonWriter()
                           .member("id", row.id)
                           .member("name", inEachLanguage(row.name))
                           .member("des", inEachLanguage(row.des))
                           .member("status", int(run.isOpen()              ? CrossPhase::Open
                                                 : run.begins > lord.now() ? CrossPhase::ToCome
                                                                           : CrossPhase::Over))
                           .member("time", run.left(lord.now()).count())
                           .member("ext", int(run.number == current && hasLeftRound(lord))));
    }
    lord.send(MsgCode::CROSS_SEVER_PROMOTION_LIST, JsonWriter().member("list", list));
}

std::vector<RankItem> rankLords(const Player& asker)
{
    std::vector<RankItem> items;
    for (const Fighter& fighter : fightersOf(asker.world())) {
        const ServerRow& server = asker.config()[fighter.server];
        if (fighter.score > 0)
            items.push_back(rankItem(fighter.lord.id(), fighter.score, realm::nameOf(fighter.lord),
                                     server.shortName.substr(1), nameOf(asker, server),
                                     levelOf(fighter.lord)));
    }
    return items;
}

void tellScores(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const RankItem& item : rankLords(player))
        list.push_back(JsonWriter().member("item", item));
    player.send(MsgCode::CROSS_SEVER_SCORE_RANK, JsonWriter().member("list", list));
}

JsonWriter recordOf(const Player& reader, const Run& run)
{
    std::vector<std::string> scores;
    for (const Result& result : resultsOf(reader.world(), run)) {
        std::string name = nameOf(reader, *result.server);
        std::erase_if(name, [](char sign) { return sign == ':' || sign == ','; });
        scores.push_back(concat(result.server->id.number(), ':', name, ':', result.score, ':',
                                result.fellTo ? result.fellTo->id.number() : 0));
    }
    return JsonWriter()
        .member("server", SERVER_ID)
        .member("data", joined(scores, ","))
        .member("begin", run.begins / 1s)
        .member("close", run.ends / 1s);
}

void tellThisRound(Player& player, const Json&)
{
    player.send(MsgCode::CROSS_SEVER_FIGHT_RECORD,
                JsonWriter().member("list", std::vector{recordOf(player, roundOf(player.world()))}));
}

std::string writeLastRound(World& world, const Query&)
{
    std::vector<Json> records;
    for (const DbRow& row : world.db().query("SELECT record FROM cross_record"))
        records.push_back(Json::parse(row.text(0)).value());
    return granted(records);
}

// --- Beginning and end ---

// Only who has fought before is called to the next round.
void announce(Player& lord, const Run&)
{
    tellStatus(lord);
    if (tally(lord, "crossWar") > 0 && !serverOf(lord))
        tellRounds(lord);
}

// The points of the last round could be seen until now.
void begin(World& world, const Run& run)
{
    world.db().run("DELETE FROM cross_lord WHERE round != ?", run.number);
    if (!areThronesOpen(world))
        world.setTimer(THRONES_OPEN, 0, std::max(world.now(), run.phaseEnds));
}

void openThrones(World& world, std::int64_t)
{
    for (const std::int64_t lord : world.signedIn())
        tellStatus({world, lord});
}

JsonWriter describeEnd(const Player& reader, const std::vector<Result>& results)
{
    std::vector<JsonWriter> list;
    for (const Result& result : results) {
        JsonWriter& entry = list.emplace_back();
        entry.member("id", result.server->id).member("sn", result.server->shortName);
        entry.member("nm", nameOf(reader, *result.server)).member("sc", result.score);
        if (result.fellTo)
            entry.member("mstSn", result.fellTo->shortName).member("mstNm", nameOf(reader, *result.fellTo));
    }
    return JsonWriter().member("list", list);
}

// Who has no points has no rank, but a share in what his server has taken.
void reward(const Fighter& fighter, int rank, const std::vector<Result>& results)
{
    const Config& config = fighter.lord.config();
    if (fighter.score > 0)
        mail(fighter.lord, MAIL_OF_A_RANK, calendar::prizeFor(config, ACTIVITY_ID_CROSSSERVER, rank),
             {concat(fighter.score), concat(rank)});
    const auto taken = std::ranges::count(results, &config[fighter.server], &Result::fellTo);
    for (const ActivityPrizeRow* const prize : conquestPrizes(config))
        if (taken >= prize->first && taken <= prize->last)
            mail(fighter.lord, MAIL_OF_CONQUESTS, prize->items, {concat(taken)});
}

void close(World& world, const Run& run)
{
    if (!world.db().has("SELECT 1 FROM cross_lord WHERE round = ?", run.number))
        return; // nobody came
    const std::vector<Result> results = resultsOf(world, run);
    world.db().run("INSERT OR REPLACE INTO cross_record VALUES (1, ?)",
                   recordOf({world, EVERYBODY}, run).text());
    int rank = 0;
    for (const Fighter& fighter : fightersOf(world)) {
        ++rank;
        if (!isNeighbour(fighter.lord))
            reward(fighter, rank, results);
        if (hasLeftHome(fighter.lord))
            fighter.lord.on(Link::Game).send(MsgCode::CROSS_THRONE_END, describeEnd(fighter.lord, results));
        withdraw(fighter.lord);
        tellStatus(fighter.lord);
    }
    clearSites(world);
}

const Feature feature({
    .name = "cross rounds",
    .tables = {"CREATE TABLE cross_record (id INTEGER PRIMARY KEY, record TEXT)"},
    .pages = {{"/g-uc/cross/get", writeLastRound}},
    .requests = {{MsgCode::CROSS_SEVER_FIGHT_RECORD, tellThisRound},
                 {MsgCode::CROSS_SEVER_SCORE_RANK, tellScores}},
    .realmTimers = {{THRONES_OPEN, openThrones}},
    .hooks = {calendar::Activity{.id = ACTIVITY_ID_CROSSSERVER,
                                 .describe = describe,
                                 .begins = announce,
                                 .opens = begin,
                                 .closes = close},
              calendar::PrizeTable{RankRewardType, calendar::prizesFor<ACTIVITY_ID_CROSSSERVER>},
              calendar::PrizeTable{totalRewardType, conquestPrizes}, RankKind{CROSS_SCORE_RANK, rankLords},
              Setup{"cross-rounds", "", "announces the day's rounds of the cross-server war",
                    [](Player& player, Words&) { tellRounds(player); }}},
});

} // namespace
} // namespace realm::cross
