// The sea map, played against the realm.
#include "game/open/tasks.hpp"
#include "game/open/world.hpp"
#include "game/option_ids.hpp"
#include "game/scenes.hpp"
#include "model/city.hpp"
#include "model/ships.hpp"
#include "net/msg/ocean.hpp"
#include "ocean/areas.hpp"
#include "ocean/fleets.hpp"
#include "realm/sea/ships.hpp"
#include "tests/play/game.hpp"

#include <gmock/gmock.h>

namespace {

using ocean::placeOf;
using testing::HasSubstr;

constexpr SeaAreaId GULL_REACH{6}, LANTERN_WATER{7}, GIANTS_FORD{9};
constexpr ShipNpcId GULL_WATCH{62}, GULL_LANDING{63};

class Captain : public Game
{
public:
    using Game::Game;

    Node& node(std::string_view name)
    {
        static Node missing;
        Node* const found = driver().find(name);
        EXPECT_TRUE(found) << name;
        return found ? *found : missing;
    }
    bool has(std::string_view name) { return driver().find(name) != nullptr; }
    Vec2 pointOf(SeaAreaId area) { return placeOf(session().config[area].point()); }
    void lookAt(Vec2 place) { dynamic_cast<ocean::SeaMap&>(node("seaMap")).centreOn(place); }

    void waitForScene(GameState scene)
    {
        waitUntil([scene] { return currentGameState() == scene; });
        pass(2s);
    }
    void enterSea()
    {
        visit(plotOf(BUILDING_TYPE_DOCK));
        tapThrough({"Button_SeaWar"});
        waitForScene(GameState::GAME_STATE_OCEAN);
        if (says("Welcome aboard"))
            tapThrough({"btn_ok"});
    }
    void goHome()
    {
        tapThrough({"homeBtn/Button_open"});
        waitForScene(GameState::GAME_STATE_CITY);
    }
    void sailTo(SeaAreaId area)
    {
        lookAt(pointOf(area));
        tapThrough({concat("buoy_", area.number()), "btn_ok"});
    }
    // Until the first line has done what it is doing.
    void skipLine()
    {
        const Millis left = user().get<OceanManger>().oceanLineData.at(0).end.left(stage().clock());
        setUp(concat("skip ", left.count() / 1000 + 1, 's'));
    }
    void deployTo(SeaAreaId area)
    {
        sailTo(area);
        tapThrough({"bg/Button_Battle"});
        skipLine();
    }
    void choose(ShipNpcId stronghold)
    {
        const std::string marker = concat("stronghold_", stronghold.number());
        lookAt(node(marker).position());
        tapThrough({concat(marker, "/Panel_ship")});
    }
    void take(ShipNpcId stronghold)
    {
        choose(stronghold);
        tapThrough({"Button_attack"});
        skipLine();
    }
    void beginAt(SeaAreaId area)
    {
        setUp("ship; sea-war navy");
        enterSea();
        deployTo(area);
    }
};

TEST(Ocean, OnlyTheWayToATechnologyLeadsHome)
{
    Captain game("fleet");
    game.enterSea();
    EXPECT_FALSE(game.shows("Button_mainTaskTips"));
    taskContinue("gather");
    game.pass(3s);
    EXPECT_EQ(currentGameState(), GameState::GAME_STATE_OCEAN);

    taskContinue("studyTech:college");
    game.waitForScene(GameState::GAME_STATE_CITY);
    game.wait("techSelectView");
}

TEST(Ocean, AShipIsBuiltSailsThroughTwoAreasWinsOneComesHomeAndIsRepaired)
{
    Captain game("sea");
    const PlotId dock = game.plotOf(BUILDING_TYPE_DOCK);
    game.openOption(dock, BTN_BUILDINGSHIP);
    game.tapThrough({"btn_imme", "btn_ok"});
    game.tapThrough({"Button_SeaWar", "Button_navy", "btn_ok", "Button_close"});
    game.setUp("skip 10m");
    game.enterSea();

    game.sailTo(GIANTS_FORD);
    const std::string forecast = game.text("Text_MarchTime");
    EXPECT_FALSE(game.shows("Text_Queue_Num"));
    game.tap("bg/Button_Battle");
    game.wait("troopline_time");
    EXPECT_THAT(forecast, HasSubstr(game.text("troopline_time")));
    EXPECT_EQ(game.node("ownShip").opacity(), 0.5f);
    game.skipLine();
    EXPECT_EQ(game.node("ownShip").opacity(), 1);
    EXPECT_EQ(game.text("Text_info_record"), "Giants' Ford");
    EXPECT_FALSE(game.node("buoy_9").visible());
    EXPECT_TRUE(game.node("stronghold_91").visible());

    game.sailTo(GULL_REACH);
    EXPECT_TRUE(game.has("expedPath"));
    game.pass(55s);
    EXPECT_LT(distance(game.node("ownShip").position(), game.pointOf(LANTERN_WATER)), 100);
    game.skipLine();
    EXPECT_EQ(game.node("ownShip").position(), game.pointOf(GULL_REACH));
    EXPECT_FALSE(game.has("expedPath"));
    EXPECT_TRUE(game.node("buoy_9").visible());
    EXPECT_FALSE(game.node("stronghold_91").visible());

    const Node& overlay = game.node("oceanAreaState6");
    EXPECT_FALSE(overlay.visible());
    game.take(GULL_WATCH);
    EXPECT_TRUE(game.has("battleAni"));
    EXPECT_TRUE(game.says("has taken Gull Reach Watch"));
    EXPECT_TRUE(overlay.visible() && overlay.acting());
    game.skipLine();
    game.take(GULL_LANDING);
    game.waitUntil([&game] { return game.says("Your force now rules Gull Reach!"); });
    EXPECT_FALSE(overlay.acting());
    EXPECT_NE(overlay.tint(), WHITE);
    EXPECT_EQ(game.text("Panel_info/Text_occupy"), "67%");
    EXPECT_LT(dynamic_cast<Bar&>(game.node("ownShip/LoadingBar_Hp")).percent(), 100);
    game.skipLine();

    game.tapThrough({"Button_Farter"});
    EXPECT_EQ(game.text("Panel_oceanLine/Text_state"), "Sailing home");
    game.skipLine();
    EXPECT_FALSE(game.has("ownShip"));
    EXPECT_TRUE(game.node("buoy_6").visible());
    EXPECT_FALSE(game.node("stronghold_62").visible());

    game.tapThrough({"Button_myForce"});
    EXPECT_THAT(game.text("rank_onself_Btn/cell_name"), HasSubstr(game.user().lord.name));
    EXPECT_EQ(game.text("rank_onself_Btn/cell_contribute"), "200");
    const std::string force = game.text("Text_forceName");
    game.tapThrough({"Button_close", "Button_rank"});
    EXPECT_THAT(game.text("Table_ranks"), HasSubstr(force));
    game.tapThrough({"Button_close"});

    game.goHome();
    EXPECT_FALSE(oceanManger().ncId);
    game.openOption(dock, BTN_REPAIR);
    game.tapThrough({"Button_fast", "btn_ok"});
    EXPECT_EQ(realm::sea::shipOf(game.lord()).damage, 0);
}

TEST(Ocean, AStrongholdThatWasTakenIsProtectedReinforcedAndLeftAgain)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    game.take(GULL_WATCH);
    game.skipLine();
    game.choose(GULL_WATCH);
    EXPECT_FALSE(game.shows("Button_attack"));
    EXPECT_TRUE(game.shows("Panel_protected"));
    game.tapThrough({"Button_reinforce", "bg/Button_Battle"});
    game.setUp("skip 1m");
    game.choose(GULL_WATCH);
    EXPECT_EQ(game.text("Text_aid"), "Reinforcements: 2,000");

