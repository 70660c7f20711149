// Where a layout puts a node in its parent, for any size that the parent may get.
#pragma once

#include "engine/base/geometry.hpp"

#include <memory>
#include <optional>

// Units plus a share of the parent's length: "50%+8" is {0.5, 8}.
struct Length
{
    float share = 0;
    float units = 0;

    [[nodiscard]] constexpr float of(float whole) const { return share * whole + units; }
};

// One direction. `near` is the distance from the left or lower edge, `far` from the right or upper one.
struct AxisPlacement
{
    std::optional<Length> near;
    std::optional<Length> far;
    std::optional<Length> centre; // from the parent's centre, right and up
    std::optional<Length> size;
    bool fills = false; // without a size of its own it is as large as the parent

    struct Span
    {
        float start;
        float length;
    };
    [[nodiscard]] Span in(float whole, float ownLength) const;
    // This one, and where it says nothing about place or size, the other.
    [[nodiscard]] AxisPlacement over(const AxisPlacement& other) const;
    [[nodiscard]] bool fixed() const { return size && size->share == 0 && !(near && far); }
    // The length that the layout asks for, if it does.
    [[nodiscard]] std::optional<float> length(float whole) const;
};

struct Placement
{
    AxisPlacement across;
    AxisPlacement up;
    float grow = 0;       // its part of what a row or column has left
    bool overPad = false; // counts from the parent's real edges: titles and close buttons
    bool covers = false;  // grows with all that it holds until no edge of the parent is left free
    bool skipped = false; // a template: takes no room
};
// Always as large as the parent.
[[nodiscard]] std::shared_ptr<const Placement> fillsParent();

struct Edges
{
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    [[nodiscard]] constexpr Rect inside(Size size) const
    {
        return {left, bottom, std::max(0.f, size.width - left - right),
                std::max(0.f, size.height - top - bottom)};
    }
    friend constexpr bool operator==(const Edges&, const Edges&) = default;
};
