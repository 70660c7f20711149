// Every layout of the game, alone, as its author sees it: whatever is wrong with one stands here by its name.
#include "data/texts.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/widgets.hpp"
#include "gallery/gallery.hpp"

#include <gmock/gmock.h>

namespace {

constexpr Size SHAPES[]{{1280, 720}, {1280, 960}, {1560, 720}};
constexpr float TOLERANCE = 3; // glyphs leave some air above and below

struct ShownText
{
    std::string text;
    Rect place;
};

// What a player could read, with its place on the stage. What scrolls may lie outside of its view.
void collect(const Node& node, std::vector<ShownText>& found)
{
    if (!node.visible() || dynamic_cast<const ScrollView*>(&node))
        return;
    if (const auto* const label = dynamic_cast<const Label*>(&node); label && !label->text().empty())
        found.push_back({label->text(), label->toStage().bounds(label->textBounds())});
    for (const NodePtr& child : node.children())
        collect(*child, found);
}

bool overlap(const Rect& a, const Rect& b)
{
    return std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x) > TOLERANCE &&
           std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y) > 2 * TOLERANCE;
}

std::vector<std::string> problemsOf(const Node& screen, Size stage)
{
    std::vector<ShownText> texts;
    collect(screen, texts);
    std::vector<std::string> problems;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        const auto& [text, place] = texts[i];
        if (place.x < -TOLERANCE || place.y < -TOLERANCE || place.x + place.width > stage.width + TOLERANCE ||
            place.y + place.height > stage.height + TOLERANCE)
            problems.push_back(concat("\"", text, "\" is off the screen"));
        for (std::size_t other = i + 1; other < texts.size(); ++other)
            if (overlap(place, texts[other].place))
                problems.push_back(concat("\"", text, "\" lies on \"", texts[other].text, "\""));
    }
    return problems;
}

class Layouts : public testing::TestWithParam<std::string>
{};

TEST_P(Layouts, FitTheScreen)
{
    setTexts(Texts::load("en"));
    uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
    std::vector<LayoutProblem> faults;
    (void)loadLayout(GetParam(), &faults);
    for (const LayoutProblem& fault : faults)
        ADD_FAILURE() << fault.text();

    for (const Size shape : SHAPES) {
        const ManualClock clock;
        Stage stage(clock, shape);
        ASSERT_TRUE(gallery::showLayout(stage, GetParam()));
        const Node& screen = *stage.scene().children().back();
        EXPECT_THAT(problemsOf(screen, shape), testing::IsEmpty()) << shape.width << " × " << shape.height;
    }
}

INSTANTIATE_TEST_SUITE_P(All, Layouts, testing::ValuesIn(layoutNames()),
                         [](const auto& name) { return name.param; });

} // namespace
