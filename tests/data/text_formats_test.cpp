/*
 * Feeds hand-written text to the CSV reader and to the joined-field entries and compares whole
 * results. A CSV table is keyed by the first field of its rows and holds the values by column
 * name. joinFields and splitFields are tested as a pair: splitting what was joined must give the
 * same fields back.
 */
#include "data/csv.hpp"
#include "data/stored_fields.hpp"
#include "engine/io/files.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

TEST(Csv, AFieldIsReadByItsQuotesAndBlanks)
{
    // Blanks at the start go unless they are quoted, and blanks at the end stay unless a closing
    // quote follows them.
    const std::pair<std::string, std::string> cases[] = {
        {"007", "007"},
        {"", ""},
        {"  a b  ", "a b  "},
        {R"("a,b")", "a,b"},
        {R"("say ""hi""")", R"(say "hi")"},
        {R"("  a  ")", "  a"},
        {R"( x"a,b"y )", "xa,by "},
        {R"("  ")", ""},
    };
    for (const auto& [written, value] : cases)
        EXPECT_EQ(parseCsv("id,a,b\n1," + written + ",z"),
                  (CsvTable{{"1", {{"id", "1"}, {"a", value}, {"b", "z"}}}}))
            << written;
}

TEST(Csv, RowsGoByTheirFirstFieldAndDamagedOnesHarmNoOthers)
{
    const TestFolder folder("csv");
    // Row 2 lacks its second field and gets no a, while "3," gets an empty one. The unclosed quote
    // costs row 4 but not row 5, whose surplus field is dropped, and the second row 1 replaces the
    // first.
    ASSERT_TRUE(writeFile(folder / "t.csv",
                          "\r\n\xEF\xBB\xBFkey,a\r\n1,old\r\n\r\n2\r3,\n4,\"open\n5,x,too many\n1,new"));
    const CsvTable expected{{"1", {{"id", "1"}, {"a", "new"}}},
                            {"2", {{"id", "2"}}},
                            {"3", {{"id", "3"}, {"a", ""}}},
                            {"5", {{"id", "5"}, {"a", "x"}}}};
    EXPECT_EQ(LoadCsv(SearchPath({folder}), "t.csv"), expected);
    EXPECT_TRUE(LoadCsv(SearchPath({folder}), "missing.csv").empty());
    EXPECT_TRUE(parseCsv("id,a\n").empty());
}

TEST(StoredFields, ComeBackWhateverPlayersWroteAndOldEntriesStillLoad)
{
    using Fields = std::vector<std::string>;
    EXPECT_EQ(joinFields({"12", "34", "Camp", "4374", "0", "1"}, ','), "12,34,Camp,4374,0,1");
    EXPECT_EQ(splitFields(R"(Ann| |{"a":"b\"c","d":1})", '|'), (Fields{"Ann", " ", R"({"a":"b\"c","d":1})"}));

    // An octal escape takes at most three digits, so "\0330" is the character 0x1B followed by a
    // 0.
    const Fields awkward{"", "a|b,c;d", "\x1B", "\0330", "营地", ""};
    for (const char separator : {'|', ','}) {
        const std::string entry = joinFields(awkward, separator);
        EXPECT_EQ(entry.find(';'), entry.npos);
        EXPECT_EQ(splitFields(entry, separator), awkward);
    }
}
