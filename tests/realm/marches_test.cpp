#include "data/mail_kinds.hpp"
#include "realm/war/marches.hpp"

#include "data/config/currencies.hpp"
#include "data/reports.hpp"
#include "data/resources.hpp"
#include "realm/army/army.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/heroes/troop.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"
#include "tests/realm/realm_fixture.hpp"

#include <random>

namespace {

using namespace realm;
using enum MsgCode;

constexpr SoldierId MILITIA{101}, SHIELDMEN{107}, RIDERS{201}, ARCHERS{301};

struct Chronicle
{
    std::vector<war::BattleReport> battles;
    std::vector<war::ScoutReport> scoutings;
    std::vector<war::HaulReport> hauls;
    std::vector<std::string> turnedBack;
} chronicle;

class Marches : public RealmFixture
{
protected:
    Marches() { chronicle = {}; }
    ~Marches() override { world.reset(); }

    TestPlayer warlord(std::string_view more = "")
    {
        return newLord(concat("city 8; level 8; shield 0s; stock 1000000; soldiers 101 1000; ", more));
    }
    Tile beside(const TestPlayer& lord, int tiles = 1)
    {
        const Tile home = homeOf(inRealm(lord));
        return {home.x + tiles, home.y - 1};
    }
    Tile bareLandOf(const TestPlayer& lord)
    {
        const Tile tile = freeLandBeside(inRealm(lord)).front();
        EXPECT_EQ(attempt([&] { endEvent(*world, {tile}); }), "");
        return tile;
    }
    // "" where it has left.
    std::string send(const TestPlayer& lord, MarchStatus status, Tile target, const SoldierCounts& soldiers,
                     int digs = 0)
    {
        const auto refusal = war::order(inRealm(lord), status, target, soldiers, digs);
        return refusal ? refusal->alert : "";
    }
    JsonWriter orderOf(const TestPlayer& lord, MarchStatus status, Tile target, std::int64_t militia,
                       std::string_view heroes)
    {
        const Tile home = homeOf(inRealm(lord));
        JsonWriter order = JsonWriter()
                               .member("x", target.x)
                               .member("y", target.y)
                               .member("ox", home.x)
                               .member("oy", home.y);
        order.member("status", int(status)).member("captiveCancel", false).member("servants", heroes);
        order.member("army", std::vector{JsonWriter().member("id", MILITIA).member("num", militia)});
        for (const char* unused : {"archtime", "petDefId", "waitTime", "teamId", "teamType"})
            order.member(unused, 0);
        return order;
    }
    war::March marchOf(const TestPlayer& lord) { return war::marchesOf(inRealm(lord)).at(0); }
    void finishStep(const TestPlayer& lord) { pass(marchOf(lord).ends - world->now()); }
    std::int64_t count(const TestPlayer& lord, army::Place place)
    {
        return sumOf(army::at(inRealm(lord), place));
    }
    std::string recall(TestPlayer& lord, MarchId id)
    {
        return lord.refusal(WORLD_MAP_ARMY_CALL_BACK, JsonWriter().member("auid", id));
    }
    std::string hurry(TestPlayer& lord, MarchId id, int row)
    {
        return lord.refusal(SPEED_GOHOME_BUFF, JsonWriter().member("armyUid", id).member("id", row));
    }

private:
    Feature chronicler_{{.name = "chronicler",
                         .hooks = {war::HearsOfWar{
                             [](World&, const war::BattleReport& it) { chronicle.battles.push_back(it); },
                             [](World&, const war::ScoutReport& it) { chronicle.scoutings.push_back(it); },
                             [](World&, const war::HaulReport& it) { chronicle.hauls.push_back(it); },
                             [](const realm::Player&, Place, const Refusal& why) {
                                 chronicle.turnedBack.push_back(why.alert);
                             }}}}};
};

TEST_F(Marches, SoldiersAndHeroesBreakUpACampAndBringLootHome)
{
    TestPlayer ann = warlord("event 502 4; hero 102; hero 103");
    const realm::Player lord = inRealm(ann);
    const Json out =
        ann.ask(WORLD_ARMY_DP, orderOf(ann, EXPED_STATE_PILLAGE, beside(ann, 4), 300, "102,103,"));
    EXPECT_EQ(out["countdown"].toInt(), 20'000) << "4.12 tiles at 4.8 s each";
    EXPECT_EQ(owned(lord, ENERGY), 90);
    EXPECT_EQ(heroes::find(lord, HeroId(102))->state, ServantState::SERVANT_STATE_EXPED);

    finishStep(ann);
    ASSERT_EQ(chronicle.battles.size(), 1U);
    const war::BattleReport battle = chronicle.battles[0];
    EXPECT_TRUE(battle.attackersWon);
    EXPECT_FALSE(cellAt(*world, {beside(ann, 4)}).event);
    EXPECT_EQ(ann.last(WORLD_ARMY_DP)["status"].toInt(), EXPED_STATE_BACKHOME);
    EXPECT_EQ(ann.last(WORLD_ARMY_DP)["ox"].toInt(), beside(ann, 4).x);
    EXPECT_EQ(ann.last(ROVING_BANDITS_COUNT_UPDATE)["nm"].toInt(), 29);

    const auto [item, number] = battle.loot.at(0);
    const std::int64_t before = owned(lord, item);
    finishStep(ann);
    const war::Fate fate = battle.attackers[0].outcome.stacks.at(MILITIA);
    EXPECT_GT(fate.wounded, 0);
    EXPECT_EQ(count(ann, army::Place::Wounded), fate.wounded);
    EXPECT_EQ(count(ann, army::Place::Home), 700 + fate.alive);
    EXPECT_GE(owned(lord, item), before + number);
    EXPECT_EQ(owned(lord, MOON_CAKE), 1) << "a shop that takes only these opens for who has some";
    EXPECT_EQ(ann.last(WORLD_MAP_ARMY_REMOVE)["id"].toInt(), out["id"].toInt());
    EXPECT_EQ(heroes::find(lord, HeroId(102))->state, ServantState::SERVANT_STATE_FREE);
}

TEST_F(Marches, WhatCannotBeDoneIsRefusedAndCostsNothing)
{
    TestPlayer ann = warlord("soldiers 101 5000; event 501 2; boss 101 3; hero 102"), bob = newLord();
    const Tile camp = beside(ann, 2), far = beside(ann, 5);
    ASSERT_EQ(attempt([&] { endEvent(*world, {far}); }), "");
    const std::tuple<MarchStatus, Tile, int, const char*, const char*> orders[] = {
        {EXPED_STATE_OCC, far, 10, "", "NOT_EXT_LAND"},
        {EXPED_STATE_OCC, {-1, 5}, 10, "", "NOT_VAILD_POINT"},
        {EXPED_STATE_OCC, homeOf(inRealm(ann)), 10, "", "MINE_LAND"},
        {EXPED_STATE_OCC, homeOf(inRealm(bob)), 10, "", "PROTECTED_PALYER"},
        {EXPED_STATE_STATION, far, 10, "", "NOT_MINE_LAND"},
        {EXPED_STATE_PILLAGE, far, 10, "", "NOT_FOUND_EVENT"},
        {EXPED_STATE_PILLAGE, beside(ann, 3), 10, "", "ONLY_BY_RALLY"},
        {EXPED_STATE_PILLAGE, camp, 5999, "", "BINGLIADD_FULL"},
        {EXPED_STATE_PILLAGE, camp, 0, "", "NO_ARMY_TEAM"},
        {EXPED_STATE_PILLAGE, camp, 10, "102,102", "SERVANT_NOT_FREE"},
        {EXPED_STATE_PILLAGE, camp, 10, "103", "HERO_NOT_FOUND"},
        {EXPED_STATE_COLLECTING, camp, 10, "", "PROCESS_NOT_OPEN"},
        {TEAM_SPY, camp, 10, "", "PROCESS_NOT_OPEN"}};
    for (const auto& [status, target, militia, heroes, refusal] : orders)
        EXPECT_EQ(ann.refusal(WORLD_ARMY_DP, orderOf(ann, status, target, militia, heroes)), refusal);
    EXPECT_EQ(count(ann, army::Place::Home), 6000);
    EXPECT_EQ(owned(inRealm(ann), ENERGY), 100);

    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, camp, {{MILITIA, 10}}), "");
    EXPECT_EQ(send(ann, TEAM_SPY, camp, {}), "TROOP_FULL");
    EXPECT_EQ(recall(bob, marchOf(ann).id), "NOT_FOUND_ARMY");
    EXPECT_EQ(recall(ann, marchOf(ann).id), "ARMY_NOT_RETURNING");
    EXPECT_EQ(attempt([&] { war::refuseWhileMarching(inRealm(ann)); }), "ARMY_RUNNING");
}

