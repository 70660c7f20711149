// The two wheels of prizes: one for points, one for diamonds with a jackpot. Their slots are the pools
// "turnplate" and "turntable" of the table `draw`.
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/buttons.hpp"
#include "realm/draws.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/neighbours.hpp"
#include "realm/pay/products.hpp"
#include "realm/setups.hpp"
#include "rules/wheel.hpp"

namespace realm {
namespace {

using namespace calendar;
using Prize = ItemAmounts::value_type;

// The first two name both a pool of slots and a feed in wheel_winner. JACKPOT is a feed alone, and
// its counts are sums of diamonds.
constexpr std::string_view TURNPLATE = "turnplate", TURNTABLE = "turntable", JACKPOT = "jackpot";
constexpr ActivityId DOUBLE_PRIZES{113}, WHEEL_OF_DIAMONDS{71};
constexpr int MANY_SPINS = 10;

// --- Slots and winners ---

auto slotsOf(const Config& config, std::string_view wheel)
{
    ItemAmounts prizes;
    // A slot stands for one prize, the first of its goods. The draws below take the same one, so
    // what is shown is what can be won.
    for (const DrawRow* const slot : rowsOfPool(config, wheel))
        prizes.push_back(slot->goods.at(0));
    return asPairs(prizes);
}

JsonWriter describeResult(const Prize& prize)
{
    return JsonWriter().member("itemId", prize.first).member("itemNumber", prize.second);
}

JsonWriter describeWinner(const Player& lord, const Prize& prize)
{
    return describeResult(prize).member("name", nameOf(lord));
}

// The time goes out as an age in milliseconds, not as a date: a win that is told at once has 0.
// The two fields of the alliance are left out for a lord who has none.
JsonWriter describeJackpotWinner(const Player& lord, std::int64_t sum, Millis at)
{
    JsonWriter winner = JsonWriter()
                            .member("name", nameOf(lord))
                            .member("winningSum", sum)
                            .member("winTiem", (lord.now() - at).count());
    if (const std::optional<Alliance> his = alliance::of(lord))
        winner.member("familyFlag", his->flag).member("shorName", his->shortName);
    return winner;
}

// Adds a winner and trims his feed at once, so that no feed grows beyond KEPT rows. The other
// feeds aren't touched.
void noteWinner(const Player& lord, std::string_view feed, const Prize& prize)
{
    constexpr int KEPT = 8;
    lord.db().run("INSERT INTO wheel_winner (feed, lord, item, count, at) VALUES (?, ?, ?, ?, ?)", feed,
                  lord.id(), prize.first.number(), prize.second, lord.now().count());
    // SQLite gives a new row the largest id plus one, and the newest row is never deleted here, so
    // the order of ids is the order of winning.
    lord.db().run("DELETE FROM wheel_winner WHERE feed = ? AND id NOT IN"
                  " (SELECT id FROM wheel_winner WHERE feed = ? ORDER BY id DESC LIMIT ?)",
                  feed, feed, KEPT);
}

// The newest first.
std::vector<JsonWriter> winnersOf(World& world, std::string_view feed)
{
    std::vector<JsonWriter> winners;
    // The join drops winners whose lord is no longer in the table, so the list may be shorter than
    // what is kept.
    for (const DbRow& row :
         world.db().query("SELECT w.lord, w.item, w.count, w.at FROM wheel_winner w"
                          " JOIN lord ON lord.id = w.lord WHERE feed = ? ORDER BY w.id DESC",
                          feed)) {
        const Player lord(world, row.integer(0));
        // For the jackpot, `count` holds the sum and the item isn't sent; the other feeds need
        // item and count but not the time.
        winners.push_back(feed == JACKPOT
                              ? describeJackpotWinner(lord, row.integer(2), Millis(row.integer(3)))
                              : describeWinner(lord, {ItemId(row.integer(1)), row.integer(2)}));
    }
    return winners;
}

// Reaches those signed in to the game server. As with all messages of the world, it goes out when
// the transaction has succeeded, so a spin that fails is never announced.
void tellAll(World& world, MsgCode code, const JsonWriter& content)
{
    world.sendToAll(world.signedIn(), code, content);
}

// --- Points: those of deeds last three days, those of diamonds for good ---

constexpr std::string_view SPENT_OF_DAY = "spentOfDay", SPENT_FOR_GOOD = "spentForGood";
constexpr std::int64_t MOST_POINTS_A_DAY = 1000, DIAMONDS_FOR_A_POINT = 2;
constexpr int DAYS_THEY_LAST = 3;

std::int64_t pointsOfDay(const Player& player, const Run& run, int daysAgo)
{
    const std::int64_t day = dayOf(player.now()) - daysAgo;
    // The cap comes before what is spent, so a day yields 1000 at most in all: of 1300 earned with
    // 400 spent, 600 are left, not 900.
    const std::int64_t earned = std::min(MOST_POINTS_A_DAY, pointsOf(player, run.id, {day, day}));
    return earned == 0 ? 0 : earned - noted(player, run, SPENT_OF_DAY, day);
}

std::int64_t lastingPoints(const Player& player, const Run& run)
{
    // The whole sum is divided, not each payment, so an odd diamond counts as soon as another
    // joins it: 101 give 50 points, 102 give 51.
    return tally(player, payment::RECHARGED) / DIAMONDS_FOR_A_POINT - noted(player, run, SPENT_FOR_GOOD);
}

std::int64_t allPoints(const Player& player, const Run& run)
{
    std::int64_t points = lastingPoints(player, run);
    // Today and the two days before it.
    for (int daysAgo = 0; daysAgo < DAYS_THEY_LAST; ++daysAgo)
        points += pointsOfDay(player, run, daysAgo);
    return points;
}

// The oldest first.
void spendPoints(const Player& player, const Run& run, std::int64_t price)
{
    // Takes from one source as much as it has, adds that to what is noted as spent there, and
    // lowers the price for the sources that follow. A price above allPoints would leave a rest
    // that nobody pays, so callers compare them first.
    const auto book = [&](std::string_view what, std::int64_t entry, std::int64_t there) {
        const std::int64_t taken = std::min(price, there);
        note(player, run, what, entry, noted(player, run, what, entry) + taken);
        price -= taken;
    };
    // The points that lapse soonest go first. With 100, 80 and 200 left from the oldest day to
    // today, a price of 250 takes 100, 80 and 70, and the lasting points stay whole.
    for (int daysAgo = DAYS_THEY_LAST - 1; daysAgo >= 0; --daysAgo)
        book(SPENT_OF_DAY, dayOf(player.now()) - daysAgo, pointsOfDay(player, run, daysAgo));
    book(SPENT_FOR_GOOD, 0, lastingPoints(player, run));
}

void showPoints(Player& player, const Json&)
{
    const Run run = runOf(player, ACTIVITY_ID_TURNPLATE);
    const std::int64_t lasting = lastingPoints(player, run);
    std::vector<JsonWriter> list;
    for (int daysAgo = 0; daysAgo <= DAYS_THEY_LAST; ++daysAgo)
        if (const std::int64_t points = pointsOfDay(player, run, daysAgo))
            list.push_back(JsonWriter().member("key", daysAgo + 1).member("value", points));
    // `sv` is what will lapse, found by taking the lasting points from the total, so the two
    // always add up to what the wheel shows as his points.
    player.send(MsgCode::ACTIVITY_VIGOUR_INFO, JsonWriter()
                                                   .member("sv", allPoints(player, run) - lasting)
                                                   .member("pv", lasting)
                                                   .member("list", list));
}

// --- The wheel for points ---

void describeTurnplate(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("list", slotsOf(player.config(), TURNPLATE))
        .member("activityNum", allPoints(player, run))
        .member("rewarder", winnersOf(player.world(), TURNPLATE));
    // The countdown is sent while prizes are doubled and is missing otherwise.
    if (const Run doubled = runOf(player, DOUBLE_PRIZES); doubled.isOpen())
        detail.member("countdown", doubled.left(player.now()).count());
}

// One spin, without its price: spinForPoints takes that beforehand, and the set-up command spins
// for nothing.
Prize turnTurnplate(const Player& player)
{
    Prize prize = draw(player, TURNPLATE).goods.at(0);
    // Doubled before it is given, noted and told, so that the lord and all lists see the same
    // number: a slot with 3 pieces gives 6.
    if (runOf(player, DOUBLE_PRIZES).isOpen())
        prize.second *= 2;
    give(player, {prize}, Process::Reward);
    noteWinner(player, TURNPLATE, prize);
    tellAll(player.world(), MsgCode::ACTIVITY_DARW_RECORD, describeWinner(player, prize));
    return prize;
}

ItemAmounts spinForPoints(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    // Any number but ten means one spin, so a client can't ask for another count.
    const int spins = asked["num"].toInt() == MANY_SPINS ? MANY_SPINS : 1;
    // Too few points are answered with an alert in the reply and no prizes, rather than with a
    // Refusal. Nothing has been spent by then.
    if (allPoints(player, run) < spins * POINTS_OF_A_SPIN) {
        reply.member("alertId", TOO_FEW_POINTS);
        return {};
    }
    spendPoints(player, run, spins * POINTS_OF_A_SPIN);
    ItemAmounts prizes;
    for (int spin = 0; spin < spins; ++spin)
        prizes.push_back(turnTurnplate(player));
    did(player, "integralWheel", spins);
    // The reply names the first prize, even of ten; the full list goes back to the caller.
    // `vigour` is read after the points are spent.
    reply.member("itemId", prizes.front().first)
        .member("itemNumber", prizes.front().second)
        .member("vigour", allPoints(player, run));
    return prizes;
}

// --- The wheel for diamonds ---

constexpr ItemId THE_JACKPOT{8298}; // stands for it in its slot
// One diamond in five that are paid goes into the jackpot: 20 for a single spin, 180 for ten.
constexpr std::int64_t PRICE_OF_ONE = 100, PRICE_OF_TEN = 900, LEAST_JACKPOT = 2000, PAID_FOR_ONE_IN_IT = 5;
constexpr std::string_view SPUN_FOR_FREE = "free";

std::int64_t jackpotOf(const World& world)
{
    // The floor holds when reading too, whatever smaller number the table yields.
    return std::max(LEAST_JACKPOT, world.db().integer("SELECT diamonds FROM wheel_jackpot"));
}

void addToJackpot(World& world, std::int64_t change)
{
    // The change may be negative, after a win. The row always has id 1 and is replaced, so the
    // table never holds a second one and jackpotOf can read it without a condition.
    const std::int64_t jackpot = std::max(LEAST_JACKPOT, jackpotOf(world) + change);
    world.db().run("INSERT OR REPLACE INTO wheel_jackpot VALUES (1, ?)", jackpot);
    tellAll(world, MsgCode::DIAMONDS_JACKPOT, JsonWriter().member("jackpot", jackpot));
}

void payJackpot(const Player& player)
{
    // A win takes half, rounded down, and the floor fills up the rest: 5000 pays 2500 and leaves
    // 2500, but 3000 pays 1500 and leaves 2000. The sum is kept here because addToJackpot changes
    // what jackpotOf gives.
    const std::int64_t sum = jackpotOf(player.world()) / 2;
    give(player, {{DIAMOND_GET, sum}}, Process::Reward);
    addToJackpot(player.world(), -sum);
    noteWinner(player, JACKPOT, {DIAMOND_GET, sum});
    tellAll(player.world(), MsgCode::TURNTABLE_PRIX,
            JsonWriter().member("list", std::vector{describeJackpotWinner(player, sum, player.now())}));
}

std::vector<JsonWriter> turnTurntable(const Player& player, int spins)
{
    std::vector<JsonWriter> results, winners;
    for (int spin = 0; spin < spins; ++spin) {
        const Prize prize = draw(player, TURNTABLE).goods.at(0);
        // The item in this slot is a sign and is never given; payJackpot gives diamonds in its
        // place. The results and the feed of this wheel still name the item, and the sum goes to
        // the jackpot's own feed.
        if (prize.first == THE_JACKPOT)
            payJackpot(player);
        else
            give(player, {prize}, Process::Reward);
        noteWinner(player, TURNTABLE, prize);
        results.push_back(describeResult(prize));
        winners.push_back(describeWinner(player, prize));
    }
    // One message for all the spins of a request, where the wheel for points sends one for each.
    tellAll(player.world(), MsgCode::TURNTABLE_REWARD, JsonWriter().member("list", winners));
    return results;
}

int freeSpinsOf(const Player& player, const Run& run)
{
    // 1 or 0. The note is kept by day, so a new day brings a free spin without anything being
    // reset.
    return noted(player, run, SPUN_FOR_FREE, dayOf(player.now())) == 0;
}

void showTurntable(Player& player, const Json&)
{
    const Run run = openRunOf(player, WHEEL_OF_DIAMONDS);
    // The same message that addToJackpot sends to all at each change, so clients have a sum to
    // start from.
    player.send(MsgCode::DIAMONDS_JACKPOT, JsonWriter().member("jackpot", jackpotOf(player.world())));
    player.send(MsgCode::DIMOND_TURNTABLE, JsonWriter()
                                               .member("activityId", run.id)
                                               .member("endTime", run.left(player.now()).count())
                                               .member("free", freeSpinsOf(player, run))
                                               .member("list", slotsOf(player.config(), TURNTABLE))
                                               .member("one", PRICE_OF_ONE)
                                               .member("ten", PRICE_OF_TEN)
                                               .member("rewarder", winnersOf(player.world(), TURNTABLE))
                                               .member("dlist", winnersOf(player.world(), JACKPOT)));
}

void spinForDiamonds(Player& player, const Json& content)
{
    constexpr int TEN_SPINS = 2;
    const Run run = openRunOf(player, WHEEL_OF_DIAMONDS);
    const bool ten = content["type"].toInt() == TEN_SPINS;
    // The free spin is used before diamonds are asked for a single one. Ten spins cost their full
    // price and leave it unused.
    if (!ten && freeSpinsOf(player, run) > 0) {
        note(player, run, SPUN_FOR_FREE, dayOf(player.now()), 1);
    } else {
        const std::int64_t price = ten ? PRICE_OF_TEN : PRICE_OF_ONE;
        payDiamonds(player, price);
        // Added before the draw, so a win includes the share just paid: at 2000, ten spins make it
        // 2180, and a jackpot on the first pays 1090. A free spin adds nothing.
        addToJackpot(player.world(), price / PAID_FOR_ONE_IN_IT);
    }
    const std::vector<JsonWriter> results = turnTurntable(player, ten ? MANY_SPINS : 1);
    player.send(MsgCode::TURNTABLE_START,
                JsonWriter().member("free", freeSpinsOf(player, run)).member("list", results));
}

bool isTurntableOpen(const Player& player)
{
    return runOf(player, WHEEL_OF_DIAMONDS).isOpen();
}

// --- Set-up, by which the neighbours have a spin a day ---

void spinBoth(Player& player, Words&)
{
    // Calls the turns themselves, past points, price and free spin, so the jackpot doesn't grow by
    // it. Prizes and announcements are real, though.
    turnTurnplate(player);
    if (isTurntableOpen(player))
        turnTurntable(player, 1);
}

// The wheel for points is shown and spun through its Activity, and has a request of its own for
// the points alone. The wheel for diamonds has requests for both, so its Activity gives no more
// than the id.
const Feature feature({
    .name = "wheels",
    .tables = {"CREATE TABLE wheel_winner (id INTEGER PRIMARY KEY, feed TEXT, lord INTEGER, item INTEGER,"
               " count INTEGER, at INTEGER)",
               "CREATE TABLE wheel_jackpot (id INTEGER PRIMARY KEY, diamonds INTEGER)"},
    .requests = {{MsgCode::ACTIVITY_VIGOUR_INFO, showPoints},
                 {MsgCode::DIMOND_TURNTABLE, showTurntable},
                 {MsgCode::TURNTABLE_START, spinForDiamonds}},
    .hooks = {Activity{.id = ACTIVITY_ID_TURNPLATE,
                       .describe = describeTurnplate,
                       .claim = spinForPoints,
                       .point = allPoints},
              Activity{.id = WHEEL_OF_DIAMONDS}, Opens{OpenButtonID_Turntable, isTurntableOpen},
              Setup{"spin", "", "spins each wheel of prizes once, for nothing", spinBoth},
              Lift{[](int) { return std::string("spin"); }}},
});

} // namespace
} // namespace realm
