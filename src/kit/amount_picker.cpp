#include "kit/amount_picker.hpp"

#include "data/number_text.hpp"
#include "kit/pieces.hpp"

ChooseAmountView::ChooseAmountView(const AmountStyle& style) : Screen("treatDisabled", {.popIn = "bg"})
{
    const auto [lowest, highest] = std::minmax(style.minValue, style.maxValue);
    setText("name", style.strTitle);
    setText("Text_tips", style.strDescribe);
    if (!style.strConfirm.empty())
        setText("btn_ok", style.strConfirm);
    setText("Text_maxWorker", concat('/', numberText(highest)));
    showAmountSlider(*this, {.lowest = lowest, .highest = highest, .value = lowest, .step = style.addStep},
                     [this](int amount) {
                         amount_ = amount;
                         setText("maxfarmer_curNum", amount);
                     });
    onClick("btn_ok", [this, confirm = style.confirmCallback] {
        if (confirm)
            confirm(amount_);
        close();
    });
}
