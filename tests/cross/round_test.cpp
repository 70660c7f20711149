// The realm's side of the cross-server war: who is let in, what a fallen server may still do, and what a
// round leaves behind.
#include "data/config/kingdom.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/army/army.hpp"
#include "realm/cross/round.hpp"
#include "realm/map/homes.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/war/orders.hpp"

#include "tests/realm/realm_fixture.hpp"

namespace {

constexpr Tile KEEP{50, 50};

class CrossRound : public RealmFixture
{
protected:
    // The lord's second connection.
    TestPlayer linkOf(TestPlayer& lord)
    {
        const Json ticket = lord.ask(MsgCode::ACTIVITY_CROSS_APPLY_AUTH);
        JsonWriter credentials;
        for (const char* member : {"uid", "time", "sid", "token"})
            credentials.member(member, ticket[member]);
        TestPlayer link = player();
        link.connect();
        EXPECT_TRUE(link.ask(MsgCode::MSG_CROSS_PLAYER_AUTH, credentials).exists() ||
                    link.has(MsgCode::MSG_CROSS_PLAYER_INIT_RE));
        return link;
    }
    realm::Player away(const TestPlayer& lord) { return inRealm(lord).on(realm::Link::Cross); }
    std::string order(const TestPlayer& lord, MarchStatus status, Tile target,
                      realm::war::RallyOrder rally = {})
    {
        const auto refusal =
            realm::war::order(away(lord), status, target, realm::war::detach(inRealm(lord), 0.2), 0, rally);
        return refusal ? std::string(refusal->alert) : "";
    }
};

TEST_F(CrossRound, TheSecondConnectionServesItsMapOnlyAndEndsWithANewSignIn)
{
    TestPlayer ann = newLord("preset town; open 57");
    TestPlayer link = linkOf(ann);
    EXPECT_EQ(link.refusal(MsgCode::MSG_CROSS_PLAYER_ENTRY), "");
    expectsFaults = true;
    EXPECT_EQ(link.refusal(MsgCode::CITY_TAX_INFO), "SYSTEM_BUSY");
    EXPECT_EQ(ann.refusal(MsgCode::CROSS_CHAT_INFO, JsonWriter().member("c", "hello")), "SYSTEM_BUSY");
    TestPlayer newer = player(ann.account());
    newer.enter();
    EXPECT_FALSE(link.isConnected());
}

TEST_F(CrossRound, AFallenServersArmiesTurnHomeAndItsLordsHearOfItAtEachReturn)
{
    TestPlayer ann = newLord("preset town; soldiers 110 20000; open 57; cross-join");
    ASSERT_EQ(order(ann, EXPED_STATE_OCC, KEEP), "");
    setUp(ann, "cross-fall 1 3000");
    ASSERT_EQ(realm::war::marchesOf(inRealm(ann)).size(), 1U);
    EXPECT_EQ(realm::war::marchesOf(inRealm(ann)).front().status, EXPED_STATE_BACKHOME);

    ann.disconnect();
    ann.enter();
    TestPlayer link = linkOf(ann);
    EXPECT_EQ(link.refusal(MsgCode::MSG_CROSS_PLAYER_ENTRY), "");
    EXPECT_TRUE(ann.has(MsgCode::CROSS_THRONE_OCCUPY));
    link.ask(MsgCode::CROSS_SEVER_ONEXIT);
    EXPECT_EQ(attempt([&] { realm::cross::checkMayMarch(inRealm(ann)); }), "");
}

TEST_F(CrossRound, ItsLandListLeavesTheSharingAtHomeAlone)
{
    TestPlayer ann = newLord("preset town; lands 3; open 57");
    TestPlayer link = linkOf(ann);
    link.ask(MsgCode::MSG_CROSS_PLAYER_ENTRY);
    EXPECT_EQ(
        link.refusal(
            MsgCode::COACHTURNOFF,
            JsonWriter().member("landDatas", std::vector<JsonWriter>()).member("box", 0).member("state", 1)),
        "");
    const Json shared = ann.ask(MsgCode::ROLE_MAP_LAND_INFO);
    EXPECT_EQ(shared["allState"].toInt(), 1);
    EXPECT_EQ(shared["boxState"].toInt(), 1);
}

TEST_F(CrossRound, WhoWouldBuildAStrongholdThereReadsWhyNot)
{
    TestPlayer ann = newLord("preset town; open 57");
    TestPlayer link = linkOf(ann);
    link.ask(MsgCode::MSG_CROSS_PLAYER_ENTRY);
    const Tile field = realm::freeLandBeside(away(ann)).front();
    ASSERT_EQ(attempt([&] { realm::holdLand(away(ann), {field, realm::CROSS_MAP}); }), "");
    const JsonWriter order = JsonWriter().member("x", field.x).member("y", field.y).member("name", "Oakhold");
    EXPECT_EQ(link.refusal(MsgCode::WORLD_STRONG_HOLD_STRUCT, order), "CROSS_NO_STRONGHOLDS");
}

TEST_F(CrossRound, TheChartsLandIsToldBeforeItsFortsWhichOpenIt)
{
    TestPlayer ann = newLord("preset town; open 57");
    TestPlayer link = linkOf(ann);
    link.ask(MsgCode::MSG_CROSS_PLAYER_ENTRY);
    for (TestPlayer* const asker : {&ann, &link}) {
        asker->ask(MsgCode::WORLD_FORTRESS_INIT);
        EXPECT_EQ(asker->heard().back().code, MsgCode::WORLD_FORTRESS_FAMILY_INIT);
    }
}

TEST_F(CrossRound, EachLordReadsTheServersInHisOwnLanguage)
{
    TestPlayer ann = newLord("preset town; open 57");
    readIn(ann, "fr");
    const Json page = ann.ask(MsgCode::ACTIVITY_INIT_VIEW, JsonWriter().member("id", 57));
    EXPECT_EQ(page["server"].at(1)["name"].toText(), "Givrelac");
    for (const realm::cross::ServerRow& server : config().all<realm::cross::ServerRow>())
        EXPECT_TRUE(config().find(ThroneId(server.id.number()))) << "reports name its guards by that row";
}

TEST_F(CrossRound, PointsAreThoseOfTheirRoundAndConquestsPayAllWhoWereThere)
{
    TestPlayer ann = newLord("preset town; open 57; cross-join");
    TestPlayer bo = newLord("preset town; cross-join");
    ASSERT_EQ(attempt([&] { realm::cross::addScore(away(ann), 40); }), "");
    setUp(ann, "cross-fall 2000 1; close 57");
    const auto mailsOf = [this](const TestPlayer& lord, std::string_view words) {
        return world->db()
            .query("SELECT count(*) FROM mail WHERE player = ? AND content LIKE ?", lord.id(), words)
            .first()
            ->integer(0);
    };
    EXPECT_EQ(mailsOf(ann, R"(%3401,%["40","1"]%)"), 1) << "40 points are the first rank";
    EXPECT_EQ(mailsOf(ann, "%3402,%"), 1);
    EXPECT_EQ(mailsOf(bo, "%3401,%"), 0);
    EXPECT_EQ(mailsOf(bo, "%3402,%"), 1);

    const auto points = [&] {
        return ann.ask(MsgCode::CROSS_SEVER_FIGHT_RECORD)["list"].at(0)["data"].toText().find(":40:") !=
               std::string::npos;
    };
    EXPECT_FALSE(points()) << "they belong to the last round";
    EXPECT_EQ(
        ann.ask(MsgCode::WORLD_RANK_LIST, JsonWriter().member("typeId", 12).member("duid", 0))["list"].size(),
        1U);
    setUp(ann, "open 57");
    EXPECT_FALSE(points());
    EXPECT_EQ(ann.ask(MsgCode::CROSS_SEVER_SCORE_RANK, JsonWriter().member("typeId", 1))["list"].size(), 0U);
}

TEST_F(CrossRound, NoCaptiveLeavesHome)
{
    TestPlayer ann = newLord("preset cross; captive");
    EXPECT_EQ(ann.refusal(MsgCode::ACTIVITY_CROSS_APPLY_AUTH), "CAN_NOT_JOIN_CROSS_CAPTIVE");
}

TEST_F(CrossRound, ACityFallsToAServerInItsThirdDefeatAndItsOwnPeopleFreeIt)
{
    TestPlayer ann = newLord("preset town; soldiers 110 20000; open 57; cross-join");
    TestPlayer bo = newLord("preset town; cross-join");
    const realm::cross::ServerRow& rival = config()[realm::cross::ServerId(2000)];
    TestPlayer cy = newLord("preset town; soldiers 110 20000");
    ASSERT_EQ(attempt([&] { realm::cross::join(away(cy), rival); }), "");
    const Tile city = realm::cityOf(away(bo));
    const auto storm = [&](const TestPlayer& lord) {
        const std::string refusal = order(lord, EXPED_STATE_OCC, city);
        setUp(lord, "skip 20m");
        return refusal;
    };
    EXPECT_EQ(storm(ann), "FAMILY_MEMBER_LAND");
    EXPECT_EQ(storm(cy), "");
    EXPECT_EQ(storm(cy), "");
    EXPECT_EQ(realm::cross::captorOf(inRealm(bo)), 0);
    EXPECT_EQ(storm(cy), "");
    EXPECT_EQ(realm::cross::captorOf(inRealm(bo)), cy.id());
    EXPECT_EQ(order(bo, EXPED_STATE_OCC, KEEP), "CAPTINEING");
    EXPECT_FALSE(realm::alliance::isCaptive(inRealm(bo))) << "at home he is free";
    EXPECT_EQ(storm(ann), "");
    EXPECT_EQ(realm::cross::captorOf(inRealm(bo)), 0);
}

TEST_F(CrossRound, AlliesJoinARallyThere)
{
    TestPlayer ann = newLord("preset cross; techs 10; cross-join");
    ASSERT_EQ(order(ann, TEAM_WAIT, KEEP, {.wait = std::chrono::minutes(15)}), "");
    pass(1min);
    const auto marches = realm::war::marchesOf(inRealm(ann));
    ASSERT_EQ(marches.size(), 1U);
    EXPECT_GT(realm::war::marchesOfRally(*world, marches.front().rally).size(), 1U);
}

} // namespace
