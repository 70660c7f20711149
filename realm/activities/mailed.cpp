// The events without a button to claim: what is earned comes by mail.
#include "data/config/buildings.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/pay/products.hpp"
#include "realm/presence.hpp"

namespace realm::calendar {
namespace {

constexpr MailTemplateId MAIL_OF_A_STEP{3102}, MAIL_OF_AN_ALLIANCES_PRIZE{3103};
constexpr std::string_view MAILED = "mailed";
constexpr std::int64_t STEPS_A_DAY = 100;

void mailOnce(const Player& player, const Run& run, std::int64_t entry, const ActivityStepRow& step)
{
    if (!run.isOpen() || isNeighbour(player) || noted(player, run, MAILED, entry) != 0)
        return;
    note(player, run, MAILED, entry, 1);
    mail(player, MAIL_OF_A_STEP, step.items, {concat(run.id.number())});
}

// `day` is 0 where the steps hold for the whole run.
void mailReached(const Player& player, const Run& run, std::int64_t points, int day = 0)
{
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        if (points >= step->need)
            mailOnce(player, run, day * STEPS_A_DAY + step->place(), *step);
}

void hear(const Player& player, const Deed& deed)
{
    if (deed.kind == "dailyBuilding") {
        const BuildingRow* const built = player.config().find(decltype(BuildingRow::id)(deed.subject));
        if (built && built->type == BUILDING_TYPE_CENTER)
            mailReached(player, runOf(player, ACTIVITY_ID_LEVELING_ACTIVITIES), built->level);
    } else if (deed.kind == payment::RECHARGED) {
        const Run run = runOf(player, ACTIVITY_ID_DAILY_LIMIT);
        mailReached(player, run, pointsOf(player, run.id, today(player)), run.dayAt(player.now()));
    } else if (deed.kind == SPENT && ItemId(deed.subject) == DIAMOND_GET) {
        const Run run = runOf(player, ACTIVITY_ID_CONSUMPTION);
        mailReached(player, run, pointsOf(player, run));
    }
}

void greetHoliday(Player& player)
{
    const Run run = runOf(player, ACTIVITY_ID_EIGHTREWARDS);
    if (!run.isOpen() || !isSignedIn(player))
        return;
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        if (step->place() == run.dayAt(player.now()))
            mailOnce(player, run, step->place(), *step);
}

void payAlliances(World& world, const Run& run)
{
    std::multimap<std::int64_t, std::int64_t, std::greater<>> byPower;
    for (const Alliance& one : alliance::all(world))
        byPower.emplace(alliance::powerOf(world, one.id), one.id);
    int rank = 0;
    for (const auto& [power, id] : byPower) {
        const ItemAmounts prize = prizeFor(world.config(), run.id, ++rank);
        for (const Player& member : alliance::membersOf(world, id))
            if (!prize.empty() && !isNeighbour(member))
                mail(member, MAIL_OF_AN_ALLIANCES_PRIZE, prize, {concat(run.id.number()), concat(rank)});
    }
}

void describeTime(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("countDown", run.left(player.now()).count());
}

void describeLevelling(const Player& player, const Run& run, JsonWriter& detail)
{
    describeTime(player, run, detail);
    detail.member("reward", asPairs(stepsOf(player.config(), run.id).at(0)->items));
}

void describeHoliday(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<decltype(asPairs(ItemAmounts()))> days;
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        days.push_back(asPairs(step->items));
    detail.member("open", int(run.state))
        .member("endTime", run.state == ACTIVITY_OPEN_STATE_ENDED ? -1 : run.left(player.now()).count())
        .member("reward", days);
}

const Feature feature({
    .name = "mailedActivities",
    .hooks = {Activity{.id = ACTIVITY_ID_LEVELING_ACTIVITIES, .describe = describeLevelling},
              Activity{.id = ACTIVITY_ID_DAILY_LIMIT, .describe = describeTime},
              Activity{.id = ACTIVITY_ID_LEAGUE_HEGEMONY, .describe = describeTime, .closes = payAlliances},
              Activity{.id = ACTIVITY_ID_CONSUMPTION},
              Activity{.id = ACTIVITY_ID_EIGHTREWARDS, .describe = describeHoliday}, Hears{hear}},
    .settle = greetHoliday,
});

} // namespace
} // namespace realm::calendar
