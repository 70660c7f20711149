#pragma once

#include "artpack/image.hpp"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// One file that is drawn, and how: a line of a list of sheets, for each file that it matches.
struct Source
{
    std::filesystem::path file;
    std::string name;         // of the picture; of its first part, where the file holds many
    float scale = 1;          // pixels for one unit
    int tiles = 0;            // cut into so many columns and rows, numbered from 1
    bool mask = false;        // taps hit only what is drawn
    bool whole = false;       // keeps its clear rims
    std::string layer;        // only this group of the drawing
    std::optional<Rect> crop; // only this part, in units
};

// Pictures that are needed together and share textures.
struct Sheet
{
    std::string name;
    bool opaque = false;  // stored as JPEG
    bool single = false;  // a texture for each picture
    std::string settings; // its names and options: part of what the result depends on
    std::vector<Source> sources;
};

struct Plan
{
    std::vector<Sheet> sheets;
    std::vector<std::filesystem::path> copies; // files that go beside the textures as they are
};

// Reads the lists in `art`/sheets, which res/art/README.md explains, and finds their files in the given
// folders.
[[nodiscard]] Plan readPlan(const std::filesystem::path& art,
                            const std::vector<std::filesystem::path>& folders);

[[nodiscard]] std::string readFile(const std::filesystem::path& file);
