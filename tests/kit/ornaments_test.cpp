/*
 * Checks ornaments by moving the clock and comparing places. Those that move are compared with
 * some tolerance, as time passes in frames of 20 ms.
 */
#include "kit/motion.hpp"
#include "kit/scroll_row.hpp"
#include "kit/spark_node.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

NodePtr plate(Size size)
{
    auto made = std::make_unique<Panel>();
    made->setSize(size);
    return made;
}

} // namespace

TEST_F(KitTest, AShineCrossesInTwoSecondsAndComesAgainAfterFive)
{
    const Node& spark = stage_.scene().make<SparkNode>(plate({200, 40})).spark();
    EXPECT_EQ(spark.position().x, -200);
    // The times add up: 0 at 1 s, 200 at 2.1 s, still 200 at 4.9 s. At 5.1 s the next shine is 0.1
    // s old and has come 20 from -200.
    for (const auto& [time, place] : {std::pair{1000ms, 0}, {1100ms, 200}, {2800ms, 200}, {200ms, -180}}) {
        pass(time);
        EXPECT_NEAR(spark.position().x, place, 5);
    }
}

TEST_F(KitTest, AScrollRowShowsThreeOfItsWidgets)
{
    std::vector<NodePtr> plates;
    for (int i = 0; i < 10; ++i)
        plates.push_back(plate({100, 50}));
    const auto row = createScrollRow(std::move(plates));
    EXPECT_EQ(row->size(), (Size{300, 50}));
    // Ten plates of 100 less the 300 in sight leave 700 to scroll.
    EXPECT_EQ(row->furthest(), (Vec2{700, 0}));
    EXPECT_EQ(row->content().children()[2]->position(), (Vec2{250, 25}));
    EXPECT_EQ(createScrollRow({})->size(), Size{});
}

TEST_F(KitTest, ACardShowsItsBackOnceItsEdgeIsSeen)
{
    auto& card = stage_.scene().make<Node>();
    auto& back = card.make<Node>();
    back.setVisible(false);
    turnNode(card, back);
    // The back must appear between 560 and 640 ms, when the card stands edge on.
    pass(560ms);
    EXPECT_FALSE(back.visible());
    pass(80ms);
    EXPECT_TRUE(back.visible());
}

TEST_F(KitTest, AWalkFollowsTheEdgesWithTheClock)
{
    auto& yard = stage_.scene().make<Panel>();
    yard.setPosition({100, 50});
    yard.setSize({200, 80});
    auto& guard = stage_.scene().make<Node>();
    aroundNodeMove(guard, yard);
    EXPECT_EQ(guard.position(), (Vec2{100, 130}));
    // Clockwise from the upper left; each edge takes a second, whether 200 or 80 long.
    for (const Vec2 corner : {Vec2{300, 130}, Vec2{300, 50}, Vec2{100, 50}, Vec2{100, 130}}) {
        pass(1s);
        EXPECT_LT(distance(guard.position(), corner), 5);
    }
}
