// What screens cost: long tables, many figures, and loading a layout.
#include "compare.hpp"

#include "engine/anim/armature.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/window.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/widgets.hpp"

namespace {

// Measures three costs of the user interface, each in a function of its own: scrolling a very long
// table, a frame full of moving figures, and loading the largest layout. They share nothing but
// the window that main() keeps open around them. The table also reports how many row nodes exist
// before and after scrolling, which shows whether rows are reused or pile up.
constexpr int ROWS = 10'000;
constexpr int FIGURES = 500;
constexpr std::string_view FIGURE = "infantry-east"; // 15 parts, of which 12 move

void measureTable()
{
    const ManualClock clock;
    Stage stage(clock);
    const std::unique_ptr<Panel> page = loadLayout("galleryLists");
    auto* const table = page->find<TableView>("Table_many");
    int filled = 0;
    // Fills a row for the index it is given; the index counts from 0, the text from 1.
    table->show(ROWS, [&filled](Node& row, int index) {
        ++filled;
        row.find<Text>("Text_row")->setText(concat("Row ", index + 1));
    });
    // Taken before any scrolling, to be set beside the count afterwards.
    const std::size_t atFirst = table->content().children().size();
    const float rowHeight = table->furthest().y / ROWS;
    // Lives outside the measured function, so each run goes one row further down instead of
    // scrolling to the same place again.
    Vec2 offset;
    compare("A table of 10,000 rows", {{"scrolling by one row", [&] {
                                            offset.y += rowHeight;
                                            table->scrollTo(offset);
                                        }}});
    const std::size_t after = table->content().children().size();
    std::printf("  %zu rows are built at first, %zu after scrolling; %.1f fit the view (limit: two more)\n",
                atFirst, after, double(table->size().height / rowHeight));
}

void measureFigures()
{
    ManualClock clock;
    Stage stage(clock);
    for (int i = 0; i < FIGURES; ++i) {
        Armature& figure = stage.scene().make<Armature>(FIGURE);
        // A grid of 25 columns and 20 rows: figure 0 stands at (40, 20), figure 499 at (1240,
        // 666).
        figure.setPosition({float(40 + i % 25 * 50), float(20 + i / 25 * 34)});
        figure.play(0, Armature::Repeat::Loop);
    }
    Canvas canvas;
    const auto frame = [&] {
        // The clock moves by hand, so each frame advances the figures by the same 16 ms however
        // long the last one took.
        clock.pass(16ms);
        stage.advance();
        canvas.begin({0, 0, stage.size().width, stage.size().height});
        stage.draw(canvas);
    };
    compare("500 figures of 15 parts", {{"a frame outside of the GL calls", frame, {.milliseconds = 4}}});
}

// Counts the node itself and everything below it: a leaf gives 1, a parent of two leaves 3.
std::size_t countNodes(const Node& node)
{
    std::size_t count = 1;
    for (const NodePtr& child : node.children())
        count += countNodes(*child);
    return count;
}

void measureLayouts()
{
    std::string largest;
    std::size_t most = 0;
    for (const std::string& name : layoutNames()) {
        const std::size_t nodes = countNodes(*loadLayout(name));
        // On a tie the layout that came first stays.
        if (nodes > most) {
            most = nodes;
            largest = name;
        }
    }
    // The loaded layout is dropped at once, so the time includes taking it down again.
    compare(concat("The largest layout, ", largest, ", with ", most, " nodes"),
            {{"loading it again", [&] { (void)loadLayout(largest); }, {.milliseconds = 2}}});
}

} // namespace

int main()
{
    // Stays open until main() returns, around all three measurements; headless, as nobody has to
    // see it.
    const auto window = Window::open({.title = "", .headless = true}, nullptr);
    measureTable();
    measureFigures();
    measureLayouts();
}
