#include "cell_menu/menu.hpp"
#include "data/map/floor.hpp"
#include "data/number_text.hpp"
#include "net/msg/world.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/play/receive.hpp"

#include <gmock/gmock.h>

namespace {

std::optional<CellNews::Gathering> gathering;

const TellsOfCells gatherers([](Tile, CellNews& news) {
    if (gathering)
        news.gathering = gathering;
});

class CellMenu : public testing::Test
{
protected:
    void TearDown() override { gathering.reset(); }

    Tile home() { return realm::homeOf(game.lord()); }
    void choose(Tile tile)
    {
        game.session().send(msg::worldMapView(tile));
        game.pass(200ms);
        game.session();
        cell_menu::initOptMenu(tile, {640, 360});
        game.pass(500ms);
    }
    // Past the explanation of the first one.
    Tile chooseEvent(std::string_view commands)
    {
        const Tile tile{home().x + 1, home().y - 1};
        game.setUp(commands);
        choose(tile);
        EXPECT_FALSE(game.shows("cellName"));
        game.tapThrough({"fixLayout/Button_close"});
        choose(tile);
        return tile;
    }
    bool tells(std::string_view words) { return game.text("info").find(words) != std::string::npos; }

    Game game{NO_PRESET};
};

TEST_F(CellMenu, OnTheMapATapOnTheCityOpensItAndLeadsHome)
{
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.pass(3s);
    const Size window = game.stage().size();
    ASSERT_EQ(game.driver().tap(Vec2{window.width / 2, window.height / 2}), "");
    game.wait("Button_Lord");
    EXPECT_EQ(game.text("cellName/Text_name"), game.user().lord.name);
    ASSERT_EQ(game.driver().tap(Vec2{window.width / 2, window.height / 2}), "");
    game.pass(300ms);
    EXPECT_TRUE(game.shows("Button_Lord")) << "a hasty second tap changes nothing";

    game.tap("Button_Lord");
    EXPECT_FALSE(game.shows("cellName"));
    game.wait("battleBtn/Button_open");
}

TEST_F(CellMenu, OnTheMapItFollowsTheExplanationAndGoesWithItsEvent)
{
    game.setUp("event 501");
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.pass(3s);
    pWorldMap()->doClickEvent({home().x + 1, home().y - 1});
    game.tapThrough({"newBuildFirstClick/Button_close"});
    EXPECT_TRUE(game.shows("Button_Eexplore"));
    game.setUp("calm");
    EXPECT_FALSE(game.shows("cellName"));
}

TEST_F(CellMenu, OnTheMapItGoesWhenTheCitysLordBecomesAnAllyOrTakesAnotherName)
{
    Game bo(game, NO_PRESET);
    bo.setUp("alliance Oaks");
    const Tile city = realm::homeOf(bo.lord());
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.pass(3s);
    pWorldMap()->doClickEvent(city);
    game.wait("optMenus/Button_Battle");
    game.setUp("alliance Oaks");
    EXPECT_FALSE(game.shows("optMenus/Button_Battle"));

    pWorldMap()->doClickEvent(city);
    game.wait("cellName");
    ASSERT_FALSE(
        game.world().act(bo.lord().id(), MsgCode::LORD_RENAME, JsonWriter().member("name", "Maren")));
    game.pass(1s);
    EXPECT_FALSE(game.shows("cellName"));
}

TEST_F(CellMenu, OnTheMapItGoesWhenAFortOrTheThronePassesFromOneStrangerToAnother)
{
    Game bo(game, NO_PRESET), cy(game, NO_PRESET);
    bo.setUp("alliance Oaks; fort 1500750 own; throne own");
    cy.setUp("alliance Elms");
    goToMap(game);
    openMenuOf(game, HARROWGATE);
    EXPECT_TRUE(tells("Oaks"));
    cy.setUp("fort 1500750 own");
    game.pass(500ms);
    EXPECT_FALSE(game.shows("cellName"));

    tapThrone(game);
    EXPECT_TRUE(tells("Oaks"));
    cy.setUp("throne own");
    game.pass(500ms);
    EXPECT_FALSE(game.shows("cellName"));
}

TEST_F(CellMenu, AFortIsChosenThroughTheFlagThatWavesOverIt)
{
    game.setUp("alliance Oak; fort 1500750 own");
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.session();
    pWorldMap()->lookMapAt({150, 750});
    game.pass(3s);
    const Size window = game.stage().size();
    ASSERT_EQ(game.driver().tap(Vec2{window.width / 2, window.height / 2}), "");
    game.tapThrough({"fixLayout/Button_close"}); // forts are explained first
    ASSERT_EQ(game.driver().tap(Vec2{window.width / 2, window.height / 2}), "");
    game.wait("cellName");
}

TEST_F(CellMenu, ANameIsShownAsItIsWritten)
{
    game.setUp("neighbours 1");
    const realm::Player neighbour = realm::neighboursOf(game.world()).front();
    game.world().db().run("UPDATE lord SET name = '<img>&#n' WHERE id = ?", neighbour.id());
    choose(realm::homeOf(neighbour));
    EXPECT_EQ(game.text("cellName/Text_name"), "<img>&#n");
    EXPECT_EQ(game.text("Text_Hp"), "100%");
    EXPECT_TRUE(tells("<img>&#n"));
    EXPECT_TRUE(tells("No alliance"));
}

TEST_F(CellMenu, AWallCountsTheFortsThatAreHeldBeforeIt)
{
    const auto heldForts = [this] {
        constexpr int OPEN_RIMS = 2;
        gameMap().get<MapFloor>() = MapFloor(homeTerrain(), OPEN_RIMS);
        choose({250, 728});
        return game.text("info");
    };
    game.setUp("alliance Oak");
    EXPECT_THAT(heldForts(), testing::HasSubstr("Forts held in the ring before it | 0"));
    game.setUp("fort 1500750 own");
    EXPECT_THAT(heldForts(), testing::HasSubstr("before it | 1"));
    game.setUp("fort 1500750 none");
    EXPECT_THAT(heldForts(), testing::HasSubstr("before it | 0"));
}

TEST_F(CellMenu, AFallenLordGarrisonsNoAlliedLandWhereverHisCityIs)
{
    const Tile allied{20, 20};
    const auto offersGarrison = [&] {
        cell_menu::hideOptMenu();
        storeCell(gameMap(), {.crood = allied, .occState = OCC_STATE_ALLIED});
        cell_menu::initOptMenu(allied, {640, 360});
        game.pass(500ms);
        return game.shows("Button_Station");
    };
    game.session();
    EXPECT_TRUE(offersGarrison());
    receive(game, MsgCode::FAMILY_CAPTIVE, R"({"time": 60000, "resource": 0, "maxResource": 9})");
    EXPECT_FALSE(offersGarrison());
    receive(game, MsgCode::AUTH_SIGN_RELOGIN, R"({"v": 0})");
    EXPECT_FALSE(offersGarrison()) << "a lost connection frees nobody";
    receive(game, MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS, "{}");
    EXPECT_TRUE(offersGarrison());
}

TEST_F(CellMenu, AStrongholdTellsItsDefenceAndAHerosErrandItsPlace)
{
    choose(home());
    const Tile hold{20, 20};
    const Tile errand{22, 20};
    storeCell(
        gameMap(),
        {.crood = hold,
         .pointType = POINT_STRONG_HOLD,
         .ownerId = game.user().lord.uid,
         .occState = OCC_STATE_OWN,
         .stronghold = CellStronghold{
             .strongHoldLv = 2, .strongHoldtime = {}, .strongHoldName = "Outpost", .strongHoldDef = 300}});
    choose(hold);
    EXPECT_EQ(game.text("Text_Hp"), "300/1,000");
    EXPECT_TRUE(tells(game.user().lord.name));

    placeHeroTaskSet(gameMap(), errand, 1);
    cell_menu::hideOptMenu();
    cell_menu::Facts facts = cell_menu::factsOf(errand);
    facts.news.heroTask = EndTime(game.stage().clock(), 10min);
    open<cell_menu::MapOptMenuLayer>(facts, Vec2{640, 360});
    game.pass(1500ms);
    EXPECT_TRUE(tells("Robbers' den"));
    EXPECT_TRUE(tells("00:09:5"));
}

TEST_F(CellMenu, ACarriageTellsItsLoadAndItsGatherersFollowTheClock)
{
    const Tile tile = chooseEvent("event 104");
    EXPECT_TRUE(tells(numberText(realm::cellAt(game.world(), {tile}).event->left)));
    EXPECT_TRUE(tells("00:59:5"));

    gathering = {.name = "Bo", .cSpeed = 2, .cTotalData = 100, .revTime = game.stage().clock().elapsed()};
    choose(tile);
    EXPECT_FALSE(tells("Leaves in"));
    EXPECT_TRUE(tells("7,200/h"));
    game.pass(2min);
    EXPECT_TRUE(tells("30 can be plundered")) << game.text("info");
}

TEST_F(CellMenu, TheSeaHasOnlyItsTitleAndAnUnknownEventIsItsLand)
{
    choose({1, 1});
    EXPECT_EQ(game.text("cellName/Text_name"), "Open water");
    EXPECT_FALSE(game.shows("info"));

    const Tile tile{home().x + 1, home().y};
    storeCell(gameMap(), {.crood = tile, .eventId = MapEventId(99999)});
    cell_menu::initOptMenu(tile, {640, 360});
    game.pass(500ms);
    EXPECT_TRUE(tells("Guards"));
    game.tap("Button_coachInfos");
    EXPECT_TRUE(game.says("Cargo"));
}

} // namespace
