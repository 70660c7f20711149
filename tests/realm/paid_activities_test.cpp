// The rules of the activities for money and for ranks, and of the wheels.
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"
#include "realm/war/digging.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using enum MsgCode;

class PaidActivities : public RealmFixture
{
protected:
    static Json detail(TestPlayer& lord, int id)
    {
        return lord.ask(ACTIVITY_INIT_VIEW, JsonWriter().member("id", id));
    }
    static std::string claim(TestPlayer& lord, int id, int defid, int stage = 0)
    {
        return lord.refusal(
            ACTIVITY_UPDATE_DETAIL,
            JsonWriter().member("activityId", id).member("defid", defid).member("typeid", stage));
    }
    static Json spin(TestPlayer& lord, int times)
    {
        return lord.ask(ACTIVITY_UPDATE_DETAIL,
                        JsonWriter().member("activityId", 6).member("defid", 0).member("num", times));
    }
    void go(const TestPlayer& lord, std::string_view commands)
    {
        setUp(lord, commands);
        pass(0s);
    }
    int mailsWith(const TestPlayer& lord, int activity, int rank)
    {
        const ItemAmounts prize = calendar::prizeFor(config(), ActivityId(activity), rank);
        int count = 0;
        for (const DbRow& row : world->db().query("SELECT items FROM mail WHERE player = ?", lord.id())) {
            const Json mail = Json::parse(JsonWriter().member("items", row.text(0)).text()).value();
            count += readItemAmounts(mail["items"]) == prize;
        }
        return count;
    }
    bool sells(const TestPlayer& lord, int product)
    {
        return payment::isOnSale(inRealm(lord), config()[ProductId(product)]);
    }
};

constexpr std::string_view NOT_EARNED = "ACTIVITY_TASK_NOT_FINISH", TAKEN = "ACTIVITY_TASK_REWAR_OVER";

TEST_F(PaidActivities, ADayCountsOnceHoweverMuchIsBoughtOnIt)
{
    TestPlayer ann = newLord("open 25; purchase 1; purchase 3");
    EXPECT_EQ(claim(ann, 25, 1), "");
    EXPECT_EQ(claim(ann, 25, 2), NOT_EARNED);
    go(ann, "skip 2d; purchase 1");
    EXPECT_EQ(claim(ann, 25, 2), "");
    EXPECT_EQ(claim(ann, 25, 2), TAKEN);
    EXPECT_EQ(detail(ann, 25)["index"].toInt(), 2);
}

TEST_F(PaidActivities, EachPurchaseAtAPriceBringsItsGiftUpToThreeTimes)
{
    TestPlayer ann = newLord("purchase 1; open 60; purchase 2");
    EXPECT_EQ(claim(ann, 60, 1), NOT_EARNED); // bought before it began
    EXPECT_EQ(claim(ann, 60, 2), "");
    EXPECT_EQ(claim(ann, 60, 2), NOT_EARNED);
    go(ann, "purchase 107; purchase 2; purchase 2");
    for (const std::string_view answer : {std::string_view(), std::string_view(), NOT_EARNED})
        EXPECT_EQ(claim(ann, 60, 2), answer);
}

TEST_F(PaidActivities, PacksAreSoldOnlyWithinTheirTimeAndLimit)
{
    TestPlayer ann = newLord();
    EXPECT_FALSE(sells(ann, 1101) || sells(ann, 1113));
    EXPECT_TRUE(sells(ann, 1121));
    go(ann, "open 11; purchase 1113");
    EXPECT_FALSE(sells(ann, 1113));
    EXPECT_TRUE(sells(ann, 1111));
    go(ann, concat("skip ", detail(ann, 11)["rewarder"].at(0)["time"].toInt() + 1, 's'));
    EXPECT_FALSE(sells(ann, 1111));
    EXPECT_TRUE(sells(ann, 1112));
    go(ann, "open 19");
    EXPECT_TRUE(sells(ann, 1101));
    go(ann, "close 19");
    EXPECT_FALSE(sells(ann, 1101) || sells(ann, 1121));
}

TEST_F(PaidActivities, APatronBelowTheLeastAmountGetsTheLastPrizeWhateverHisRank)
{
    TestPlayer ann = newLord("open 22; purchase 3"), bo = newLord("purchase 2"), cy = newLord();
    go(ann, "close 22");
    EXPECT_EQ(mailsWith(ann, 22, 1), 1);
    EXPECT_EQ(concat(mailsWith(bo, 22, 2), mailsWith(bo, 22, 11), mailsWith(cy, 22, 11)), "010");
}

TEST_F(PaidActivities, APackIsWorthWhatItsSealSays)
{
    for (const ProductRow& pack : config().all<ProductRow>()) {
        const double inDiamonds = 2.0 * double(pack.rmb + 1); // 0.99 buys 200
        const auto worth = double(pack.diamond + payment::worthOf(config(), pack.itemId));
        if (pack.itemId && pack.pricePercent != 100) {
            EXPECT_NEAR(pack.pricePercent, 100 * worth / inDiamonds, 5) << pack.id.number();
        }
    }
}

TEST_F(PaidActivities, TheRebateWritesItsDaysAsItsReaderDoes)
{
    TestPlayer ann = newLord("open 5");
    readIn(ann, "de");
    EXPECT_EQ(detail(ann, 5)["startDate"].toText().find('.'), 2u); // "03.01.2027"
}

TEST_F(PaidActivities, DigsBringTwiceAsMuchOnlyOnTheirDay)
{
    const TestPlayer ann = newLord();
    const auto found = [&](Millis at) {
        std::int64_t count = 0;
        attempt([&] { count = war::digOnce(*world, {{ItemId(7011), 1}}, at).at(0).second; });
        return count;
    };
    EXPECT_EQ(found(world->now()), 1);
    go(ann, "open 23");
    EXPECT_EQ(found(world->now()), 2);
    EXPECT_EQ(found(world->now() - 1ms), 1);
}