    game.choose(GULL_LANDING);
    EXPECT_EQ(game.text("Text_aid"), "Reinforcements: 0");
    EXPECT_FALSE(game.shows("Panel_protected"));
    game.drag("stronghold_63/Panel_ship", {40, 0});
    EXPECT_FALSE(game.shows("Button_attack"));

    game.tapThrough({"Button_Farter#1"});
    EXPECT_EQ(oceanManger().oceanLineData.at(1).status, SHIP_STATE_RETURNING);
    EXPECT_EQ(game.node("ownShip").opacity(), 1);
}

TEST(Ocean, StrongholdsAtTheEdgesComeOutFromUnderTheQueueTheCardAndThePanel)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    const auto inWindow = [&game](std::string_view name) {
        const Node& node = game.node(name);
        const Node& window = game.node("seaMap");
        return std::pair(node.convertTo(window, {}),
                         node.convertTo(window, {node.size().width, node.size().height}));
    };
    for (const OceanAreaRow& area : game.session().config.all<OceanAreaRow>())
        for (const auto& [id, point] : area.defenders) {
            game.lookAt(placeOf(point));
            const auto [low, high] = inWindow(concat("stronghold_", id.number(), "/Panel_ship"));
            EXPECT_GT(low.x, inWindow("Panel_oceanLine").second.x) << id.number();
            EXPECT_GT(low.y, inWindow("Panel_card").second.y) << id.number();
            EXPECT_LT(high.x, inWindow("Panel_record").first.x) << id.number();
        }
}

