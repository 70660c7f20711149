#include "engine/ui/driver.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/widgets.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class WidgetTest : public testing::Test
{
protected:
    void pass(int frames)
    {
        for (; frames > 0; --frames) {
            clock.pass(16ms);
            stage.advance();
        }
    }
    template<class Kind>
    Kind& place(const char* name, Rect where, Node* parent = nullptr)
    {
        Kind& widget = (parent ? *parent : stage.scene()).make<Kind>();
        widget.setName(name);
        widget.setAnchor({0, 0});
        widget.setPosition(where.origin());
        widget.setSize(where.size());
        return widget;
    }
    static NodePtr row(float height, bool withButton = false)
    {
        auto made = std::make_unique<Panel>("row");
        made->setSize({200, height});
        made->make<Text>("").setName("text");
        if (withButton) {
            auto& button = made->make<Button>();
            button.setName("button");
            button.setAnchor({0, 0});
            button.setSize({40, 40});
        }
        return made;
    }

    ManualClock clock;
    Stage stage{clock};
    Driver driver{stage, [this](int frames) { pass(frames); }};
    std::vector<std::string> log;
};

TEST_F(WidgetTest, EnabledLockedAndSwallowingAreThreeSwitches)
{
    auto& below = place<Panel>("below", {0, 0, 200, 200});
    auto& above = place<Button>("above", {0, 0, 200, 200});
    below.onClick([&] { log.emplace_back("below"); });
    above.onClick([&] { log.emplace_back("above"); });
    const auto tapped = [&] {
        log.clear();
        stage.trustNextTap();
        driver.tap(Vec2{100, 100});
        return log;
    };

    EXPECT_THAT(tapped(), ElementsAre("above"));
    above.setDimmed(true); // only a look
    EXPECT_THAT(tapped(), ElementsAre("above"));
    above.setSwallowing(false);
    EXPECT_THAT(tapped(), ElementsAre("above", "below"));
    above.setSwallowing(true);
    above.lock(1s);
    EXPECT_THAT(tapped(), IsEmpty()) << "a locked button still covers what lies beneath";
    clock.pass(1s);
    EXPECT_THAT(tapped(), ElementsAre("above"));
    above.setEnabled(false);
    EXPECT_THAT(tapped(), ElementsAre("below"));
}

TEST_F(WidgetTest, ALockHoldsForWhatLiesInsideUntilItsGuardEnds)
{
    auto& tiles = place<Panel>("tiles", {0, 0, 400, 200});
    auto& button = place<Button>("button", {0, 0, 100, 100}, &tiles);
    int clicks = 0;
    button.onClick([&] { ++clicks; });
    Scoped request = tiles.lock();
    EXPECT_THAT(driver.tap("button"), HasSubstr("locked"));
    driver.tap(Vec2{50, 50});
    EXPECT_EQ(clicks, 0);
    request.reset();
    EXPECT_EQ(driver.tap("button"), "");
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, AListThatIsHeldStillStaysWhereItIs)
{
    auto& view = place<ScrollView>("view", {0, 0, 200, 300});
    view.setContentSize({200, 3000});
    stage.touchBegan(1, {100, 50});
    for (int y = 60; y <= 250; y += 10) {
        stage.touchMoved(1, {100, float(y)});
        pass(1);
    }
    pass(20);
    const float held = view.offset().y;
    EXPECT_GT(held, 100);
    stage.touchEnded(1);
    pass(100);
    EXPECT_NEAR(view.offset().y, held, 1);
}

