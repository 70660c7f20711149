#include "data/number_text.hpp"
#include "game/option_ids.hpp"
#include "model/city.hpp"
#include "tests/play/game.hpp"

TEST(BuildingInfo, FollowsABuildingThatIsFinishedMeanwhile)
{
    Game game("town");
    const PlotId centre = game.plotOf(BUILDING_TYPE_CENTER);
    game.openOption(centre, BTN_UPGRADE);
    game.tapThrough({"optBtn_lvup"});
    game.openOption(centre, BTN_INFO);
    EXPECT_EQ(game.text("bLevel"), "20");
    game.setUp("finish");
    game.pass(1s);
    EXPECT_EQ(game.text("bLevel"), "21");
    EXPECT_FALSE(game.shows("Node_buildingState"));
}

TEST(BuildingInfo, AnInstantUpgradeStandsAtOnceForWhatItsButtonSays)
{
    Game game("town");
    const PlotId centre = game.plotOf(BUILDING_TYPE_CENTER);
    game.openOption(centre, BTN_UPGRADE);
    game.wait("optBtn_imme");
    game.pass(1s);
    const std::string price = game.text("optBtn_imme/Text_detail");
    const std::int64_t before = game.user().wealth.diamond;
    game.tapThrough({"optBtn_imme", "btn_ok"});
    EXPECT_EQ(buildingAt(centre)->level, 21);
    EXPECT_EQ(numberText(before - game.user().wealth.diamond), price);
}