TEST_F(Marches, GatherersLoadWhatTheyCanCarryOrWhatTheyHaveWhenCalled)
{
    TestPlayer ann = warlord("event 301 2");
    const Place carriage{beside(ann, 2)};
    const std::int64_t all = cellAt(*world, carriage).event->left, stone = owned(inRealm(ann), STONE_GET);
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage.tile, {{MILITIA, 100}}), "");
    pass(1h - 1min);
    EXPECT_EQ(owned(inRealm(ann), STONE_GET), stone + 2000) << "a load of 6,000, and a stone weighs 3";

    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage.tile, {{MILITIA, 1000}}), "");
    finishStep(ann);
    const Json line = ann.last(WORLD_ARMY_DP);
    EXPECT_EQ(line["cTotalData"].toInt(), all - 2000);
    pass(100s); // the carriage would have gone by now
    ASSERT_EQ(ann.refusal(COLLECTING_SPEED_UP, JsonWriter().member("auid", marchOf(ann).id)), "");
    const double faster = line["cSpeed"].toNumber() + ann.last(WORLD_ARMY_DP)["aSpeed"].toNumber();
    EXPECT_TRUE(ann.last(WORLD_ARMY_DP)["isLight"].toBool()) << "everybody sees that it is sped up";
    pass(10s);
    EXPECT_EQ(ann.refusal(COLLECTING_SPEED_UP, JsonWriter().member("auid", marchOf(ann).id)), "ADD_SPEED");
    ASSERT_EQ(recall(ann, marchOf(ann).id), "");
    finishStep(ann);
    const double plain = line["cSpeed"].toNumber() + line["aSpeed"].toNumber();
    EXPECT_GT(faster, plain);
    EXPECT_EQ(owned(inRealm(ann), STONE_GET) - stone - 2000, wholePart(100 * plain) + wholePart(10 * faster));
}

