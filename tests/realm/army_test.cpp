#include "realm/army/army.hpp"
#include "realm/army/upkeep.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using army::Place;

constexpr SoldierId MILITIA(101), SHIELDMEN(107), CALTROPS(901);

class Army : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        ann = newLord("preset town; soldiers none");
    }

    Player lord() { return inRealm(ann); }
    PlotId plotOf(std::string_view type)
    {
        for (const Building& building : buildingsOf(lord()))
            if (building.row->type == type)
                return building.plot;
        return {};
    }
    JsonWriter order(std::string_view type, int soldier, std::int64_t count)
    {
        return JsonWriter()
            .member("bid", plotOf(type))
            .member("sid", soldier)
            .member("num", count)
            .member("quick", 0);
    }
    static JsonWriter patients(int soldier, std::int64_t count, bool atOnce = false)
    {
        return JsonWriter()
            .member("army", std::vector{JsonWriter().member("id", soldier).member("num", count)})
            .member("quick", int(atOnce));
    }
    // The time of one.
    Millis train(int count)
    {
        return Millis(ann.ask(MsgCode::CITY_P_SOLDIER, order("barrack", 107, count))["time"].toInt());
    }
    std::int64_t count(SoldierId kind, Place place = Place::Home) { return army::at(lord(), place)[kind]; }
    std::int64_t food() { return owned(lord(), FOOD_GET); }

    TestPlayer ann;
};

TEST_F(Army, WhatCannotBeIsRefusedAndCostsNothing)
{
    setUp(ann, "soldiers 101 5; wounded 107 5; own 101 0");
    const auto dismissal = [](int type, int soldier, int number) {
        return JsonWriter().member("type", type).member("defId", soldier).member("num", number);
    };
    using enum MsgCode;
    const std::tuple<MsgCode, JsonWriter, std::string_view> cases[] = {
        {CITY_P_SOLDIER, order("barrack", 110, 1), "BUILD_LEVEL_NOT_ENOUGH"},
        {CITY_P_SOLDIER, order("barrack", 201, 1), "BUILD_LEVEL_NOT_ENOUGH"},
        {CITY_P_SOLDIER, order("barrack", 2101, 1), "BUILD_LEVEL_NOT_ENOUGH"}, // another people's
        {CITY_P_SOLDIER, order("house", 101, 1), "BUILD_LEVEL_NOT_ENOUGH"},
        {CITY_P_SOLDIER, order("barrack", 101, -1), "BUILDING_PRODUCTION_THAN_MAX"},
        {CITY_P_SOLDIER, order("barrack", 101, 2000000000), "BUILDING_PRODUCTION_THAN_MAX"},
        {CITY_P_SOLDIER, order("door", 901, army::roomForTraps(lord()) + 1), "BUILDING_PRODUCTION_THAN_MAX"},
        {CITY_P_SOLDIER, order("wonder", 1086, 1), "ITEM_NOT_ENOUGH"},
        {CITY_P_REVERT_SOLDIER, patients(107, 6), "SOLDIER_NOT_ENOUGH"},
        {CITY_P_REVERT_SOLDIER, patients(107, -1), "SOLDIER_NOT_ENOUGH"},
        {CITY_P_REVERT_SOLDIER, patients(107, 0), "NO_ARMY_TEAM"},
        {WOUNDED_SOLDIERS_DISBANDED, dismissal(1, 101, 6), "SOLDIER_NOT_ENOUGH"},
        {WOUNDED_SOLDIERS_DISBANDED, dismissal(1, 101, -6), "SOLDIER_NOT_ENOUGH"},
        {WOUNDED_SOLDIERS_DISBANDED, dismissal(2, 101, 1), "SOLDIER_NOT_ENOUGH"},
    };
    const Stock before = stockOf(lord());
    for (const auto& [code, content, refusal] : cases)
        EXPECT_EQ(ann.refusal(code, content), refusal) << content.text();
    EXPECT_EQ(stockOf(lord()), before);
    EXPECT_TRUE(workOf(lord()).empty());
    EXPECT_EQ(army::fit(lord()), (SoldierCounts{{MILITIA, 5}}));
}

