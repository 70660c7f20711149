// Plain colour: a rectangle, for dimming what lies behind, and straight lines.
#pragma once

#include "engine/scene/node.hpp"

#include <vector>

class ColourBox : public Node
{
public:
    explicit ColourBox(Colour colour, Size size = {}) : colour_(colour)
    {
        setPaints(true);
        setSize(size);
    }
    void setColour(Colour colour) { colour_ = colour; }
    [[nodiscard]] Colour colour() const { return colour_; }

protected:
    ColourBox(const ColourBox&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new ColourBox(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    Colour colour_;
};

// Straight lines between points in the node's own space. The node's size grows to hold them.
class Lines : public Node
{
public:
    explicit Lines(Colour colour, float thickness = 2) : colour_(colour), thickness_(thickness)
    {
        setPaints(true, thickness);
    }
    void add(Vec2 from, Vec2 to);
    void clear();

protected:
    Lines(const Lines&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Lines(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    struct Line
    {
        Vec2 from, to;
    };
    Colour colour_;
    float thickness_;
    std::vector<Line> lines_;
};
