#include "data/config.hpp"
#include "tests/test_folder.hpp"

#include "city/city_map.hpp"
#include "data/config/boosts.hpp"
#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/heroes.hpp"
#include "data/config/items.hpp"
#include "data/config/lord.hpp"
#include "data/config/map.hpp"
#include "data/config/notices.hpp"
#include "data/config/research.hpp"
#include "data/config/tasks.hpp"
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "rules/marches.hpp"
#include "rules/troops.hpp"
#include "rules/work.hpp"
#include "tests/expected_log.hpp"

#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <regex>
#include <set>

namespace {

// Tables of a test's own, in place of the game's.
class Tables : public testing::Test
{
protected:
    bool load(const TableKind& kind, std::string_view text, std::string_view language = "en")
    {
        EXPECT_TRUE(writeFile(folder / concat("config/", kind.name(), ".json"), text));
        return config.load(kind, SearchPath({folder}), language, &problems);
    }
    [[nodiscard]] std::string report() const
    {
        std::string lines;
        for (const ConfigProblem& problem : problems)
            lines += problem.text() + "\n";
        return lines;
    }

    const TestFolder folder{"tables"};
    Config config;
    ConfigProblems problems;
};

} // namespace

TEST_F(Tables, ADamagedRowIsLeftOutAndNamedByFileRowAndColumn)
{
    const ExpectedLog damaged("config/cityResource.json, row");
    ASSERT_TRUE(load(CityResourceRow::TABLE, R"([
        {"id": 1, "type": 1, "out": 600, "time": 300, "worker": 1},
        {"id": 2, "type": 1, "out": "lots", "time": 300, "worker": 1},
        {"id": 3, "type": 1, "out": 600, "worker": 1.5},
        {"id": "4", "type": 2, "out": "50", "time": 300, "worker": "nil"}])"));
    EXPECT_EQ(report(), "config/cityResource.json, row 2, column out: can't be \"lots\"\n"
                        "config/cityResource.json, row 3, column time: is missing\n"
                        "config/cityResource.json, row 3, column worker: can't be 1.5\n");
    EXPECT_EQ(config.all<CityResourceRow>().size(), 2u);
    EXPECT_EQ(config[CityResourceId(4)].out, 50); // numbers may be written as texts
    EXPECT_EQ(config.find(CityResourceId(2)), nullptr);
    EXPECT_EQ(config[CityResourceId(2)].out, 0);
}

TEST_F(Tables, AnUnreadableFileIsReportedAndCanBeTriedAgain)
{
    const ExpectedLog unreadable("config/level.json: ");
    EXPECT_FALSE(config.load(LevelRow::TABLE, SearchPath({folder}), "en", &problems));
    EXPECT_EQ(report(), "config/level.json: There is no file config/level.json\n");
    EXPECT_FALSE(load(LevelRow::TABLE, "[\n{\"id\": 1,\n"));
    EXPECT_NE(report().find("near line 3"), std::string::npos) << report();
    EXPECT_FALSE(load(LevelRow::TABLE, "{}"));

    problems.clear();
    EXPECT_TRUE(load(LevelRow::TABLE, R"([{"id": 1, "exp": 40}])"));
    EXPECT_TRUE(problems.empty());
    EXPECT_FALSE(load(LevelRow::TABLE, "nonsense"));
    EXPECT_EQ(config.all<LevelRow>().size(), 1u); // what was read before stays
}

TEST_F(Tables, FeaturesAddRowsInFilesOfTheirOwnButNoIdTwice)
{
    const ExpectedLog twice("stands in config/level.json already");
    ASSERT_TRUE(writeFile(folder / "config/level/a.json", R"([{"id": 3, "exp": 30}, {"id": 2, "exp": 20}])"));
    EXPECT_TRUE(config.load(LevelRow::TABLE, SearchPath({folder}), "en", &problems, {{"3", "exp", "33"}}));
    EXPECT_EQ(config.all<LevelRow>().find(3)->exp, 33);
    EXPECT_EQ(report(), ""); // the folder alone will do

    EXPECT_TRUE(load(LevelRow::TABLE, R"([{"id": 1, "exp": 10}, {"id": 2, "exp": 15}])"));
    EXPECT_EQ(report(), "config/level/a.json, row 2: stands in config/level.json already\n");
    EXPECT_EQ(config.all<LevelRow>().size(), 3u);
    EXPECT_EQ(config.all<LevelRow>().find(2)->exp, 20); // the later one holds
}

