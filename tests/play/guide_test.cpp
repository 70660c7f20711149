/*
 * Follows the way from a building's options to the shop and checks what the screens announce for
 * the tutorial at each step.
 */
#include "game.hpp"

#include "data/config/buildings.hpp"
#include "kit/guide.hpp"

namespace {

// A tutorial that pointed at a widget which is gone, or lies covered, would hold the player for ever.
TEST(Play, ScreensAnnounceOnceWhatAFingerCanReach)
{
    Game game("town");
    game.setUp("build center 21; build barrack 7");
    std::vector<GuideAnnounced> heard;
    const Scoped listening =
        game.session().signals.on<GuideAnnounced>([&](const GuideAnnounced& news) { heard.push_back(news); });
    // Takes what was heard in the last two seconds and empties the list, so each step is judged
    // alone. Silence fails as much as a second announcement does, and the button must be tappable
    // and lie inside the announced target.
    const auto expectOnly = [&](GuideEvent event, std::string_view button) {
        game.pass(2s);
        const std::vector<GuideAnnounced> news = std::exchange(heard, {});
        ASSERT_EQ(news.size(), 1U) << button;
        EXPECT_EQ(news[0].event, event) << button;
        ASSERT_TRUE(news[0].target && game.shows(button)) << button;
        EXPECT_TRUE(game.driver().find(button)->isInside(*news[0].target)) << button;
    };

    game.visit(game.plotOf(BUILDING_TYPE_BARRACK));
    expectOnly(GuideEvent::OptionBarFilled, "upgrade/Button_open");
    game.tap("upgrade/Button_open");
    expectOnly(GuideEvent::BuildScreenOpened, "optBtn_lvup");
    game.tapThrough({"optBtn_lvup", "buildBtn/Button_open"});
    expectOnly(GuideEvent::BuildShopOpened, "offer_house/needBtn");
}

} // namespace
