// What a task, an achievement or an offer asks for, as "kind:first|second".
#pragma once

#include "data/ids.hpp"

#include <cstdint>
#include <string_view>
#include <vector>

// It refers to the text that it was made of.
struct Goal
{
    explicit Goal(std::string_view text);
    [[nodiscard]] std::string_view word(std::size_t part) const; // empty if there is none
    [[nodiscard]] std::int64_t number(std::size_t part, std::int64_t otherwise) const;
    // Of the last part "COUNTRY,NUMBER" for that country; 0 without one.
    [[nodiscard]] std::int64_t numberFor(CountryId country) const;
    // "tradeArmy:TYPE|ID|ID…" has one for each country. None means any.
    [[nodiscard]] SoldierId soldierFor(CountryId country) const;
    // "carriageCollect:ANY|FOOD|WOOD|STONE|GOLD" has a count for each: the place of the first above 0.
    [[nodiscard]] int carriageKind() const;

    std::string_view kind;
    std::vector<std::string_view> parts;
};
