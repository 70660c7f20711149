// Saves outlive versions: an old one is played on, a newer one is left alone.
#include "data/config/buildings.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/player.hpp"
#include "realm_fixture.hpp"
#include "tests/test_folder.hpp"

#include <gmock/gmock.h>

namespace {

using namespace realm;
using testing::HasSubstr;

constexpr std::string_view FIRST_SAVE =
#include "saves/first.inc"
    ;

std::vector<std::string> column(Database& db, std::string_view query)
{
    std::vector<std::string> texts;
    for (const DbRow& row : db.query(query))
        texts.emplace_back(row.text(0));
    return texts;
}

class Saves : public RealmFixture
{
protected:
    void SetUp() override {}
    WorldOptions options() override
    {
        WorldOptions inFile = RealmFixture::options();
        inFile.file = folder / "realm.db";
        inFile.seed = ++starts;
        return inFile;
    }
    void reopen()
    {
        world.reset();
        open();
    }
    void openFirstSave()
    {
        const auto db = Database::open(folder / "realm.db");
        for (const std::string_view statement : split(FIRST_SAVE, '\n'))
            ASSERT_TRUE(statement.empty() || db->run(statement)) << db->problem();
        open();
    }
    std::string whyItDoesNotOpen()
    {
        world.reset();
        std::string problem;
        EXPECT_FALSE(World::open(options(), config(), clock, &problem));
        return problem;
    }

