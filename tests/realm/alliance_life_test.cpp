// What members do for each other: help, research, privileges, forts, and fallen cities.
#include "data/config/currencies.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/shield.hpp"
#include "realm/war/orders.hpp"
#include "realm_fixture.hpp"
#include "rules/alliance_research.hpp"

namespace {

using namespace realm;
using enum MsgCode;

constexpr int FIELDS = 1, LODGE = 2; // technologies; the second builds on the first

JsonWriter study(int techid, int quick = 0)
{
    return JsonWriter().member("techId", techid).member("quick", quick);
}

class RealmAllianceLife : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        ann = lordIn("Oaks");
        bo = lordIn("Oaks");
    }
    TestPlayer lordIn(std::string_view alliance)
    {
        return newLord(
            concat("city 8; level 8; shield 0s; stock 1000000; diamonds 1000; alliance ", alliance));
    }
    // Of what is asked for then.
    JsonWriter donation(int row, int slot = 1, Millis late = 0ms)
    {
        return JsonWriter()
            .member("techId", row)
            .member("resourceId", resourceToDonate(world->now() - late).item)
            .member("num", 1)
            .member("number", slot);
    }
    std::vector<std::string> column(std::string_view query)
    {
        std::vector<std::string> texts;
        for (const DbRow& row : world->db().query(query))
            texts.emplace_back(row.text(0));
        return texts;
    }
    double property(const TestPlayer& lord, std::string_view name)
    {
        return propertyOf(propertiesOf(inRealm(lord)), name);
    }
    std::int64_t has(const TestPlayer& lord, ItemId item) { return owned(inRealm(lord), item); }

    // The town centre grows, for so long.
    PlotId beginBuilding(const TestPlayer& lord, Millis time, WorkKind kind = WorkKind::Building)
    {
        const realm::Player player = inRealm(lord);
        const std::vector<Building> buildings = buildingsOf(player);
        const Building centre = *std::ranges::find(buildings, &centreOf(player), &Building::row);
        const Work work{centre.plot, kind, centre.row->nextlvid.number(), world->now() + time};
        EXPECT_EQ(attempt([&] { beginWork(player, work); }), "");
        return centre.plot;
    }
    void fill(TestPlayer& lord, int row)
    {
        std::string refusal;
        while (refusal.empty())
            refusal = lord.refusal(FAMILY_TECH_GIVEN, donation(row));
        EXPECT_EQ(refusal, "FAMILY_TECH_DONATED");
    }
    void attack(const TestPlayer& by, const TestPlayer& lord)
    {
        setUp(by, concat("soldiers 107 500; give ", ENERGY.number(), " 20"));
        const auto refusal =
            war::order(inRealm(by), EXPED_STATE_OCC, homeOf(inRealm(lord)), {{SoldierId(107), 500}});
        ASSERT_FALSE(refusal) << refusal->alert;
        pass(10min);
    }

    TestPlayer ann, bo; // the leader, and a member
};

TEST_F(RealmAllianceLife, EachAllyShortensAWorkOnceAndTheCallEndsWithIt)
{
    const PlotId plot = beginBuilding(bo, 10h);
    const JsonWriter index = JsonWriter().member("index", plot);
    const JsonWriter call = JsonWriter().member("uid", plot).member("roleUid", bo.id());
    const auto left = [&] { return workAt(inRealm(bo), plot)->left(world->now()); };
    EXPECT_EQ(ann.refusal(FAMILY_HELP, index), "FAMILY_HELP_NO_WORK");
    EXPECT_EQ(bo.refusal(FAMILY_HELP, index), "");
    EXPECT_EQ(bo.refusal(FAMILY_HELP, index), "FAMILY_HELP_ASKED");

    bo.ask(FAMILY_SET_HELP, call);
    lordIn("Elms").ask(FAMILY_SET_HELP, call);
    EXPECT_EQ(left(), 10h) << "neither he nor a stranger can help";
    ann.ask(FAMILY_SET_HELP, call);
    ann.ask(FAMILY_HELP_ALL);
    EXPECT_EQ(left(), 10h - 6min);
    EXPECT_EQ(has(ann, CONTRIBUTION), 5);
    EXPECT_EQ(alliance::of(inRealm(ann))->exp, 5);

    bo.enter();
    EXPECT_EQ(bo.last(BULID_ID_LIST)["list"].at(0)["bulidUid"].toInt(), plot.number());
    setUp(bo, "finish");
    EXPECT_EQ(bo.last(FAMILY_HELP_LIST)["behelp"].size(), 0U);

    // The next work there can be helped anew, here to its end, and by the last of a day's fifty helps.
    beginBuilding(bo, 50s);
    EXPECT_EQ(bo.refusal(FAMILY_HELP, index), "");
    setUp(ann, "did unionHelp 48");
    ann.ask(FAMILY_HELP_ALL);
    EXPECT_FALSE(workAt(inRealm(bo), plot));
    EXPECT_EQ(ann.refusal(FAMILY_HELP_ALL), "FAMILY_HELP_NOT_TIMES");
    pass(24h);
    EXPECT_EQ(ann.refusal(FAMILY_HELP_ALL), "");
}

