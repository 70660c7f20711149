// The server takes its time, and the player doesn't wait: he taps again, closes the window and opens another.
#include "game/open/backpack.hpp"
#include "kit/screen.hpp"
#include "tests/orders/orders.hpp"
#include "tests/play/record.hpp"

namespace {

class EveryOrder : public testing::TestWithParam<PlayedOrder>
{};

TEST_P(EveryOrder, IsCarriedOutOnceWhateverThePlayerDoesMeanwhile)
{
    const PlayedOrder& order = GetParam();
    Game game(order.preset);
    if (!order.setUp.empty())
        game.setUp(order.setUp);
    if (order.open)
        order.open(game);
    for (std::size_t i = 0; i + 1 < order.taps.size(); ++i)
        game.tapThrough({order.taps[i]});
    game.wait(order.taps.back());
    const std::size_t before = game.relay().asked(order.request).size();
    const Vec2 place = game.driver().find(order.taps.back())->boundsOnStage().centre();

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
    fetchMail(game);
    const Record held = recordOf(game);
    game.comeBack();
    fetchMail(game);
    EXPECT_EQ(held.differencesFrom(recordOf(game)), "") << "here: the running client, there: a new one";
}
INSTANTIATE_TEST_SUITE_P(Play, EveryOrder, testing::ValuesIn(PlayedOrders::all()),
                         [](const auto& order) { return std::string(order.param.name); });

} // namespace
