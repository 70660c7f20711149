// What all armatures of one kind share: the parts of a figure and its movements, read from `art/NAME.json`.
//
//   {"parts": {"hand": [x, y, width, height, ox, oy], "glow": "ui/selected"},
//    "moves": {"idle1": {"at": [0, 400, 800], "slots": [["hand", key, key, key], …],
//                        "once": true}}}
//
// A part is a rectangle in the picture `figure/NAME`, with its own origin in it, or any picture, about its
// middle. A movement has its times in milliseconds, and places its slots in drawing order. A key is [x, y,
// turn, width, height, skew, clearness]; what is left out is 0, 0, 0, 1, 1, 0, 1. Angles are degrees
// clockwise, and y runs down. A slot with one key stands still.
#pragma once

#include "engine/draw/textures.hpp"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct Figure
{
    struct Part
    {
        std::string name;
        const Picture* picture = nullptr;
        Rect where; // about the part's origin, y upwards
        Rect uv;
    };
    struct Key
    {
        float x = 0, y = 0, turn = 0, width = 1, height = 1, skew = 0, clearness = 1;

        [[nodiscard]] Transform transform() const;
        [[nodiscard]] static Key between(const Key& a, const Key& b, float share);
    };
    struct Slot
    {
        std::size_t part = 0;
        std::vector<Key> keys;
        Transform still; // of a slot with one key
    };
    struct Movement
    {
        std::string name;
        std::vector<float> times;
        std::vector<Slot> slots;
        bool once = false;

        [[nodiscard]] float length() const { return times.back(); }
        // Between which keys a moment lies, and how far on.
        [[nodiscard]] std::pair<std::size_t, float> moment(float time) const;
    };

    std::vector<Part> parts;
    std::vector<Movement> movements;
    float reach = 0; // how far any pose goes from the origin

    [[nodiscard]] const Movement* find(std::string_view movement) const;
    [[nodiscard]] std::optional<std::size_t> partIndex(std::string_view part) const;
};

// One copy for all. An empty figure for a name that has no file; that is logged once.
[[nodiscard]] std::shared_ptr<const Figure> loadFigure(std::string_view name);
[[nodiscard]] bool hasFigure(std::string_view name);
[[nodiscard]] std::vector<std::string> figureNames();
// Frees the figures that nobody shows.
void dropUnusedFigures();
