// The checks that stop the build, each on a small project with mistakes.
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

class Checks : public testing::Test
{
protected:
    void write(const std::string& file, std::string_view text)
    {
        ASSERT_TRUE(writeFile(folder_ / file, text));
    }

    std::string complaintsOf(std::string_view tool, bool stopsBuild = true)
    {
        const std::string said = folder_ / "said";
        const std::filesystem::path& project = folder_;
        const int status = std::system(concat("tools/", tool, ' ', project.string(), " >", said).c_str());
        EXPECT_EQ(status != 0, stopsBuild);
        return readFile(said).value_or("");
    }

private:
    const TestFolder folder_{"checks"};
};

TEST_F(Checks, NamesThatWouldLinkAsOneAreFound)
{
    write("src/data/a.hpp",
          "struct ShopPart\n{\n    struct Inner {};\n};\ninline constinit Opener<> openShop;\n");
    write("src/model/b.cpp", "// {\nstruct Inner {};\nstruct ShopPart : Base {};\n");
    write("src/model/c.hpp", "struct ShopPart;\ninline constinit Opener<int> openShop;\n");
    write("src/shop/d.cpp", "namespace shop {\nstruct ShopPart {};\n}\nnamespace {\nstruct Inner {};\n}\n"
                            "void shop::buy() {}\nvoid sell() {}\n");
    EXPECT_EQ(complaintsOf("namecheck"),
              "src/model/b.cpp:3: ShopPart is defined in src/data/a.hpp:1 too\n"
              "src/model/c.hpp:2: openShop is defined in src/data/a.hpp:5 too\n"
              "src/shop/d.cpp:8: 'void sell()' belongs in namespace shop, or in one without a name\n");
}

TEST_F(Checks, ARefusalNeedsWords)
{
    write("res/text/en.txt", "KEY TOO_LATE = Too late.\n");
    write("realm/a.cpp", "throw Refusal{\"TOO_LATE\"};\nthrow Refusal{\"EARLY\"};\nrefuse(\"TOO_LAET\");\n");
    write("src/shop/b.cpp", "const OnRefusal gone({\"TOO_LATE\", \"SOLD_OUT\"}, offer);\n");
    const std::string said = complaintsOf("textcheck");
    EXPECT_THAT(said, HasSubstr("realm/a.cpp:2: no words for the refusal EARLY (KEY EARLY = TEXT)"));
    EXPECT_THAT(said, HasSubstr("realm/a.cpp:3: no words for the refusal TOO_LAET (KEY TOO_LAET = TEXT); did "
                                "you mean TOO_LATE?"));
    EXPECT_THAT(said, HasSubstr("src/shop/b.cpp:1: no words for the refusal SOLD_OUT ("));
    EXPECT_THAT(said, testing::Not(HasSubstr("refusal TOO_LATE")));
}

TEST_F(Checks, ATextThatNothingShowsIsFound)
{
    write("res/text/en.txt",
          "CALLED = a\nIN_TABLE = b\nSTEM_1 = c\nLAID_OUT = d\nHANDED_ON = e\nDEFAULT = f\n"
          "FORGOTTEN = g\nREFUSAL TOO_LATE = h\n");
    write("src/shop/a.cpp", "tr(\"CALLED\");\nRow{\"IN_TABLE\"_key};\ntr(concat(\"STEM_\", 1));\n");
    write("res/layout/a.layout",
          R"(<text text="LAID_OUT"/><use heading="HANDED_ON"/><text text="$words:DEFAULT"/>)");
    const std::string said = complaintsOf("textcheck");
    EXPECT_THAT(said, HasSubstr("res/text/en.txt:7: nothing shows FORGOTTEN"));
    EXPECT_EQ(said.find("nothing shows"), said.rfind("nothing shows")) << said;
}

