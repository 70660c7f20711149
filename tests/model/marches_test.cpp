#include "data/map/marches.hpp"
#include "engine/base/text.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

class MarchModel : public KitTest
{
protected:
    void SetUp() override
    {
        KitTest::SetUp();
        session_->user.lord.uid = PlayerId(7);
    }
    void tell(MsgCode code, std::string_view content)
    {
        session_->messages.receive(*session_, Content(code, Server::Game, *Json::parse(content)));
    }
    void tellArmy(int id, MarchStatus status, int uid = 7)
    {
        tell(MsgCode::WORLD_ARMY_DP,
             concat(R"({"ox":10,"oy":10,"x":20,"y":30,"time":60500,"countdown":1500,"speed":8,"pro":0.5,)",
                    R"("type":1,"cData":40,"id":)", id, R"(,"status":)", int(status), R"(,"uid":)", uid,
                    '}'));
    }
    static const TroopLineData& line(int id) { return parts().troopData.at(MarchId(id)); }
    static const MarchesPart& parts() { return gameMap().get<MarchesPart>(); }
};

TEST_F(MarchModel, AnArmyIsReplacedWholeAndItsTileKnowsWhileItStays)
{
    tellArmy(1, EXPED_STATE_OCC);
    EXPECT_EQ(line(1).end.left(clock_), 2s);
    EXPECT_EQ(line(1).end.whole(), 61s);
    EXPECT_EQ(line(1).speed, 12);
    EXPECT_FALSE(line(1).gathering);

    tellArmy(1, EXPED_STATE_COLLECTING);
    tellArmy(1, EXPED_STATE_COLLECTING);
    EXPECT_EQ(line(1).gathering.value().cData, 40);
    EXPECT_TRUE(bHaveCollecting(gameMap(), {10, 10}));

    tellArmy(1, EXPED_STATE_BACKHOME);
    EXPECT_FALSE(bHaveCollecting(gameMap(), {10, 10}));
}

TEST_F(MarchModel, CaravansAndStrangersTakeNoSlotAndRemovalsFreeThem)
{
    tellArmy(1, EXPED_STATE_OCC);
    tellArmy(2, EXPED_STATE_STATIONED);
    tellArmy(3, CITY_TRADING);
    tellArmy(4, EXPED_STATE_OCC, 8);
    EXPECT_EQ(queueNum(gameMap(), PlayerId(7)), 2);

    tell(MsgCode::WORLD_MAP_ARMY_REMOVE, R"({"id":1})");
    tell(MsgCode::WORLD_MAP_ARMY_REMOVE_TABLE, R"({"ids":["2",4,99]})");
    EXPECT_EQ(parts().troopData.size(), 1);
    EXPECT_FALSE(bHaveStation(gameMap(), {10, 10}));
}

TEST_F(MarchModel, ASpeedUpCountsFromItsAnswerAndMakesNoLineFromNowhere)
{
    tellArmy(1, GODGENERAL_BATTLE_MASS);
    clock_.pass(40s);
    tell(MsgCode::GODGENERAL_FIGHT_SPEED, R"({"id":1,"countDown":10000})");
    tell(MsgCode::GODGENERAL_HOME_SPEED, R"({"id":2,"countDown":10000})");
    EXPECT_EQ(line(1).end.left(clock_), 10s);
    EXPECT_EQ(line(1).end.whole(), 61s);
    EXPECT_FALSE(findLine(gameMap(), MarchId(2)));
}

TEST_F(MarchModel, FightingColumnsMeetHalfWayAndEarlier)
{
    tell(MsgCode::HERO_FIGHT_WAR, R"({"list":[
        {"id":1,"st":166,"ox":10,"oy":10,"x":20,"y":30,"time":2500,"countDown":8000,"disableArmy":[104]},
        {"id":2,"st":165,"ox":10,"oy":10,"x":20,"y":30,"time":9000,"countDown":8000}]})");
    EXPECT_EQ(parts().heroFightTroopData.size(), 1);
    EXPECT_EQ(parts().heroFightTroopData.at(MarchId(1)).tag, (Tile{15, 20}));
    EXPECT_EQ(line(1).end.left(clock_), 5s);
    EXPECT_EQ(line(1).army, std::vector{SoldierId(104)});
    EXPECT_EQ(line(2).tag, (Tile{20, 30}));
    EXPECT_EQ(line(2).end.left(clock_), 8s);
}

TEST_F(MarchModel, TheOwnHeroTroopSetsItsHeroesAndOthersComeOnlyWhileFewAreKnown)
{
    ServantData& hero = session_->user.get<HeroesPart>().servant[HeroId(3)];
    tell(MsgCode::SERVANT_TROOP_STATE_CHANGE, R"({"id":1,"uid":7,"opt":4,"heros":["3",4]})");
    tell(MsgCode::SERVANT_TROOP_STATE_CHANGE, R"({"id":1,"uid":7,"opt":0,"heros":[3]})");
    EXPECT_EQ(hero.state, ServantState::SERVANT_STATE_ARCH);
    EXPECT_TRUE(playerHeroTroopData(gameMap(), PlayerId(7)));

    tell(MsgCode::SERVANT_PVE_OTHER_PLAYERS, R"({"list":[{"id":2,"uid":7},{"id":3,"uid":8},{"id":4,"uid":8},
        {"id":5,"uid":8},{"id":6,"uid":8},{"id":7,"uid":8}]})");
    tell(MsgCode::SERVANT_PVE_OTHER_PLAYERS, R"({"list":[{"id":8,"uid":8}]})");
    EXPECT_EQ(parts().heroTroopData.size(), 6);
}

} // namespace