TEST_F(WidgetTest, TwoFingersTapAButtonOnce)
{
    auto& button = place<Button>("button", {0, 0, 100, 100});
    int clicks = 0;
    button.onClick([&] { ++clicks; });
    stage.touchBegan(1, {50, 50});
    stage.touchBegan(2, {60, 50});
    stage.touchEnded(1);
    stage.touchEnded(2);
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, ANameBelowAButtonBelongsToIt)
{
    auto& land = place<Panel>("land", {0, 0, 400, 400});
    auto& button = place<Button>("button", {100, 100, 80, 80});
    auto& name = place<Panel>("name", {-10, -30, 100, 30}, &button);
    land.onClick([&] { log.emplace_back("land"); });
    button.onClick([&] { log.emplace_back("button"); });

    driver.tap(Vec2{95, 75});
    name.setVisible(false);
    stage.trustNextTap();
    driver.tap(Vec2{95, 75});
    EXPECT_THAT(log, ElementsAre("button", "land"));
}

TEST_F(WidgetTest, AHeldWidgetAlwaysHearsItsRelease)
{
    auto& panel = place<Panel>("panel", {0, 0, 100, 100});
    panel.onHold([&](bool down) { log.emplace_back(down ? "down" : "up"); });
    stage.touchBegan(1, {50, 50});
    stage.touchMoved(1, {500, 50});
    stage.touchMoved(1, {50, 50});
    stage.touchesCancelled();
    EXPECT_THAT(log, ElementsAre("down", "up", "down", "up"));
}

TEST_F(WidgetTest, AButtonThatLeftUnderAFingerCanBeTappedWhenItIsBack)
{
    auto& button = place<Button>("button", {0, 0, 100, 100});
    int clicks = 0;
    button.onClick([&] { ++clicks; });
    stage.touchBegan(0, {50, 50});
    NodePtr aside = button.detach();
    stage.touchEnded(0);
    stage.scene().add(std::move(aside));
    EXPECT_EQ(clicks, 0);
    stage.touchBegan(0, {50, 50});
    stage.touchEnded(0);
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetTest, AWidgetThatItsReleaseRemovesIsNotClicked)
{
    auto& panel = place<Panel>("panel", {0, 0, 100, 100});
    panel.onHold([&](bool down) {
        if (!down)
            panel.remove();
    });
    panel.onClick([] { FAIL(); });
    driver.tap(Vec2{50, 50});
    EXPECT_FALSE(driver.find("panel"));
}

TEST_F(WidgetTest, AScrollViewScrollsUnderADragThatBeganOnAButton)
{
    auto& view = place<ScrollView>("view", {0, 0, 200, 300});
    view.setContentSize({200, 1000});
    auto& button = place<Button>("button", {0, 800, 100, 100}, &view.content());
    int clicks = 0;
    button.onClick([&] { ++clicks; });

    EXPECT_EQ(driver.tap("button"), "");
    EXPECT_EQ(clicks, 1);
    driver.drag("button", {0, 12});
    EXPECT_EQ(clicks, 2) << "a fingertip rolls";
    driver.drag("button", {0, 100});
    EXPECT_EQ(clicks, 2) << "a drag is no tap";
    EXPECT_GT(view.offset().y, 80);
    pass(200);
    const float rest = view.offset().y;
    EXPECT_GT(rest, 150) << "it glides on";
    pass(10);
    EXPECT_EQ(view.offset().y, rest);

    driver.drag("view", {0, -600});
    EXPECT_LT(view.offset().y, 0) << "it follows beyond its end";
    pass(200);
    EXPECT_EQ(view.offset().y, 0) << "and comes back";
    EXPECT_THAT(driver.wheel("view", -1), "");
    EXPECT_GT(view.offset().y, 0);

    view.scrollToEnd(500ms);
    pass(2);
    driver.wheel("view", 50);
    pass(60);
    EXPECT_EQ(view.offset().y, 0) << "the wheel ends what code began";
}

TEST_F(WidgetTest, ATapBeyondTheEndReachesTheRowUnderItBeforeTheListSpringsBack)
{
    auto& table = place<TableView>("table", {0, 0, 220, 500});
    table.setTemplate(row(50));
    table.show(20, [](Node&, int) {});
    table.onTap([&](int index) { log.push_back(concat(index)); });
    driver.drag("table", {0, 250});
    pass(55);
    EXPECT_GT(table.offset().y, 540) << "it has glided further than its last row";
    driver.tap(Vec2{100, 120});
    EXPECT_THAT(log, ElementsAre("18"));
    pass(60);
    EXPECT_EQ(table.offset().y, 500);
}

