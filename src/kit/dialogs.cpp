#include "kit/dialogs.hpp"

#include "data/texts.hpp"
#include "kit/motion.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"

namespace {

// Before somebody says yes to another price than he was asked for.
constexpr Seconds TO_READ_THE_PRICE = 1s;

class MessageBox : public Screen
{
public:
    MessageBox(std::string_view layout, std::string_view text, OnAnswer answer, const DialogSetup& setup = {})
        : Screen(
              layout,
              {.popIn = "msgBox", .layer = MESSAGE_ORDER, .backdropCloses = false, .closesWithAsker = true}),
          text_(text), answer_(std::move(answer))
    {
        const bool oneButton = setup.oneButton || !answer_;
        const std::string agree = oneButton ? tr("TID_COMMON_SURE") : tr("TID_COMMON_YES");
        setText("msg", text);
        if (setup.warns)
            the<Text>("msg").setColourName("bad");
        setText("btn_ok", setup.confirm.empty() ? agree : setup.confirm);
        setText("btn_cancel", setup.cancel.empty() ? tr("TID_COMMON_NO") : setup.cancel);
        setShown("btn_cancel", !oneButton);
        setShown("Button_close", setup.closeButton);
        onClick("btn_ok", [this] { leave(Choice::Ok); });
        onClick("btn_cancel", [this] { leave(Choice::Close); });
        onClick("Button_close", [this] { leave(std::nullopt); });
        if (setup.asLongAs)
            on<DataChanged>([this, holds = setup.asLongAs](const DataChanged&) {
                if (!holds())
                    close();
            });
    }

    [[nodiscard]] const std::string& text() const { return text_; }

private:
    // The box is still to be seen for a moment, but takes no more taps.
    void leave(std::optional<Choice> choice)
    {
        hideLayer(*this, *box(), [this] { close(); });
        if (const auto answer = std::exchange(answer_, nullptr); answer && choice)
            handleTapOn(asker_, [&] { answer(*choice); });
    }

    const std::string text_;
    OnAnswer answer_;
    const Weak<Node> asker_ = tappedWidget(); // what it led to locks that button, not ours
};

// A question that is asked again takes its own place.
Screen& showBox(std::string_view layout, std::string_view text, OnAnswer answer,
                const DialogSetup& setup = {})
{
    for (Screen* const screen : openScreens())
        if (const auto* const box = dynamic_cast<const MessageBox*>(screen); box && box->text() == text)
            screen->close();
    return showScreen(std::make_unique<MessageBox>(layout, text, std::move(answer), setup));
}

OnAnswer onYes(std::function<void()> then)
{
    return [then = std::move(then)](Choice choice) {
        if (choice == Choice::Ok)
            then();
    };
}

} // namespace

Screen& showMessageDialog(std::string_view text, OnAnswer answer, const DialogSetup& setup)
{
    return showBox("MessageBox", text, std::move(answer), setup);
}

Screen& confirm(std::string_view text, std::function<void()> then, AsLongAs asLongAs)
{
    return showMessageDialog(text, onYes(std::move(then)), {.asLongAs = std::move(asLongAs)});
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

Screen& removeStrongHoldDialog(std::string_view text, std::function<void()> then)
{
    const std::string cancel = tr("TID_COMMON_CANCEL");
    return showBox("MessageBox_StrongHold", text, onYes(std::move(then)), {.cancel = cancel});
}

Screen& removeAllianceTechCoolDownDialog(std::string_view text, std::function<void()> then, AsLongAs asLongAs)
{
    return showBox("MessageBox_AllianceTechCoolDown", text, onYes(std::move(then)),
                   {.asLongAs = std::move(asLongAs)});
}

Screen* confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then, AsLongAs asLongAs,
                        Spending kind)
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
    return &showBox(layout, question, onYes(std::move(then)), {.asLongAs = std::move(asLongAs)});
}

Screen* confirmPrice(const PriceNow& price, std::function<void()> then)
{
    const std::optional<std::int64_t> first = price();
    Screen* const box = confirmDiamonds(first, std::move(then), [price] { return price().has_value(); });
    if (box)
        box->on<DataChanged>([box, price, asked = first](const DataChanged&) mutable {
            const std::optional<std::int64_t> now = price();
            if (now <= asked)
                return;
            asked = now;
            Form(static_cast<Node&>(*box)).setText("msg", tr("MSGBOX_DIAMOND_SPEND_WARNING", *now));
            box->lock(TO_READ_THE_PRICE);
        });
    return box;
}

Screen& showMessageDialogSelectNum(int highest, std::function<void(int)> then, const DialogSetup& setup)
{
    const auto chosen = std::make_shared<int>(1);
    Screen& box = showBox("MessageBoxSelctNum", tr("MESSAGEBOX_HOW_MANY"),
                          onYes([chosen, then = std::move(then)] { then(*chosen); }), setup);
    showCountPicker(box, {.lowest = 1, .highest = highest, .value = 1},
                    [chosen](int number) { *chosen = number; });
    return box;
}
