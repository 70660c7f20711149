#include "model/rallies.hpp"

#include "model/fort_overview.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

class RallyModel : public KitTest
{
protected:
    void tell(MsgCode code, std::string_view content)
    {
        session_->messages.receive(*session_, Content(code, Server::Game, Json::parse(content).value()));
    }
    const RalliesPart& part() { return session_->user.get<RalliesPart>(); }
    const allianceConverge& rally(int id) { return part().teamArmyData.at(RallyId(id)); }
};

TEST_F(RallyModel, TheBoardNamesALegionByItsBossAndKnowsNoKindsOfDefence)
{
    tell(MsgCode::WORLD_TEAM_INFO, R"({"teamAttack": [{"teamId": 9}]})");
    tell(MsgCode::WORLD_TEAM_INFO, R"({
        "teamAttack": [{"teamId": 1, "ConergeType": 2, "bedId": 55, "centerId": 99, "countTime": 1999},
                       {"teamId": 2, "ConergeType": 2, "centerId": 99},
                       {"teamId": 3, "ConergeType": 6, "bedId": 55, "centerId": 99, "ffrId": 500050}],
        "teamDefen": [{"teamId": 4, "ConergeType": 2, "bedId": 55, "centerId": 99, "ffrId": 500050,
                       "attacker": {"teamId": 7, "playerList": ["Ann", "Bo"]}, "defener": {"teamId": 8}}]})");
    EXPECT_EQ(part().teamArmyData.size(), 4u);
    for (const auto& [id, target] : {std::pair(1, 55), {2, 99}, {3, 99}, {4, 99}})
        EXPECT_EQ(rally(id).target.centerId, target) << id;
    EXPECT_EQ(rally(1).end.left(clock_), 1s);
    EXPECT_FALSE(rally(1).defener);
    EXPECT_EQ(rally(3).target.ffrId, FortId(500050));
    EXPECT_EQ(rally(4).target.ffrId, FortId());
    EXPECT_EQ(rally(4).attacker.attackId, 7);
    EXPECT_EQ(rally(4).attacker.playerlist.size(), 2u);
    EXPECT_EQ(rally(4).defener.value().attackId, 0);
}

TEST_F(RallyModel, EachReplyReplacesItsOwnList)
{
    tell(MsgCode::WORLD_TEAM_CITY_ARMY, R"({"teamId": 5, "list": [{"armyId": 1}, {"armyId": 2}]})");
    tell(MsgCode::WORLD_TEAM_DETAIL, R"({"teamId": 3, "targetCenterId": 99, "countTime": 15000, "time": 60000,
                                         "list": [{"armyId": 1, "army": [[101, 40]]}]})");
    tell(MsgCode::WORLD_TEAM_CITY_ARMY, R"({"list": [{"armyId": 2, "ctiy": 800}]})");
    EXPECT_FLOAT_EQ(part().teamArmyQueueData.value().end.share(clock_), 0.75f);
    EXPECT_EQ(part().teamArmyInfoData.at(MarchId(1)).army.at(0).second, 40);
    EXPECT_EQ(part().teamCityArmyInfoData.size(), 1u);
    EXPECT_EQ(part().teamCityArmyInfoData.at(MarchId(2)).city, 800);
    EXPECT_EQ(part().CityteamArmyteamId, RallyId());

    for (const MsgCode code : {MsgCode::WORLD_TEAM_HISTORY, MsgCode::ROLE_DEFENS_HISTORY}) {
        tell(code, R"({"list": [{}, {}]})");
        tell(code, R"({"list": [{"win": 2, "rType": 3, "time": 60}]})");
    }
    ASSERT_EQ(part().teamHistoryList.size(), 1u);
    EXPECT_TRUE(part().teamHistoryList[0].attacked && !part().teamHistoryList[0].won);
    ASSERT_EQ(part().defensHistoryList.size(), 1u);
    EXPECT_EQ(part().defensHistoryList[0].time, 1min);
}

TEST_F(RallyModel, TheOverviewKeepsFortsThatAReplyLeavesOutButNoFormerHolder)
{
    tell(MsgCode::WORLD_FORTRESS_FAMILY_INIT,
         R"({"list": [{"x": 100, "y": 50, "mine": 1, "shorName": "Oak"}, {"x": 150, "y": 50, "mine": 0}]})");
    tell(MsgCode::WORLD_FORTRESS_FAMILY_INIT, R"({"list": [{"x": 100, "y": 50}]})");
    const auto& forts = session_->user.get<FortOverviewPart>().fortWorldData;
    EXPECT_EQ(forts.at(FortId(1000050)).mine, -1);
    EXPECT_EQ(forts.at(FortId(1000050)).shortName, "");
    EXPECT_EQ(forts.at(FortId(1500050)).mine, 0);
}

} // namespace
