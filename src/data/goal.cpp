/*
 * Splits a goal into its kind and parts once, then reads the parts on demand:
 * "upBuilding:center|10" has the kind upBuilding and the parts center and 10.
 */
#include "data/goal.hpp"

#include "engine/base/text.hpp"

#include <algorithm>

Goal::Goal(std::string_view text) : kind(text.substr(0, text.find(':')))
{
    // Without a colon all is kind; going on would call `substr` past the end, which throws.
    if (kind.size() == text.size())
        return;
    const std::string_view rest = text.substr(kind.size() + 1);
    parts = split(rest.substr(0, rest.find(':')), '|');
}

std::string_view Goal::word(std::size_t part) const
{
    return part < parts.size() ? parts[part] : std::string_view();
}

std::int64_t Goal::number(std::size_t part, std::int64_t otherwise) const
{
    return parseInt(word(part)).value_or(otherwise);
}

std::int64_t Goal::numberFor(CountryId country) const
{
    // The comma keeps country 1 from matching "12,5"; the search from the back finds 9 for it in
    // "1,5|1,9".
    const std::string own = concat(country.number(), ',');
    const auto part = std::find_if(parts.rbegin(), parts.rend(),
                                   [&own](std::string_view one) { return one.starts_with(own); });
    return part == parts.rend() ? 0 : parseInt(part->substr(own.size())).value_or(0);
}

SoldierId Goal::soldierFor(CountryId country) const
{
    // Part 0 is the TYPE, so country 2 takes the third part.
    return SoldierId(number(std::size_t(country.number()), 0));
}

int Goal::carriageKind() const
{
    // Counts "0|0|5|0|0" give 2; if none is above 0, the answer is 0, the place of ANY.
    for (std::size_t part = 0; part < parts.size(); ++part)
        if (number(part, 0) > 0)
            return int(part);
    return 0;
}
