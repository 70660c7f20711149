// The carnival: events of a day each, whose points also add up over a week and over a season.
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/neighbours.hpp"

namespace realm::calendar {
namespace {

constexpr ActivityId THE_WEEK{210}, THE_SEASON{211};
constexpr int RANKS_OF_THE_WEEK = 1;
constexpr std::size_t MOST_RANKED = 300;

Run eventOf(const Player& player, const Json& content)
{
    for (const Run& run : listedIn(player, ActivityGroup::Pve))
        if (run.id == ActivityId(content["id"].toInt()) && run.isOpen())
            return run;
    throw Refusal{"ACTIVITY_OVER"};
}

// What each event counted on the days on which it was open.
std::int64_t scoreOfAllEvents(const Player& player, Days days)
{
    std::int64_t points = 0;
    for (const CalendarRow& row : player.config().all<CalendarRow>()) {
        if (std::ranges::count(row.groups, ActivityGroup::Pve) == 0)
            continue;
        for (std::int64_t day = days.first; day <= std::min(days.last, dayOf(player.now())); ++day)
            if (runOf(row, player.world().foundedAt(), day * 24h).isOpen())
                points += pointsOf(player, row.id, {day, day});
    }
    return points;
}

void showOverview(Player& player, const Json&)
{
    std::vector<Run> runs = listedIn(player, ActivityGroup::Pve);
    std::ranges::stable_sort(runs, {}, &Run::begins);
    std::vector<JsonWriter> open, coming;
    for (const Run& run : runs)
        (run.isOpen() ? open : coming).push_back(JsonWriter().member("id", run.id));
    player.send(MsgCode::INITPVE_INFO, JsonWriter().member("today", open).member("next", coming));
}

JsonWriter describe(const Player& player, const Run& run)
{
    const std::int64_t points = pointsOf(player, run);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        list.push_back(JsonWriter()
                           .member("key", step->need)
                           .member("status", statusOf(stateOf(player, run, *step, points)))
                           .member("items", asPairs(step->items)));
    return JsonWriter()
        .member("nm", points)
        .member("countDown", run.left(player.now()).count())
        .member("list", list);
}

void showEvent(Player& player, const Json& content)
{
    player.send(MsgCode::INITPVE_ALLDATA, describe(player, eventOf(player, content)));
}

void openChest(Player& player, const Json& content)
{
    const Run run = eventOf(player, content);
    int place = 0;
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        if (step->need == content["key"].toInt())
            place = step->place();
    const ItemAmounts items = claimStep(player, run, place, pointsOf(player, run));
    player.send(MsgCode::PVE_REWARDDATA, describe(player, run).member("items", asPairs(items)));
}

void sendRanks(const Player& player, MsgCode code, const Run& run)
{
    const std::vector<Standing> standings = standingsOf(player.world(), run);
    std::vector<JsonWriter> list;
    for (const auto& [lord, points] : standings | std::views::take(MOST_RANKED))
        list.push_back(JsonWriter().member("item", rankItem(lord.id(), points, nameOf(lord),
                                                            alliance::of(lord).value_or(Alliance()).name,
                                                            levelOf(lord))));
    player.send(code, JsonWriter().member("list", list).member("countdown", run.left(player.now()).count()));
}

void showEventsRanks(Player& player, const Json& content)
{
    sendRanks(player, MsgCode::PVE_NOWRANK, eventOf(player, content));
}

void showLongerRanks(Player& player, const Json& content)
{
    const ActivityId id = content["type"].toInt() == RANKS_OF_THE_WEEK ? THE_WEEK : THE_SEASON;
    sendRanks(player, MsgCode::PVE_WEEKALLRANK, runOf(player, id));
}

std::vector<JsonWriter> describePrizes(const Config& config, ActivityId id)
{
    std::vector<JsonWriter> list;
    for (const ActivityPrizeRow* prize : prizesOf(config, id))
        list.push_back(JsonWriter()
                           .member("index", list.size() + 1)
                           .member("rankRange", std::vector{prize->first, prize->last})
                           .member("rangeReward", asPairs(prize->items)));
    return list;
}

void showPrizes(Player& player, const Json& content)
{
    const Config& config = player.config();
    player.send(MsgCode::PVE_ALLREWARD,
                JsonWriter()
                    .member("current", describePrizes(config, eventOf(player, content).id))
                    .member("week", describePrizes(config, THE_WEEK))
                    .member("finish", describePrizes(config, THE_SEASON)));
}

// Only who has come as far as a first chest has taken part.
void payPrizes(World& world, const Run& run)
{
    constexpr std::int64_t POINTS_OF_A_FIRST_CHEST = 200;
    std::vector<Standing> standings = standingsOf(world, run);
    const auto tooFew = [](const Standing& standing) { return standing.score < POINTS_OF_A_FIRST_CHEST; };
    while (!standings.empty() && tooFew(standings.back()))
        standings.pop_back();
    mailPrizes(standings, run.id);
}

// Neighbours play no city; this is what one of their size would have done there in a day.
std::string workOfADay(int level)
{
    return concat("did dailyBuilding ", 3 + level * 7 % 17, "; did dailyTech ", 1 + level * 5 % 9,
                  "; did tradeArmy ", level * 180, "; did gather ", 100 + level * 2, "; did drawCard ",
                  2 + level % 7);
}

Activity event(std::int64_t id)
{
    return {.id = ActivityId(id), .ends = mailLadderLeft, .closes = payPrizes};
}

const Feature feature({
    .name = "carnival",
    .requests = {{MsgCode::INITPVE_INFO, showOverview},
                 {MsgCode::INITPVE_ALLDATA, showEvent},
                 {MsgCode::PVE_REWARDDATA, openChest},
                 {MsgCode::PVE_NOWRANK, showEventsRanks},
                 {MsgCode::PVE_WEEKALLRANK, showLongerRanks},
                 {MsgCode::PVE_ALLREWARD, showPrizes}},
    .hooks = {event(201), event(202), event(203), event(204), event(205), event(206),
              Activity{.id = THE_WEEK, .score = scoreOfAllEvents, .closes = payPrizes},
              Activity{.id = THE_SEASON, .score = scoreOfAllEvents, .closes = payPrizes}, Lift{workOfADay}},
});

} // namespace
} // namespace realm::calendar