TEST_F(WidgetTest, ATableBuildsOnlyTheCellsThatCanBeSeen)
{
    auto& table = place<TableView>("table", {0, 0, 220, 500});
    table.setTemplate(row(50, true));
    table.show(10'000, [&](Node& cell, int index) {
        cell.find<Text>("text")->setText(concat(index));
        cell.find<Button>("button")->onClick([&, index] { log.push_back(concat("button ", index)); });
    });
    table.onTap([&](int index) { log.push_back(concat("row ", index)); });
    const auto textAt = [&](int index) { return table.cellAt(index)->find<Text>("text")->text(); };

    for (const int index : {0, 77, 5000, 9999, 9000, 0})
        table.scrollToCell(index);
    EXPECT_LE(table.built(), 12);
    table.scrollToCell(5000);
    EXPECT_EQ(textAt(5000), "5000");
    EXPECT_EQ(table.cellAt(4990), nullptr);

    driver.tap(Vec2{150, 475});
    driver.tap(Vec2{20, 470});
    EXPECT_THAT(log, ElementsAre("row 5000", "button 5000"));

    const Vec2 offset = table.offset();
    table.show(9000, [](Node&, int) {});
    EXPECT_EQ(table.offset(), offset);
    table.show(3, [](Node&, int) {});
    EXPECT_EQ(table.offset(), (Vec2{0, 0}));
}

TEST_F(WidgetTest, ATableThatGrowsKeepsItsCellsInOrder)
{
    auto& table = place<TableView>("table", {0, 0, 220, 200});
    table.setTemplate(row(50));
    table.show(3, [](Node&, int) {});
    table.setSize({220, 300});
    for (int index = 0; index < 3; ++index)
        EXPECT_EQ(table.cellAt(index)->boundsInParent(), (Rect{0, 250.f - 50 * float(index), 200, 50}));
}

TEST_F(WidgetTest, ACellMayShowItsTableAnew)
{
    auto& table = place<TableView>("table", {0, 0, 220, 500});
    table.setTemplate(row(50));
    table.show(8, [&](Node&, int index) {
        if (index == 4)
            table.show(2, [this](Node&, int cell) { log.push_back(concat("new ", cell)); });
        else
            log.push_back(concat(index));
    });
    EXPECT_THAT(log, ElementsAre("0", "1", "2", "3", "new 0", "new 1"));
    EXPECT_EQ(table.cellAt(2), nullptr);
}

TEST_F(WidgetTest, AScrollBarIsGrippedAndItsRowsStayUnderIt)
{
    auto& table = place<TableView>("table", {0, 0, 220, 200});
    table.setTemplate(row(50));
    table.show(40, [](Node&, int) {});
    const float bar = 210;
    stage.touchBegan(MOUSE, {bar, 190});
    stage.touchMoved(MOUSE, {bar, 112});
    EXPECT_NEAR(table.offset().y, table.furthest().y / 2, 1);
    stage.touchMoved(MOUSE, {bar, -500});
    EXPECT_EQ(table.offset().y, table.furthest().y);
    stage.touchEnded(MOUSE);
    pass(60);
    EXPECT_EQ(table.offset().y, table.furthest().y);
    stage.touchBegan(MOUSE, {bar, 100});
    stage.touchEnded(MOUSE);
    EXPECT_NEAR(table.offset().y, table.furthest().y / 2, 1) << "a press beside the thumb brings it there";

    const float before = table.offset().y;
    const int finger = MOUSE + 1;
    stage.touchBegan(finger, {bar, 150});
    stage.touchMoved(finger, {bar, 120});
    EXPECT_NEAR(table.offset().y, before - 30, 1) << "a finger moves the rows";
    stage.touchEnded(finger);
}

