#pragma once

#include "artpack/plan.hpp"

#include <string>
#include <vector>

// Says which artpack and which librsvg draw here: others may draw the same sources differently.
[[nodiscard]] std::string drawingVersion();

// The pictures of one source: one, or many if it is cut into tiles or is a table of icons.
[[nodiscard]] std::vector<Picture> drawSource(const Source& source);

// Icons are Noto Color Emoji, one a line of a table; the head of icons.txt explains it.
[[nodiscard]] std::vector<Picture> drawIcons(const std::filesystem::path& table);

struct Drawing
{
    Image image; // empty if the file has no size of its own: then it only lends colours and shapes to others
    int width = 0, height = 0; // in units
};

// A drawing, or the part of it that `crop` names, at this many pixels a unit.
[[nodiscard]] Drawing drawSvg(const std::filesystem::path& file, float scale, const std::string& style = {},
                              const std::optional<Rect>& crop = {});
