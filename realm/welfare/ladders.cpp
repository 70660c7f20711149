// Rewards in steps that never end: the growth fund's by the town centre's level, those for diamonds bought,
// and those that all lords get when enough of them have a VIP level.
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/neighbours.hpp"
#include "realm/pay/products.hpp"
#include "realm/welfare/welfare.hpp"

#include <algorithm>

namespace realm::welfare {
namespace {

using namespace calendar;

// A claim is kept under a run, which is an id and a number. The fund's number is counted up by
// nextFundToPay when several were paid; the other two ladders stay with this one run.
const Run FUND_LEVELS{.id = ACTIVITY_ID_FOUNDATION}, VIP_LEVELS{.id = ActivityId(305)},
    RECHARGES{.id = ActivityId(306)};

// --- The fund ---

const ProductRow& fundOf(const Player& player)
{
    // Only the first product of this type is the fund. With none in the configuration, at throws.
    return *payment::productsOf(player.config(), FUND).at(0);
}

std::int64_t fundsOf(const Player& player)
{
    return tally(player, payment::PURCHASED, fundOf(player).id.number());
}

// Without a fund the centre counts as level 0. This is how every level with a positive need stays
// out of reach until the purchase, with no further check for it.
int levelPaidFor(const Player& player)
{
    return fundsOf(player) > 0 ? centreLevel(player) : 0;
}

bool isFundOnSale(const Player& player, const ProductRow&)
{
    return hasWindow(player);
}

// One that was paid while the receipt of another waited is worth as much, so each pays every level once.
Run nextFundToPay(const Player& player, const ActivityStepRow& level)
{
    Run fund = FUND_LEVELS;
    // Finds the first paid fund for which this level is still unclaimed. With two funds, a level
    // that was claimed once moves on to the second run. Once that is claimed too, the search stops
    // there, since no third was paid, and the level shows as claimed.
    while (isClaimed(player, fund, level.place()) && fund.number + 1 < fundsOf(player))
        ++fund.number;
    return fund;
}

// The level reached is passed in, so that a caller can work it out once and use it for a whole
// list. The fund's runs are looked at only for levels within reach.
ClaimState stateOfLevel(const Player& player, const ActivityStepRow& level, int reached)
{
    return reached < level.need ? ClaimState::BelowTarget
                                : stateOf(player, nextFundToPay(player, level), level, reached);
}

// All its diamonds, and their worth against its price.
std::vector<std::int64_t> multiplyingOf(const Player& player)
{
    std::int64_t diamonds = fundOf(player).diamond;
    // Only the first item of each step is counted, so the diamonds have to stand first there. A
    // fund of 1000 with steps of 500 and 1500 comes to 3000.
    for (const ActivityStepRow* const level : stepsOf(player.config(), FUND_LEVELS.id))
        diamonds += level->items.at(0).second;
    return {diamonds, fundOf(player).pricePercent};
}

JsonWriter describeLevel(const Player& player, const ActivityStepRow& level)
{
    return JsonWriter()
        .member("lv", level.need)
        .member("status", calendar::statusOf(stateOfLevel(player, level, levelPaidFor(player))));
}

void showFund(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    // Clients get one reward for each level, the first item, although a step can hold more.
    for (const ActivityStepRow* const level : stepsOf(player.config(), FUND_LEVELS.id))
        list.push_back(describeLevel(player, *level).member("rewarder", asPairs(level->items).at(0)));
    player.send(MsgCode::GROWTH_FUND_INIT, JsonWriter()
                                               .member("activityId", FUND_LEVELS.id)
                                               .member("multiplying", multiplyingOf(player))
                                               .member("activateGrowUp", int(fundsOf(player) > 0))
                                               .member("rid", fundOf(player).id)
                                               .member("list", list));
}

void claimLevel(Player& player, const Json& content)
{
    requireWindow(player);
    // The client names the centre's level and not the step's place, so the step is looked up by
    // its need.
    for (const ActivityStepRow* const level : stepsOf(player.config(), FUND_LEVELS.id))
        if (level->need == content["lv"].toInt()) {
            // The run is chosen at the moment of the claim. After it, describeLevel chooses anew,
            // so with a second fund the same level can show as claimable again.
            const ItemAmounts given =
                claimStep(player, nextFundToPay(player, *level), level->place(), levelPaidFor(player));
            return player.send(MsgCode::GROWTH_FUND_UPDATE, describeLevel(player, *level)
                                                                .member("activateGrowUp", 1)
                                                                .member("rewarder", asPairs(given).at(0)));
        }
    // Reached only when no step has the level that was asked for.
    throw Refusal{"EVENT_NOT_REWARD"};
}

void fundIsBought(const Player& player, const ProductRow&)
{
    // One purchase can make several levels claimable at once, and this message describes a single
    // level, so each gets its own.
    for (const ActivityStepRow* const level : stepsOf(player.config(), FUND_LEVELS.id))
        player.send(MsgCode::GROWTH_FUND_UPDATE, describeLevel(player, *level).member("activateGrowUp", 1));
}

void writeFundState(const Player& player, JsonWriter& tips)
{
    // The level reached is read once, when the lambda is made, and not again for each step.
    const auto waits = [&player, reached = levelPaidFor(player)](const ActivityStepRow* level) {
        return stateOfLevel(player, *level, reached) == ClaimState::Claimable;
    };
    if (hasWindow(player))
        tips.member("growthFund", int(std::ranges::any_of(stepsOf(player.config(), FUND_LEVELS.id), waits)));
}

// There it says how much more that is than its price.
void writeFundInShop(const Player& player, JsonWriter& shop)
{
    std::vector<std::int64_t> multiplying = multiplyingOf(player);
    // Turns the whole worth into the surplus: 400 percent of the price is sent as 300.
    multiplying.at(1) -= 100;
    // The first fund takes this entry out of the shop.
    if (fundsOf(player) == 0)
        shop.member("fund", JsonWriter().member("multiplying", multiplying));
}

// --- Diamonds bought: one step at a time ---

// The last stays when all are claimed.
const ActivityStepRow& rechargeStepOf(const Player& player)
{
    // The steps are taken in the order of the list, and the first unclaimed one is the present
    // one, whether or not it has been reached.
    const std::vector<const ActivityStepRow*> steps = stepsOf(player.config(), RECHARGES.id);
    for (const ActivityStepRow* const step : steps)
        if (!isClaimed(player, RECHARGES, step->place()))
            return *step;
    // With an empty list the index would wrap round to a huge number, and at throws instead of
    // reading past the end.
    return *steps.at(steps.size() - 1);
}

JsonWriter describeRecharge(const Player& player)
{
    const ActivityStepRow& step = rechargeStepOf(player);
    // "stop" can become 1 only when every step is claimed, because rechargeStepOf otherwise
    // returns an unclaimed one.
    return JsonWriter()
        .member("rewards", asPairs(step.items))
        .member("cur", tally(player, payment::RECHARGED))
        .member("max", step.need)
        .member("stop", int(isClaimed(player, RECHARGES, step.place())));
}

void showRecharge(Player& player, const Json&)
{
    player.send(MsgCode::MULATIVE_RECHARGE_WELFALE, describeRecharge(player));
}

void claimRecharge(Player& player, const Json&)
{
    requireWindow(player);
    // The request names no step; the present one is chosen here, so they can only be claimed in
    // order. The answer below already describes the next one.
    claimStep(player, RECHARGES, rechargeStepOf(player).place(), tally(player, payment::RECHARGED));
    player.send(MsgCode::GET_MULATIVE_RECHARGE_WELFALE, describeRecharge(player));
}

// --- VIP together: a step's place is the level, and it needs so many lords ---

struct Vip
{
    std::int64_t level;
    std::int64_t lord;
};

// The highest first.
std::vector<Vip> vipsOf(World& world)
{
    // Goes through all lords at each call and keeps nothing between calls. Those without a VIP
    // level are left out, and lords with equal levels stay in the order in which they were found.
    std::vector<Vip> vips;
    for (const Player& lord : allLords(world))
        if (const auto level = measure(lord, Goal("vipLevel")); level && level->value > 0)
            vips.push_back({level->value, lord.id()});
    std::ranges::stable_sort(vips, std::greater(), &Vip::level);
    return vips;
}

std::int64_t countFrom(const std::vector<Vip>& vips, std::int64_t level)
{
    // A higher level also counts for the lower ones. With lords at 5, 3 and 1, level 3 has two.
    return std::ranges::count_if(vips, [level](const Vip& vip) { return vip.level >= level; });
}

void showVips(Player& player, const Json&)
{
    // This limits only the names; the numbers beside the steps count all VIPs.
    constexpr std::size_t MOST_NAMED = 10;
    const std::vector<Vip> vips = vipsOf(player.world());
    std::vector<JsonWriter> rows, names;
    for (const ActivityStepRow* const step : stepsOf(player.config(), VIP_LEVELS.id))
        rows.push_back(JsonWriter()
                           .member("vipLevel", step->place())
                           .member("state", int(isClaimed(player, VIP_LEVELS, step->place())))
                           .member("num", countFrom(vips, step->place()))
                           .member("Maxnum", step->need)
                           .member("reward", asPairs(step->items)));
    for (const Vip& vip : vips)
        if (names.size() < MOST_NAMED)
            names.push_back(
                JsonWriter().member("name", nameOf({player.world(), vip.lord})).member("vip", vip.level));
    player.send(MsgCode::MSG_BIGBROTHER_INIT, JsonWriter().member("allReward", rows).member("list", names));
}

void claimVips(Player& player, const Json& content)
{
    requireWindow(player);
    const std::int64_t level = content["vipLevel"].toInt();
    // The lords are counted afresh for each claim, so nothing depends on the number that the
    // client was last shown.
    const ItemAmounts given = claimStep(player, VIP_LEVELS, level, countFrom(vipsOf(player.world()), level));
    player.send(MsgCode::MSG_BIGBROTHER_GETREWARDS,
                JsonWriter().member("vipLevel", level).member("oldreward", asPairs(given)));
}

// Without VIP time, so that it gives them no privileges.
std::string vipOfNeighbour(int centre)
{
    // The division drops the remainder: a centre of level 10 gives VIP 2. Below level 4 it gives
    // 0, which is raised to 1.
    return concat("vip ", std::max(1, centre / 4), " 0s");
}

const Feature feature({
    .name = "welfare ladders",
    .requests = {{MsgCode::GROWTH_FUND_INIT, showFund},
                 {MsgCode::GROWTH_FUND_UPDATE, claimLevel},
                 {MsgCode::MULATIVE_RECHARGE_WELFALE, showRecharge},
                 {MsgCode::GET_MULATIVE_RECHARGE_WELFALE, claimRecharge},
                 {MsgCode::MSG_BIGBROTHER_INIT, showVips},
                 {MsgCode::MSG_BIGBROTHER_GETREWARDS, claimVips}},
    .hooks = {payment::Sells{.type = FUND, .isOnSale = isFundOnSale, .credited = fundIsBought},
              payment::InPackageShop{writeFundInShop}, TipState{writeFundState},
              Opens{OpenButtonID_GrowthFund, hasWindow}, Opens{OpenButtonID_RechargeWelfare, hasWindow},
              Opens{OpenButtonID_BigBrotherLeader, hasWindow}, Lift{vipOfNeighbour}},
});

} // namespace
} // namespace realm::welfare