TEST_F(WidgetTest, FewCellsStandInTheMiddleOfACentredTable)
{
    auto& table = place<TableView>("table", {0, 0, 220, 200});
    table.setTemplate(row(50));
    table.setCentred(true);
    for (const auto& [cells, first] : {std::pair{2, 100.f}, {10, 150.f}}) {
        table.show(cells, [](Node&, int) {});
        EXPECT_EQ(table.cellAt(0)->boundsInParent().y, first + table.content().size().height - 200) << cells;
    }
}

TEST_F(WidgetTest, AGridHidesThePlacesBehindItsLastCell)
{
    auto& table = place<TableView>("table", {0, 0, 440, 220});
    auto cell = std::make_unique<Panel>("cell");
    cell->setSize({100, 100});
    table.setTemplate(std::move(cell));
    table.setMarker(std::make_unique<Panel>("marker"));
    table.setColumns(4);
    table.setGap({10, 10});
    table.show(6, [](Node&, int) {});
    EXPECT_EQ(table.placeOf(5), (Rect{110, 10, 100, 100}));
    EXPECT_EQ(table.built(), 6);
    table.mark(5);
    EXPECT_EQ(table.find("marker")->boundsInParent(), table.placeOf(5));
    table.show(3, [](Node&, int) {});
    EXPECT_FALSE(table.find("marker")->visible()) << "its cell is gone";
}

TEST_F(WidgetTest, AListUnfoldsOneRowAndClosesUpAgain)
{
    auto& list = place<ListView>("list", {0, 0, 200, 200});
    list.setTemplate(row(50));
    list.show(10, [](Node& line, int index) { line.setSize({200, index == 1 ? 80.f : 50.f}); });
    const auto top = [&](int index) { return list.row(index)->boundsOnStage().top(); };
    EXPECT_EQ(top(2), 200 - 130);

    list.unfold(*list.row(3), row(120));
    EXPECT_EQ(top(3), 200) << "the row moves to the top";
    EXPECT_EQ(top(4), 200 - 50 - 120);
    list.unfold(*list.row(4), row(120));
    EXPECT_EQ(list.count(), 10);
    EXPECT_EQ(list.content().children().size(), 11u) << "one panel at most";
    list.fold();
    EXPECT_EQ(top(4) - top(5), 50);
}

TEST_F(WidgetTest, PagesTurnOneAtATime)
{
    auto& pages = place<PageView>("pages", {0, 0, 300, 200});
    for (int i = 0; i < 4; ++i)
        pages.addPage(std::make_unique<Panel>(concat("page", i)));
    pages.onTurn([&](int page) { log.push_back(concat(page)); });
    pages.showPage(1);
    EXPECT_THAT(log, IsEmpty()) << "silent when set by code";
    driver.drag("pages", {-290, 0});
    EXPECT_THAT(log, ElementsAre("2")) << "told before it has arrived";
    pass(200);
    EXPECT_EQ(pages.offset().x, 600);

    pages.showPage(0);
    driver.drag("pages", {-200, 0});
    pass(15);
    driver.drag("pages", {-200, 0});
    pass(200);
    EXPECT_EQ(pages.current(), 2) << "each of two quick swipes counts";
}

TEST_F(WidgetTest, AWheelSettlesOnOneItemAndTellsOnlyWhatThePlayerChose)
{
    auto& wheel = place<WheelList>("wheel", {0, 0, 200, 300});
    wheel.setTemplate(row(100));
    wheel.show(9, [](Node&, int) {});
    wheel.onChoose([&](int index) { log.push_back(concat(index)); });
    wheel.choose(3);
    EXPECT_THAT(log, IsEmpty());
    driver.drag("wheel", {0, 120});
    pass(200);
    const int chosen = wheel.chosen();
    EXPECT_GT(chosen, 3);
    EXPECT_THAT(log, ElementsAre(concat(chosen)));
    const Node& item = *wheel.content().children()[std::size_t(chosen)];
    EXPECT_NEAR(wheel.fromStage(item.toStage()({100, 50})).y, 150, 1) << "it stands in the middle";
}

