// Opens everything that the gallery's page of dialogs, tips and the like has to show, and closes the gallery
// on top of it: nothing may stay behind.
#include "gallery/gallery.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

std::vector<std::string> buttonsOf(const Node& page)
{
    std::vector<std::string> names;
    for (const NodePtr& child : page.children()) {
        if (dynamic_cast<const Button*>(child.get()) && child->name().starts_with("Button_"))
            names.push_back(child->name());
        std::ranges::copy(buttonsOf(*child), std::back_inserter(names));
    }
    return names;
}

} // namespace

TEST_F(KitTest, TheGalleryMayCloseWhileAnythingIsOpen)
{
    gallery::openGallery(stage_);
    const std::vector<std::string> buttons = buttonsOf(*find("galleryKit"));
    ASSERT_GE(buttons.size(), 12u);
    for (const std::string& button : buttons)
        for (const Millis closedAfter : {20ms, 200ms, 600ms}) {
            stage_.play(std::make_unique<Node>());
            gallery::openGallery(stage_);
            ASSERT_EQ(tap("Button_kit"), "");
            ASSERT_EQ(tap(button), "");
            pass(closedAfter);

            stage_.scene().find("gallery")->remove();
            EXPECT_TRUE(openScreens().empty()) << button;
            EXPECT_FALSE(find("netLoadingLayer")) << button;
            pass(5s);
            const Node* const tips = find("Panel_tips");
            EXPECT_TRUE(!tips || tips->children().empty()) << button;
        }
}
