// The value of a lord's property as players read it: "15%" for a share, else the number.
#pragma once

#include "data/config/lord.hpp"
#include "data/number_text.hpp"

[[nodiscard]] inline std::string propertyValueText(const LordInfoRow& property, double value)
{
    return property.isPercent ? percentText(value * 100) : decimalText(value);
}
