/*
 * Checks how the neighbours of a realm behave once a lord has joined: where they settle, how their
 * heroes show on the map, when their cities grow and when they react to deeds. Each test creates
 * lords through the fixture, moves time forward with pass or passAwake, then reads the world
 * directly or the messages a lord received. A habit defined by the fixture counts its own calls,
 * so turns and answers can be measured.
 */
#include "data/config/heroes.hpp"
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm_fixture.hpp"

namespace {

using namespace realm;

// The habit's lambdas capture nothing, so they count in globals, which outlive a single test and
// must be zeroed before measuring.
int turns = 0;
int answers = 0;

class Neighbours : public RealmFixture
{
protected:
    int levelOfFirst() { return centreLevel(neighboursOf(*world).front()); }
    // Members of this class are destroyed before those of the base fixture, so the world is
    // released here, while habits still exists.
    void TearDown() override { world.reset(); }

    const Feature habits{{.name = "test habits",
                          .hooks = {Habit{.name = "wave",
                                          .turn = [](realm::Player&) { ++turns; },
                                          .answers = "waved",
                                          .answer = [](realm::Player&) { ++answers; }}}}};
};

TEST_F(Neighbours, TheyMoveInOnceAndHoldLandNearTheFirstCity)
{
    const TestPlayer ann = newLord("preset newcomer");
    // A second newcomer must not bring a second group: the count below stays at 24.
    newLord("preset newcomer");
    const std::vector<realm::Player> neighbours = neighboursOf(*world);
    ASSERT_EQ(neighbours.size(), 24U);
    const Area around{{homeOf(inRealm(ann))}, 45};
    for (const realm::Player& neighbour : neighbours) {
        EXPECT_TRUE(around.contains(homeOf(neighbour))) << nameOf(neighbour);
        EXPECT_FALSE(landsOf(neighbour).empty()) << nameOf(neighbour);
    }
    EXPECT_EQ(freeLandBeside(inRealm(ann)).size(), 12U) << "nobody is hemmed in";
}

TEST_F(Neighbours, TheirHeroesWalkAboutWhereTheyLive)
{
    TestPlayer ann = newLord("neighbours 2");
    const realm::Player first = neighboursOf(*world).front();
    const Tile home = homeOf(first);
    ann.ask(MsgCode::WORLD_MAP_VIEW, JsonWriter().member("opt", 1).member("x", home.x).member("y", home.y));
    const Json troop = ann.last(MsgCode::SERVANT_PVE_OTHER_PLAYERS)["list"].at(0);
    EXPECT_EQ(troop["userName"].toText(), nameOf(first));
    EXPECT_TRUE(config().find(HeroId(troop["heros"].at(0).toInt())));
}

TEST_F(Neighbours, TheyCatchUpOnceADayWhileSomebodyPlays)
{
    TestPlayer ann = newLord("neighbours 2");
    const int first = levelOfFirst();
    setUp(ann, "city 12");
    ann.disconnect();
    pass(72h);
    // Three days pass with nobody connected, so the level must not move even though the city was
    // set up anew.
    EXPECT_EQ(levelOfFirst(), first);

    ann.enter();
    pass(10s);
    const int lifted = levelOfFirst();
    // A tolerance of 3 around 12 accepts levels 9 to 15.
    EXPECT_NEAR(lifted, 12, 3);
    setUp(ann, "city 20");
    pass(1min);
    // The day's catch-up is already spent, so a stronger city a minute later changes nothing.
    EXPECT_EQ(levelOfFirst(), lifted);
}

TEST_F(Neighbours, TheyAnswerAPersonWithinAMinuteAndRestWhenNobodyIsThere)
{
    TestPlayer ann = newLord("neighbours 2");
    turns = answers = 0;
    EXPECT_EQ(attempt([&] {
                  did(inRealm(ann), "waved");
                  did(inRealm(ann), "waved");
                  // Three deeds, one of them a neighbour's own, must yield a single answer.
                  did(neighboursOf(*world).front(), "waved");
              }),
              "");
    passAwake(1min);
    EXPECT_EQ(answers, 1);

    // One minute per registered habit: with 5 habits, a round lasts 5 minutes.
    const Millis round = hooks<Habit>().size() * 1min;
    passAwake(round);
    EXPECT_GT(turns, 0);
    turns = 0;
    pass(8h);
    // Eight hours through pass, unlike passAwake, may bring one turn at most.
    EXPECT_LE(turns, 1) << "while her device slept she couldn't answer";
    ann.disconnect();
    turns = 0;
    // Two full rounds without a connected player must bring no turn at all.
    passAwake(2 * round);
    EXPECT_EQ(turns, 0);
}

} // namespace
