// Gifts for the time that a lord is signed in, anew each day. The market shows the next one.
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/presence.hpp"

namespace realm::calendar {
namespace {

constexpr ActivityId ONLINE_REWARDS{220}; // its steps need seconds
constexpr std::string_view RIPENS = "onlineReward", PLAYED = "played";

std::int64_t secondsOnline(const Player& player)
{
    return timeOnlineToday(player) / 1s;
}

// None when all of today's are taken.
const ActivityStepRow* nextGift(const Player& player)
{
    const Run run = runOf(player, ONLINE_REWARDS);
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id))
        if (!isClaimed(player, run, step->place()))
            return step;
    return nullptr;
}

// Also while a ripe one waits: whatever isn't collected comes by mail.
void noteTimeOnline(const Player& player)
{
    const Millis online = timeOnlineToday(player);
    note(player, runOf(player, ONLINE_REWARDS), PLAYED, 0, online / 1s);
    Millis again = untilTomorrow(player);
    for (const ActivityStepRow* const step : stepsOf(player.config(), ONLINE_REWARDS))
        if (const Millis left = step->need * 1s - online; left > 0ms)
            again = std::min(again, left);
    player.setTimer(RIPENS, 0, player.now() + again);
}

void tellNextGift(const Player& player)
{
    constexpr int COOLING = 1, CLAIMABLE = 2, DONE = 3;
    JsonWriter gift = JsonWriter().member("status", DONE);
    if (const ActivityStepRow* const step = nextGift(player)) {
        const Millis left = std::max(0ms, step->need * 1s - timeOnlineToday(player));
        gift = JsonWriter()
                   .member("id", step->place())
                   .member("status", left > 0ms ? COOLING : CLAIMABLE)
                   .member("award", asPairs(step->items))
                   .member("times", left.count());
    }
    player.send(MsgCode::PACKAGE_UPDATE, gift);
    noteTimeOnline(player);
}

void ripen(Player& player, std::int64_t)
{
    if (!isSignedIn(player))
        return;
    notePresence(player); // so that a realm that ends abruptly takes no ripe gift back
    tellNextGift(player);
}

// Presence knows only today's time. Without a market nobody has seen these gifts yet.
void mailGiftsLeft(Player& player, const Run& run)
{
    if (highestOf(player, BUILDING_TYPE_MARKET).level > 0)
        mailStepsLeft(player, run, noted(player, run, PLAYED));
}

void showGifts(Player& player, const Json&)
{
    constexpr int NOT_REACHED = 0, CLAIMABLE = 1, CLAIMED = 2;
    const Run run = runOf(player, ONLINE_REWARDS);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* step : stepsOf(player.config(), run.id)) {
        const ClaimState state = stateOf(player, run, *step, secondsOnline(player));
        list.push_back(JsonWriter()
                           .member("id", step->place())
                           .member("time", Millis(step->need * 1s).count())
                           .member("state", state == ClaimState::Claimed     ? CLAIMED
                                            : state == ClaimState::Claimable ? CLAIMABLE
                                                                             : NOT_REACHED)
                           .member("rewards", asPairs(step->items)));
    }
    player.send(MsgCode::MSG_ONLINEREWARDS_INIT,
                JsonWriter().member("onlineTime", timeOnlineToday(player).count()).member("list", list));
}

ItemAmounts handOut(const Player& player, std::int64_t place)
{
    const ItemAmounts items = claimStep(player, runOf(player, ONLINE_REWARDS), place, secondsOnline(player));
    notePresence(player);
    tellNextGift(player);
    return items;
}

void claimInWindow(Player& player, const Json& content)
{
    const std::int64_t place = content["id"].toInt();
    const ItemAmounts items = handOut(player, place);
    player.send(MsgCode::MSG_ONLINEREWARDS_GET,
                JsonWriter().member("id", place).member("rewards", asPairs(items)));
}

// Clients show the day's last gift by themselves.
void claimAtMarket(Player& player, const Json& content)
{
    const ItemAmounts items = handOut(player, content["packageId"].toInt());
    if (nextGift(player))
        tellReward(player, ONLINE_REWARDS, items);
}

const Feature feature({
    .name = "onlineRewards",
    .requests = {{MsgCode::MSG_ONLINEREWARDS_INIT, showGifts},
                 {MsgCode::MSG_ONLINEREWARDS_GET, claimInWindow},
                 {MsgCode::GET_PACKAGE, claimAtMarket}},
    .timers = {{RIPENS, ripen}},
    .hooks = {Activity{.id = ONLINE_REWARDS, .ends = mailGiftsLeft}},
    .tell = [](Player& player) { tellNextGift(player); },
});

} // namespace
} // namespace realm::calendar
