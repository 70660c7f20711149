// Marches as the map and its queue show them.
#include "data/texts.hpp"
#include "game/actors/formation.hpp"
#include "game/cell_actions.hpp"
#include "game/exped_path.hpp"
#include "kit/gallery_entry.hpp"
#include "net/codes.hpp"
#include "tests/world/map_test.hpp"

namespace {

constexpr Tile CAMP{855, 402}; // 494 to the right of the city

struct Line
{
    int id = 1;
    MarchStatus status = EXPED_STATE_OCC;
    Tile from{853, 404};
    Tile to = CAMP;
    Millis left = 100s;
    int uid = 1;
    std::string more{};
};

class MarchLines : public MapTest
{
protected:
    void tell(const Line& line)
    {
        say(MsgCode::WORLD_ARMY_DP,
            concat(
                R"({"time":100000,"name":"Rowan","army":[101],"servants":[101,9999,102],"armyType":1,"id":)",
                line.id, R"(,"status":)", int(line.status), R"(,"ox":)", line.from.x, R"(,"oy":)",
                line.from.y, R"(,"x":)", line.to.x, R"(,"y":)", line.to.y, R"(,"countdown":)",
                line.left.count(), R"(,"uid":)", line.uid, R"(,"type":)", line.uid == 1 ? 1 : -2, line.more,
                '}'));
    }
    void remove(int id) { say(MsgCode::WORLD_MAP_ARMY_REMOVE, concat(R"({"id":)", id, '}')); }
    // From 0 at the city to 1 at the camp.
    float wayGone() { return (find("march_1")->position().x - map().placeOf(HOME).x) / 494; }
    void tapAndWait(std::string_view name)
    {
        EXPECT_EQ(tap(name), "") << name;
        pass(600ms);
    }
};

TEST_F(MarchLines, AnArmyWalksTurnsStaysAndLeavesNothingBehind)
{
    tell({.left = 75s});
    EXPECT_NEAR(wayGone(), 0.25, 0.01);
    EXPECT_EQ(find("Panel_heros")->children().size(), 2);
    EXPECT_EQ(find("tagFlag")->position(), map().placeOf(CAMP));
    clock_.pass(25s); // the device sleeps
    pass(20ms);
    EXPECT_NEAR(wayGone(), 0.5, 0.01);
    EXPECT_EQ(text("march_1/Text_time"), "00:00:50");
    EXPECT_EQ(text("Panel_troopLine/troopline_time"), "00:00:50");

    tell({.status = EXPED_STATE_BACKHOME, .from = CAMP, .to = HOME});
    EXPECT_NEAR(wayGone(), 1, 0.01);
    EXPECT_EQ(find("tagFlag")->position(), map().placeOf(HOME));

    tell({.status = EXPED_STATE_COLLECTING, .from = CAMP, .more = R"(,"isAdd":1,"cSpeed":2)"});
    for (const char* gone : {"march_1", "tagFlag", "expedPath", "marchOwner"})
        EXPECT_FALSE(find(gone)) << gone;
    EXPECT_TRUE(find("luckyGathering"));
    EXPECT_TRUE(newsOf(CAMP).gathering.value().mine);

    remove(1);
    pass(3s);
    EXPECT_FALSE(find("luckyGathering"));
    EXPECT_FALSE(driver_.shows("Panel_troopLine/Button_Farter"));
}

TEST_F(MarchLines, ASmallSpeedUpIsWalkedOffAndALargeOneJumps)
{
    tell({.left = 50s});
    tell({.left = 46s});
    EXPECT_NEAR(wayGone(), 0.5, 0.01);
    EXPECT_EQ(text("march_1/Text_time"), "00:00:46");
    tell({.left = 20s});
    EXPECT_NEAR(wayGone(), 0.8, 0.01);
    pass(21s);
    EXPECT_NEAR(wayGone(), 1, 0.001);
}

TEST_F(MarchLines, ARallyShowsOnlyItsRouteUntilItSetsOutAndFarMarchesHaveNoFigures)
{
    tell({.status = TEAM_WAIT});
    EXPECT_TRUE(find("expedPath"));
    EXPECT_FALSE(find("march_1"));
    tell({.status = TEAM_RUN});
    EXPECT_TRUE(find("march_1"));

    map().lookMapAt({100, 100});
    pass(40ms);
    EXPECT_FALSE(find("march_1"));
    pass(25s);
    tapAndWait("Panel_troopLine/Panel_row");
    EXPECT_EQ(map().centre(), (Tile{854, 403}));
    EXPECT_TRUE(find("march_1"));
}

TEST_F(MarchLines, EachButtonSendsTheRequestOfItsMarch)
{
    struct Case
    {
        MarchStatus status;
        std::vector<std::string_view> taps;
        MsgCode request;
    };
    const Case CASES[]{{EXPED_STATE_OCC, {"Button_use", "btn_ok"}, MsgCode::SPEED_GOHOME_BUFF},
                       {EXPED_STATE_OCC, {"Button_use#2", "btn_ok"}, MsgCode::SPEED_GOHOME_BUFF},
                       {EXPED_STATE_BACKHOME, {"Button_use", "btn_ok"}, MsgCode::SPEED_COMEHOME_BUFF},
                       {EXPED_STATE_BACKHOME, {"Button_use#2", "btn_ok"}, MsgCode::WORLD_ARMY_CALL_BACK},
                       {TEAM_RUN, {"Button_use", "btn_ok"}, MsgCode::WORLD_TEAM_CALL_BACK},
                       {GODGENERAL_BATTLE_MASS, {"Button_use", "btn_ok"}, MsgCode::GODGENERAL_FIGHT_SPEED},
                       {GODGENERAL_BATTLE_BACK, {"Button_use#2", "btn_ok"}, MsgCode::GODGENERAL_HOME_SPEED},
                       {EXPED_STATE_STATIONED, {"btn_ok"}, MsgCode::WORLD_MAP_ARMY_CALL_BACK},
                       {CITY_TRADING, {"btn_ok"}, MsgCode::MSG_TRADING_BACK},
                       {TEAM_ARMY_WAIT, {}, MsgCode::WORLD_TEAM_DETAIL}};
    for (const auto& [status, taps, request] : CASES) {
        SCOPED_TRACE(status);
        tell({.status = status, .more = R"(,"leader":1)"});
        arrived_.clear();
        tapAndWait("Panel_troopLine/Button_Farter");
        for (const std::string_view name : taps)
            tapAndWait(name);
        EXPECT_EQ(arrived_, std::vector{request});
        remove(1);
        EXPECT_TRUE(openScreens().empty());
    }
    for (const MarchStatus status : {TEAM_ARMY_JOIN, TEAM_RUN}) {
        tell({.status = status});
        EXPECT_FALSE(driver_.shows("Panel_troopLine/Button_Farter")) << status;
    }
}

TEST_F(MarchLines, ThePickerSpendsAnItemOnceAndClosesOnlyWithItsOwnMarch)
{
    say(MsgCode::ROLE_BACKPACK_ITEM_ADD, R"({"iteminfo":{"uid":5,"defId":1181,"count":3}})");
    tell({.id = 2});
    tell({.id = 1, .status = EXPED_STATE_STATIONED});
    tell({.id = 3, .uid = 2});
    tapAndWait("Panel_troopLine/Button_Farter#1");
    EXPECT_EQ(text("Button_use"), "Use");
    arrived_.clear();
    tapAndWait("Button_use");
    tap("Button_use");
    EXPECT_EQ(tap("close"), "close is covered by netLoadingLayer")
        << "nobody knows yet what is left for another march";
    pass(100ms);
    EXPECT_EQ(arrived_, std::vector{MsgCode::SPEED_GOHOME_BUFF});

    remove(1);
    remove(3);
    EXPECT_EQ(openScreens().size(), 1);
    tell({.id = 2, .status = EXPED_STATE_BACKHOME});
    EXPECT_TRUE(openScreens().empty());
    pass(1s);
    EXPECT_NE(text("").find(tr("CN2_162")), std::string::npos); // he had hurried it
}

TEST_F(MarchLines, AnExplorationCountsUpAndBeginsAnew)
{
    say(MsgCode::SERVANT_TROOP_STATE_CHANGE, R"({"id":1,"uid":1,"opt":5,"x":855,"y":402,"countdown":20000})");
    EXPECT_EQ(text("heroTroopLine_Node/troopline_time"), "00:01:40");
    clock_.pass(25s);
    pass(60ms);
    EXPECT_EQ(text("heroTroopLine_Node/troopline_time"), "00:00:05");
    say(MsgCode::SERVANT_TROOP_STATE_CHANGE, R"({"id":1,"uid":1,"opt":7})");
    EXPECT_FALSE(driver_.shows("heroTroopLine_Node/Button_Farter"));
}

TEST_F(MarchLines, ABattleFlashesTwiceAndItsResultIsShown)
{
    say(MsgCode::WORLD_BATTLE_INFO, R"({"x":855,"y":402})");
    say(MsgCode::ROLE_NOTICE, R"({"id":98})");
    EXPECT_TRUE(find("ui_battle_defeat"));
    pass(2s);
    EXPECT_TRUE(find("battleAni"));
    pass(600ms);
    EXPECT_FALSE(find("battleAni"));
}

using Formations = KitTest;

TEST_F(Formations, KindsStandInTheirRowsBehindTheHero)
{
    struct Case
    {
        HeroId hero;
        std::vector<int> army;
        std::size_t figures;
        Vec2 last;
    };
    const Case CASES[]{
        {HeroId(101), {}, 1, {0, 90}},       {HeroId(101), {101, 2105}, 9, {30, 150}},
        {HeroId(), {201}, 6, {40, 60}},      {HeroId(), {401}, 3, {0, 90}},
        {HeroId(), {401, 201}, 4, {0, 100}}, {HeroId(101), {101, 201, 301, 401}, 12, {0, 270}}};
    for (const auto& [hero, army, figures, last] : CASES) {
        const TroopsAniNode formation(hero, std::vector<SoldierId>(army.begin(), army.end()));
        ASSERT_EQ(formation.troops().size(), figures);
        EXPECT_EQ(formation.troops().back().model->position(), last);
    }
    TroopsAniNode eastwards(HeroId(101), std::vector<SoldierId>{});
    eastwards.setAniPosition({0, 0}, {10, 0});
    EXPECT_EQ(eastwards.troops().front().model->position(), (Vec2{-90, 0}));
}

TEST_F(Formations, APathHasItsDotsFromTheEndAndOnlyWhereTheyAreAskedFor)
{
    const ExpedPath bent({{0, 0}, {0, 0}, {120, 0}, {120, 40}}, {});
    EXPECT_EQ(bent.dotsIn({-500, -500, 1000, 1000}), (std::vector<Vec2>{{70, 0}, {20, 0}}));
    const ExpedPath far({{0, 0}, {0, 200'000}}, {});
    EXPECT_EQ(far.dotsIn({-10, 99'990, 20, 500}).size(), 10);
    EXPECT_TRUE(far.dotsIn({10, 99'990, 20, 500}).empty());
}

TEST_F(Formations, InTheGallerySoldiersSurroundTheCampAndShoot)
{
    GalleryEntry::all().at("Soldiers attack")();
    int shots = 0;
    for (int i = 0; i < 40; ++i) {
        pass(250ms);
        shots += find("SoliderAttackEffect") != nullptr;
    }
    EXPECT_GT(shots, 5);
    EXPECT_EQ(std::ranges::count(find("SoliderAttackView/SoliderAdvance")->parent()->children(),
                                 "SoliderAdvance", &Node::name),
              13);
}

} // namespace
