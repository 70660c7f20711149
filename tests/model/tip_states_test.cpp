#include "data/config/tasks.hpp"
#include "model/feature_buttons.hpp"
#include "model/tip_states.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

class TipStatesTest : public KitTest
{
protected:
    void SetUp() override { connect(); }
    static const TipsStateDatas& tips() { return session().user.get<TipsStateDatas>(); }
};

TEST_F(TipStatesTest, WhatAMessageLeavesOutStaysButForTheVipPack)
{
    const std::vector packs{JsonWriter().member("rid", 7).member("num", 2)};
    say(MsgCode::UPDATE_STATE, JsonWriter()
                                   .member("monthSign", "1")
                                   .member("vipPakgState", true)
                                   .member("achievementState", true)
                                   .member("speedUpMsg", JsonWriter().member("list", packs)));
    EXPECT_TRUE(tips().vipPakgState);
    say(MsgCode::UPDATE_STATE, JsonWriter().member("shopFreeCount", 1));
    EXPECT_EQ(tips().shopFreeTimes, 1);
    EXPECT_EQ(tips().signInState, 1);
    EXPECT_EQ(tips().speedUpMsg.at(7), 2);
    EXPECT_TRUE(tips().achievementState);
    EXPECT_FALSE(tips().vipPakgState);
    EXPECT_FALSE(tips().growthFund);
}

TEST_F(TipStatesTest, OfEachActivityOnlyItsOwnFieldsCount)
{
    const auto report = [](int id) {
        return JsonWriter().member("id", id).member("startTime", 900).member("state", 1).member("point", 250);
    };
    say(MsgCode::UPDATE_STATE, JsonWriter().member("activityState", std::vector{report(42)}));
    say(MsgCode::UPDATE_STATE,
        JsonWriter().member("activityState",
                            std::vector{report(6), report(7), report(19), report(20), report(99)}));
    std::string all;
    for (const auto& [id, a] : tips().activityState)
        all += concat(id.number(), ':', int(a.gp), ',', a.startTime.count(), ',', a.state, ',', a.point, ' ');
    EXPECT_EQ(all, "6:1,0,0,250 7:1,0,1,0 19:3,900,0,0 20:3,900,1,0 99:0,0,0,0 ");
}

TEST_F(TipStatesTest, APageIsNewInEveryRunAndStaysSeenAfterARestart)
{
    using enum CheckedGroup;
    setActivityChecked(ActivityCentre, 7, true, 900ms);
    setActivityChecked(RechargeActivities, 5, true);
    session().user = Player();
    EXPECT_FALSE(IsActivityNotChecked(ActivityCentre, 7, 900ms));
    EXPECT_FALSE(IsActivityNotChecked(ActivityCentre, 7));
    EXPECT_TRUE(IsActivityNotChecked(ActivityCentre, 7, 2000ms));
    EXPECT_TRUE(IsActivityNotChecked(Welfare, 7));
    EXPECT_FALSE(IsActivityNotChecked(RechargeActivities, 5));
    setActivityChecked(RechargeActivities, 5, false);
    EXPECT_TRUE(IsActivityNotChecked(RechargeActivities, 5));
}

TEST_F(TipStatesTest, ATaskEarnsItsFeatureWhenItIsOfferedUnlessThatIsOpen)
{
    const auto& tasks = session().config.all<TaskRow>();
    const auto task =
        std::find_if(tasks.begin(), tasks.end(), [](const TaskRow& row) { return row.acceptOpen; });
    ASSERT_NE(task, tasks.end());
    std::vector<int> earned;
    const Scoped listener = session().signals.on<FeatureEarned>(
        [&](const FeatureEarned& event) { earned.push_back(event.feature); });
    const auto update = [&](int progress) {
        const auto id = task->id.number();
        const std::vector list{
            JsonWriter().member("id", id).member("defId", id).member("progress", progress)};
        say(MsgCode::TASK_UPDATE, JsonWriter().member("list", list));
    };
    update(1);
    update(2);
    say(MsgCode::TASK_BUTTON_STATUS, JsonWriter().member("buttonId", std::vector{task->acceptOpen}));
    update(2);
    EXPECT_EQ(earned, std::vector{task->acceptOpen});
}

} // namespace
