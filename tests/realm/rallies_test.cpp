#include "realm/rally/rallies.hpp"

#include "data/config/currencies.hpp"
#include "data/resources.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/army/army.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"
#include "realm/war/reports.hpp"
#include "tests/realm/realm_fixture.hpp"

#include <gmock/gmock.h>

namespace {

using namespace realm;
using enum MsgCode;

constexpr SoldierId MILITIA{101}, RAMS{401};

std::vector<war::BattleReport> battles;

// Ann and Bo are allies; Cy and Di are of another alliance.
class Rallies : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        battles.clear();
        ann = warlord("Oak");
        bo = warlord("Oak");
        cy = warlord("Wolves");
        di = warlord("Wolves");
    }
    ~Rallies() override { world.reset(); }

    TestPlayer warlord(std::string_view allianceName)
    {
        return newLord(concat("city 3; build tower 1; level 30; shield 0s; stock 100000; soldiers 101 9000; "
                              "soldiers 401 10; alliance ",
                              allianceName));
    }
    Tile home(const TestPlayer& lord) { return homeOf(inRealm(lord)); }
    // "" where it has left.
    std::string send(const TestPlayer& lord, MarchStatus status, Tile target, const SoldierCounts& soldiers,
                     war::RallyOrder order = {})
    {
        return war::order(inRealm(lord), status, target, soldiers, 0, order).value_or(Refusal()).alert;
    }
    // Ann's, with a thousand.
    void call(Tile target)
    {
        ASSERT_EQ(send(ann, TEAM_WAIT, target, {{MILITIA, 1000}}, {.wait = 15min}), "");
        id = marchOf(ann).rally;
    }
    std::string join(const TestPlayer& lord, const SoldierCounts& soldiers = {{MILITIA, 500}})
    {
        return send(lord, TEAM_ARMY_JOIN, home(ann), soldiers, {.joins = id});
    }
    JsonWriter naming(const TestPlayer& member)
    {
        return JsonWriter().member("teamId", id).member("armyId", marchOf(member).id);
    }
    war::March marchOf(const TestPlayer& lord) { return war::marchesOf(inRealm(lord)).at(0); }
    void finishStep(const TestPlayer& lord) { pass(marchOf(lord).ends - world->now()); }
    void moveAway(TestPlayer& lord)
    {
        setUp(lord, "give 99");
        const std::int64_t stack = lord.last(ROLE_BACKPACK_ITEM_ADD)["iteminfo"]["uid"].toInt();
        ASSERT_EQ(lord.refusal(RAND_PLACE_MOVECITY, JsonWriter().member("itemUid", stack)), "");
    }
    void expectAllAtHome()
    {
        pass(3h);
        EXPECT_TRUE(rally::all(*world).empty());
        for (const TestPlayer* lord : {&ann, &bo, &cy, &di}) {
            EXPECT_TRUE(war::marchesOf(inRealm(*lord)).empty());
            EXPECT_EQ(sumOf(army::at(inRealm(*lord), army::Place::Away)), 0);
        }
    }

    TestPlayer ann, bo, cy, di;
    std::int64_t id = 0;

private:
    Feature chronicler_{
        {.name = "chronicler",
         .hooks = {war::HearsOfWar{[](World&, const war::BattleReport& it) { battles.push_back(it); }}}}};
};

TEST_F(Rallies, BothSidesFightWithAllWhoHaveArrivedAndEachArmyGoesToItsOwnCity)
{
    setUp(ann, "tech 23001 2");
    setUp(cy, "soldiers none; soldiers 101 1500");
    call(home(cy));
    EXPECT_EQ(bo.last(WORLD_TEAM_CREATE)["atc"].toInt(), 1);
    EXPECT_EQ(di.last(WORLD_TEAM_CREATE)["atc"].toInt(-1), 0);
    EXPECT_EQ(cy.last(ROLE_BE_ATTACK_ALERT)["status"].toInt(), TEAM_RUN);
    ASSERT_EQ(join(bo, {{MILITIA, 500}, {RAMS, 10}}), "");
    ASSERT_EQ(send(di, TEAM_ARMY_DEFENS, home(cy), {{MILITIA, 300}}), "");
    const Json defence = di.ask(WORLD_TEAM_DETAIL, JsonWriter().member("teamId", id).member("attackId", id));
    EXPECT_EQ(defence["soliderNum"].toInt(), 300); // and nothing of the attackers

    finishStep(ann);
    const war::March leader = marchOf(ann);
    EXPECT_EQ(leader.way,
              marchTime(getMarchDis(home(ann), home(cy)), slowestSpeed(config(), {{MILITIA, 1}}), 0.1));
    EXPECT_EQ(marchOf(bo).status, TEAM_RUN);
    finishStep(ann);
    ASSERT_EQ(battles.size(), 1u);
    EXPECT_EQ(battles[0].attackers.size(), 2u);
    EXPECT_EQ(battles[0].defenders.size(), 2u);
    EXPECT_EQ(marchOf(bo).origin, home(bo));
    EXPECT_TRUE(di.has(ALLIANCE_CONVERGE_RENIVE_HINT));
    const Json theirs = di.ask(WORLD_TEAM_HISTORY)["list"].at(0),
               ours = bo.ask(WORLD_TEAM_HISTORY)["list"].at(0);
    EXPECT_EQ(
        concat(ours["rType"].toInt(), ours["win"].toInt(), theirs["rType"].toInt(), theirs["win"].toInt()),
        "3241");

    EXPECT_EQ(cy.refusal(WORLD_TEAM_REJECT_ARMY, naming(di)), "");
    expectAllAtHome();
}

