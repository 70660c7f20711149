// The two feasts. The one step of each is the energy that it gives.
#include "realm/activities/calendar.hpp"

namespace realm {
namespace {

using namespace calendar;

const ItemAmounts& mealOf(const Player& player, const Run& run)
{
    return stepsOf(player.config(), run.id).at(0)->items;
}

std::int64_t energyOf(const Player& player, const Run& run)
{
    return mealOf(player, run).at(0).second;
}

// --- At its hours: each run is a meal ---

bool isServed(const Player& player, const Run& run)
{
    return run.isOpen() && !isClaimed(player, run);
}

void writeTimes(const Player& player, const Run& run, JsonWriter& message)
{
    const Run next = isClaimed(player, run) ? runNumbered(player, run.id, run.number + 1) : run;
    message.member("startTime", std::max(0ms, next.begins - player.now()).count())
        .member("endTime", (next.ends - player.now()).count());
}

void describeMeal(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("open", int(isServed(player, run))).member("power", energyOf(player, run));
    writeTimes(player, run, detail);
}

ItemAmounts eatMeal(Player& player, const Run& run, const Json&, JsonWriter& reply)
{
    ItemAmounts meal = claimOnce(player, run, 0, mealOf(player, run));
    writeTimes(player, run, reply);
    return meal;
}

// --- Some helpings a day, with a pause between them ---

constexpr std::int64_t HELPINGS = 3;
constexpr Millis PAUSE = 2h;
constexpr std::string_view EATEN = "eaten", HUNGRY_AT = "hungry"; // both by day
constexpr std::string_view HUNGER = "helping";

std::int64_t helpingsLeft(const Player& player, const Run& run)
{
    return HELPINGS - noted(player, run, EATEN, dayOf(player.now()));
}

Millis untilHungry(const Player& player, const Run& run)
{
    const Millis hungryAt(noted(player, run, HUNGRY_AT, dayOf(player.now())));
    return std::clamp(hungryAt - player.now(), 0ms, untilTomorrow(player));
}

bool hasHelping(const Player& player, const Run& run)
{
    return helpingsLeft(player, run) > 0 && untilHungry(player, run) == 0ms;
}

void describeHelpings(const Player& player, const Run& run, JsonWriter& detail)
{
    constexpr std::int64_t ALL_EATEN = -1;
    const std::int64_t left = helpingsLeft(player, run);
    detail.member("num", left)
        .member("power", energyOf(player, run))
        .member("state", int(hasHelping(player, run)))
        .member("time", left > 0 ? untilHungry(player, run).count() : ALL_EATEN);
}

ItemAmounts eatHelping(Player& player, const Run& run, const Json&, JsonWriter& reply)
{
    if (!hasHelping(player, run))
        throw Refusal{"EVENT_NOT_REWARD"};
    const std::int64_t day = dayOf(player.now()), eaten = noted(player, run, EATEN, day);
    note(player, run, EATEN, day, eaten + 1);
    note(player, run, HUNGRY_AT, day, (player.now() + PAUSE).count());
    player.setTimer(HUNGER, 0, player.now() + PAUSE);
    describeHelpings(player, run, reply);
    return claimOnce(player, run, day * HELPINGS + eaten, mealOf(player, run));
}

const Feature feature({
    .name = "feasts",
    .timers = {{HUNGER, [](Player& player, std::int64_t) { player.changed(); }}},
    .hooks = {Activity{
                  .id = ACTIVITY_ID_FRESHMEAT, .describe = describeMeal, .claim = eatMeal, .waits = isServed},
              Activity{.id = ACTIVITY_ID_NEWFRESHMEAT,
                       .describe = describeHelpings,
                       .claim = eatHelping,
                       .waits = hasHelping}},
});

} // namespace
} // namespace realm