TEST_F(Tables, TextsComeInTheGamesLanguage)
{
    constexpr std::string_view ROWS = R"([
        {"id": 1, "desc": "Welcome", "desc_de": "Willkommen", "desc_fr": "nil", "desc_ru": ""},
        {"id": 2, "desc": "Bye", "desc_ru": 5}])";
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"en", "Welcome", "Bye"}, {"de", "Willkommen", "Bye"}, {"fr", "Welcome", "Bye"}, {"ru", "", "Bye"}};
    for (const auto& [language, first, second] : cases) {
        ASSERT_TRUE(load(GuideTextRow::TABLE, ROWS, language));
        EXPECT_EQ(config[GuideTextId(1)].desc, first) << language;
        EXPECT_EQ(config[GuideTextId(2)].desc, second) << language;
    }
    EXPECT_TRUE(problems.empty());
}

TEST_F(Tables, AWordListTranslatesWhatHasNoColumnOfItsOwn)
{
    ASSERT_TRUE(writeFile(folder / "text/ru/tables.txt",
                          "# guideText\nSpeed-up: %d min = Ускорение: %d мин\n"
                          "%d of %d days = Из %2$d {дня|дней|дней} %1$d\n"
                          "%s lasts %d days = %s длится %d {день|дня|дней}\n"
                          "Wait %s days = Ждать %s {день|дня|дней}\n"
                          "<txt0014,ffd27a>Bold\\s = <txt0014,ffd27a>Смелый\\s\n"
                          "Costs %d gold = Стоит %d золота\n"));
    const std::pair<const char*, const char*> cases[] = {
        {"Speed-up: 5 min", "Ускорение: 5 мин"},
        {"Speed-up: 1,500 min", "Ускорение: 1\u00A0500 мин"},
        {"2 of 21 days", "Из 21 дня 2"},
        {"%s lasts 1,002 days", "%s длится 1\u00A0002 дня"},
        {"Wait %s days", "Ждать %s {день|дня|дней}"}, // for who has the value
        {"<txt0014,ffd27a>Bold ", "<txt0014,ffd27a>Смелый "},
        {"Costs 2.5 gold", "Стоит 2,5 золота"},
        {"+12.5%", "+12,5\u00A0%"}, // no words
        {"Speed-up: 5 h", "Speed-up: 5 h"},
    };
    std::string rows = R"([{"id": 50, "desc": "Costs 5 gold", "desc_ru": "5 монет"})";
    for (int id = 1; const auto& [english, russian] : cases)
        rows += concat(R"(, {"id": )", id++, R"(, "desc": ")", english, "\"}");
    ASSERT_TRUE(load(GuideTextRow::TABLE, rows + "]", "ru"));
    for (int id = 1; const auto& [english, russian] : cases)
        EXPECT_EQ(config[GuideTextId(id++)].desc, russian) << english;
    EXPECT_EQ(config[GuideTextId(50)].desc, "5 монет");
}

TEST_F(Tables, PackedColumnsAreTakenApart)
{
    ASSERT_TRUE(load(BuildingRow::TABLE, R"([{"id": 10103, "countryId": 1, "type": "center", "level": 3,
        "nextlvid": "nil", "name": "", "desc": "", "nextlvdes": "", "icon": "", "iconWeight": 40001,
        "button": "info,upgrade", "infarmer": 0, "inmaxfarmer": 0, "farmer": 5, "food": 1, "wood": 2, "stone": 3,
        "gold": 4, "time": 90, "time2": 90, "power": 1, "info": "3,,7", "ext": "house:3,city:1",
        "buildLevel": "11002:10302-2", "ani": "7:120|45,3:60|-80"}])"))
        << report();
    ASSERT_TRUE(problems.empty()) << report();
    const BuildingRow& centre = config[BuildingId(10103)];
    EXPECT_FALSE(centre.nextlvid);
    EXPECT_EQ(centre.cost, (Stock{1, 2, 3, 4}));
    EXPECT_EQ(centre.button, (std::vector<std::string>{"info", "upgrade"}));
    EXPECT_EQ(centre.info, (std::vector<std::string>{"3", "", "7"}));
    ASSERT_EQ(centre.buildLevel.size(), 2u);
    EXPECT_EQ(centre.buildLevel[0].count, 1);
    EXPECT_EQ(centre.buildLevel[1].building, BuildingId(10302));
    EXPECT_EQ(centre.buildLevel[1].count, 2);
    EXPECT_EQ(centre.ani.at(1).y, -80);
    EXPECT_EQ(allowedBuildings(centre, "house"), 3);
    EXPECT_EQ(allowedBuildings(centre, "market"), 1);

    ASSERT_TRUE(
        load(ConstRow::TABLE, R"([{"id": 4, "data": "10:5,100:3,1000:2"}, {"id": 20, "data": "200"}])"));
    const std::pair<double, double> prices[] = {{0, 0}, {-1, 0}, {10, 5}, {11, 3}, {1000, 2}, {5000, 2}};
    for (const auto& [amount, price] : prices)
        EXPECT_EQ(getXresPrice(config, ConstKey::CK_FOOD_BUY_PRICE_LIST, amount), price) << amount;
    EXPECT_EQ(constant(config, ConstKey::CK_PLAYER_CHANGE_NAME_COST), 200);
}

