/*
 * Watches what the display tells the player: feature buttons, tip states, banners over the scene
 * and the gain of power. A test changes the lord through set-up commands, taps or raw server
 * messages, lets frames run, and then reads the stage or the session. Banners come and go with
 * time, so the tests wait for them within a second or two, and prove their absence only after the
 * moment at which one could have come.
 */
#include "data/config/items.hpp"
#include "data/number_text.hpp"
#include "game/actors/effects.hpp"
#include "model/feature_buttons.hpp"
#include "model/tip_states.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/goods.hpp"
#include "tests/play/claims.hpp"
#include "tests/play/receive.hpp"

#include <gmock/gmock.h>

namespace {

// The pictures in the banners over the scene.
std::vector<std::string> banners(Game& game)
{
    // Only direct children of the scene count, in their order there. Comparing the result with a
    // vector of one name therefore also proves that no second banner is up.
    std::vector<std::string> found;
    for (const NodePtr& node : game.stage().scene().children())
        if (node->name().starts_with("texiao_zhi_"))
            found.push_back(node->name());
    return found;
}

TEST(PlayDisplay, ATaskOpensItsFeatureOnceAndForGood)
{
    Game game(NO_PRESET);
    std::vector<OpenButtonID> earned;
    // The listener hangs on the session of the present client, which comeBack() ends, so it is let
    // go before that.
    Scoped listener =
        session().signals.on<FeatureEarned>([&](const FeatureEarned& e) { earned.push_back(e.feature); });
    game.setUp("build house 1; build food 1");
    claimMainTask(game);
    claimMainTask(game);
    claimMainTask(game); // the mill has its worker
    game.setUp("did gather");
    // The gathering is done but its reward is not yet taken: the claim opens the feature, not the
    // deed.
    EXPECT_FALSE(isFeatureOpen(OpenButtonID_Tax));
    claimMainTask(game);
    EXPECT_THAT(earned, testing::ElementsAre(OpenButtonID_Tax));
    game.wait("tax/Button_open");
    EXPECT_TRUE(game.stage().scene().find("tax/buttonAni")->visible());
    EXPECT_FALSE(game.stage().scene().find("info/buttonAni")->visible());
    game.tapThrough({"tax/Button_open"});
    EXPECT_TRUE(game.shows("NewTaxView/Button_close"));
    listener.reset();
    game.comeBack();
    // The client is a new one here, so the open feature must have come from what was kept.
    EXPECT_TRUE(isFeatureOpen(OpenButtonID_Tax));
}

TEST(PlayDisplay, ButtonsAndTipStatesFollowTheLord)
{
    using realm::Player;
    static constexpr auto isRich = [](const Player& player) { return owned(player, DIAMOND_GET) >= 5000; };
    // Declared before the game, so it is destroyed after it and the hooks outlive the realm that
    // calls them.
    const realm::Feature fund({
        .name = "testFund",
        .hooks = {realm::Opens{OpenButtonID_InviteCode, isRich},
                  realm::TipState{[](const Player& player, JsonWriter& tips) {
                      tips.member("loginChristmasState", int(isRich(player)));
                  }}},
    });
    Game game(NO_PRESET);
    // The third round proves that both follow the lord back down. It also needs "own" to set the
    // amount: 10 added to 5000 would still be rich.
    for (const bool rich : {false, true, false}) {
        game.setUp(concat("own ", DIAMOND_GET.number(), rich ? " 5000" : " 10"));
        EXPECT_EQ(isFeatureOpen(OpenButtonID_InviteCode), rich);
        EXPECT_EQ(session().user.get<TipsStateDatas>().loginChristmasState, int(rich));
    }
}

TEST(PlayDisplay, ABannerGreetsATaskThatIsDoneButNotOneThatWas)
{
    Game game(NO_PRESET);
    game.setUp("build house 1");
    game.waitUntil([&] { return banners(game) == std::vector{std::string(ALL_COMMON_TASK)}; }, 1s);
    // A new client finds the task already done, which is no news to greet.
    game.comeBack();
    EXPECT_THAT(banners(game), testing::IsEmpty());
}

TEST(PlayDisplay, TheBannerOfATaskMakesRoomForANewFeature)
{
    Game game(NO_PRESET);
    game.setUp("build house 1");
    // Without this wait the last check would also pass if no banner had ever come.
    game.waitUntil([&] { return !banners(game).empty(); }, 1s);
    session().signals.raise(FeatureEarned{OpenButtonID_Ranking});
    game.pass(100ms);
    EXPECT_THAT(banners(game), testing::IsEmpty());
}

TEST(PlayDisplay, ABannerGreetsTheFirstTaskThatIsDoneOnTheMap)
{
    Game game(NO_PRESET);
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.pass(3s);
    game.setUp("build house 1");
    game.waitUntil([&] { return banners(game) == std::vector{std::string(ALL_COMMON_TASK)}; }, 2s);
}

TEST(PlayDisplay, PowerThatCameWhileTheLordWasAwayIsTold)
{
    Game game("town");
    EXPECT_FALSE(game.driver().find("NodePowerChange")) << "all that he has is no change";
    game.setUp("build center 21");
    game.openOption(BUILDING_TYPE_HOUSE, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    const std::int64_t before = game.user().lord.grade;
    // The upgrade ends while no client runs, so its power is part of the gain on return.
    game.comeBack(std::chrono::days(20));
    game.pass(2s); // there is time to read it
    const std::int64_t gain = game.user().lord.grade - before;
    EXPECT_GT(gain, 0);
    EXPECT_EQ(game.text("NodePowerChange"), concat("Power +", numberText(gain)));
}

TEST(PlayDisplay, TheBannerOfATaskCoversNoWindow)
{
    Game game(NO_PRESET);
    game.tapThrough({"bagBtn/Button_open"});
    game.setUp("build house 1");
    game.pass(3s);
    EXPECT_THAT(banners(game), testing::IsEmpty());
    game.tap("Button_cancel");
    game.waitUntil([&] { return banners(game) == std::vector{std::string(ALL_COMMON_TASK)}; }, 2s);
    game.tapThrough({"bagBtn/Button_open"});
    EXPECT_THAT(banners(game), testing::IsEmpty());

    // These arrive while the bag is open again, so the banner would have to wait, and closing the
    // bag must not bring it.
    receive(game, MsgCode::TASK_UPDATE, R"({"list": [{"id": 7, "progress": 3}]})");
    receive(game, MsgCode::TASK_COMPLETE, R"({"id": 7})");
    game.tap("Button_cancel");
    game.pass(1s);
    EXPECT_THAT(banners(game), testing::IsEmpty()) << "its reward was claimed in the window";
}

TEST(PlayDisplay, ABannerGreetsANewEraAndNoOtherLevel)
{
    Game game(NO_PRESET);
    const auto centre = [] {
        return session().config[session().user.city.centerBuild(session().config)->defid];
    };
    const int era = centre().era;
    // The check comes before each step up, so every level within the old era is covered. The step
    // that changes the era ends the loop, and its banner is left for the check below.
    while (centre().era == era) {
        EXPECT_THAT(banners(game), testing::IsEmpty()) << centre().level;
        game.setUp(concat("build center ", centre().level + 1));
    }
    EXPECT_THAT(banners(game), testing::Contains(testing::StartsWith("texiao_zhi_shidai")));
}

} // namespace
