/*
 * Finds the texts of a screen that can't be read and describes each problem in a line. collect()
 * walks the tree in the order of drawing and sorts what is visible into texts, covers and scroll
 * views. check() compares these with each other and with the stage, then calls itself for the
 * content of each scroll view with fresh lists. Problems from all depths end up in the one vector
 * that illegibleTexts() hands down.
 */
#include "tests/gallery/legibility.hpp"

#include "engine/base/text.hpp"

#include <span>

namespace {

constexpr float TOLERANCE = 3; // glyphs leave some air above and below
constexpr float READABLE = 14; // size of letters, but for what is small by its style
constexpr float BAR = 16;      // at the right edge of what scrolls

struct ShownText
{
    const Label* label;
    Rect place;
    std::size_t coversBeneath; // how many of them were drawn before it
};

struct Parts
{
    std::vector<ShownText> texts{};
    std::vector<const Node*> covers{}; // which hide what is drawn before them
    std::vector<const ScrollView*> scrolls{};
};

// Stops at what scrolls, whose contents may lie outside of its view.
void collect(const Node& node, Parts& parts)
{
    // What is hidden takes its whole branch along.
    if (!node.visible())
        return;
    if (const auto* const scroll = dynamic_cast<const ScrollView*>(&node))
        return parts.scrolls.push_back(scroll);
    // The number of covers so far marks where in that list those begin that are drawn later and
    // can hide this text.
    if (const auto* const label = dynamic_cast<const Label*>(&node); label && !label->text().empty())
        parts.texts.push_back({label, label->toStage().bounds(label->textBounds()), parts.covers.size()});
    if (dynamic_cast<const Bar*>(&node) || dynamic_cast<const TextInput*>(&node))
        parts.covers.push_back(&node);
    for (const NodePtr& child : node.children())
        collect(*child, parts);
}

// Both ways have to overlap, by more than 3 across and more than 6 in height. A text 30 high at y
// 0 and one at y 25 share 5 and pass; at y 23 they share 7 and count.
bool overlap(const Rect& a, const Rect& b)
{
    return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x) > TOLERANCE &&
           std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y) > 2 * TOLERANCE;
}

bool isOff(const Rect& place, Size stage)
{
    return place.x < -TOLERANCE || place.y < -TOLERANCE || place.x + place.width > stage.width + TOLERANCE ||
           place.y + place.height > stage.height + TOLERANCE;
}

// By how much the widest row reaches under the scroll bar.
float underTheBar(const ScrollView& scroll)
{
    float most = 0;
    if (!scroll.scrollBar() || scroll.direction() != Direction::Vertical || scroll.furthest().y < 1)
        return most;
    const auto rightOf = [](const Node& node) {
        const Rect place = node.boundsOnStage();
        return place.x + place.width;
    };
    // The bar takes 16 at the right edge. If the view ends at 500, a row that ends at 490 reaches
    // 6 under it, and one that ends at 480 comes to -4, which max() leaves at 0.
    for (const NodePtr& row : scroll.content().children())
        if (row->visible())
            most = std::max(most, rightOf(*row) - rightOf(scroll) + BAR);
    return most;
}

// Without a stage nothing counts as off the screen, since rows may lie outside of the view. Looks
// at the children only, not at the part's own text or visibility.
void check(const Node& part, std::optional<Size> stage, std::vector<std::string>& problems)
{
    Parts parts;
    for (const NodePtr& child : part.children())
        collect(*child, parts);
    const std::vector<ShownText>& texts = parts.texts;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        const auto& [label, place, coversBeneath] = texts[i];
        const std::string text = concat('"', label->text(), '"');
        if (stage && isOff(place, *stage))
            problems.push_back(text + " is off the screen");
        if (!label->isWhole())
            problems.push_back(text + " is cut off");
        // A small style lowers the limit to two thirds of its size: at 18 letters may shrink to
        // 12, at 30 only to 14.
        if (label->shownSize() < std::min(READABLE, label->style().size * 2 / 3))
            problems.push_back(concat(text, " has shrunk to ", plainNumber(label->shownSize())));
        // Starts behind i, so that each pair is reported once, by the text drawn first.
        for (std::size_t other = i + 1; other < texts.size(); ++other)
            if (overlap(place, texts[other].place))
                problems.push_back(concat(text, " lies on \"", texts[other].label->text(), '"'));
        for (const Node* const cover : std::span(parts.covers).subspan(coversBeneath))
            if (overlap(place, cover->boundsOnStage()))
                problems.push_back(concat(text, " reaches under ", cover->name()));
    }
    for (const ScrollView* const scroll : parts.scrolls) {
        if (const float depth = underTheBar(*scroll); depth > 1)
            problems.push_back(
                concat("rows of ", scroll->name(), " reach under their scroll bar by ", plainNumber(depth)));
        check(scroll->content(), {}, problems);
    }
}

} // namespace

std::vector<std::string> illegibleTexts(const Node& screen, Size stage)
{
    std::vector<std::string> problems;
    check(screen, stage, problems);
    return problems;
}