TEST(Ocean, AFleetIsHurriedOnItsWayOutAndHome)
{
    Captain game("town");
    game.beginAt(GIANTS_FORD);
    game.sailTo(GULL_REACH);
    game.tapThrough({"Button_Farter", "Button_use#1", "btn_ok"});
    const Vec2 halfWay = mix(game.pointOf(GIANTS_FORD), game.pointOf(GULL_REACH), 0.5f);
    EXPECT_LT(distance(game.node("ownShip").position(), halfWay), 100);
    game.skipLine();
    EXPECT_FALSE(game.has("Button_use"));

    constexpr MsgCode RECALL = MsgCode::MSG_OCEAN_WAR_UPDATE_LINE_OTHER;
    const std::size_t before = game.relay().asked(RECALL).size();
    game.relay().delay(RECALL);
    game.tap("Button_Farter");
    game.relay().say(MsgCode::MSG_OCEAN_WAR_UPDATE_LINE, R"({"id":99})"); // reinforcements have arrived
    game.pass(600ms);
    game.tap("Button_Farter");
    game.relay().grant(RECALL);
    game.pass(1s);
    EXPECT_EQ(game.relay().asked(RECALL).size(), before + 1);
    game.tapThrough({"Button_Farter", "Button_use#2", "btn_ok"});
    EXPECT_FALSE(game.has("Button_use"));
    EXPECT_FALSE(game.has("ownShip"));

    game.setUp("tech 5003 1"); // makes a faster ship of it
    game.goHome();
    game.enterSea();
    game.sailTo(GIANTS_FORD);
    EXPECT_EQ(game.text("Text_MarchTime"), "00:00:42");
}

TEST(Ocean, AQuickReturnBringsAFleetHomeInsteadOfIntoItsBattle)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    game.choose(GULL_WATCH);
    game.tapThrough({"Button_attack"});
    game.tapThrough({"Button_Farter", "Button_use#2", "btn_ok"});
    EXPECT_FALSE(game.has("ownShip"));
    EXPECT_FALSE(game.has("Button_use"));
    EXPECT_EQ(realm::sea::shipOf(game.lord()).damage, 0);
}

TEST(Ocean, ALostBattleIsReportedAsAnAttackAtSea)
{
    Captain game("town");
    game.beginAt(SeaAreaId(13));
    game.take(ShipNpcId(131));
    EXPECT_TRUE(game.says("could not take"));
    game.tapThrough({"mailBtn/Button_open"});
    EXPECT_NE(game.text("mailFightcell/Fight_attack"), "Explore");
    EXPECT_FALSE(game.shows("mailFightcell/Button_point"));
    game.tapThrough({"mailFightcell"});
    EXPECT_EQ(game.text("m_f_i_point"), "Battle at sea");
}

TEST(Ocean, ASmallerWarLeavesNothingOfTheFirstOnTheScreen)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    game.take(GULL_WATCH);
    game.skipLine();
    ASSERT_TRUE(game.says("Gold Gulls"));
    const std::vector forces{JsonWriter().member("groupId", 1).member("groupName", "Last Sails")};
    game.lord().send(MsgCode::MSG_OCEAN_WAR_INFO,
                     JsonWriter().member("ncId", 9).member("groupId", 1).member("list", forces));
    game.setUp("skip 1s"); // the realm sends when it has done something
    EXPECT_TRUE(game.says("Last Sails"));
    EXPECT_FALSE(game.says("Gold Gulls") || game.says("has taken"));
    EXPECT_FALSE(game.has("ownShip") || game.has("expedPath") || game.shows("Button_Farter"));
    EXPECT_FALSE(game.node("oceanAreaState6").visible());
    EXPECT_FALSE(game.node("stronghold_62").visible());
}

TEST(Ocean, WhoReconnectsWhileHisFleetSailsFindsItUnderWayAndTheWarAsItStands)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    game.take(GULL_WATCH);
    game.skipLine();
    game.sailTo(GIANTS_FORD);
    game.killRealm();
    game.startRealm();
    game.tapThrough({"btn_ok"});
    game.waitForScene(GameState::GAME_STATE_CITY);
    game.enterSea();

    const Vec2 found = game.node("ownShip").position();
    EXPECT_GT(found.x, game.pointOf(GULL_REACH).x + 100);
    EXPECT_TRUE(game.shows("ownShip"));
    game.pass(1s);
    EXPECT_NEAR(game.node("ownShip").position().x - found.x, 20, 3);
    EXPECT_TRUE(game.node("oceanAreaState6").visible());
    EXPECT_TRUE(game.says("has taken Gull Reach Watch"));
    game.skipLine();
    EXPECT_TRUE(game.node("stronghold_91").visible());
}

