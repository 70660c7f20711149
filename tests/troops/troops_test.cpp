#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/heroes.hpp"
#include "engine/ui/widgets.hpp"
#include "game/open/troops.hpp"
#include "game/option_ids.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "net/msg/troops.hpp"
#include "realm/army/army.hpp"
#include "rules/heroes.hpp"
#include "tests/play/game.hpp"

namespace {

constexpr SoldierId MILITIA(2101), SHIELDMEN(2107), CALTROPS(901), BARRELS(903), OATHSWORN(1086);

class Troops : public testing::Test
{
protected:
    Troops() { game.setUp("soldiers none"); }

    ArmyPart& army() { return game.session().user.get<ArmyPart>(); }
    std::int64_t diamonds() { return game.user().wealth.diamond; }
    std::int64_t food() { return game.user().wealth.stock.food; }
    std::int64_t number(std::string_view name)
    {
        std::string digits = game.text(name);
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        return parseInt(digits).value_or(-1);
    }
    // The slider goes to its left end, and plus does the rest.
    void choose(std::string_view slider, std::string_view plus, int steps)
    {
        game.drag(slider, {-600, 0});
        for (int i = 0; i < steps; ++i)
            game.tap(plus);
    }
    void open(std::string_view type, std::string_view option, std::string_view shown)
    {
        game.openOption(type, option);
        game.wait(shown);
        game.pass(1s);
    }
    // Returns the price that the button showed.
    std::int64_t payDiamonds(std::string_view button)
    {
        const std::int64_t price = number(concat(button, "/Text_detail"));
        game.tapThrough({button, "btn_ok"});
        return price;
    }

