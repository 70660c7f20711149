// A text as a node. Without a box the node is as large as its text. In a box (also given by `setSize`) it
// wraps, is aligned, and can shrink or end in "…" where there is no room.
#pragma once

#include "engine/draw/fonts.hpp"
#include "engine/draw/text_block.hpp"
#include "engine/scene/node.hpp"

#include <string>

enum class Align : std::uint8_t
{
    Start, // left or top
    Middle,
    End // right or bottom
};

class Label : public Node
{
public:
    Label() : Label("") {}
    explicit Label(std::string_view text, const TextStyle& style = {});

    void setText(std::string_view text);
    [[nodiscard]] const std::string& text() const { return text_; }
    void setStyle(const TextStyle& style);
    [[nodiscard]] const TextStyle& style() const { return style_; }
    void setColour(Colour colour) { style_.colour = colour; }

    // 0 in width or height: as much as the text needs there.
    void setBox(Size box);
    // As far as a text goes that has no box in width, before it wraps; 0: for ever.
    void setWidest(float width);
    void setAlign(Align across, Align down = Align::Middle);
    void setWrap(Wrap wrap);
    void setMaxLines(int lines);
    // Text that does not fit its box is set smaller, down to this size; 0 switches that off.
    void setSmallestSize(float size);
    // A red line through it, as through an old price.
    void setStruck(bool struck) { struck_ = struck; }

    // The size of its letters as shown, and whether it stands there to its last word and within its box.
    [[nodiscard]] float shownSize() const;
    [[nodiscard]] bool isWhole() const;
    // The room that the text itself takes, and where in the node it stands.
    [[nodiscard]] Size textSize() const;
    [[nodiscard]] Rect textBounds() const;

protected:
    Label(const Label&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Label(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onResize() override;

private:
    // The text is laid out when somebody asks for it. A side without a box follows the text at once, since
    // others read the node's size.
    void changed();
    void layOut() const;
    void place(const TextStyle& style, float width) const;
    void balance(const TextStyle& style) const;
    [[nodiscard]] bool fits() const;
    void strike(Canvas& canvas, const Transform& place, Colour colour) const;
    [[nodiscard]] float room() const { return box_.width > 0 ? box_.width : widest_; }

    std::string text_;
    TextStyle style_;
    Size box_;
    float widest_ = 0;
    Align across_ = Align::Start;
    Align down_ = Align::Middle;
    Wrap wrap_ = Wrap::Words;
    int maxLines_ = 0;
    float smallestSize_ = 0;
    bool struck_ = false;
    bool resizing_ = false;
    mutable bool stale_ = true;
    mutable float shownSize_ = 0;
    mutable TextBlock block_;
};