// By numbers that any client knows. Ours and the realm share a list, so neither would miss a wrong one.
TEST_F(Army, TheNewsOfSoldiersAndOfASpeedUpSayWhatHasBroughtThem)
{
    setUp(ann, "soldiers 101 5; wounded 101 5; give 9008 9999; give 1101 2");
    using enum MsgCode;
    ann.ask(WOUNDED_SOLDIERS_DISBANDED, JsonWriter().member("type", 1).member("defId", 101).member("num", 5));
    EXPECT_EQ(ann.last(CITY_SOLDIER_UPDATE)["process"].toInt(), 143);
    ann.ask(CITY_P_REVERT_SOLDIER, patients(101, 5, true));
    EXPECT_EQ(ann.last(CITY_SOLDIER_UPDATE)["process"].toInt(), 51);
    train(10);
    ann.ask(CITY_QUICK_ITEM,
            JsonWriter().member("bid", plotOf("barrack")).member("itemUid", 1101).member("itemNum", 1));
    EXPECT_EQ(ann.last(ROLE_BACKPACK_ITEM_CHANGE)["processValue"].toInt(), 12);
}

TEST_F(Army, TrainingGoesOnWhileTheLordIsAway)
{
    const Millis each = train(10);
    ann.disconnect();
    pass(each * 7 / 2);
    ann.enter();
    const Json running = ann.last(MsgCode::CITY_P_SOLDIER_INIT)["prod"].at(0);
    EXPECT_EQ(count(SHIELDMEN), 3);
    EXPECT_EQ(running["num"].toInt(), 7);
    EXPECT_EQ(running["ptime"].toInt(), each.count() / 2);
    ASSERT_EQ(ann.refusal(MsgCode::CITY_P_SOLDIER, order("door", 901, 5)), "");
    pass(each * 7);
    EXPECT_EQ(count(SHIELDMEN), 10);
    EXPECT_EQ(count(CALTROPS), 5);
    EXPECT_EQ(tally(lord(), "tradeArmy"), 10) << "traps are no soldiers";
}

TEST_F(Army, AnEndThatIsMovedBringsThoseWhoAreDueAndTheNextInTime)
{
    const Millis each = train(10);
    JsonWriter entry;
    ASSERT_EQ(attempt([&] {
                  Player player = lord();
                  const Work work = workOf(player).front();
                  shorten(player, work, each * 7 / 2);
                  findHook<WorkRules>(int(work.kind))->describe(player, workOf(player).front(), entry);
              }),
              "");
    EXPECT_EQ(count(SHIELDMEN), 3);
    const Json times = Json::parse(entry.text()).value();
    EXPECT_EQ(times["pnum"].toInt(), 7);
    EXPECT_EQ(times["countdown"].toInt(), each.count() / 2);
    pass(each / 2);
    EXPECT_EQ(count(SHIELDMEN), 4);
}