TEST_F(Marches, GatherersAreFasterOnEnemyLandAsItsPanelSays)
{
    TestPlayer ann = warlord("alliance Oaks"), bo = warlord("alliance Oaks"), cy = warlord();
    for (const auto& [holder, bonus] :
         {std::pair(std::int64_t(0), 0.), {ann.id(), 0.}, {bo.id(), 0.}, {cy.id(), 0.5}}) {
        setUp(ann, "event 201 2");
        Cell cell = cellAt(*world, {beside(ann, 2)});
        cell.lord = holder;
        ASSERT_EQ(attempt([&] { keepAndTell(*world, cell); }), "");
        ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, beside(ann, 2), {{MILITIA, 1}}), "");
        finishStep(ann);
        EXPECT_EQ(marchOf(ann).extraRate, bonus * marchOf(ann).rate);
        pass(1h);
    }
}

TEST_F(Marches, ABuffCountsForGatherersWhoAreAtWorkForAsLongAsItLasts)
{
    TestPlayer ann = warlord("event 201 2");
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, beside(ann, 2), {{MILITIA, 300}}), "");
    finishStep(ann);
    const war::March plain = marchOf(ann);
    pass(10s);
    setUp(ann, "buff 13 60s");
    EXPECT_GT(ann.last(WORLD_ARMY_DP)["aSpeed"].toNumber(), plain.extraRate);
    pass(2min);
    const double saved = 60 * 0.5 * plain.rate / (plain.rate + plain.extraRate);
    EXPECT_NEAR(Seconds(plain.ends - marchOf(ann).ends).count(), saved, 0.5);
}

TEST_F(Marches, GatherersWhoBeatOffAnAttackLeaveWhenTheRestAreLaden)
{
    TestPlayer ann = warlord("event 201 2"), bob = warlord();
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, beside(ann, 2), {{MILITIA, 50}}), "");
    finishStep(ann);
    const Millis unharmed = marchOf(ann).ends;
    ASSERT_EQ(send(bob, EXPED_STATE_PILLAGE, beside(ann, 2), {{MILITIA, 33}}), "");
    finishStep(bob);
    EXPECT_LT(marchOf(ann).ends, unharmed);
    finishStep(ann);
    EXPECT_EQ(war::roomIn(config(), marchOf(ann)), 0);
}

TEST_F(Marches, EveryTenthCarriageYieldsThreeTimesWhatItLoses)
{
    TestPlayer ann = warlord();
    const auto left = [&](Tile carriage) { return cellAt(*world, {carriage}).event->left; };
    for (int trip = 1; trip <= 10; ++trip) {
        const Tile carriage = beside(ann, 1 + trip);
        setUp(ann, concat("event 201 ", 1 + trip));
        const std::int64_t all = left(carriage);
        ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 2}}), "");
        finishStep(ann);
        EXPECT_EQ(ann.last(WORLD_ARMY_DP)["isAdd"].toInt(), trip == 10);
        finishStep(ann);
        EXPECT_EQ(marchOf(ann).load, (ItemAmounts{{WOOD_GET, trip == 10 ? 360 : 120}}));
        EXPECT_EQ(left(carriage), all - 120);
        finishStep(ann);
    }
}

