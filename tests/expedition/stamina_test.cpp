#include "game/open/marches.hpp"
#include "net/codes.hpp"
#include "tests/play/game.hpp"

namespace {

TEST(Stamina, EachPortionCostsWhatTheWindowSaysHoweverLateTheAnswerToTheLast)
{
    Game game("town");
    openNewPowerBuyView();
    game.relay().hold(MsgCode::NEW_POWER_BUY);
    game.tapThrough({"Button_buy"});
    game.pass(35s);
    game.relay().pass(MsgCode::NEW_POWER_BUY);
    game.pass(1s);
    const std::int64_t before = game.user().wealth.diamond;
    const std::string price = game.text("newPowerBuyView/Text_cost");
    game.tapThrough({"Button_buy"});
    EXPECT_EQ(std::to_string(before - game.user().wealth.diamond), price);
    EXPECT_EQ(game.user().wealth.currentPower, 200);
}

} // namespace
