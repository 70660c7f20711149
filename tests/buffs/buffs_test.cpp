#include "city/city_view.hpp"
#include "data/player/buffs.hpp"
#include "data/player/items.hpp"
#include "game/buy_dialog.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "realm/city/harvest.hpp"
#include "tests/play/receive.hpp"

namespace {

struct Buffs : testing::Test
{
    Buffs() { game.setUp("city 12; diamonds 1000"); }

    std::int64_t foodAnHour() { return game.user().wealth.perHour.food; }
    double property(const std::string& name) { return propertyOf(game.user().lord.propertyValue, name); }
    // As another server would answer.
    void say(MsgCode code, std::string_view content)
    {
        receive(game, code, content);
        game.session().signals.raise(DataChanged{});
        game.pass(500ms);
    }

    Game game{NO_PRESET};
};

TEST_F(Buffs, ABoostedMillYieldsMoreUntilItsTimeIsOver)
{
    const std::int64_t plain = foodAnHour();
    game.openOption(BUILDING_TYPE_FOOD, "foodspeed");
    game.wait("reflash_btn");
    EXPECT_EQ(game.text("resbuff_desc"), "Spend 98 diamonds: food output of this mill +50% for 24 hours.");
    game.tapThrough({"reflash_btn", "btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, 902);
    EXPECT_NEAR(double(foodAnHour()), double(plain) * 1.5, 2);
    EXPECT_TRUE(game.driver().hasAppeared("boostMark"));
    game.visit(game.plotOf(BUILDING_TYPE_FOOD));
    EXPECT_TRUE(game.text("foodspeed").starts_with("23:59:")) << game.text("foodspeed");

    game.setUp("skip 1d");
    game.pass(1s);
    EXPECT_EQ(foodAnHour(), plain);
}

TEST_F(Buffs, ABoostItemIsTakenInPlaceOfDiamondsAndWithoutAQuestion)
{
    game.setUp("give 1612 2");
    game.openOption(BUILDING_TYPE_FOOD, "foodspeed");
    game.wait("reflash_btn");
    EXPECT_EQ(game.text("reflash_text_0"), "2");
    EXPECT_EQ(game.text("resbuff_desc"), "Food output of one mill +50% for 24 hours.");
    game.relay().delay(MsgCode::RES_BUILD_BUFF_BUY);
    game.tapThrough({"reflash_btn"});
    EXPECT_FALSE(game.shows("bagBtn/Button_open")) << "another boost might cost diamonds";
    game.relay().grant(MsgCode::RES_BUILD_BUFF_BUY);
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.diamond, 1000);
    EXPECT_EQ(game.user().get<ItemsPart>().countOf(ItemId(1612)), 1);
    game.comeBack(1h);
    game.pass(1s);
    EXPECT_TRUE(game.driver().find("boostMark"));
}

TEST_F(Buffs, ABuffCountsOnlyForItsOwnTimeWhileTheLordIsAway)
{
    const auto waiting = [&] {
        return double(
            harvestOf(game.lord(), realm::buildingAt(game.lord(), game.plotOf(BUILDING_TYPE_FOOD))));
    };
    const auto plain = double(foodAnHour());
    game.setUp("buff 4 30m");
    const double before = waiting();
    game.comeBack(1h);
    EXPECT_NEAR(waiting() - before, plain * 1.125, plain * 0.01);
    EXPECT_EQ(property("OutTypeAll"), 0);
    EXPECT_FALSE(game.shows("Bg_buffshow1/Button_open"));
}

TEST_F(Buffs, TheSameBuffLastsLongerAndAnotherTakesItsPlaceAfterAWarning)
{
    game.setUp("buff 3 1h; give 1625 1");
    game.tapThrough({"bagBtn/Button_open", "Button_user"});
    const auto& running = game.user().get<BuffsPart>().list;
    ASSERT_EQ(running.size(), 1u);
    EXPECT_GT(running[0].countDown.left(game.stage().clock()), 8h + 59min);
    EXPECT_EQ(property("OutTypeAll"), 0.1);

    game.setUp("give 1627 1");
    game.tapThrough({"Button_user"});
    EXPECT_TRUE(game.says("takes the place of City output, which still lasts 08:59"));
    game.tapThrough({"btn_cancel"});
    EXPECT_EQ(property("OutTypeAll"), 0.1);
    game.tapThrough({"Button_user", "btn_ok"});
    EXPECT_EQ(property("OutTypeAll"), 0.25);
    ASSERT_EQ(running.size(), 1u);
    EXPECT_LE(running[0].countDown.left(game.stage().clock()), 8h);

    showBackpackBuy({GETMORESHOP_TYPE, GoodsId(1101), ItemId(1625), 30});
    game.tapThrough({"BackpackBuy/btn_ok"});
    EXPECT_TRUE(game.says("takes the place of City output"));
    closeScreens();
    game.tapThrough({"maincity_wholebuff/Button_open", "Image_9#1", "Button_15"});
    EXPECT_TRUE(game.says("takes the place of City output"));
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(property("OutTypeAll"), 0.1);
}

TEST_F(Buffs, OneThatRunsOutLeavesItsListAndTheDisplay)
{
    game.setUp("buff 5 10s");
    game.tapThrough({"Bg_buffshow1/Button_open"});
    EXPECT_EQ(game.text("buffInfoShow_name"), "Building speed");
    game.tapThrough({"BuffBtn/Button_open"});
    EXPECT_TRUE(game.text("label_time").starts_with("00:00:0"));
    game.pass(10s);
    EXPECT_TRUE(game.says("No bonus is active"));
    game.tapThrough({"Panel_list"}); // a tap anywhere closes it
    EXPECT_FALSE(game.shows("Bg_buffshow1/Button_open"));
}

TEST_F(Buffs, WorkersWhoHaveLeftAreMentionedAtTheNextEntryOnceADay)
{
    say(MsgCode::BUFF_OVER_SHOW, "{}");
    EXPECT_FALSE(game.says("have gone home"));
    game.session().signals.raise(CityOpened{});
    game.pass(1s);
    EXPECT_TRUE(game.says("have gone home"));
    say(MsgCode::BUFF_OVER_SHOW, "{}");
    game.comeBack();
    EXPECT_FALSE(game.says("have gone home"));
}

TEST_F(Buffs, WorkersWhoLeftAnAbsentLordLeadToNewOnesOrToThoseWhoStay)
{
    game.setUp("buff 14 1h");
    game.restart(2h);
    game.tapThrough({"Button_begin", "buffoverShowView/btn_ok"});
    EXPECT_TRUE(game.shows("Button_buy"));
    openScreens().back()->close();
    game.tapThrough({"buffoverShowView/btn_cancel"});
    EXPECT_TRUE(game.shows("allotLayer/rechargeBtn"));
}

TEST_F(Buffs, TheDisplayShowsDebuffsFirstAndAlliancesLast)
{
    say(MsgCode::HOWMANYBUFFS_HAVEACTIVE, R"({"list":[{"id":1,"type":2,"cd":9000},{"id":3,"type":1,"cd":9000},
        {"id":999,"type":1,"cd":9000},{"id":2,"type":1,"cd":0},{"id":1,"type":3,"cd":9000},{"id":2,"type":2}]})");
    int place = 0;
    for (const std::string_view words :
         {"A ring of forts", "March size +50%", "quarries +10%", "city output of all"}) {
        game.tapThrough({concat("Bg_buffshow", ++place, "/Button_open")});
        EXPECT_NE(game.text("buffInfoShow_info").find(words), std::string::npos) << words;
    }
}