TEST_F(Marches, OfTwoForOneCarriageTheSecondTurnsBackAndMayComeAgainToRob)
{
    TestPlayer ann = warlord("event 201 2"), bob = warlord();
    const Tile carriage = beside(ann, 2);
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 80}}), "");
    ASSERT_EQ(send(bob, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 150}}), "");
    pass(3min);
    EXPECT_EQ(chronicle.turnedBack, std::vector<std::string>{"OTHER_PLAYER_POINT"});
    EXPECT_EQ(bob.last(ROLE_NOTICE)["id"].toInt(), 21) << "another was there first";
    EXPECT_TRUE(chronicle.battles.empty());

    ASSERT_EQ(send(bob, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 150}}), "");
    EXPECT_TRUE(ann.has(ROLE_BE_ATTACK_ALERT));
    const auto gatheredBy = [&](const war::March& loading) {
        return Seconds(world->now() - loading.begins).count() * (loading.rate + loading.extraRate);
    };
    const war::March beaten = marchOf(ann);
    finishStep(bob);
    const std::int64_t robbed = chronicle.battles.at(0).loot.at(0).second;
    EXPECT_NEAR(double(robbed), 0.3 * gatheredBy(beaten), 1) << "as it was told, however few have survived";
    const std::int64_t carried = chronicle.hauls.at(0).goods.at(0).second;
    const auto saved = std::int64_t(gatheredBy(beaten)) - robbed;
    EXPECT_EQ(marchOf(ann).load, (ItemAmounts{{WOOD_GET, std::min(carried, saved)}}));
    EXPECT_EQ(marchOf(ann).status, EXPED_STATE_BACKHOME);
    EXPECT_EQ(marchOf(bob).status, EXPED_STATE_COLLECTING);

    for (TestPlayer* const lord : {&ann, &bob}) {
        DbRows mail = inRealm(*lord).db().query("SELECT id, content ->> 'rType' FROM mail"
                                                " WHERE player = ? AND type = ?",
                                                inRealm(*lord).id(), int(MAILCARAVAN));
        ASSERT_TRUE(mail.first());
        EXPECT_EQ(mail.first()->integer(1), int(lord == &bob ? ReportRole::Attack : ReportRole::Defence));
        const Json report =
            lord->ask(ROLE_MAIL_CARAVAN_REPORT, JsonWriter().member("uid", mail.first()->integer(0)));
        EXPECT_EQ(report["item"].at(0).at(1).toInt(), robbed);
    }

    setUp(ann, "soldiers 107 1000");
    finishStep(ann);
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage, {{SHIELDMEN, 1000}}), "");
    const war::March loading = marchOf(bob);
    finishStep(ann);
    ASSERT_TRUE(war::marchesOf(inRealm(bob)).empty()) << "nobody has survived";
    EXPECT_NEAR(double(chronicle.battles.at(1).loot.at(0).second), 0.3 * gatheredBy(loading), 1);
}

TEST_F(Marches, ACampThatIsGoneOnArrivalCostsNoStamina)
{
    TestPlayer ann = warlord("event 501 6");
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, beside(ann, 6), {{MILITIA, 100}}), "");
    ASSERT_EQ(attempt([&] { endEvent(*world, {beside(ann, 6)}); }), "");
    pass(2min);
    EXPECT_EQ(chronicle.turnedBack, std::vector<std::string>{"NOT_FOUND_EVENT"});
    EXPECT_EQ(ann.last(ROLE_NOTICE)["id"].toInt(), 20) << "nothing to do";
    EXPECT_EQ(owned(inRealm(ann), ENERGY), 100);
    EXPECT_EQ(count(ann, army::Place::Home), 1000);
}

TEST_F(Marches, LandIsTakenHeldByStationedSoldiersAndLost)
{
    TestPlayer ann = warlord(), bob = warlord();
    const Tile field = bareLandOf(ann);
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, field, {{MILITIA, 1000}}), "");
    pass(1min);
    ASSERT_EQ(cellAt(*world, {field}).lord, ann.id());
    ASSERT_EQ(send(ann, EXPED_STATE_STATION, field, {{MILITIA, 300}}), "");
    pass(1min);
    ASSERT_EQ(attempt([&] {
                  keepAndTell(*world, {.place = {{field.x + 1, field.y + 1}},
                                       .centre = {field.x + 1, field.y + 1},
                                       .lord = bob.id()});
              }),
              "");
    for (const auto& [militia, holder] : {std::pair{100, &ann}, {800, &bob}}) {
        ASSERT_EQ(send(bob, EXPED_STATE_OCC, field, {{MILITIA, militia}}), "");
        pass(3min);
        EXPECT_EQ(cellAt(*world, {field}).lord, holder->id());
        EXPECT_EQ(war::marchesOf(inRealm(ann)).size(), holder == &ann ? 1U : 0U);
    }
    EXPECT_EQ(send(ann, EXPED_STATE_OCC, field, {{MILITIA, 100}}), "PROTECTED_LAND_TIME");
}

