#include "engine/anim/armature.hpp"

#include "engine/draw/textures.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/scene/stage.hpp"
#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"

#include <filesystem>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::string_view FIGURE = R"({
    "parts": {"box": [0, 0, 10, 20, 5, 20], "still": [10, 0, 4, 4, 2, 2],
              "house": "building/center-1-west"},
    "moves": {
        "walk": {"at": [0, 100, 200],
                 "slots": [["still", [0, 0]], ["box", [0, 0], [10, -30, 90], [0, 0]]]},
        "burst": {"at": [0, 100], "once": true, "slots": [["box", [0, 0], [0, 0, 0, 1, 1, 0, 0]]]},
        "stand": {"at": [0, 100], "slots": [["house", [0, 0]]]},
        "broken": {"at": [0, 100], "slots": [["nobody", [0, 0]]]}
    }})";

class ArmatureTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        static const TestFolder folder("armature");
        ASSERT_TRUE(writeFile(folder / "art" / "test-figure.json", FIGURE));
        resources().addInFront(folder);
    }
    void pass(Millis time)
    {
        clock.pass(time);
        stage.advance();
    }
    std::vector<Vertex> corners()
    {
        Canvas canvas;
        canvas.begin({0, 0, 1280, 720});
        stage.draw(canvas);
        return {canvas.vertices().begin(), canvas.vertices().end()};
    }
    std::size_t quads() { return corners().size() / 4; }

    const ToleratedLog broken{"the movement broken is damaged"}; // when the figure is first read
    ManualClock clock;
    Stage stage{clock};
    Armature& armature = stage.scene().make<Armature>("test-figure");
    std::vector<std::string> log;
};

TEST_F(ArmatureTest, MovesItsPartsEvenlyBetweenTheKeys)
{
    armature.setPosition({300, 300});
    EXPECT_TRUE(armature.play("walk"));
    pass(50ms);
    const Vertex left = corners()[4];
    const Vertex right = corners()[5];
    EXPECT_NEAR((left.x + right.x) / 2, 305, 1e-3);
    EXPECT_NEAR((left.y + right.y) / 2, 315, 1e-3) << "up, where the file says down";
    EXPECT_NEAR(right.x - left.x, 7.071f, 1e-3);
    EXPECT_NEAR(right.y - left.y, -7.071f, 1e-3) << "clockwise";
    armature.setSpeed(0.5f);
    pass(100ms);
    EXPECT_NEAR((corners()[4].x + corners()[5].x) / 2, 310, 1e-3);
}

TEST_F(ArmatureTest, AnUnknownOrDamagedMovementChangesNothing)
{
    armature.play("walk");
    EXPECT_FALSE(armature.play("dance"));
    EXPECT_FALSE(armature.play("broken"));
    EXPECT_EQ(armature.movement(), "walk");
}

TEST_F(ArmatureTest, TellsOfRoundsAndTheEnd)
{
    armature.onLoop([&] { log.emplace_back("loop"); });
    armature.onEnd([&] { log.emplace_back("end"); });
    armature.play("walk");
    pass(450ms); // a long frame leaves nothing out
    EXPECT_THAT(log, ElementsAre("loop", "loop"));
    log.clear();
    armature.play("burst");
    pass(60ms);
    EXPECT_TRUE(armature.playing());
    pass(60ms);
    EXPECT_THAT(log, ElementsAre("loop", "end"));
    EXPECT_FALSE(armature.playing());
    pass(500ms);
    EXPECT_EQ(log.size(), 2u);
}

TEST_F(ArmatureTest, CountsEveryRoundHoweverLongItPlays)
{
    int rounds = 0;
    armature.onLoop([&] { ++rounds; });
    armature.play("walk");
    pass(1min);
    const int inAMinute = rounds;
    pass(9min);
    EXPECT_NEAR(rounds, 10 * inAMinute, 10);
}

TEST_F(ArmatureTest, MayStartTheNextMovementOrEndFromItsCallBacks)
{
    armature.onEnd([&] {
        log.emplace_back(armature.movement());
        armature.movement() == "burst" ? (void)armature.play("walk", Armature::Repeat::Once)
                                       : armature.remove();
    });
    armature.play("burst");
    for (int i = 0; i < 10; ++i)
        pass(50ms);
    EXPECT_THAT(log, ElementsAre("burst", "walk"));
    EXPECT_THAT(stage.scene().children(), IsEmpty());
}

TEST_F(ArmatureTest, DrawsOnlyWhatCanBeSeen)
{
    armature.setPosition({100, 100});
    armature.play("burst");
    EXPECT_EQ(quads(), 1u);
    pass(200ms);
    EXPECT_EQ(quads(), 0u) << "its last pose is clear";
    armature.play("walk");
    EXPECT_EQ(quads(), 2u);
    armature.setPosition({-1000, 100});
    EXPECT_EQ(quads(), 0u);
}

} // namespace

TEST_F(ArmatureTest, ATrimmedPictureKeepsItsPlaceAsAPart)
{
    const Picture& picture = textures().picture("building/center-1-west");
    const Vec2 offCentre = picture.drawn.centre() - Vec2{picture.size.width / 2, picture.size.height / 2};
    ASSERT_GT(std::abs(offCentre.y), 1);
    armature.setPosition({400, 300});
    armature.play("stand");
    EXPECT_NEAR((corners()[0].y + corners()[2].y) / 2, 300 + offCentre.y, 0.01);
}
