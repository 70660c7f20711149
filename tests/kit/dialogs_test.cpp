#include "kit_test.hpp"

namespace {

struct DialogsTest : KitTest
{
    void popIn() { pass(200ms); }
    [[nodiscard]] bool gone() const { return openScreens().empty(); }

    std::string heard_;
    OnAnswer hear_ = [this](Choice choice) { heard_ += choice == Choice::Ok ? "ok " : "close "; };
};

} // namespace

TEST_F(DialogsTest, ADialogAnswersOnce)
{
    struct Case
    {
        std::vector<std::string> taps;
        std::string answer;
    };
    const std::vector<Case> cases{
        {{"btn_ok", "btn_ok", "btn_cancel"}, "ok "},
        {{"btn_cancel", "btn_ok"}, "close "},
        {{"Button_close", "btn_ok"}, ""},
    };
    for (const auto& [taps, answer] : cases) {
        heard_.clear();
        showMessageDialog("Leave?", hear_, {.closeButton = true});
        popIn();
        for (const std::string& button : taps)
            tap(button);
        popIn();
        EXPECT_EQ(heard_, answer);
        EXPECT_TRUE(gone());
    }
}

TEST_F(DialogsTest, TwoFingersGiveOneAnswer)
{
    showMessageDialog("Leave?", hear_);
    popIn();
    const auto middle = [this](std::string_view name) {
        return find(name)->toStage(find(name)->bounds().centre());
    };
    stage_.touchBegan(1, middle("btn_ok"));
    stage_.touchBegan(2, middle("btn_cancel"));
    stage_.touchEnded(1);
    stage_.touchEnded(2);
    popIn();
    EXPECT_EQ(heard_, "ok ");
}

TEST_F(DialogsTest, EachShowsItsButtons)
{
    struct Case
    {
        std::function<Screen&()> show;
        std::string buttons; // from top to bottom, left to right
    };
    const std::vector<Case> cases{
        {[&]() -> Screen& { return showMessageDialog("?", hear_); }, "No Yes"},
        {[&]() -> Screen& { return showMessageDialog("?", hear_, {.confirm = "Go", .cancel = "Stay"}); },
         "Stay Go"},
        {[&]() -> Screen& { return showTipsMessageDialog("!"); }, "OK"},
        {[&]() -> Screen& { return reconnectDialog("!", hear_); }, "Yes"},
        {[&]() -> Screen& { return removeStrongHoldDialog("?", [] {}); }, "Cancel Yes"},
        {[&]() -> Screen& { return removeAllianceTechCoolDownDialog("?", [] {}, {}); }, "No Yes"},
    };
    for (const auto& [show, buttons] : cases) {
        Screen& dialog = show();
        popIn();
        const std::string no = driver_.shows("btn_cancel") ? text("btn_cancel") + " " : "";
        EXPECT_EQ(no + text("btn_ok"), buttons);
        EXPECT_FALSE(driver_.shows("Button_close"));
        dialog.close();
    }
}

TEST_F(DialogsTest, DiamondsAreSpentOnlyWithAKnownPriceAndAYes)
{
    int spent = 0;
    const auto spend = [&] { ++spent; };
    EXPECT_FALSE(confirmDiamonds(std::nullopt, spend));
    EXPECT_EQ(spent, 0);
    EXPECT_FALSE(confirmDiamonds(0, spend));
    EXPECT_EQ(spent, 1);

    EXPECT_TRUE(confirmDiamonds(120, spend, {}, Spending::Collecting));
    popIn();
    EXPECT_EQ(text("msg"), tr("MSGBOX_DIAMOND_SPEND_WARNINGS", 120));
    tap("btn_cancel");
    EXPECT_EQ(spent, 1);
    popIn();
    confirmDiamonds(120, spend);
    popIn();
    tap("btn_ok");
    EXPECT_EQ(spent, 2);
}

TEST_F(DialogsTest, ANumberIsChosenWithinItsRange)
{
    int chosen = 0;
    showMessageDialogSelectNum(3, [&](int number) { chosen = number; });
    popIn();
    tap("Button_Reduce");
    EXPECT_EQ(text("Text_Num"), "1 / 3");
    for (int i = 0; i < 5; ++i)
        tap("Button_Add");
    EXPECT_EQ(text("Text_Num"), "3 / 3");
    tap("Button_Reduce");
    tap("btn_ok");
    EXPECT_EQ(chosen, 2);
}
