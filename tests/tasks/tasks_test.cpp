// The list of tasks, their ways, the daily tasks and achievements, played against the realm.
#include "city/building_pictures.hpp"
#include "city/city_view.hpp"
#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "data/player/tasks.hpp"
#include "game/open/tasks.hpp"
#include "kit/screen.hpp"
#include "model/pending_jump.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/expected_log.hpp"
#include "tests/play/midnight.hpp"
#include "tests/realm/realm_fixture.hpp"
#include "world/world_view.hpp"

namespace {

using enum MsgCode;

void jump(Game& game, const std::string& goal)
{
    game.session();
    taskContinue(goal);
}

bool handShows(Game& game)
{
    return game.stage().scene().find("pointer") != nullptr;
}

TEST(TaskList, ClaimsWhatIsDoneAndLeadsToTheRest)
{
    Game game(NO_PRESET);
    game.setUp("did gather 20");
    EXPECT_EQ(game.text("taskBtn/Text_count"), "1");
    const Node& glow = *game.stage().scene().find("ArmatureNode_task");
    EXPECT_TRUE(glow.visible());
    game.tapThrough({"taskBtn/Button_open"});
    EXPECT_EQ(game.text("task_Title_label"), "Full stores");
    EXPECT_EQ(game.text("Text_progress"), "20/20");
    game.tapThrough({"Button_get_goods"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1203)), 1);
    if (game.shows("Image_levelUp/Button_close"))
        game.tapThrough({"Image_levelUp/Button_close"});

    EXPECT_EQ(game.text("task_Title_label"), "A roof for everyone");
    EXPECT_FALSE(game.shows("Button_get_goods"));
    EXPECT_FALSE(glow.visible());
    game.tapThrough({"Button_GoTo_task"});
    EXPECT_FALSE(game.shows("task_Title_label"));
    EXPECT_TRUE(game.shows("shopbg"));
}

TEST(TaskList, TheNextTaskTakesThePlaceOfTheOneThatIsCollected)
{
    Game game(NO_PRESET);
    game.setUp("build house 1; build food 1");
    game.tapThrough({"taskBtn/Button_open"});
    EXPECT_EQ(game.text("task_Title_label"), "A roof for everyone");
    game.tapThrough({"Button_get_goods"});
    EXPECT_EQ(game.text("task_Title_label"), "Daily bread");
    EXPECT_TRUE(game.shows("Button_get_goods"));
}

struct Way
{
    const char* goal;
    const char* shown; // nullptr where nothing opens
    const char* setUp = "";
};

void expectWays(Game& game, std::initializer_list<Way> ways)
{
    for (const Way& way : ways) {
        if (*way.setUp)
            game.setUp(way.setUp);
        jump(game, way.goal);
        game.pass(3s);
        if (way.shown)
            EXPECT_NE(game.driver().tree().find(concat(' ', way.shown, " [")), std::string::npos) << way.goal;
        else
            EXPECT_TRUE(openScreens().empty()) << way.goal;
        closeScreens();
        game.pass(500ms);
    }
}

TEST(TaskJumps, OpenWhereTheGoalIsReached)
{
    Game game("town");
    expectWays(game, {{"upBuilding:barrack|21", "optBtn_imme"},
                      {"upBuildNum:lumber|29|2", "optBtn_imme"},
                      {"creOrUpBuilding:10129", "optBtn_imme"},
                      {"creOrUpBuilding:10101", nullptr},
                      {"dailyBuilding", "optBtn_imme"},
                      {"useSpeedUpItem:any", "optBtn_imme"},
                      {"useSpeedUpItem:techtime", nullptr},
                      {"tradeArmy:any", "btn_train"},
                      {"tradeArmy:range|201|2201|3201|4201|5201", "btn_train"},
                      {"upTech:college|1,1|2,1|3,1|4,1|5,1|1", "techView"},
                      {"studyTech:college", "techSelectView"},
                      {"dailyTech", "techSelectView"},
                      {"studyTech:tower", "convergeView"},
                      {"help", "treatLayer"},
                      {"farmerAllot", "allotLayer"},
                      {"trade", "unionCityTradeView"},
                      {"summon:-1", "Button_normalonece"},
                      {"summon:-1", "servantInfoView", "give 1504 10"},
                      {"servantLevelUp", "servantInfoView"},
                      {"servantStageUp", "servantInfoView"},
                      {"creBuilding:house|99", "shopbg"},
                      {"itemUse:1203", "bg_frame"},
                      {"readReport", "Table_reports", "battle-report Rowan"},
                      {"compose:7251", "archLayer"},
                      {"integralWheel", "promotionView"},
                      {"changeName", "lordChangeName"},
                      {"pvpDefVic", nullptr},
                      {"joinUnions", "alliancecreate"},
                      {"unionHelp", "alliancecreate"},
                      {"unionHelp", "alliancehelp", "alliance Oaks; alliance-company 1; alliance-calls 1"},
                      {"taxation", "tax"},
                      // Where nobody works, the way is to send somebody.
                      {"tradeArmy:range|201|2201|3201|4201|5201", "allotPopover", "staff range 0"},
                      {"dailyTech", "allotPopover", "staff college 0"},
                      // What is at its highest level isn't offered.
                      {"dailyBuilding", "optBtn_imme", "build center 30; build house 30 1"}});
    const ExpectedLog unknown("找不到对应的跳转函数");
    jump(game, "none");
}