TEST_F(Army, CallingOffKeepsWhoIsDoneAndRefundsHalfOfTheRest)
{
    const Millis each = train(10);
    pass(each * 4);
    const std::int64_t before = food();
    ann.ask(MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", plotOf("barrack")));
    EXPECT_EQ(food() - before, 3 * config()[SHIELDMEN].cost.food);
    pass(each * 10);
    EXPECT_EQ(count(SHIELDMEN), 4);

    setUp(ann, "wounded 101 8");
    ann.ask(MsgCode::CITY_P_REVERT_SOLDIER, patients(101, 8));
    EXPECT_EQ(ann.refusal(MsgCode::CITY_P_REVERT_SOLDIER, patients(101, 1)), "BUILDING_PRODUCTION_BUSY");
    ann.ask(MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", plotOf("abbey")));
    EXPECT_EQ(count(MILITIA, Place::Wounded), 8);
}

TEST_F(Army, ABattleFillsTheBedsWithTheBestAndNobodyIsInTwoPlaces)
{
    const std::int64_t beds = army::beds(lord());
    setUp(ann, concat("soldiers 107 ", beds, "; soldiers 101 50; soldiers 901 5"));
    EXPECT_EQ(attempt([&] { army::sendOut(lord(), {{CALTROPS, 1}}); }), "SOLDIER_NOT_ENOUGH");
    EXPECT_EQ(attempt([&] {
                  army::sendOut(lord(), {{SHIELDMEN, beds}, {MILITIA, 51}});
              }),
              "SOLDIER_NOT_ENOUGH");
    const double eaten = army::upkeepOf(lord());
    ASSERT_EQ(attempt([&] { army::sendOut(lord(), {{SHIELDMEN, beds}, {MILITIA, 50}}); }), "");
    EXPECT_EQ(army::upkeepOf(lord()), eaten);

    SoldierCounts dead;
    ASSERT_EQ(attempt([&] {
                  dead = army::wound(lord(), Place::Away, {{SHIELDMEN, beds - 10}, {MILITIA, 30}});
                  army::bringHome(lord(), {{SHIELDMEN, 10}, {MILITIA, 20}});
              }),
              "");
    EXPECT_EQ(dead, (SoldierCounts{{MILITIA, 20}}));
    EXPECT_EQ(army::inHospital(lord()), (SoldierCounts{{SHIELDMEN, beds - 10}, {MILITIA, 10}}));
    EXPECT_TRUE(army::at(lord(), Place::Away).empty());
    EXPECT_TRUE(ann.last(MsgCode::ENTER_TOWNNOTICE)["isDesableSolider"].toBool());
}

TEST_F(Army, SoldiersEatForTheTimeThatTheyServeAndLeaveNoDebt)
{
    setUp(ann, "own 9001 10000; soldiers 101 1000"); // 600 an hour
    pass(30min);
    setUp(ann, "soldiers 101 1000");
    pass(30min);
    EXPECT_EQ(food(), 10000 - 900);

    ann.disconnect();
    pass(5h);
    ann.enter();
    EXPECT_EQ(ann.last(MsgCode::ROLE_INFO)["food"].toInt(), 9100 - 6000);
    EXPECT_FALSE(army::isHungry(lord()));
    pass(3h);
    EXPECT_EQ(food(), 0);
    EXPECT_TRUE(army::isHungry(lord()));
    setUp(ann, "own 9001 50000");
    pass(1h);
    EXPECT_EQ(food(), 50000 - 1200);

    ann.disconnect();
    pass(7 * 24h);
    EXPECT_EQ(attempt([&] { army::bankUpkeep(lord()); }), "");
    pass(7 * 24h);
    ann.enter();
    EXPECT_EQ(food(), 50000 - (1 + 12) * 1200);
}

TEST(SoldierRules, PropertiesShortenTimesAndLowerPrices)
{
    EXPECT_EQ(unitTime(config(), BUILDING_TYPE_BARRACK, 10s, {{"BarrackTrainTime", 0.2}}), 8s);
    EXPECT_EQ(unitTime(config(), BUILDING_TYPE_RANGE, 10s, {{"BarrackTrainTime", 0.2}}), 10s);
    // 60 food and 6 s each; healing takes 0.3 of both.
    const GemRequest healing =
        healingOf(config(), {{MILITIA, 100}}, {{"TreatGoodsReduce", 0.95}, {"TreatTime", 0.2}});
    EXPECT_EQ(healing.needed.food, 180);
    EXPECT_EQ(healing.time, 144s);
}

TEST(SoldierRules, EveryKindThatIsTrainedHasAFigureOfItsOwn)
{
    std::map<std::string, SoldierId> icons;
    for (const BuildingRow& building : config().all<BuildingRow>())
        for (const auto& [id, opens] : building.show) {
            const SoldierRow& soldier = config()[id];
            if (const auto [known, isNew] = icons.emplace(soldier.icon, id); !isNew) {
                ASSERT_EQ(known->second, id);
                continue;
            }
            const bool walks = !soldier.isTrap() && soldier.bigType != SoldierKind::Ship;
            EXPECT_TRUE(!walks || resources().find(concat("art/bing_", soldier.icon, ".json")))
                << id.number();
            for (const SoldierSkillId skill : soldier.skill)
                EXPECT_TRUE(config().find(skill)) << id.number();
        }
}

} // namespace
