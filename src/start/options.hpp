// What the game is started with.
#pragma once

#include "engine/base/geometry.hpp"

#include <filesystem>
#include <optional>
#include <span>
#include <string>

struct Options
{
    bool help = false;
    bool version = false;
    bool fullscreen = false;
    bool headless = false;
    bool drive = false;
    bool gallery = false;
    bool anew = false;
    std::optional<Size> window;
    std::filesystem::path shot;
    std::filesystem::path data; // empty: the platform's own place
    std::string login;          // empty: the realm inside the game
    std::string preset;
    std::string profile;
    std::string language;
    std::string layout;
};

// Nothing where the arguments make no sense; `problem` then says so in one line.
[[nodiscard]] std::optional<Options> readOptions(std::span<const char* const> arguments,
                                                 std::string& problem);
[[nodiscard]] std::string optionsHelp();