    Game game{"town"};
};

TEST_F(Troops, FiftyComeOneByOneAndTheRestForDiamonds)
{
    const PlotId barracks = game.plotOf(BUILDING_TYPE_BARRACK);
    const std::string bar = concat("signs_", barracks.number(), "/fInfo");
    open(BUILDING_TYPE_BARRACK, BTN_TRAIN, "btn_train");
    choose("Slider_num", "Button_add", 49);
    ASSERT_EQ(game.text("Text_trainNum"), "50");
    const std::int64_t foodAfter = food() - number("Cost_food/Text_amount"), power = game.user().lord.grade;
    const std::string promised = game.text("btn_train/Text_detail");
    game.tap("btn_train");
    game.waitUntil([&] { return !game.driver().find("btn_train"); });

    const TrainData order = army().produceSoldierData.at(barracks);
    EXPECT_EQ(formartSecTime(order.end.whole()), promised);
    EXPECT_EQ(food(), foodAfter);
    for (int come = 1; come <= 2; ++come) {
        game.waitUntil([&] { return army().countOf(SHIELDMEN) >= come; }, order.time + 1s);
        game.pass(100ms);
        EXPECT_EQ(army().countOf(SHIELDMEN), come);
        EXPECT_EQ(game.text(bar), concat("Shieldmen x ", 50 - come));
        const Node* const figure = game.driver().find(concat("soldier_", SHIELDMEN.number(), '#', come - 1));
        EXPECT_TRUE(figure && figure->visible());
    }

    open(BUILDING_TYPE_BARRACK, BTN_TRAIN, "Button_speedup");
    const std::int64_t before = diamonds(), price = payDiamonds("Button_speedup");
    EXPECT_NEAR(double(before - diamonds()), double(price), 1); // time has gone by
    EXPECT_EQ(army().countOf(SHIELDMEN), 50);
    EXPECT_EQ(game.user().lord.grade, power + 50 * realmConfig()[SHIELDMEN].power);
    EXPECT_EQ(workAt(barracks).state, BuildingState::BUILDINGSTATE_NORMAL);
    EXPECT_FALSE(game.driver().hasAppeared(bar));
}

TEST_F(Troops, WhatIsLackingLeavesOnlyDiamondsAndTheirPriceHolds)
{
    game.setUp("own 101 0; own 9001 0");
    open(BUILDING_TYPE_WONDER, BTN_TRAIN, "btn_imme");
    EXPECT_EQ(game.text("Text_trainNum"), "1");
    EXPECT_TRUE(game.shows("Panel_item"));
    EXPECT_FALSE(game.stage().scene().find<Button>("btn_train")->enabled());

    const std::int64_t before = diamonds(), price = payDiamonds("btn_imme");
    EXPECT_EQ(before - diamonds(), price);
    EXPECT_EQ(army().countOf(OATHSWORN), 1);
}

TEST_F(Troops, WhoHasPaidCannotOrderTheSameAgainWithTheOtherButton)
{
    game.setUp("wounded 107 20");
    const struct
    {
        std::string_view type;
        OptionId option;
        std::string_view pays, begins;
        MsgCode order;
    } cases[]{{BUILDING_TYPE_BARRACK, BTN_TRAIN, "btn_imme", "btn_train", MsgCode::CITY_P_SOLDIER},
              {BUILDING_TYPE_ABBEY, BTN_TREAT, "Button_Fast", "Button_Treat", MsgCode::CITY_P_REVERT_SOLDIER},
              {BUILDING_TYPE_DOCK, BTN_BUILDINGSHIP, "btn_imme", "btn_train", MsgCode::MSG_SHIP_START}};
    for (const auto& [type, option, pays, begins, order] : cases) {
        open(type, option, pays);
        if (type == BUILDING_TYPE_ABBEY)
            game.tapThrough({"Button_All"});
        game.relay().delay(order);
        payDiamonds(pays);
        EXPECT_FALSE(game.shows(begins)) << type;
        game.relay().grant(order);
        closeScreens();
        game.pass(1s);
    }
}

TEST_F(Troops, RecruitsOfAnotherBuildingAnswerNoOrder)
{
    game.setUp("wounded 107 20");
    openTraining(game.plotOf(BUILDING_TYPE_BARRACK), MILITIA);
    game.waitUntil([&] { return game.driver().find("pointer") != nullptr; });
    game.tapThrough({"btn_train"});
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Disabled_Button");
    game.relay().delay(MsgCode::WOUNDED_SOLDIERS_DISBANDED);
    game.tapThrough({"Disabled_Button", "treatDisabled/btn_ok", "msgBox/btn_ok"});
    const std::int64_t before = army().countOf(MILITIA);
    game.waitUntil([&] { return army().countOf(MILITIA) > before + 1; });
    EXPECT_FALSE(game.shows("treatDisabled/btn_ok")) << "it still waits";
}

TEST_F(Troops, TheGateBuildsTrapsUntilItIsFull)
{
    const std::int64_t room = realm::army::roomForTraps(game.lord());
    game.setUp(concat("soldiers 901 ", room - 3));
    open(BUILDING_TYPE_DOOR, BTN_BUILD, "btn_imme");
    EXPECT_EQ(game.text("Text_trainNum"), "3");
    payDiamonds("btn_imme");

    EXPECT_EQ(army().countOf(CALTROPS) + army().countOf(BARRELS), room);
    EXPECT_EQ(game.text("Text_trapNum"), concat("Traps: ", numberText(room), '/', numberText(room)));
    EXPECT_EQ(game.text("Text_trainNum"), "0");
    game.tap("Button_add");
    game.pass(200ms);
    EXPECT_TRUE(game.says("There is no room for more right now"));
}

TEST_F(Troops, TheIdleCardLeadsPastABuildingWithoutWorkers)
{
    game.setUp("staff barrack 0");
    game.tapThrough({"trainingQueue"});
    game.wait("menus/Button_open");
    EXPECT_TRUE(game.says("Stable Lv. 20"));
}

TEST_F(Troops, ATaskChoosesItsKindAndTheCardAddsTheLordsBonus)
{
    openTraining(game.plotOf(BUILDING_TYPE_BARRACK), MILITIA);
    game.waitUntil([&] { return game.driver().find("pointer") != nullptr; });
    EXPECT_EQ(number("Cost_food/Text_amount"), number("Text_trainNum") * realmConfig()[MILITIA].cost.food);

    game.session().user.lord.propertyValue = {{"AtkBigType5", 0.1}, {"AtkBigType1", 0.2}, {"AtkBigType2", 5}};
    game.pass(1s);
    game.tapThrough({"btn_desc"});
    EXPECT_EQ(game.text("Text_attack") + game.text("Text_attackAdd"), "12 + 3");
    EXPECT_EQ(game.text("Text_foodCost"), "0.6/h");
    EXPECT_TRUE(game.says("Braced spears"));
}

TEST_F(Troops, HalfOfTheWoundedAreHealedAndTheRestDismissed)
{
    game.setUp("wounded 107 20");
    const PlotId abbey = game.plotOf(BUILDING_TYPE_ABBEY);
    const std::string badge = concat("signs_", abbey.number(), "/customBtn");
    game.visit(abbey);
    game.tapThrough({badge});
    game.tapThrough({"Button_Treat"});
    EXPECT_TRUE(game.says("Choose how many"));
    for (int i = 0; i < 10; ++i)
        game.tap("btn_add");
    const std::int64_t foodAfter = food() - number("Cost_food/Text_amount");
    const std::string promised = game.text("Button_Treat/Text_detail");
    game.relay().refuse(MsgCode::CITY_P_REVERT_SOLDIER);
    game.tapThrough({"Button_Treat"});
    EXPECT_EQ(game.text("treatLayer/Text_count"), "10/20") << "refused, and still chosen";
    game.relay().grant(MsgCode::CITY_P_REVERT_SOLDIER);
    game.tapThrough({"Button_Treat"});
    EXPECT_EQ(food(), foodAfter);
    EXPECT_EQ(formartSecTime(workAt(abbey).end.whole()), promised);
    EXPECT_FALSE(game.shows(badge));

    game.comeBack();
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Button_Fast");
    EXPECT_EQ(game.text("treatLayer/Text_count"), "10/20");
    game.setUp("skip 10m");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Button_Fast"));
    EXPECT_EQ(army().countOf(SHIELDMEN), 10);

    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Disabled_Button");
    game.tapThrough({"Disabled_Button"});
    game.tapThrough({"btn_ok"});
    game.tapThrough({"msgBox/btn_ok"});
    EXPECT_TRUE(game.says("Nobody is wounded"));
    EXPECT_TRUE(realm::army::inHospital(game.lord()).empty());
    EXPECT_EQ(army().countOf(SHIELDMEN), 10);
    EXPECT_FALSE(army().isDesableSolider);
}

TEST_F(Troops, WhoComesHomeWoundedJoinsTheOpenListAndChangesNoChoice)
{
    game.setUp("wounded 101 20");
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "btn_add");
    game.tapThrough({"btn_add"});
    game.setUp("wounded 101 10; wounded 107 5");
    game.pass(1s);
    EXPECT_EQ(game.text("treatLayer/Text_count"), "1/30");
    game.tapThrough({"Button_All"});
    EXPECT_THAT(game.text("Text_TroopsNum"), testing::StartsWith("35/"));
}

