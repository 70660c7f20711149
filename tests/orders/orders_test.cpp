// The server takes its time, and the player doesn't wait: he taps again, closes the window and opens another.
#include "game/open/backpack.hpp"
#include "kit/screen.hpp"
#include "tests/orders/orders.hpp"
#include "tests/play/record.hpp"

namespace {

std::size_t countOrders(Game& game)
{
    std::size_t count = 0;
    for (const MsgInfo& message : allMessages())
        count += message.once ? game.relay().asked(message.code).size() : 0;
    return count;
}

// Nowhere, if something else has come in its place.
Vec2 placeOf(Game& game, std::string_view name)
{
    const Node* const widget = game.driver().find(name);
    return widget ? widget->boundsOnStage().centre() : Vec2();
}

// The second tap orders, opens and closes nothing.
void tapTwice(Game& game, std::string_view button)
{
    game.waitUntil([&] { return game.shows(button); });
    const Vec2 place = placeOf(game, button);
    game.tap(button);
    game.pass(200ms);
    const std::size_t orders = countOrders(game);
    const std::vector<Screen*> screens = openScreens();
    game.driver().tap(place);
    EXPECT_EQ(countOrders(game), orders) << button;
    EXPECT_EQ(openScreens(), screens) << button;
    game.pass(1s);
}

// Up to his "yes"; tells where that is.
Vec2 prepare(Game& game, const PlayedOrder& order)
{
    if (!order.setUp.empty())
        game.setUp(order.setUp);
    if (order.open)
        order.open(game);
    for (std::size_t i = 0; i + 1 < order.taps.size(); ++i)
        tapTwice(game, order.taps[i]);
    game.wait(order.taps.back());
    return placeOf(game, order.taps.back());
}

class EveryOrder : public testing::TestWithParam<PlayedOrder>
{};

TEST_P(EveryOrder, IsCarriedOutOnceWhateverThePlayerDoesMeanwhile)
{
    const PlayedOrder& order = GetParam();
    Game game(order.preset);
    const Vec2 place = prepare(game, order);
    const std::size_t before = game.relay().asked(order.request).size();

    game.relay().delay(order.request);
    for (int taps = 0; taps < 3; ++taps) {
        game.driver().tap(place);
        game.pass(200ms);
    }
    closeScreens();
    openBackpackView();
    game.pass(500ms);
    game.relay().grant(order.request);
    game.pass(3s);
    EXPECT_EQ(game.relay().asked(order.request).size(), before + 1);
    EXPECT_EQ(whatWaits(game.stage().scene()), "");

    closeScreens();
    awaitQuietMinute(game);
    fetchMail(game);
    const Record held = recordOf(game);
    game.comeBack();
    fetchMail(game);
    EXPECT_EQ(held.differencesFrom(recordOf(game)), "") << "here: the running client, there: a new one";
}
INSTANTIATE_TEST_SUITE_P(Play, EveryOrder, testing::ValuesIn(PlayedOrders::all()),
                         [](const auto& order) { return std::string(order.param.name); });

// He taps again just as the answer has made another order of the button: to use the next thing, to take off
// what was put on, to leave again, to buy at a higher price.
TEST(ASecondTap, GivesNoOtherOrderThanTheFirst)
{
    for (const std::string_view name :
         {"AnApplicant", "AnItem", "AnotherHelmet", "ASocket", "APromotionOfAHero", "TheEndOfAnExploration",
          "FasterMiracleSoldiers", "ASideInTheOceanWar", "Energy", "ABoostInTheList"}) {
        SCOPED_TRACE(name);
        const PlayedOrder& order = *std::ranges::find(PlayedOrders::all(), name, &PlayedOrder::name);
        Game game(order.preset);
        const Vec2 place = prepare(game, order);
        const std::size_t before = countOrders(game);
        game.relay().delay(order.request);
        game.driver().tap(place);
        game.pass(1200ms);
        game.relay().grant(order.request);
        game.pass(250ms);
        game.driver().tap(place);
        game.pass(1s);
        EXPECT_EQ(countOrders(game), before + 1);
    }
}

// A quick server's answer is there before he taps the next one.
TEST(AQuickAnswer, LeavesTheNextOrderToTheNextTap)
{
    for (const std::string_view name : {"AnApplicant", "AnItem", "AnotherHelmet"}) {
        SCOPED_TRACE(name);
        const PlayedOrder& order = *std::ranges::find(PlayedOrders::all(), name, &PlayedOrder::name);
        Game game(order.preset);
        const Vec2 place = prepare(game, order);
        const std::size_t before = countOrders(game);
        for (const Millis pause : {400ms, 40ms, 500ms}) { // the second tap belongs to the first
            game.driver().tap(place);
            game.pass(pause);
        }
        EXPECT_EQ(countOrders(game), before + 2);
    }
}

// An upgrade names no level: another one, given before the answer, would begin the next.
TEST(AnUpgradeAtOnce, LeavesNoWayToAnotherUpgradeUntilTheAnswer)
{
    const PlayedOrder& order = *std::ranges::find(PlayedOrders::all(), "AnUpgradeAtOnce", &PlayedOrder::name);
    Game game(order.preset);
    const Vec2 place = prepare(game, order);
    game.relay().delay(order.request);
    game.driver().tap(place);
    game.pass(1s);
    game.driver().key("Escape");
    game.pass(1s);
    ASSERT_EQ(openScreens().size(), 1U);
    game.relay().grant(order.request);
    game.pass(1s);
    EXPECT_TRUE(openScreens().empty());
}

} // namespace
