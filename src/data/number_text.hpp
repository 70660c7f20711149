// Amounts and shares as the player's language writes them. Screens have more forms in kit/number_text.hpp.
#pragma once

#include <cstdint>
#include <string>

[[nodiscard]] std::string numberText(std::int64_t number); // "12,500"; in German "12.500"
[[nodiscard]] std::string percentText(double percent);     // "7%"; in German "7 %", in Turkish "%7"
