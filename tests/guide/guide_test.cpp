// The tutorial, played by one who only ever taps what the hand points at.
#include "bag/item_ways.hpp"
#include "city/start_popups.hpp"
#include "data/config/tasks.hpp"
#include "data/map/marches.hpp"
#include "data/player/guide.hpp"
#include "data/player/tasks.hpp"
#include "data/player/warnings.hpp"
#include "data/texts.hpp"
#include "game/open/tasks.hpp"
#include "guide/chain.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "model/heroes.hpp"
#include "model/mail.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

class Pupil : public Game
{
public:
    Pupil() : Game("tutorial") { pass(200ms); }

    [[nodiscard]] bool isLed() { return session().user.get<GuidePart>().isCurrentInGuideState; }
    [[nodiscard]] bool isFinished() { return session().user.get<GuidePart>().isAllGuideFinished; }
    [[nodiscard]] std::int64_t savedStep() { return column("step"); }
    [[nodiscard]] std::int64_t shownStep() { return column("shown"); }
    [[nodiscard]] const TaskData& mainTask()
    {
        const auto& tasks = session().user.get<TasksPart>().taskList;
        return std::ranges::find_if(
                   tasks, [](const auto& task) { return realmConfig()[task.second.defid].type == 1; })
            ->second;
    }
    [[nodiscard]] const Node* seen(std::string_view name)
    {
        const Node* const layer = stage().scene().find("guideViewIndex");
        const Node* const part = layer && layer->visible() ? layer->find(name) : nullptr;
        return part && part->visible() ? part : nullptr;
    }

    // One tap, or a moment's wait. Where he is left alone with a report, he closes it.
    void obey()
    {
        pass(400ms);
        if (const Node* const hand = seen("Panel_highlight"))
            driver().tap(hand->position());
        else if (seen("Image_next") && seen("Panel_dialog"))
            driver().tap(Vec2{640, 360});
        else if (shows("m_f_i_point") || shows("m_inves_Rival_point"))
            closeScreens();
        else if (shows("lordChangeName/doBtn"))
            tap("lordChangeName/doBtn");
        pass(100ms);
        ASSERT_FALSE(says(tr("USE_GUIDE_SUSPEND"))) << "at step " << shownStep();
    }

    void followUntil(const std::function<bool()>& there)
    {
        for (int taps = 0; !there() && !testing::Test::HasFailure(); ++taps) {
            ASSERT_LT(taps, 400) << "at step " << shownStep() << '\n' << driver().tree();
            obey();
        }
    }
    void followChain()
    {
        waitUntil([this] { return isLed(); });
        followUntil([this] { return !isLed(); });
        pass(200ms);
    }

    // Between two lessons: one step on the way that the main task's strip shows.
    void followTask()
    {
        pass(500ms);
        if (isLed())
            return;
        const Goal goal(realmConfig()[mainTask().defid].comConType);
        const std::string offer = concat("offer_", goal.word(0), "/needBtn");
        const std::string_view ways[]{"Image_levelUp/Button_close", offer, "optBtn_lvup", "Button_help"};
        const auto way = std::ranges::find_if(ways, [this](std::string_view name) { return shows(name); });
        if (way != std::end(ways))
            return tap(*way);
        if (goal.kind == "farmerAllot" && driver().find("allotLayer"))
            tapThrough({concat("place_", plotOf(goal.word(0)).number()), "btn_add", "btn_ok"});
        if (!openScreens().empty())
            closeScreens();
        else if (shows("Button_mainTaskTips"))
            tapThrough({"Button_mainTaskTips"});
    }

    void comeBackAt(int step)
    {
        const std::int64_t id = lord().id();
        restart();
        ASSERT_EQ(world().setUp(id, concat("tutorial ", step)), "");
        comeBack();
    }

    // What lies between two lessons isn't the tutorial's business.
    void beginTask(TaskId task, std::string_view city)
    {
        setUp(concat("give 9001 50000; give 9002 50000; give 9003 9000; give 9004 900; ", city));
        setUp(concat("task ", task.number()));
        comeBackAt(guide_End);
    }

private:
    std::int64_t column(std::string_view name)
    {
        DbRows rows =
            world().db().query(concat("SELECT ", name, " FROM guide WHERE player = ?"), lord().id());
        return rows.first() ? rows.first()->integer(0) : -1;
    }
};

