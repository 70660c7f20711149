/*
 * Tries the gallery inside the kit's fixture. Two tests walk GalleryEntry::all(): one wants
 * something in the scene from each entry, the other reads the topmost window of each in the
 * languages of the profile. Both play an empty node before an entry, so that each starts from a
 * bare scene. The other two open the gallery and tap their way to the lists and the rewards.
 */
#include "gallery/gallery.hpp"
#include "kit/gallery_entry.hpp"
#include "tests/gallery/legibility.hpp"
#include "tests/kit/kit_test.hpp"

#include <set>

// Whatever an entry logs, a missing widget or picture, fails the test too.
TEST_F(KitTest, EveryEntryOfTheGalleryShowsSomething)
{
    for (const auto& [title, open] : GalleryEntry::all()) {
        stage_.play(std::make_unique<Node>());
        open();
        pass(300ms);
        EXPECT_FALSE(stage_.scene().children().empty()) << title;
    }
}

// Here stand the windows that come unasked, and those that few players ever reach.
TEST_F(KitTest, EveryWindowOfTheGalleryCanBeReadInEveryLanguage)
{
    // What stands on a map, and what shows in turn.
    const std::set<std::string_view> noWindows{"World map objects", "Worker counts in turn"};
    for (const std::string& language : profile_.languages) {
        setTexts(Texts::load(language));
        // The configuration is loaded by language as well, so it has to follow the texts before an
        // entry opens.
        session_->config.loadAll(resources(), language);
        for (const auto& [title, open] : GalleryEntry::all()) {
            stage_.play(std::make_unique<Node>());
            open();
            pass(600ms);
            // back() needs an open window, so an entry without one is passed over here; the test
            // above is what wants it to show something.
            if (!openScreens().empty() && !noWindows.contains(title))
                for (const std::string& problem : illegibleTexts(*openScreens().back(), stage_.size()))
                    ADD_FAILURE() << language << ", " << title << ": " << problem;
        }
    }
}

TEST_F(KitTest, TheGalleryLeadsToEveryKindOfList)
{
    gallery::openGallery(stage_);
    ASSERT_EQ(tap("Button_screens"), "");
    stage_.scene().find<Button>("Button_Tabsandlists")->click(); // wherever it has scrolled to
    pass(300ms);
    for (const auto& [tab, widget] : {std::pair{"armies", "Button_jump"},
                                      {"ranks", "rank_onself_Btn"},
                                      {"tiers", "Button_getReward"},
                                      {"milestones", "Panel_box2/Image_box"},
                                      {"grid", "Button_use"}}) {
        // The tab has to open before its widget can be tapped, so a failure here ends the test,
        // while a widget that fails leaves the next tabs their turn.
        ASSERT_EQ(tap(concat("galleryPieces/Button_", tab)), "");
        EXPECT_EQ(tap(widget), "");
    }
}

TEST_F(KitTest, TheGalleryShowsRewardsAlthoughItIsNoSceneOfTheGame)
{
    gallery::openGallery(stage_);
    stage_.scene().find<Button>("Button_Thefulldisplay")->click();
    pass(300ms);
    ASSERT_EQ(tap("Button_flight"), "");
    EXPECT_TRUE(find("flyingItem"));
    ASSERT_EQ(tap("Button_rewards"), "");
    EXPECT_TRUE(find("Node_rewardItem"));
}
