#include "kit/fraction.hpp"

#include "engine/base/text.hpp"
#include "kit/number_text.hpp"

#include <algorithm>
#include <cmath>

std::string fraction(std::int64_t part, std::int64_t whole)
{
    return concat(numberText(part), '/', numberText(whole));
}

float percentOf(double part, double whole)
{
    return whole > 0 ? float(std::min(100 * part / whole, 100.0)) : 0;
}

std::string percentText(float percent)
{
    const std::int64_t hundredths = std::llround(percent * 100);
    return concat(hundredths / 100, '.', hundredths / 10 % 10, hundredths % 10, '%');
}
