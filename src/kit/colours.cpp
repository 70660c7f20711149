#include "kit/colours.hpp"

#include "data/fort_colour.hpp"

#include <array>
#include <span>

static std::optional<Colour> countedFromOne(std::span<const Colour> colours, int number)
{
    const bool known = number >= 1 && number <= int(colours.size());
    return known ? std::optional(colours[std::size_t(number - 1)]) : std::nullopt;
}

std::optional<Colour> isTextColor(int quality)
{
    static constexpr std::array COLOURS{COLOR_WHITE, COLOR_GREEN,  COLOR_GREEN, COLOR_BLUE,
                                        COLOR_ZISE,  COLOR_ORANGE, COLOR_RED};
    return countedFromOne(COLOURS, quality);
}

Colour returnColor(int fortColour)
{
    static constexpr std::array<Colour, ALLOCCFORT_BROWN> COLOURS{
        COLOR_BLUE,  COLOR_RED,  COLOR_CYAN, COLOR_PURPLE,     COLOR_YELLOW,      COLOR_ORANGE,
        COLOR_GREEN, COLOR_PIKE, COLOR_GRAY, COLOR_LIGHT_BLUE, COLOR_EXPED_GREEN, COLOR_BROWN};
    return countedFromOne(COLOURS, fortColour).value_or(COLOR_WHITE);
}