TEST_F(Rallies, EachMemberIsToldWhatHeHimselfBringsHome)
{
    setUp(cy, "soldiers none");
    call(home(cy));
    ASSERT_EQ(join(bo), "");
    finishStep(ann);
    finishStep(ann);
    for (const TestPlayer* lord : {&ann, &bo}) {
        const ItemAmounts load = marchOf(*lord).load;
        ASSERT_FALSE(load.empty());
        const auto& [item, count] = load.front();
        EXPECT_EQ(tally(inRealm(*lord), "pillage", item.number()), count);
        EXPECT_EQ(tally(inRealm(*lord), "pvpCenterVic"), 1);
        const Json report = lord->last(BATTLE_INTERFACE)["index1"];
        EXPECT_EQ(report[findResource(&Resource::item, item)->key].toInt(), count);
        std::vector<std::string> told;
        for (const auto& [code, content] : lord->heard())
            if (code == ROLE_NOTICE && content["txt"].size() == 4)
                told.push_back(content["txt"].at(3).toText());
        EXPECT_THAT(told, testing::ElementsAre(noticeOf(load)));
    }
}

TEST_F(Rallies, WhatIsNotAllowedIsRefused)
{
    const SoldierCounts few{{MILITIA, 10}};
    EXPECT_EQ(send(ann, TEAM_WAIT, home(cy), few, {.wait = 1min}), "TEAM_WAIT_TIME_ERROR");
    EXPECT_EQ(send(ann, TEAM_WAIT, home(bo), few, {.wait = 5min}), "FAMILY_MEMBER_LAND");
    EXPECT_EQ(send(ann, TEAM_RUN, home(cy), few), "PROCESS_NOT_OPEN");
    EXPECT_EQ(send(ann, TEAM_ARMY_DEFENS, home(cy), few), "REINFORCE_ONLY_ALLIES");
    EXPECT_EQ(send(ann, TEAM_ARMY_DEFENS, home(ann), few), "TEAM_DEFENS_MINE");
    EXPECT_EQ(send(ann, TEAM_ARMY_DEFENS, home(bo), {{MILITIA, 3001}}), "REINFORCEMENTS_FULL");
    call(home(cy));
    EXPECT_EQ(send(ann, TEAM_WAIT, home(di), few, {.wait = 5min}), "TEAM_OTHER_LEADER");
    EXPECT_EQ(join(di), "TEAM_NOT_IN_FAMILY");
    ASSERT_EQ(join(bo, {{MILITIA, 9000}}), "");
    EXPECT_EQ(bo.refusal(ROLE_PROTECTED), "ARMY_RUNNING");
    EXPECT_EQ(join(warlord("Oak"), {{MILITIA, 2001}}), "TEAM_THAN_MAX_SOLIDER");
    EXPECT_EQ(join(bo), "TEAM_ALREADY_IN");
    for (const char* answer : {"", "", "TEAM_THAN_MAX"})
        EXPECT_EQ(join(warlord("Oak")), answer);
    EXPECT_EQ(bo.refusal(WORLD_TEAM_RELEASE, JsonWriter().member("teamId", id)), "TEAM_NOT_LEADER");
    EXPECT_EQ(bo.refusal(WORLD_TEAM_REJECT_ARMY, naming(ann)), "TEAM_NOT_LEADER");
    EXPECT_EQ(ann.refusal(WORLD_TEAM_REJECT_ARMY, naming(ann)), "TEAM_LEADER");
    EXPECT_EQ(bo.refusal(FAMILY_MEMBER_ESC), "IN_TEAM_CANT_ESC_FAMILY");
    EXPECT_EQ(warlord("Others").refusal(WORLD_TEAM_DETAIL, JsonWriter().member("teamId", id)),
              "TEAM_NOT_FOUND");
    finishStep(ann);
    EXPECT_EQ(ann.refusal(WORLD_TEAM_REJECT_ARMY, naming(bo)), "TEAM_RUNNING");
    setUp(di, "captive");
    EXPECT_EQ(send(di, TEAM_WAIT, home(ann), few, {.wait = 5min}), "CAPTIVE_CAN_NOT_RALLY");
}