TEST_F(Marches, WhoAttacksDiggersOnWildLandGoesAgainstTheirLord)
{
    TestPlayer ann = warlord("shield 1h"), bob = warlord();
    const Tile field = bareLandOf(ann);
    ASSERT_EQ(send(bob, EXPED_STATE_ARCH, field, {{MILITIA, 100}}, 10), "");
    finishStep(bob);
    EXPECT_EQ(ann.refusal(WORLD_ARMY_DP, orderOf(ann, EXPED_STATE_OCC, field, 500, "")), "PROTECTED_IN_PVP");
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, field, {{MILITIA, 500}}), "");
    EXPECT_TRUE(bob.has(ROLE_BE_ATTACK_ALERT));
}

TEST_F(Marches, WhoLeavesWhatAnEnemyComesForHearsNoAlarmUntilHeIsBackThere)
{
    TestPlayer ann = warlord("event 201 1; alliance Oaks"), bob = warlord(), ally = warlord("alliance Oaks");
    const Tile carriage = beside(ann, 1);
    ally.ask(WORLD_MAP_VIEW, JsonWriter().member("opt", 1).member("x", carriage.x).member("y", carriage.y));
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 100}}), "");
    finishStep(ann);
    ASSERT_EQ(send(bob, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 150}}), "");
    ASSERT_TRUE(ann.has(ROLE_BE_ATTACK_ALERT));
    EXPECT_EQ(ally.last(WORLD_ARMY_DP)["type"].toInt(), -3) << "against an ally";

    ASSERT_EQ(recall(ann, marchOf(ann).id), "");
    EXPECT_EQ(ann.last(ROLE_BE_ATTACK_ALERT_REMOVE)["uid"].toInt(), marchOf(bob).id.number());
    for (TestPlayer* viewer : {&ann, &ally})
        EXPECT_EQ(viewer->last(WORLD_ARMY_DP)["type"].toInt(), -2) << "a foreign army like any other";
    ann.disconnect();
    ann.enter();
    EXPECT_FALSE(ann.has(ROLE_BE_ATTACK_ALERT));

    finishStep(ann);
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, carriage, {{MILITIA, 100}}), "");
    EXPECT_FALSE(ann.has(ROLE_BE_ATTACK_ALERT));
    finishStep(ann);
    EXPECT_TRUE(ann.has(ROLE_BE_ATTACK_ALERT));
    finishStep(bob);
    EXPECT_EQ(chronicle.battles.size(), 1U);
}

TEST_F(Marches, ScoutsCountTheGarrisonOfAFort)
{
    TestPlayer ann = warlord();
    ASSERT_EQ(send(ann, TEAM_SPY, {150, 750}, {}), "");
    finishStep(ann);
    EXPECT_EQ(chronicle.scoutings.at(0).target.name, "npc_fort:1500750");
    EXPECT_GT(sumOf(chronicle.scoutings.at(0).target.soldiers), 0);
}

TEST_F(Marches, SeveralMarchesFightAsOneAndShareTheLootByTheirRoom)
{
    TestPlayer ann = warlord(), bob = warlord(), victim = warlord("soldiers none; soldiers 101 700");
    const Tile city = homeOf(inRealm(victim));
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, city, {{MILITIA, 600}}), "");
    ASSERT_EQ(send(bob, EXPED_STATE_OCC, city, {{MILITIA, 1000}}), "");
    const std::int64_t before = owned(inRealm(victim), STONE_GET);
    std::vector marches{marchOf(ann), marchOf(bob)};
    ASSERT_EQ(attempt([&] { war::assault(inRealm(ann), marches); }), "");
    ASSERT_TRUE(chronicle.battles.at(0).attackersWon);
    const auto stoneOf = [&](const TestPlayer& lord) {
        const ItemAmounts load = marchOf(lord).load;
        return std::ranges::find(load, STONE_GET, &ItemAmounts::value_type::first)->second;
    };
    EXPECT_EQ(stoneOf(ann) + stoneOf(bob), before - owned(inRealm(victim), STONE_GET));
    EXPECT_NEAR(double(stoneOf(ann)) / double(stoneOf(bob)), 0.6, 0.02);
    for (const TestPlayer* lord : {&ann, &bob})
        EXPECT_EQ(sumOf(marchOf(*lord).soldiers), count(*lord, army::Place::Away));
}

