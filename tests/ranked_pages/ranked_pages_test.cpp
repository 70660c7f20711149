#include "data/config/activities.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/activities/scripted_page.hpp"
#include "tests/play/game.hpp"

namespace {

using enum MsgCode;
using RankedPages = ScriptedActivities;

TEST_F(RankedPages, TheElectionsBandsFollowFromTheirLastRanksAndEachTabAsksOnce)
{
    openPage(12, R"("open":1,"stage":2,"allstage":9,"countDown":500)");
    EXPECT_EQ(text("Text_stage"), "Stage (2/5)");
    tap("Button_rewards");
    tell(ACTIVITY_LIMIT_REWARDS, R"({"type":11,"award":{"10":[],"3":[],"4":[]}})");
    pass(500ms);
    EXPECT_EQ(text("Panel_table"), "Rank | 1-3 | Rank | 4 | Rank | 5-10");
    tap("Button_first");
    tap("Button_second");
    tell(ACTIVITY_LIMIT_REWARDS, R"({"type":12,"award":{"1":[]}})");
    EXPECT_EQ(text("Panel_table"), "Rank | 1");
    EXPECT_EQ(asked(ACTIVITY_LIMIT_REWARDS), 2);
}

TEST_F(RankedPages, PrizesThatTheServerTellsUnaskedPopUp)
{
    openPage(68, R"("stage":1,"allstage":4,"countDown":500)");
    tell(ACTIVITY_LIMIT_REWARDS, R"({"type":1,"award2":[{"min":1,"max":3}]})");
    EXPECT_EQ(text("Panel_table"), "Rank | 1-3");
    openPage(12, R"("open":1,"stage":2,"allstage":5,"countDown":500)");
    tell(ACTIVITY_LIMIT_REWARDS, R"({"type":12,"award":{"2":[]}})");
    pass(500ms);
    tell(ACTIVITY_LIMIT_REWARDS, R"({"type":12,"award":{"2":[]}})");
    EXPECT_EQ(text("Panel_table"), "Rank | 1-2");
}

TEST_F(RankedPages, TheWeeksPrizesCanBeSeenWhereTheDayHasNone)
{
    openPage(65, R"("weekReward":[{"min":2,"max":5}])");
    EXPECT_EQ(text("Panel_rank"), "Rank | 100+");
    tap("Button_reward");
    pass(500ms);
    tap("Button_second");
    EXPECT_EQ(text("Panel_table"), "Rank | 2-5");
}

TEST_F(RankedPages, ThePatronsRaceFollowsWhatIsPushed)
{
    session().user.lord.uid = PlayerId(7);
    openPage(22, R"("open":1,"endTime":900000,"rewerd":{"min":50,"minRewerd":{"index":0,"rankRange":[11,-1]},
        "rewerd":[{"index":2,"rankRange":[2,10]},{"index":1,"rankRange":[1,1]}]})");
    EXPECT_EQ(text("Table_tiers"), "Rank: 1 (at least 50) | Rank: 2-10 (at least 50) | Rank: 11+");
    EXPECT_EQ(text("Text_myRank"), "My rank: Not ranked");
    tell(ACTIVITY_UPDATE_DETAIL,
         R"({"activityId":22,"num":30,"rank":{"list":[{"item":[3,90,"Ann"]},{"item":["7",30,"Bo"]}]}})");
    EXPECT_EQ(concat(text("Text_myRank"), ", ", text("Text_figure")), "My rank: 2, My points: 30");
}

TEST_F(RankedPages, AnInvasionThatIsOverSaysSo)
{
    for (const auto& [open, words] :
         {std::pair{0, "Starts in"}, {1, "Ends in"}, {-1, "The event is over"}, {2, "The event is over"}}) {
        openPage(67, concat(R"("countDown":900000,"open":)", open));
        EXPECT_TRUE(text("Text_time").starts_with(words)) << open << ": " << text("Text_time");
    }
}

TEST_F(RankedPages, TheHeroWalksTowardsTheNextChestAndStaysAtTheLast)
{
    for (const auto& [points, expected] : {std::pair{0, "1"}, {5, "2"}, {19, "4"}, {20, "4"}, {30, "4"}}) {
        openPage(66, concat(R"("open":1,"endTime":900000,"number":)", points,
                            R"(,"list":[{"key":20},{"key":5},{"key":15},{"key":10}])"));
        std::string stretches;
        for (int stretch = 1; stretch <= 4; ++stretch)
            if (find(concat("Panel_box", stretch, "/Node_marker"))->visible())
                stretches += concat(stretch);
        EXPECT_EQ(stretches, expected) << points;
    }
}

TEST_F(RankedPages, AChestOfTheTownRaceIsTakenByAnAnswerThatNamesNothingElse)
{
    openPage(66,
             R"("open":1,"endTime":900000,"number":12,"list":[{"key":10,"status":1},{"key":5,"status":1}])");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"stage":10})");
    EXPECT_FALSE(find("Panel_box1/Image_taken")->visible());
    EXPECT_TRUE(find("Panel_box2/Image_taken")->visible());
}

TEST(StagedEvent, AChestIsTakenAndTheRanksPrizeComesByMail)
{
    Game game(NO_PRESET);
    game.setUp("open 68; did dailyBuilding 1");
    showPromotionView(ACTIVITY_ID_TIMELIMIT);
    game.tapThrough({"Panel_box1/Image_box"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1102)), 4);
    EXPECT_EQ(game.text("Panel_total"), "Total · Rank 1 | 300");
    game.tapThrough({"Button_totalRank"});
    EXPECT_TRUE(game.says(game.user().lord.name));

    game.session();
    closeScreens();
    game.setUp("close 68");
    game.tapThrough({"mailBtn/Button_open", "Button_system"});
    EXPECT_TRUE(game.says("Your prize")) << game.text("");
}

TEST(LandRace, TheLetterWithTheDaysPrizeNamesTheEvent)
{
    Game game(NO_PRESET);
    game.setUp("open 65; lands 3; close 112");
    game.tapThrough({"mailBtn/Button_open", "Button_system"});
    EXPECT_TRUE(game.text("Text_mailContent")
                    .starts_with("A day of " + game.session().config[ACTIVITY_ID_COVER].name + " is over"));
}

} // namespace
