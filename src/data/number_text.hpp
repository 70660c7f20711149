// An amount as the player's language writes it. Screens have more forms of it in kit/number_text.hpp.
#pragma once

#include <cstdint>
#include <string>

[[nodiscard]] std::string numberText(std::int64_t number); // "12,500"; in German "12.500"