TEST_F(RealmAllianceLife, DonationsAndStudiesGoByTheRealmsOwnFigures)
{
    const AllianceTechRow& row = *findAllianceTech(config(), FIELDS, 1);
    const std::int64_t food = has(bo, FOOD_GET);
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(201)), "FAMILY_TECH_UNLOCK");
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(102)), "FAMILY_TECH_DONATED");
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(101, 1000)), "FAMILY_TECH_NO_SLOT");
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(101, 1, 30min)), "FAMILY_TECH_NO_SLOT");
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(101)), "");
    EXPECT_EQ(food - has(bo, FOOD_GET), row.cost.food);
    EXPECT_EQ(ann.refusal(FAMILY_TECH_UPDATING, study(FIELDS)), "FAMILY_TECH_POINT_NOT_ENOUGH");

    fill(bo, 101);
    const double before = property(bo, row.exttype);
    EXPECT_EQ(bo.refusal(FAMILY_TECH_UPDATING, study(FIELDS)), "FAMILY_NOT_DEGREE");
    EXPECT_EQ(ann.refusal(FAMILY_TECH_UPDATING, study(FIELDS)), "");
    EXPECT_EQ(ann.refusal(FAMILY_TECH_UPDATING, study(FIELDS, 1)), "FAMILY_TECH_UPING");
    EXPECT_EQ(bo.refusal(FAMILY_TECH_UPDATING_SPEED, JsonWriter().member("techId", FIELDS)),
              "FAMILY_NOT_DEGREE");
    pass(row.time);
    EXPECT_DOUBLE_EQ(property(bo, row.exttype) - before, row.ext);

    fill(ann, 201);
    EXPECT_EQ(ann.refusal(FAMILY_TECH_UPDATING, study(LODGE, 1)), "");
    EXPECT_EQ(1000 - has(ann, DIAMOND_GET), studyPrice(config(), findAllianceTech(config(), LODGE, 1)->time));

    setUp(bo, "alliance-expelled");
    EXPECT_DOUBLE_EQ(property(bo, row.exttype), before);
}

TEST_F(RealmAllianceLife, FourHoursOfDonationsRaiseTheAllianceAndThenNeedARest)
{
    setUp(bo, "alliance-tech 1 6");
    int donations = 0;
    while (bo.refusal(FAMILY_TECH_GIVEN, donation(107)).empty())
        ++donations;
    EXPECT_EQ(donations, 24);
    EXPECT_EQ(alliance::of(inRealm(bo))->level, 2);
    EXPECT_EQ(bo.refusal(FAMILY_TECH_CLEAR_TIME), "");
    EXPECT_EQ(has(bo, DIAMOND_GET), 950);
    EXPECT_EQ(bo.refusal(FAMILY_TECH_GIVEN, donation(107)), "");
}

