// The ocean war, through its requests.
#include "realm/army/army.hpp"
#include "realm/sea/fleets.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using enum MsgCode;
namespace sea = realm::sea;

constexpr SoldierId SHIELDMEN{107};
constexpr SeaAreaId FROST_SOUND{1}, NORTHLIGHT{3};
constexpr ShipNpcId KEEP{11}, WATCH{12};

Tile pointOf(SeaAreaId area)
{
    return config()[area].point();
}

Tile pointOf(ShipNpcId stronghold)
{
    return config()[SeaAreaId(stronghold.number() / 10)].defenders.at(stronghold);
}

class SeaWar : public RealmFixture
{
protected:
    TestPlayer captain(std::string_view side)
    {
        TestPlayer lord = newLord(concat("city 12; diamonds 9000; soldiers 107 5000; ship; sea-war ", side));
        pass(0s);
        war_ = enter(lord)["ncId"].toInt();
        return lord;
    }

    static Json enter(TestPlayer& lord)
    {
        lord.ask(MSG_OCEANVIEW_SIGNUPINIT, JsonWriter().member("style", 0));
        return lord.last(MSG_OCEAN_WAR_INFO);
    }

    JsonWriter order(FleetState state, Tile point) const
    {
        return JsonWriter()
            .member("ncId", war_)
            .member("x", point.x)
            .member("y", point.y)
            .member("status", int(state));
    }

    std::string send(TestPlayer& lord, FleetState state, Tile point, int soldiers)
    {
        const std::vector army{JsonWriter().member("id", SHIELDMEN).member("num", soldiers)};
        return lord.refusal(MSG_OCEAN_WAR_GOING, order(state, point).member("armyList", army));
    }

    std::string command(TestPlayer& lord, FleetState state, Tile point = {})
    {
        return lord.refusal(MSG_OCEAN_WAR_UPDATE_LINE_OTHER,
                            order(state, point).member("lineId", sea::linesOf(inRealm(lord)).at(0).id));
    }

    void anchorAt(TestPlayer& lord, SeaAreaId area, int soldiers = 2000)
    {
        ASSERT_EQ(send(lord, SHIP_STATE_TRANSFERING, pointOf(area), soldiers), "");
        pass(50s);
    }

    Json attack(TestPlayer& lord, ShipNpcId stronghold)
    {
        EXPECT_EQ(command(lord, SHIP_STATE_BATTLEING, pointOf(stronghold)), "");
        pass(20s);
        pass(20s);
        return lord.last(MSG_OCEAN_WAR_BATTLE_POINT_RESULT);
    }

    std::int64_t at(const TestPlayer& lord, realm::army::Place place)
    {
        return sumOf(realm::army::at(inRealm(lord), place));
    }

    std::int64_t war_ = 0;
};

