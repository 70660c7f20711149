/*
 * Tests which way actors face, how they walk and work, and when effects end. Facing is worked out
 * from bare vectors. The other tests make an actor or effect in the fixture's scene, give an
 * order, let time pass and then read position, state or movement, so the times they wait go with
 * the pace of the actors.
 */
#include "game/actors/behaviour.hpp"
#include "game/actors/effects.hpp"
#include "tests/kit/kit_test.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// worker() makes another actor at each call, so a test keeps the reference it gets.
struct ActorTest : KitTest
{
    Stage& stage = stage_;
    Actor& worker() { return stage.scene().make<Actor>("nongminAni"); }
};

TEST(Facing, FollowsTheWayToGo)
{
    struct Case
    {
        float degrees; // from straight left, upwards
        std::optional<Facing> up, down;
    };
    // The pairs 15.9 and 16.1, 165.9 and 166.1 close in on the borders near 16 and 166 degrees.
    // Those around straight up are held less tightly: 75.9 and 106.1 must still be diagonal.
    for (const auto& [degrees, up, down] : std::vector<Case>{{0, DIR_LEFT, DIR_LEFT},
                                                             {15.9f, DIR_LEFT, DIR_LEFT},
                                                             {16.1f, DIR_LEFT_TOP, DIR_LEFT_BOTTOM},
                                                             {75.9f, DIR_LEFT_TOP, DIR_LEFT_BOTTOM},
                                                             {90, DIR_TOP, DIR_BOTTOM},
                                                             {106.1f, DIR_RIGHT_TOP, DIR_RIGHT_BOTTOM},
                                                             {165.9f, DIR_RIGHT_TOP, DIR_RIGHT_BOTTOM},
                                                             {166.1f, DIR_RIGHT, DIR_RIGHT},
                                                             {180, DIR_RIGHT, DIR_RIGHT}}) {
        const float angle = degrees * 3.14159265f / 180;
        // The cosine is negated because 0 degrees points left: 90 gives about (0, 500) and 16.1
        // about (-480, 139). Turning y over gives the same way downwards.
        const Vec2 way{-500 * std::cos(angle), 500 * std::sin(angle)};
        EXPECT_EQ(getDirPTP({}, way), up) << degrees;
        EXPECT_EQ(getDirPTP({}, {way.x, -way.y}), down) << degrees;
    }
    // Start and goal are the same point, so there is no direction to tell.
    EXPECT_EQ(getDirPTP({3, 4}, {3, 4}), std::nullopt);
}

TEST_F(ActorTest, ADrawingServesBothSides)
{
    Actor& actor = worker();
    actor.doAction(MANI_STATE_IDLE, DIR_RIGHT_BOTTOM);
    EXPECT_EQ(actor.movement(), "idle2");
    EXPECT_TRUE(actor.mirrored());
    // Without a direction the actor keeps the one it had, and with it the 2 and the mirroring.
    actor.doAction(MANI_STATE_MOVE);
    EXPECT_EQ(actor.movement(), "move2");
    EXPECT_TRUE(actor.mirrored());
    actor.doAction(MANI_STATE_MOVE, DIR_TOP);
    EXPECT_EQ(actor.movement(), "move5");
    EXPECT_FALSE(actor.mirrored());
}

TEST_F(ActorTest, WalksAlongItsPathAtAnEvenPace)
{
    Actor& actor = worker();
    int arrived = 0;
    // An empty path must not report an arrival: the counter, shared with the next order, is still
    // 0 after 2.5 seconds.
    actor.moveOnPaths({}, [&] { ++arrived; });
    // 100 to the right and 50 down at 50 a second: halfway along the first leg after 1 s, on the
    // second at 2.5 s and there at 3 s, half a second before the last look.
    actor.moveOnPaths({{100, 0}, {100, -50}}, [&] { ++arrived; });
    pass(1s);
    EXPECT_NEAR(actor.position().x, 50, 2);
    EXPECT_EQ(actor.direction(), DIR_RIGHT);
    pass(1500ms);
    EXPECT_EQ(actor.direction(), DIR_BOTTOM);
    EXPECT_EQ(arrived, 0);
    pass(1s);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(actor.position(), (Vec2{100, -50}));

    actor.moveToPoint({100, -50}); // where it stands already: looks on as before, and stands idle
    pass(100ms);
    EXPECT_EQ(actor.direction(), DIR_BOTTOM);
    EXPECT_EQ(actor.state(), "idle");
}

TEST_F(ActorTest, CarriesOutAndComesBackWithFreeHands)
{
    Actor& actor = worker();
    std::vector<std::string> seen;
    // The 50 out take a second, so at 1.2 s the worker is on its way back without its load, and
    // the callback comes at 2 s, before the wait ends at 2.2 s.
    actor.carryToBuilding({{50, 0}}, {{0, 0}}, [&] { seen.push_back("back"); });
    seen.push_back(actor.state());
    pass(1200ms);
    seen.push_back(actor.state());
    pass(1s);
    EXPECT_THAT(seen, ElementsAre("cgold", "move", "back"));
}

TEST_F(ActorTest, StayNearTheirPlace)
{
    Actor& sheep = stage.scene().make<Actor>("yang_3634");
    sheep.setPosition({500, 500});
    graze(sheep, {500, 500});
    Actor& soldier = stage.scene().make<Actor>("bing_101");
    soldier.setPosition({500, 500});
    standby(soldier, {500, 500});
    bool walked = false;
    for (int i = 0; i < 200; ++i) {
        pass(1s);
        // Gathered over the whole time, as the soldier may be standing at any one look. Without
        // it, one that never stirs would pass the checks of distance.
        walked = walked || soldier.state() == "move";
        EXPECT_LE(distance(sheep.position(), {500, 500}), 71);
        EXPECT_LE(distance(soldier.position(), {500, 500}), 71);
    }
    EXPECT_TRUE(walked);
}

TEST_F(ActorTest, AnEffectEndsAsItsNameSays)
{
    const auto add = [&](std::string_view armature, const EffectPlay& play) {
        // A weak pointer tells whether the effect has removed itself, where a plain one would
        // dangle.
        return Weak<Node>(&stage.scene().add(createAnimation(armature, play)));
    };
    const Weak<Node> upgraded = add("scene_tech_update", UpGarde);
    const Weak<Node> asleep = add("scene_uild_sleep", CitySleep);
    pass(1s);
    EXPECT_TRUE(upgraded);
    pass(4s);
    EXPECT_FALSE(upgraded);
    EXPECT_TRUE(asleep && asleep->visible());
}

} // namespace