TEST(TaskJumps, ToResearchThatIsStillGreyPointAtWhatComesFirst)
{
    Game game("town");
    jump(game, "upTech:college|1,64|2,64|3,64|4,64|5,64|1");
    game.wait("Tech_61/Button_center");
    game.pass(1s);
    const Node* const hand = game.driver().find("pointer/Panel_highlight");
    ASSERT_TRUE(hand);
    EXPECT_TRUE(game.driver().find("Tech_61")->boundsOnStage().contains(hand->position()));
}

TEST(TaskJumps, OfHarvestsMoveTheCamera)
{
    Game game("town");
    game.pass(61s); // by then the coach yard offers something, too
    jump(game, "gather");
    game.pass(2s);
    const Rect mill = buildingPicture(game.plotOf(BUILDING_TYPE_FOOD))->boundsOnStage();
    EXPECT_TRUE(mill.contains(Vec2{640, 360}));
}

TEST(TaskJumps, OfTheMapOpenTheMenuOfAFittingTile)
{
    Game game("town");
    game.setUp("neighbours 4; event 101 1");
    game.relay().hold(WORLD_MAP_VIEW);
    jump(game, "capLand:1");
    game.pass(10s);
    EXPECT_FALSE(game.shows("Button_Battle")) << "nobody knows yet whose the tiles are";
    game.relay().pass(WORLD_MAP_VIEW);
    game.wait("Button_Battle");
    closeScreens();
    for (const Tile near : getNearCrood(majorCityCrood())) // where nobody digs
        gameMap().get<MapFloor>().set(near, FLOOR_FIRST_MOUNTAIN);
    expectWays(game, {{"pillage", "Button_Battle"},
                      {"pvpCenterVic", "Button_Battle"},
                      {"pvpKillNum", "Button_Battle"},
                      {"spyPlayer", "Button_Spy"},
                      {"dig", "Button_pveArchaeology"},
                      {"event:4", nullptr},
                      {"event:1", "newBuildFirstClick"},
                      {"explore", "Button_Eexplore"},
                      {"carriageCollect:2000|0|0|0|0", "Button_Eexplore"},
                      {"completePveTask", "optMenus", "hero-task 1"},
                      {"join_one_hero_exper", "alliancecreate"},
                      {"occupy_fort", "newBuildFirstClick", "alliance Oaks"},
                      {"recruit_miracle_soldier", "optMenus"},
                      {"join_one_hero_exper", "optMenus", "alliance-level 5; alliance-forts 1"}});
}

TEST(TaskJumps, GoOnInTheOtherScene)
{
    Game game("town");
    jump(game, "event:2");
    game.tapThrough({"newBuildFirstClick/Button_close"}); // the first event introduces itself
    game.wait("Button_Eexplore");
    game.waitUntil([&] { return handShows(game); });

    jump(game, "capLand:1");
    game.wait("Button_Battle");
    jump(game, "occupy_fort");
    game.pass(2s);
    EXPECT_FALSE(openScreens().empty()) << "the list of alliances";
    closeScreens();

    game.setUp("staff barrack 0");
    jump(game, "tradeArmy:any");
    game.wait("btn_train");
    EXPECT_EQ(game.text("trainLayer/name"), "Stable") << "the barracks can't train";
    EXPECT_TRUE(mainCity());
    EXPECT_EQ(game.session().part<PendingJump>().goal, "");
    closeScreens();

    game.relay().hold(WORLD_MAP_VIEW);
    jump(game, "capLand:1");
    game.tapThrough({"homeBtn/Button_open"});
    game.pass(10s);
    EXPECT_TRUE(mainCity()) << "who goes home first has given it up";

    game.relay().pass(WORLD_MAP_VIEW);
    for (const char* const goal : {"capLand:1", "dig"}) { // from the city, then on the map itself
        jump(game, goal);
        game.wait("homeBtn/Button_open");
        game.tapThrough({"mailBtn/Button_open"});
        game.pass(10s);
        EXPECT_EQ(openScreens().size(), 1) << "who opens a window first has given up " << goal;
        closeScreens();
        game.pass(500ms);
    }
}

TEST(TaskJumps, PointAtWhatIsFarOnceItsRecordHasCome)
{
    Game game("town");
    game.setUp("neighbours 1");
    jump(game, "capLand:1");
    game.wait("Button_Battle");
    game.relay().hold(WORLD_MAP_VIEW);
    gameMap().get<CellsPart>().mapCellDatas.clear(); // as if he lived farther away
    jump(game, "pillage");
    game.pass(5s);
    EXPECT_EQ(game.text("cellName/Text_name"), "Grassland");
    game.relay().pass(WORLD_MAP_VIEW);
    game.pass(2s);
    EXPECT_EQ(game.text("cellName/Text_name"), "Tamsin");
    EXPECT_TRUE(handShows(game));
}

