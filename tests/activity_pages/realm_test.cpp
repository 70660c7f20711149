#include "data/config_row.hpp"
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using enum MsgCode;

class ActivityRules : public RealmFixture
{
protected:
    static Json detail(TestPlayer& lord, int id)
    {
        return lord.ask(ACTIVITY_INIT_VIEW, JsonWriter().member("id", id));
    }
    static std::string claim(TestPlayer& lord, int id, int defid = 0, int num = 0)
    {
        return lord.refusal(ACTIVITY_UPDATE_DETAIL,
                            JsonWriter().member("activityId", id).member("defid", defid).member("num", num));
    }
    // The set-up's time reaches the realm's timers.
    void go(const TestPlayer& lord, std::string_view commands)
    {
        setUp(lord, commands);
        pass(0s);
    }
    // All that his mails carry, but for what he has left elsewhere.
    std::int64_t mailed(const TestPlayer& lord, int item)
    {
        ItemAmounts all;
        for (const DbRow& row : world->db().query("SELECT items FROM mail WHERE player = ?"
                                                  " AND json_extract(content, '$.id') IS NOT 3104",
                                                  lord.id())) {
            ItemAmounts items;
            EXPECT_TRUE(unpack(row.text(0), items));
            addTo(all, items);
        }
        const auto found = std::ranges::find(all, ItemId(item), &ItemAmounts::value_type::first);
        return found == all.end() ? 0 : found->second;
    }
    std::vector<Cell> bossesAround(const TestPlayer& lord, BossId id)
    {
        std::vector<Cell> cells = cellsIn(*world, {{homeOf(inRealm(lord))}, 12});
        std::erase_if(cells, [id](const Cell& cell) {
            return !cell.event || !cell.event->boss || cell.event->boss->id != id;
        });
        return cells;
    }
};

