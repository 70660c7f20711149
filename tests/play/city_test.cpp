/*
 * Times and checks the ways into the city: returning to it, finding a lost server again, and
 * logging out. The fixture starts a new game for each test, and untilCity runs a step and waits
 * for a different, fully opened CityView. The tests on lost servers move the moment of the loss in
 * small steps and compare player data before and after, so that a sign-in overlapping a change of
 * scene cannot drop any.
 */
#include "game.hpp"

#include "city/city_view.hpp"
#include "data/player/items.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/open/world.hpp"
#include "game/scenes.hpp"

namespace {

class CityWays : public testing::Test
{
protected:
    // How long until the clouds have parted over a new city.
    Millis untilCity(const std::function<void()>& leave)
    {
        // The old view may still be open for some frames after leave, so a city counts only once
        // it is another object.
        const CityView* const before = mainCity();
        const Millis begin = game.stage().clock().elapsed();
        leave();
        // Gives up after 500 frames of 20 ms, which is 10 seconds; the check below then fails.
        for (int i = 0; i < 500 && (mainCity() == before || !mainCity() || !mainCity()->opened()); ++i)
            game.pass(20ms);
        EXPECT_TRUE(mainCity() && mainCity()->opened());
        return game.stage().clock().elapsed() - begin;
    }

    Game game{NO_PRESET};
};

TEST_F(CityWays, ComingBackTakesAShortRoad)
{
    const std::size_t buildings = game.user().city.building.size();
    EXPECT_LT(untilCity([] { doSceneSwitch(enterCity, CityEntry::Return); }), 1500ms);
    EXPECT_EQ(game.user().city.building.size(), buildings);
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

TEST_F(CityWays, ALostServerIsFoundAgain)
{
    const PlayerId player = game.user().lord.uid;
    game.killRealm();
    game.startRealm();
    game.wait("btn_ok", 60s);
    EXPECT_LT(untilCity([this] { game.tap("btn_ok"); }), 2s);
    EXPECT_EQ(game.user().lord.uid, player);
}

// The clouds may close before he is asked to sign in again, meanwhile, or after he has.
TEST_F(CityWays, WhoWasLeavingAsTheServerWasLostMissesNothing)
{
    const auto finds = [this] { return game.user().get<ItemsPart>().bookEquipData.size(); };
    const std::size_t before = finds();
    ASSERT_GT(before, 0U);
    // Moves the loss from 0 to 480 ms after setting out for the world map.
    for (Millis way = 0ms; way < 500ms; way += 40ms) {
        game.session();
        goToWorldMap({});
        game.pass(way);
        game.killRealm();
        game.startRealm();
        game.wait("btn_ok");
        EXPECT_LT(untilCity([this] { game.tap("btn_ok"); }), 4s);
        ASSERT_EQ(finds(), before) << "lost after " << way.count() << " ms";
    }
}

TEST_F(CityWays, AServerThatIsLostAgainOnTheWayBackIsFoundAgain)
{
    const auto finds = [this] { return game.user().get<ItemsPart>().bookEquipData.size(); };
    const std::size_t before = finds();
    const auto loseServer = [this] {
        game.killRealm();
        game.startRealm();
    };
    // Polled until true. It confirms the message whenever one appears, since the second loss may
    // come before or after the first sign-in is through. The button is checked before mainCity()
    // is used.
    const auto isBack = [this] {
        if (game.shows("btn_ok"))
            game.tap("btn_ok");
        return game.shows("buildBtn/Button_open") && mainCity()->opened() &&
               game.session().game.state() == Connection::State::Connected;
    };
    for (Millis way = 0ms; way < 800ms; way += 80ms) {
        loseServer();
        game.wait("btn_ok");
        game.tap("btn_ok");
        game.pass(way);
        loseServer();
        game.pass(40ms);
        game.waitUntil(isBack);
        // A sign-in that was cut short must neither lose entries nor add them twice.
        ASSERT_EQ(finds(), before) << "lost after " << way.count() << " ms";
    }
}

TEST_F(CityWays, LoggingOutLeadsToTheLoginScreen)
{
    backToLogin();
    game.wait("Button_begin");
    // Logging out must clear the player's data as well as the scene.
    EXPECT_EQ(game.user().lord.uid, PlayerId());
    EXPECT_EQ(mainCity(), nullptr);
}

} // namespace