TEST(Ocean, TheWarEndsWithFleetsAtSeaAndTheNextKeepsNothingOfIt)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    game.take(GULL_WATCH);
    game.relay().say(MsgCode::MSG_OCEAN_WAR_FORCE_DOOR_STATE, R"({"navalBattleState":0})");
    game.pass(1s);
    EXPECT_FALSE(game.says("The ocean war is over")) << "only its way in is shut";
    game.tapThrough({"Button_Farter"});
    game.setUp("sea-end");
    EXPECT_FALSE(game.has("ownShip"));
    EXPECT_FALSE(game.has("expedPath"));
    EXPECT_FALSE(game.has("Button_use"));
    EXPECT_TRUE(game.says("The ocean war is over"));
    game.tapThrough({"btn_ok"});
    game.waitForScene(GameState::GAME_STATE_CITY);

    game.setUp("sea-signup 1m; sea-war pirates");
    game.enterSea();
    EXPECT_FALSE(game.node("oceanAreaState6").visible());
    EXPECT_FALSE(game.node("stronghold_62").visible());
    EXPECT_TRUE(game.says("The sea is still calm"));
    EXPECT_FALSE(game.shows("Button_Farter"));
}

TEST(Ocean, IsLeftForTheWorldMapAndEnteredFromThere)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    goToWorldMap({});
    game.waitForScene(GameState::GAME_STATE_WORLDMAP);
    EXPECT_FALSE(oceanManger().ncId);
    game.session().send(msg::oceanview_signupinit(0));
    game.waitForScene(GameState::GAME_STATE_OCEAN);
    EXPECT_FALSE(game.says("Welcome aboard"));
    EXPECT_TRUE(game.shows("stronghold_62/Panel_ship"));
}

TEST(Ocean, MembersLieAtBerthsOfTheirOwnAndWaitWhenAllAreTaken)
{
    Captain game("town");
    game.beginAt(GULL_REACH);
    const std::vector<Tile>& points = game.session().config[GULL_REACH].points;
    const int last = 900 + int(points.size());
    for (int uid = 901; uid <= last; ++uid)
        oceanManger().groupData[PlayerId(uid)] = {PlayerId(uid), "Wyn", GULL_REACH, SoldierId(10002)};
    oceanManger().groupData[PlayerId(999)] = {PlayerId(999), "No ship", GULL_REACH, {}};
    game.session().signals.raise(DataChanged{});
    EXPECT_FALSE(game.node(concat("memberShip_", last)).visible());
    EXPECT_FALSE(game.has("memberShip_999"));

    oceanManger().groupData[PlayerId(902)].seaAreaId = {};
    game.session().signals.raise(DataChanged{});
    EXPECT_FALSE(game.has("memberShip_902"));
    EXPECT_TRUE(game.node(concat("memberShip_", last)).visible());
    EXPECT_EQ(game.node(concat("memberShip_", last)).position(), placeOf(points[2]));
    EXPECT_EQ(game.node("memberShip_903").position(), placeOf(points[3]));
    EXPECT_GT(game.node("memberShip_904").zOrder(), game.node("stronghold_61").zOrder())
        << "its roof would hide the ship's name";
}

TEST(SeaAreas, WearTheirRulersColourOrThoseOfTheTwoWhoFightOverThem)
{
    const ForceId red(1), green(2);
    OceanManger war;
    war.forceData = {{red, {red, "Red", 1}}, {green, {green, "Green", 2}}};
    EXPECT_TRUE(ocean::coloursOf(war, GULL_REACH).empty());
    const struct
    {
        double red, green;
        std::vector<std::string_view> colours;
    } cases[] = {{0, 0, {"sea-neutral"}},
                 {0.2, 0.5, {"sea-green"}},
                 {0.33, 0, {"sea-red", "sea-neutral"}},
                 {0.2, 0.4, {"sea-green", "sea-red"}}};
    for (const auto& each : cases) {
        war.areaOccupyData[GULL_REACH] = {{red, each.red}, {green, each.green}};
        EXPECT_EQ(ocean::coloursOf(war, GULL_REACH), each.colours) << each.red << ", " << each.green;
    }
}

TEST(Fleets, SailEachLegInItsShareOfTheTime)
{
    const Tile route[] = {{0, 0}, {300, 0}, {300, 0}, {300, 100}};
    EXPECT_EQ(ocean::bearingOn(route, 0.375f).place, (Vec2{150, 0}));
    EXPECT_EQ(ocean::bearingOn(route, 0.875f).place, (Vec2{300, 50}));
    EXPECT_EQ(ocean::bearingOn(route, 0.75f).ahead, (Vec2{300, 100}));
    EXPECT_EQ(ocean::bearingOn(route, 1).place, (Vec2{300, 100}));
    const Tile nowhere[] = {{5, 5}, {5, 5}};
    EXPECT_EQ(ocean::bearingOn(nowhere, 0.5f).place, (Vec2{5, 5}));
}

} // namespace