TEST_F(RealmAllianceLife, NeighboursDonateWhateverIsAskedFor)
{
    const TestPlayer cleo = newLord("neighbours; alliance Oakwardens");
    const auto donations = [&] {
        int all = 0;
        for (const realm::Player& neighbour : neighboursOf(*world))
            all += int(tally(neighbour, "donate"));
        return all;
    };
    for (int quarter = 0; quarter < 4; ++quarter) {
        const int before = donations();
        EXPECT_EQ(attempt([&] { did(inRealm(cleo), "donate"); }), "");
        pass(1min);
        EXPECT_GT(donations(), before) << resourceToDonate(world->now()).item.number();
        pass(14min);
    }
}

TEST_F(RealmAllianceLife, OnlyLeadingRanksHavePrivilegesAndOneSalaryADay)
{
    EXPECT_EQ(ann.refusal(ALLIANCE_GETBOUNS), "FAMILY_NOT_DEGREE") << "not at the first level";
    setUp(ann, "alliance-level 3");
    EXPECT_EQ(ann.last(ALLIANCE_BOUNSREDHINT)["type"].toInt(), 1);
    EXPECT_GT(property(ann, "BuildTime"), property(bo, "BuildTime"));
    EXPECT_EQ(bo.refusal(ALLIANCE_GETBOUNS), "FAMILY_NOT_DEGREE");
    EXPECT_EQ(ann.refusal(ALLIANCE_GETBOUNS), "");
    EXPECT_EQ(ann.refusal(ALLIANCE_GETBOUNS), "FAMILY_SALARY_TAKEN");
    pass(24h);
    EXPECT_EQ(ann.refusal(ALLIANCE_GETBOUNS), "");
}

TEST_F(RealmAllianceLife, ABuffServesAllMembersForItsTimeAndThenRests)
{
    const auto buff = [](int id) { return JsonWriter().member("id", id); };
    const auto harvest = [this](const TestPlayer& lord) { return property(lord, "OutTypeAll"); };
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "ACTIVE_CONTRIBUTION_NOT_ENOUGH");
    setUp(ann, "alliance-activity 200");
    EXPECT_EQ(bo.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "FAMILY_NOT_DEGREE");
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(2)), "FAMILY_BUFF_NOT_HAVE") << "at a low level";
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "");
    EXPECT_EQ(bo.last(ALLIANCEWHOLEINFO_ACTIVE)["active"].toInt(), 140);
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "FAMILY_BUFF_IN_USE");
    TestPlayer cy = lordIn("Oaks");
    for (const TestPlayer& member : {ann, bo, cy})
        EXPECT_DOUBLE_EQ(harvest(member), 0.1);
    setUp(bo, "alliance-expelled");
    EXPECT_EQ(harvest(bo), 0);
    EXPECT_EQ(bo.last(HOWMANYBUFFS_HAVEACTIVE)["list"].size(), 0U);

    pass(8h);
    EXPECT_EQ(harvest(ann), 0);
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "FAMILY_BUFF_IN_CD");
    pass(16h);
    EXPECT_EQ(ann.refusal(ALLIANCEWHOLEINFO_ACTIVE, buff(1)), "");
}

TEST_F(RealmAllianceLife, ACastellanKeepsOneFortWhileHeIsAMember)
{
    setUp(ann, "alliance-level 2; alliance-forts 2");
    const auto forts = alliance::fortsOf(*world, alliance::idOf(inRealm(ann)));
    const auto post = [&](std::size_t fort, const TestPlayer& lord) {
        return JsonWriter().member("defId", forts.at(fort).row->id).member("appointUid", lord.id());
    };
    EXPECT_GT(property(bo, forts.at(0).row->ext.at(0).first), 0);
    EXPECT_EQ(bo.refusal(ALLIANCEFORTINFO_SEND, post(0, bo)), "FAMILY_NOT_DEGREE");
    EXPECT_EQ(lordIn("Elms").refusal(ALLIANCEFORTINFO_SEND, post(0, bo)), "NOT_USER_FORTRESS");
    const double before = property(bo, "DefBigType5");
    EXPECT_EQ(ann.refusal(ALLIANCEFORTINFO_SEND, post(0, bo)), "");
    EXPECT_GT(property(bo, "DefBigType5"), before);
    EXPECT_EQ(ann.refusal(ALLIANCEFORTINFO_SEND, post(0, ann)), "FORTRESS_APPOINT_IN_COOLING");
    EXPECT_EQ(ann.refusal(ALLIANCEFORTINFO_SEND, post(1, bo)), "FORTRESS_APPOINT_ONELY_ONE");
    setUp(bo, "alliance-expelled");
    EXPECT_EQ(ann.ask(FAMILY_FORT_LIST)["list"].at(0)["appointName"].toText("?"), "");
}

