#include "data/player/deliveries.hpp"
#include "game/open/tasks.hpp"
#include "net/codes.hpp"
#include "tests/play/game.hpp"

namespace {

TEST(Harvest, TheCoachIsUnloadedBeforeItsYardIsUpgraded)
{
    Game game("town");
    game.setUp("build center 21; lands 5; skip 3h");
    const auto waiting = [&game] { return game.user().get<DeliveriesPart>().resInfo.size(); };
    game.openOption(BUILDING_TYPE_COACH, "upgrade");
    game.wait("optBtn_lvup");
    game.pass(1s);
    EXPECT_GT(waiting(), 0u);
    game.tapThrough({"optBtn_lvup"});
    EXPECT_EQ(waiting(), 0u);
}

TEST(Harvest, WhatTheServerNeverHearsOfStillLiesThere)
{
    Game game("town");
    const PlotId mill = game.plotOf(BUILDING_TYPE_FOOD);
    const std::string sign = concat("signs_", mill.number(), "/gainBtn");
    game.visit(mill);
    game.pass(61s);
    game.killRealm();
    game.tap(sign);
    game.pass(1s);
    EXPECT_TRUE(game.driver().find(sign)->visible());
}

TEST(Harvest, AGroveKeepsWhatTheServerRefuses)
{
    Game game("newcomer");
    jumpToRandomRes();
    game.tapThrough({"optBtn"});
    game.pass(41s);
    game.relay().refuse(MsgCode::CITY_RAND_RESOURCE_GET);
    game.tapThrough({"gainBtn"});
    EXPECT_TRUE(game.shows("gainBtn"));
}

} // namespace
