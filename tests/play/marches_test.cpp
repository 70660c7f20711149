// A day of marches as the player sees it, from the tap on a camp to the city after a pause.
#include "data/map/marches.hpp"
#include "data/player/army.hpp"
#include "kit/screen.hpp"
#include "model/events.hpp"
#include "model/heroes.hpp"
#include "realm/army/army.hpp"
#include "realm/deeds.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/marches.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

// The tests take this button as the sign that an army is out: while it shows, not all are home.
constexpr std::string_view ROW_BUTTON = "Panel_troopLine/Button_Farter";

// Begins each test on the world map with 500 soldiers and two heroes. Tests place something near
// the city by a set-up command, send an army there by taps, and follow it by the text in its row,
// comparing with the realm's own records where the screen can't tell.
class PlayMarches : public testing::Test
{
protected:
    PlayMarches()
    {
        game.setUp("city 8; level 8; stock 100000; diamonds 500; soldiers 101 500; hero 102; hero 103");
        game.comeBack();
        toMap();
    }
    void toMap()
    {
        game.tapThrough({"battleBtn/Button_open"});
        // The map may not exist yet in the first frames, hence the test for null before opened().
        game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    }
    // One row off the city's own: with the city at (100, 100), beside(3) is (103, 99). Set-up
    // commands that place an event are given the same distance.
    static Tile beside(int tiles) { return {majorCityCrood().x + tiles, majorCityCrood().y - 1}; }
    // The first event of a kind is explained before its menu opens.
    void choose(Tile tile, std::string_view button)
    {
        // The first click may bring only the explanation, which closeScreens() puts away before
        // the second. If the button shows already, nothing is clicked.
        for (int tries = 0; tries < 2 && !game.shows(button); ++tries) {
            closeScreens();
            pWorldMap()->doClickEvent(tile);
            game.pass(2s);
        }
        game.tapThrough({button});
    }
    void sendArmyTo(Tile tile)
    {
        choose(tile, "Button_Eexplore");
        game.tapThrough({"bg/Button_Battle"});
    }
    void waitForRow(std::string_view doing)
    {
        // Only the beginning is compared, as more may follow the word, such as the place in
        // "Holding (x,y)".
        game.waitUntil([&] { return game.text("Panel_troopLine/Text_state").starts_with(doing); }, 2min);
    }
    void waitUntilAllAreHome()
    {
        game.waitUntil([&] { return !game.shows(ROW_BUTTON); }, 3min);
    }
    static const Node* seen(std::string_view name) { return pWorldMap()->find(name); }
    const ArmyPart& army() { return game.user().get<ArmyPart>(); }

    Game game{NO_PRESET};
};

TEST_F(PlayMarches, AnArmyIsSeenToWalkFightAndComeHomeWithLootAndWounded)
{
    game.setUp("event 502 3");
    sendArmyTo(beside(3));
    // The figure on the map is named after the march's id, which is taken from the realm. at(0)
    // throws if the army never set out.
    const std::string figures = concat("march_", realm::war::marchesOf(game.lord()).at(0).id.number());
    const auto wayLeft = [&] { return distance(seen(figures)->position(), pWorldMap()->placeOf(beside(3))); };
    EXPECT_EQ(seen(figures)->find("Panel_heros")->children().size(), 2);
    const float before = wayLeft();
    game.pass(3s);
    EXPECT_LT(wayLeft(), before - 50);

    waitForRow("Returning");
    // The row has only just turned to "Returning", so the figure must still be close to the camp.
    EXPECT_LT(wayLeft(), 30);
    EXPECT_TRUE(seen("battleAni"));
    EXPECT_TRUE(game.says("Victory"));
    game.waitUntil([&] { return game.stage().scene().find("Text_tip") != nullptr; }, 1s);
    EXPECT_LT(game.stage().scene().find("Text_tip")->boundsOnStage().top(),
              game.stage().scene().find("Text_occasion")->boundsOnStage().y)
        << "the loot can be read";
    EXPECT_FALSE(realm::war::marchesOf(game.lord()).at(0).load.empty());

    waitUntilAllAreHome();
    EXPECT_FALSE(seen(figures));
    EXPECT_TRUE(isHeroFree(HeroId(102)));
    EXPECT_TRUE(army().isDesableSolider);
    // The client's count of soldiers has to agree with the realm's after the losses, not merely
    // look plausible.
    EXPECT_EQ(army().soldierData, realm::army::at(game.lord(), realm::army::Place::Home));
}

TEST_F(PlayMarches, ADefeatIsShownToWhoAttacksAndAVictoryToWhoDefends)
{
    game.setUp("event 508 2");
    sendArmyTo(beside(2));
    game.waitUntil([&] { return game.says("Defeat"); }, 1min);
    waitUntilAllAreHome();
    EXPECT_TRUE(isHeroFree(HeroId(102)));
    game.setUp("soldiers 107 400; raid");
    game.waitUntil([&] { return game.says("Victory"); }, 5min);
}