TEST_F(RealmAllianceLife, ACityFallsAtTheThirdBreachAndAnAllyFreesIt)
{
    TestPlayer foe = lordIn("Elms");
    for (int breach = 0; breach < 3; ++breach) {
        EXPECT_FALSE(alliance::isCaptive(inRealm(ann)));
        attack(foe, ann);
    }
    EXPECT_TRUE(ann.has(FAMILY_CAPTIVE));
    EXPECT_EQ(column(concat("SELECT content ->> 'param' FROM mail WHERE content LIKE '{\"id\":2702,%'"
                            " AND player = ",
                            ann.id())),
              std::vector{concat("[\"", nameOf(inRealm(foe)), "\",\"Elms\"]")});
    EXPECT_TRUE(isShielded(inRealm(ann)));
    EXPECT_EQ(relationOf(inRealm(foe), ann.id()), OCC_STATE_CAPTIVE);
    EXPECT_EQ(relationOf(inRealm(bo), ann.id()), OCC_STATE_CAPTIVE_ALLYED);
    EXPECT_EQ(foe.ask(FAMILY_CAPTIVE_LIST)["list"].at(0)["fname"].toText(), "Oaks");
    EXPECT_EQ(bo.refusal(FAMILY_MEMBER_ESC), "OWNER_CAPTIVE_NOT_ESC");

    const std::int64_t gold = has(ann, GOLD_GET);
    attack(bo, ann);
    EXPECT_TRUE(ann.has(FAMILY_CAPTIVE_REVERT_SUCCESS));
    EXPECT_GE(has(ann, GOLD_GET), gold) << "her rescuer plunders nothing";
    EXPECT_EQ(relationOf(inRealm(foe), ann.id()), OCC_STATE_HOSTILE);
}

TEST_F(RealmAllianceLife, ANeighbourFreesTheAllyWhoAsks)
{
    TestPlayer cleo = newLord("preset captive");
    EXPECT_EQ(cleo.refusal(FAMLIY_CHAT_INFO, JsonWriter().member("c", "Help!")), "");
    pass(10min);
    EXPECT_TRUE(cleo.has(FAMILY_CAPTIVE_REVERT_SUCCESS));
}

TEST_F(RealmAllianceLife, AFallenLordGarrisonsHisAlliancesCaptivesButNotHisAllies)
{
    const TestPlayer foe = lordIn("Elms");
    for (int breach = 0; breach < 3; ++breach)
        attack(bo, foe);
    lordIn("Pines");
    setUp(bo, "soldiers 107 10; captive");
    const auto garrison = [&](const TestPlayer& lord) {
        const auto refusal =
            war::order(inRealm(bo), EXPED_STATE_STATION, homeOf(inRealm(lord)), {{SoldierId(107), 5}});
        return refusal ? std::string(refusal->alert) : "";
    };
    EXPECT_EQ(garrison(ann), "CAPTINEING");
    EXPECT_EQ(garrison(foe), "");
}

TEST_F(RealmAllianceLife, NoGarrisonStaysWithAnEnemy)
{
    const TestPlayer foe = lordIn("Elms");
    for (int breach = 0; breach < 3; ++breach)
        attack(bo, foe);
    const struct
    {
        const TestPlayer &host, &leaver;
        const char* parting;
    } cases[] = {{foe, foe, "skip 1d"}, {ann, bo, "alliance-expelled"}};
    for (const auto& [host, leaver, parting] : cases) {
        setUp(bo, "soldiers 107 5");
        ASSERT_FALSE(
            war::order(inRealm(bo), EXPED_STATE_STATION, homeOf(inRealm(host)), {{SoldierId(107), 5}}));
        pass(10min);
        const auto status = [&] { return war::marchesOf(inRealm(bo)).at(0).status; };
        EXPECT_EQ(status(), EXPED_STATE_STATIONED);
        setUp(leaver, parting);
        pass(1s);
        EXPECT_TRUE(war::marchesOf(inRealm(bo)).empty() || status() == EXPED_STATE_BACKHOME) << parting;
        pass(10min);
    }
}

