// Ids as types of their own: a plot can't be taken for a soldier, and an id of a table row finds its row.
#pragma once

#include <compare>
#include <cstdint>

template<class Thing>
class Id
{
public:
    constexpr Id() = default; // names nothing
    constexpr explicit Id(std::int64_t number) : number_(number) {}

    [[nodiscard]] constexpr std::int64_t number() const { return number_; }
    [[nodiscard]] constexpr explicit operator bool() const { return number_ != 0; }
    friend constexpr auto operator<=>(Id, Id) = default;

private:
    std::int64_t number_ = 0;
};
