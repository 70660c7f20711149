#include "data/config/activities.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "net/codes.hpp"
#include "realm/city/workers.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using enum MsgCode;

// The clock begins on 14 November.
class WelfareRules : public RealmFixture
{
protected:
    static JsonWriter with(std::string_view member, int value) { return JsonWriter().member(member, value); }
    bool sells(const TestPlayer& lord, int product)
    {
        return payment::isOnSale(inRealm(lord), config()[ProductId(product)]);
    }
    std::int64_t diamonds(const TestPlayer& lord) { return owned(inRealm(lord), DIAMOND_GET); }
    const ItemAmounts& stepItems(int step) { return config()[Id<ActivityStepRow>(step)].items; }
};

constexpr std::string_view WINDOW = "button 13; button 22; ";

TEST_F(WelfareRules, NothingIsGivenThatIsNotEarnedOrWasTaken)
{
    constexpr std::string_view UNEARNED = "ACTIVITY_TASK_NOT_FINISH", TAKEN = "ACTIVITY_TASK_REWAR_OVER",
                               NONE = "EVENT_NOT_REWARD";
    struct Case
    {
        std::string_view before;
        MsgCode code;
        JsonWriter content;
        std::string_view first, second;
    };
    const Case cases[]{
        {"", MONTHLY_SIGN_IN_DAILY, {}, "", TAKEN},
        {"", MONTHLY_SIGN_IN_TOTAL, with("day", 3), UNEARNED, UNEARNED},
        {"", MONTHLY_SIGN_IN_TOTAL, with("day", 0), NONE, NONE},
        {"", SEVENDAYS_LOGANGET, with("day", 1), "", TAKEN},
        {"", SEVENDAYS_LOGANGET, with("day", 2), UNEARNED, UNEARNED},
        {"", CHINA_ZERO_ACTGET, with("day", 1), "", TAKEN},
        {"", GLOBAL_ZERO_ACTGET, with("day", 1), "ACTIVITY_OVER", "ACTIVITY_OVER"},
        {"", UPDATE_MONTH, with("id", 1003), NONE, NONE},
        {"", UPDATE_MONTH, with("id", 1), NONE, NONE},
        {"purchase 1003", UPDATE_MONTH, with("id", 1003), "", TAKEN},
        {"city 5", GROWTH_FUND_UPDATE, with("lv", 5), UNEARNED, UNEARNED},
        {"city 5; purchase 1010", GROWTH_FUND_UPDATE, with("lv", 5), "", TAKEN},
        {"city 5; purchase 1010", GROWTH_FUND_UPDATE, with("lv", 8), UNEARNED, UNEARNED},
        {"purchase 1", GET_MULATIVE_RECHARGE_WELFALE, {}, "", UNEARNED},
        {"", MSG_BIGBROTHER_GETREWARDS, with("vipLevel", 8), UNEARNED, UNEARNED},
        {"vip 8", MSG_BIGBROTHER_GETREWARDS, with("vipLevel", 8), "", TAKEN},
        {"", MSG_BIGBROTHER_GETREWARDS, with("vipLevel", 8), "", TAKEN}, // by the lord before him
        {"purchase 1081", MSG_DAILY_PACK_GET, with("pkgId", 1), "", NONE},
        {"purchase 1081", MSG_DAILY_PACK_GET, with("pkgId", 2), NONE, NONE},
        {"", MSG_DAILY_PACK_GET, with("pkgId", 4), NONE, NONE},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(concat(nameOf(one.code), one.content.text(), " after ", one.before));
        TestPlayer lord = newLord(concat(WINDOW, one.before));
        EXPECT_EQ(lord.refusal(one.code, one.content), one.first);
        EXPECT_EQ(lord.refusal(one.code, one.content), one.second);
    }
}

TEST_F(WelfareRules, NothingIsGivenBeforeTheWindowIsOpen)
{
    TestPlayer lord = newLord("city 5; vip 8; purchase 1; purchase 1003; purchase 1010");
    EXPECT_FALSE(sells(lord, 1004) || sells(lord, 1010));
    const std::pair<MsgCode, JsonWriter> claims[]{{MONTHLY_SIGN_IN_DAILY, {}},
                                                  {MONTHLY_SIGN_IN_TOTAL, with("day", 3)},
                                                  {CHINA_ZERO_ACTGET, with("day", 1)},
                                                  {UPDATE_MONTH, with("id", 1003)},
                                                  {GROWTH_FUND_UPDATE, with("lv", 5)},
                                                  {GET_MULATIVE_RECHARGE_WELFALE, {}},
                                                  {MSG_BIGBROTHER_GETREWARDS, with("vipLevel", 8)}};
    for (const auto& [code, content] : claims)
        EXPECT_EQ(lord.refusal(code, content), "PROCESS_NOT_OPEN") << nameOf(code);
}

