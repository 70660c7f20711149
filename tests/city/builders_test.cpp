#include "data/number_text.hpp"
#include "game/option_ids.hpp"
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

TEST(Builders, WhoAreBusyElsewhereFinishNothingFreeOfCharge)
{
    Game game("town");
    game.setUp("build center 21; build barrack 7; builders 20");
    game.openOption(BUILDING_TYPE_HORSE, BTN_UPGRADE);
    game.tapThrough({"optBtn_lvup"});
    const std::int64_t before = game.user().wealth.diamond;
    game.openOption(BUILDING_TYPE_BARRACK, BTN_UPGRADE);
    game.tapThrough({"optBtn_imme", "btn_ok"});
    EXPECT_LT(game.user().wealth.diamond, before);
}

TEST(Builders, TheQuestionForDiamondsGoesWithTheWorkAndWhenThePriceRises)
{
    Game game("town");
    game.setUp("build barrack 19");
    game.openOption(BUILDING_TYPE_BARRACK, BTN_UPGRADE);
    game.tapThrough({"optBtn_lvup"});
    game.openOption(BUILDING_TYPE_BARRACK, BTN_FASTER);
    game.wait("btn_ok");
    game.setUp("finish");
    game.pass(1s);
    EXPECT_FALSE(game.shows("btn_ok"));

    game.setUp("build barrack 7");
    game.openOption(BUILDING_TYPE_BARRACK, BTN_UPGRADE);
    game.tapThrough({"optBtn_imme"});
    const std::string cheap = game.text("msgBox/msg");
    game.setUp("stock 0");
    EXPECT_FALSE(game.shows("btn_ok")) << "the price has to be read";
    game.wait("btn_ok");
    game.pass(1s);
    EXPECT_NE(game.text("msgBox/msg"), cheap);
    const std::int64_t before = game.user().wealth.diamond;
    const std::string price = game.text("optBtn_imme");
    game.tapThrough({"btn_ok"});
    EXPECT_NE(price.find(numberText(before - game.user().wealth.diamond)), std::string::npos);
}