// The game's own tables.
class GameTables : public testing::Test
{
protected:
    static Config loadIn(std::string_view language)
    {
        Config config;
        ConfigProblems problems;
        EXPECT_TRUE(config.loadAll(resources(), language, &problems));
        for (const ConfigProblem& problem : problems)
            ADD_FAILURE() << problem.text();
        return config;
    }
    const Config config = loadIn("en");
};

// A misspelt folder would never be read, and two kinds of one name would read each other's rows.
TEST_F(GameTables, EveryFileBelongsToOneTable)
{
    std::multiset<std::string> read;
    for (const TableKind* kind : TableKind::all())
        for (const std::string& file : kind->filesIn(resources()))
            read.insert(file);
    for (const std::string& file : resources().listBelow("config", ".json"))
        EXPECT_EQ(read.count(file), 1u) << file;
}

TEST_F(GameTables, HaveTheirTextsInChinese)
{
    EXPECT_EQ(loadIn("hans")[ItemId(9001)].name, "粮食");
}

TEST_F(GameTables, EveryIdLeadsToARow)
{
    const auto exists = [this](const auto& id, const auto& from) {
        EXPECT_TRUE(!id || config.find(id)) << "row " << from.id.number() << " names " << id.number();
    };
    const auto allExist = [&](const auto& list, const auto& from) {
        for (const auto& [id, count] : list)
            exists(id, from);
    };
    for (const BuildingRow& row : config.all<BuildingRow>()) {
        exists(row.nextlvid, row);
        exists(row.openLevel, row);
        allExist(row.show, row);
        for (const BuildingNeed& need : row.buildLevel)
            exists(need.building, row);
    }
    for (const BuildingShopRow& row : config.all<BuildingShopRow>())
        exists(row.buildingId, row);
    for (const TechRow& row : config.all<TechRow>()) {
        exists(row.nextid, row);
        EXPECT_TRUE(config.all<LordInfoRow>().find(row.exttype)) << row.exttype;
        for (const BuildingId building : row.buildLevel)
            exists(building, row);
    }
    for (const TaskRow& row : config.all<TaskRow>()) {
        exists(row.next, row);
        allExist(row.awards, row);
    }
    for (const ItemRow& row : config.all<ItemRow>())
        allExist(row.contents, row);
    for (const HeroRow& row : config.all<HeroRow>()) {
        exists(row.soldierId, row);
        exists(row.materials.first, row);
        for (const auto& [stage, skill] : row.skills)
            exists(skill, row);
    }
    for (const CountryRow& row : config.all<CountryRow>()) {
        EXPECT_EQ(row.specialTroop.size(), row.desc.size());
        for (const SoldierId soldier : row.specialTroop)
            exists(soldier, row);
        for (const HeroId hero : row.specialHero)
            exists(hero, row);
    }
    for (const LevelRow& row : config.all<LevelRow>())
        for (const auto& [item, count] : row.rewards)
            EXPECT_TRUE(config.find(item)) << item.number();
}