TEST_F(RealmAllianceLife, ARansomInManyPartsIsOneMail)
{
    setUp(bo, "alliance-expelled; captive");
    const auto pay = [&](std::int64_t food) {
        JsonWriter ransom;
        for (const Resource& resource : RESOURCES)
            ransom.member(resource.key, resource.item == FOOD_GET ? food : 0);
        EXPECT_EQ(bo.refusal(FAMILY_CAPTIVE_REVERT, ransom), "");
    };
    pay(1);
    pay(4999);
    pay(5000);
    const auto mails = column("SELECT items FROM mail WHERE content LIKE '{\"id\":2704,%'");
    EXPECT_EQ(mails, std::vector{concat(FOOD_GET.number(), ":10000")});
}

TEST_F(RealmAllianceLife, ACaptiveNeitherJoinsNorInheritsAndAFallenLeaderClosesHisAlliance)
{
    const TestPlayer captor = lordIn("Elms");
    TestPlayer outsider = newLord();
    const JsonWriter oaks = JsonWriter().member("uid", alliance::idOf(inRealm(ann)));
    const JsonWriter toBo = JsonWriter().member("uid", bo.id()).member("degree", 1);
    EXPECT_EQ(ann.refusal(FAMILY_SET_DEGREE, toBo), "");
    setUp(bo, "captive");
    pass(30min);
    EXPECT_EQ(alliance::degreeOf(inRealm(ann)), DEGREE_LEADER) << "her heir has fallen meanwhile";
    EXPECT_EQ(ann.refusal(FAMILY_SET_DEGREE, toBo), "CAPTIVE_CANT_SETOWNER");
    setUp(ann, "captive");
    EXPECT_EQ(bo.refusal(FAMILY_MEMBER_ESC), "OWNER_CAPTIVE_NOT_ESC");
    EXPECT_EQ(outsider.refusal(FAMILY_APPLY, oaks), "OWNER_CAPTIVE_NOT_REQUEST");
    setUp(outsider, "captive");
    EXPECT_EQ(outsider.refusal(FAMILY_APPLY, JsonWriter().member("uid", alliance::idOf(inRealm(captor)))),
              "CAPTIVE_CANT_ADDINFAMILY");
}

TEST_F(RealmAllianceLife, ARevoltAddsUpWhatIsPaidAndCaptivityEndsAfterADay)
{
    TestPlayer foe = lordIn("Elms");
    EXPECT_EQ(bo.refusal(FAMILY_CAPTIVE_REVERT, JsonWriter().member("gold", 1)), "NOT_CAPTIVE");
    setUp(bo, "captive");
    setUp(ann, "captive");
    EXPECT_EQ(bo.refusal(FAMILY_CAPTIVE_REVERT, JsonWriter().member("gold", 9'000'000)), "GOLD_NOT_ENOUGH");
    bo.ask(FAMILY_CAPTIVE_REVERT, JsonWriter().member("gold", 6000).member("food", -5000));
    EXPECT_EQ(bo.last(FAMILY_CAPTIVE)["resource"].toInt(), 60'000);
    foe.ask(LORD_RENAME, JsonWriter().member("name", "Wilhelmina"));
    EXPECT_EQ(bo.last(FAMILY_CAPTIVE)["name"].toText(), "Wilhelmina");
    bo.ask(FAMILY_CAPTIVE_REVERT, JsonWriter().member("wood", 4000));
    EXPECT_TRUE(bo.has(FAMILY_CAPTIVE_REVERT_SUCCESS));
    EXPECT_EQ(foe.last(FAMILY_CAPTIVE_LIST)["list"].size(), 1u);
    EXPECT_TRUE(alliance::isCaptive(inRealm(ann)));
    pass(24h);
    EXPECT_FALSE(alliance::isCaptive(inRealm(ann)));
}

} // namespace
