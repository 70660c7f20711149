#include "game/open/activities.hpp"
#include "game/open/tasks.hpp"
#include "model/activity_records.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "tests/activities/scripted_page.hpp"
#include "tests/play/game.hpp"
#include "tests/play/midnight.hpp"

#include <cmath>

namespace {

using enum MsgCode;

class Wheels : public ScriptedActivities
{
protected:
    void openTurnplate(std::string_view winners = "")
    {
        openPage(6, concat(R"("activityNum":5000,"rewarder":[)", winners, R"(],"list":[[9008,10],[1203,1],
            [1103,2],[9008,100],[1271,2],[1213,1],[1104,1],[1402,1]])"));
    }
    void answerSpin(int item, int count)
    {
        tell(ACTIVITY_UPDATE_DETAIL,
             concat(R"({"activityId":6,"vigour":4800,"itemId":)", item, R"(,"itemNumber":)", count, '}'));
    }
    // How far the pointer is from the middle of that slot of eight.
    float degreesOff(int slot)
    {
        return std::abs(std::remainder(find("Image_pointer")->rotation() - float(slot - 1) * 45, 360.f));
    }
};

TEST_F(Wheels, ThePointerRestsOnThePrizeThatTheServerChose)
{
    openTurnplate();
    // Twice the same slot, one item in two amounts, a doubled prize, and one that no slot holds.
    constexpr std::array<int, 3> SPINS[]{{1103, 2, 3},  {1103, 2, 3}, {1203, 1, 2}, {9008, 100, 4},
                                         {9008, 10, 1}, {1402, 2, 8}, {2019, 1, 8}, {1271, 2, 5}};
    for (const auto& [item, count, slot] : SPINS) {
        SCOPED_TRACE(item);
        answerSpin(item, count);
        pass(2900ms);
        EXPECT_LE(degreesOff(slot), 17.5f);
        EXPECT_EQ(find(concat("Node_", slot, "/Image_night"))->visible(), item != 2019);
    }
    EXPECT_EQ(text("Text_activityScore"), "4,800");
}

TEST_F(Wheels, AWinnersNameShowsAsTypedAndNotBeforeTheWheelHasStopped)
{
    openTurnplate(R"({"name":"A&<img0000,000000>x&","itemId":1104,"itemNumber":1})");
    EXPECT_EQ(text("Panel_player"), "A&<img0000,000000>x& | Speed-up: 1 hour x 1");
    tap("Button_star");
    tell(ACTIVITY_DARW_RECORD, R"({"name":"Bo","itemId":1203,"itemNumber":1})");
    answerSpin(1203, 1);
    pass(2s);
    EXPECT_FALSE(says("Bo"));
    pass(1s);
    EXPECT_TRUE(text("Panel_player").starts_with("Bo"));
}

TEST_F(Wheels, TheButtonsReturnAfterAnyRefusal)
{
    openTurnplate();
    EXPECT_EQ(tap("Button_Tence"), "");
    tap("Button_star");
    EXPECT_EQ(asked(ACTIVITY_UPDATE_DETAIL), 1);
    tell(ACTIVITY_UPDATE_DETAIL, R"({"alertId":568})");
    pass(1s);
    EXPECT_TRUE(says("Not enough points")) << text("");
    EXPECT_EQ(tap("Button_Tence"), "");
    tell(ERROR_ALERT, R"({"alert":"SYSTEM_BUSY","alertType":2})");
    pass(1s);
    EXPECT_EQ(tap("Button_star"), "");
    EXPECT_EQ(asked(ACTIVITY_UPDATE_DETAIL), 3);
}

TEST_F(Wheels, NewsOfAnotherActivityEndsNoSpin)
{
    openTurnplate();
    tap("Button_star");
    tell(ACTIVITY_UPDATE_DETAIL, R"({"activityId":22,"num":7})");
    tap("Button_star");
    tap("Button_Tence");
    EXPECT_EQ(asked(ACTIVITY_UPDATE_DETAIL), 1);
    answerSpin(1203, 1);
    pass(4s);
    EXPECT_EQ(tap("Button_star"), "");
}

TEST_F(Wheels, TenResultsAreOnlyThoseOfThisSpinAndStayForTwoSeconds)
{
    openTurnplate();
    tap("Button_Tence");
    answerSpin(1203, 1);
    tell(ACTIVITY_FINISH_REWARD, R"({"activityId":6,"items":[[1203,1],[1103,2],[1203,1]]})");
    tell(ACTIVITY_FINISH_REWARD, R"({"activityId":7,"items":[[1104,1]]})");
    pass(3s);
    ASSERT_TRUE(find("Panel_results"));
    EXPECT_EQ(find("Panel_results")->children().size(), 3u);
    tap("msgBox");
    EXPECT_TRUE(find("Panel_results"));
    pass(2s);
    tap("msgBox");
    EXPECT_FALSE(find("Panel_results"));
}

TEST(WheelOfPoints, ATaskLeadsToItAndEverySpinCounts)
{
    Game game("town");
    game.setUp("did dailyBuilding 10; did recharged 6000");
    taskContinue("integralWheel");
    game.wait("Button_star");
    game.pass(1s);
    game.tapThrough({"Button_star"});
    EXPECT_EQ(realm::tally(game.lord(), "integralWheel"), 1);
    game.pass(10s);
    game.tapThrough({"Button_Tence"});
    EXPECT_EQ(realm::tally(game.lord(), "integralWheel"), 11);
}

TEST(WheelOfPoints, WhoClosesItTooSoonIsToldHisPrizesAndItsMarkGoesOut)
{
    Game game("town");
    game.setUp("did dailyBuilding 10; did recharged 3700"); // points for ten spins
    showPromotionView(ACTIVITY_ID_TURNPLATE);
    game.wait("Button_Tence");
    game.pass(1s);
    game.relay().drop(UPDATE_STATE); // some servers report only what ripens
    game.relay().delay(ACTIVITY_UPDATE_DETAIL);
    game.tap("Button_Tence");
    closeScreens();
    game.relay().grant(ACTIVITY_UPDATE_DETAIL);
    game.pass(1s);
    ASSERT_TRUE(game.driver().find("Panel_results"));
    EXPECT_EQ(game.driver().find("Panel_results")->children().size(), 10u);
    EXPECT_FALSE(getTipsMarkState(ActivityGroup::Centre, ACTIVITY_ID_TURNPLATE));
}

TEST(WheelOfPoints, WhoClosesItWhileItTurnsIsToldHisPrizesToo)
{
    Game game("town");
    game.setUp("did dailyBuilding 10; did recharged 3700");
    showPromotionView(ACTIVITY_ID_TURNPLATE);
    game.wait("Button_Tence");
    game.tapThrough({"Button_Tence"});
    ASSERT_FALSE(game.driver().find("Panel_results"));
    game.driver().key("Escape");
    game.pass(1s);
    ASSERT_TRUE(game.driver().find("Panel_results"));
    EXPECT_EQ(game.driver().find("Panel_results")->children().size(), 10u);
}

TEST(WheelOfDiamonds, TheFreeSpinIsTakenOnceAndTenCostWhatTheButtonSays)
{
    Game game("town");
    game.setUp("open 71");
    const auto spent = [&] { return realm::tally(game.lord(), realm::SPENT, DIAMOND_GET.number()); };
    game.tapThrough({"promotionBtn/Button_open", "Button_turntable"});
    game.tap("Button_onece");
    static_cast<void>(game.driver().tap("Button_onece"));
    game.pass(1s);
    EXPECT_FALSE(game.shows("turntable_bg/Button_close"));
    game.wait("Button_onece");
    EXPECT_EQ(spent(), 0);
    EXPECT_EQ(game.text("Button_onece"), "One spin | 100");

    EXPECT_EQ(game.text("Button_tence"), "Ten spins | 900");
    game.tapThrough({"Button_tence", "btn_ok"});
    EXPECT_EQ(game.driver().find("Panel_results")->children().size(), 10u);
    EXPECT_EQ(spent(), 900);

    game.pass(3s);
    game.tap("msgBox");
    game.wait("Button_tence", 30s);
    game.setUp("diamonds 899");
    game.tapThrough({"Button_tence"});
    EXPECT_TRUE(game.says("enough diamonds"));

    skipToLateEvening(game);
    game.pass(30s);
    EXPECT_TRUE(game.says("Free spins: 1"));
}

} // namespace
