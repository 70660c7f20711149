// Colours that carry a meaning. They are bright: for marks on maps, for particles, and for texts on a dark
// ground. A text on paper takes a colour of the style sheet, such as "good" or "bad".
#pragma once

#include "engine/base/colour.hpp"

#include <optional>

inline constexpr Colour COLOR_GRAY = Colour::hex(0x7F7F7F);
inline constexpr Colour COLOR_RED = Colour::hex(0xFF0000);
inline constexpr Colour COLOR_GREEN = Colour::hex(0x00FF00);
inline constexpr Colour COLOR_ORANGE = Colour::hex(0xFFA500);
inline constexpr Colour COLOR_WHITE = Colour::hex(0xFFFFFF);
inline constexpr Colour COLOR_YELLOW = Colour::hex(0xFFFF00);
inline constexpr Colour COLOR_LIGHT_BLUE = Colour::hex(0x1E90FF);
inline constexpr Colour COLOR_EXPED_GREEN = Colour::hex(0x46A739);
inline constexpr Colour COLOR_BLUE = Colour::hex(0x1E72FF);
inline constexpr Colour COLOR_ZISE = Colour::hex(0x800080);
inline constexpr Colour COLOR_PURPLE = Colour::hex(0x800080);
inline constexpr Colour COLOR_CYAN = Colour::hex(0x44E3ED);
inline constexpr Colour COLOR_PIKE = Colour::hex(0xFFC0CB);
inline constexpr Colour COLOR_BROWN = Colour::hex(0x8B6914);

// Of an item's quality, 1 to 7, in step with its frame; none for another.
[[nodiscard]] std::optional<Colour> isTextColor(int quality);
// Of an alliance by its `FortColour`; white for none.
[[nodiscard]] Colour returnColor(int fortColour);
