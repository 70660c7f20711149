// Rewards for buying and spending diamonds: in all, by days, by single purchases, and against each other.
#include "data/item_amounts.hpp"
#include "data/language_style.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/pay/products.hpp"

namespace realm {
namespace {

using namespace calendar;

// --- In all ---

void describeLadder(const Player& player, const Run& run, JsonWriter& detail)
{
    describeRun(player, run, detail);
    detail.member("num", pointsOf(player, run))
        .member("gls", claimedSteps(player, run))
        .member("list", describeSteps(player.config(), run.id));
}

ItemAmounts claimOfLadder(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const std::int64_t points = pointsOf(player, run);
    ItemAmounts reward = claimStep(player, run, asked["defid"].toInt(), points);
    reply.member("gls", claimedSteps(player, run)).member("num", points);
    return reward;
}

Activity ladder(ActivityId id)
{
    return {.id = id,
            .describe = describeLadder,
            .claim = claimOfLadder,
            .waits = hasStepToClaim,
            .ends = mailLadderLeft};
}

// --- The rebate ---

std::string dateFor(const Player& reader, Millis moment)
{
    const std::chrono::year_month_day date(std::chrono::sys_days(std::chrono::days(dayOf(moment))));
    return writtenDate(int(date.year()), int(unsigned(date.month())), int(unsigned(date.day())),
                       styleOf(languageOf(reader)));
}

void describeRebate(const Player& player, const Run& run, JsonWriter& detail)
{
    const std::int64_t points = pointsOf(player, run);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id)) {
        const ClaimState state = stateOf(player, run, *step, points);
        list.push_back(JsonWriter()
                           .member("defId", step->place())
                           .member("price", step->need)
                           .member("money", std::max<std::int64_t>(0, step->need - points))
                           .member("status", int(state == ClaimState::Claimable ? ACTIVITY_STATUS_1
                                                 : state == ClaimState::Claimed ? ACTIVITY_STATUS_2
                                                                                : ACTIVITY_STATUS_3))
                           .member("items", asPairs(step->items)));
    }
    detail.member("startDate", dateFor(player, run.begins))
        .member("closeDate", dateFor(player, run.ends - 1ms))
        .member("list", list);
}

ItemAmounts claimRebate(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    reply.member("id", asked["defid"].toInt()).member("status", int(ACTIVITY_STATUS_2));
    return claimStep(player, run, asked["defid"].toInt(), pointsOf(player, run));
}

// --- By days: a step needs so many days with a recharge ---

std::int64_t daysRecharged(const Player& player, Days days)
{
    std::int64_t count = 0;
    for (std::int64_t day = days.first; day <= std::min(days.last, dayOf(player.now())); ++day)
        count += tally(player, payment::RECHARGED, ANY_SUBJECT, {day, day}) > 0;
    return count;
}

// With `today`, clients offer the next day's row: so it holds until today's recharge is made.
void describeDays(const Player& player, const Run& run, JsonWriter& detail)
{
    const std::int64_t days = pointsOf(player, run);
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        list.push_back(JsonWriter()
                           .member("day", step->place())
                           .member("status", statusOf(stateOf(player, run, *step, days)))
                           .member("item", asPairs(step->items)));
    describeRun(player, run, detail);
    detail.member("today", daysRecharged(player, today(player)) == 0)
        .member("index", days)
        .member("list", list);
}

ItemAmounts claimDay(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    ItemAmounts reward = claimStep(player, run, asked["defid"].toInt(), pointsOf(player, run));
    describeDays(player, run, reply);
    return reward;
}

// --- Single purchases: a step needs one at that price ---

constexpr std::string_view RECEIVED = "received";
constexpr std::int64_t REWARDS_OF_A_PRICE = 3;

std::int64_t purchasesAt(const Player& player, const Run& run, std::int64_t price)
{
    std::int64_t count = 0;
    for (const ProductRow& product : player.config().all<ProductRow>())
        if (product.rmb == price)
            count += tally(player, payment::PURCHASED, product.id.number(), run.days());
    return count;
}

void countPurchases(const Player& player, const Run& run, const ActivityStepRow& step, JsonWriter& counts)
{
    counts.member("id", step.place())
        .member("num", REWARDS_OF_A_PRICE)
        .member("receiveNum", noted(player, run, RECEIVED, step.place()))
        .member("buyNum", purchasesAt(player, run, step.need));
}

std::string gidOf(const Config& config, std::int64_t price)
{
    for (const ProductRow& product : config.all<ProductRow>())
        if (product.rmb == price)
            return product.gid;
    return {};
}

void describePurchases(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id)) {
        list.push_back(JsonWriter()
                           .member("gid", gidOf(player.config(), step->need))
                           .member("reward", writeItemAmounts(step->items)));
        countPurchases(player, run, *step, list.back());
    }
    describeRun(player, run, detail);
    detail.member("list", list);
}

std::int64_t giftsLeft(const Player& player, const Run& run, const ActivityStepRow& step)
{
    return std::min(REWARDS_OF_A_PRICE, purchasesAt(player, run, step.need)) -
           noted(player, run, RECEIVED, step.place());
}

