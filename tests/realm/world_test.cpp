// What the realm does for every feature, tried with features that exist only here.
#include "net/codes.hpp"
#include "realm/city/work.hpp"
#include "realm/gate.hpp"
#include "realm/properties.hpp"
#include "realm/tickets.hpp"
#include "realm/war/orders.hpp"
#include "realm_fixture.hpp"

#include <gmock/gmock.h>

namespace {

using namespace realm;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Lord = realm::Player;

constexpr std::int64_t CENTRE = 40001001, FARM = 30001001;

std::int64_t notesOf(Database& db, std::int64_t lord)
{
    return db.query("SELECT count(*) FROM note WHERE lord = ?", lord).first()->integer(0);
}

void note(World& world, std::int64_t lord)
{
    world.db().run("INSERT INTO note VALUES (?, ?)", lord, world.now().count());
}

class Core : public RealmFixture
{
protected:
    void SetUp() override {}
    void TearDown() override { world.reset(); }
    WorldOptions options() override
    {
        WorldOptions noting = RealmFixture::options();
        noting.onFault = [this, fail = noting.onFault](std::string_view what) {
            faults.emplace_back(what);
            fail(what);
        };
        return noting;
    }
    // Two lords, 1 and 2, in a realm with that feature.
    void openWith(FeatureParts parts)
    {
        parts.tables = {"CREATE TABLE note (lord INTEGER, at INTEGER)"};
        feature.emplace(std::move(parts));
        open();
        for (TestPlayer* lord : {&first, &second}) {
            *lord = player();
            lord->enter();
        }
    }
    void must(const std::function<void()>& work) { EXPECT_FALSE(world->transact(work)); }
    std::int64_t notes(std::int64_t lord) { return notesOf(world->db(), lord); }
    static std::ptrdiff_t timesHeard(const TestPlayer& lord, MsgCode code)
    {
        return std::ranges::count(lord.heard(), code, &Message::code);
    }

