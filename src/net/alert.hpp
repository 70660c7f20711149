// How a refusal is shown: the `alertType` of its message.
#pragma once

enum class Alert
{
    Dialog = 1,
    RedTip = 2,
    WhiteTip = 3
};