TEST_F(Marches, ARaidIsAnnouncedAndTakesWhatTheScoutsHaveSeenAsFarAsItCanCarry)
{
    TestPlayer ann = warlord("shield 1h"), bob = warlord("soldiers none; soldiers 101 50; stock 14000");
    const Tile city = homeOf(inRealm(bob));
    EXPECT_EQ(send(ann, TEAM_SPY, city, {}), "PROTECTED_IN_PVP");
    ann.ask(CANCALPROTECTSTATE);
    ASSERT_EQ(send(ann, TEAM_SPY, {city.x - 1, city.y}, {}), "");
    pass(1min);
    const war::ScoutReport seen = chronicle.scoutings.at(0);
    EXPECT_EQ(sumOf(seen.target.soldiers), 50);

    setUp(ann, "shield 0s");
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, city, {{MILITIA, 1000}}), "");
    EXPECT_EQ(ann.refusal(ROLE_PROTECTED), "ARMY_RUNNING");
    bob.disconnect();
    bob.enter();
    EXPECT_EQ(bob.last(ROLE_BE_ATTACK_ALERT)["countTime"].toInt(),
              (marchOf(ann).ends - world->now()).count());
    EXPECT_EQ(bob.last(WORLD_ARMY_DP)["type"].toInt(), -1);
    const Stock before = stockOf(inRealm(bob));
    finishStep(ann);
    EXPECT_TRUE(bob.has(ROLE_BE_ATTACK_ALERT_REMOVE));
    EXPECT_TRUE(bob.has(ATTACKEDFAILED_SHOWFIR));
    EXPECT_EQ(asItems(before - stockOf(inRealm(bob))), marchOf(ann).load);
    EXPECT_LT(war::roomIn(config(), marchOf(ann)), 15) << "they are fully laden";
    for (std::size_t i = 0; i < seen.stores.size(); ++i)
        EXPECT_LE(marchOf(ann).load.at(i).second, seen.stores[i].plunder);
}

TEST_F(Marches, AShieldThatGoesUpInTimeSendsTheRaidersHome)
{
    TestPlayer ann = warlord(), bob = warlord();
    ASSERT_EQ(send(ann, EXPED_STATE_OCC, homeOf(inRealm(bob)), {{MILITIA, 1000}}), "");
    setUp(bob, "shield 1h");
    pass(5min);
    EXPECT_EQ(chronicle.battles.at(0).contest, NoFight::Shielded);
    EXPECT_EQ(count(ann, army::Place::Home) + count(bob, army::Place::Home), 2000);
}

TEST_F(Marches, SpeedUpsCutWhatIsLeftAndALateOneCostsNothing)
{
    TestPlayer ann = warlord("event 601 10; give 1182 1; give 9008 1000");
    const std::int64_t diamonds = owned(inRealm(ann), DIAMOND_GET);
    ASSERT_EQ(send(ann, EXPED_STATE_PILLAGE, beside(ann, 10), {{MILITIA, 1}}), "");
    const MarchId id = marchOf(ann).id;
    pass(marchOf(ann).way - 40s);
    EXPECT_EQ(hurry(ann, id, 4), "ADD_SPEED") << "that one is for marches against lords";
    for (const std::int64_t left : {20'000, 10'000}) {
        ASSERT_EQ(hurry(ann, id, 2), "");
        EXPECT_EQ(ann.last(WORLD_ARMY_DP)["countdown"].toInt(), left);
    }
    EXPECT_EQ(owned(inRealm(ann), DIAMOND_GET), diamonds - 40) << "the item went first";
    pass(10s);
    EXPECT_EQ(hurry(ann, id, 1), "ARMY_RETURNING");
    pass(marchOf(ann).way - 1ms);
    EXPECT_EQ(ann.refusal(WORLD_ARMY_CALL_BACK, JsonWriter().member("auid", id).member("useGem", true)), "");
    pass(1s);
    EXPECT_EQ(hurry(ann, id, 7), "NOT_FOUND_ARMY");
    EXPECT_EQ(count(ann, army::Place::Home), 1000);
    EXPECT_EQ(chronicle.hauls.size(), 1U);
}

TEST_F(Marches, DiggersPayOnlyForTheDigsThatTheyFinish)
{
    TestPlayer ann = warlord();
    const Tile field = bareLandOf(ann);
    EXPECT_EQ(send(ann, EXPED_STATE_ARCH, field, {{MILITIA, 1}}, 10), "SOLDIER_NOT_ENOUGH");
    EXPECT_EQ(send(ann, EXPED_STATE_ARCH, field, {{MILITIA, 100}}, 20), "ARCH_POWER_NOT_ENOUGH");
    ASSERT_EQ(send(ann, EXPED_STATE_ARCH, field, {{MILITIA, 100}}, 10), "");
    finishStep(ann);
    pass(3min + 30s);
    ASSERT_EQ(recall(ann, marchOf(ann).id), "");
    war::March home = marchOf(ann);
    home.load = {{MOON_CAKE, 1}, {ItemId(7011), 2}};
    ASSERT_EQ(attempt([&] { war::keepAndTell(*world, home); }), "");
    finishStep(ann);
    EXPECT_EQ(causeOf(ann.last(ROLE_BOOK_ITEM_ADD)), Process::DugUp) << "a gain that the client names";
    std::int64_t finds = 0;
    for (const auto& [item, number] : chronicle.hauls.at(0).goods)
        finds += number;
    EXPECT_EQ(finds, 3);
    EXPECT_EQ(owned(inRealm(ann), ENERGY), 70);
}

