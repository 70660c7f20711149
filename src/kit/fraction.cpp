#include "kit/fraction.hpp"

#include "data/number_text.hpp"
#include "engine/base/text.hpp"

#include <algorithm>
#include <cmath>

std::string fraction(std::int64_t part, std::int64_t whole)
{
    return concat(numberText(part), '/', numberText(whole));
}

float percentOf(std::int64_t part, std::int64_t whole)
{
    return whole > 0 ? float(std::min(100 * double(part) / double(whole), 100.0)) : 0;
}
