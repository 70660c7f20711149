#include "data/config/products.hpp"
#include "game/open/offers.hpp"
#include "kit/screen.hpp"
#include "model/tip_states.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/play/midnight.hpp"
#include "tests/play/phone.hpp"

namespace {

void openTab(Game& game, OpenButtonID tab)
{
    game.session();
    closeScreens();
    openInitNewActivityWealView(tab);
    game.pass(1s);
}

void watchRewards(Game& game)
{
    game.waitUntil([&game] { return game.driver().tap("Node_rewardItem") != ""; });
    game.pass(500ms);
}

bool isMarked(Game& game, OpenButtonID tab)
{
    return game.driver().find(concat("welfare_", int(tab), "/ImageView_new"))->visible();
}

bool isActive(Game& game, std::string_view button)
{
    return game.shows(button) && dynamic_cast<Widget&>(*game.driver().find(button)).enabled();
}

void tell(Game& game, MsgCode code, std::string_view content)
{
    JsonWriter message;
    const Json members = Json::parse(content).value();
    for (const auto& [name, value] : members.members())
        message.member(name, value);
    ASSERT_FALSE(game.world().transact([&] { game.lord().send(code, message); }));
    game.pass(600ms);
}

TEST(Welfare, ALordSignsInBuysAMonthCardAndCollectsOnTwoDays)
{
    const PlaysOnPhone phone(Platform::Android);
    Game game("patron");
    game.tapThrough({"growthFundBtn/Button_open"});
    EXPECT_TRUE(isMarked(game, OpenButtonID_MonthlySignIn));
    game.tapThrough({"Button_login"});
    watchRewards(game);
    EXPECT_EQ(game.text("Text_totalDays"), "1 day");
    EXPECT_EQ(game.text("Node_getRew"), "Tomorrow's gift");
    EXPECT_FALSE(isActive(game, "Button_login"));
    EXPECT_FALSE(isMarked(game, OpenButtonID_MonthlySignIn));

    openTab(game, OpenButtonID_Month);
    const std::int64_t before = game.user().wealth.diamond;
    game.tapThrough({"card_1003/Button_buy1", "androidPaypalBtn"});
    game.waitUntil([&game] { return game.text("card_1003/Button_buy1") == "Collect"; });
    for (const std::string_view left : {"Days left: 29", "Days left: 28"}) {
        EXPECT_TRUE(isMarked(game, OpenButtonID_Month));
        game.tapThrough({"card_1003/Button_buy1"});
        watchRewards(game);
        EXPECT_EQ(game.text("card_1003/restTime"), left);
        EXPECT_FALSE(isActive(game, "card_1003/Button_buy1"));
        EXPECT_FALSE(isMarked(game, OpenButtonID_Month));
        game.setUp("skip 1d");
        game.pass(1s);
    }
    EXPECT_EQ(game.user().wealth.diamond, before + 1000 + 2 * 100);

    openTab(game, OpenButtonID_Half_MonthCard);
    EXPECT_FALSE(isMarked(game, OpenButtonID_Half_MonthCard)); // what waits is that month's card
    tell(game, MsgCode::UPDATE_STATE, R"({"weeklyCard":1})");
    EXPECT_TRUE(isMarked(game, OpenButtonID_Half_MonthCard));
}

TEST(Welfare, ACardsGiftKeepsItsMarkWhileAnotherTabIsListedAlone)
{
    Game game("patron");
    openTab(game, OpenButtonID_Month);
    openTab(game, OpenButtonID_Half_MonthCard);
    tell(game, MsgCode::UPDATE_STATE, R"({"weeklyCard":1})");
    tell(game, MsgCode::CHECK_MONTH, R"({"select":1,"list":[{"id":1003,"type":2,"status":0}]})");
    tell(game, MsgCode::CHECK_MONTH, R"({"select":2,"list":[{"id":1001,"type":1,"status":-1}]})");
    EXPECT_TRUE(isMarked(game, OpenButtonID_Month));
    EXPECT_TRUE(isMarked(game, OpenButtonID_Half_MonthCard));
}

TEST(Welfare, ACollectedCardLeavesNoMarkThoughItsPageHasClosedBeforeTheAnswer)
{
    Game game("patron");
    game.setUp("purchase 1003");
    openTab(game, OpenButtonID_Half_MonthCard);
    openTab(game, OpenButtonID_Month);
    game.relay().drop(MsgCode::UPDATE_STATE); // some servers report only what ripens
    game.relay().delay(MsgCode::UPDATE_MONTH);
    game.tap("card_1003/Button_buy1");
    openTab(game, OpenButtonID_MonthlySignIn);
    game.relay().grant(MsgCode::UPDATE_MONTH);
    game.pass(1s);
    EXPECT_FALSE(isMarked(game, OpenButtonID_Half_MonthCard));
}

TEST(Welfare, ABoughtCardPutsNoMarkOut)
{
    Game game("patron"); // who hasn't looked at his cards yet
    tell(game, MsgCode::UPDATE_STATE, R"({"monthlyCard":1})");
    tell(game, MsgCode::UPDATE_MONTH, R"({"id":1003,"type":2,"status":0})");
    EXPECT_EQ(game.user().get<TipsStateDatas>().monthlyCardState, TipsStateDatas::CLAIMABLE);
}

TEST(Welfare, EachPageHandsOutItsRewardOnce)
{
    Game game("patron");
    game.setUp("skip 4d; purchase 1010; vip 1");
    const std::pair<OpenButtonID, ItemId> pages[]{
        {OpenButtonID_SevenLogin, ItemId(1102)},       {OpenButtonID_ChinaZeroLogin, ItemId(1203)},
        {OpenButtonID_GlobelZeroLogin, ItemId(1113)},  {OpenButtonID_RechargeWelfare, ItemId(1214)},
        {OpenButtonID_BigBrotherLeader, ItemId(1261)}, {OpenButtonID_GrowthFund, DIAMOND_GET}};
    for (const auto& [tab, item] : pages) {
        SCOPED_TRACE(int(tab));
        openTab(game, tab);
        const std::int64_t before = realm::owned(game.lord(), item);
        const std::string words = game.text("Panel_right");
        game.tap("Button_getReward#0");
        game.driver().tap("Button_getReward#0");
        game.pass(500ms);
        watchRewards(game);
        EXPECT_GT(realm::owned(game.lord(), item), before);
        EXPECT_NE(game.text("Panel_right"), words);
        EXPECT_FALSE(game.says("already collected"));
    }

    openTab(game, OpenButtonID_MonthlySignIn);
    openTab(game, OpenButtonID_Half_MonthCard);
    for (const bool waits : {false, true}) {
        tell(game, MsgCode::UPDATE_STATE,
             concat(R"({"monthSign":0,"growthFund":0,"loginNewYearsState":0,"loginChristmasState":0,)",
                    R"("sevenDayLoginState":)", int(waits), '}'));
        EXPECT_EQ(game.driver().find("growthFundBtn/Image_mark")->visible(), waits);
    }
}

TEST(Welfare, AChestOpensByAllDaysAndALongMonthShowsItsLastDay)
{
    Game game("patron");
    for (int day = 0; day < 3; ++day) {
        game.setUp("skip 2d");
        ASSERT_FALSE(game.world().transact([&game] {
            static_cast<void>(game.world().act(game.lord().id(), MsgCode::MONTHLY_SIGN_IN_DAILY));
        }));
        game.pass(500ms);
        watchRewards(game);
    }
    openTab(game, OpenButtonID_MonthlySignIn);
    EXPECT_TRUE(game.shows("day_30/Item"));
    game.tapThrough({"chest_7/Image_box"});
    EXPECT_FALSE(isActive(game, "Button_getReward"));
    const std::int64_t before = game.user().wealth.diamond;
    game.tapThrough({"chest_3/Image_box", "Button_getReward"});
    EXPECT_EQ(game.user().wealth.diamond, before + 30);
    EXPECT_FALSE(isMarked(game, OpenButtonID_MonthlySignIn));
}

TEST(Welfare, ThePackageShopLeadsThere)
{
    Game game("town");
    game.tapThrough({"allotBtn_diamond/rechargeBtn"});
    EXPECT_EQ(game.text("Panel_BounsCells/Text_bonus"), "+900%");
    game.tapThrough({"Panel_BounsCells/Button_recharge"});
    EXPECT_TRUE(game.shows("NewActivityWealView/Button_close"));

    openTab(game, OpenButtonID_RechargeWelfare);
    game.tapThrough({"Button_getReward", "Panel_BounsCells/Button_recharge"}); // there and back
    EXPECT_EQ(openScreens().size(), 1u);
    EXPECT_TRUE(game.shows("Text_Money_count"));
}

TEST(Welfare, OpenPagesFollowMidnight)
{
    Game game("patron");
    skipToLateEvening(game);
    openTab(game, OpenButtonID_MonthlySignIn);
    game.tapThrough({"Button_login"});
    watchRewards(game);
    EXPECT_FALSE(isActive(game, "Button_login"));
    game.pass(30s);
    EXPECT_TRUE(isActive(game, "Button_login"));
}

TEST(Offers, OnePopupGreetsEachEntryAndNoneTwiceADay)
{
    Game game;
    game.world().beginLordsWith("patron");
    game.tapThrough(
        {"Button_fastRegister", "Button_begin", "c2", "enterGame", "sevenDaysPoster/Button_close"});
    for (const std::string_view greeting :
         {"NewPushBackLayer", "packageShowView", "NewActivityWealView", ""}) {
        game.wait(greeting.empty() ? "buildBtn/Button_open" : concat(greeting, "/Button_close"));
        game.pass(1s);
        game.session();
        EXPECT_EQ(openScreens().size(), greeting.empty() ? 0u : 1u) << greeting;
        game.restart();
        game.tapThrough({"Button_begin"});
    }
}

TEST(Offers, ThreeTakeTurnsAndEachOpensItsOwnWindow)
{
    Game game("patron");
    std::set<std::string> titles;
    for (int turn = 0; turn < 3; ++turn) {
        game.waitUntil([&game] { return !isActive(game, "FirstChargeBtn/Button_open"); }); // the pause
        game.pass(1200ms);
        game.tapThrough({"FirstChargeBtn/Button_open"});
        titles.insert(game.text("Text_title"));
        game.tap("Button_close");
        game.wait("FirstChargeBtn/Button_open");
    }
    EXPECT_EQ(titles, (std::set<std::string>{"First recharge gift", "Limited offer", "Flash Sale"}));

    game.setUp("purchase 1021; purchase 1022; purchase 1031; purchase 1041");
    game.pass(1s);
    EXPECT_FALSE(game.driver().find("FirstChargeBtn")->visible());
    EXPECT_TRUE(openScreens().empty());
}

TEST(Offers, WhatHasEndedOrWasReplacedCantBeBoughtFromAnOpenWindow)
{
    Game game("town");
    const std::pair<MsgCode, std::string_view> timed[]{
        {MsgCode::NEWPUSHBACK_INITDATA, R"({"countDown":1500,"list":[{"itemId":8209,"rid":1071}]})"},
        {MsgCode::NEWPUSHFIRST_INITDATA, R"({"type":1,"countDown":1500,"list":[{"itemId":606,"rid":1021}]})"},
        {MsgCode::FIRST_CHARGE_MSG, R"({"itemId":606,"rid":1021,"time":1500})"}};
    for (const auto& [code, content] : timed) {
        tell(game, code, content);
        EXPECT_TRUE(isActive(game, "Button_buy")) << content;
        game.pass(1s);
        EXPECT_FALSE(isActive(game, "Button_buy")) << content;
        tell(game, MsgCode::FIRST_CHARGE_INIT, R"({"firstRecharge":{"opt":3}})");
        EXPECT_TRUE(openScreens().empty()) << content;
    }

    tell(game, MsgCode::ROLE_PACKAGE_PUSH,
         R"({"list":[{"type":1,"rid":1051,"itemId":8207,"gem":0,"time":90000}]})");
    game.tapThrough({"warPackageBtn/Button_open"});
    EXPECT_EQ(game.text("Text_finalPrice"), "$4.99");
    tell(game, MsgCode::ROLE_PACKAGE_PUSH,
         R"({"list":[{"type":1,"rid":1061,"itemId":8208,"gem":1207,"time":90000}]})");
    EXPECT_EQ(game.text("Text_finalPrice"), "$2.99");
    EXPECT_EQ(game.text("Text_originPrice"), "$5.98");
    tell(game, MsgCode::ROLE_PACKAGE_PUSH, R"({"list":[]})");
    EXPECT_TRUE(openScreens().empty());

    tell(game, MsgCode::LIMIT_PACKAGE_PUSH_INIT, R"({"rid":1031,"itemId":8203,"time":-1})");
    game.tapThrough({"FirstChargeBtn/Button_open"});
    tell(game, MsgCode::LIMIT_PACKAGE_PUSH_INIT, R"({"rid":1032,"itemId":8204,"time":-1})");
    EXPECT_TRUE(game.shows("package_1032/Button_buy"));
    EXPECT_FALSE(game.driver().find("package_1031"));
}

TEST(Offers, EachVisitToTheCityBeginsWithWhatTheServerTells)
{
    Game game("town");
    tell(game, MsgCode::ROLE_PACKAGE_PUSH,
         R"({"list":[{"type":1,"rid":1051,"itemId":8207,"gem":0,"time":900000}]})");
    EXPECT_TRUE(game.shows("warPackageBtn/Button_open"));
    game.tapThrough({"battleBtn/Button_open", "homeBtn/Button_open"});
    game.wait("buildBtn/Button_open");
    EXPECT_FALSE(game.shows("warPackageBtn/Button_open"));
}

TEST(Offers, AnOpenWindowShowsTheOfferThatReplacesItsOwn)
{
    Game game("patron");
    constexpr std::string_view OLD = R"("itemId":606,"rid":1021)", NEW = R"("itemId":8209,"rid":1071)";
    const auto set = [](int type, std::string_view pack) {
        return concat(R"({"type":)", type, R"(,"countDown":90000,"list":[{)", pack, "}]}");
    };
    const auto price = [&game](std::string_view offer, MsgCode code, const std::string& content) {
        tell(game, code, content);
        EXPECT_EQ(openScreens().size(), 1u) << offer;
        return game.text("Text_finalPrice");
    };
    const std::pair<MsgCode, int> sets[]{{MsgCode::NEWPUSHBACK_INITDATA, 0},
                                         {MsgCode::NEWPUSHFIRST_INITDATA, 0},
                                         {MsgCode::NEWPUSHFIRST_INITDATA, 1}};
    for (const auto& [code, type] : sets) {
        EXPECT_EQ(price("old set", code, set(type, OLD)), "$0.99");
        EXPECT_EQ(price("new set", code, set(type, NEW)), "$4.99");
        tell(game, MsgCode::FIRST_CHARGE_INIT, R"({"firstRecharge":{"opt":1,"have":false}})");
        EXPECT_EQ(isActive(game, "Button_buy"), code == MsgCode::NEWPUSHBACK_INITDATA);
        game.session();
        closeScreens();
    }
    EXPECT_EQ(price("old pack", MsgCode::FIRST_CHARGE_MSG, concat('{', OLD, '}')), "$0.99");
    EXPECT_EQ(price("new pack", MsgCode::FIRST_CHARGE_MSG, concat('{', NEW, '}')), "$4.99");
    closeScreens();

    game.setUp("purchase 1021; purchase 1022; purchase 1031; skip 2h"); // only the festival's is left
    game.tapThrough({"FirstChargeBtn/Button_open"});
    EXPECT_TRUE(game.text("Text_countDown").starts_with("2d 21")) << game.text("Text_countDown");
    game.setUp("offer festival");
    game.pass(1s);
    EXPECT_TRUE(game.text("Text_countDown").starts_with("2d 23")) << game.text("Text_countDown");
    tell(game, MsgCode::NEW_YEAR_PUSHBACK_INIT, R"({"have":false})");
    EXPECT_TRUE(openScreens().empty());
}

TEST(Offers, OneThatComesUnaskedWaitsBeneathTheWindowInUse)
{
    Game game("town");
    openTab(game, OpenButtonID_MonthlySignIn);
    tell(game, MsgCode::FIRST_CHARGE_MSG, R"({"rid":1021,"itemId":606})");
    EXPECT_FALSE(game.shows("firstChargeView/Button_buy"));
    game.tapThrough({"NewActivityWealView/Button_close"});
    EXPECT_TRUE(game.shows("firstChargeView/Button_buy"));
}

TEST(Offers, OnePackNamesItsGoods)
{
    Game game("town");
    const std::pair<std::string_view, std::string_view> packs[]{
        {"606", "5 workers who stay in your city for good"}, {"8202", "Hanari's token | 10"}};
    for (const auto& [pack, first] : packs) {
        tell(game, MsgCode::FIRST_CHARGE_MSG, concat(R"({"rid":1021,"itemId":)", pack, '}'));
        EXPECT_EQ(game.text("package_reward_cell"), first);
        closeScreens();
        game.pass(100ms);
    }
}

TEST(Offers, ADailyPackIsBoughtAndThenCollected)
{
    Game game("town");
    game.tapThrough({"helpCenterBtn/Button_open"});
    EXPECT_EQ(game.text("pack_2/Text_finalPrice"), "$2.99");
    game.setUp("purchase 1082");
    game.tapThrough({"pack_2/Button_buy"});
    EXPECT_EQ(realm::owned(game.lord(), realmConfig()[ProductId(1082)].itemId), 1);
    EXPECT_FALSE(game.shows("pack_2/Button_buy"));
    EXPECT_TRUE(game.shows("pack_1/Button_buy"));
}

} // namespace
