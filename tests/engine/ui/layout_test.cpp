#include "engine/io/files.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/widgets.hpp"
#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"

#include <filesystem>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LayoutTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { resources().addInFront(folder()); }
    void TearDown() override
    {
        uiServices() = {};
        forgetLayouts();
    }
    static std::filesystem::path folder()
    {
        static const TestFolder FOLDER("layout");
        return FOLDER;
    }
    static void write(const std::string& name, const std::string& content)
    {
        ASSERT_TRUE(writeFile(folder() / "layout" / (name + ".layout"), content));
        forgetLayouts();
    }
    std::unique_ptr<Panel> load(const std::string& content)
    {
        write("it", "<layout name=\"it\">\n" + content + "\n</layout>");
        std::vector<LayoutProblem> found;
        auto panel = loadLayout("it", &found);
        problems.clear();
        for (const LayoutProblem& problem : found)
            problems.push_back(problem.text());
        return panel;
    }
    static Rect place(const Node& root, const char* name) { return root.find(name)->boundsOnStage(); }

    std::vector<std::string> problems;
};

TEST_F(LayoutTest, PlacesFollowTheSizeOfTheScreen)
{
    const auto root = load(R"(
        <panel name="corner" right="16" top="16" size="100 40"/>
        <panel name="middle" center="0 -10" size="200 100"><panel name="inner" left="8" bottom="8" size="50%"/></panel>
        <panel name="bar" left="10%" right="50%+8" bottom="0" height="20"/>)");
    EXPECT_THAT(problems, IsEmpty());
    EXPECT_EQ(place(*root, "corner"), (Rect{1164, 664, 100, 40}));
    doLayout(*root, {1560, 960});
    EXPECT_EQ(place(*root, "corner"), (Rect{1444, 904, 100, 40}));
    EXPECT_EQ(place(*root, "middle"), (Rect{680, 420, 200, 100}));
    EXPECT_EQ(place(*root, "inner"), (Rect{688, 428, 100, 50}));
    EXPECT_EQ(place(*root, "bar"), (Rect{156, 0, 616, 20}));
}

TEST_F(LayoutTest, APictureOfASceneLeavesNoEdgeFree)
{
    const auto root = load(R"(
        <panel name="scene" size="1560 960" center="0 0" covers="yes"><panel name="door" size="100 100"/></panel>)");
    for (const auto& [window, door] :
         {std::pair(Size{1280, 720}, 100.f), {{1872, 720}, 120.f}, {{1280, 1920}, 200.f}}) {
        doLayout(*root, window);
        const Rect scene = root->find("scene")->boundsInParent();
        EXPECT_TRUE(scene.x <= 0 && scene.y <= 0 && scene.right() >= window.width &&
                    scene.top() >= window.height);
        EXPECT_FLOAT_EQ(root->find("door")->toStage().bounds({0, 0, 100, 100}).width, door);
    }
}

TEST_F(LayoutTest, RowsShareOutTheirRoom)
{
    const auto root = load(R"(
        <row name="row" left="0" top="0" size="400 50" gap="10">
          <panel name="a" size="50 20"/>
          <panel name="rest" grow="1"/>
          <panel name="b" size="100 50"/>
          <panel name="gone" size="99" visible="no"/>
        </row>
        <column name="column" left="0" top="100" pad="8" gap="4">
          <panel name="c" size="30 10"/><panel name="d" size="70 10"/>
        </column>)");
    EXPECT_EQ(place(*root, "a"), (Rect{0, 685, 50, 20}));
    EXPECT_EQ(place(*root, "rest"), (Rect{60, 670, 230, 50}));
    EXPECT_EQ(place(*root, "column"), (Rect{0, 580, 86, 40}));
    EXPECT_EQ(place(*root, "c").centre().x, place(*root, "d").centre().x);
}

TEST_F(LayoutTest, AColumnGrowsWithItsTexts)
{
    const auto root = load(R"(<column name="column"><text name="text" width="100" lines="any"/></column>)");
    Text& text = *root->find<Text>("text");
    text.setText("One");
    const float line = root->find("column")->size().height;
    text.setText("Two words and a few more that take many lines");
    EXPECT_GT(root->find("column")->size().height, 3 * line);
    EXPECT_TRUE(text.isWhole());
}

TEST_F(LayoutTest, AWindowBringsItsTitleAndItsCloseButton)
{
    uiServices().text = [](std::string_view key) { return key == "TAX_TITLE" ? "Taxes" : "?"; };
    const auto root = load(R"(
        <panel style="window" title="TAX_TITLE"/>
        <panel style="window" title="TAX_TITLE" close="Button_exit"/>
        <panel name="bare" style="window" close="no"/>)");
    EXPECT_THAT(problems, IsEmpty());
    EXPECT_EQ(root->find<Text>("Text_title")->text(), "Taxes");
    EXPECT_TRUE(root->find<Button>("Button_close"));
    EXPECT_TRUE(root->find<Button>("Button_exit"));
    EXPECT_THAT(root->find("bare")->children(), IsEmpty());
}

TEST_F(LayoutTest, ALayoutUsesAnotherWithItsOwnWords)
{
    write("part", R"(<layout name="part" size="64">
        <text name="count" symbol="$count"/><text if="$note" name="note" symbol="$note"/></layout>)");
    const auto root =
        load(R"(<use layout="part" name="one" count="3"/><use layout="part" name="two" size="80"/>)");
    EXPECT_EQ(root->find<Text>("one/count")->text(), "3");
    EXPECT_FALSE(root->find("one/note"));
    EXPECT_EQ(root->find("one")->size(), (Size{64, 64}));
    EXPECT_EQ(root->find("two")->size(), (Size{80, 80}));
}

