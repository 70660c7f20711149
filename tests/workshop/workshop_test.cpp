#include "tests/expected_log.hpp"
#include "tests/test_folder.hpp"
#include "workshop/language_table.hpp"
#include "workshop/sqlite_data.hpp"
#include "workshop/transfer.hpp"

#include <gtest/gtest.h>

namespace {

using namespace workshop;

TEST(Workshop, ReadsTablesOutOfADatabase)
{
    const TestFolder folder("sqlite-data");
    const std::filesystem::path file = folder / "game.db";
    {
        const ExpectedLog missing("打开失败或者读取失败！！！");
        EXPECT_TRUE(SqliteData(file).LoadSqlite3("cfg_map").empty());
        EXPECT_FALSE(std::filesystem::exists(file));
    }
    ASSERT_TRUE(Database::open(file)->run("CREATE TABLE \"cfg \"\"x\" (id, name)"));
    SqliteData data(file);
    EXPECT_TRUE(data.exec(
        "INSERT INTO \"cfg \"\"x\" VALUES (7, 'first'), ('seven', 'lost'), (7, 'later'), (8, NULL)"));

    const ExpectedLog noNumber("\"seven\"");
    const SqliteData::Table rows = data.LoadSqlite3("cfg \"x");
    EXPECT_EQ(rows, (SqliteData::Table{{"7", {{"id", "7"}, {"name", "later"}}}, {"8", {{"id", "8"}}}}));
    data.closeSqlite3();
    EXPECT_TRUE(data.exsql("SELECT 1").empty());
}

// Doubles what it gets, over and over.
Transfers::Run doubling(Transfers& all, std::any value)
{
    for (;;) {
        co_await all.handOver(all.main, std::any_cast<int>(value) * 2);
        value = all.received();
    }
}

Transfers::Run ending(Transfers&, std::any)
{
    co_return;
}

TEST(Workshop, JobsHandControlToOneAnother)
{
    Transfers all;
    Transfers::Party twice = Transfers::create(doubling);
    EXPECT_EQ(std::any_cast<int>(all.transfer(twice, 4)), 8);
    EXPECT_EQ(std::any_cast<int>(all.transfer(twice, 5)), 10);
    EXPECT_EQ(&all.current(), &all.main);

    Transfers::Party last = Transfers::create(ending);
    EXPECT_THROW(all.transfer(last, 1), std::logic_error);
    EXPECT_THROW(all.transfer(last, 1), std::logic_error);
    EXPECT_EQ(std::any_cast<int>(all.transfer(twice, 6)), 12);
}

TEST(Workshop, TheOlderTextsGoByLanguage)
{
    mLanguage language(R"({"7": {"cn": "城", "en": "City"}, "8": {"cn": "海"}})");
    EXPECT_EQ(language.text("7"), "城");
    language.setLanguage(LAN_EN);
    EXPECT_EQ(language.text("7"), "City");
    const ExpectedLog missing("text 8 en");
    EXPECT_EQ(language.text("8"), std::nullopt);
}

} // namespace