TEST_F(PaidActivities, WhatWasEarnedAndNotCollectedComesByMail)
{
    const auto expected = [](std::initializer_list<int> steps) {
        ItemAmounts items;
        for (const int step : steps)
            addTo(items, config()[Id<ActivityStepRow>(step)].items);
        return items;
    };
    struct Case
    {
        std::string_view commands; // while it runs
        int id, defid, stage;      // of the one that is collected
        ItemAmounts left;
    };
    const Case cases[]{
        {"purchase 3", 20, 1, 0, expected({20002})},
        {"purchase 2; purchase 2; purchase 2", 60, 2, 0, expected({60002, 60002})},
        {"did dailyBuilding 3; skip 1d; did dailyTech 1", 68, 300, 68002, expected({68001, 68002})},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.id);
        TestPlayer ann = newLord(concat("open ", one.id, " next"));
        go(ann, one.commands);
        EXPECT_EQ(claim(ann, one.id, one.defid, one.stage), "");
        go(ann, concat("close ", one.id));
        EXPECT_EQ(broughtAfter(ann, one.id), one.left);
    }
}

TEST_F(PaidActivities, EachStageHasItsOwnChestsAndItsOwnBestDeed)
{
    TestPlayer ann = newLord("open 68; did dailyBuilding 1");
    EXPECT_EQ(claim(ann, 68, 800, 68001), NOT_EARNED);
    EXPECT_EQ(claim(ann, 68, 300, 68001), "");
    EXPECT_EQ(claim(ann, 68, 300, 68001), TAKEN);
    go(ann, "skip 1d; did dailyBuilding 1");
    EXPECT_EQ(claim(ann, 68, 300, 68002), NOT_EARNED);
    go(ann, "did dailyTech 1");
    EXPECT_EQ(claim(ann, 68, 300, 68001), "ACTIVITY_OVER"); // from yesterday's page
    EXPECT_EQ(claim(ann, 68, 300, 68002), "");
    const Json page = detail(ann, 68);
    EXPECT_EQ(concat(page["stage"].toInt(), ' ', page["number"].toInt(), ' ', page["nm"].toInt()),
              "2 400 700");
}

TEST_F(PaidActivities, TheElectionPaysEachDayAndTheWhole)
{
    TestPlayer ann = newLord("open 12"), bo = newLord();
    go(ann, "did tradeArmy 500");
    go(bo, "did tradeArmy 100; skip 1d");
    go(bo, "did tradeArmy 100; skip 1d");
    EXPECT_EQ(concat(mailsWith(ann, 112, 1), mailsWith(bo, 112, 1), mailsWith(bo, 112, 2)), "111");
    go(ann, "close 12");
    EXPECT_EQ(concat(mailsWith(ann, 12, 1), mailsWith(bo, 12, 2), mailsWith(bo, 12, 1)), "110");
}

TEST_F(PaidActivities, LandIsRankedByItsLevelsAndPaid)
{
    TestPlayer ann = newLord("city 10; lands 6; open 65"), bo = newLord("city 10; lands 1");
    const Json page = detail(bo, 65);
    EXPECT_EQ(concat(page["landNum"].toInt(), ' ', page["rank"].toInt()), "1 2");
    go(ann, "close 65");
    EXPECT_EQ(mailsWith(ann, 65, 1), 1);
}

TEST_F(PaidActivities, TheOldestPointsAreSpentFirstAndExpireAfterThreeDays)
{
    TestPlayer ann = newLord("button 2; did dailyBuilding 15; skip 1d; did dailyTech 500; purchase 1");
    EXPECT_EQ(detail(ann, 6)["activityNum"].toInt(), 300 + 1000 + 100);
    EXPECT_EQ(spin(ann, 10)["alertId"].toInt(), 568);
    EXPECT_EQ(spin(ann, 1)["vigour"].toInt(), 1200);
    go(ann, "skip 2d");
    const Json points = ann.ask(ACTIVITY_VIGOUR_INFO);
    EXPECT_EQ(concat(points["sv"].toInt(), ' ', points["pv"].toInt()), "1000 100");
    EXPECT_EQ(points["list"].at(1)["value"].toInt(), 100);
}

TEST_F(PaidActivities, TheJackpotGrowsByWhatIsPaidAndHalfOfItIsWon)
{
    TestPlayer ann = newLord("diamonds 1000000; open 71");
    std::int64_t jackpot = 2000;
    for (int round = 0; round < 300; ++round) {
        pass(5s);
        const std::int64_t before = owned(inRealm(ann), DIAMOND_GET);
        const Json results = ann.ask(TURNTABLE_START, JsonWriter().member("type", 2));
        ASSERT_EQ(results["list"].size(), 10u);
        ASSERT_EQ(results["free"].toInt(), 1);
        jackpot += 180;
        std::int64_t won = 0;
        for (const Json result : results["list"])
            if (result["itemId"].toInt() == 8298) {
                won += jackpot / 2;
                jackpot = std::max<std::int64_t>(2000, jackpot - jackpot / 2);
            }
        ASSERT_EQ(owned(inRealm(ann), DIAMOND_GET), before - 900 + won);
        ASSERT_EQ(ann.last(DIAMONDS_JACKPOT)["jackpot"].toInt(), jackpot);
        if (won > 0)
            break;
    }
    EXPECT_GT(ann.ask(DIMOND_TURNTABLE)["dlist"].size(), 0u);
    go(ann, "close 71");
    EXPECT_EQ(ann.refusal(TURNTABLE_START, JsonWriter().member("type", 1)), "ACTIVITY_OVER");
}

} // namespace
