#include "game/option_ids.hpp"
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