TEST_F(Marches, HeroesWhoHaveMovedOnGoTheWholeWayHomeWhoeverCallsThem)
{
    TestPlayer ann = newLord("hero 102");
    const auto go = [&](HeroTroopAction action, Tile to) {
        JsonWriter order = JsonWriter().member("defIds", "102").member("x", to.x).member("y", to.y);
        order.member("ox", 0).member("oy", 0).member("opt", int(action)).member("count", 0);
        ann.ask(SERVANT_TROOP_STATE_CHANGE, order);
        finishStep(ann);
    };
    go(HERO_TROOP_ACTION_MARCH, beside(ann, 30));
    const Millis way = marchOf(ann).way;
    go(HERO_TROOP_ACTION_MOVE, beside(ann, 31));
    ASSERT_LT(marchOf(ann).way, way);

    ASSERT_EQ(recall(ann, marchOf(ann).id), "");
    EXPECT_GT(marchOf(ann).ends - world->now(), way);
    finishStep(ann);
    EXPECT_TRUE(war::marchesOf(inRealm(ann)).empty());
    EXPECT_EQ(heroes::find(inRealm(ann), HeroId(102))->state, ServantState::SERVANT_STATE_FREE);
}

TEST_F(Marches, ABossKeepsItsWounds)
{
    TestPlayer ann = warlord("boss 1001 2; soldiers 201 333; soldiers 301 77");
    std::int64_t left = config()[BEAST_OF_THE_YEAR].hp;
    for (const SoldierCounts& army :
         {SoldierCounts{{MILITIA, 500}, {RIDERS, 333}, {ARCHERS, 77}}, SoldierCounts{{MILITIA, 20}}}) {
        ASSERT_EQ(send(ann, SPRING_FESTIVAL_ATTACK, beside(ann, 2), army), "");
        pass(1min);
        const war::BattleReport& battle = chronicle.battles.back();
        const std::int64_t damage = battle.attackers[0].outcome.damage;
        EXPECT_GT(damage, 0);
        EXPECT_EQ(battle.attackers[0].outcome.kills(), damage);
        EXPECT_EQ(cellAt(*world, {beside(ann, 2)}).event->left, left -= damage);
        EXPECT_EQ(battle.worn, damage);
        EXPECT_EQ(battle.attackers[0].loot, battle.loot);
        EXPECT_EQ(battle.defenders[0].outcome.count(&war::Fate::dead).begin()->second, damage);
        EXPECT_TRUE(battle.defenders[0].party.properties.empty()) << "they would be told";
    }
}

TEST_F(Marches, NeighboursRaidAPersonWhoIsThereOnceADayAtMost)
{
    TestPlayer ann = warlord("neighbours 12"), away = warlord();
    away.disconnect();
    const Millis midnight = (world->now() / 24h + 1) * 24h;
    ann.disconnect();
    pass(midnight - world->now());
    ann.enter();
    passAwake(8h);
    const auto raidsOn = [](const TestPlayer& person) {
        return std::ranges::count(chronicle.battles, person.id(),
                                  [](const auto& battle) { return battle.defenders[0].party.lord; });
    };
    EXPECT_EQ(raidsOn(ann), 1);
    EXPECT_EQ(raidsOn(away), 0);
}

// Soldiers, beds and loot are weighed as the market does.
TEST_F(Marches, WarOnAWeakerNeighbourPaysTwiceItsLossesAndOnAStrongerOneItDoesNotPay)
{
    const auto worth = [](const ItemAmounts& goods) {
        std::int64_t sum = 0;
        for (const auto& [item, count] : goods)
            sum += count * weightOf(config(), item);
        return sum;
    };
    for (const auto& [level, tier] : {std::pair(10, 4), {16, 6}, {22, 8}, {27, 9}}) {
        open();
        TestPlayer ann = newLord(concat("city ", level, "; level ", level - 1, "; techs ", level / 4));
        for (const int line : {100, 200, 300})
            setUp(ann, concat("soldiers ", line + tier, " 5000"));
        setUp(ann, "neighbours 8");
        for (const int lead : {-2, 3}) {
            const std::vector<realm::Player> neighbours = neighboursOf(*world);
            const auto victim = std::ranges::find(neighbours, level + lead, centreLevel);
            ASSERT_EQ(send(ann, EXPED_STATE_OCC, homeOf(*victim), war::detach(inRealm(ann), 1)), "");
            finishStep(ann);
            const war::Member& raiders = chronicle.battles.back().attackers.at(0);
            Stock lost = healingOf(config(), raiders.outcome.count(&war::Fate::wounded), {}).needed;
            for (const auto& [kind, count] : raiders.outcome.count(&war::Fate::dead))
                lost += config()[kind].cost * count;
            const double gain = double(worth(raiders.loot)) / double(worth(asItems(lost)));
            EXPECT_TRUE(lead < 0 ? gain > 2 : gain < 1)
                << level << " against " << level + lead << ": " << gain;
            finishStep(ann);
        }
    }
}

