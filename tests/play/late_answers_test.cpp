// Windows whose choices ask the server for what they show, when it takes its time.
#include "game/open/activities.hpp"
#include "game/open/backpack.hpp"
#include "game/open/offers.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "tests/play/game.hpp"

namespace {

TEST(LateAnswers, TheFormerPageStaysUnderAWheelUntilTheNextHasCome)
{
    // Each case opens a window on its former page, taps a choice, and names the answer that brings
    // the next page, a widget on it, and how long that answer is kept back.
    const struct
    {
        std::function<void()> open;
        std::string former, choice;
        MsgCode answer;
        std::string next;
        Millis late;
    } CASES[]{{[] { showPromotionView(ACTIVITY_ID_VIPTIMEL); }, "stage_1/Button_buy", "activity_17",
               MsgCode::ACTIVITY_INIT_VIEW, "Button_exchange", 40s},
              {[] { openInitNewActivityWealView(OpenButtonID_MonthlySignIn); }, "Button_login", "welfare_1",
               MsgCode::CHECK_MONTH, "card_1003/Button_buy1", 40s},
              {[] { openGoldShopView(); }, "reflash_btn", "shop_12", MsgCode::SHOP_INIT, "ware_1104", 10s}};
    Game game("patron");
    for (const auto& c : CASES) {
        SCOPED_TRACE(c.choice);
        closeScreens();
        c.open();
        game.wait(c.former);
        // Held before the tap, since tapThrough() runs a second of frames in which the realm would
        // already have answered.
        game.relay().hold(c.answer);
        game.tapThrough({c.choice});
        game.pass(500ms);
        const Node* const wheel = game.driver().find("netLoadingLayer");
        EXPECT_TRUE(wheel && wheel->visible());
        EXPECT_TRUE(game.shows(c.former));
        // With the frames before it, the answer comes 41.5 seconds late in the first two cases and
        // 11.5 in the last, and must still be shown.
        game.pass(c.late);
        game.relay().pass(c.answer);
        game.pass(1s);
        EXPECT_FALSE(game.driver().find("Image_Load"));
        EXPECT_TRUE(game.shows(c.next));
    }
}

} // namespace