// A lord who builds whatever a level asks for must get to the top, and nothing may ask for itself.
TEST_F(GameTables, EveryBuildingCanBeBuiltToTheTop)
{
    for (const CountryRow& country : config.all<CountryRow>()) {
        std::set<std::pair<std::string, int>> built;
        bool more = true;
        while (more) {
            more = false;
            for (const BuildingRow& row : config.all<BuildingRow>()) {
                const std::string key = buildingKey(row);
                const auto stands = [&](BuildingId id) {
                    return !id || built.contains({buildingKey(config[id]), config[id].level});
                };
                const bool ready =
                    row.countryId == country.id && !built.contains({key, row.level}) &&
                    (row.level == 1 || built.contains({key, row.level - 1})) && stands(row.openLevel) &&
                    std::all_of(row.buildLevel.begin(), row.buildLevel.end(),
                                [&](const BuildingNeed& need) { return stands(need.building); });
                if (ready)
                    more = built.emplace(key, row.level).second;
            }
        }
        const auto rows = std::count_if(config.all<BuildingRow>().begin(), config.all<BuildingRow>().end(),
                                        [&](const BuildingRow& row) { return row.countryId == country.id; });
        EXPECT_EQ(std::ptrdiff_t(built.size()), rows) << country.name;
    }
}

// The town centres' limits are written in one file, the plots in another.
TEST_F(GameTables, TheLandHasAPlotForEachBuildingThatIsAllowed)
{
    std::map<std::string, int> most;
    std::map<int, int> plots; // by their ground
    for (const BuildingRow& centre : config.all<BuildingRow>())
        for (const BuildingShopRow& offer : config.all<BuildingShopRow>())
            if (const std::string& type = config[offer.buildingId].type; centre.type == BUILDING_TYPE_CENTER)
                most[type] = std::max(most[type], allowedBuildings(centre, type));
    for (const CityPlot& plot : cityMap().plots())
        ++plots[plot.range];
    for (const BuildingShopRow& offer : config.all<BuildingShopRow>()) {
        const BuildingRow& building = config[offer.buildingId];
        EXPECT_EQ(plots[building.iconWeight], most[building.type]) << building.name;
    }
}

// Whoever pays for an upgrade finds that his workers do as much as before, or more.
TEST_F(GameTables, NoCrewDoesLessAfterAnUpgrade)
{
    for (const BuildingRow& level : config.all<BuildingRow>()) {
        const BuildingRow* const next = config.find(level.nextlvid);
        for (int crew = next ? next->infarmer : 1; next && crew <= level.inmaxfarmer; ++crew) {
            const auto timeAt = [crew](const BuildingRow& row) {
                return getCostTime(crew, row.infarmer, row.inmaxfarmer, 60s, {});
            };
            const std::string what = concat(level.name, " of level ", level.level, " with ", crew);
            const Yield before = yieldOf(level, crew, {}), after = yieldOf(*next, crew, {});
            EXPECT_GE(std::llround(after.hourly), std::llround(before.hourly)) << what;
            EXPECT_GE(std::llround(after.capacity), std::llround(before.capacity)) << what;
            if (level.out1 == 0) {
                EXPECT_LE(timeAt(*next), timeAt(level)) << what;
            }
        }
    }
}

// Who has that much already would pay for nothing.
TEST_F(GameTables, BoostsOfBuildersAndScholarsTellWhereTheyEnd)
{
    for (const BuffListRow& row : config.all<BuffListRow>())
        if (row.property == PROPERTYVALUE_BUILDTIME || row.property == PROPERTYVALUE_TECHTIME) {
            EXPECT_NE(row.desc.find(concat(std::lround(100 * MOST_TIME_SAVED), '%')), std::string::npos);
        }
}

// "Attack of all soldiers +5%" beside "AtkBigType5:0.05", in whichever table.
TEST_F(GameTables, RowsGiveTheSharesThatTheyTell)
{
    const std::regex told(R"(([\d.]+)%)"), given(R"((\w+):(-?[\d.]+))");
    using Matches = std::sregex_iterator;
    for (const std::string& file : resources().listBelow("config", ".json")) {
        const Json rows = Json::parse(resources().read(file).value()).value();
        for (const Json row : rows) {
            const std::string words = row["desc"].toText(row["describe"].toText());
            std::string effect;
            for (const char* const column : {"effect", "extPer", "useEffect", "ext"})
                effect += row[column].toText() + ' ';
            std::set<long> toldShares, shares; // in thousandths
            for (Matches match(words.begin(), words.end(), told); match != Matches(); ++match)
                toldShares.insert(std::lround(std::stod((*match)[1]) * 10));
            for (Matches match(effect.begin(), effect.end(), given); match != Matches(); ++match)
                if (const LordInfoRow* const property = config.all<LordInfoRow>().find((*match)[1].str());
                    property && property->isPercent)
                    shares.insert(std::lround(std::stod((*match)[2]) * 1000));
            if (!toldShares.empty() && !shares.empty()) {
                EXPECT_EQ(toldShares, shares) << file << ", " << row["id"].toText() << ": " << words;
            }
        }
    }
}