    std::optional<Feature> feature;
    TestPlayer first, second;
    std::vector<std::string> faults;
};

TEST_F(Core, WhatIsDeclaredTwiceStopsTheStart)
{
    const auto page = [](World&, const Query&) { return std::string(); };
    const std::pair<FeatureParts, const char*> cases[] = {
        {{.name = "lord"}, "'lord' is declared twice"},
        {{.name = ""}, "no name"},
        {{.name = "x", .pages = {{"/g-uc/login", page}}},
         "/g-uc/login is declared twice, by accounts and by x"},
        {{.name = "x", .requests = {{MsgCode::ROLE_INFO, nullptr}}}, "ROLE_INFO is declared twice"},
        {{.name = "x", .requests = {{MsgCode::PONG, nullptr}}}, "PONG, which no client sends"},
        {{.name = "x", .timers = {{"work", nullptr}}}, "'work' is declared twice"},
        {{.name = "x", .realmTimers = {{"work", nullptr}}}, "'work' is declared twice"},
        {{.name = "x", .hooks = {WorkRules{WorkKind::Building, nullptr, nullptr}}},
         "WorkRules for 1 is declared"},
    };
    for (const auto& [parts, words] : cases) {
        FeatureParts ahead = parts;
        ahead.comesFirst = parts.name == "lord" ? 200 : 0; // so that it is this one that ends, of the two
        const Feature wrong(ahead);
        std::string problem;
        EXPECT_FALSE(World::open(options(), config(), clock, &problem));
        EXPECT_THAT(problem, HasSubstr(words));
    }
}

TEST_F(Core, TheRealmsOwnTimerRunsAtItsMomentAndAFailedOneIsKept)
{
    static bool jammed;
    jammed = false;
    openWith({.name = "trial",
              .realmTimers = {{"bell",
                               [](World& realm, std::int64_t subject) {
                                   note(realm, subject);
                                   if (jammed)
                                       throw Refusal{"SYSTEM_BUSY"};
                               }}},
              .open = [](World& realm) { realm.setTimer("bell", 7, realm.now() + 1h); }});
    const Millis begun = world->now();
    pass(5h);
    EXPECT_EQ(world->db().query("SELECT at FROM note").first()->integer(0), Millis(begun + 1h).count());

    expectsFaults = jammed = true;
    must([&] { world->setTimer("bell", 8, world->now() + 1h); });
    pass(24h);
    EXPECT_THAT(faults, ElementsAre(HasSubstr("'bell' failed")));
    EXPECT_EQ(notes(8), 0);
    jammed = false;
    pass(1h);
    EXPECT_EQ(notes(8), 1);

    EXPECT_TRUE(world->transact([&] { world->setTimer("bel", 1, world->now()); }));
    EXPECT_THAT(faults.back(), HasSubstr("'bel'"));
}

TEST_F(Core, ATimerWhoseStatementFailsHoldsUpNoOther)
{
    openWith({.name = "trial",
              .realmTimers = {{"broken",
                               [](World& realm, std::int64_t) {
                                   realm.db().run(
                                       "INSERT INTO realm VALUES (1, 0, 0)"); // there is one already
                               }},
                              {"bell", note}},
              .open = [](World& realm) {
                  realm.setTimer("broken", 0, realm.now() + 1h);
                  realm.setTimer("bell", 7, realm.now() + 2h);
              }});
    expectsFaults = true;
    const Millis begun = world->now();
    pass(5h);
    EXPECT_EQ(notes(7), 1);
    EXPECT_EQ(world->now(), begun + 5h);
}

// As on a full disk, which tells only when all is to be saved.
TEST_F(Core, TimersThatCouldNotBeSavedHappenAtTheirOwnMomentsLater)
{
    static bool full;
    full = true;
    openWith({.name = "trial",
              .realmTimers = {{"bell",
                               [](World& realm, std::int64_t subject) {
                                   note(realm, subject);
                                   if (full)
                                       realm.db().run("INSERT INTO link VALUES (1, 2)");
                               }}},
              .open = [](World& realm) {
                  realm.db().run("CREATE TABLE link (id INTEGER PRIMARY KEY,"
                                 " other REFERENCES link DEFERRABLE INITIALLY DEFERRED)");
                  for (const int hour : {1, 2})
                      realm.setTimer("bell", hour, realm.now() + hour * 1h);
              }});
    expectsFaults = true;
    const Millis begun = world->now();
    pass(5h);
    EXPECT_EQ(notes(1) + notes(2), 0);
    full = false;
    pass(1min);
    for (const int hour : {1, 2})
        EXPECT_EQ(world->db().integer("SELECT at FROM note WHERE lord = ?", hour),
                  Millis(begun + hour * 1h).count());
}

TEST_F(Core, AFailedStatementTakesAllBackAndIsReported)
{
    openWith({.name = "trial"});
    expectsFaults = true;
    for (const char* wrong : {"SELECT nothing FROM note", "DELETE FROM note WHERE lord = ?",
                              "DELETE FROM timer; DELETE FROM note"}) {
        faults.clear();
        EXPECT_TRUE(world->transact([&] {
            note(*world, 1);
            world->send(1, MsgCode::ROLE_NOTICE, {});
            (void)world->db().query(wrong); // even where nobody looks
        }));
        EXPECT_THAT(faults, ElementsAre(HasSubstr(wrong)));
        EXPECT_EQ(notes(1), 0);
        EXPECT_FALSE(first.has(MsgCode::ROLE_NOTICE));
    }
}

TEST_F(Core, WhoeverHasChangedIsSettledAndALookSettlesNobody)
{
    static std::vector<std::int64_t> settled;
    openWith({.name = "trial",
              .power = [](const Lord& lord) { return 1000 * notesOf(lord.db(), lord.id()); },
              .settle =
                  [](Lord& lord) {
                      settled.push_back(lord.id());
                      lord.sendIfNew(MsgCode::ROLE_NOTICE,
                                     JsonWriter().member("any", notesOf(lord.db(), lord.id()) > 0));
                  }});
    const std::int64_t power = second.last(MsgCode::ROLE_INFO)["fightPower"].toInt();
    settled.clear();
    second.forgetHeard();
    first.ask(MsgCode::ACTIVITY_LIST, JsonWriter().member("gp", 1));
    EXPECT_THAT(settled, IsEmpty());

    for (int twice = 0; twice < 2; ++twice)
        must([&] {
            note(*world, 2);
            Lord(*world, 2).changed();
        });
    EXPECT_THAT(settled, ElementsAre(2, 2));
    EXPECT_EQ(second.last(MsgCode::ROLE_FIGHT_UPDATE)["v"].toInt(), power + 2000);
    EXPECT_EQ(timesHeard(second, MsgCode::ROLE_NOTICE), 1);
    EXPECT_FALSE(first.has(MsgCode::ROLE_FIGHT_UPDATE));
}

TEST_F(Core, AnActThatIsRefusedFailsAlone)
{
    openWith({.name = "trial"});
    const auto workers = [](int count) { return JsonWriter().member("bid", CENTRE).member("num", count); };
    const auto upgrade = JsonWriter().member("index", CENTRE).member("farmer", 0).member("quick", 0);
    must([&] {
        note(*world, 1);
        EXPECT_TRUE(world->transact([&] {
            note(*world, 2);
            EXPECT_FALSE(world->act(2, MsgCode::CITY_BUILDING_UPLEVEL, upgrade));
            throw Refusal{"SYSTEM_BUSY"};
        }));
        const auto refusal = world->act(1, MsgCode::CITY_BUILDING_FARMERCHANGE,
                                        JsonWriter().member("blist", std::vector{workers(9999)}));
        EXPECT_EQ(refusal.value().alert, "WORKER_THAN_MAX");
        EXPECT_FALSE(world->act(1, MsgCode::CITY_BUILDING_UPLEVEL, upgrade));
        EXPECT_FALSE(first.has(MsgCode::CITY_BUILDING_UPLEVEL)); // not before all is saved
    });
    EXPECT_EQ(notes(1), 1);
    EXPECT_EQ(notes(2), 0);
    EXPECT_TRUE(first.has(MsgCode::CITY_BUILDING_UPLEVEL));
    EXPECT_FALSE(first.has(MsgCode::ERROR_ALERT));
    EXPECT_FALSE(second.has(MsgCode::CITY_BUILDING_UPLEVEL));
    EXPECT_EQ(second.refusal(MsgCode::CITY_BUILDING_UPLEVEL, upgrade), "");
}

TEST_F(Core, WhatHasGrownKeepsItsRateWhenPropertiesChange)
{
    openWith({.name = "trial", .grant = [](Lord& lord, Properties& properties) {
                  if (notesOf(lord.db(), lord.id()) > 0)
                      properties[std::string(PROPERTYVALUE_OUTTYPEALL)] += 1;
              }});
    first.ask(MsgCode::CITY_BUILDING_STRUCT, JsonWriter()
                                                 .member("shopId", 103)
                                                 .member("index", FARM)
                                                 .member("farmer", 0)
                                                 .member("quick", 1)
                                                 .member("isFirst", 1));
    first.ask(MsgCode::CITY_BUILDING_FARMERCHANGE,
              JsonWriter().member("blist", std::vector{JsonWriter().member("bid", FARM).member("num", 1)}));
    const auto grown = [&] {
        return first.ask(MsgCode::CITY_RESOURCE_INFO, JsonWriter().member("bindex", FARM))["data"].toNumber();
    };
    const auto told = [&] {
        for (const Json property : first.last(MsgCode::ROLE_PROPERTY_UPDATE)["list"])
            if (property["name"].toText() == PROPERTYVALUE_OUTTYPEALL)
                return property["value"].toNumber();
        return -1.0;
    };
    pass(10min);
    const double before = grown();
    ASSERT_GT(before, 10);

    must([&] { changeProperties(Lord(*world, 1), [&] { note(*world, 1); }); });
    EXPECT_EQ(told(), 1);
    EXPECT_TRUE(first.has(MsgCode::ROLE_OUT_INFO));
    EXPECT_EQ(grown(), before);
    pass(10min);
    EXPECT_GT(grown(), 2.5 * before);

    must([&] { changeProperties(Lord(*world, 1), [&] { world->db().run("DELETE FROM note"); }); });
    EXPECT_EQ(told(), 0);
}

TEST_F(Core, ALordsTwoConnectionsDontOverhearEachOtherAndEndWithANewSignIn)
{
    openWith({.name = "trial"});
    JsonWriter ticket;
    must([&] { ticket = realm::crossTicketFor(*world, 1); });
    const Json issued = Json::parse(ticket.text()).value();
    const auto cross = [&](int lord) {
        TestPlayer away = player();
        away.connect();
        away.ask(MsgCode::MSG_CROSS_PLAYER_AUTH, JsonWriter()
                                                     .member("uid", lord)
                                                     .member("time", issued["time"].toInt())
                                                     .member("sid", 1)
                                                     .member("token", issued["token"].toText()));
        return away;
    };
    EXPECT_TRUE(cross(2).has(MsgCode::ERROR_ALERT)); // with another's ticket
    TestPlayer away = cross(1);
    EXPECT_TRUE(away.has(MsgCode::MSG_CROSS_PLAYER_INIT_RE));
    EXPECT_FALSE(first.has(MsgCode::MSG_CROSS_PLAYER_INIT_RE));
    EXPECT_TRUE(first.isConnected());
    EXPECT_THAT(world->signedIn(Link::Cross), ElementsAre(1));

    must([&] { world->sendToAll(world->signedIn(), MsgCode::ROLE_NOTICE, {}); });
    EXPECT_EQ(timesHeard(first, MsgCode::ROLE_NOTICE), 1);
    EXPECT_EQ(timesHeard(second, MsgCode::ROLE_NOTICE), 1);
    EXPECT_FALSE(away.has(MsgCode::ROLE_NOTICE));

    TestPlayer again = cross(1);
    EXPECT_FALSE(away.isConnected());
    EXPECT_TRUE(again.isConnected());
    first.enter();
    EXPECT_FALSE(again.isConnected());
    EXPECT_THAT(world->signedIn(Link::Cross), IsEmpty());
}

TEST_F(Core, AnAnswerIsNeverMadeUpAndOneThatIsOwedIsMissed)
{
    // A march of its own kind is sent by the feature, which forgets to tell of it.
    constexpr auto FORGOTTEN = MarchStatus(255);
    openWith({.name = "trial",
              .hooks = {war::MarchKind{.status = FORGOTTEN,
                                       .check = [](const Lord&, const war::March&) { return 0L; },
                                       .send = [](Lord&, MarchStatus, const Json&) {}}}});
    first.ask(MsgCode::CITY_QUICK_FREE, JsonWriter().member("bid", CENTRE));
    EXPECT_THAT(first.heard(), IsEmpty());

    expectsFaults = true;
    EXPECT_FALSE(war::order({*world, 1}, FORGOTTEN, {1, 1}, {}));
    EXPECT_THAT(faults, ElementsAre(HasSubstr("WORLD_ARMY_DP was granted without the answer")));
}

TEST_F(Core, APageHasItsType)
{
    openWith({.name = "trial",
              .pages = {{"/trial_", [](World&, const Query& query) { return query["a"]; }, "text/html"}}});
    const HttpReply reply = world->handlers().get("/trial_en?a=%3Cp%3E");
    EXPECT_EQ(reply.body, "<p>");
    EXPECT_EQ(reply.contentType, "text/html");
    EXPECT_EQ(world->handlers().get("/g-uc/servers").contentType, "application/json");
}

} // namespace
