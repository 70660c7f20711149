#include "city/city_view.hpp"
#include "data/number_text.hpp"
#include "game/open/tasks.hpp"
#include "game/option_ids.hpp"
#include "model/city.hpp"
#include "model/ocean.hpp"
#include "model/ships.hpp"
#include "net/codes.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "tests/play/game.hpp"

#include <gtest/gtest.h>

namespace {

using enum BuildingState;

std::string detailOf(Game& game, std::string_view button)
{
    return game.text(concat(button, "/Text_detail"));
}

TEST(Dock, AShipIsBuiltOverTimeSurvivesARestartAndThenCruises)
{
    Game game("town");
    const PlotId dock = game.plotOf(BUILDING_TYPE_DOCK);
    game.openOption(dock, BTN_INBUILDING);
    game.wait("Button_close");
    EXPECT_EQ(game.text("Text_efficiency"), "Building speed") << "nobody trains a ship";
    game.tapThrough({"Button_close"});
    game.openOption(dock, BTN_BUILDINGSHIP);
    game.tapThrough({"btn_desc"});
    EXPECT_TRUE(game.says("Not built"));
    game.tapThrough({"soldlierInfoLayer/Button_close", "btn_train"});
    EXPECT_FALSE(game.shows("btn_train"));
    EXPECT_EQ(workAt(dock).state, BUILDINGSTATE_WORK_PRODUCE);
    game.setUp("sea-signup");
    const auto refusal =
        game.world().act(game.lord().id(), MsgCode::MSG_OCEANWAR_JOINUS, JsonWriter().member("type", 1));
    EXPECT_EQ(refusal.value_or(realm::Refusal()).alert, "SHIP_UNFINISHED");

    game.comeBack(10min);
    game.openOption(dock, BTN_BUILDINGSHIP);
    game.wait("Button_speedup");
    EXPECT_TRUE(game.says("Longboat x 1"));
    game.setUp("skip 5h");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Button_speedup"));
    const Node* const ship = mainCity()->find("harbourShip");
    ASSERT_TRUE(ship);
    const Vec2 berth = ship->position();
    game.pass(35s);
    EXPECT_NE(ship->position(), berth);

    game.openOption(dock, BTN_REFORM);
    game.wait("ScrollView_board");
    EXPECT_TRUE(game.says("Better sails"));
    game.setUp("tech 5003 1");
    EXPECT_EQ(ownShip()->name, "War cog");
}

TEST(Dock, BuildingAndRepairingAtOnceCostWhatTheirButtonsSay)
{
    Game game("town");
    const PlotId dock = game.plotOf(BUILDING_TYPE_DOCK);
    const auto payOn = [&game](std::string_view button) {
        game.wait(button);
        const std::int64_t before = game.user().wealth.diamond;
        const std::string price = detailOf(game, button);
        game.tapThrough({button, "btn_ok"});
        EXPECT_EQ(numberText(before - game.user().wealth.diamond), price) << button;
        EXPECT_FALSE(game.shows(button));
    };
    game.openOption(dock, BTN_BUILDINGSHIP);
    payOn("btn_imme");

    game.setUp("ship-damage 30");
    game.comeBack();
    EXPECT_FALSE(ships().shipData.maxHP);
    game.openOption(dock, BTN_REPAIR);
    game.wait("Button_fast");
    EXPECT_EQ(game.text("Text_hp"), "8,400 / 12,000");
    EXPECT_EQ(game.text("Cost_food/Text_amount"), "3,600");
    payOn("Button_fast");
    EXPECT_TRUE(ships().shipData.maxHP);
    EXPECT_EQ(realm::sea::shipOf(game.lord()).damage, 0);
    game.openOption(dock, BTN_REPAIR);
    game.pass(1s);
    EXPECT_TRUE(game.says("This ship needs no repairs"));
    EXPECT_EQ(detailOf(game, "Button_fast"), "0");
}

TEST(Dock, ARepairShowsItsProgressStandsStillWithoutWorkersAndEndsByItself)
{
    Game game("town");
    const PlotId dock = game.plotOf(BUILDING_TYPE_DOCK);
    game.setUp("ship; ship-damage 30");
    game.openOption(dock, BTN_REPAIR);
    game.tapThrough({"Button_repair"});
    EXPECT_EQ(workAt(dock).state, BUILDINGSTATE_WORK_TREAT);
    EXPECT_TRUE(mainCity()->find("healingLight"));
    game.openOption(dock, BTN_INFO);
    EXPECT_TRUE(game.says("Repair ship: ")) << "nobody heals it";
    game.tapThrough({"close"});

    game.setUp("staff dock 0");
    EXPECT_TRUE(workAt(dock).end.halted());
    const Millis left = workAt(dock).end.left(game.session().device.clock);
    game.setUp("staff dock 4");
    EXPECT_NEAR(double(workAt(dock).end.left(game.session().device.clock).count()), double(left.count()),
                1000);
    game.openOption(dock, BTN_REPAIR);
    game.wait("Text_leftTime");
    game.setUp("skip 3h");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Text_leftTime"));
    EXPECT_FALSE(mainCity()->find("healingLight"));
    EXPECT_EQ(realm::sea::shipOf(game.lord()).damage, 0);
}

TEST(Dock, ATaskLeadsToTheShipyardAndWorkThatIsCalledOffCanBeBegunAgain)
{
    Game game("town");
    const PlotId dock = game.plotOf(BUILDING_TYPE_DOCK);
    const auto callOff = [&game, dock] {
        ASSERT_NE(workAt(dock).state, BUILDINGSTATE_NORMAL);
        game.openOption(dock, BTN_INFO);
        game.tapThrough({"Button_cancel", "btn_ok"});
        EXPECT_EQ(workAt(dock).state, BUILDINGSTATE_NORMAL);
    };
    taskContinue(concat("tradeArmy:", BUILDING_TYPE_DOCK));
    game.tapThrough({"btn_train"});
    callOff();
    game.setUp("skip 5h");
    EXPECT_FALSE(ownShip());

    game.setUp("ship; ship-damage 30");
    game.comeBack();
    game.visit(dock);
    const std::string badge = concat("signs_", dock.number(), "/customBtn");
    game.tapThrough({badge, "Button_repair"});
    EXPECT_FALSE(game.shows(badge));
    callOff();
    EXPECT_FALSE(mainCity()->find("healingLight"));
    game.tapThrough({badge});
    EXPECT_EQ(game.text("Text_hp"), "8,400 / 12,000");
}

TEST(Dock, ASideIsJoinedAndLeftAndTheWarThenLetsItsMembersIn)
{
    Game game("town");
    game.setUp("ship; sea-signup 10m");
    game.visit(game.plotOf(BUILDING_TYPE_DOCK));
    game.tapThrough({"Button_SeaWar", "Button_pirates", "btn_ok"});
    EXPECT_EQ(realm::sea::sideOf(game.lord()), SeaSide::Pirates);
    EXPECT_FALSE(game.shows("Button_navy"));
    EXPECT_EQ(game.text("Panel_count/Text_count"), "Signed up: 1/20");
    game.tapThrough({"Button_pirates"});
    EXPECT_EQ(realm::sea::sideOf(game.lord()), SeaSide::None);
    game.tapThrough({"Button_navy", "btn_ok", "Button_members"});
    EXPECT_EQ(game.text("Table_members/Text_name"), game.user().lord.name);
    EXPECT_FALSE(game.shows("Button_remove"));
    game.tapThrough({"SeaWarManageLayer/Button_close", "Button_close"});

    game.setUp("skip 10m");
    game.tapThrough({"Button_SeaWar"});
    EXPECT_EQ(oceanManger().forceData.size(), 4u);
    EXPECT_EQ(oceanManger().curHp, 12000);
}

} // namespace