TEST_F(SeaWar, AFleetDeploysSailsTakesAnAreaAndComesHome)
{
    TestPlayer ann = captain("navy");
    EXPECT_TRUE(ann.last(MSG_OCEAN_WAR_INFO).has("entered"));
    ASSERT_EQ(send(ann, SHIP_STATE_TRANSFERING, pointOf(NORTHLIGHT), 2000), "");
    EXPECT_EQ(ann.last(MSG_OCEAN_WAR_ADD_LINE)["countdown"].toInt(), 50'000);
    pass(50s);
    EXPECT_EQ(ann.last(MSG_OCEAN_WAR_AREA_POINTS)["list"].size(), 3u);

    ASSERT_EQ(command(ann, SHIP_STATE_MOVING, pointOf(FROST_SOUND)), "");
    const Json line = ann.last(MSG_OCEAN_WAR_UPDATE_LINE);
    EXPECT_EQ(line["seaAreaId"].toInt(), 3);
    EXPECT_EQ(line["targetSeaAreaId"].toInt(), 1);
    EXPECT_EQ(command(ann, SHIP_STATE_RETURNING), "MARCHING");
    pass(Millis(line["countdown"].toInt()));
    EXPECT_EQ(ann.last(MSG_OCEAN_WAR_UPDATE_LINE_OTHER)["seaAreaId"].toInt(), 1);

    EXPECT_EQ(attack(ann, KEEP)["occupancy"].toNumber(), 0.33);
    const Json second = attack(ann, WATCH);
    EXPECT_EQ(second["occupancy"].toNumber(), 0.67);
    EXPECT_LT(second["ownHp"].toInt(), 12000);
    EXPECT_EQ(
        world->db().integer("SELECT index1 -> 'attacker' ->> 'alive' FROM report ORDER BY id DESC LIMIT 1"),
        at(ann, realm::army::Place::Away));
    const std::int64_t score = ann.last(MSG_OCEAN_WAR_FORCE_SCORE)["score"].toInt();
    EXPECT_GE(score, 10);
    pass(3min);
    EXPECT_EQ(ann.ask(MSG_OCEAN_WAR_FORCE_RANK)["list"].at(0)["score"].toInt(), score + 10)
        << "the area is ruled";
    EXPECT_EQ(ann.ask(MSG_OCEAN_WAR_FORCE_MEMBER_RANK)["list"].at(0)["contribution"].toInt(), 200);

    setUp(ann, "tech 5001 5"); // a quarter faster
    ASSERT_EQ(command(ann, SHIP_STATE_RETURNING), "");
    pass(40s);
    EXPECT_EQ(ann.last(MSG_OCEAN_WAR_DELETE_LINE)["shipId"].toInt(), 10001);
    EXPECT_EQ(at(ann, realm::army::Place::Away), 0);
    EXPECT_GT(at(ann, realm::army::Place::Home), 4500);
    EXPECT_EQ(sea::shipOf(inRealm(ann)).hp(), second["ownHp"].toInt());
}

TEST_F(SeaWar, OrdersThatMakeNoSenseAreRefused)
{
    TestPlayer ann = captain("navy");
    EXPECT_EQ(send(ann, SHIP_STATE_TRANSFERING, pointOf(FROST_SOUND), 2001), "BINGLIADD_FULL");
    EXPECT_EQ(send(ann, SHIP_STATE_TRANSFERING, pointOf(KEEP), 10), "NOT_VAILD_POINT");
    EXPECT_EQ(send(ann, SHIP_STATE_STANDING, pointOf(FROST_SOUND), 10), "SHIP_NOT_MATE");
    EXPECT_EQ(send(ann, SHIP_STATE_REINFORCING, pointOf(KEEP), 10), "NAVY_NOT_YOURS_NPC");
    anchorAt(ann, FROST_SOUND);
    EXPECT_EQ(send(ann, SHIP_STATE_TRANSFERING, pointOf(NORTHLIGHT), 10), "SHIP_NOT_IN_CITY");
    EXPECT_EQ(command(ann, SHIP_STATE_BATTLEING, pointOf(ShipNpcId(31))), "NAVY_NOT_ATTACK");
    EXPECT_EQ(command(ann, SHIP_STATE_MOVING, pointOf(FROST_SOUND)), "NOT_VAILD_POINT");
    attack(ann, KEEP);
    EXPECT_EQ(command(ann, SHIP_STATE_BATTLEING, pointOf(KEEP)), "NAVY_YOURS_NPC");
    const JsonWriter repair =
        JsonWriter().member("bid", sea::dockOf(inRealm(ann))).member("sid", 10001).member("quick", 1);
    EXPECT_EQ(ann.refusal(MSG_REPAIR_START, repair), "SHIP_NOT_IN_CITY");

    TestPlayer bo = newLord("ship");
    EXPECT_EQ(bo.refusal(MSG_OCEANVIEW_SIGNUPINIT, JsonWriter().member("style", 0)), "NOT_JOIN_NAVAL_BATTLE");
    EXPECT_EQ(bo.refusal(MSG_OCEANWAR_JOINUS, JsonWriter().member("type", 1)), "NAVY_SIGN_UP_OVER");
    TestPlayer wreck = captain("pirates");
    setUp(wreck, "ship-damage 100");
    EXPECT_EQ(send(wreck, SHIP_STATE_TRANSFERING, pointOf(FROST_SOUND), 10), "SHIP_NEED_REPAIR");
}

TEST_F(SeaWar, AStrongholdIsProtectedThenDefendedByItsReinforcementsAndWornDown)
{
    TestPlayer ann = captain("navy"), bo = captain("pirates");
    anchorAt(ann, FROST_SOUND);
    anchorAt(bo, FROST_SOUND, 900);
    const std::int64_t navy = attack(ann, KEEP)["groupId"].toInt();
    EXPECT_EQ(command(bo, SHIP_STATE_BATTLEING, pointOf(KEEP)), "NAVY_PROTECTION_TIME");
    ASSERT_EQ(send(ann, SHIP_STATE_REINFORCING, pointOf(KEEP), 1000), "");
    pass(5min);
    EXPECT_EQ(ann.ask(MSG_OCEAN_POINT_PROTECT_TIME, JsonWriter().member("stonId", KEEP))["soldiers"].toInt(),
              1000);

    const Json lost = attack(bo, KEEP);
    EXPECT_EQ(lost["isWin"].toInt(), 0);
    EXPECT_LT(lost["hp"].toInt(), 100);
    EXPECT_EQ(sea::findMember(inRealm(ann)).value().contribution, 101) << "who defends has fought too";
    ASSERT_EQ(command(bo, SHIP_STATE_RETURNING), "");
    pass(50s);
    anchorAt(bo, FROST_SOUND);
    const Json won = attack(bo, KEEP);
    EXPECT_EQ(won["isWin"].toInt(), 1);
    EXPECT_EQ(won["oldGroupId"].toInt(), navy);
    pass(50s);
    EXPECT_EQ(sea::linesOf(inRealm(ann)).size(), 1u) << "the beaten reinforcement has gone home";
}

TEST_F(SeaWar, AGreatShipWithoutACrewTakesNothing)
{
    TestPlayer ann = captain("navy");
    setUp(ann, "ship 3");
    anchorAt(ann, FROST_SOUND, 1);
    EXPECT_EQ(attack(ann, KEEP)["isWin"].toInt(1), 0);
}

TEST_F(SeaWar, OfTwoForOneStrongholdTheSecondIsToldWhyHeTurnsBack)
{
    TestPlayer ann = captain("navy"), bo = captain("pirates");
    anchorAt(ann, FROST_SOUND);
    anchorAt(bo, FROST_SOUND);
    for (TestPlayer* const lord : {&ann, &bo})
        ASSERT_EQ(command(*lord, SHIP_STATE_BATTLEING, pointOf(KEEP)), "");
    pass(20s);
    EXPECT_FALSE(ann.has(ROLE_NOTICE));
    EXPECT_EQ(bo.last(ROLE_NOTICE)["txt"].at(0).toText(), "npc_ship:11");
    EXPECT_EQ(at(bo, realm::army::Place::Away), 2000) << "nobody has fought him";
}

TEST_F(SeaWar, WhoComesBackWhileHisFleetSailsFindsTheWarAsItStands)
{
    TestPlayer ann = captain("navy");
    anchorAt(ann, FROST_SOUND);
    attack(ann, KEEP);
    ASSERT_EQ(command(ann, SHIP_STATE_MOVING, pointOf(NORTHLIGHT)), "");
    const std::int64_t whole = ann.last(MSG_OCEAN_WAR_UPDATE_LINE)["time"].toInt();
    ann.disconnect();
    pass(10s);
    ann.enter();

    const Json info = enter(ann);
    EXPECT_FALSE(info.has("entered"));
    EXPECT_EQ(info["lineData"].at(0)["countdown"].toInt(), whole - 10'000);
    EXPECT_EQ(info["list"].at(0)["list"].at(0)["occupancy"].toNumber(), 0.33);
    EXPECT_EQ(info["nlist"].at(0)["strongholdId"].toInt(), KEEP.number());
    EXPECT_LT(info["hp"].toInt(), info["allHp"].toInt());

    const Json hurried = ann.ask(
        MSG_OCEAN_WAR_SPEED_UP, JsonWriter().member("armyUid", info["lineData"].at(0)["id"]).member("id", 3));
    EXPECT_LT(hurried["countdown"].toInt(whole), whole - 10'000) << hurried.dump();
    EXPECT_FALSE(ann.has(MSG_OCEAN_WAR_UPDATE_LINE)) << "it would be a second record";
}

TEST_F(SeaWar, TheEndBringsAllHomePaysWhoFoughtAndLeavesNothingForTheNext)
{
    TestPlayer ann = captain("navy"), idle = captain("pirates");
    anchorAt(ann, FROST_SOUND);
    attack(ann, KEEP);
    ASSERT_EQ(send(ann, SHIP_STATE_REINFORCING, pointOf(KEEP), 500), "");
    idle.forgetHeard();
    ann.forgetHeard();
    setUp(ann, "sea-end");
    pass(0s);
    EXPECT_EQ(at(ann, realm::army::Place::Away), 0);
    EXPECT_EQ(ann.last(MSG_OCEAN_WAR_FORCE_DOOR_STATE)["navalBattleState"].toInt(1), 0);
    EXPECT_TRUE(ann.has(ROLE_MAIL_NEW));
    EXPECT_FALSE(idle.has(ROLE_MAIL_NEW));

    setUp(ann, "sea-war pirates");
    pass(0s);
    const Json next = enter(ann);
    EXPECT_EQ(next["ncId"].toInt(), war_ + 1);
    EXPECT_EQ(next["groupData"].size(), 1u);
    EXPECT_EQ(next["nlist"].size() + next["lineData"].size(), 0u);
    for (const Json force : next["list"])
        EXPECT_EQ(force["score"].toInt() + std::int64_t(force["list"].size()), 0);
    EXPECT_EQ(send(ann, SHIP_STATE_TRANSFERING, pointOf(FROST_SOUND), 10), "NAVY_NOT_OPEN") << "an old order";
}

TEST_F(SeaWar, NeighboursFightInEveryForceWhileSomebodyIsThere)
{
    TestPlayer ann = newLord("city 12; neighbours 8; ship; sea-war");
    const auto forcesWithPoints = [&ann] {
        int scoring = 0;
        for (const Json force : ann.ask(MSG_OCEAN_WAR_FORCE_RANK)["list"]) {
            EXPECT_GE(force["num"].toInt(), 2);
            scoring += force["score"].toInt() > 0;
        }
        return scoring;
    };
    pass(30min);
    EXPECT_LT(forcesWithPoints(), 2) << "her device slept";
    passAwake(30min);
    EXPECT_GE(forcesWithPoints(), 2);
}

TEST_F(SeaWar, OnlyAnAlliancesLeadersTakeItsMembersOffTheList)
{
    TestPlayer ann = newLord("preset ally; sea-signup");
    const JsonWriter navy = JsonWriter().member("type", 1);
    EXPECT_EQ(ann.refusal(MSG_OCEANWAR_JOINUS, navy), "SHIP_NOT_FOUND");
    setUp(ann, "ship");
    EXPECT_EQ(ann.ask(MSG_OCEANWAR_JOINUS, navy)["state"].toInt(), 1);
    EXPECT_EQ(ann.refusal(MSG_OCEANWAR_JOINUS, navy), "NAVY_HAVE_JOIN");
    pass(1min);
    const Json crew = ann.ask(MSG_SIGNUP_DETAILS)["list"];
    ASSERT_GT(crew.size(), 2u) << "allies follow";

    TestPlayer stranger = newLord("ship");
    stranger.ask(MSG_OCEANWAR_JOINUS, navy);
    EXPECT_NE(stranger.refusal(MSG_CANCEL_SIGNUP, JsonWriter().member("uid", ann.id())), "");
    EXPECT_NE(ann.refusal(MSG_CANCEL_SIGNUP, JsonWriter().member("uid", stranger.id())), "");
    ann.ask(MSG_CANCEL_SIGNUP, JsonWriter().member("uid", crew.at(crew.size() - 1)["uid"]));
    EXPECT_EQ(ann.last(MSG_SIGNUP_DETAILS)["list"].size(), crew.size() - 1);
    setUp(ann, "sea-war");
    pass(0s);
    EXPECT_EQ(ann.ask(MSG_SIGNUP_DETAILS)["list"].size(), crew.size() - 1) << "he stays at home";
}

TEST(SeaRoutes, EveryAreaReachesEveryOtherAndLegsShareTheTime)
{
    for (const OceanAreaRow& from : config().all<OceanAreaRow>())
        for (const OceanAreaRow& to : config().all<OceanAreaRow>())
            EXPECT_EQ(getPathByOceanId(config(), from.id, to.id).empty(), from.id == to.id);
    const Tile route[] = {{0, 0}, {300, 0}, {300, 100}};
    EXPECT_EQ(getIndexAndTimes(route, 29s, 40s).leg, 0u);
    EXPECT_EQ(getIndexAndTimes(route, 30s, 40s).leg, 1u);
    EXPECT_FALSE(getIndexAndTimes(route, 40s, 40s).leg);
    EXPECT_FALSE(getIndexAndTimes(std::vector<Tile>(2), 0s, 0s).leg);
}

} // namespace
