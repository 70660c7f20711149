// Workers, played through their screens against the realm.
#include "city/city_view.hpp"
#include "data/player/army.hpp"
#include "engine/ui/lists.hpp"
#include "game/open/workers.hpp"
#include "game/option_ids.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "realm/city/work.hpp"
#include "tests/play/claims.hpp"

namespace {

constexpr PlotId MILL(30001001), BARRACKS(30004001);

class Foreman : public Game
{
public:
    using Game::Game;

    void tapOften(std::string_view name, int times)
    {
        wait(name);
        for (int i = 0; i < times; ++i)
            tap(name);
    }
    void lookAt(PlotId plot)
    {
        mainCity()->lookAt(cityMap().plot(plot)->middle());
        pass(2s);
    }
    [[nodiscard]] Millis left(PlotId plot) { return workAt(plot).end.left(session().device.clock); }
    // The screen's time is the realm's.
    void expectSameEnd(PlotId plot)
    {
        const Millis there = realm::workAt(lord(), plot).value().left(lord().now());
        EXPECT_LT(std::chrono::abs(left(plot) - there), 300ms);
    }
    [[nodiscard]] std::int64_t soldiers()
    {
        std::int64_t all = 0;
        for (const auto& [kind, count] : user().get<ArmyPart>().soldierData)
            all += count;
        return all;
    }
};

TEST(Workers, AMillStandsStillUntilItGetsWorkersAndThenYieldsWhatWasPromised)
{
    Foreman game(NO_PRESET);
    game.tapThrough({"buildBtn/Button_open", "offer_food/needBtn", "optBtn_lvup"});
    game.pass(3min);
    EXPECT_TRUE(game.shows("signs_30001001/gatherStopIcon"));
    EXPECT_FALSE(game.shows("signs_30001001/gainBtn"));
    game.openOption(MILL, BTN_UPGRADE);
    game.wait("btn_ok");
    EXPECT_TRUE(game.says("Too few workers"));
    game.tapThrough({"btn_ok"});
    EXPECT_TRUE(game.shows("inbuilding/Button_open")) << "the remedy is at hand";

    game.tapThrough({"allotBtn"});
    EXPECT_EQ(game.text("place_30001001/a_eff"), "0%");
    EXPECT_EQ(game.stage().scene().find<Panel>("place_30001001")->look(), "tile-red");
    game.tapThrough({"place_30001001"});
    game.tapOften("btn_add", 3);
    EXPECT_EQ(game.text("Text_timeChange"), "4,080");
    EXPECT_EQ(game.text("Text_efficiencyChange"), "300%");
    game.tap("btn_ok");
    game.wait("Text_change");
    EXPECT_EQ(game.text("Text_change"), "-3");
    game.pass(1s);
    EXPECT_EQ(game.text("free_num"), "1");
    EXPECT_EQ(game.text("allotItem_1/num"), "3");

    game.comeBack(50min);
    game.lookAt(MILL);
    const auto banked = game.world().db().query("SELECT since FROM harvest").first()->integer(0);
    game.pass(Millis(banked) + 1h - game.lord().now());
    const std::int64_t before = game.user().wealth.stock.food;
    game.tapThrough({"signs_30001001/gainBtn"});
    EXPECT_NEAR(double(game.user().wealth.stock.food - before), 4080, 3)
        << "it goes on until the tap arrives";
    EXPECT_EQ(workersAt(MILL).count, 3);
}

TEST(Workers, TheTaskLeadsToTheOverviewAndOnToHousesAndBuilders)
{
    Foreman game(NO_PRESET);
    game.setUp("build house 1; build food 1; staff food 0");
    EXPECT_TRUE(game.stage().scene().find("newcomer"));
    for (int claim = 0; claim < 2; ++claim)
        claimMainTask(game);
    game.waitUntil([&] { return game.says("Send a worker to the mill"); });
    game.tapThrough({"Button_mainTaskTips", "place_30001001", "btn_add", "btn_ok"});
    game.tapThrough({"place_2"});
    EXPECT_TRUE(game.shows("Image_frameBg/Button_buy")) << "a locked queue is offered for hire";
    game.tapThrough({"Image_frameBg/Button_close", "Button_add"});
    EXPECT_TRUE(game.shows("offer_house/needBtn"));
    game.tapThrough({"Button_close"});
    claimMainTask(game);
    game.waitUntil([&] { return game.says("Collect a harvest"); });

    game.setUp("build house 1 2");
    game.pass(30s);
    EXPECT_FALSE(game.stage().scene().find("newcomer")) << "all have arrived";
    game.tapThrough({"soldierInfoBtn5", "Button_add"});
    game.wait("bufffarmer/Button_open"); // there is no room for a third
}

TEST(Workers, TheCountStaysBetweenTheFewestAndWhatIsIdle)
{
    Foreman game(NO_PRESET);
    game.setUp("build food 1; builders 7"); // one is idle
    openWorkersOf(MILL);
    game.tapOften("btn_reduce", 1);
    game.pass(500ms);
    EXPECT_TRUE(game.says("at least 1"));
    game.tapOften("btn_add", 3);
    EXPECT_EQ(game.text("maxfarmer_curNum"), "2");
    game.drag("Slider_worker", {300, 0});
    EXPECT_EQ(game.text("maxfarmer_curNum"), "2") << "a refused place is undone";
    EXPECT_TRUE(game.shows("btn_ok"));

    const Rect slider = game.driver().find("Slider_worker")->boundsOnStage();
    game.stage().touchBegan(1, slider.centre());
    game.stage().touchMoved(1, {slider.right() - 1, slider.centre().y});
    game.stage().touchMoved(1, {slider.x + slider.width * 0.75f, slider.centre().y});
    game.stage().touchEnded(1);
    EXPECT_EQ(game.text("maxfarmer_curNum"), "3") << "on the way down it holds, and leads to more workers";
    game.tapThrough({"btn_ok"});
    EXPECT_TRUE(game.says("Build houses"));
    game.tapThrough({"msgBox/btn_ok"});
    EXPECT_TRUE(game.shows("offer_house/needBtn"));
    EXPECT_EQ(workersAt(MILL).count, 1);
}

TEST(Workers, FewerBuildersTakeLongerAndAnUpgradeCanBeCalledOff)
{
    Foreman game("town");
    game.setUp("builders 20; build house 19");
    const PlotId house = game.plotOf(BUILDING_TYPE_HOUSE);
    const std::int64_t wood = game.user().wealth.stock.wood;
    game.openOption(house, BTN_UPGRADE);
    game.tapThrough({"optBtn_lvup"});
    const std::int64_t paid = wood - game.user().wealth.stock.wood;

    game.openOption(house, BTN_INBUILDING);
    const Millis before = game.left(house);
    game.tapOften("btn_reduce", 10);
    const std::string promised = game.text("Text_timeChange");
    game.tapThrough({"btn_ok"});
    EXPECT_LT(std::chrono::abs(game.left(house) - 2 * before), 10s);
    EXPECT_EQ(promised.substr(0, 4), formartSecTime(game.left(house)).substr(0, 4));
    EXPECT_TRUE(game.driver().find("changing_builder#9")) << "ten are seen to leave";
    game.comeBack(1min);
    game.expectSameEnd(house);

    game.openOption(house, BTN_INFO);
    game.wait("Button_cancel");
    EXPECT_EQ(game.text("bLevel"), "19");
    EXPECT_TRUE(game.text("Text_buildingTime").starts_with("Upgrade: "));
    game.tapThrough({"Button_cancel", "btn_ok"});
    EXPECT_EQ(game.user().wealth.stock.wood, wood - paid + paid / 2);
    game.comeBack();
    EXPECT_EQ(workAt(house).state, BuildingState::BUILDINGSTATE_NORMAL);
    EXPECT_EQ(buildingAt(house)->level, 19);
    EXPECT_EQ(getFreeBuildingQueue()->curFamer, 10);
}

TEST(Workers, TrainingFollowsItsWorkersAndWaitsWhileTheyAreTooFew)
{
    Foreman game("town");
    game.setUp("staff barrack 3");
    const std::int64_t soldiers = game.soldiers();
    game.openOption(BARRACKS, BTN_TRAIN);
    game.tapThrough({"btn_train"});
    const int ordered = game.user().get<ArmyPart>().produceSoldierData.at(BARRACKS).num;
    const Millis slow = game.left(BARRACKS);
    game.lookAt(BARRACKS);
    game.tapThrough({"signs_30004001/optBtn"});
    game.tapOften("btn_add", 3);
    game.tapThrough({"btn_ok"});
    EXPECT_LT(std::chrono::abs(game.left(BARRACKS) - slow / 2), 5s);
    game.expectSameEnd(BARRACKS);

    game.setUp("staff barrack 0");
    const Millis halted = game.left(BARRACKS);
    game.pass(1min);
    EXPECT_EQ(game.left(BARRACKS), halted);
    game.comeBack(std::chrono::days(9));
    game.pass(1min);
    EXPECT_LT(std::chrono::abs(game.left(BARRACKS) - halted), 1s);
    EXPECT_TRUE(game.driver().find("signs_30004001/productStopIcon")->visible());

    game.setUp("staff barrack 6");
    game.pass(1min);
    game.expectSameEnd(BARRACKS);
    game.setUp("skip 9d");
    EXPECT_GE(game.soldiers(), soldiers + ordered);
    EXPECT_EQ(workAt(BARRACKS).state, BuildingState::BUILDINGSTATE_NORMAL);
}

TEST(Workers, HiredOnesComeForATimeAndLeaveTheirPlacesAfterIt)
{
    Foreman game(NO_PRESET);
    game.setUp("build food 1 2; build lumber 1 2; build stone 1; build barrack 1; give 1701 1");
    ASSERT_EQ(game.user().wealth.idlefarmer(), 0);
    game.tapThrough({"addfarmerBtn", "Button_use", "BackpackUse/btn_ok"});
    EXPECT_FALSE(game.shows("Panel_items")) << "also the last of a stack closes it";
    EXPECT_EQ(game.user().wealth.idlefarmer(), 5);
    const std::int64_t diamonds = game.user().wealth.diamond;
    game.tapThrough(
        {"allotBtn", "allotLayer/rechargeBtn", "Button_buy", "BackpackBuy/btn_ok", "msgBox/btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, diamonds - 40);
    EXPECT_TRUE(game.text("buffInfoShow_time").starts_with("1d 23:59"));

    game.setUp("staff stone 1; staff barrack 1; builders 8; skip 2d");
    EXPECT_EQ(game.text("free_num"), "0");
    EXPECT_EQ(game.text("place_1/a_num"), "5/20") << "first those go who only make it faster";
    EXPECT_EQ(game.text("place_30004001/a_eff"), "0%") << "then those of idle buildings";
    EXPECT_EQ(game.text("place_30001001/a_eff"), "100%");
    EXPECT_FALSE(game.driver().find("Bg_buffshow1")->visible());
}

TEST(Workers, InformationTellsWhatABuildingMakesAndWhatItsLevelsBring)
{
    Foreman game(NO_PRESET);
    game.setUp("build food 1; staff food 2; skip 1h");
    game.openOption(MILL, BTN_INFO);
    game.pass(1s);
    EXPECT_EQ(game.text("Fact_output"), "Output per hour | 1,360 | +1,360");
    EXPECT_EQ(game.text("Fact_capacity"), "Capacity | 16,320 | +16,320");
    EXPECT_TRUE(game.text("Fact_stored/Text_value").starts_with("2,7"));
    EXPECT_TRUE(game.text("Table_levels").starts_with("1 | 4 | 5,440 | 65,280 | 5"));
    EXPECT_FALSE(game.shows("Button_cancel"));
    game.tapThrough({"close", "buildBtn/Button_open", "bs_MAE", "descBtn"});
    EXPECT_EQ(game.stage().scene().find<TableView>("Table_levels")->count(), 30) << "of this wonder alone";
}

} // namespace