TEST_F(Rallies, WhoIsLateTurnsHomeWhenTheRallyLeaves)
{
    call(home(cy));
    pass(15min - 1s);
    ASSERT_EQ(join(bo), "");
    pass(1s);
    EXPECT_EQ(marchOf(bo).status, EXPED_STATE_BACKHOME);
    expectAllAtHome();
    EXPECT_EQ(battles.at(0).attackers.size(), 1u);
}

TEST_F(Rallies, HoweverItIsCalledOffNobodyFightsAndAllComeHome)
{
    struct Case
    {
        const char* name;
        bool onItsWay;
        std::function<void()> happens;
        int notice = 0; // for Bo
    };
    const auto expel = [this] {
        ASSERT_EQ(attempt([&] { alliance::leave(inRealm(ann)); }), "");
        ASSERT_EQ(attempt([&] { alliance::join(inRealm(ann), alliance::idOf(inRealm(bo))); }), "");
    };
    const auto move = [this] { moveAway(cy); };
    const auto ally = [this] {
        ASSERT_EQ(attempt([&] { alliance::leave(inRealm(cy)); }), "");
        ASSERT_EQ(attempt([&] { alliance::join(inRealm(cy), alliance::idOf(inRealm(ann))); }), "");
    };
    const Case CASES[]{
        {"dismissed", false, [this] { ann.ask(WORLD_TEAM_RELEASE, JsonWriter().member("teamId", id)); }},
        {"horn of retreat", true,
         [this] {
             setUp(ann, "give 1188");
             ann.ask(WORLD_TEAM_CALL_BACK, JsonWriter().member("auid", id).member("useGem", 0));
             EXPECT_EQ(owned(inRealm(ann), ItemId(1188)), 0);
         }},
        {"leader gone", false, expel},
        {"leader gone on the way", true, expel},
        {"target moved", false, move, 286},
        {"target moved on the way", true, move, 286},
        {"target joined its enemies", false, ally, 20}};
    for (const Case& each : CASES) {
        SCOPED_TRACE(each.name);
        call(home(cy));
        ASSERT_EQ(join(bo), "");
        finishStep(each.onItsWay ? ann : bo);
        bo.forgetHeard();
        cy.forgetHeard();
        each.happens();
        if (!each.onItsWay) {
            EXPECT_TRUE(rally::all(*world).empty());
        }
        expectAllAtHome();
        EXPECT_TRUE(battles.empty());
        EXPECT_EQ(bo.last(ROLE_NOTICE)["id"].toInt(), each.notice);
        EXPECT_TRUE(cy.has(ROLE_BE_ATTACK_ALERT_REMOVE));
        EXPECT_EQ(army::at(inRealm(bo), army::Place::Home).at(MILITIA), 9000);
    }
}

TEST_F(Rallies, WhoBecomesAnAllyIsNoLongerMarchedOn)
{
    ASSERT_EQ(send(bo, EXPED_STATE_OCC, home(cy), {{MILITIA, 10}}), "");
    ASSERT_EQ(attempt([&] { alliance::leave(inRealm(cy)); }), "");
    EXPECT_EQ(war::marchesAgainst(inRealm(cy)).size(), 1u);
    ASSERT_EQ(attempt([&] { alliance::join(inRealm(cy), alliance::idOf(inRealm(ann))); }), "");
    EXPECT_TRUE(cy.has(ROLE_BE_ATTACK_ALERT_REMOVE));
    EXPECT_EQ(marchOf(bo).status, EXPED_STATE_BACKHOME);
    expectAllAtHome();
}