TEST(Guide, ANewLordIsLedToHisFirstQuarry)
{
    Pupil game;
    std::set<std::int64_t> shown;
    game.followUntil([&] {
        shown.insert(game.shownStep());
        return !game.isLed();
    });
    game.pass(1s);

    EXPECT_EQ(shown.size(), guide::findChain(guideBeginning)->steps.size() + 1) << "a step was passed over";
    EXPECT_EQ(game.savedStep(), guide_End);
    EXPECT_FALSE(game.isFinished());
    EXPECT_EQ(buildingAt(game.plotOf(BUILDING_TYPE_CENTER))->level, 2);
    EXPECT_TRUE(game.plotOf(BUILDING_TYPE_STONE));
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

// Nothing is set up: each lesson has to do with what the tasks before it have left.
TEST(Guide, TheMainTasksLeadThroughEveryLesson)
{
    Pupil game;
    std::set<int> chains;
    for (int turns = 0; !game.isFinished() && !HasFailure(); ++turns) {
        ASSERT_LT(turns, 1000) << realmConfig()[game.mainTask().defid].gole << '\n' << game.driver().tree();
        game.isLed() ? game.obey() : game.followTask();
        chains.insert(chainOf(int(game.shownStep())));
    }
    for (const TaskGuide& lesson : TASK_GUIDES)
        EXPECT_TRUE(chains.contains(lesson.base)) << lesson.base;
    EXPECT_EQ(ownHeroes().size(), 1u);
    EXPECT_EQ(realm::tally(game.lord(), "useSpeedUpItem"), 1);
    EXPECT_EQ(realm::tally(game.lord(), realm::SPENT, DIAMOND_GET.number()), 0);
}

// Plays on, and quits whenever the realm has saved a step at which he hasn't quit yet.
void followAndQuit(Pupil& game)
{
    std::set<std::int64_t> quitAt{game.savedStep()};
    game.waitUntil([&] { return game.isLed(); });
    game.followUntil([&] {
        if (game.isLed() && quitAt.insert(game.savedStep()).second)
            game.comeBack();
        return !game.isLed();
    });
    game.pass(200ms);
}

TEST(Guide, TheFirstChainGoesOnFromEverySavedStep)
{
    Pupil game;
    followAndQuit(game);
    EXPECT_EQ(game.savedStep(), guide_End);
    EXPECT_GT(realmConfig()[game.mainTask().defid].sort, realmConfig()[QUARRY_TASK].sort);
}

struct Lesson
{
    const char* name;
    TaskId task;
    const char* city;
    Millis takes{0}; // after the chain, until the task is done
};
const Lesson LESSONS[]{
    {"Barracks", guideBuildBarrack_TaskID, "build center 3"},
    {"Conquest", guideConquest_TaskID, "build barrack 1", 10min},
    {"Report", guideReport_TaskID, "battle-report Rowan"},
    {"Story", guideStory_TaskID, "build center 4"},
    {"Healing", guideTreat_TaskID, "build center 4; build abbey 1", 10min},
    {"SpeedUp", guideCenterLevelUp_TaskID, "build center 4; build door 4; build lumber 4"},
    {"Trade", guideUnionCityTrade_TaskID, "build center 5; build market 1"},
    {"Hero", guideDrawCard_TaskID, "build center 5; build castle 1"},
};

class Lessons : public testing::TestWithParam<std::tuple<Lesson, bool>>
{};

TEST_P(Lessons, LeadToTheirTasksGoal)
{
    const auto& [lesson, quits] = GetParam();
    Pupil game;
    game.beginTask(lesson.task, lesson.city);
    quits ? followAndQuit(game) : game.followChain();
    game.pass(lesson.takes);

    EXPECT_EQ(game.mainTask().defid, lesson.task);
    EXPECT_EQ(game.mainTask().progress, TaskData::Progress::completeAble);
    EXPECT_EQ(game.isFinished(), lesson.task == guideDrawCard_TaskID);
    game.comeBack();
    game.pass(1s);
    EXPECT_FALSE(game.isLed()) << "a lesson is given once";
}

INSTANTIATE_TEST_SUITE_P(Guide, Lessons, testing::Combine(testing::ValuesIn(LESSONS), testing::Bool()),
                         [](const auto& run) {
                             return concat(std::get<0>(run.param).name,
                                           std::get<1>(run.param) ? "Quitting" : "");
                         });

TEST(Guide, ALessonOfTheCityCallsTheLordHomeFromTheMap)
{
    Pupil game;
    game.beginTask(guideConquest_TaskID, "build center 3");
    game.followChain();
    game.setUp(concat("task ", guideBuildBarrack_TaskID.number()));
    game.followChain();
    EXPECT_TRUE(game.plotOf(BUILDING_TYPE_BARRACK));
}

TEST(Guide, WhoHasSentACaravanHimselfNeedsNoLessonOnTrade)
{
    Pupil game;
    game.beginTask(guideBuildBarrack_TaskID, "build center 5; build market 1; build barrack 1");
    game.openOption(BUILDING_TYPE_MARKET, "goldTrade");
    game.tapThrough({"Button_trade"});
    closeScreens();
    game.setUp(concat("task ", guideUnionCityTrade_TaskID.number()));
    game.pass(2s);
    EXPECT_FALSE(game.isLed());
    EXPECT_EQ(game.mainTask().progress, TaskData::Progress::completeAble);
}

TEST(Guide, WorkThatBecomesFreeMeanwhileNeedsNoSpeedUp)
{
    Pupil game;
    game.beginTask(guideCenterLevelUp_TaskID, "build center 4; build door 4; build lumber 4");
    game.followUntil([&] { return game.driver().find("useToolsView"); });
    const auto isFree = [&] { return canFree(workAt(game.plotOf(BUILDING_TYPE_CENTER))); };
    game.pass(3min);
    EXPECT_FALSE(isFree()) << "a slow reader still learns of the hourglass";
    game.waitUntil(isFree, 60s);
    game.pass(2s);
    EXPECT_TRUE(game.seen("Panel_highlight"));
    game.followChain();
    EXPECT_EQ(game.mainTask().progress, TaskData::Progress::completeAble);
}

TEST(Guide, WhoHasNoHourglassLeftIsntToldToUseIt)
{
    constexpr std::string_view HOURGLASS = "1112";
    Pupil game;
    game.beginTask(guideBuildBarrack_TaskID, "build center 4; build door 4; build lumber 4; build barrack 1");
    game.setUp(concat("task ", guideCenterLevelUp_TaskID.number(), "; own ", HOURGLASS, " 0"));
    game.comeBackAt(guide_End);
    game.pass(2s);
    EXPECT_FALSE(game.isLed());
    game.setUp(concat("give ", HOURGLASS));
    game.waitUntil([&] { return game.isLed(); });
}

TEST(Guide, WhoeverIsIdleIsSentToTheBuilders)
{
    Pupil game;
    game.beginTask(guideMoreBuilders_TaskID, "build center 4; build door 3");
    const int before = getFreeBuildingQueue()->curFamer;
    game.followChain();
    game.pass(1s);
    EXPECT_EQ(getFreeBuildingQueue()->curFamer, before + 1);
}

// No task begins these two: a server has to name their step.
TEST(Guide, TheChainsOfEventsSendSoldiersToOne)
{
    for (const int chain : {guideExplore, guideCollect}) {
        Pupil game;
        game.setUp("soldiers 101 300; lands 12; event 101 1");
        game.comeBackAt(chain);
        game.followChain();
        EXPECT_EQ(queueNum(gameMap(), game.user().lord.uid), 1) << chain;
    }
}

TEST(Guide, ATapElsewhereReachesNothing)
{
    Pupil game;
    game.followUntil([&] { return game.seen("Panel_highlight"); });
    game.pass(1s);
    game.driver().tap(game.driver().find("buildBtn")->boundsOnStage().centre());
    game.pass(500ms);

    EXPECT_TRUE(game.says(tr("USE_FOLLOW_HAND")));
    EXPECT_TRUE(openScreens().empty());
    EXPECT_EQ(game.shownStep(), 1);
}

TEST(Guide, AWindowThatComesUnaskedMakesWayForTheHand)
{
    Pupil game;
    game.followUntil([&] { return game.seen("Panel_highlight"); });
    openTaskView();
    game.pass(3s);
    EXPECT_TRUE(game.seen("Panel_highlight"));
    EXPECT_EQ(game.shownStep(), 1);
}

TEST(Guide, TheDaysPopUpWaitsUntilNoLessonIsDue)
{
    Pupil game;
    game.session();
    armStartPopup(&EventPopAction::farmerBuff);
    game.beginTask(guideTreat_TaskID, "build center 4; build abbey 1");
    game.followChain();
    game.restart();
    game.tapThrough({"Button_begin"});
    game.wait("buffoverShowView/btn_cancel", 60s);
}

TEST(Guide, SkippingAsksFirstAndIsRemembered)
{
    Pupil game;
    game.followUntil([&] { return game.seen("Panel_highlight"); });
    game.driver().tap(game.driver().find("Button_skip")->boundsOnStage().centre());
    EXPECT_FALSE(game.shows("btn_cancel")) << "it can't be seen yet";
    game.pass(6s);
    game.tapThrough({"Button_skip", "btn_cancel"});
    EXPECT_TRUE(game.seen("Panel_highlight"));

    ItemRow renaming;
    renaming.useType = ITEM_USE_TYPE_RENAME;
    EXPECT_FALSE(bag::isUsableIn(GameState::GAME_STATE_CITY, renaming)) << "the story asks for the name";

    game.tapThrough({"Button_skip", "btn_ok"});
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
    EXPECT_TRUE(bag::isUsableIn(GameState::GAME_STATE_CITY, renaming));
    game.comeBack();
    game.pass(1s);
    EXPECT_TRUE(game.isFinished());
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

// The step that was saved ahead speaks of a house whose order never arrived.
TEST(Guide, AStepWithoutItsTargetBeginsItsLessonAnew)
{
    Pupil game;
    game.comeBackAt(4);
    game.followUntil([&] { return game.mainTask().defid == MILL_TASK; });
}

TEST(Guide, ALessonThatCantBeDoneLetsThePlayerGo)
{
    Pupil game;
    game.setUp("task 1003"); // a worker for a mill that isn't there
    game.comeBackAt(13);
    for (int attempt = 0; attempt < 2; ++attempt) {
        game.waitUntil([&] { return game.seen("Panel_dialog"); });
        game.pass(1s);
        game.driver().tap(Vec2{640, 360});
        game.pass(11s);
    }
    EXPECT_TRUE(game.says(tr("USE_GUIDE_SUSPEND")));
    EXPECT_FALSE(game.isLed());
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

TEST(Guide, ALostConnectionLosesNoLesson)
{
    Pupil game;
    for (int cuts = 0; cuts < 2; ++cuts) {
        game.followUntil([&] { return game.shownStep() == 3; });
        game.pass(1s);
        game.killRealm();
        game.startRealm();
        game.tapThrough({"btn_ok"});
        game.waitUntil([&] { return game.shownStep() == 0; }, 5s);
    }
    game.followUntil([&] { return game.mainTask().defid == MILL_TASK; });
}

TEST(Guide, WhoIsPastTheLastLessonHasEndedTheTutorialWhateverTheRealmHasHeard)
{
    constexpr TaskId THE_NEXT{1083};
    Pupil game;
    game.beginTask(THE_NEXT, "build center 8");
    game.waitUntil([&] { return game.isFinished(); });
    game.pass(1s);
    EXPECT_EQ(game.savedStep(), -1) << "the realm knows it now";
}

TEST(Guide, AStoredLessonWaitsForATaskThatComesLate)
{
    Pupil game;
    game.beginTask(guideBuildBarrack_TaskID, "build center 3");
    game.relay().hold(MsgCode::TASK_LIST);
    game.comeBackAt(guideBuildBarrack);
    game.pass(3s);
    EXPECT_FALSE(game.isLed());
    EXPECT_EQ(game.savedStep(), guideBuildBarrack);

    game.relay().pass(MsgCode::TASK_LIST);
    game.pass(1s);
    EXPECT_TRUE(game.isLed());
}

TEST(Guide, TheStoryLeavesNoTraceWhenItIsSkipped)
{
    Pupil game;
    game.beginTask(guideStory_TaskID, "build center 4");
    game.followUntil([&] { return game.seen("Panel_highlight") && game.driver().find("Button_Spy"); });
    game.pass(6s);
    game.tapThrough({"Button_skip", "btn_ok"});
    game.wait("buildBtn/Button_open");

    EXPECT_TRUE(ownHeroes().empty());
    EXPECT_FALSE(mailboxOf(game.session(), Server::Game).has(MAILFIGHT));
    EXPECT_TRUE(mapOf(game.session(), MapKind::Home).lasting<WarningsPart>().warningList.empty());
    EXPECT_EQ(realm::tally(game.lord(), "readReport"), 0);
    EXPECT_EQ(game.mainTask().progress, TaskData::Progress::completeAble) << "the main tasks go on";
}

TEST(Guide, TheBaronHaltsToSpeakAndTheStorysHeroLeadsTheAnswer)
{
    Pupil game;
    game.beginTask(guideStory_TaskID, "build center 4; hero 101 7; hero 102 7");
    game.followUntil([&] { return game.seen("Panel_dialog") && game.driver().find("march_-100"); });
    const Node& baron = *game.driver().find("march_-100");
    const Rect halt = baron.boundsOnStage();
    game.pass(3s);
    EXPECT_LT((baron.boundsOnStage().centre() - halt.centre()).length(), 20);
    EXPECT_FALSE(baron.find("Imag_timeBar")->visible());

    game.followUntil([&] { return game.driver().find("expeditionLayer"); });
    game.pass(1s);
    EXPECT_NE(game.text("Panel_Icon1").find("100"), std::string::npos) << "his level";
    EXPECT_FALSE(game.driver().find("Panel_Icon2/Panel_hero")->visible());
}

// Servers keep these numbers.
TEST(Guide, StepsKeepTheirNumbers)
{
    const std::pair<int, std::string_view> KNOWN[]{
        {4, "FreeHouse"},          {15, "ClickAllotOpt"}, {40, "Talk_9"},
        {107, "FreeCenter"},       {204, "FreeBarrack"},  {506, "ClickStatus"},
        {510, "CloseServantView"}, {1029, "Talk_8"}};
    for (const auto& [number, name] : KNOWN)
        EXPECT_EQ(guide::findChain(chainOf(number))->steps.at(std::size_t(number % 100)).name, name);
}

} // namespace
