#include "tests/play/game.hpp"

TEST(Builders, TheSecondCrewCostsWhatItsScreenSays)
{
    Game game;
    game.enterCity();
    const std::int64_t before = game.user().wealth.diamond;
    game.tap("Button_buildingQueueSecond");
    game.wait("Button_buy");
    const std::string price = game.text("Text_cost");
    game.tap("Button_buy");
    game.wait("btn_ok");
    game.tap("btn_ok");
    game.pass(1s);

    EXPECT_EQ(std::to_string(before - game.user().wealth.diamond), price);
    EXPECT_TRUE(game.user().city.buildingQueue.at(BQ_BUILDING_QUEUE_SECOND).hired(game.stage().clock()));
}