TEST_F(WelfareRules, AMissedDayOnlyPutsOffTheNextChestAndANewMonthBeginsEmpty)
{
    TestPlayer lord = newLord(WINDOW);
    for (const Millis pause : {24h, 48h, 0h}) {
        lord.ask(MONTHLY_SIGN_IN_DAILY);
        pass(pause);
    }
    Json month = lord.ask(MONTHLY_SIGN_IN_INFOS);
    EXPECT_EQ(month["dayAward"].size(), 30u);
    EXPECT_EQ(month["index"].toInt(), 3);
    EXPECT_EQ(month["continuity"].toInt(), 3) << "clients count the days to the next chest from it";

    pass(14 * 24h);
    EXPECT_EQ(broughtAfter(lord, 304), stepItems(304001));
    month = lord.ask(MONTHLY_SIGN_IN_INFOS);
    EXPECT_EQ(month["dayAward"].size(), 31u);
    EXPECT_EQ(month["index"].toInt(), 0);
    EXPECT_FALSE(month["addupAward"].at(0)["state"].toBool());
}

TEST_F(WelfareRules, AFestivalsGiftsThatWereNotCollectedComeByMail)
{
    TestPlayer lord = newLord(WINDOW);
    pass(24h);
    EXPECT_EQ(lord.refusal(CHINA_ZERO_ACTGET, with("day", 1)), "");
    lord.disconnect();
    pass(13 * 24h);
    lord.enter(); // in the next one
    EXPECT_EQ(broughtAfter(lord, 301), stepItems(301002));
}

TEST_F(WelfareRules, ACardPaysWhatItPromisesAndIsThenOnSaleAgain)
{
    TestPlayer lord = newLord(WINDOW);
    const Json card = lord.ask(CHECK_MONTH, with("select", 2))["list"].at(0);
    const int id = int(card["id"].toInt());
    const std::int64_t before = diamonds(lord);
    setUp(lord, concat("purchase ", id));
    for (std::int64_t left = card["total"].toInt(); left-- > 0; pass(24h)) {
        EXPECT_FALSE(sells(lord, id));
        EXPECT_EQ(lord.ask(UPDATE_MONTH, with("id", id))["day"].toInt(-1), left);
    }
    EXPECT_EQ(diamonds(lord) - before,
              card["buyNum"].toInt() + card["total"].toInt() * readItemAmounts(card["items"]).at(0).second);
    EXPECT_NE(lord.refusal(UPDATE_MONTH, with("id", id)), "");
    EXPECT_TRUE(sells(lord, id));

    // Two payments that cross each other are both worth their days; one that is missed is lost.
    setUp(lord, concat("purchase ", id, "; purchase ", id));
    pass(24h);
    EXPECT_EQ(lord.ask(UPDATE_MONTH, with("id", id))["day"].toInt(), 2 * card["total"].toInt() - 2);
}

// Each of two payments that cross each other.
TEST_F(WelfareRules, EachPaymentForTheFundPaysWhatItPromises)
{
    TestPlayer lord = newLord(concat(WINDOW, "city 26"));
    const Json fund = lord.ask(GROWTH_FUND_INIT);
    const std::int64_t before = diamonds(lord);
    const auto collectAll = [&] {
        for (const Json level : fund["list"])
            EXPECT_EQ(lord.refusal(GROWTH_FUND_UPDATE, with("lv", int(level["lv"].toInt()))), "");
    };
    EXPECT_TRUE(sells(lord, 1010));
    setUp(lord, "purchase 1010");
    collectAll();
    EXPECT_EQ(diamonds(lord) - before, fund["multiplying"].at(0).toInt());
    EXPECT_FALSE(sells(lord, 1010));

    setUp(lord, "purchase 1010");
    EXPECT_EQ(lord.ask(GROWTH_FUND_INIT)["list"].at(0)["status"].toInt(), 1);
    collectAll();
    EXPECT_EQ(diamonds(lord) - before, 2 * fund["multiplying"].at(0).toInt());
    EXPECT_NE(lord.refusal(GROWTH_FUND_UPDATE, with("lv", 5)), "");
}

TEST_F(WelfareRules, ADailyPacksBoxWaitsOverNightAndComesOnce)
{
    TestPlayer lord = newLord("purchase 1081");
    const ItemId box = config()[ProductId(1081)].itemId;
    EXPECT_EQ(owned(inRealm(lord), config()[box].contents.at(0).first), 0);
    EXPECT_FALSE(sells(lord, 1081));
    pass(24h);
    EXPECT_EQ(lord.ask(MSG_DAILY_PACK_GET, with("pkgId", 1))["state"].toInt(-1), 0);
    EXPECT_EQ(owned(inRealm(lord), box), 1);
}