TEST_F(WidgetTest, EverythingThatCanBeTappedIsHeard)
{
    uiServices().sound = [this](std::string_view sound) { log.emplace_back(sound); };
    place<Panel>("window", {0, 0, 400, 700}).setEnabled(true);
    place<Panel>("cell", {0, 0, 100, 100}).onClick([] {});
    auto& building = place<Panel>("building", {0, 100, 100, 100});
    building.onClick([] {});
    building.setSound("");
    auto& table = place<TableView>("table", {0, 200, 220, 100});
    table.setTemplate(row(50));
    table.show(1, [](Node&, int) {});
    table.onTap([](int) {});
    for (const Vec2 finger : {Vec2{300, 500}, Vec2{50, 50}, Vec2{50, 150}, Vec2{50, 275}, Vec2{50, 220}})
        driver.tap(finger);
    uiServices().sound = nullptr;
    EXPECT_THAT(log, ElementsAre("tap", "tap")) << "the cell and the table's row";
}

TEST_F(WidgetTest, ASliderHasWholeStepsAndIsSilentWhenSetByCode)
{
    auto& slider = place<Slider>("slider", {0, 100, 400, 28});
    slider.setHighest(500);
    slider.onChange([&](int value) {
        log.push_back(concat("changed ", value));
        slider.setValue(value); // what a screen does that keeps it in step with its own number
    });
    slider.onRelease([&](int value) { log.push_back(concat("released ", value)); });
    slider.setValue(2);
    EXPECT_EQ(slider.value(), 2) << "no detour over whole per cent";
    driver.drag("slider", {20, 60}); // a list around it scrolls
    EXPECT_THAT(log, IsEmpty());
    driver.tap(Vec2{400, 114});
    EXPECT_THAT(log, ElementsAre("changed 500", "released 500"));
}

TEST_F(WidgetTest, RowsCloseUpWhenAChildGrowsOrHides)
{
    auto& line = place<Panel>("row", {0, 0, 0, 0});
    Flow flow;
    flow.order = Order::Row;
    flow.gap = {10, 0};
    flow.hugsWidth = flow.hugsHeight = true;
    line.setFlow(flow);
    for (int i = 0; i < 3; ++i)
        line.make<Panel>(concat("child", i)).setSize({50, 20});
    line.arrange();
    EXPECT_EQ(line.size(), (Size{170, 20}));
    line.find("child0")->setSize({80, 40});
    EXPECT_EQ(line.find("child1")->boundsInParent(), (Rect{90, 10, 50, 20}));
    line.find("child0")->setVisible(false);
    EXPECT_EQ(line.find("child1")->boundsInParent().x, 0);
    EXPECT_EQ(line.size(), (Size{110, 20}));
}

TEST_F(WidgetTest, ACopiedButtonLooksTheSameAndDoesNothing)
{
    auto& button = place<Button>("button", {0, 0, 212, 64});
    button.setLook("gold");
    button.setCaption("Upgrade");
    button.setDimmed(true);
    int clicks = 0;
    button.onClick([&] { ++clicks; });
    NodePtr twin = copyOf(button);
    auto& copy = static_cast<Button&>(*twin);
    copy.setPosition({300, 0});
    stage.scene().add(std::move(twin));
    driver.tap(Vec2{350, 30});
    EXPECT_EQ(clicks, 0);
    EXPECT_EQ(copy.caption(), "Upgrade");
    EXPECT_TRUE(copy.dimmed());
}

