// Every layout of the game, alone, as its author sees it: whatever is wrong with one stands here by its name.
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/widgets.hpp"
#include "gallery/gallery.hpp"
#include "tests/gallery/legibility.hpp"

#include <gtest/gtest.h>

namespace {

// The first is the shape that all languages are tried in. The others, one taller and one wider,
// are tried in English only.
constexpr Size SHAPES[]{{1280, 720}, {1280, 960}, {1720, 720}};

class Layouts : public testing::TestWithParam<std::string>
{
protected:
    static void expectLegible(Size shape)
    {
        const ManualClock clock;
        Stage stage(clock, shape);
        // ASSERT leaves only this function, so a layout that fails in one shape is still tried in
        // the next.
        ASSERT_TRUE(gallery::showLayout(stage, GetParam()));
        const Node& screen = *stage.scene().children().back();
        if (GetParam() == "galleryText")
            return; // what happens to texts that are too long
        for (const std::string& problem : illegibleTexts(screen, shape))
            ADD_FAILURE() << texts().language() << ", " << shape.width << " × " << shape.height << ": "
                          << problem;
    }
};

TEST_P(Layouts, FitTheScreen)
{
    setTexts(Texts::load("en"));
    // Asks texts() anew for each key, so it needs no second setting when the language changes
    // below.
    uiServices().text = [](std::string_view key) { return std::string(texts().find(key)); };
    std::vector<LayoutProblem> faults;
    (void)loadLayout(GetParam(), &faults);
    for (const LayoutProblem& fault : faults)
        ADD_FAILURE() << fault.text();

    for (const Size shape : SHAPES)
        expectLegible(shape);
    // English has had its turn in all three shapes above.
    for (const std::string& language : BuildProfile().languages)
        if (language != "en") {
            setTexts(Texts::load(language));
            expectLegible(SHAPES[0]);
        }
}

// A parameter's name becomes part of the test's name, where gtest takes only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(All, Layouts, testing::ValuesIn(layoutNames()),
                         [](const auto& name) { return name.param; });

} // namespace
