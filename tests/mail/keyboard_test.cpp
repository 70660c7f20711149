#include "engine/ui/text_input.hpp"
#include "game/open/mail.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

using MailOnAPhone = KitTest;

TEST_F(MailOnAPhone, TheWordsRiseAboveTheKeyboardAndComeBack)
{
    profile_.platform = Platform::Android;
    popupMailView("Ann");
    pass(500ms);
    auto& words = dynamic_cast<TextInput&>(*driver_.find("TextField_balabla"));
    const auto lowerEdge = [&words] { return words.toStage({0, 0}).y; };
    const float resting = lowerEdge();

    words.begin();
    pass(500ms);
    EXPECT_GE(lowerEdge(), stage_.size().height / 2);
    EXPECT_LE(lowerEdge() + words.size().height, stage_.size().height);
    words.end();
    pass(500ms);
    EXPECT_NEAR(lowerEdge(), resting, 0.1f);
}

} // namespace
