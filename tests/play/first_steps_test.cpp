/*
 * Goes through the real login screens into the city, first as a new player and then as one whose
 * client has restarted on the same device.
 */
#include "game.hpp"

#include "game/scenes.hpp"

TEST(Play, ANewPlayerIsInTheCityAfterFourTaps)
{
    Game game;
    game.enterCity();
    EXPECT_EQ(currentGameState(), GameState::GAME_STATE_CITY);
    EXPECT_EQ(game.user().lord.countryId, CountryId(2));
}

TEST(Play, WhoComesBackNeedsOneTap)
{
    Game game;
    game.enterCity();
    const PlayerId player = game.user().lord.uid;
    game.restart(1h);
    game.wait("Button_begin");
    game.tap("Button_begin");
    game.wait("buildBtn/Button_open", 60s);
    EXPECT_EQ(game.user().lord.uid, player);
}