TEST_F(WelfareRules, OnlyWhatIsOnOfferCanBeOrdered)
{
    TestPlayer lord = newLord();
    EXPECT_FALSE(sells(lord, 1031));
    setUp(lord, "button 8");
    EXPECT_TRUE(sells(lord, 1031));
    EXPECT_FALSE(sells(lord, 1032));

    pass(12h);
    EXPECT_FALSE(sells(lord, 1031));
    EXPECT_FALSE(lord.last(LIMIT_PACKAGE_PUSH_INIT).has("rid"));
    pass(30h);
    EXPECT_TRUE(sells(lord, 1032));

    setUp(lord, "purchase 1031"); // a late payment
    EXPECT_TRUE(sells(lord, 1032));
    setUp(lord, "purchase 1032");
    EXPECT_FALSE(sells(lord, 1032));

    // Who has paid is never offered a first recharge again.
    pass(10 * 24h);
    EXPECT_FALSE(sells(lord, 1021));
    EXPECT_EQ(lord.refusal(NEWPUSHFIRST_INITDATA), "ACTIVITY_OVER");
}

TEST_F(WelfareRules, AFirstRechargeIsOfferedOnlyOnce)
{
    TestPlayer lord = newLord("button 8");
    for (const bool offered : {true, false, false, false}) {
        EXPECT_EQ(sells(lord, 1021), offered);
        pass(3 * 24h);
    }
}

TEST_F(WelfareRules, PacksFollowABattleAndAnEmptiedStoreOnceADay)
{
    TestPlayer lord = newLord("button 8; stock 10000");
    const auto spend = [&](std::int64_t food) { attempt([&] { pay(inRealm(lord), {.food = food}); }); };
    spend(1000);
    EXPECT_FALSE(sells(lord, 1061));
    spend(owned(inRealm(lord), FOOD_GET));
    EXPECT_TRUE(sells(lord, 1061));

    for (const auto& [pause, offered] : {std::pair(0h, true), {3h, false}, {21h, true}}) {
        pass(pause);
        setUp(lord, "did pvpBattle 1");
        EXPECT_EQ(sells(lord, 1051), offered) << pause.count();
    }
}

TEST_F(WelfareRules, WhoReturnsAfterLongIsMadeAnOfferButNotAtTheGate)
{
    TestPlayer lord = newLord("button 8; purchase 1");
    for (const auto& [absence, offered] : {std::pair(0h, false), {48h, false}, {168h, true}}) {
        lord.disconnect();
        pass(absence);
        lord.enter();
        EXPECT_FALSE(lord.has(NEWPUSHBACK_INITDATA));
        pass(5min);
        EXPECT_EQ(lord.has(NEWPUSHBACK_INITDATA), offered) << absence.count();
    }

    // Its button shows the set again, until both packs are bought. The other offers stay.
    for (const auto& [bought, left] :
         {std::pair("purchase 1071; purchase 102", true), {"purchase 1072", false}}) {
        EXPECT_TRUE(lord.last(FIRST_CHARGE_INIT)["firstRecharge"]["have"].toBool());
        lord.ask(NEWPUSHFIRST_INITDATA);
        EXPECT_EQ(lord.last(NEWPUSHBACK_INITDATA)["list"].size(), 2u);
        setUp(lord, bought);
        EXPECT_FALSE(sells(lord, 1071));
        EXPECT_EQ(sells(lord, 1072), left);
    }
    EXPECT_FALSE(lord.last(FIRST_CHARGE_INIT)["firstRecharge"]["have"].toBool());
    EXPECT_FALSE(lord.has(PACKAGEBUYINFO)) << "clients drop the limited offer then";
}

TEST_F(WelfareRules, APaymentOpensNoWindowAndLeavesTheRestOfItsSetOnSale)
{
    TestPlayer lord = newLord("button 8");
    const int workers = workersOf(inRealm(lord)).owned;
    lord.forgetHeard();
    setUp(lord, "purchase 1021");
    EXPECT_EQ(workersOf(inRealm(lord)).owned, workers + 5);
    EXPECT_FALSE(lord.has(NEWPUSHFIRST_INITDATA));
    EXPECT_TRUE(lord.last(FIRST_CHARGE_INIT)["firstRecharge"]["have"].toBool());
    EXPECT_EQ(lord.ask(NEWPUSHFIRST_INITDATA)["list"].at(0)["state"].toInt(), 1);
    EXPECT_TRUE(sells(lord, 1022));
}

TEST_F(WelfareRules, EachLordReadsHisCardsInHisOwnLanguage)
{
    TestPlayer lords[]{newLord(), newLord()};
    const char* const languages[]{"hans", "en"};
    for (const int i : {0, 1})
        readIn(lords[i], languages[i]);
    EXPECT_EQ(lords[0].ask(CHECK_MONTH, with("select", 1))["list"].at(0)["title"].toText(), "周卡");
    EXPECT_EQ(lords[1].ask(CHECK_MONTH, with("select", 1))["list"].at(0)["title"].toText(), "Week card");
}

} // namespace
