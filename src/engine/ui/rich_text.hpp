// Text of several colours and sizes with pictures and nodes in its lines. It is a list of typed runs, so a
// text that a player wrote is shown as it stands, whatever it contains.
#pragma once

#include "engine/ui/panel.hpp"

// One run. Several make a text: {rich::text("You won "), rich::text("120", "num good"),
// rich::picture("icon/food", 26)}
struct RichRun
{
    enum class Kind
    {
        Text,
        Node,
        Break
    };
    Kind kind = Kind::Text;
    std::string text{};
    TextStyle style{};
    std::shared_ptr<NodePtr> node{}; // moves into the text that shows it
    std::function<void()> tap{};
};

namespace rich {
[[nodiscard]] RichRun text(std::string_view text, std::string_view look = "text");
[[nodiscard]] RichRun text(std::string_view text, const TextStyle& style);
[[nodiscard]] RichRun picture(std::string_view name, float height = 0); // 0: its own
[[nodiscard]] RichRun node(NodePtr node);                               // an item cell, an armature …
[[nodiscard]] RichRun lineBreak();
// The same run, but it can be tapped. Taps leave lists beneath free to scroll.
[[nodiscard]] RichRun link(RichRun run, std::function<void()> tap);
} // namespace rich

class RichText : public Panel
{
public:
    RichText() = default;

    // As wide as the layout says, or as the text needs; its size is right at once.
    void show(std::vector<RichRun> runs);
    void setWrapWidth(float width); // 0: only breaks end a line
    void setCentred(bool centred);
    void setLineGap(float gap);

    void fit(std::optional<float> width, std::optional<float> height) override;

protected:
    RichText(const RichText& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new RichText(*this)); }

private:
    class Lines;
    void build();
    void addText(const RichRun& run, Lines& lines);

    std::vector<RichRun> runs_;
    float wrapWidth_ = 0;
    float boxHeight_ = 0;
    float lineGap_ = 4;
    bool centred_ = false;
};