TEST_F(WidgetTest, APressedButtonsContentsGoDownAndComeBack)
{
    auto& button = place<Button>("button", {0, 0, 212, 64});
    button.setLook("gold");
    button.setCaption("Upgrade");
    const Node& caption = *button.find("Text_caption");
    const float before = caption.position().y;
    stage.touchBegan(1, {50, 30});
    EXPECT_EQ(caption.position().y, before - 4);
    button.setCaption("Wait"); // placed anew while it is down
    EXPECT_EQ(caption.position().y, before - 4);
    stage.touchEnded(1);
    EXPECT_EQ(caption.position().y, before);
}

TEST_F(WidgetTest, WhatIsGreyInsideAButtonStaysSoAfterATap)
{
    auto& button = place<Button>("button", {0, 0, 100, 100});
    auto& portrait = button.make<Image>();
    portrait.setGrey(true);
    driver.tap(Vec2{50, 50});
    EXPECT_TRUE(portrait.grey());
    button.setDimmed(true);
    button.setDimmed(false);
    EXPECT_FALSE(portrait.grey());
}

// --- Text ---

class InputTest : public WidgetTest
{
protected:
    TextInput& input = place<TextInput>("input", {0, 0, 300, 64});

    void SetUp() override
    {
        input.onEvent([this](TextInput::Event event) {
            constexpr const char* NAMES[] = {"began", "changed", "return", "ended"};
            log.emplace_back(NAMES[int(event)]);
        });
        driver.tap("input");
    }
};

TEST_F(InputTest, TellsWhenItBeginsChangesAndEnds)
{
    driver.type("Ada");
    driver.key("Return");
    EXPECT_THAT(log, ElementsAre("began", "changed", "return", "ended"));
    EXPECT_EQ(input.text(), "Ada");
    EXPECT_THAT(driver.type("x"), HasSubstr("no input"));

    log.clear();
    auto& button = place<Button>("button", {400, 0, 100, 100});
    button.onClick([&] { log.emplace_back("tapped"); });
    driver.tap("input");
    driver.tap("button");
    EXPECT_THAT(log, ElementsAre("began", "ended", "tapped"))
        << "a tap elsewhere ends the typing and still counts";
}

TEST_F(InputTest, ATapBesideItPutsTheKeyboardAwayAndClosesNoWindowWithWhatIsTyped)
{
    auto& window = place<Panel>("window", {0, 0, 600, 300});
    window.onClick([this] { log.emplace_back("closed"); });
    window.add(input.detach());
    driver.tap("input");
    driver.type("Ada");
    log.clear();
    driver.tap(Vec2{500, 200});
    driver.tap(Vec2{500, 200});
    EXPECT_THAT(log, ElementsAre("ended")) << "also where the finger taps twice";
    pass(1000);
    driver.tap(Vec2{500, 200});
    EXPECT_THAT(log, ElementsAre("ended", "closed"));
}

TEST_F(InputTest, HasNoFocusOnceItHasLeftTheStage)
{
    driver.type("Ada");
    NodePtr aside = input.detach();
    EXPECT_EQ(stage.focus(), nullptr);
    stage.scene().add(std::move(aside));
    EXPECT_FALSE(input.editing());
    EXPECT_EQ(input.find("Panel_field")->children().size(), 1u) << "the text, and no cursor";
    driver.tap("input");
    EXPECT_EQ(driver.type(" Lovelace"), "");
    EXPECT_EQ(input.text(), "Ada Lovelace");
}

TEST_F(InputTest, KeepsItsLimitInCharactersAndItsKind)
{
    input.setLimit(4);
    driver.type("你好吗，朋友");
    EXPECT_EQ(input.text(), "你好吗，");
    driver.key("Backspace");
    EXPECT_EQ(input.text(), "你好吗");
    input.setText("");
    driver.type("a\r\n\tb\n");
    EXPECT_EQ(input.text(), "a b");
    input.setText("");
    input.setNumeric(true);
    driver.type("-1a2\n3");
    EXPECT_EQ(input.text(), "123");
}

