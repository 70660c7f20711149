#include "kit/dialogs.hpp"

#include "data/texts.hpp"
#include "kit/motion.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"

namespace {

class MessageBox : public Screen
{
public:
    MessageBox(std::string_view layout, std::string_view text, OnAnswer answer, const DialogLook& look = {})
        : Screen(layout, {.popIn = "msgBox", .layer = MESSAGE_ORDER, .backdropCloses = false}),
          answer_(std::move(answer))
    {
        const bool oneButton = look.oneButton || !answer_;
        const std::string agree = oneButton ? tr("TID_COMMON_SURE") : tr("TID_COMMON_YES");
        setText("msg", text);
        if (look.warns)
            the<Text>("msg").setColourName("bad");
        setText("btn_ok", look.confirm.empty() ? agree : look.confirm);
        setText("btn_cancel", look.cancel.empty() ? tr("TID_COMMON_NO") : look.cancel);
        setShown("btn_cancel", !oneButton);
        setShown("Button_close", look.closeButton);
        onClick("btn_ok", [this] { leave(Choice::Ok); });
        onClick("btn_cancel", [this] { leave(Choice::Close); });
        onClick("Button_close", [this] { leave(std::nullopt); });
    }

private:
    // The box is still to be seen for a moment, but takes no more taps.
    void leave(std::optional<Choice> choice)
    {
        hideLayer(*this, *box(), [this] { close(); });
        if (const auto answer = std::exchange(answer_, nullptr); answer && choice)
            handleTapOn(asker_, [&] { answer(*choice); });
    }

    OnAnswer answer_;
    const Weak<Node> asker_ = tappedWidget(); // what it led to locks that button, not ours
};

template<class... Arguments>
Screen& showBox(Arguments&&... arguments)
{
    return showScreen(std::make_unique<MessageBox>(std::forward<Arguments>(arguments)...));
}

} // namespace

Screen& showMessageDialog(std::string_view text, OnAnswer answer, const DialogLook& look)
{
    return showBox("MessageBox", text, std::move(answer), look);
}

Screen& showTipsMessageDialog(std::string_view text)
{
    return showMessageDialog(text, nullptr);
}

Screen& reconnectDialog(std::string_view text, OnAnswer answer)
{
    const std::string yes = tr("TID_COMMON_YES");
    return showMessageDialog(text, std::move(answer), {.confirm = yes, .oneButton = true});
}

Screen& removeStrongHoldDialog(std::string_view text, OnAnswer answer)
{
    const std::string cancel = tr("TID_COMMON_CANCEL");
    return showBox("MessageBox_StrongHold", text, std::move(answer), DialogLook{.cancel = cancel});
}

Screen& removeAllianceTechCoolDownDialog(std::string_view text, OnAnswer answer)
{
    return showBox("MessageBox_AllianceTechCoolDown", text, std::move(answer));
}

Screen* confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then, Spending kind)
{
    if (!price)
        return nullptr;
    if (*price <= 0) {
        then();
        return nullptr;
    }
    const std::string question = kind == Spending::Collecting ? tr("MSGBOX_DIAMOND_SPEND_WARNINGS", *price)
                                 : kind == Spending::CardDraw ? tr("MSGBOX_DIAMOND_SPEND_DRAWCARD", *price)
                                                              : tr("MSGBOX_DIAMOND_SPEND_WARNING", *price);
    const std::string_view layout = kind == Spending::CardDraw ? "MessageBox" : "MessageBox_Diamonds";
    return &showBox(layout, question, [then = std::move(then)](Choice choice) {
        if (choice == Choice::Ok)
            then();
    });
}

Screen& showMessageDialogSelectNum(int highest, std::function<void(int)> then, const DialogLook& look)
{
    const auto chosen = std::make_shared<int>(1);
    const auto answer = [chosen, then = std::move(then)](Choice choice) {
        if (choice == Choice::Ok)
            then(*chosen);
    };
    Screen& box = showBox("MessageBoxSelctNum", tr("MESSAGEBOX_HOW_MANY"), answer, look);
    showCountPicker(box, {.lowest = 1, .highest = highest, .value = 1},
                    [chosen](int number) { *chosen = number; });
    return box;
}
