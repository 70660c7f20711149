// Mistakes that would otherwise pass unnoticed, made on purpose.
#include "display/buttons.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "game/refusals.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

#include <gtest/gtest-spi.h>

#include <thread>

namespace {

using Mistakes = KitTest;

TEST_F(Mistakes, WhatIsLoggedFailsTheTest)
{
    EXPECT_NONFATAL_FAILURE(Form(stage_.scene()).setShown("Text_mispelt", true), "has no Text_mispelt");
    EXPECT_NONFATAL_FAILURE(Sprite("icon/mispelt"), "there is no picture icon/mispelt");
    EXPECT_NONFATAL_FAILURE_ON_ALL_THREADS(std::thread([] { logWarning("far away"); }).join(), "far away");
    EXPECT_NONFATAL_FAILURE(ExpectedLog("in vain"), "Never logged: in vain");
}

void handleNothing(Session&, const Content&) {}

TEST(MistakesDeathTest, WhatIsDeclaredTwiceStopsTheStart)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_DEATH(Provides(openUpgrade, [](PlotId) {}), "level_up_view.cpp:.* and .*mistakes_test.cpp:");
    EXPECT_DEATH(BuildingOptions({{BTN_UPGRADE, "", std::string_view()}}),
                 "twice: the building option upgrade");
    EXPECT_DEATH(DisplayButtons({{.name = "buildBtn"}}), "twice: the display's button buildBtn");
    EXPECT_DEATH(OnRefusal(Alert::Dialog, {"LAND_THAN_MAX"}, nullptr),
                 "twice: the handler of the refusal LAND_THAN_MAX");
    EXPECT_DEATH(Handles({{MsgCode::PONG, handleNothing}, {MsgCode::PONG, handleNothing}}),
                 "twice: a handler of the message PONG");
}

} // namespace