    const TestFolder folder{"saves"};
    std::uint64_t starts = 0;
};

// Its lord has three buildings of his own, gathers in a grove, and has a minute left of the town centre's
// second level.
TEST_F(Saves, OneOfTheFirstVersionIsPlayedOn)
{
    constexpr std::int64_t CENTRE = 40001001, FARM = 30001001;
    openFirstSave();
    TestPlayer lord = player(R"({"account":"veteran1","pwd":"oldtimes1"})");
    lord.enter();
    EXPECT_EQ(lord.last(MsgCode::ROLE_INFO)["gem"].toInt(), 50);
    EXPECT_EQ(lord.last(MsgCode::ROLE_INFO)["food"].toInt(), 1120);
    // Nothing that he has is founded again.
    EXPECT_EQ(lord.last(MsgCode::CITY_RAND_RESOURCE_UPDATE)["list"].size(), 2u);
    EXPECT_EQ(lord.last(MsgCode::CITY_BUILDING_DATE_LINE)["lines"].at(0)["buildId"].toInt(), CENTRE);
    for (const Json task : lord.last(MsgCode::TASK_LIST)["list"])
        EXPECT_NE(task["defId"].toInt(), 1001);
    EXPECT_EQ(world->foundedAt(), Millis(1798289661854));

    const std::int64_t power = lord.last(MsgCode::ROLE_INFO)["fightPower"].toInt();
    pass(10min);
    const BuildingId raised(lord.last(MsgCode::CITY_BUILDING_UPLEVEL_FINISH)["defId"].toInt());
    EXPECT_EQ(config()[raised].level, 2);
    EXPECT_EQ(lord.last(MsgCode::ROLE_FIGHT_UPDATE)["v"].toInt(), power + config()[raised].power);
    lord.ask(MsgCode::CITY_GET_RESOURCE, JsonWriter().member("index", FARM));
    EXPECT_GT(lord.last(MsgCode::ROLE_FOOD_UPDATE)["value"].toInt(), 1120);
}

// No save takes a step twice, so a change of one would only reach new saves. The list grows with the steps,
// and none of its lines is ever changed.
TEST(SaveSteps, SayWhatTheySaidWhenSavesTookThem)
{
    std::string steps;
    for (const FeatureParts& feature : Feature::all())
        for (const char* const step : feature.tables)
            steps += concat(feature.name, ": ", step, '\n');
    EXPECT_EQ(steps, readFile("tests/realm/saves/steps.txt").value_or(""));
}

TEST_F(Saves, AnOldOneEndsUpWithTheTablesOfANewOne)
{
    constexpr std::string_view COLUMNS =
        "SELECT t.name || ' ' || coalesce(c.name || ' ' || c.type, '') FROM sqlite_master t"
        " LEFT JOIN pragma_table_info(t.name) c ORDER BY t.name, c.cid";
    openFirstSave();
    std::string problem;
    const auto fresh = World::open(RealmFixture::options(), config(), clock, &problem);
    ASSERT_TRUE(fresh) << problem;
    EXPECT_EQ(column(world->db(), COLUMNS), column(fresh->db(), COLUMNS));
}

// Once they stood in texts, between marks that somebody could type.
TEST_F(Saves, TheRealmsOwnWordsInOldRecordsAreStillInEachLanguage)
{
    open();
    TestPlayer ann = newLord("preset ally");
    const std::int64_t own = alliance::idOf(inRealm(ann));
    const std::string name = R"(\\u0001)";
    Database& db = world->db();
    db.run("DELETE FROM alliance_log");
    db.run("INSERT INTO alliance_log VALUES (NULL, ?, 1, 1, ?)", own,
           concat(R"({"info":[")", name, R"(","\u0001Militia\u0001"]})"));
    db.run("INSERT INTO chat_line (channel, alliance, line) VALUES ('world', 0, ?)",
           concat(R"({"name":")", name, R"(","content":"Hello"})"));
    db.run("UPDATE alliance SET notice = char(1) || 'Militia' || char(1) WHERE id = ?", own);
    db.run("UPDATE save_steps SET taken = taken - 3 WHERE feature = 'language'");
    reopen();

    ann = player(ann.account());
    ann.enter();
    readIn(ann, "de");
    const Json line = ann.ask(MsgCode::ALLIANCE_LOG)["list"].at(0)["info"];
    EXPECT_EQ(line.at(0).toText(), R"(\u0001)");
    EXPECT_EQ(line.at(1).toText(), "Miliz");
    EXPECT_EQ(ann.ask(MsgCode::FAMILY_INIT)["notice"].toText(), "Militia");
    const Json chat = ann.ask(MsgCode::GET_CHAT_RECORD)["worldList"];
    EXPECT_EQ(chat.at(chat.size() - 1)["name"].toText(), R"(\u0001)");
}

TEST_F(Saves, EachStepAndEachFoundingRunsOnceAndANewerSaveIsRefused)
{
    const auto version = [](std::vector<const char*> steps) {
        return FeatureParts{.name = "pets", .tables = std::move(steps), .found = [](realm::Player& lord) {
                                lord.db().run("INSERT INTO pet (name) VALUES ('cat')");
                            }};
    };
    const char* const create = "CREATE TABLE pet (name TEXT)";
    const char* const rename = "UPDATE pet SET name = name || 'fish'";
    open();
    player().enter();
    {
        const Feature pets(version({create}));
        reopen();
        EXPECT_THAT(column(world->db(), "SELECT name FROM pet"), testing::ElementsAre("cat"));
    }
    {
        const Feature pets(version({create, rename, "DROP TABLE nothing"}));
        EXPECT_THAT(whyItDoesNotOpen(), HasSubstr("step 3 of pets"));
    }
    {
        const Feature pets(version({create, rename}));
        reopen();
        reopen();
        player().enter();
        EXPECT_THAT(column(world->db(), "SELECT name FROM pet"), testing::ElementsAre("catfish", "cat"));
        world.reset();
    }
    const auto saved = readFile(folder / "realm.db");
    EXPECT_THAT(whyItDoesNotOpen(), HasSubstr("newer version"));
    const Feature pets(version({create}));
    EXPECT_THAT(whyItDoesNotOpen(), HasSubstr("newer version"));
    EXPECT_EQ(readFile(folder / "realm.db"), saved);
}

TEST_F(Saves, TheDiceAndTheDayOfFoundingStay)
{
    open();
    const std::uint64_t cast = world->dice("bandits", 1, 2);
    const Millis founded = world->foundedAt();
    const int lot = world->random(1'000'000);
    pass(48h);
    reopen();
    EXPECT_EQ(world->dice("bandits", 1, 2), cast);
    EXPECT_EQ(world->foundedAt(), founded);
    EXPECT_NE(world->random(1'000'000), lot);
    EXPECT_NE(world->dice("bandits", 2, 1), cast);
    EXPECT_NE(world->dice("chests", 1, 2), cast);

    world.reset();
    std::filesystem::remove(folder / "realm.db");
    open();
    EXPECT_NE(world->dice("bandits", 1, 2), cast);
}

TEST_F(Saves, ADayThatIsOverIsPaidOnceHoweverSoonTheNextStartComes)
{
    open();
    setUp(newLord(), "open 12; did tradeArmy 50");
    pass(24h - world->now() % 24h - 20s);
    pass(30s);
    const auto prizes = [this] {
        return world->db().integer("SELECT count(*) FROM mail WHERE json_extract(content, '$.id') = 3201");
    };
    EXPECT_EQ(prizes(), 1);
    reopen();
    EXPECT_EQ(prizes(), 1);
}

// No feature pays again for what was over before the start.
TEST_F(Saves, AFortnightPaysTheSameIfEachDayBeginsWithANewStart)
{
    const auto paid = [this](bool restarts) {
        world.reset();
        std::filesystem::remove(folder / "realm.db");
        clock = ManualClock();
        starts = 0;
        open();
        TestPlayer ann = newLord("preset town");
        ann.disconnect();
        for (int day = 0; day < 14; ++day) {
            setUp(ann, "did tradeArmy 700; did dailyBuilding 5; did event 2 2; did pillage 60000 9001;"
                       " did recharged 300");
            pass(24h - world->now() % 24h - 20s);
            pass(21s);
            if (restarts)
                reopen();
        }
        player(ann.account()).enter();
        return column(world->db(), "SELECT content || items FROM mail ORDER BY 1");
    };
    const std::vector<std::string> once = paid(false);
    EXPECT_GT(once.size(), 50u);
    EXPECT_EQ(paid(true), once);
}

TEST_F(Saves, HoldTheNewestNoticesThatALordHasMissedUntilHeIsBack)
{
    open();
    TestPlayer ann = newLord("notice 20 0:1"); // told at once
    ann.disconnect();
    std::vector<std::string> missed;
    for (int i = 1; i <= 21; ++i) {
        missed.push_back(concat(i, ":1"));
        setUp(ann, "notice 20 " + missed.back());
    }
    missed.erase(missed.begin());
    reopen();

    ann = player(ann.account());
    const auto toldAtEntry = [&ann] {
        ann.enter();
        std::vector<std::string> places;
        for (const Message& message : ann.heard())
            if (message.code == MsgCode::ROLE_NOTICE)
                places.push_back(message.content["txt"].at(0).toText());
        return places;
    };
    EXPECT_EQ(toldAtEntry(), missed);
    ann.disconnect();
    EXPECT_THAT(toldAtEntry(), testing::IsEmpty());
}

class SavesOfPhones : public Saves
{
protected:
    WorldOptions options() override
    {
        WorldOptions phones = Saves::options();
        phones.simulatesPlatforms = true;
        return phones;
    }
    bool holds(std::string_view secret)
    {
        world.reset();
        return readFile(folder / "realm.db").value().find(secret) != std::string::npos;
    }
};

// It opens doors on another platform.
TEST_F(SavesOfPhones, HoldNoTokenOfQQNorDoesAnOlderOneOnceItIsPlayedOn)
{
    constexpr std::string_view TOKEN = "sesame";
    open();
    const Json account = player().get(concat("/g-uc/qqLogin?openid=ann&expiresTime=1&token=", TOKEN))["cn"];
    const Json ticket = player().get(concat("/g-uc/login?account=", account["account"].toText(),
                                            "&pwd=", account["pwd"].toText(), "&sid=&source="))["cn"];
    EXPECT_EQ(ticket["qqOpenId"].toText(), "ann");
    EXPECT_EQ(ticket["qqAccessToken"].toText(), TOKEN);
    EXPECT_FALSE(holds(TOKEN));

    const auto db = Database::open(folder / "realm.db");
    for (const char* change :
         {"ALTER TABLE account DROP COLUMN drawn", "ALTER TABLE account DROP COLUMN from_platform",
          "ALTER TABLE account ADD COLUMN qq_token TEXT", "UPDATE account SET qq_token = 'sesame'",
          "UPDATE save_steps SET taken = 9 WHERE feature = 'accounts'"})
        ASSERT_TRUE(db->run(change));
    open();
    EXPECT_FALSE(holds(TOKEN));
}

} // namespace
