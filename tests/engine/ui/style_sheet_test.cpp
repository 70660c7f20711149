#include "engine/ui/style_sheet.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(StyleSheet, TheStylesOfTheGameHaveNoProblems)
{
    EXPECT_THAT(styleSheet().problems(), IsEmpty());
}

TEST(StyleSheet, FilesUseEachOthersColoursAndStyles)
{
    const StyleSheet sheet({{"a.xml", R"(<styles><text name="loud" font="title" colour="red"/>
                                         <style name="buy" like="gold" picture="coin"/></styles>)"},
                            {"b.xml", R"(<styles><colour name="red" value="#FF0000"/>
                                         <style name="gold" like="button" picture="gold"/>
                                         <style name="button" press="4"><text/></style></styles>)"}});
    ASSERT_THAT(sheet.problems(), IsEmpty());
    EXPECT_EQ(sheet.style("buy")->picture, "coin");
    EXPECT_EQ(sheet.style("buy")->pressDepth, 4);
    EXPECT_EQ(sheet.element("buy")->children.size(), 1U);
}

TEST(StyleSheet, NamesWhatIsDefinedTwiceOrIsLikeItself)
{
    const StyleSheet sheet({{"a.xml", R"(<styles><style name="card"/></styles>)"},
                            {"b.xml", R"(<styles><style name="card"/><style name="x" like="x"/></styles>)"}});
    EXPECT_THAT(sheet.problems(), ElementsAre("b.xml:1: \"card\" is defined in a.xml too",
                                              "b.xml:1: like=\"x\": another style was expected"));
}