TEST_F(Rallies, AShieldIsReportedToAllAndCountsAsNoDefeat)
{
    call(home(cy));
    ASSERT_EQ(join(bo), "");
    finishStep(ann);
    setUp(cy, "shield 2h");
    expectAllAtHome();
    ASSERT_EQ(battles.size(), 1u);
    EXPECT_EQ(battles[0].contest, NoFight::Shielded);
    EXPECT_EQ(battles[0].attackers.size(), 2u);
    EXPECT_TRUE(cy.has(ROLE_BE_ATTACK_ALERT_REMOVE));
    EXPECT_EQ(army::at(inRealm(bo), army::Place::Home).at(MILITIA), 9000);
    EXPECT_FALSE(bo.ask(WORLD_TEAM_HISTORY)["list"].at(0).isObject());
}

TEST_F(Rallies, AStrongholdIsStormedWithoutTheHelpersOfItsLordsCity)
{
    setUp(cy, "stronghold");
    ASSERT_EQ(send(di, TEAM_ARMY_DEFENS, home(cy), {{MILITIA, 300}}), "");
    call(land::strongholdsOf(inRealm(cy)).at(0).tile);
    ASSERT_EQ(join(bo), "");
    const Json defence = di.ask(WORLD_TEAM_DETAIL, JsonWriter().member("teamId", id).member("attackId", id));
    EXPECT_EQ(defence["soliderNum"].toInt(), 0);
    finishStep(ann);
    finishStep(ann);
    ASSERT_EQ(battles.size(), 1u);
    EXPECT_EQ(battles[0].attackers.size(), 2u);
    EXPECT_EQ(battles[0].defenders.size(), 1u);
    EXPECT_GT(land::strongholdsOf(inRealm(cy)).at(0).damage, 0);
    EXPECT_EQ(cy.refusal(WORLD_TEAM_REJECT_ARMY, naming(di)), "");
    expectAllAtHome();
}

TEST_F(Rallies, WhoWatchesOneHearsOfItsEndAfterSkippedTime)
{
    call(home(cy));
    bo.ask(WORLD_MAP_VIEW, JsonWriter().member("x", home(ann).x).member("y", home(ann).y).member("opt", 1));
    setUp(bo, "skip 1m");
    ann.ask(WORLD_TEAM_RELEASE, JsonWriter().member("teamId", id));
    ASSERT_TRUE(bo.has(WORLD_MAP_ARMY_REMOVE));
    EXPECT_EQ(bo.last(WORLD_MAP_ARMY_REMOVE)["id"].toInt(), id);
}

TEST_F(Rallies, ReinforcementsLeaveACityThatMovesOrIsNoLongerAnAllys)
{
    ASSERT_EQ(send(di, TEAM_ARMY_DEFENS, home(cy), {{MILITIA, 300}}), "");
    ASSERT_EQ(send(bo, TEAM_ARMY_DEFENS, home(ann), {{MILITIA, 200}}), "");
    EXPECT_EQ(send(bo, TEAM_ARMY_DEFENS, home(ann), {{MILITIA, 1}}), "TEAM_HELP_REPEAT");
    pass(1h);
    EXPECT_EQ(ann.ask(ROLE_DEFENS_HISTORY)["list"].at(0)["num"].toInt(), 200);
    EXPECT_EQ(cy.refusal(WORLD_TEAM_REJECT_ARMY, naming(bo)), "TEAM_ARMY_NOTFOUND");
    moveAway(cy);
    ASSERT_EQ(bo.refusal(FAMILY_MEMBER_ESC), "");
    expectAllAtHome();
}

TEST_F(Rallies, EachMemberIsCreditedWithHisPartOfALegionsWounds)
{
    setUp(ann, "boss 101 3");
    const Tile lair{home(ann).x + 3, home(ann).y - 1};
    const std::int64_t health = cellAt(*world, {lair}).event.value().left;
    call(lair);
    ASSERT_EQ(join(bo), "");
    EXPECT_EQ(bo.ask(WORLD_TEAM_INFO)["teamAttack"].at(0)["bedId"].toInt(), 101);
    finishStep(ann);
    finishStep(ann);
    const std::optional<Event> after = cellAt(*world, {lair}).event;
    const std::int64_t anns = tally(inRealm(ann), "bossDamage"), bos = tally(inRealm(bo), "bossDamage");
    EXPECT_EQ(anns + bos, health - (after ? after->left : 0));
    EXPECT_GT(anns, bos);
    EXPECT_GT(bos, 0);
    expectAllAtHome();
}

} // namespace
