// How things look, by the names that layouts use: `res/layout/styles/` says what "window", "gold" or "num
// bad" is.
#pragma once

#include "engine/draw/fonts.hpp"

#include <string>
#include <string_view>

// The ground of a panel or a button.
struct Style
{
    std::string picture;
    std::string pressed; // without one the picture itself gets darker
    std::string dimmed;  // without one it turns grey
    std::string chosen;  // of a tab
    std::string even;    // the look of every second row
    std::string filling; // of a bar's trough, `margin` inside of it and not seen below the width `least`
    float margin = 0;
    float least = 0;
    Colour colour{0, 0, 0, 0}; // plain colour where there is no picture
    float pressDepth = 0;      // how far the contents go down with a press
    std::string text;          // how the caption looks
    std::string dimmedText;
    float textDrop = 0; // how far below the middle it stands, to look right on this ground
};

// nullptr for a name that nobody has defined; that is logged once.
[[nodiscard]] const Style* findStyle(std::string_view name);
// A kind of text with colour words behind it: "num bad". An unknown word is logged once and changes nothing.
[[nodiscard]] TextStyle textLook(std::string_view words);
