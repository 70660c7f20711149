#include "engine/ui/rich_text.hpp"

#include "engine/base/text.hpp"
#include "engine/ui/image.hpp"

#include <utility>

namespace rich {

RichRun text(std::string_view text, std::string_view look)
{
    return rich::text(text, textLook(look));
}

RichRun text(std::string_view text, const TextStyle& style)
{
    return {.text = std::string(text), .style = style};
}

RichRun picture(std::string_view name, float height)
{
    auto image = std::make_unique<Image>(name);
    if (const Size own = image->size(); height > 0 && own.height > 0)
        image->setSize({own.width * height / own.height, height});
    return node(std::move(image));
}

RichRun node(NodePtr node)
{
    return {.kind = RichRun::Kind::Node, .node = std::make_shared<NodePtr>(std::move(node))};
}

RichRun lineBreak()
{
    return {.kind = RichRun::Kind::Break};
}

RichRun link(RichRun run, std::function<void()> tap)
{
    run.tap = std::move(tap);
    return run;
}

} // namespace rich

// Collects what stands in a line until it is full, and then knows how high it is.
class RichText::Lines
{
public:
    Lines(float width, float gap) : width_(width), gap_(gap) {}

    [[nodiscard]] float left() const { return std::max(0.f, width_ - x_); }
    [[nodiscard]] bool lineEmpty() const { return x_ == 0; }

    void add(Node& node, float advance, float height)
    {
        pieces_.push_back({&node, x_, top_, height});
        x_ += advance;
        lineHeight_ = std::max(lineHeight_, height);
        widest_ = std::max(widest_, x_);
    }
    void next(float emptyHeight)
    {
        const float height = lineHeight_ > 0 ? lineHeight_ : emptyHeight;
        rows_.push_back({firstPiece_, pieces_.size(), x_, height});
        firstPiece_ = pieces_.size();
        top_ += height + gap_;
        x_ = lineHeight_ = 0;
    }
    [[nodiscard]] Size size() const { return {widest_, std::max(0.f, top_ - gap_)}; }

    // From the top of a box, each piece in the middle of its line's height.
    void place(Size box, bool centred) const
    {
        for (const Row& row : rows_) {
            const float indent = centred ? std::max(0.f, (box.width - row.width) / 2) : 0;
            for (std::size_t i = row.first; i < row.end; ++i) {
                const Piece& piece = pieces_[i];
                piece.node->setCorner(
                    {indent + piece.x, box.height - piece.top - (row.height + piece.height) / 2});
            }
        }
    }

private:
    struct Piece
    {
        Node* node;
        float x, top, height;
    };
    struct Row
    {
        std::size_t first, end;
        float width, height;
    };
    float width_;
    float gap_;
    std::vector<Piece> pieces_;
    std::vector<Row> rows_;
    std::size_t firstPiece_ = 0;
    float x_ = 0;
    float top_ = 0;
    float lineHeight_ = 0;
    float widest_ = 0;
};

RichText::RichText(const RichText& other)
    : Panel(other), runs_(other.runs_), wrapWidth_(other.wrapWidth_), boxHeight_(other.boxHeight_),
      lineGap_(other.lineGap_), centred_(other.centred_)
{
    for (RichRun& run : runs_)
        run.tap = nullptr;
}

void RichText::show(std::vector<RichRun> runs)
{
    removeChildren();
    runs_ = std::move(runs);
    for (std::size_t i = 0; i < runs_.size(); ++i) {
        RichRun& run = runs_[i];
        if (run.kind != RichRun::Kind::Node || !run.node || !*run.node)
            continue;
        Node& node = add(std::move(*run.node));
        node.setTag(int(i)); // a run finds its node by that, also in a copy of the text
        if (auto* const widget = node.asWidget(); widget && run.tap) {
            widget->onClick(run.tap);
            widget->setSwallowing(false);
        }
    }
    build();
}

void RichText::setWrapWidth(float width)
{
    wrapWidth_ = width;
    build();
}

void RichText::setCentred(bool centred)
{
    centred_ = centred;
    build();
}

void RichText::setLineGap(float gap)
{
    lineGap_ = gap;
    build();
}

void RichText::fit(std::optional<float> width, std::optional<float> height)
{
    // A width that the layout leaves open stays as code has set it.
    wrapWidth_ = width.value_or(wrapWidth_);
    boxHeight_ = height.value_or(0);
    build();
}

void RichText::build()
{
    std::vector<Node*> old;
    for (const NodePtr& child : children())
        if (child->tag() < 0)
            old.push_back(child.get());
    for (Node* const text : old)
        text->remove();

    Lines lines(wrapWidth_, lineGap_);
    float usualHeight = lineHeight(textLook("text"));
    for (std::size_t i = 0; i < runs_.size(); ++i) {
        const RichRun& run = runs_[i];
        if (run.kind == RichRun::Kind::Break) {
            lines.next(usualHeight);
        } else if (run.kind == RichRun::Kind::Text) {
            usualHeight = lineHeight(run.style);
            addText(run, lines);
        } else if (Node* const node = childByTag(int(i))) {
            const Size size = node->size();
            if (wrapWidth_ > 0 && size.width > lines.left() && !lines.lineEmpty())
                lines.next(usualHeight);
            lines.add(*node, size.width, size.height);
        }
    }
    if (!runs_.empty())
        lines.next(usualHeight);

    const Size needed = lines.size();
    const Size box{wrapWidth_ > 0 ? wrapWidth_ : needed.width, boxHeight_ > 0 ? boxHeight_ : needed.height};
    lines.place(box, centred_);
    setSize(box); // comes last: a list that hears of it may have the text built anew
}

// How wide the signs are that end what the run before said. They stay there, even beyond the line's end.
static float hangingWidth(const RichRun& run)
{
    constexpr std::u32string_view SIGNS = U"\u00A0,.;:!?)]»，。、；：！？）";
    constexpr int MOST = 3; // players type whole rows of them
    std::size_t end = 0;
    for (int i = 0; i < MOST && end < run.text.size(); ++i) {
        std::size_t next = end;
        if (SIGNS.find(nextCodePoint(run.text, next)) == SIGNS.npos)
            break;
        end = next;
    }
    return end == 0 ? 0 : measureText(run.text.substr(0, end), run.style).width;
}

void RichText::addText(const RichRun& run, Lines& lines)
{
    const float height = lineHeight(run.style);
    const float room = std::max(lines.left(), hangingWidth(run));
    bool first = true;
    for (const TextLine& line : breakText(run.text, run.style, {.width = wrapWidth_}, room)) {
        if (!std::exchange(first, false))
            lines.next(height);
        if (line.text.empty())
            continue;
        auto& label = make<Text>(line.text);
        label.setStyle(run.style);
        if (run.tap) {
            label.onClick(run.tap);
            label.setSwallowing(false);
        }
        lines.add(label, line.width, height);
    }
}
