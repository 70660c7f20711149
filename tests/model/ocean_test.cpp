#include "model/ocean.hpp"

#include "engine/io/files.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

using enum MsgCode;

constexpr SeaAreaId FROST_SOUND{1};

class OceanStore : public KitTest
{
protected:
    void SetUp() override
    {
        KitTest::SetUp();
        ASSERT_TRUE(session_->config.loadAll(resources(), "en"));
        session_->user.lord.uid = PlayerId(7);
        tell(MSG_OCEAN_WAR_INFO,
             R"({"ncId": 3, "groupId": 2, "hp": 900, "allHp": 1000, "speed": 20, "extSpeedPct": 5,
            "entered": 0, "groupData": [{"uid": 7, "seaAreaId": 1, "shipId": 10001}, {"uid": 8}],
            "lineData": [{"id": 1, "uid": 7, "state": 199, "seaAreaId": 1, "shipId": 10001}],
            "list": [{"groupId": 1, "groupName": "Red", "color": 1},
                     {"groupId": 2, "groupName": "Green", "list": [{"seaAreaId": 1, "occupancy": 0.67}]}]})");
    }
    void tell(MsgCode code, std::string_view content)
    {
        session_->messages.receive(*session_, Content(code, Server::Game, Json::parse(content).value()));
    }
    std::string lastRecord() { return war().setResultMsg(session_->config, war().resultData.back()); }
    static OceanManger& war() { return oceanManger(); }
};

TEST_F(OceanStore, TheFleetLeadsItsLinesAndAloneDecidesTheCurrentArea)
{
    EXPECT_TRUE(war().entered);
    tell(MSG_OCEAN_WAR_ADD_LINE, R"({"id": 2, "state": 194, "seaAreaId": 5, "x": 128, "y": 1665})");
    EXPECT_EQ(lastRecord(), "Reinforcing Frost Sound Keep");
    EXPECT_EQ(war().curOceanId, FROST_SOUND);

    tell(MSG_OCEAN_WAR_UPDATE_LINE, R"({"id": 1, "uid": 7, "state": 192, "seaAreaId": 1, "targetSeaAreaId": 3,
                                        "shipId": 10001, "time": 40000, "countdown": 40000})");
    EXPECT_EQ(lastRecord(), "Sailing to Northlight Deep");
    EXPECT_EQ(war().fleet()->route(session_->config).size(), 3u);
    EXPECT_EQ(war().fleet()->pro, 0.25);
    tell(MSG_OCEAN_WAR_SPEED_UP, R"({"id": 1, "countdown": 10000})");
    tell(MSG_OCEAN_WAR_SPEED_UP, R"({"id": 9, "countdown": 0})");
    EXPECT_FLOAT_EQ(war().fleet()->end.share(clock_), 0.75f);

    tell(MSG_OCEAN_WAR_DELETE_LINE, R"({"id": 1})");
    tell(MSG_OCEAN_WAR_UPDATE_LINE, R"({"id": 2, "state": 196, "seaAreaId": 1})");
    EXPECT_FALSE(war().fleet()) << "a reinforcement on its way home is none";
    EXPECT_FALSE(war().curOceanId);
}

TEST_F(OceanStore, AWonBattleMovesTheSharesAndTellsOfALostRule)
{
    std::vector<bool> changes;
    const Scoped hears = session_->signals.on<DominionChanged>(
        [&](const DominionChanged& news) { changes.push_back(news.isGained); });
    tell(MSG_OCEAN_WAR_AREA_POINTS, R"({"seaAreaId": 1, "list": [{"stonId": 11, "hp": 100, "group": 2}]})");
    tell(MSG_OCEAN_WAR_BATTLE_POINT_RESULT,
         R"({"uid": 9, "name": "Bo", "isWin": 1, "strongholdId": 11, "seaAreaId": 1,
                                                "groupId": 1, "oldGroupId": 2, "occupancy": 0.67, "hp": 60, "ownHp": 5})");
    const std::vector<OceanForce> rows = war().setInfoMsg(FROST_SOUND);
    EXPECT_EQ(rows[0].groupName, "Red");
    EXPECT_EQ(rows[1].occupy, 0.33);
    EXPECT_EQ(changes, std::vector{false});
    EXPECT_EQ(war().pointOccupyData.at(ShipNpcId(11)).group, ForceId(1));
    EXPECT_EQ(war().curHp, 900) << "it was another's ship";
    EXPECT_EQ(lastRecord(), "[Red] Bo has taken Frost Sound Keep");
}

TEST_F(OceanStore, ASecondSmallerWarKeepsNothingOfTheFirst)
{
    tell(MSG_OCEAN_WAR_INFO,
         R"({"ncId": 4, "groupId": 1, "groupData": [{"uid": 7}], "list": [{"groupId": 1}]})");
    EXPECT_FALSE(war().fleet() || war().curOceanId || war().entered);
    EXPECT_EQ(war().groupData.size() + war().forceData.size(), 2u);
    EXPECT_TRUE(war().areaOccupyData.empty());
}

} // namespace
