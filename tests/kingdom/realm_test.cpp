// Who wins the throne, and who may do what in the kingdom.
#include "data/resources.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/orders.hpp"

#include "tests/realm/realm_fixture.hpp"

namespace {

using realm::war::March;

constexpr SoldierId GUARDS{110};

class Kingdom : public RealmFixture
{
protected:
    TestPlayer warlord(std::string_view alliance)
    {
        return newLord(concat("preset town; level 30; soldiers 110 12000; alliance ", alliance));
    }
    std::string march(const TestPlayer& lord, std::int64_t soldiers,
                      MarchStatus status = THRONE_SINGLE_BATTLE, Tile target = THRONE_POINT,
                      realm::war::RallyOrder rally = {})
    {
        return std::string(realm::war::order(inRealm(lord), status, target, {{GUARDS, soldiers}}, 0, rally)
                               .value_or(realm::Refusal{""})
                               .alert);
    }
    March marchOf(const TestPlayer& lord) { return realm::war::marchesOf(inRealm(lord)).at(0); }
    void arrive(const TestPlayer& lord) { pass(marchOf(lord).ends - world->now()); }
    ThroneState state() { return realm::kingdom::stateOf(*world); }
    std::int64_t morale(TestPlayer& lord) { return lord.ask(MsgCode::WORLD_THRONE_CREATE)["sc"].toInt(); }
    double property(const TestPlayer& lord, std::string_view name)
    {
        return propertyOf(realm::propertiesOf(inRealm(lord)), name);
    }

