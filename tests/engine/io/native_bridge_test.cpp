#include "engine/io/simulated_phone.hpp"
#include "tests/expected_log.hpp"

#include <gtest/gtest.h>

TEST(NativeBridge, QuestionsHaveAnAnswerOnEveryDevice)
{
    ManualClock clock;
    const NativeBridge::Build build{.version = "2.9", .bundleId = "folder"};
    NativeBridge desktop(clock, build);
    EXPECT_EQ(desktop.getAppPackageBaseVersion(), "2.9");
    EXPECT_EQ(desktop.getAppBundleIdentifierMark(), "folder");
    EXPECT_EQ(desktop.getJPushRegistrationID(), "");
    EXPECT_TRUE(desktop.isChannelSDKInitFinshed());
    EXPECT_FALSE(desktop.request(native::addLogin));

    SimulatedPhone phone;
    phone.answers = {{"getAppVersion", "2.9.1"},
                     {"getBundleIdentifier", "com.who.game.pro"},
                     {"getCurDeviceLanguageSetting", "hans "},
                     {"getJPushRegistrationID", "error"}};
    NativeBridge ios(clock, {.platform = Platform::Ios}, &phone);
    EXPECT_EQ(ios.getAppPackageBaseVersion(), "2.9");
    EXPECT_EQ(ios.getAppBundleIdentifierMark(), "game");
    EXPECT_EQ(ios.getCurDeviceLanguageSetting(), "hans");
    EXPECT_EQ(ios.getJPushRegistrationID(), "");
    EXPECT_TRUE(ios.request(native::addLogin));
    EXPECT_EQ(phone.calls.back().first, "OnRequestChannelLogin");
}

TEST(NativeBridge, ResultsComeWhenThePhoneHasReturnedToTheGame)
{
    const ExpectedLog damaged("java_nativeInsertAccountData can't be read");
    ManualClock clock;
    SimulatedPhone phone;
    NativeBridge bridge(clock, {.platform = Platform::Android}, &phone);
    std::vector<OutsideSignIn> heard;
    const Scoped listening =
        bridge.results.on<OutsideSignIn>([&](const OutsideSignIn& in) { heard.push_back(in); });

    phone.report("java_nativeInsertAccountData",
                 R"({"username":"a","accesstoken":"t","sid":"s","channelType":2001})");
    phone.report("java_nativeInsertAccountData", "no json");
    bridge.update();
    EXPECT_TRUE(heard.empty());
    clock.pass(1s);
    bridge.update();
    bridge.update();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].channelType, 2);
    EXPECT_EQ(heard[0].state, AuthState::MSG_AUTH_COMPLETE);
    EXPECT_EQ(heard[0].expiresTime, "-1");
}
