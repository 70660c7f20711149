#include "game.hpp"

#include "data/config/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/setups.hpp"

namespace {

int levelOf(Game& game, std::string_view type)
{
    return realmConfig()[game.user().city.building.at(game.plotOf(type)).defid].level;
}

class EveryPreset : public testing::TestWithParam<std::string>
{};

TEST_P(EveryPreset, LeadsIntoACityThatTheLordCanComeBackTo)
{
    Game game(GetParam());
    game.comeBack(1h);
    EXPECT_EQ(game.user().wealth.stock, stockOf(game.lord()));
}
INSTANTIATE_TEST_SUITE_P(Play, EveryPreset, testing::ValuesIn(realm::presetNames()),
                         [](const auto& preset) { return preset.param; });

TEST(Play, TwoLordsShareARealm)
{
    Game ann("town");
    Game bo(ann, "town");
    EXPECT_EQ(levelOf(ann, BUILDING_TYPE_CENTER), 20);
    EXPECT_EQ(levelOf(bo, BUILDING_TYPE_CENTER), 20);
    EXPECT_NE(ann.user().lord.uid, bo.user().lord.uid);

    // Each has their own screens and goods, and session() is of who was played last.
    bo.setUp("build barrack 7; diamonds 123");
    bo.openOption(BUILDING_TYPE_BARRACK, "upgrade");
    bo.tapThrough({"optBtn_lvup"});
    EXPECT_EQ(session().user.wealth.diamond, 123);
    EXPECT_EQ(session().user.city.buildingDateLine.size(), 1U);
    ann.pass(1s);
    EXPECT_TRUE(session().user.city.buildingDateLine.empty());

    // Time is the same for both, and one stays while the other is away.
    ann.comeBack(1min);
    ann.setUp("skip 1d");
    EXPECT_EQ(levelOf(bo, BUILDING_TYPE_BARRACK), 8);
    EXPECT_EQ(levelOf(ann, BUILDING_TYPE_BARRACK), 20);
}

TEST(Play, AClientKeepsUpWithSkippedTime)
{
    Game game("town");
    game.setUp("build center 21; build door 20");
    game.openOption(BUILDING_TYPE_DOOR, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    const auto left = [&] {
        return game.user()
            .city.buildingDateLine.at(game.plotOf(BUILDING_TYPE_DOOR))
            .end.left(game.stage().clock());
    };
    const Millis before = left();
    game.setUp("skip 1h");
    EXPECT_NEAR(Seconds(before - left()).count(), 3600, 1);
    EXPECT_NEAR(Seconds(session().serverClock.now() - game.world().now()).count(), 0, 1);
}

} // namespace