TEST_F(Buffs, ABuffIsBoughtInTheListOnceForTwoTaps)
{
    game.tapThrough({"maincity_wholebuff/Button_open"});
    EXPECT_TRUE(game.text("Text_curLv").ends_with(" +5%")) << game.text("Text_curLv");
    game.tapThrough({"Image_9#2"});
    const std::string mill = game.text("wholeBuffOffer/Text_name");
    game.tap("Button_15");
    EXPECT_TRUE(game.shows("netLoadingLayer")) << "the last item may be used, and serves no building then";
    game.pass(400ms);
    EXPECT_NE(game.driver().tap("Button_15"), "");
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.diamond, 902);
    EXPECT_TRUE(game.says("Active: 23:59"));
    EXPECT_TRUE(game.shows("Button_15"));
    EXPECT_EQ(game.text("wholeBuffOffer/Text_name"), mill) << "the next tap buys the same";

    game.setUp("diamonds 0");
    game.tapThrough({"Button_15"});
    EXPECT_TRUE(game.says("enough diamonds"));
}

TEST_F(Buffs, AShopsBuffIsUsedAtOnce)
{
    const JsonWriter purchase =
        JsonWriter().member("shopId", 5).member("defId", 5001).member("buyAmount", 2).member("use", 1);
    EXPECT_FALSE(game.world().act(game.lord().id(), MsgCode::SHOP_BUY, purchase));
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.diamond, 800);
    EXPECT_GT(game.user().get<BuffsPart>().Role_Buff.at(BuffId(1)).left(game.stage().clock()), 15h);
    EXPECT_EQ(property("BingliAddPct"), 0.25);
}

TEST_F(Buffs, ALeaderStartsOneForTheAllianceWithItsActivity)
{
    game.setUp("alliance Oaks; alliance-activity 100");
    const std::int64_t plain = foodAnHour();
    game.tapThrough({"maincity_wholebuff/Button_open", "Button_kind2", "Button_15_0", "btn_ok"});
    EXPECT_TRUE(game.says("40/500"));
    EXPECT_EQ(game.text("Button_15_0"), "Active");
    EXPECT_NEAR(double(foodAnHour()), double(plain) * 1.1, 2);
    game.setUp("skip 8h");
    EXPECT_EQ(game.text("Button_15_0"), "Cooling down");
    EXPECT_EQ(foodAnHour(), plain);
}

TEST_F(Buffs, AnAlliancesBuffsShowTheirPhases)
{
    game.tapThrough({"maincity_wholebuff/Button_open", "Button_kind2"});
    EXPECT_TRUE(game.says("Join an alliance"));
    say(MsgCode::ALLIANCEWHOLEBUFF, R"({"type":2,"active":80,"maxActive":100,
        "official":[{"propertyType":"BuildTime","value":0.07}],"familyBuffUse":[1,2],
        "familyBuffUseActive":[{"id":1,"use":30},{"id":2,"use":200}],
        "useBuffList":[{"familyBuffId":2,"familyBuffTime":3000,"familyBuffType":0}]})");
    for (const std::string_view words :
         {"80/100", "Building speed +7%", "Activity cost: 30", "Cooling down", "level too low"})
        EXPECT_TRUE(game.says(words)) << words;
    game.tapThrough({"Button_15_0"});
    EXPECT_TRUE(game.says("Use 30 alliance activity points"));
    game.tapThrough({"btn_cancel"});
    say(MsgCode::ALLIANCEWHOLEINFO_ACTIVE,
        R"({"familyBuffId":1,"familyBuffTime":60000,"familyBuffType":1,"active":50,"maxActive":100})");
    game.pass(1s);
    EXPECT_TRUE(game.says("50/100"));
    EXPECT_EQ(game.text("Button_15_0"), "Active");
    EXPECT_FALSE(game.says("Cooling down"));
}

} // namespace