TEST_F(Checks, ATextCanBeTriedBeforeItIsTranslated)
{
    for (const char* const language : {"hans", "de", "fr", "pt", "ru", "tr", "vi"})
        write(concat("res/text/", language, ".txt"), language == std::string_view("de") ? "" : "NEW = b\n");
    write("res/text/en.txt", "NEW = a\n");
    write("src/shop/a.cpp", "tr(\"NEW\");\n");
    EXPECT_EQ(complaintsOf("textcheck"), "res/text/en.txt:1: NEW has no text in de\n");
    EXPECT_EQ(complaintsOf("textcheck --untranslated", false), "res/text/en.txt:1: NEW has no text in de\n");
    write("src/shop/a.cpp", "tr(\"NEW\");\ntr(\"NWE\");\n");
    EXPECT_THAT(complaintsOf("textcheck --untranslated"), HasSubstr("src/shop/a.cpp:2: no text NWE"));
}

TEST_F(Checks, ATablesTextNeedsWordsWithItsNumbers)
{
    write("src/data/a.cpp",
          "const Table<ToolRow> ToolRow::TABLE(\"tool\");\nvoid ToolRow::read(ConfigRow& in)\n{\n"
          "    in(\"id\", id)(\"icon\", icon).text(\"name\", name).text(\"kinds\", kinds, ',');\n}\n");
    write("res/config/tool.json", R"([{"id": 1, "icon": "saw", "name": "Saw, 2 m", "kinds": "Steel,5%"},
                                      {"id": 2, "icon": "hoe", "name": "Hoe", "name_hans": "锄", "kinds": "Iron"}])");
    write("res/text/hans/tables.txt", "# tool\nSaw, %d m = 锯\nIron = 铁\nSteal = 钢\n");
    const std::string said = complaintsOf("textcheck");
    EXPECT_THAT(said, HasSubstr("hans/tables.txt:2: Saw, %d m: the translation has other placeholders"));
    EXPECT_THAT(said, HasSubstr("hans/tables.txt:4: no table says Steal; did you mean Steel?"));
    EXPECT_THAT(said, HasSubstr("hans/tables.txt: lacks Steel (from tool, kinds)"));
    for (const char* const sound :
         {"hans/tables.txt: lacks Iron", "hans/tables.txt: lacks Hoe", "lacks %d%", "saw"})
        EXPECT_THAT(said, testing::Not(HasSubstr(sound)));
}

TEST_F(Checks, WhatTwoPlacesNameMustBeOneName)
{
    write("realm/a.cpp", "constexpr auto SOLD = \"sold\";\ndid(player, SOLD);\ndid(player, \"gahter\", 2);\n"
                         "Measure{\"level\", read};\ntally(player, \"sold\");\ntally(player, \"slod\");\n");
    write("res/config/task.json", "[{\"comConType\": \"level:3\"},\n{\"comConType\": \"gather\"}]\n");
    write("realm/b.cpp", "player.send(JsonWriter()\n.member(\"value\", 1).member(\"prize\", 2));\n");
    write("src/a.cpp", "show(c[\"value\"], c[\"price\"]);\n"
                       "askInScene(msg::tax(1), [this](const Content& c) { show(c); });\n"
                       "askInScene(msg::tax(1), [name](const Content& c) { showTax(name, c); });\n");
    write("src/data/b.cpp", "const Table<TaskRow> TaskRow::TABLE(\"task\");\n"
                            "in(\"comConType\", goal).optional(\"size\", size);\n");
    write("src/data/c.cpp", "struct SawRow : ToolRow {};\nconst Table<SawRow> SawRow::TABLE(\"saw\");\n");
    write("src/data/d.cpp", "void ToolRow::read(ConfigRow& in)\n{\n"
                            "    in(\"id\", id).optional(\"weight\", weight);\n}\n");
    write("res/config/saw.json", "[{\"id\": 1, \"weight\": 5, \"size\": 2}]");
    EXPECT_EQ(complaintsOf("slipcheck"), "realm/a.cpp:6: nothing reports or measures slod\n"
                                         "res/config/task.json:2: nothing reports or measures gather\n"
                                         "realm/b.cpp:2: no client reads prize\n"
                                         "res/config/saw.json:1: its row type doesn't read the column size\n"
                                         "src/a.cpp:2: [this] may be gone when the answer comes\n");
}

} // namespace
