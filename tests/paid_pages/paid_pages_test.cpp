#include "game/open/offers.hpp"
#include "kit/form.hpp"
#include "model/activities.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/activities/scripted_page.hpp"
#include "tests/play/game.hpp"

namespace {

using enum MsgCode;

class PaidPages : public ScriptedActivities
{
protected:
    // What each row offers, from the top.
    std::string offersOfRows()
    {
        std::string all;
        for (int row = 0; driver_.find(concat("Panel_tier#", row)); ++row) {
            const Form form(*driver_.find(concat("Panel_tier#", row)));
            for (const char* part :
                 {"Button_getReward", "Button_go", "Text_short", "Panel_locked", "Panel_taken"})
                if (form.the<Node>(part).visible())
                    all += concat(part, ' ');
        }
        return all;
    }
};

TEST_F(PaidPages, RowsOfferWhatTheirRecordsAllow)
{
    constexpr std::string_view STEPS =
        R"("endTime":9000000,"list":[{"index":"10","num":900},{"index":"2","num":300},{"index":1,"num":100}])";
    constexpr std::string_view DAYS =
        R"("endTime":9000000,"index":1,"list":[{"day":2,"status":2},{"day":1,"status":1},{"day":3,"status":1}])";
    const std::tuple<int, std::string, std::string_view> CASES[]{
        {20, concat(R"("open":1,"num":300,"gls":{"1":0,"10":1},)", STEPS),
         "Panel_taken Button_getReward Text_short "},
        {21, concat(R"("open":0,"num":300,)", STEPS), "Panel_locked Panel_locked Panel_locked "},
        {25, concat(R"("open":1,"today":true,)", DAYS), "Button_getReward Button_go Panel_locked "},
        {25, concat(R"("open":1,"today":false,)", DAYS), "Button_getReward Panel_locked Panel_locked "},
        {25, concat(R"("open":-1,)", DAYS), "Text_short Text_short Text_short "},
        {5, R"("list":[{"status":2},{"status":1},{"status":3}])", "Panel_taken Button_getReward Button_go "},
        {60, R"("list":[{"num":3,"receiveNum":1,"buyNum":1},{"num":3,"receiveNum":1,"buyNum":2},
                        {"num":3,"receiveNum":3,"buyNum":4}])",
         "Button_go Button_getReward Panel_taken "}};
    for (const auto& [id, members, expected] : CASES) {
        openPage(id, members);
        EXPECT_EQ(offersOfRows(), expected) << id << members;
    }
}

TEST_F(PaidPages, AnUpdateThatNamesNoActivityIsKnownByWhatItTells)
{
    openPage(60, R"("list":[{"id":1,"num":2,"receiveNum":0,"buyNum":2}])");
    EXPECT_EQ(tap("Button_getReward"), "");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"id":1,"buyNum":0,"limitBuyNum":5})"); // of the festival's packs
    pass(1s);
    EXPECT_EQ(tap("Button_getReward"), "Button_getReward is locked");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"id":1,"num":2,"receiveNum":1,"buyNum":2})");
    pass(1s);
    EXPECT_EQ(tap("Button_getReward"), "");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"id":1,"num":2,"receiveNum":2,"buyNum":2})");
    EXPECT_EQ(offersOfRows(), "Panel_taken ");
}

TEST_F(PaidPages, WhatHasRunOutCannotBeBoughtFromThePageThatStillShowsIt)
{
    tell(RECHARGE, R"({"list":[{"id":7,"rmb":499}]})");
    const std::tuple<int, std::string_view, std::string_view> CASES[]{
        {11, R"("rewarder":[{"id":1,"rid":7,"limit":2,"time":2}])", "Button_buy"},
        {19, R"("open":1,"endTime":2000,"list":[{"id":7,"rmb":499}])", "Text_price"},
        {70, R"("endtime":2000,"list":[{"id":1,"rid":7,"dayBuyNum":1}])", "Button_buy"}};
    for (const auto& [id, members, button] : CASES) {
        openPage(id, members);
        EXPECT_EQ(text(button), "$4.99") << id;
        EXPECT_TRUE(dynamic_cast<Widget&>(*driver_.find(button)).enabled()) << id;
        pass(2100ms);
        EXPECT_FALSE(dynamic_cast<Widget&>(*driver_.find(button)).enabled()) << id;
    }
}

TEST_F(PaidPages, TheBonusDaysSellWhatTheyShowWhateverElseIsOnSale)
{
    static std::string sold;
    provide(checkChooseIap, [](const RechargeData& product) {
        sold += concat(product.id, ':', product.diamond, '+', product.give, ' ');
    });
    tell(RECHARGE, R"({"list":[{"id":7,"rmb":99,"diamond":200}]})");
    openPage(19, R"("open":1,"endTime":90000,"list":[{"id":7,"rmb":4999,"diamond":9000,"give":900},
                    {"id":8,"rmb":99,"diamond":200,"give":20}])");
    tap("Text_price#0");
    tap("Text_price#1");
    EXPECT_EQ(sold, "7:9000+900 8:200+20 ");
}

TEST(RechargeLadder, APurchaseLightsItsStepOnTheOpenPage)
{
    Game game(NO_PRESET);
    game.setUp("open 20");
    showPromotionView(ACTIVITY_ID_RECHARGE_REWARD);
    game.wait("Text_heading");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Button_getReward"));
    game.setUp("purchase 1");
    game.tapThrough({"Button_getReward"});
    EXPECT_EQ(game.text("Text_figure"), "Recharged: 200");
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1103)), 4);
    EXPECT_FALSE(getTipsMarkState(ActivityGroup::Centre, ACTIVITY_ID_RECHARGE_REWARD));
}

TEST(FestivalPacks, EachCostsWhatItsButtonSaysWithTheCouponAndWithout)
{
    Game game("town");
    game.setUp("open 63; give 8299 1");
    game.relay().edit(MsgCode::ACTIVITY_UPDATE_DETAIL, [](const Json& c) { // as some servers tell it
        return changed(c, "activityId", std::optional<int>());
    });
    closeScreens();
    game.tapThrough({"DoubleActivityBtn/Button_open", "activity_63"});
    for (const std::int64_t price : {360, 450, 450}) {
        game.wait("pack_2/Button_buy", 60s);
        game.pass(2s);
        const std::int64_t before = game.user().wealth.diamond;
        EXPECT_EQ(game.text("pack_2/Text_finalPrice"), concat(price));
        game.tapThrough({"pack_2/Button_buy"});
        EXPECT_EQ(before - game.user().wealth.diamond, price);
    }
    EXPECT_TRUE(game.text("pack_2").ends_with("Sold out"));
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1105)), 9);
}

} // namespace