TEST_F(Troops, AHealingThatIsCalledOffLeavesThemInTheHospital)
{
    game.setUp("wounded 107 20");
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "btn_add");
    game.tapThrough({"btn_add", "Button_Treat"});
    const PlotId abbey = game.plotOf(BUILDING_TYPE_ABBEY);
    EXPECT_NE(workAt(abbey).state, BuildingState::BUILDINGSTATE_NORMAL);
    game.openOption(abbey, BTN_INFO);
    game.tapThrough({"Button_cancel", "btn_ok"});
    EXPECT_EQ(workAt(abbey).state, BuildingState::BUILDINGSTATE_NORMAL);
    EXPECT_EQ(realm::army::inHospital(game.lord()).at(SHIELDMEN), 20);
}

TEST_F(Troops, NobodyStaysWoundedWhoWasHealed)
{
    game.setUp("wounded 107 20; wounded 101 5; diamonds 100000");
    game.session().send(msg::revertSoldierInit());
    game.pass(1s);
    EXPECT_EQ(army().desableSoldiers.size(), 2u);
    game.session().send(msg::revertSoldier({{SHIELDMEN, 20}}, true));
    game.pass(1s);
    game.session().send(msg::revertSoldierInit());
    game.pass(1s);
    EXPECT_EQ(army().desableSoldiers.size(), 1u);
}