TEST_F(GameTables, ItemsSayHowMuchTheyBringAndHowLongTheyLast)
{
    const std::set<int> amounts{ITEM_USE_TYPE_VIPEXP, ITEM_USE_TYPE_GOLD,    ITEM_USE_TYPE_FOOD,
                                ITEM_USE_TYPE_WOOD,   ITEM_USE_TYPE_STONE,   ITEM_USE_TYPE_DIAMOND,
                                ITEM_USE_TYPE_ENERGY, ITEM_USE_TYPE_LORDEXP, ITEM_USE_TYPE_SERVANTEXP};
    const auto says = [](const std::string& words, std::int64_t count, std::string_view unit) {
        return std::regex_search(words, std::regex(concat("\\b", numberText(count), unit)));
    };
    for (const ItemRow& item : config.all<ItemRow>()) {
        const std::int64_t time = item.seeEffect.count();
        if (amounts.contains(item.useType)) {
            EXPECT_TRUE(says(item.name, std::int64_t(item.useEffect), "\\b")) << item.name;
            EXPECT_TRUE(says(item.describe, std::int64_t(item.useEffect), "\\b")) << item.describe;
        } else if (time > 0) {
            const std::string words = concat(item.name, ' ', item.describe);
            EXPECT_TRUE(says(words, time / 60, " min") || says(words, time / 3600, " hour") ||
                        says(words, time / 86400, " day"))
                << words;
        }
    }
}

TEST_F(GameTables, SkillsDoWhatTheySayAndCarriagesTellWhatTheirLoadWeighs)
{
    using enum SoldierKind;
    const std::map<SoldierKind, std::string> enemies{{None, "every enemy"},    {Infantry, "infantry"},
                                                     {Cavalry, "cavalry"},     {Archers, "archers"},
                                                     {Siege, "siege engines"}, {Trap, "traps"}};
    const auto percent = [](double share) { return concat(" +", std::lround(share * 100), '%'); };
    for (const SoldierSkillRow& skill : config.all<SoldierSkillRow>())
        EXPECT_EQ(skill.desc,
                  concat(skill.attack > 0 ? "Attack" : "Defence", percent(skill.attack + skill.defense),
                         " against ", enemies.at(skill.against), '.'));
    for (const HeroSkillRow& skill : config.all<HeroSkillRow>()) {
        const LordInfoRow& property = *config.all<LordInfoRow>().find(skill.exttype);
        if (property.isPercent)
            EXPECT_EQ(skill.skilldesc, property.name + percent(skill.ext));
        else
            EXPECT_TRUE(skill.skilldesc.starts_with(concat(std::lround(skill.ext), " more ")))
                << skill.skilldesc;
    }
    for (const MapEventRow& event : config.all<MapEventRow>())
        if (const std::int64_t weight = event.isCarriage() ? weightOf(config, event.reward) : 1; weight > 1) {
            EXPECT_NE(event.desc.find(concat(" weighs ", weight, " times as much as food.")),
                      event.desc.npos);
        }
}

// Whoever waits, or brings more resources, isn't asked for more diamonds.
TEST_F(GameTables, WhatIsLessByAHundredthCostsNoMore)
{
    using enum ConstKey;
    for (const ConstKey prices :
         {CK_BUILD_TIME_COST, CK_TRAIN_TIME_COST, CK_TECH_TIME_COST, CK_TREAT_TIME_COST,
          CK_FOOD_BUY_PRICE_LIST, CK_WOOD_BUY_PRICE_LIST, CK_STONE_BUY_PRICE_LIST, CK_GOLD_BUY_PRICE_LIST}) {
        const auto costOf = [&](double amount) { return getXresPrice(config, prices, amount) * amount; };
        for (double amount = 100; amount < 1e8; amount *= 1.01)
            ASSERT_LE(costOf(amount), costOf(amount * 1.01)) << int(prices) << ", " << amount;
    }
}