    std::string administer(TestPlayer& by, const TestPlayer& lord, int post, int type = 1)
    {
        return by.refusal(MsgCode::KINGDOM_ADMIN_OFFICER, JsonWriter()
                                                              .member("type", type)
                                                              .member("target", realm::nameOf(inRealm(lord)))
                                                              .member("degree", post));
    }
    std::string grant(TestPlayer& by, const TestPlayer& lord, std::int64_t food, std::int64_t wood)
    {
        JsonWriter gift;
        gift.member("target", realm::nameOf(inRealm(lord))).member("food", food).member("wood", wood);
        return by.refusal(MsgCode::KINGDOM_GIVEN_ITEM, gift.member("stone", 0).member("gold", 0));
    }
    static std::string publish(TestPlayer& by, int policy)
    {
        return by.refusal(MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH,
                          JsonWriter().member("defId", policy).member("name", ""));
    }
    static std::string launch(TestPlayer& by, int strategy)
    {
        return by.refusal(MsgCode::WORLD_THRONE_STRATEGY_START, JsonWriter().member("strategyId", strategy));
    }
};

TEST_F(Kingdom, TheThroneChangesHandsAndMoraleIsKept)
{
    TestPlayer ann = warlord("Stonehearth"), bo = warlord("Ironhands");
    EXPECT_EQ(march(ann, 10), "THRONE_NOT_OPEN");
    pass(4 * 24h);
    ASSERT_EQ(state(), THRONE_CONTESTED);
    ASSERT_EQ(march(ann, 5000), "");
    pass(20min);
    ASSERT_EQ(march(bo, 10000), "");
    arrive(ann);
    EXPECT_EQ(marchOf(ann).status, THRONE_DEFEND);
    EXPECT_EQ(ann.refusal(MsgCode::FAMILY_MEMBER_ESC), "THRONE_DEFENDER_NOT_ESC");
    const Millis held = marchOf(bo).ends - world->now();
    arrive(bo);
    EXPECT_EQ(realm::kingdom::throneOf(*world).holder, realm::alliance::idOf(inRealm(bo)));
    EXPECT_EQ(bo.last(MsgCode::WORLD_THRONE_MORALE)["list"].at(0)["sc"].toInt(), held / 6s);
    EXPECT_EQ(bo.ask(MsgCode::ALLIANCE_LOG)["list"].at(0)["info"].at(1).toInt(), 10000) << "who came";

    pass(59min); // the first holder's hour is over
    EXPECT_EQ(state(), THRONE_HELD);
    pass(1min);
    EXPECT_EQ(state(), THRONE_RULED);
    EXPECT_EQ(marchOf(bo).status, EXPED_STATE_BACKHOME);
    EXPECT_EQ(march(bo, 10), "THRONE_UNDER_TRUCE");
    EXPECT_EQ(launch(ann, 1), "THRONE_UNDER_TRUCE");
    pass(30min);
    EXPECT_EQ(realm::kingdom::postOf(inRealm(bo)), KINGS_POST);
    pass(3 * 24h);
    EXPECT_EQ(state(), THRONE_CONTESTED);
    EXPECT_FALSE(realm::kingdom::postOf(inRealm(bo)));
}

TEST_F(Kingdom, NeighboursFightForItOnceTheyCanBeatTheGuards)
{
    TestPlayer ann = newLord("neighbours");
    const auto playLater = [&](Millis later) {
        ann.disconnect();
        pass(later);
        ann.enter();
        passAwake(5h);
    };
    playLater(5 * 24h);
    EXPECT_EQ(state(), THRONE_CONTESTED);
    setUp(ann, "city 20");
    playLater(24h); // they have caught up with her
    EXPECT_EQ(state(), THRONE_RULED);
}

TEST_F(Kingdom, ARivalSetsOutOnceTheVictorsDeviceIsAwake)
{
    TestPlayer ann = warlord("Stonehearth");
    setUp(ann, "neighbours; throne open");
    ASSERT_EQ(march(ann, 8000), "");
    pass(marchOf(ann).ends - world->now() + 30min);
    ASSERT_EQ(state(), THRONE_HELD);
    std::vector<Millis> departures;
    for (const realm::Player& neighbour : realm::neighboursOf(*world))
        for (const March& each : realm::war::marchesOf(neighbour))
            if (each.target == THRONE_POINT)
                departures.push_back(each.begins);
    EXPECT_EQ(departures, std::vector{world->now()});
}

TEST_F(Kingdom, ARallyThatWinsStaysAndEachGoesToHisOwnCity)
{
    TestPlayer ann = warlord("Stonehearth"), bo = warlord("Stonehearth");
    setUp(ann, "throne open");
    ASSERT_EQ(march(ann, 5000, THRONE_TEAM_WAIT, THRONE_POINT, {.wait = 30min}), "");
    ASSERT_EQ(march(bo, 3000, THRONE_TEAM_JOIN, realm::homeOf(inRealm(ann)), {.joins = marchOf(ann).rally}),
              "");
    pass(30min);
    arrive(ann);
    for (const TestPlayer* const lord : {&ann, &bo}) {
        EXPECT_EQ(marchOf(*lord).status, THRONE_DEFEND);
        EXPECT_EQ(marchOf(*lord).rally, 0);
        EXPECT_EQ(marchOf(*lord).origin, realm::homeOf(inRealm(*lord)));
    }
    setUp(ann, "fort 1500750 own");
    for (const auto& [order, seat] : {std::pair(THRONE_TEAM_WAIT, THRONE_POINT), {TEAM_WAIT, {150, 750}}}) {
        TestPlayer foe = warlord("Ironhands");
        ASSERT_EQ(march(foe, 10, order, seat, {.wait = 30min}), "");
        EXPECT_EQ(foe.last(MsgCode::FAMLIY_CHAT_INFO)["content"].at(0).toText(),
                  realm::alliance::tagOf(inRealm(ann)))
            << "the call names who holds it";
    }
}

TEST_F(Kingdom, AFullStrategyWoundsTheDefendersAndCostsThemMorale)
{
    TestPlayer ann = warlord("Stonehearth"), bo = warlord("Ironhands"), loner = newLord("preset town");
    EXPECT_EQ(launch(bo, 1), "STRATEGY_NOT_OPEN");
    setUp(ann, "throne open");
    ASSERT_EQ(march(ann, 8000), "");
    arrive(ann);
    const std::int64_t soldiers = sumOf(marchOf(ann).soldiers);
    EXPECT_EQ(launch(ann, 1), "STRATEGY_OWN_THRONE");
    EXPECT_EQ(launch(loner, 1), "STRATEGY_NOT_IN_FAMILY");
    EXPECT_EQ(launch(bo, 1), "");
    EXPECT_EQ(launch(bo, 1), "STRATEGY_PLAYER_CD");
    pass(3min);
    EXPECT_EQ(sumOf(marchOf(ann).soldiers), soldiers);
    EXPECT_EQ(launch(bo, 1), "");
    EXPECT_EQ(sumOf(marchOf(ann).soldiers), soldiers - soldiers * 3 / 100);
    EXPECT_EQ(sumOf(realm::army::at(inRealm(ann), realm::army::Place::Away)), sumOf(marchOf(ann).soldiers));
    EXPECT_EQ(morale(bo), 20);
    pass(1min);
    EXPECT_EQ(launch(bo, 1), "STRATEGY_VALUE_MAX");
}

TEST_F(Kingdom, EveryRightIsChecked)
{
    TestPlayer leader = warlord("Stonehearth"), member = warlord("Stonehearth"), rival = warlord("Ironhands");
    EXPECT_EQ(administer(leader, leader, 1), "THRONE_NOT_OCCUPY");
    setUp(leader, "throne won");
    EXPECT_EQ(administer(member, member, 1), "NOT_FAMILY_OWNER");
    EXPECT_EQ(administer(rival, rival, 1), "FAMILY_NOT_OCCUPY_THRONE");
    EXPECT_EQ(administer(leader, rival, 1), "KING_NOT_OF_THE_RULERS");
    ASSERT_EQ(administer(leader, member, 1), "");
    TestPlayer& king = member;
    EXPECT_EQ(administer(leader, leader, 1), "THE_DEGREE_HAVE_PERSON");
    EXPECT_EQ(administer(leader, leader, 2), "NO_RIGHT");
    EXPECT_EQ(administer(leader, king, 1, 2), "NO_RIGHT");
    EXPECT_EQ(administer(king, king, 2), "HE_HAVE_WORLDDEGREE");
    ASSERT_EQ(administer(king, rival, 3), "");
    EXPECT_EQ(administer(king, leader, 3, 2), "NO_RIGHT");
    EXPECT_EQ(leader.refusal(MsgCode::KINGDOM_CHANGE_MOTTO, JsonWriter().member("kingWorlds", "Obey me")),
              "NO_RIGHT_UPDATE_KINGWOLDS");

    EXPECT_EQ(grant(leader, leader, 1, 1), "NO_RIGHT");
    EXPECT_EQ(grant(king, king, 1, 1), "CAN_NOT_GIVE_MYSELF");
    EXPECT_EQ(grant(king, leader, -5, 10), "KINGDOM_TREASURY_LACKS");
    EXPECT_EQ(grant(king, leader, 0, 1'000'000'000), "KINGDOM_TREASURY_LACKS");
    EXPECT_EQ(
        rival.refusal(MsgCode::KINGDOM_DONATE_ITEM, JsonWriter().member("defId", 1104).member("count", -1)),
        "CANT_DONATE_ITEM");

    EXPECT_EQ(publish(rival, 3), "NO_RIGHT_PUBLISH_POLICY");
    EXPECT_EQ(publish(rival, 4), "");
    EXPECT_EQ(publish(king, 4), "POLICY_IS_COLDING");
    EXPECT_EQ(publish(king, 3), "CRYSTAL_NOT_ENOUGHT");
}

TEST_F(Kingdom, AGrantArrivesByMailInFull)
{
    TestPlayer king = warlord("Stonehearth"), rival = warlord("Ironhands");
    setUp(king, "throne won; crown");
    const std::int64_t before = realm::stockOf(inRealm(rival)).wood;
    ASSERT_EQ(grant(king, rival, 0, 300), "");
    rival.ask(MsgCode::SYSTEM_READALL);
    EXPECT_EQ(realm::stockOf(inRealm(rival)).wood, before + 300);
}

TEST_F(Kingdom, PoliciesAndPostsWorkForWhomTheyShouldAndNoLonger)
{
    TestPlayer king = warlord("Stonehearth"), rival = warlord("Ironhands");
    const double output = property(rival, "OutTypeAll"), speed = property(rival, "SpeedPct");
    setUp(king, "throne won; crown; crystals 1000");
    ASSERT_EQ(publish(king, 2), "");
    ASSERT_EQ(publish(king, 7), "");
    EXPECT_NEAR(property(rival, "OutTypeAll"), output + 0.1, 1e-9);
    EXPECT_NEAR(property(rival, "SpeedPct"), speed, 1e-9);
    EXPECT_NEAR(property(king, "SpeedPct"), speed + 0.2, 1e-9);
    pass(2h);
    EXPECT_NEAR(property(king, "SpeedPct"), speed, 1e-9);

    ASSERT_EQ(administer(king, rival, 8), "");
    EXPECT_NEAR(property(rival, "SpeedPct"), speed + 0.1, 1e-9);
    setUp(king, "throne open");
    EXPECT_NEAR(property(rival, "SpeedPct"), speed, 1e-9);
    EXPECT_NEAR(property(rival, "OutTypeAll"), output, 1e-9);
}

} // namespace
