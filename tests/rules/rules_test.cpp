#include "engine/io/files.hpp"
#include "rules/needs.hpp"
#include "rules/price.hpp"
#include "rules/typed_text.hpp"
#include "rules/work.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

namespace {

// The few rows that the formulas read, with numbers that are easy to follow.
const Config& config()
{
    static const Config loaded = [] {
        const TestFolder folder("rules");
        Config tables;
        ConfigProblems problems;
        const auto write = [&](const TableKind& kind, std::string_view rows) {
            EXPECT_TRUE(writeFile(folder / concat("config/", kind.name(), ".json"), rows));
            EXPECT_TRUE(tables.load(kind, SearchPath({folder}), "en", &problems));
        };
        write(ConstRow::TABLE, R"([
            {"id": 1, "data": "60:10,3600:8"},
            {"id": 2, "data": "99999:2"},
            {"id": 3, "data": "99999:3"},
            {"id": 4, "data": "10:5,100:3,1000:2"},
            {"id": 5, "data": "99999:0.1"},
            {"id": 6, "data": "99999:1"},
            {"id": 7, "data": "99999:1"},
            {"id": 8, "data": "99999:4"},
            {"id": 15, "data": "77:12"}])");
        write(LordInfoRow::TABLE, R"([
            {"key": "BuildTime", "name": "", "isPercent": 1},
            {"key": "TreatGoodsReduce", "name": "", "isPercent": 1},
            {"key": "TroopsAdd", "name": "", "isPercent": 0}])");
        EXPECT_TRUE(problems.empty());
        return tables;
    }();
    return loaded;
}

Properties with(std::string_view name, double value)
{
    return {{std::string(name), value}};
}

BuildingRow building(std::string type, int level = 1)
{
    BuildingRow row;
    row.type = std::move(type);
    row.level = level;
    row.infarmer = 2;
    row.inmaxfarmer = 8;
    row.out1 = 100;
    row.out2 = 220;
    row.time = 600s;
    return row;
}

TEST(Price, AsksForTimeAndForWhatIsMissing)
{
    const struct
    {
        const char* what;
        GemRequest request;
        Stock owned;
        std::int64_t price;
    } cases[] = {
        {"nothing", {}, {}, 0},
        {"a short time at the first price", {.time = 50s}, {}, 500},
        {"all of a longer time at the second", {.time = 100s}, {}, 800},
        {"beyond the last limit", {.time = 5000s}, {}, 40000},
        {"healing", {.kind = WorkKind::Healing, .time = 10s}, {}, 40},
        {"traps like soldiers", {.kind = WorkKind::Traps, .time = 10s}, {}, 20},
        {"only the food that is missing", {.needed = {.food = 100}}, {.food = 89}, 33},
        {"nothing for what is there", {.needed = {.food = 100}}, {.food = 500}, 0},
        {"rounded up once, at the end", {.needed = {.wood = 5}, .spItemCost = 0.6}, {}, 2},
        {"but not for crumbs", {.needed = {.wood = 30}}, {}, 3},
    };
    for (const auto& c : cases)
        EXPECT_EQ(getGemCost(config(), c.request, c.owned), c.price) << c.what;
}

TEST(Price, WhatIsFreeIsNotPaidFor)
{
    const GemRequest request{.time = 1000s};
    EXPECT_EQ(getGemCost(config(), request, {}), 8000);
    EXPECT_EQ(getGemCost(config(), request, {}, {}), 700 * 8) << "300 seconds are free";
    EXPECT_EQ(getGemCost(config(), request, {}, with(PROPERTYVALUE_BUILDTIME, 0.5)), 200 * 8);
    EXPECT_EQ(getGemCost(config(), request, {}, with(PROPERTYVALUE_BUILDTIME, 0.8)), 0);
    BuildingRow mill = building("food");
    mill.time2 = 1000s;
    EXPECT_EQ(getGemCost(config(), mill, 301s, {}, {}), 700 * 8);
    EXPECT_EQ(getGemCost(config(), mill, 300s, {}, {}), 0) << "with so many builders it is free";
    EXPECT_EQ(getImmeCost(config(), WorkKind::Building, 250s, {}), 0);
    EXPECT_EQ(getImmeCost(config(), WorkKind::Building, 400s, {}), 800);
    EXPECT_EQ(getImmeCost(config(), WorkKind::Research, 100s, {}), 300) << "research has no free time";
}

TEST(Price, OfSpecialItems)
{
    EXPECT_EQ(getSpItemCost(config(), ItemId(77), 3), 36);
    EXPECT_EQ(getSpItemCost(config(), ItemId(77), -3), 0);
    EXPECT_EQ(getSpItemCost(config(), ItemId(78), 3), 0);
}

