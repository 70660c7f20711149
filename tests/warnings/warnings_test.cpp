#include "model/feature_buttons.hpp"
#include "net/codes.hpp"
#include "tests/world/map_test.hpp"

namespace {

class Warnings : public MapTest
{
protected:
    void warn(int uid, Millis left, std::string_view more = R"(,"city":1)")
    {
        say(MsgCode::ROLE_BE_ATTACK_ALERT,
            concat(R"({"name":"Bo","ox":100,"oy":100,"x":110,"y":120,"allTime":400000,"uid":)", uid,
                   R"(,"countTime":)", left.count(), more, '}'));
    }
    void callOff(int uid) { say(MsgCode::ROLE_BE_ATTACK_ALERT_REMOVE, concat(R"({"uid":)", uid, '}')); }
    // The most that is seen of the red rim in the next seconds.
    float reddest()
    {
        float most = 0;
        for (int i = 0; i < 70; ++i) {
            pass(100ms);
            if (const Node& rim = *find("Image_ShowAertRed"); rim.visible())
                most = std::max(most, rim.opacity());
        }
        return most;
    }
};

TEST_F(Warnings, TheRimPulsesForTheFirstMarchAndThenForTheNext)
{
    warn(1, 390s);
    warn(2, 200s);
    EXPECT_NEAR(reddest(), 0.5, 0.05);
    pass(45s);
    EXPECT_NEAR(reddest(), 1, 0.05);
    callOff(2);
    EXPECT_NEAR(reddest(), 0.5, 0.05);
    warn(1, 100s); // it was hurried
    EXPECT_NEAR(reddest(), 1, 0.05);
    callOff(1);
    EXPECT_EQ(reddest(), 0);
    EXPECT_FALSE(driver_.shows("Button_warning/Button_open"));
}

TEST_F(Warnings, TheRimGoesOnPulsingWhenAnotherIsNear)
{
    warn(1, 100s);
    pass(3s);
    warn(2, 90s);
    EXPECT_TRUE(find("Image_ShowAertRed")->visible());
}

TEST_F(Warnings, TheListFollowsTheMarchesAndLeadsToWhereOneIsNow)
{
    noteFeatureOpen(OpenButtonID_Battle);
    warn(1, 300s);
    EXPECT_EQ(tap("Button_warning/Button_open"), "");
    pass(1s);
    warn(2, 200s, R"(,"status":50,"family":"Oaks")");
    EXPECT_EQ(text("Image_frame/Text_state"), "Land (110,120) is being scouted");
    EXPECT_EQ(text("Image_frame/Text_name"), "[Oaks]Bo");
    EXPECT_EQ(text("Text_arrive_time"), "Arrives in 00:03:20");

    EXPECT_EQ(tap("Text_name_army"), "");
    pass(600ms);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_EQ(reddest(), 0);
    EXPECT_EQ(map().centre(), (Tile{105, 110}));
    EXPECT_TRUE(openScreens().empty());
    EXPECT_TRUE(driver_.shows("Button_warning/Button_open"));
}

} // namespace
