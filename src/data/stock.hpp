// An amount of each of the four resources: what a lord owns, what a building costs.
#pragma once

#include <cstdint>

struct Stock
{
    std::int64_t food = 0;
    std::int64_t wood = 0;
    std::int64_t stone = 0;
    std::int64_t gold = 0;

    constexpr Stock& operator+=(const Stock& o)
    {
        return *this = {food + o.food, wood + o.wood, stone + o.stone, gold + o.gold};
    }
    constexpr Stock& operator-=(const Stock& o) { return *this += o * -1; }
    friend constexpr Stock operator+(Stock a, const Stock& b) { return a += b; }
    friend constexpr Stock operator-(Stock a, const Stock& b) { return a -= b; }
    friend constexpr Stock operator*(const Stock& s, std::int64_t k)
    {
        return {s.food * k, s.wood * k, s.stone * k, s.gold * k};
    }
    friend constexpr bool operator==(const Stock&, const Stock&) = default;

    // Whether this is enough to pay `price`.
    [[nodiscard]] constexpr bool covers(const Stock& price) const
    {
        return food >= price.food && wood >= price.wood && stone >= price.stone && gold >= price.gold;
    }
};