TEST_F(LayoutTest, SamplesAreOnlyForTheAuthor)
{
    for (const bool samples : {true, false}) {
        uiServices().samples = samples;
        const auto root = load(R"(<text name="price" sample="$4.99"/><panel name="row" sample-only="yes"/>)");
        EXPECT_EQ(root->find<Text>("price")->text(), samples ? "$4.99" : "");
        EXPECT_EQ(root->find("row") != nullptr, samples);
    }
}

TEST_F(LayoutTest, CopiesOfATemplateLeaveItAsItWas)
{
    const auto root = load(R"(
        <row name="row"><panel name="template" size="50" template="yes"><text name="text" symbol="old"/></panel></row>)");
    Node& row = *root->find("row");
    const Node& original = *root->find("template");
    for (int i = 0; i < 2; ++i)
        row.add(copyOf(original)).find<Text>("text")->setText("new");
    EXPECT_EQ(row.size(), (Size{100, 50}));
    EXPECT_FALSE(original.visible());
    EXPECT_EQ(original.find<Text>("text")->text(), "old");
}

TEST_F(LayoutTest, ASizeThatCodeSetStays)
{
    const auto root = load(R"(<row name="row"><panel name="a" size="50"/><panel name="b" size="50"/></row>)");
    root->find("a")->setSize({90, 20});
    root->find("b")->setVisible(false);
    doLayout(*root, {1560, 720});
    EXPECT_EQ(root->find("a")->size(), (Size{90, 20}));
}

TEST_F(LayoutTest, FaultsNameFileLineAndWhatWasExpected)
{
    const ExpectedLog noColour("num purple");
    const ExpectedLog noPicture("there is no picture icon/nothing");
    const auto root = load(R"(<panel style="windw"/>
        <text style="num purple"/>
        <panel left="12x" colour="red"/>
        <imag/>
        <image picture="icon/nothing"/>
        <use layout="nowhere"/>
        <row align="top"><panel name="still"/></row>)");
    EXPECT_THAT(problems,
                ElementsAre(HasSubstr("it.layout:2: there is no style \"windw\""), HasSubstr(":3: style"),
                            HasSubstr(":4: left=\"12x\": a length"),
                            HasSubstr(":4: <panel> has no attribute colour"),
                            HasSubstr(":5: there is no element <imag>"), HasSubstr(":6: there is no picture"),
                            HasSubstr("layout/nowhere.layout"), HasSubstr("start, center, end, stretch")));
    EXPECT_TRUE(root->find("still")) << "what is right is shown";

    write("part", "<layout>\n<imag/>\n</layout>");
    (void)load(R"(<use layout="part"/>)");
    EXPECT_THAT(problems, ElementsAre(HasSubstr("layout/part.layout:2: there is no element <imag>")));

    write("it", "<layout>\n<panel>\n</layout>");
    std::vector<LayoutProblem> found;
    EXPECT_TRUE(loadLayout("it", &found));
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].line, 3);
}

TEST_F(LayoutTest, ALayoutThatUsesItselfEnds)
{
    write("it", R"(<layout name="it"><use layout="it"/></layout>)");
    std::vector<LayoutProblem> found;
    (void)loadLayout("it", &found);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_THAT(found[0].message, HasSubstr("uses itself"));
}

} // namespace

TEST_F(LayoutTest, TextStandsAtTheEdgeThatValignNames)
{
    const auto root = load(R"(<text name="up" sample="a" size="100 100" valign="top"/>
                              <text name="down" sample="a" size="100 100" valign="bottom"/>)");
    EXPECT_FLOAT_EQ(root->find<Text>("up")->textBounds().top(), 100);
    EXPECT_FLOAT_EQ(root->find<Text>("down")->textBounds().y, 0);
}

TEST_F(LayoutTest, ChildrenOfAnImageArePlacedAndFollowItsSize)
{
    const auto root = load(
        R"(<image left="0" bottom="0" size="50% 100"><panel name="mark" right="4" top="4" size="20"/></image>)");
    EXPECT_EQ(place(*root, "mark"), (Rect{616, 76, 20, 20}));
    doLayout(*root, {1560, 720});
    EXPECT_EQ(place(*root, "mark"), (Rect{756, 76, 20, 20}));
}

TEST_F(LayoutTest, ADefaultMayHoldBlanks)
{
    write("part", R"(<layout><panel name="$first:Old town $second:gate" size="$room:30 40"/></layout>)");
    const auto root = load(R"(<use layout="part"/><use layout="part" first="New" room="10"/>)");
    ASSERT_THAT(problems, IsEmpty());
    EXPECT_EQ(root->find("Old town gate")->size(), (Size{30, 40}));
    EXPECT_EQ(root->find("New gate")->size(), (Size{10, 10}));
}

TEST_F(LayoutTest, TintsAreColoursOfTheStyles)
{
    const auto root = load(R"(<image name="flag" tint="bad"/><image tint="pink"/>)");
    EXPECT_EQ(root->find("flag")->tint(), Colour::hex(0xC4301F));
    EXPECT_THAT(problems, ElementsAre(HasSubstr("no colour \"pink\"")));
}