TEST_F(InputTest, EditsAtTheCursorAndInTheSelection)
{
    driver.type("castle");
    for (const char* key : {"Home", "Right", "Shift+Right", "Shift+Right"})
        driver.key(key);
    driver.type("AS");
    EXPECT_EQ(input.text(), "cAStle");
    driver.key("Delete");
    EXPECT_EQ(input.text(), "cASle");
    driver.key("Ctrl+A");
    driver.key("Backspace");
    EXPECT_EQ(input.text(), "");
}

TEST_F(InputTest, GoesByWordsWithCtrl)
{
    driver.type("a  strong old castle ");
    driver.key("Ctrl+Backspace");
    EXPECT_EQ(input.text(), "a  strong old ");
    driver.key("Ctrl+Left");
    driver.key("Ctrl+Left");
    driver.key("Ctrl+Delete");
    EXPECT_EQ(input.text(), "a   old ");
    driver.key("Ctrl+Right");
    driver.type("er");
    EXPECT_EQ(input.text(), "a   older ");
    for (const char* const key : {"Ctrl+Left", "Ctrl+Left", "Ctrl+Backspace"})
        driver.key(key);
    EXPECT_EQ(input.text(), "a   older ") << "nothing is before the first word";
}

TEST_F(InputTest, ShowsAShortTextWholeAfterALongOne)
{
    input.setText("1200");
    const float end = input.cursorOnStage().x;
    driver.type(std::string(100, '0'));
    input.setText("1200");
    EXPECT_FLOAT_EQ(input.cursorOnStage().x, end);
}

TEST_F(InputTest, TakesWhatReadersSeeAsOneCharacterForOne)
{
    for (const std::string_view character :
         {"\U0001F1E9\U0001F1EA", "e\u0301", "\U0001F468\u200D\U0001F467"}) {
        input.setText("a");
        driver.type(character);
        driver.key("Left");
        driver.key("Delete");
        EXPECT_EQ(input.text(), "a");
        driver.type(character);
        driver.key("Backspace");
        EXPECT_EQ(input.text(), "a");
    }
}

TEST_F(InputTest, LosesNothingToWhatItDoesNotTake)
{
    driver.type("12");
    input.setNumeric(true);
    driver.key("Ctrl+A");
    driver.key("Ctrl+V"); // there is nothing to paste
    driver.type("x");
    EXPECT_EQ(input.text(), "12");
}

TEST_F(InputTest, WhatNobodyGoesOnWithGivesWayToTheFirstKey)
{
    const auto typeAnew = [this](std::string_view text) {
        input.end();
        driver.tap("input");
        driver.type(text);
        return input.text();
    };
    driver.type("Ada");
    EXPECT_EQ(typeAnew("!"), "Ada!");
    input.propose("Brave Badger");
    EXPECT_EQ(typeAnew("Ada"), "Ada");
    EXPECT_EQ(typeAnew("!"), "Ada!");
    input.setMasked(true);
    EXPECT_EQ(typeAnew("secret"), "secret");
}

TEST_F(InputTest, GoesUpAndDownByOneLine)
{
    input.setManyLines(true);
    driver.type("one\ntwo\nthree");
    driver.key("Up");
    driver.type("!");
    EXPECT_EQ(input.text(), "one\ntwo!\nthree");
    driver.key("Down");
    driver.key("End");
    driver.key("Up");
    driver.key("Up");
    driver.type("?");
    EXPECT_EQ(input.text(), "one?\ntwo!\nthree");
    for (const std::string_view key : {"Down", "Home"})
        driver.key(key);
    driver.type("(");
    driver.key("End");
    driver.type(")");
    EXPECT_EQ(input.text(), "one?\n(two!)\nthree");
}

TEST_F(InputTest, ShowsEmptyLines)
{
    input.setManyLines(true);
    driver.type("one\n\nthree");
    driver.key("Up");
    driver.type("two");
    EXPECT_EQ(input.text(), "one\ntwo\nthree");
}