// Stone is counted because nobody eats it, and no level brings any.
TEST_F(Marches, ThousandsOfRandomOrdersNeitherLoseNorDoubleASoldierOrALoad)
{
    std::vector<TestPlayer> lords;
    for (int i = 0; i < 4; ++i)
        lords.push_back(warlord("techs 10; lands 3; hero 102; give 9008 1000000"));
    const auto total = [&](const auto& of) {
        std::int64_t sum = 0;
        for (const TestPlayer& lord : lords)
            sum += of(lord);
        return sum;
    };
    const auto soldiers = [&](const TestPlayer& lord) {
        std::int64_t marching = 0;
        for (const war::March& march : war::marchesOf(inRealm(lord)))
            marching += sumOf(march.soldiers);
        EXPECT_EQ(count(lord, army::Place::Away), marching);
        return count(lord, army::Place::Home) + count(lord, army::Place::Wounded) + marching;
    };
    const auto stone = [&](const TestPlayer& lord) { return owned(inRealm(lord), STONE_GET); };
    std::int64_t men = total(soldiers), stones = total(stone);

    std::mt19937 chance(7);
    const auto below = [&](std::size_t limit) { return int(chance() % limit); };
    for (int turn = 0; turn < 3000; ++turn) {
        TestPlayer& lord = lords[std::size_t(below(lords.size()))];
        const TestPlayer& other = lords[std::size_t(below(lords.size()))];
        const std::vector<war::March> marches = war::marchesOf(inRealm(lord));
        const MarchId some = marches.empty() ? MarchId(1) : marches[std::size_t(below(marches.size()))].id;
        const Tile target = beside(other, below(4));
        constexpr MarchStatus KINDS[] = {EXPED_STATE_OCC, EXPED_STATE_PILLAGE, EXPED_STATE_STATION,
                                         EXPED_STATE_ARCH, TEAM_SPY};
        switch (const int choice = below(12)) {
        case 5:
            std::ignore =
                lord.refusal(WORLD_ARMY_DP, orderOf(lord, EXPED_STATE_OCC, target, 1 + below(300), "102"));
            break;
        case 6:
            std::ignore = recall(lord, some);
            break;
        case 7:
            std::ignore = hurry(lord, some, 1 + below(8));
            break;
        case 8:
            setUp(lord,
                  concat("event ", std::array{301, 302, 501, 601}[std::size_t(below(4))], ' ', 1 + below(3)));
            break;
        case 9:
            setUp(lord, concat("soldiers 101 100; soldiers 201 50; soldiers 301 50; shield ",
                               below(5) == 0 ? "20s" : "0s"));
            men += 200;
            break;
        case 10:
        case 11:
            pass(Millis(below(20'000)));
            break;
        default:
            std::ignore = send(lord, KINDS[choice], target,
                               {{MILITIA, below(200)}, {RIDERS, below(50)}, {ARCHERS, below(50)}}, 1);
        }
    }
    pass(24h);
    for (TestPlayer& lord : lords)
        for (const war::March& march : war::marchesOf(inRealm(lord)))
            ASSERT_EQ(recall(lord, march.id), "");
    pass(1h);

    std::int64_t leftBehind = 0; // at most: robbers take first what the beaten couldn't carry
    for (const war::BattleReport& battle : chronicle.battles) {
        for (const auto* side : {&battle.attackers, &battle.defenders})
            for (const war::Member& member : *side)
                men -= member.party.lord != 0 ? sumOf(member.outcome.count(&war::Fate::dead)) : 0;
        if (battle.ground == FightKind::Wilds)
            for (const auto& [item, number] : battle.loot)
                if (item == STONE_GET)
                    (battle.defenders[0].outcome.count(&war::Fate::alive).empty() ? stones : leftBehind) +=
                        number;
    }
    for (const war::HaulReport& haul : chronicle.hauls)
        for (const auto& [item, number] : haul.goods)
            stones += item == STONE_GET ? number : 0;
    EXPECT_GT(chronicle.battles.size(), 50U);
    EXPECT_GT(chronicle.hauls.size(), 50U);
    EXPECT_EQ(total(soldiers), men);
    EXPECT_GE(total(stone), stones);
    EXPECT_LE(total(stone), stones + leftBehind);
    for (const TestPlayer& lord : lords) {
        EXPECT_EQ(count(lord, army::Place::Away), 0);
        EXPECT_EQ(heroes::find(inRealm(lord), HeroId(102))->state, ServantState::SERVANT_STATE_FREE);
    }
}

} // namespace
