// Asks for an amount between two bounds, with a title and a few words about it.
//
//     openChild<ChooseAmountView>(AmountStyle{.strTitle = item.name,
//                                             .strDescribe = tr("HOW_OFTEN"),
//                                             .maxValue = timesLeft,
//                                             .confirmCallback = [this](int times) { exchange(times); }});
//
// A tap beside it closes it without an answer. Inside a screen of your own: showAmountSlider of pieces.hpp.
#pragma once

#include "kit/screen.hpp"

struct AmountStyle
{
    std::string strTitle{};
    std::string strDescribe{};
    std::string strConfirm{}; // by default "OK"
    int minValue = 1;         // where it begins
    int maxValue = 1;
    int addStep = 1; // of minus and plus
    std::function<void(int)> confirmCallback{};
};

class ChooseAmountView : public Screen
{
public:
    explicit ChooseAmountView(const AmountStyle& style);

private:
    int amount_ = 0;
};