TEST_F(ActivityRules, NothingIsGivenThatIsNotEarnedOrWasTaken)
{
    struct Case
    {
        std::string_view before;
        int id, defid, num;
        std::string_view first, second;
    };
    const Case cases[]{
        {"", 1, 0, 0, "ACTIVITY_TASK_NOT_FINISH", "ACTIVITY_TASK_NOT_FINISH"},
        {"", 2, 2, 0, "ACTIVITY_TASK_NOT_FINISH", "ACTIVITY_TASK_NOT_FINISH"},
        {"", 2, 1, 0, "", "ACTIVITY_TASK_REWAR_OVER"},
        {"", 3, 28, 0, "EVENT_NOT_REWARD", "EVENT_NOT_REWARD"},
        {"", 3, 1, 0, "", "ACTIVITY_TASK_REWAR_OVER"},
        {"diamonds 900", 4, 0, 0, "", "THAN_LIMIT_SHOP"},
        {"", 7, 0, 0, "", "ACTIVITY_TASK_REWAR_OVER"},
        {"", 43, 0, 0, "", "EVENT_NOT_REWARD"},
        {"did pillage 10000", 8, 1, 0, "ACTIVITY_TASK_NOT_FINISH", "ACTIVITY_TASK_NOT_FINISH"},
        {"did pillage 10001", 8, 1, 0, "", "ACTIVITY_TASK_REWAR_OVER"},
        {"did event 5 1", 48, 5, 0, "ACTIVITY_TASK_NOT_FINISH", "ACTIVITY_TASK_NOT_FINISH"},
        {"did event 5 2", 48, 5, 0, "", "ACTIVITY_TASK_REWAR_OVER"},
        {"did event 2 2; did carriageCollect 9999", 14, 3113, 0, "", "ACTIVITY_EXCHANGE_NUM_NOT_ENOUGH"},
        {"give 3102 9", 49, 49004, 2, "", "THAN_LIMIT_SHOP"},
        {"give 3102 9", 49, 49004, -1, "THAN_LIMIT_SHOP", "THAN_LIMIT_SHOP"},
        {"give 9010 99", 49, 61001, 1, "MIRACLE_SHOP_NOT_FOUND", "MIRACLE_SHOP_NOT_FOUND"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(concat(each.id, ' ', each.before));
        TestPlayer lord = newLord(concat("open ", each.id));
        setUp(lord, each.before);
        EXPECT_EQ(claim(lord, each.id, each.defid, each.num), each.first);
        EXPECT_EQ(claim(lord, each.id, each.defid, each.num), each.second);
    }
}

TEST_F(ActivityRules, GiftsWaitFromTheirDayOnAndARoundGoesOnWhereItStopped)
{
    TestPlayer ann = newLord("button 2");
    EXPECT_EQ(claim(ann, 2, 1), "");
    EXPECT_EQ(claim(ann, 3, 1), "");
    go(ann, "skip 2d");
    std::vector<std::int64_t> states;
    const Json week = detail(ann, 2)["list"];
    for (const Json day : week)
        states.push_back(day["status"].toInt());
    EXPECT_EQ(states, (std::vector<std::int64_t>{2, 1, 1, 4, 4, 4, 4}));
    EXPECT_EQ(claim(ann, 2, 2), "");
    EXPECT_EQ(claim(ann, 2, 4), "ACTIVITY_TASK_NOT_FINISH");

    for (int day = 2; day <= 28; ++day) {
        ASSERT_EQ(claim(ann, 3, day), "");
        EXPECT_EQ(detail(ann, 3)["currentDay"].toInt(), day);
        go(ann, "skip 1d");
    }
    EXPECT_EQ(detail(ann, 3)["list"].at(27)["status"].toInt(), ACTIVITY_STATUS_3);
    EXPECT_EQ(claim(ann, 3, 1), "");
}

TEST_F(ActivityRules, ThereAreThreeSlicesOfCakeADay)
{
    TestPlayer ann = newLord("open 43");
    for (int slice = 0; slice < 3; ++slice) {
        EXPECT_EQ(claim(ann, 43), "");
        go(ann, "skip 2h");
    }
    EXPECT_EQ(detail(ann, 43)["time"].toInt(), -1);
    EXPECT_EQ(claim(ann, 43), "EVENT_NOT_REWARD");
    go(ann, "skip 18h");
    EXPECT_EQ(claim(ann, 43), "");
}

TEST_F(ActivityRules, ACodeHoldsOnceInARunOfItsActivity)
{
    TestPlayer ann = newLord();
    const auto redeem = [&ann](std::string_view code) {
        return ann.refusal(ACTIVITY_REDEEM, JsonWriter().member("code", code));
    };
    EXPECT_EQ(redeem("  "), "GIFT_CODE_ERR_CHAR");
    EXPECT_EQ(redeem("LANTERNS"), "ACTIVITY_NO_OPEN");
    go(ann, "open 44");
    EXPECT_EQ(redeem(" Lanterns"), "");
    EXPECT_EQ(redeem("LANTERNS"), "GIFT_CODE_USE_CODE");
    go(ann, "open 44 next");
    EXPECT_EQ(redeem("LANTERNS"), "");
    EXPECT_EQ(owned(inRealm(ann), ItemId(3101)), 6);
}

TEST_F(ActivityRules, ThePointsShopSellsOnlyWhileItIsOpenAndAnewInEachRun)
{
    TestPlayer ann = newLord("give 9010 1000");
    const auto buyScrolls = [&ann](int amount) {
        return ann.refusal(SHOP_BUY, JsonWriter()
                                         .member("shopId", 61)
                                         .member("defId", 61003)
                                         .member("buyAmount", amount)
                                         .member("use", 0));
    };
    EXPECT_EQ(buyScrolls(1), "ACTIVITY_OVER");
    go(ann, "open 61");
    EXPECT_EQ(buyScrolls(3), "");
    EXPECT_EQ(buyScrolls(1), "THAN_LIMIT_SHOP");
    go(ann, "open 61 next");
    EXPECT_EQ(buyScrolls(1), "");
}

TEST_F(ActivityRules, TheFairMailsEveryStepThatItsDayHasReached)
{
    TestPlayer ann = newLord("did dailyBuilding 8");
    go(ann, "open 16");
    go(ann, "did tradeArmy 1000; did dailyBuilding 4");
    EXPECT_EQ(detail(ann, 16)["numIntegral"].toInt(), 160);
    go(ann, "close 16");
    EXPECT_EQ(mailed(ann, 1102), 3);
    EXPECT_EQ(mailed(ann, 1103), 2);
    EXPECT_EQ(mailed(ann, 1104), 0);
}

TEST_F(ActivityRules, AnAllianceWinsOnePlaceInTheRaceForTheForts)
{
    TestPlayer ann = newLord("alliance Larks; alliance-level 4; alliance-forts 2");
    TestPlayer bo = newLord("alliance Owls; alliance-forts 1");
    EXPECT_EQ(mailed(ann, 9008), 1000);
    EXPECT_EQ(mailed(bo, 9008), 500);
    EXPECT_FALSE(detail(bo, 32)["list"].at(2).has("familyName"));
    go(ann, "open 32 next");
    EXPECT_FALSE(detail(bo, 32)["list"].at(0).has("familyName"));
}

TEST_F(ActivityRules, OneBeastADayComesToTheGatesAndLeavesItsSpoils)
{
    TestPlayer ann = newLord("city 12; soldiers 107 500");
    const Tile home = homeOf(inRealm(ann));
    const auto look = [&] {
        ann.ask(WORLD_MAP_VIEW, JsonWriter().member("opt", 0).member("x", home.x).member("y", home.y));
        return bossesAround(ann, BEAST_OF_THE_YEAR);
    };
    EXPECT_TRUE(look().empty());
    go(ann, "open 50");
    ASSERT_EQ(look().size(), 1U);
    ASSERT_FALSE(
        war::order(inRealm(ann), SPRING_FESTIVAL_ATTACK, look().at(0).centre, {{SoldierId(107), 500}}));
    pass(10min);
    EXPECT_TRUE(look().empty());
    EXPECT_EQ(owned(inRealm(ann), ItemId(3101)), 1);
    EXPECT_EQ(owned(inRealm(ann), ItemId(3103)), 1);
    go(ann, "skip 1d");
    EXPECT_EQ(look().size(), 1U);

    go(ann, "lands 200; skip 1d"); // he holds all that lies near
    EXPECT_EQ(look().size(), 1U);
}

TEST_F(ActivityRules, TheDemonStandsWhereItWasAnnouncedAndTheStrongerArmyRanksFirst)
{
    TestPlayer ann = newLord("city 12; soldiers 101 400"), bo = newLord("city 12; soldiers 107 500");
    go(ann, "skip 4d");
    const Json announced = detail(ann, 59);
    const Tile gate{int(announced["mumbx"].toInt()), int(announced["mumby"].toInt())};
    EXPECT_EQ(announced["state"].toInt(), 0);
    go(ann, "open 59");
    ASSERT_FALSE(war::order(inRealm(ann), MUMBO_ATTACK, gate, {{SoldierId(101), 400}}));
    ASSERT_FALSE(war::order(inRealm(bo), MUMBO_ATTACK, gate, {{SoldierId(107), 500}}));
    pass(30min);

    const Json ranks = ann.ask(MSG_MUMBO_RANKINIT);
    const std::int64_t most = ranks["list"].at(0)["hurt"].toInt(),
                       least = ranks["list"].at(1)["hurt"].toInt();
    EXPECT_GT(least, 0);
    EXPECT_GT(most, 10 * least);
    EXPECT_EQ(ranks["curHp"].toInt(), ranks["allHp"].toInt() - most - least);
    go(ann, "close 59");
    EXPECT_TRUE(bossesAround(ann, NIGHT_DEMON).empty());
    EXPECT_EQ(mailed(bo, 1244), 2);
    EXPECT_EQ(mailed(ann, 1244), 1);
}

TEST_F(ActivityRules, NeighboursMarchOnTheDemonButLeaveItStanding)
{
    TestPlayer ann = newLord("city 12; neighbours 4; open 59");
    passAwake(6h);
    const Json ranks = ann.ask(MSG_MUMBO_RANKINIT);
    EXPECT_GT(ranks["list"].size(), 0U);
    EXPECT_GT(ranks["curHp"].toInt(), ranks["allHp"].toInt() / 2);
}

} // namespace
