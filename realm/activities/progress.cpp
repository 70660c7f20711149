// What lords have earned and taken in a run.
#include "data/item_amounts.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/housekeeping.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"

#include <algorithm>
#include <limits>

namespace realm::calendar {
namespace {

constexpr std::string_view CLAIMED = "claimed";
constexpr MailTemplateId MAIL_OF_THE_UNCOLLECTED{3104};

void forgetOldRuns(World& world)
{
    for (const CalendarRow& row : world.config().all<CalendarRow>())
        if (!row.fromLord) // he may have come back to the end of one that he has left
            world.db().run(
                "DELETE FROM activity_note WHERE activity = ? AND run < ? AND NOT EXISTS"
                " (SELECT 1 FROM activity_under_way AS last WHERE last.player = activity_note.player"
                " AND last.activity = activity_note.activity AND last.run = activity_note.run)",
                row.id.number(), oldestRun(world, row.id));
}

const Feature feature({
    .name = "activityProgress",
    .tables = {"CREATE TABLE activity_note (player INTEGER, activity INTEGER, run INTEGER, what TEXT,"
               " entry INTEGER, value INTEGER, PRIMARY KEY (player, activity, run, what, entry))"
               " WITHOUT ROWID"},
    .hooks = {Forgets{forgetOldRuns}},
});

} // namespace

std::int64_t noted(const Player& player, const Run& run, std::string_view what, std::int64_t entry)
{
    return player.db().integer("SELECT value FROM activity_note WHERE player = ? AND activity = ?"
                               " AND run = ? AND what = ? AND entry = ?",
                               player.id(), run.id.number(), run.number, what, entry);
}

void note(const Player& player, const Run& run, std::string_view what, std::int64_t entry, std::int64_t value)
{
    player.db().run("INSERT OR REPLACE INTO activity_note VALUES (?, ?, ?, ?, ?, ?)", player.id(),
                    run.id.number(), run.number, what, entry, value);
    player.changed();
}

bool isClaimed(const Player& player, const Run& run, std::int64_t entry)
{
    return noted(player, run, CLAIMED, entry) != 0;
}

void markClaimed(const Player& player, const Run& run, std::int64_t entry)
{
    if (isClaimed(player, run, entry))
        throw Refusal{"ACTIVITY_TASK_REWAR_OVER"};
    note(player, run, CLAIMED, entry, 1);
}

ItemAmounts claimOnce(const Player& player, const Run& run, std::int64_t entry, const ItemAmounts& items)
{
    markClaimed(player, run, entry);
    give(player, items, Process::Reward);
    return items;
}

std::int64_t pointsOf(const Player& player, const Run& run)
{
    return pointsOf(player, run.id, run.days());
}

std::int64_t pointsOf(const Player& player, ActivityId id, Days days)
{
    if (const Activity* const activity = findHook<Activity>(id.number()); activity && activity->score)
        return activity->score(player, days);
    std::int64_t points = 0;
    if (const CalendarRow* const row = player.config().all<CalendarRow>().find(id))
        for (const CalendarRow::Scoring& scoring : row->points)
            points += pointsFor(player, scoring, days);
    return points;
}

std::int64_t pointsFor(const Player& player, const CalendarRow::Scoring& scoring, Days days)
{
    return tally(player, scoring.deed, scoring.subject, days) / scoring.per * scoring.points;
}

int statusOf(ClaimState state)
{
    return state == ClaimState::Claimed ? 0 : state == ClaimState::Claimable ? 1 : 2;
}

ClaimState stateOf(const Player& player, const Run& run, const ActivityStepRow& step, std::int64_t points)
{
    return claimState(points, step.need, isClaimed(player, run, step.place()));
}

ItemAmounts claimStep(const Player& player, const Run& run, std::int64_t place, std::int64_t points)
{
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        if (step->place() == place && points >= step->need)
            return claimOnce(player, run, place, step->items);
    throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
}

JsonWriter claimedSteps(const Player& player, const Run& run)
{
    JsonWriter claimed;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        if (isClaimed(player, run, step->place()))
            claimed.member(concat(step->place()), 1);
    return claimed;
}

std::vector<JsonWriter> describeSteps(const Config& config, ActivityId id)
{
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const step : stepsOf(config, id))
        list.push_back(JsonWriter()
                           .member("index", step->place())
                           .member("num", step->need)
                           .member("reward", asPairs(step->items)));
    return list;
}

bool hasStepToClaim(const Player& player, const Run& run)
{
    return hasStepWithin(player, run, pointsOf(player, run));
}

bool hasStepWithin(const Player& player, const Run& run, std::int64_t points)
{
    return std::ranges::any_of(stepsOf(player.config(), run.id), [&](const ActivityStepRow* step) {
        return points >= step->need && !isClaimed(player, run, step->place());
    });
}

bool hasStepLeft(const Player& player, const Run& run)
{
    return hasStepWithin(player, run, std::numeric_limits<std::int64_t>::max());
}

void mailUncollected(const Player& player, const Run& run, const ItemAmounts& items)
{
    if (!items.empty())
        mail(player, MAIL_OF_THE_UNCOLLECTED, items, {concat(run.id.number())});
}

void mailStepsLeft(const Player& player, const Run& run, std::int64_t points)
{
    ItemAmounts left;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        if (stateOf(player, run, *step, points) == ClaimState::Claimable)
            addTo(left, step->items);
    mailUncollected(player, run, left);
}

void mailLadderLeft(Player& player, const Run& run)
{
    mailStepsLeft(player, run, pointsOf(player, run));
}

std::vector<Standing> standingsOf(World& world, const std::function<std::int64_t(const Player&)>& score)
{
    std::vector<std::tuple<std::int64_t, std::int64_t, std::int64_t>> order; // so that the least is the best
    for (const Player& lord : allLords(world))
        if (const std::int64_t points = score(lord))
            order.emplace_back(-points, -powerOf(lord), lord.id());
    std::ranges::sort(order);
    std::vector<Standing> standings;
    for (const auto& [points, power, id] : order)
        standings.push_back({{world, id}, -points});
    return standings;
}

std::vector<Standing> standingsOf(World& world, const Run& run)
{
    return standingsOf(world, [&run](const Player& lord) { return pointsOf(lord, run); });
}

int rankIn(const std::vector<Standing>& standings, const Player& player)
{
    for (std::size_t place = 0; place < standings.size(); ++place)
        if (standings[place].lord.id() == player.id())
            return int(place) + 1;
    return 0;
}

ItemAmounts prizeFor(const Config& config, ActivityId id, int rank)
{
    for (const ActivityPrizeRow* prize : prizesOf(config, id))
        if (rank >= prize->first && rank <= prize->last)
            return prize->items;
    return {};
}

void mailPrize(const Player& lord, ActivityId id, int rank, const ItemAmounts& prize, MailTemplateId words)
{
    if (!prize.empty() && !isNeighbour(lord))
        mail(lord, words, prize, {concat(id.number()), concat(rank)});
}

void mailPrizes(const std::vector<Standing>& standings, ActivityId id)
{
    int rank = 0;
    for (const auto& [lord, score] : standings) {
        ++rank;
        mailPrize(lord, id, rank, prizeFor(lord.config(), id, rank));
    }
}

void payRace(World& world, const Run& run)
{
    mailPrizes(standingsOf(world, run), run.id);
}

} // namespace realm::calendar
