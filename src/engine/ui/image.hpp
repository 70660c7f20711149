// Pictures and texts of a layout.
#pragma once

#include "engine/draw/label.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/ui/widget.hpp"

// Its children are placed like those of a panel.
class Image : public WidgetOf<Sprite>
{
public:
    Image() = default;
    using WidgetOf::WidgetOf;
    void fit(std::optional<float> width, std::optional<float> height) override;

protected:
    Image(const Image&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Image(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onResize() override;
};

class Text : public WidgetOf<Label>
{
public:
    Text() = default;
    explicit Text(std::string_view text, std::string_view look = "text");

    // By the names of the style file: "num", or "num bad" with a colour word.
    void setLook(std::string_view words);
    // Only the colour: "good", "bad", …
    void setColourName(std::string_view word);

    void fit(std::optional<float> width, std::optional<float> height) override;

protected:
    Text(const Text&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Text(*this)); }

private:
    std::string look_ = "text";
};
