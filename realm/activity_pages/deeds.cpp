// The activities that reward what a lord does while they run: plunder, the festival's tasks, the fair and
// the parade.
#include "data/config/activity_tasks.hpp"
#include "data/config_row.hpp"
#include "data/item_amounts.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"

namespace realm {
namespace {

using namespace calendar;

constexpr MailTemplateId MAIL_OF_THE_FAIR{3151};

std::int64_t countOf(const Player& player, const Run& run, const CountedDeed& deed)
{
    return tally(player, deed.first, deed.second != 0 ? std::optional(deed.second) : ANY_SUBJECT, run.days());
}

// --- Plunder: a step is reached with more than it names ---

std::int64_t surpassed(const Player& player, const Run& run)
{
    return pointsOf(player, run) - 1;
}

void describePlunder(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("day", run.secondsLeft(player.now()))
        .member("num", pointsOf(player, run))
        .member("gls", claimedSteps(player, run))
        .member("list", describeSteps(player.config(), run.id));
}

ItemAmounts claimPlunder(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    ItemAmounts reward = claimStep(player, run, asked["defid"].toInt(), surpassed(player, run));
    reply.member("gls", claimedSteps(player, run));
    return reward;
}

bool plunderWaits(const Player& player, const Run& run)
{
    return hasStepWithin(player, run, surpassed(player, run));
}

void mailPlunderLeft(Player& player, const Run& run)
{
    mailStepsLeft(player, run, surpassed(player, run));
}

Activity plunderRace(ActivityId id)
{
    return {.id = id,
            .describe = describePlunder,
            .claim = claimPlunder,
            .waits = plunderWaits,
            .ends = mailPlunderLeft};
}

// --- The festival's tasks ---

void describeTasks(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const ActivityTaskRow& task : player.config().all<ActivityTaskRow>())
        list.push_back(JsonWriter()
                           .member("defId", task.id)
                           .member("value", countOf(player, run, task.deed))
                           .member("maxValue", task.need)
                           .member("state", int(isClaimed(player, run, task.id.number())))
                           .member("reward", asPairs(task.reward)));
    detail.member("time", run.secondsLeft(player.now())).member("list", list);
}

ItemAmounts claimTask(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const ActivityTaskRow* const task = player.config().find(Id<ActivityTaskRow>(asked["defid"].toInt()));
    if (!task || countOf(player, run, task->deed) < task->need)
        throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
    reply.member("id", task->id).member("status", 1);
    return claimOnce(player, run, task->id.number(), task->reward);
}

void mailTasksLeft(Player& player, const Run& run)
{
    ItemAmounts left;
    for (const ActivityTaskRow& task : player.config().all<ActivityTaskRow>())
        if (countOf(player, run, task.deed) >= task.need && !isClaimed(player, run, task.id.number()))
            addTo(left, task.reward);
    mailUncollected(player, run, left);
}

// --- The fair: its steps are paid by mail when its day is over ---

std::int64_t fairPoints(const Player& player, const Run& run)
{
    std::int64_t points = 0;
    for (const DailyHappyRow& task : player.config().all<DailyHappyRow>()) {
        const std::int64_t count = countOf(player, run, task.deed);
        for (const DailyHappyRow::Step& step : task.perAward)
            points += count >= step.count ? step.points : 0;
    }
    return points;
}

JsonWriter describeTier(const ActivityStepRow& step)
{
    std::vector<JsonWriter> items;
    for (const auto& [item, count] : step.items)
        items.push_back(JsonWriter().member("defId", item).member("defNum", count));
    return JsonWriter().member("integeral", step.need).member("Items", items);
}

void describeFair(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> tasks, tiers;
    for (const DailyHappyRow& task : player.config().all<DailyHappyRow>())
        tasks.push_back(
            JsonWriter().member("smallId", task.id).member("num", countOf(player, run, task.deed)));
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        tiers.push_back(describeTier(*step));
    detail.member("open", int(run.state))
        .member("countDown", run.secondsLeft(player.now()))
        .member("numIntegral", fairPoints(player, run))
        .member("list", tasks)
        .member("integralItems", tiers);
}

void payFair(Player& player, const Run& run)
{
    const std::int64_t points = fairPoints(player, run);
    ItemAmounts won;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        if (points >= step->need)
            addTo(won, step->items);
    if (!won.empty())
        mail(player, MAIL_OF_THE_FAIR, won, {concat(points)});
}

// --- The parade: a gift takes one point of each score that it needs ---

constexpr std::string_view POINTS_SPENT = "spent";

struct ParadeGiftRow
{
    static const Table<ParadeGiftRow> TABLE;

    Id<ParadeGiftRow> id; // its item
    std::vector<Id<ParadeScoreRow>> need;

    void read(ConfigRow& in) { in("id", id)("need", need); }
};
const Table<ParadeGiftRow> ParadeGiftRow::TABLE("paradeGift");

std::int64_t scoreOf(const Player& player, const Run& run, const ParadeScoreRow& kind)
{
    return std::min(countOf(player, run, kind.deed) / kind.per, kind.most) -
           noted(player, run, POINTS_SPENT, kind.id.number());
}

JsonWriter scoresOf(const Player& player, const Run& run)
{
    JsonWriter scores;
    for (const ParadeScoreRow& kind : player.config().all<ParadeScoreRow>())
        scores.member(concat(kind.id.number()), scoreOf(player, run, kind));
    return scores;
}

void describeParade(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> gifts;
    for (const ParadeGiftRow& gift : player.config().all<ParadeGiftRow>())
        gifts.push_back(JsonWriter().member("id", gift.id).member("need", gift.need));
    detail.member("items", gifts)
        .member("needs", scoresOf(player, run))
        .member("time", run.secondsLeft(player.now()));
}

ItemAmounts exchangeScores(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const ParadeGiftRow* const gift = player.config().find(Id<ParadeGiftRow>(asked["defid"].toInt()));
    if (!gift)
        throw Refusal{"EVENT_NOT_REWARD"};
    for (const Id<ParadeScoreRow> kind : gift->need) {
        if (scoreOf(player, run, player.config()[kind]) < 1)
            throw Refusal{"ACTIVITY_EXCHANGE_NUM_NOT_ENOUGH"};
        note(player, run, POINTS_SPENT, kind.number(), noted(player, run, POINTS_SPENT, kind.number()) + 1);
    }
    ItemAmounts box{{ItemId(gift->id.number()), 1}};
    give(player, box, Process::Reward);
    reply.member("needs", scoresOf(player, run));
    return box;
}

const Feature feature({
    .name = "activity deeds",
    .hooks = {plunderRace(ACTIVITY_ID_PLUNDER), plunderRace(ACTIVITY_ID_NEW_PLUNDER),
              Activity{.id = ACTIVITY_CHRISTMAS_TASK,
                       .describe = describeTasks,
                       .claim = claimTask,
                       .ends = mailTasksLeft},
              Activity{.id = ACTIVITY_ID_DAILY_HAPPY, .describe = describeFair, .ends = payFair},
              Activity{.id = ACTIVITY_ID_NATIONALDAY, .describe = describeParade, .claim = exchangeScores}},
});

} // namespace
} // namespace realm
