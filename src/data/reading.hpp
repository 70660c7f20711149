// Values of a server's message, each read in one way. They come from outside: what is missing or makes no
// sense leaves a field of the record as it was.
#pragma once

#include "data/end_time.hpp"
#include "data/stock.hpp"
#include "engine/base/json.hpp"
#include "net/ids.hpp"

#include <concepts>
#include <utility>

// Lies on no map.
inline constexpr Tile NO_TILE{-1, -1};

// NO_TILE without both, and beyond the four digits that the number of a tile has for each.
[[nodiscard]] inline Tile readTile(const Json& x, const Json& y)
{
    const auto fits = [](std::int64_t number) { return number >= 0 && number < 10'000; };
    const std::int64_t column = x.toInt(-1), row = y.toInt(-1);
    return fits(column) && fits(row) ? Tile{int(column), int(row)} : NO_TILE;
}
[[nodiscard]] inline Tile readTile(const Json& place) // {"x": 12, "y": 34}
{
    return readTile(place["x"], place["y"]);
}

// Servers send what is left of a time, some in milliseconds and some in seconds.
[[nodiscard]] inline EndTime endInMillis(const Json& left, const Clock& clock)
{
    return {clock, Millis(left.toInt())};
}
[[nodiscard]] inline EndTime endInSeconds(const Json& left, const Clock& clock)
{
    return {clock, std::chrono::seconds(left.toInt())};
}
// For what may go on for ever: -1 and a missing time are no end.
[[nodiscard]] inline std::optional<EndTime> endIfAny(const Json& left, const Clock& clock)
{
    return left.toInt(-1) == -1 ? std::nullopt : std::optional(endInMillis(left, clock));
}

template<std::integral Number = std::int64_t>
[[nodiscard]] std::optional<Number> numberIn(const Json& value)
{
    return value.exists() ? std::optional(Number(value.toInt())) : std::nullopt;
}

template<std::integral Number>
void take(const Json& value, Number& field)
{
    const std::int64_t number = value.toInt(field);
    if (std::in_range<Number>(number))
        field = Number(number);
}
template<class Thing>
void take(const Json& value, Id<Thing>& field)
{
    field = Id<Thing>(value.toInt(field.number()));
}
inline void take(const Json& value, bool& field)
{
    field = value.toBool(field);
}
inline void take(const Json& value, double& field)
{
    field = value.toNumber(field);
}
inline void take(const Json& value, std::string& field)
{
    field = value.toText(field);
}
// The four resources, each a member of its own.
inline void take(const Json& record, Stock& stock)
{
    take(record["food"], stock.food);
    take(record["wood"], stock.wood);
    take(record["stone"], stock.stone);
    take(record["gold"], stock.gold);
}

// For lists that come whole and take the place of the known one.
[[nodiscard]] inline bool isList(const Json& value)
{
    return value.isArray() || value.isObject();
}