TEST_F(Troops, CalledOffTrainingIsGone)
{
    const PlotId plot = game.plotOf(BUILDING_TYPE_BARRACK);
    game.setUp("stock 1000000");
    game.session().send(msg::prodSoldierView(plot));
    game.pass(1s);
    game.session().send(msg::prodSoldier(SHIELDMEN, 5, plot, false));
    game.pass(1s);
    EXPECT_TRUE(army().produceSoldierData.contains(plot));
    EXPECT_FALSE(
        game.world().act(game.lord().id(), MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", plot)));
    game.pass(1s);
    EXPECT_FALSE(army().produceSoldierData.contains(plot));
}

TEST_F(Troops, InstantHealingCostsWhatItSaysAndSoldiersFromItemsAreAnnounced)
{
    game.setUp("wounded 107 50; own 9001 0");
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Button_All");
    game.tapThrough({"Button_All"});
    const std::int64_t before = diamonds(), price = payDiamonds("Button_Fast");
    EXPECT_EQ(before - diamonds(), price);
    EXPECT_EQ(army().countOf(SHIELDMEN), 50);

    std::ignore = game.world().transact([&] {
        realm::army::enlist(game.lord(), {{SHIELDMEN, 30}}, Process::ItemUsed);
    });
    game.waitUntil([&] { return game.says("Received: Shieldmen+30"); });
}

TEST_F(Troops, AHealingThatEndsWhileTheRealmIsOutOfReachFreesTheAbbey)
{
    game.setUp("wounded 107 1");
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Button_All");
    game.tapThrough({"Button_All", "Button_Treat"});
    ASSERT_EQ(army().revertingSoldiers.size(), 1u);
    game.killRealm();
    game.pass(15s);
    game.startRealm();
    game.waitUntil(
        [&] {
            if (game.shows("btn_ok"))
                game.tap("btn_ok");
            return army().countOf(SHIELDMEN) == 1;
        },
        60s);
    game.pass(2s);
    EXPECT_TRUE(army().revertingSoldiers.empty());
}

TEST_F(Troops, AfterACutConnectionAHealingRunsOnlyIfTheRealmsDoes)
{
    game.setUp("wounded 107 500");
    open(BUILDING_TYPE_ABBEY, BTN_TREAT, "Button_All");
    game.tapThrough({"Button_All", "Button_Treat"});
    const auto comeBackAfter = [&](const std::function<void()>& meanwhile) {
        game.killRealm();
        game.startRealm();
        meanwhile();
        game.waitUntil(
            [&] {
                if (game.shows("btn_ok"))
                    game.tap("btn_ok");
                return !game.world().signedIn().empty();
            },
            60s);
        game.pass(2s);
    };
    comeBackAfter([] {});
    ASSERT_EQ(army().revertingSoldiers.size(), 1u);

    const PlotId abbey = game.plotOf(BUILDING_TYPE_ABBEY);
    comeBackAfter([&] {
        EXPECT_FALSE(
            game.world().act(game.lord().id(), MsgCode::CITY_QUICK_GEM, JsonWriter().member("bid", abbey)));
    });
    EXPECT_EQ(army().countOf(SHIELDMEN), 500);
    EXPECT_TRUE(army().revertingSoldiers.empty());
}

TEST_F(Troops, TheOverviewSumsUpAndDismissesTheHealthy)
{
    game.setUp("soldiers 101 100; soldiers 901 30; wounded 107 5");
    openArmyView();
    game.wait("Button_formation_1");
    game.pass(1s);
    EXPECT_EQ(game.text("Text_soldierNum"), "130");
    EXPECT_EQ(game.text("Text_foodCost"), "60/h");
    EXPECT_EQ(game.text("Text_armyNum"), "0/1");
    EXPECT_TRUE(game.text("Text_revertNum").starts_with("5/"));

    game.tapThrough({"Panel_table/Image_Icon", "Button_dismiss"});
    game.tap("btn_reduce");
    game.tapThrough({"btn_ok"});
    game.tapThrough({"msgBox/btn_ok"});
    EXPECT_EQ(game.text("Text_infantryTotalNum"), "1");
    EXPECT_EQ(game.text("Text_foodCost"), "1/h");
    EXPECT_FALSE(game.shows("Button_dismiss"));
}

TEST_F(Troops, APresetIsFoundAgainAfterARestartCutToWhatIsLeft)
{
    const int limit = army().maxTroopsNum;
    game.setUp(concat("soldiers 101 ", limit + 1, "; soldiers 901 30"));
    const auto edit = [this] {
        openArmyView();
        game.tapThrough({"Button_formation_1"});
    };
    edit();
    game.tapThrough({"Button_icon", "Button_Battle"});
    EXPECT_TRUE(game.says("A march can't hold more soldiers"));
    EXPECT_TRUE(army().quickTroops.empty());
    game.tapThrough({"btn_reduce", "Button_Battle"});

    game.comeBack();
    EXPECT_EQ(army().quickTroops.at(1), (SoldierCounts{{MILITIA, limit}}));
    EXPECT_FALSE(game.stage().scene().find<Node>("quickTroopsMark")->visible());
    game.setUp("soldiers none; soldiers 101 7");
    edit();
    EXPECT_EQ(game.text("quickTroopsView/Text_count"), "7");
    EXPECT_EQ(game.text("Text_Weight"), "420");
}

TEST_F(Troops, APresetTakesFourHeroesWhoCloseUpWhenOneIsGone)
{
    auto& heroes = game.session().user.get<HeroesPart>().servant;
    heroes.clear();
    for (const HeroRow& row : realmConfig().all<HeroRow>())
        if (heroes.size() < 5)
            heroes[row.id].id = row.id;
    heroes.begin()->second.state = ServantState::SERVANT_STATE_EXPED;
    openQuickTroops(1);
    game.tapThrough({"Panel_Icon1"});
    for (int card = 0; card < 5; ++card)
        game.tap(concat("Table_heroes/Panel_heroCell#", card));
    game.pass(200ms);
    EXPECT_TRUE(game.says("You can't take more heroes along"));
    game.tapThrough({"Button_heroesDone", "Button_Battle"});
    const auto saved = army().quickHeros.at(1);
    ASSERT_EQ(saved.size(), 4u);

    heroes.erase(saved.at(1));
    openQuickTroops(1);
    game.pass(1s);
    std::int64_t power = 0;
    for (int slot = 2; slot <= 4; ++slot)
        power += getPower(getAttribute(realmConfig(), saved.at(slot), 1, 1));
    EXPECT_EQ(number("Text_ATKNum"), power);
    game.tapThrough({"Button_Battle"});
    EXPECT_EQ(army().quickHeros.at(1),
              (std::map<int, HeroId>{{1, saved.at(2)}, {2, saved.at(3)}, {3, saved.at(4)}}));
}

} // namespace
