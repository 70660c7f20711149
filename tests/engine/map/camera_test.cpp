#include "engine/map/map_view.hpp"
#include "engine/scene/stage.hpp"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Gt;
using testing::Lt;
using testing::Pointwise;

namespace {

const CameraRules CITY{.land = {3072, 3072}, .farthest = 0.75f, .nearest = 1.5f, .glideResumes = true};

struct MapTest : testing::Test
{
    ManualClock clock;
    Stage stage{clock};
    MapView* map = nullptr;

    void SetUp() override { show(CITY); }
    void show(const CameraRules& rules)
    {
        auto scene = std::make_unique<Node>();
        map = &scene->make<MapView>(rules);
        map->setSize(stage.size());
        stage.play(std::move(scene));
        map->setCamera({{-1000, -1000}, 1});
        frame();
    }
    void frame(Millis time = 17ms)
    {
        clock.pass(time);
        stage.advance();
    }
    void pass(Millis time)
    {
        for (Millis passed{0}; passed < time; passed += 10ms)
            frame(10ms);
    }
    // One step a frame.
    void drag(Vec2 from, std::vector<Vec2> steps)
    {
        stage.touchBegan(0, from);
        for (const Vec2 step : steps) {
            stage.touchMoved(0, from += step);
            frame();
        }
        stage.touchEnded(0);
    }
    Vec2 corner() const { return map->camera().corner; }
};

TEST_F(MapTest, TheLandFollowsTheFingerAndStopsAtItsEdges)
{
    drag({600, 300}, {{-40, 25}, {0, 0}, {0, 0}, {0, 0}, {0, 0}});
    EXPECT_EQ(corner(), (Vec2{-1040, -975}));

    map->setCamera({{-20, -1000}, 1});
    drag({600, 300}, {{90, 10}});
    EXPECT_EQ(corner(), (Vec2{0, -990}));
    map->setCamera({{1280 - 3072 + 5, -1000}, 1});
    drag({600, 300}, {{-90, 0}});
    EXPECT_EQ(corner().x, 1280 - 3072);
}

TEST_F(MapTest, AThrownLandGlidesAndComesToRest)
{
    drag({600, 300}, {{6, 0}, {6, 0}});
    std::vector<float> steps;
    for (float before = corner().x; steps.size() < 9; before = corner().x) {
        frame();
        steps.push_back(corner().x - before);
    }
    EXPECT_THAT(steps,
                Pointwise(FloatNear(0.01f), {5.f, 4.17f, 3.47f, 2.89f, 2.41f, 2.01f, 1.67f, 3.35f, 0.f}));
}

TEST_F(MapTest, WhatThrowsTheLand)
{
    struct Case
    {
        const char* what;
        std::vector<Vec2> steps;
        bool glides;
    };
    for (const Case& c :
         std::vector<Case>{{"five pixels a frame are too slow", {{5, 5}, {5, 5}}, false},
                           {"six are enough", {{6, 0}, {6, 0}}, true},
                           {"a finger that stopped first", {{30, 0}, {0, 0}, {0, 0}, {0, 0}}, false}}) {
        map->setCamera({{-1000, -1000}, 1});
        drag({600, 300}, c.steps);
        const Vec2 left = corner();
        pass(200ms);
        EXPECT_EQ(!(corner() == left), c.glides) << c.what;
    }
}

TEST_F(MapTest, AGlideIsTheSameAtEveryFrameRate)
{
    std::vector<float> ends;
    for (const Millis frameTime : {4ms, 17ms, 33ms, 100ms}) {
        map->setCamera({{-1500, -1000}, 1});
        drag({600, 300}, {{30, 0}, {30, 0}});
        for (int i = 0; i < 400; ++i)
            frame(frameTime);
        ends.push_back(corner().x);
    }
    EXPECT_THAT(ends, Pointwise(FloatNear(0.5f), std::vector<float>(4, ends[0])));
    EXPECT_GT(ends[0], -1440 + 100);

    map->setCamera({{-1500, -1000}, 1});
    clock.pass(160ms); // and all that the finger did meanwhile comes at once
    stage.touchBegan(0, {600, 300});
    stage.touchMoved(0, {720, 300});
    stage.touchEnded(0);
    pass(3s);
    EXPECT_THAT(corner().x, AllOf(Gt(-1380), Lt(-1300)));

    map->setCamera({{-1500, -1000}, 1});
    stage.touchBegan(0, {300, 300});
    for (const float x : {420.f, 540.f}) {
        stage.touchMoved(0, {x, 300});
        frame(100ms);
    }
    clock.pass(100ms);
    stage.touchMoved(0, {560, 300}); // and leaves early in the frame
    stage.touchEnded(0);
    pass(3s);
    EXPECT_GT(corner().x, -1240 + 20);
}

TEST_F(MapTest, AnEdgeEndsOnlyTheMovementTowardsIt)
{
    map->setCamera({{-25, -1000}, 1});
    drag({600, 300}, {{10, 10}, {10, 10}});
    pass(500ms);
    EXPECT_EQ(corner().x, 0);
    EXPECT_GT(corner().y, -980 + 40);
}

TEST_F(MapTest, ATouchStopsTheGlideAndAMereTapLetsItGoOn)
{
    for (const bool resumes : {true, false}) {
        CameraRules rules = CITY;
        rules.glideResumes = resumes;
        show(rules);
        drag({600, 300}, {{40, 0}, {40, 0}});
        frame();
        stage.touchBegan(0, {600, 300});
        const Vec2 held = corner();
        pass(100ms);
        EXPECT_EQ(corner(), held);
        stage.touchEnded(0);
        pass(100ms);
        EXPECT_EQ(corner().x > held.x, resumes);
    }
}

TEST_F(MapTest, PinchingKeepsWhatLiesUnderTheFingers)
{
    const Vec2 left{500, 300};
    const Vec2 right{700, 400};
    const Vec2 underLeft = map->camera().toLand(left);
    const Vec2 underRight = map->camera().toLand(right);
    stage.touchBegan(0, left);
    stage.touchBegan(1, right);
    stage.touchMoved(1, right + Vec2{40, 20});
    stage.touchMoved(0, left - Vec2{20, 10});
    EXPECT_FLOAT_EQ(map->camera().zoom, 1.3f);
    EXPECT_LT(distance(map->camera().toWindow(underLeft), left - Vec2{20, 10}), 0.1f);
    EXPECT_LT(distance(map->camera().toWindow(underRight), right + Vec2{40, 20}), 0.1f);

    stage.touchMoved(1, {2400, 1300}); // beyond the limit
    EXPECT_FLOAT_EQ(map->camera().zoom, 1.5f);
    stage.touchEnded(1);
    stage.touchEnded(0);
    const Vec2 left2 = corner();
    pass(200ms);
    EXPECT_EQ(corner(), left2) << "a pinch throws nothing";
}

TEST_F(MapTest, TheWheelZoomsAboutTheCursorAndNeverUncoversTheWindow)
{
    const Vec2 cursor{200, 500};
    const Vec2 under = map->camera().toLand(cursor);
    stage.wheel(cursor, {0, 1});
    frame();
    EXPECT_LT(map->camera().zoom, 1.05f) << "smoothly";
    stage.wheel(cursor, {0, 1});
    pass(500ms);
    EXPECT_FLOAT_EQ(map->camera().zoom, 1.1f);
    EXPECT_LT(distance(map->camera().toWindow(under), cursor), 0.1f);

    map->setCamera({{1280 - 3072, 720 - 3072}, 1});
    stage.wheel({0, 0}, {0, -50});
    pass(500ms);
    EXPECT_FLOAT_EQ(map->camera().zoom, 0.75f);
    EXPECT_GE(map->camera().toWindow({3072, 3072}).x, 1280);
    EXPECT_GE(map->camera().toWindow({3072, 3072}).y, 720);
}

TEST_F(MapTest, AJourneyAlwaysReportsHowItEnded)
{
    std::vector<Arrival> ends;
    const auto note = [&](Arrival arrival) { ends.push_back(arrival); };

    map->travelTo({1640, 1360 + 1024}, note); // 1024 pixels away: half a second
    pass(400ms);
    EXPECT_TRUE(ends.empty());
    map->travelTo({0, 0}, note, {.waits = true});
    EXPECT_THAT(ends, ElementsAre(Arrival::Refused));
    stage.touchBegan(0, {600, 300}); // fingers wait
    stage.touchMoved(0, {700, 300});
    pass(150ms);
    EXPECT_EQ(corner(), (Vec2{-1000, -2024}));
    map->travelTo({1500, 1500}, note);
    map->travelTo({100, 2000}, note);
    pass(1500ms);
    EXPECT_THAT(ends, ElementsAre(Arrival::Refused, Arrival::Arrived, Arrival::Replaced, Arrival::Arrived));
    EXPECT_EQ(corner(), (Vec2{0, 360 - 2000})) << "as near as the edge allows";
}

TEST_F(MapTest, ZoomingByItselfKeepsTheMiddle)
{
    const Vec2 middle = map->camera().toLand({640, 360});
    map->zoomTo(0.7f, 500ms);
    pass(520ms);
    EXPECT_FLOAT_EQ(map->camera().zoom, 0.7f);
    EXPECT_LT(distance(map->camera().toLand({640, 360}), middle), 0.1f);
}

TEST_F(MapTest, ATapIsToldWithItsPlaceOnTheLandUnlessSomethingOnItTookIt)
{
    struct Keeper : Node
    {
        Keeper()
        {
            setSize({100, 100});
            setPosition({1200, 1200});
            setTouchable(true);
        }
        Answer touch(Touch& touch) override
        {
            return touch.phase == Phase::Moved ? Answer::Pass : Answer::Keep;
        }
    };
    map->land().make<Keeper>();
    std::vector<Vec2> taps;
    int drags = 0;
    map->onTap([&](Vec2 place) { taps.push_back(place); });
    map->onDrag([&] { ++drags; });
    drag({600, 300}, {{3, 0}});
    drag({600, 300}, {{8, 0}, {-8, 0}});
    drag({250, 250}, {});
    drag({250, 250}, {{50, 0}});
    EXPECT_THAT(taps, ElementsAre(Vec2{1600, 1300}));
    EXPECT_EQ(drags, 2);
}

TEST_F(MapTest, AHeldLandStandsUnderTheFingerAndDoesNotJumpAfterwards)
{
    int taps = 0;
    map->onTap([&](Vec2) { ++taps; });
    Scoped held = map->hold();
    drag({600, 300}, {});
    EXPECT_EQ(taps, 1);
    stage.touchBegan(0, {600, 300});
    stage.touchMoved(0, {700, 300});
    EXPECT_EQ(corner(), (Vec2{-1000, -1000}));
    held.reset();
    stage.touchMoved(0, {710, 300});
    EXPECT_EQ(corner(), (Vec2{-990, -1000}));
    stage.touchEnded(0);
    EXPECT_EQ(taps, 1) << "that was no tap";
}

TEST_F(MapTest, ALandThatLeftUnderAFingerIsDraggedByOneWhenItIsBack)
{
    stage.touchBegan(0, {600, 300});
    NodePtr aside = map->detach();
    stage.touchEnded(0);
    stage.scene().add(std::move(aside));
    drag({600, 300}, {{10, 0}});
    EXPECT_EQ(map->camera(), (Camera{{-990, -1000}, 1}));
}

TEST_F(MapTest, ALandWithoutZoomStaysUnderTwoFingers)
{
    int drags = 0;
    const auto pinch = [&] {
        map->onDrag([&] { ++drags; });
        stage.touchBegan(0, {500, 300});
        stage.touchBegan(1, {700, 400});
        for (const int finger : {0, 1})
            stage.touchMoved(finger, {600, 350.f + float(finger)});
        stage.touchesCancelled();
    };
    pinch();
    EXPECT_EQ(drags, 1) << "whatever lies over the land makes way once";
    show({.land = {3072, 3072}});
    pinch();
    EXPECT_EQ(corner(), (Vec2{-1000, -1000}));
    EXPECT_EQ(drags, 1);
}

TEST_F(MapTest, AnotherWindowShowsTheSameMiddle)
{
    const Vec2 middle = map->camera().toLand({640, 360});
    for (const Size window : {Size{1280, 2400}, {1680, 720}, {1280, 720}}) {
        map->setSize(window);
        EXPECT_LT(distance(map->camera().toLand({window.width / 2, window.height / 2}), middle), 0.1f);
    }
    map->travelTo({1600, 1700});
    frame();
    map->setSize({1280, 960}); // on the way
    pass(2s);
    EXPECT_LT(distance(map->camera().toLand({640, 480}), {1600, 1700}), 0.1f);
}

TEST_F(MapTest, ALandOfAnotherShapeRefusesWholeSteps)
{
    show({.land = {3072, 3072}, .mayBeMiddle = [](Vec2 point) { return point.x + point.y > 3000; }});
    map->setCamera({{-1000, -1000}, 1}); // the middle is at 1640, 1360
    drag({600, 300}, {{10, 5}});
    EXPECT_EQ(corner(), (Vec2{-1000, -1000}));
    drag({600, 300}, {{-10, 5}});
    EXPECT_EQ(corner(), (Vec2{-1010, -995}));
}

} // namespace
