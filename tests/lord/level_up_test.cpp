#include "engine/ui/widgets.hpp"
#include "model/lord.hpp"
#include "rules/properties.hpp"
#include "tests/play/game.hpp"

namespace {

TEST(LordLevel, ItsWindowTellsTheGainAndCollectingGivesNothingTwice)
{
    Game game(NO_PRESET);
    const std::int64_t before = game.user().wealth.diamond;
    game.setUp("level 3");
    game.wait("reward_btn");
    game.pass(1s);
    EXPECT_EQ(game.text("Panel_roleLv/Text_nownums"), "1");
    EXPECT_EQ(game.text("Panel_roleLv/Text_add"), "+2");
    const int land = std::stoi(game.text("Panel_roleLandNum/Text_nownums")) +
                     std::stoi(game.text("Panel_roleLandNum/Text_add"));
    EXPECT_EQ(land, propertyOf(game.user().lord.propertyValue, "LandNumAdd"));
    EXPECT_EQ(game.text("Panel_reward/Text_count"), "20") << "the diamonds of both levels in one cell";
    EXPECT_EQ(game.user().wealth.diamond - before, 20);

    game.tapThrough({"reward_btn"});
    EXPECT_TRUE(game.stage().scene().find("flyingItem"));
    EXPECT_FALSE(game.stage().scene().find<Widget>("reward_btn")->enabled());
    EXPECT_EQ(game.user().wealth.diamond - before, 20);

    game.setUp("level 4"); // its window lies on the first one
    game.tapThrough({"Button_close"});
    EXPECT_EQ(game.text("Panel_roleLv/Text_add"), "+2");

    game.setUp("level 60; give 9006 5");
    EXPECT_EQ(game.user().lord.exp, experienceNeeded()) << "more is good for nothing";
}

} // namespace