TEST(Properties, SavingsHaveALimit)
{
    const auto saved = with(PROPERTYVALUE_TREATGOODSREDUCE, 0.95);
    EXPECT_DOUBLE_EQ(getTimePercentByPropertyValue1(config(), saved, PROPERTYVALUE_TREATGOODSREDUCE), 0.9);
    EXPECT_NEAR(getTimePercentByPropertyValue(config(), saved, PROPERTYVALUE_TREATGOODSREDUCE), 0.1, 1e-9);
    EXPECT_EQ(getTimePercentByPropertyValue(config(), with("TroopsAdd", 2), "TroopsAdd"), 1) << "no share";
    EXPECT_EQ(getTimePercentByPropertyValue(config(), {}, "nobody knows it"), 1);
}

TEST(Work, WorkersShareIt)
{
    const BuildingRow farm = building("food");
    BuildingQueueRow queue;
    queue.initMinFamer = 5;
    queue.initMaxFamer = 20;
    EXPECT_EQ(getCurFarmerBuildCostTime(farm, queue, 5, {}), 600s);
    EXPECT_EQ(getCurFarmerBuildCostTime(farm, queue, 10, {}), 300s);
    EXPECT_EQ(getCurFarmerBuildCostTime(farm, queue, 50, {}), 150s) << "there is room for 20";
    EXPECT_EQ(getCurFarmerBuildCostTime(farm, queue, 0, {}), 600s);
    EXPECT_EQ(getCurFarmerBuildCostTime(farm, queue, 5, with(PROPERTYVALUE_BUILDTIME, 0.25)), 450s);
    EXPECT_EQ(getCostTime(4, 2, 8, 60s, {}), 30s);

    TechRow research;
    research.time1 = 100s;
    EXPECT_EQ(getTechTime(research, building("college"), 4, {}), 50s);
    EXPECT_EQ(getTechTime(research, building("tower"), 4, {}), 100s);

    EXPECT_EQ(getFoodOutPerHour(2, farm), 100);
    EXPECT_EQ(getFoodOutPerHour(5, farm), 160);
    EXPECT_GT(yieldOf(farm, 2, {}, {}).hourly, 0);
    EXPECT_EQ(yieldOf(farm, 1, {}, {}).hourly, 0);
    BuildingRow narrow = farm;
    narrow.infarmer = narrow.inmaxfarmer;
    EXPECT_EQ(getFoodOutPerHour(9, narrow), 220) << "no span to share the difference over";
}

TEST(Work, BoostsCountForTheirOwnResource)
{
    const BuildingRow farm = building("food");
    const Properties better{{"OutType2", 0.1}, {"OutType1", 0.7}, {"OutTypeAll", 0.2}, {"OutTypeLimit", 0.5}};
    const OutputBoost running[] = {{"OutType2", 0.25}, {"OutTypeLimit", 0.05}, {"OutType3", 9}};
    const OutputEfficiency share = getResourceBuildingOutputEffeciency(farm, 4, better, running);
    EXPECT_DOUBLE_EQ(share.output, 0.55);
    EXPECT_DOUBLE_EQ(share.capacity, 1.1);
    EXPECT_DOUBLE_EQ(share.workersOutput, 0.4);
    EXPECT_DOUBLE_EQ(share.workersCapacity, 1);
}

TEST(Needs, CountBuildingsOfAKindFromALevelOn)
{
    const BuildingRow farm5 = building("food", 5), farm3 = building("food", 3);
    const std::vector<const BuildingRow*> city{&farm5, &farm3};
    EXPECT_TRUE(bHaveLevelCountBuilding(city, "food", 3, 2));
    EXPECT_FALSE(bHaveLevelCountBuilding(city, "food", 4, 2));
    EXPECT_TRUE(bHaveLevelBuilding(city, "food", 5));
    EXPECT_FALSE(bHaveLevelBuilding(city, "house", 0));
}

// --- What players write ---

TEST(TypedText, Length)
{
    const std::vector<std::pair<std::string, int>> cases{{"", 0},       {"abc", 3}, {"城堡", 4},
                                                         {"ab城堡", 6}, {"я", 0},   {"яяя", 4}};
    for (const auto& [text, length] : cases)
        EXPECT_EQ(getStringLength(text), length) << text;
    EXPECT_TRUE(isTooShort("Zoé", 4));
    for (const std::string_view enough : {"João", "城堡", "яяя"})
        EXPECT_FALSE(isTooShort(enough, 4)) << enough;
}

TEST(TypedText, Characters)
{
    EXPECT_FALSE(haveIllegalCharacter("abc_123"));
    EXPECT_TRUE(isPureNumber("007"));
    EXPECT_FALSE(isNotIDNumber("11010519491231002X"));
    for (const std::string_view text : {"", "abc-1", "a b", "城", "1\n"}) {
        EXPECT_TRUE(haveIllegalCharacter(text));
        EXPECT_FALSE(isPureNumber(text));
        EXPECT_TRUE(isNotIDNumber(text));
    }
}

} // namespace
