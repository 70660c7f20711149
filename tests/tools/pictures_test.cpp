// What the tables name has to be among the built pictures, for a player would see a plain tile in its place.
#include "data/config.hpp"
#include "engine/draw/art_index.hpp"
#include "engine/io/files.hpp"
#include "tests/built_file.hpp"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <set>
#include <vector>

namespace fs = std::filesystem;

namespace {

std::string read(const fs::path& file)
{
    std::ifstream in(file);
    return {std::istreambuf_iterator<char>(in), {}};
}

// What the pattern's group stands for in a table, each once.
std::set<std::string> found(const std::string& table, const std::string& pattern)
{
    std::string rows;
    for (const std::string& file : TableKind::named(table)->filesIn(resources()))
        rows += resources().read(file).value_or("");
    const std::regex expression(pattern);
    std::set<std::string> values;
    for (std::sregex_iterator match(rows.begin(), rows.end(), expression), end; match != end; ++match)
        values.insert((*match)[1]);
    EXPECT_FALSE(values.empty()) << table << " has nothing like " << pattern;
    return values;
}

} // namespace

TEST(Pictures, AreThereForEveryRowOfTheTables)
{
    const std::optional<art::Index> index = art::readIndex(read(builtFile("art") / "index.txt"));
    ASSERT_TRUE(index);
    std::set<std::string> pictures;
    for (const art::Frame& frame : index->frames)
        pictures.insert(frame.name);

    const struct
    {
        std::string table;
        std::string column;
        std::vector<std::string> folders; // it lies in one of them
    } cases[] = {
        {"building", "icon", {"building/"}},
        {"item", "icon", {"icon/", "thing/"}},
        {"tech", "icon", {"icon/"}},
        {"heroSkill", "skillicon", {"icon/"}},
        {"button", "icon", {"icon/"}},
        {"soldier", "icon", {"soldier/", "shengjiang_tou_", "face/"}}, // reports list heroes and god-generals too
        {"servant", "icon", {"portrait/"}},
        {"servant", "icon", {"face/"}},
    };
    for (const auto& [table, column, folders] : cases)
        for (const std::string& name : found(table, '"' + column + R"x(": ?"([^"]+)")x"))
            EXPECT_TRUE(std::ranges::any_of(
                folders, [&](const std::string& folder) { return pictures.contains(folder + name); }))
                << table << " names " << folders.front() << name;
}

TEST(Pictures, OfBuildingsMoveAsTheTableSays)
{
    for (const std::string& number : found("building", R"((\d+):\d+\|\d+)"))
        EXPECT_TRUE(fs::exists(builtFile("art") / ("building_" + number + ".json"))) << number;
}