TEST_F(InputTest, MayBeRewrittenFromItsOwnEvent)
{
    input.onChange([this](const std::string& text) {
        if (parseInt(text).value_or(0) > 30)
            input.setText("30");
    });
    driver.type("99");
    EXPECT_EQ(input.text(), "30");
}

TEST_F(InputTest, ShowsNoLetterOfAPassword)
{
    input.setMasked(true);
    driver.type("geheim");
    EXPECT_EQ(input.text(), "geheim");
    EXPECT_EQ(driver.text("input"), "••••••");
}

TEST_F(WidgetTest, RichTextWrapsItsRunsAndKnowsItsSizeAtOnce)
{
    auto& rich = place<RichText>("rich", {});
    rich.show(
        {rich::text("You won "), rich::text("120"), rich::picture("icon/food", 40), rich::text(" food")});
    const Size wide = rich.size();
    EXPECT_EQ(wide.height, 40);
    EXPECT_EQ(driver.text("rich"), "You won  | 120 |  food");
    rich.setWrapWidth(wide.width / 2);
    EXPECT_GT(rich.size().height, wide.height + 20);
    for (const NodePtr& piece : rich.children())
        EXPECT_LE(piece->boundsInParent().right(), rich.size().width + 1);

    for (const char* const signs : {"！", ").", "\u00A0!", "]"}) {
        rich.setWrapWidth(0);
        rich.show({rich::text("城"), rich::text(signs)});
        const Size whole = rich.size();
        rich.setWrapWidth(whole.width - 1);
        EXPECT_EQ(rich.size().height, whole.height) << "no line begins with " << signs;
    }
}

TEST_F(WidgetTest, ATappableRunLetsTheListScroll)
{
    auto& view = place<ScrollView>("view", {0, 0, 300, 200});
    view.setContentSize({300, 800});
    auto& rich = place<RichText>("rich", {0, 700, 0, 0}, &view.content());
    int taps = 0;
    rich.show({rich::link(rich::text("(120, 45)"), [&] { ++taps; })});
    driver.tap("rich");
    EXPECT_EQ(taps, 1);
    driver.drag("rich", {0, 60});
    EXPECT_EQ(taps, 1);
    EXPECT_GT(view.offset().y, 40);
}

// --- Driver ---

TEST_F(WidgetTest, TheDriverSaysWhyItCannotTap)
{
    auto& clipped = place<Panel>("clipped", {0, 0, 100, 100});
    clipped.setClips(true);
    place<Button>("outside", {200, 0, 50, 50}, &clipped);
    place<Button>("hidden", {300, 0, 50, 50}).setVisible(false);
    place<Button>("beneath", {400, 0, 50, 50});
    auto& cover = place<Panel>("cover", {400, 0, 200, 200});
    cover.onClick([] {});

    EXPECT_THAT(driver.tap("nobody"), HasSubstr("there is no nobody"));
    EXPECT_THAT(driver.tap("outside"), HasSubstr("off the screen"));
    EXPECT_THAT(driver.tap("hidden"), HasSubstr("hidden"));
    EXPECT_THAT(driver.tap("beneath"), HasSubstr("covered by cover"));
    EXPECT_EQ(driver.tap("cover"), "");
}

TEST(WebView, OpensOnlyWebAddresses)
{
    std::string opened;
    uiServices().browser = [&](std::string_view address) {
        opened = address;
        return true;
    };
    WebView view;
    for (const char* const address :
         {"file:///etc/passwd", "javascript:alert(1)", "https://a b", "http://", "-x"})
        EXPECT_FALSE(view.open(address)) << address;
    EXPECT_TRUE(view.open("HTTPS://example.org/?a=1"));
    view.click();
    EXPECT_EQ(opened, "HTTPS://example.org/?a=1");
    uiServices() = {};
}

} // namespace
