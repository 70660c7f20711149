#include "gallery/gallery.hpp"
#include "kit/gallery_entry.hpp"
#include "tests/kit/kit_test.hpp"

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