ItemAmounts claimPurchase(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id)) {
        if (step->place() != asked["defid"].toInt() || giftsLeft(player, run, *step) <= 0)
            continue;
        note(player, run, RECEIVED, step->place(), noted(player, run, RECEIVED, step->place()) + 1);
        give(player, step->items, Process::Reward);
        countPurchases(player, run, *step, reply);
        return step->items;
    }
    throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
}

void mailGiftsLeft(Player& player, const Run& run)
{
    ItemAmounts left;
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        for (std::int64_t gifts = giftsLeft(player, run, *step); gifts > 0; --gifts)
            addTo(left, step->items);
    mailUncollected(player, run, left);
}

// --- The race: its last prize is for all others, and for who has bought too little for his rank ---

constexpr std::int64_t LEAST_FOR_A_RANK = 2000;
constexpr std::size_t RANKS_TOLD = 100;

JsonWriter describeRanks(World& world, const Run& run)
{
    std::vector<JsonWriter> list;
    for (const auto& [lord, amount] : standingsOf(world, run))
        if (list.size() < RANKS_TOLD)
            list.push_back(JsonWriter().member("item", rankItem(lord.id(), amount, nameOf(lord))));
    return JsonWriter().member("list", list);
}

void describeRace(const Player& player, const Run& run, JsonWriter& detail)
{
    constexpr int OPEN_END = -1;
    const auto prizes = prizesOf(player.config(), run.id);
    std::vector<JsonWriter> tiers;
    for (const ActivityPrizeRow* const prize : prizes)
        tiers.push_back(JsonWriter()
                            .member("index", tiers.size() + 1)
                            .member("rankRange", std::vector{prize->first,
                                                             prize == prizes.back() ? OPEN_END : prize->last})
                            .member("rangeReward", asPairs(prize->items)));
    const JsonWriter least = tiers.at(tiers.size() - 1);
    tiers.pop_back();
    describeRun(player, run, detail);
    detail.member("num", pointsOf(player, run))
        .member("rank", describeRanks(player.world(), run))
        .member(
            "rewerd",
            JsonWriter().member("rewerd", tiers).member("minRewerd", least).member("min", LEAST_FOR_A_RANK));
}

void payPatrons(World& world, const Run& run)
{
    const ActivityPrizeRow& least = *prizesOf(world.config(), run.id).back();
    int rank = 0;
    for (const auto& [lord, amount] : standingsOf(world, run)) {
        const bool ranked = ++rank < least.first && amount >= LEAST_FOR_A_RANK;
        mailPrize(lord, run.id, rank, ranked ? prizeFor(world.config(), run.id, rank) : least.items);
    }
}

// --- A page that is open beneath the shop hears of the purchase ---

void tellOfRecharge(const Player& player)
{
    if (const Run run = runOf(player, ACTIVITY_ID_RECHARGE_REWARD); run.isOpen())
        tellUpdate(
            player, run.id,
            JsonWriter().member("gls", claimedSteps(player, run)).member("num", pointsOf(player, run)));
    if (const Run run = runOf(player, ACTIVITY_ID_DAILY_RECHARGE); run.isOpen()) {
        JsonWriter days;
        describeDays(player, run, days);
        tellUpdate(player, run.id, days);
    }
    if (const Run run = runOf(player, ACTIVITY_ID_RECHARGE_RANK); run.isOpen()) {
        const JsonWriter ranks = describeRanks(player.world(), run);
        for (const std::int64_t id : player.world().signedIn()) {
            const Player lord(player.world(), id);
            tellUpdate(lord, run.id, JsonWriter().member("rank", ranks).member("num", pointsOf(lord, run)));
        }
    }
}

void tellOfPurchase(const Player& player, ProductId id)
{
    const Run run = runOf(player, ACTIVITY_ONECE_PAY);
    const ProductRow* const product = player.config().find(id);
    for (const ActivityStepRow* const step : stepsOf(player.config(), run.id))
        if (run.isOpen() && product && step->need == product->rmb) {
            JsonWriter counts;
            countPurchases(player, run, *step, counts);
            tellUpdate(player, run.id, counts);
        }
}

void hear(const Player& player, const Deed& deed)
{
    if (deed.kind == payment::RECHARGED)
        tellOfRecharge(player);
    else if (deed.kind == payment::PURCHASED)
        tellOfPurchase(player, ProductId(deed.subject));
}

const Feature feature({
    .name = "paid ladders",
    .hooks = {ladder(ACTIVITY_ID_RECHARGE_REWARD), ladder(ACTIVITY_ID_SPEND_REWARD),
              Activity{.id = ACTIVITY_ID_RECHARGE,
                       .describe = describeRebate,
                       .claim = claimRebate,
                       .ends = mailLadderLeft},
              Activity{.id = ACTIVITY_ID_DAILY_RECHARGE,
                       .describe = describeDays,
                       .claim = claimDay,
                       .waits = hasStepToClaim,
                       .score = daysRecharged,
                       .ends = mailLadderLeft},
              Activity{.id = ACTIVITY_ONECE_PAY,
                       .describe = describePurchases,
                       .claim = claimPurchase,
                       .ends = mailGiftsLeft},
              Activity{.id = ACTIVITY_ID_RECHARGE_RANK, .describe = describeRace, .closes = payPatrons},
              Hears{hear}},
});

} // namespace
} // namespace realm