TEST_F(PlayMarches, GatherersAreHurriedRecalledAndBroughtHomeAtOnceFromTheQueue)
{
    game.setUp("event 201 9; give 1182 1");
    const auto timeLeft = [&] {
        return linesOf(gameMap(), game.user().lord.uid).at(0)->end.left(game.stage().clock());
    };
    sendArmyTo(beside(9));
    game.tapThrough({ROW_BUTTON});
    const Millis before = timeLeft();
    game.tapThrough({"Button_use#1"});
    // The item halves what is left, and tapThrough() then lets one second go by: from 60 seconds,
    // 29 are expected, give or take 1.5.
    EXPECT_NEAR(Seconds(timeLeft()).count(), Seconds(before).count() / 2 - 1, 1.5);
    EXPECT_TRUE(game.says("Sped up"));
    // The only item given is used up, so the same button now offers to buy one.
    EXPECT_EQ(game.text("Button_use#1"), "Buy and use");

    waitForRow("Gathering");
    EXPECT_TRUE(openScreens().empty());
    game.pass(20s);
    // Noted before the recall, so that the later differences hold the whole load and the whole
    // price of the way home.
    const std::int64_t wood = game.user().wealth.stock.wood, diamonds = game.user().wealth.diamond;
    game.tapThrough({ROW_BUTTON, "btn_ok"});
    waitForRow("Returning");
    game.waitUntil([&] { return game.says("Received Wood"); }, 2s);
    std::string news;
    // Listens only after the load has been told once; any news from here on would be a repetition.
    const Scoped hears = session().signals.on<ShortNews>([&](const ShortNews& each) { news += each.text; });
    game.tapThrough({ROW_BUTTON});
    const std::string price = game.text("Text_diamond#2");
    game.tapThrough({"Button_use#2", "btn_ok"});
    EXPECT_FALSE(game.shows(ROW_BUTTON));
    EXPECT_EQ(std::to_string(diamonds - game.user().wealth.diamond), price);
    EXPECT_GT(game.user().wealth.stock.wood, wood);
    EXPECT_EQ(news, "") << "their load was told when they left the carriage";
    // Gathering costs no soldiers, so all 500 of the set-up are back.
    EXPECT_EQ(sumOf(army().soldierData), 500);
}

TEST_F(PlayMarches, WhoWasAwayIsToldOnceWhatHisArmyHasGathered)
{
    // The march goes to (2, -1) from the city, the tile that beside(2) names, and it is sent
    // without the screens.
    game.setUp("event 201 2; march explore 2 -1");
    const auto isTold = [&] {
        game.pass(1s);
        return game.says("Received Wood");
    };
    // No client runs during these five hours, so the gathering and the way home happen in the
    // realm alone.
    game.comeBack(5h);
    EXPECT_TRUE(isTold());
    // The second return has to be silent: the report was used up by the first.
    game.comeBack();
    EXPECT_FALSE(isTold());
}

TEST_F(PlayMarches, ARaidIsSurvivedAScoutGoesOutAndAfterAPauseAllStandsWhereItShould)
{
    game.setUp("soldiers 107 400; lands 1; raid");
    game.tapThrough({"homeBtn/Button_open"});
    game.wait("battleBtn/Button_open");
    game.waitUntil([&] { return game.stage().scene().find("Image_ShowAertRed")->visible(); }, 2s);
    game.tapThrough({"Button_warning/Button_open"});
    EXPECT_EQ(game.text("Image_frame/Text_state"), "Your city is under attack");
    game.tapThrough({"close"});
    // The warning stays until the raid has been fought, which may take minutes of game time.
    game.waitUntil([&] { return !game.shows("Button_warning/Button_open"); }, 5min);
    EXPECT_EQ(realm::tally(game.lord(), "pvpDefVic"), 1);

    closeScreens();
    toMap();
    // front() needs at least one neighbour in the world by now.
    const realm::Player neighbour = realm::neighboursOf(game.world()).front();
    choose(realm::homeOf(neighbour), "Button_Spy");
    waitForRow("Scouting");
    waitUntilAllAreHome();
    EXPECT_EQ(realm::tally(game.lord(), "spyPlayer"), 1);

    const Tile land = realm::landsOf(game.lord()).at(0), home = majorCityCrood();
    // The command takes the way from the city, not a place on the map: land at (105, 98) and a
    // city at (100, 100) give "5 -2".
    game.setUp(concat("march station ", land.x - home.x, ' ', land.y - home.y));
    game.comeBack(30min);
    toMap();
    // The client is new after the pause, so the row and the station on the map come from what the
    // realm has kept.
    EXPECT_EQ(game.text("Panel_troopLine/Text_state"), concat("Holding (", land.x, ',', land.y, ')'));
    EXPECT_TRUE(bHaveStation(gameMap(), land));
    EXPECT_FALSE(seen("tagFlag"));
}

} // namespace