TEST(TaskJumps, WhatTheServerDoesNotFindIsLeftToTheSearch)
{
    Game game("town");
    jump(game, "getPveTask");
    game.wait("Btn_Skip");
    EXPECT_TRUE(handShows(game));
}

TEST(DailyTasks, ChestsOpenByTasksDoneAndAllBeginsAnewTomorrow)
{
    Game game("town");
    game.setUp("button 35; did gather 10; did taxation 3");
    game.pass(3s);
    game.tapThrough({"EveryDayTask/Button_open", "Task_4002/Button_getReward"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1232)), 1);
    EXPECT_TRUE(game.shows("Task_4002/Panel_taken"));

    const std::int64_t wood = realm::owned(game.lord(), ItemId(1212));
    game.tapThrough({"Panel_box2/Image_box"});
    EXPECT_FALSE(game.shows("Panel_claim/Button_getReward"));
    game.tapThrough({"Panel_box1/Image_box", "Panel_claim/Button_getReward"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1212)), wood + 2);
    EXPECT_TRUE(game.stage().scene().find("Panel_claim/Panel_taken")->visible());

    game.setUp("skip 1d");
    for (const int id : {4001, 4002})
        EXPECT_EQ(game.user().get<TasksPart>().taskList.at(id).progress, TaskData::Progress::running) << id;
}

TEST(DailyTasks, AnOpenWindowTurnsToTheNewDay)
{
    Game game("town");
    game.setUp("button 35");
    skipToLateEvening(game);
    game.setUp("did gather 10; did taxation 3");
    game.tapThrough({"EveryDayTask/Button_open"});
    EXPECT_TRUE(game.shows("Task_4002/Button_getReward"));
    game.pass(30s);
    EXPECT_TRUE(game.shows("Task_4002"));
    EXPECT_FALSE(game.shows("Task_4002/Button_getReward"));
}

TEST(Achievements, ATipLeadsToTheListWhereTheNextFollowsTheClaimed)
{
    Game game(NO_PRESET);
    game.setUp("button 28; did taxation 20");
    const std::int64_t before = game.user().wealth.diamond;
    game.pass(1s);
    game.tapThrough({"AchieveMentShowTips_1"});
    game.pass(3s);
    game.tapThrough({"Button_get"});
    EXPECT_EQ(game.user().wealth.diamond, before + 20);
    EXPECT_TRUE(game.says("Treasurer II"));
    EXPECT_FALSE(game.shows("Button_get"));
}

class TaskRules : public RealmFixture
{};

TEST_F(TaskRules, NothingIsGivenTwiceOrUnearned)
{
    TestPlayer ann = newLord("did gather 200; did taxation 3");
    const auto chest = [&](int id) {
        return ann.refusal(MSG_EVERYDAY_GETREWARDS, JsonWriter().member("id", id));
    };
    const auto daily = [&] { return ann.refusal(TASK_COMPLETE, JsonWriter().member("taskDefId", 4001)); };
    const auto achieve = [&](int id) {
        return ann.refusal(ACHIEVEVIEW_GETRWARDS, JsonWriter().member("achievementId", id));
    };
    EXPECT_NE(chest(1), "") << "not open yet";
    EXPECT_NE(achieve(31), "");

    setUp(ann, "button 35; button 28");
    for (const bool first : {true, false}) {
        EXPECT_EQ(chest(1).empty(), first);
        EXPECT_EQ(daily().empty(), first);
        EXPECT_EQ(achieve(31).empty(), first);
    }

    setUp(ann, "did collect 1; did dailyBuilding 1");
    for (int visit = 0; visit < 2; ++visit) {
        ann.disconnect();
        pass(48h);
        ann.enter();
        EXPECT_EQ(writeItemAmounts(broughtAfter(ann, 221)),
                  "1232:1,9006:180,1202:1,1222:2,1113:1,1203:1,1213:1,1103:1")
            << "three tasks and the second chest";
    }
    EXPECT_NE(chest(2), "");
    EXPECT_NE(chest(99), "");
    EXPECT_NE(achieve(32), "");

    ann.disconnect();
    pass(72h);
    ann.enter();
    EXPECT_NE(chest(1), "") << "yesterday's deeds";
    setUp(ann, "did gather 10; did taxation 3");
    EXPECT_EQ(chest(1), "");
    EXPECT_EQ(daily(), "");
}

TEST_F(TaskRules, AGoalCountsOnlyItsOwnSubject)
{
    TestPlayer ann = newLord("task 3004; did event 30 1");
    const JsonWriter bandits = JsonWriter().member("taskDefId", 3004);
    EXPECT_EQ(ann.refusal(TASK_COMPLETE, bandits), "TASK_NOT_FINISH");
    setUp(ann, "did event 20 2");
    EXPECT_EQ(ann.refusal(TASK_COMPLETE, bandits), "");

    setUp(ann, "did summon 1 104; task 2014");
    EXPECT_EQ(ann.refusal(TASK_COMPLETE, JsonWriter().member("taskDefId", 2014)), "")
        << "done before it began";
}

} // namespace
