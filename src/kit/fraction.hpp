// A part of a whole, for a text and for a bar.
#pragma once

#include <cstdint>
#include <string>

[[nodiscard]] std::string fraction(std::int64_t part, std::int64_t whole); // "1,200/5,000"
// 0 of a whole that is none.
[[nodiscard]] float percentOf(std::int64_t part, std::int64_t whole);
