#include "data/config/currencies.hpp"
#include "data/config/hero_tasks.hpp"
#include "data/texts.hpp"
#include "hero_troops/pieces.hpp"
#include "kit/time_text.hpp"
#include "model/heroes.hpp"
#include "net/msg/heroes.hpp"
#include "realm/deeds.hpp"
#include "realm/heroes/troop.hpp"
#include "realm/map/homes.hpp"
#include "rules/march_time.hpp"
#include "tests/play/midnight.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

class HeroTroops : public testing::Test
{
protected:
    HeroTroops()
    {
        game.setUp("give 7142; give 7112; give 7122; give 7132");
        toMap();
    }
    void toMap()
    {
        game.tapThrough({"battleBtn/Button_open"});
        game.wait("homeBtn/Button_open");
        game.pass(3s);
    }
    // Past the explanation that the first place of a kind gets.
    void choose(Tile tile, std::string_view button)
    {
        for (int tries = 0; tries < 3 && !game.shows(button); ++tries) {
            closeScreens();
            pWorldMap()->doClickEvent(tile);
            game.pass(2s);
        }
        game.tapThrough({button});
    }
    Tile nearestCityState()
    {
        std::vector<Tile> states;
        for (const UnionCityRow& state : realmConfig().all<UnionCityRow>())
            states.push_back({state.x, state.y});
        return std::ranges::min(states, {}, [this](Tile tile) { return getMarchDis(home(), tile); });
    }
    Tile digSite()
    {
        for (int away = 2; away < 12; ++away)
            if (const realm::Cell cell = realm::cellAt(game.world(), {{home().x + away, home().y}});
                cell.isBare() && cell.land->landlv <= 2 && !cell.land->kaoguItems.empty())
                return cell.centre;
        ADD_FAILURE() << "no land to dig";
        return home();
    }
    void sendToTask(int task)
    {
        game.setUp(concat("hero-task ", task));
        choose(ownTask()->place, "Button_pveExplore");
        game.tapThrough({"Button_march"});
    }
    // To the end of what the troop does now.
    void finishStep() { game.setUp(concat("skip ", (troop().ends - game.world().now()) / 1s + 1, 's')); }
    realm::war::March troop() { return realm::heroes::troopOf(game.lord()).value(); }
    Tile home() { return realm::homeOf(game.lord()); }
    std::int64_t owned(ItemId item) { return realm::owned(game.lord(), item); }
    std::int64_t energySpent() { return realm::tally(game.lord(), realm::SPENT, ENERGY.number()); }

    Game game{"town"};
};

TEST(HeroTroopIds, AmongSlotsACommaFollowsAllButTheLast)
{
    const std::vector<HeroId> some{HeroId(1), HeroId(), HeroId(3), HeroId()};
    EXPECT_EQ(msg::heroSlots(some), "1,3,");
    EXPECT_EQ(msg::heroList(some), "1,3");
    EXPECT_EQ(msg::heroSlots(std::vector{HeroId(1), HeroId(2), HeroId(3), HeroId(4)}), "1,2,3,4");
}

TEST(HeroTasks, EveryGoalCanBeMet)
{
    const auto& events = realmConfig().all<PveEventRow>();
    for (const HeroTaskRow& task : realmConfig().all<HeroTaskRow>())
        for (const HeroTaskRow::Aim& aim : task.aims)
            EXPECT_TRUE(std::any_of(events.begin(), events.end(), [&aim](const PveEventRow& event) {
                return event.condition == aim.condition;
            })) << task.name;
}

TEST_F(HeroTroops, FourHeroesDoACityStatesTaskAndComeHome)
{
    choose(nearestCityState(), "Button_task");
    game.tapThrough({"task_cell#4", "Button_accept"});
    ASSERT_TRUE(ownTask());
    const HeroTaskRow& task = realmConfig()[ownTask()->id];
    const Tile place = ownTask()->place;
    game.tapThrough({"Button_pveExplore", "Panel_slot2/Button_cancel", "Panel_slot2/Image_Border",
                     "Button_forge", "Button_march"});
    ASSERT_EQ(troop().heroes.size(), 4);
    const HeroId leader = troop().heroes[0];
    EXPECT_TRUE(openScreens().empty());
    EXPECT_FALSE(isHeroFree(leader));

    finishStep();
    game.tapThrough({"heroTroopLine_Node/Button_Farter"});
    game.wait("Button_goods");
    EXPECT_TRUE(game.driver().find("heroTroopMark"));
    finishStep();
    game.pass(3s);
    EXPECT_NE(game.text("Panel_infos").find(tr("PVEEXPLOREVIEW_GETLOOT")), std::string::npos);
    game.setUp("skip 1h");
    ASSERT_TRUE(ownTask()->state);
    EXPECT_TRUE(openScreens().empty());
    EXPECT_EQ(energySpent(), 3 * ownTask()->curNum);

    game.pass(3s);
    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_goTo", "btn_ok"});
    finishStep();
    const std::int64_t prestige = owned(PRESTIGE);
    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_goTo", "Button_accept"});
    EXPECT_EQ(owned(PRESTIGE) - prestige, task.rewards.front().second);
    EXPECT_FALSE(ownTask());
    EXPECT_EQ(game.text("Panel_taskList").find(task.name), std::string::npos);
    EXPECT_FALSE(getMapCellData(gameMap(), place));

    closeScreens();
    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_return", "btn_ok"});
    finishStep();
    EXPECT_FALSE(ownTroop());
    EXPECT_TRUE(isHeroFree(leader));
}

TEST_F(HeroTroops, DigsTakeTheTimeForecastAndAStopGivesTheRestOfTheEnergyBack)
{
    const Tile site = digSite();
    choose(site, "Button_pveArchaeology");
    game.tapThrough({"Button_explore", "btn_add", "btn_add", "btn_add"});
    const std::string forecast = game.text("Text_expect");
    game.tapThrough({"Button_selectArchBtn"});
    EXPECT_EQ(owned(ENERGY), 96);
    finishStep();
    EXPECT_TRUE(forecast.ends_with(formartSecTime(troop().ends - troop().begins))) << forecast;

    game.tapThrough({"heroTroopLine_Node/Button_Farter"});
    game.setUp(concat("skip ", ownTroop()->archTime / 1s, 's'));
    const ItemAmounts loot = realm::heroes::lootOf(game.lord(), HERO_TROOP_ACTION_ARCHAEOLOGY);
    ASSERT_EQ(loot.size(), 1);
    EXPECT_TRUE(game.says(realmConfig()[loot[0].first].name));
    EXPECT_GT(owned(loot[0].first), 0);
    const std::int64_t energy = owned(ENERGY);
    game.tapThrough({"Button_explore", "btn_ok"});
    EXPECT_EQ(owned(ENERGY) - energy, 3);
    EXPECT_TRUE(openScreens().empty());

    choose(site, "Button_pveArchaeology"); // where they stand
    game.tapThrough({"Button_explore", "btn_add", "Button_selectArchBtn"});
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_ARCHAEOLOGY));
    game.comeBack(1h);
    EXPECT_EQ(realm::tally(game.lord(), "dig"), 3);
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_WAIT));
    EXPECT_TRUE(realm::war::marchesStayingAt(game.world(), {site}).empty()) << "they defend nothing";

    toMap();
    choose(home(), "Button_heroMove");
    finishStep();
    EXPECT_FALSE(ownTroop());
}

TEST_F(HeroTroops, ATaskThatIsGivenUpOnTheWayTurnsThemHomeWithTheirEnergy)
{
    sendToTask(1);
    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_giveUpTask", "btn_ok"});
    EXPECT_FALSE(ownTask());
    finishStep();
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_RETURN));
    finishStep();
    EXPECT_FALSE(ownTroop());
    EXPECT_GE(owned(ENERGY), 100);
}

TEST_F(HeroTroops, AreSentOnceThoughThoseOfAStrangerSetOutMeanwhile)
{
    game.setUp("hero-task 1");
    choose(ownTask()->place, "Button_pveExplore");
    game.relay().delay(MsgCode::SERVANT_TROOP_STATE_CHANGE);
    game.tap("Button_march");
    game.relay().say(MsgCode::SERVANT_TROOP_STATE_CHANGE, R"({"id":99,"uid":77,"opt":1})");
    game.pass(100ms);
    EXPECT_FALSE(game.shows("Button_march")) << "it would be refused";
}

TEST_F(HeroTroops, AQuestionWhetherToGiveATaskUpEndsWhenTheTaskIsDone)
{
    sendToTask(1);
    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_giveUpTask"});
    game.setUp("skip 2h");
    ASSERT_TRUE(ownTask()->state);
    game.pass(1s);
    EXPECT_FALSE(game.shows("btn_ok")) << "its reward would be lost";
}

TEST_F(HeroTroops, WithoutEnergyForARoundTheyStandByAndSayWhy)
{
    sendToTask(5);
    finishStep();
    game.setUp(concat("own ", ENERGY.number(), " 1"));
    game.tapThrough({"heroTroopLine_Node/Button_Farter"});
    game.wait("Button_goods");
    finishStep();
    game.pass(3s);
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_WAIT));
    EXPECT_NE(game.text("Panel_infos").find(tr("PVEEXPLOREVIEW_BUYPOWER")), std::string::npos);
    game.tapThrough({"Button_explore"});
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_WAIT));

    game.setUp(concat("own ", ENERGY.number(), " 3"));
    game.tapThrough({"Button_explore"});
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_EXPLORE));
}

TEST_F(HeroTroops, TheCityStaysWhileTheyOrACaravanAreOutAndTheMoveCostsNothing)
{
    constexpr ItemId RANDOM_MOVE{99};
    const Tile before = home();
    const auto move = [this] {
        choose(digSite(), "Button_Fort");
        game.tapThrough({"Button_MoveRandom", "btn_ok"});
    };
    game.setUp("calm; own 99 1; caravan");
    move();
    EXPECT_TRUE(game.says(tr("CN2_10125")));

    sendToTask(1);
    game.setUp("skip 2h; calm");
    ASSERT_TRUE(troopDoes(HERO_TROOP_ACTION_WAIT));
    move();
    EXPECT_EQ(home(), before);
    EXPECT_EQ(owned(RANDOM_MOVE), 1);

    game.tapThrough({"heroTroopLine_Node/Button_Farter", "Button_return", "btn_ok"});
    finishStep();
    move();
    EXPECT_NE(home(), before);
    EXPECT_TRUE(ownTask()) << "its reward still waits at the city-state";
}

TEST_F(HeroTroops, AStrangerSeesThemWalkAndDigButHasNoRowForThem)
{
    Game stranger(game, NO_PRESET);
    stranger.setUp("city 5; button 3");
    stranger.tapThrough({"battleBtn/Button_open"});
    stranger.wait("homeBtn/Button_open");
    const Tile site = digSite();
    stranger.session();
    pWorldMap()->lookMapAt(site);
    stranger.pass(3s);

    game.session();
    choose(site, "Button_pveArchaeology");
    game.tapThrough({"Button_explore", "Button_selectArchBtn"});
    const std::string figures = concat("heroTroop_", troop().id.number());
    EXPECT_TRUE(stranger.driver().find(figures));
    EXPECT_FALSE(stranger.shows("heroTroopLine_Node/Button_Farter"));
    game.pass(troop().way); // after a skip the realm no longer knows where he looks
    EXPECT_TRUE(stranger.driver().find(concat(figures, "/heroTroopMark")));
    EXPECT_NE(stranger.text(figures).find(game.user().lord.name), std::string::npos);
    finishStep();
    EXPECT_FALSE(stranger.driver().find(figures));
}

TEST_F(HeroTroops, TheRewardOfATaskThatRunsOutComesByMailOnlyIfItWasDone)
{
    const auto mails = [this](std::string_view where) {
        return game.world()
            .db()
            .query(concat("SELECT count(*) FROM mail WHERE player = ? AND ", where), game.lord().id())
            .first()
            ->integer(0);
    };
    const std::int64_t before = mails("1");
    game.setUp("hero-task 1; skip 9h");
    EXPECT_FALSE(ownTask());
    EXPECT_EQ(realm::tally(game.lord(), "completePveTask"), 0);
    EXPECT_GT(mails("1"), before);
    sendToTask(1);
    game.setUp("skip 9h");
    EXPECT_FALSE(ownTask());
    EXPECT_EQ(mails("items LIKE '%9016%'"), 1);
    EXPECT_TRUE(troopDoes(HERO_TROOP_ACTION_WAIT));
}

TEST_F(HeroTroops, TheBoardFollowsATaskThatRunsOut)
{
    game.setUp("hero-task 1");
    choose(nearestCityState(), "Button_task");
    game.setUp("skip 9h");
    game.pass(1s);
    const std::string board = game.text("Panel_taskList");
    closeScreens();
    choose(nearestCityState(), "Button_task");
    EXPECT_EQ(board, game.text("Panel_taskList"));

    game.setUp("hero-task 1");
    choose(nearestCityState(), "Button_task");
    game.relay().hold(MsgCode::SERVANT_TASK_LIST);
    game.setUp("skip 9h");
    closeScreens();
    game.relay().pass(MsgCode::SERVANT_TASK_LIST);
    game.pass(1s);
    EXPECT_FALSE(game.driver().find("pveTaskView")) << "he has closed it";
}

TEST_F(HeroTroops, ATaskLeavesOnlyTheBoardThatItWasOn)
{
    const Tile cityState = nearestCityState();
    const auto boardAfter = [&](const Request& request) {
        game.session().send(request);
        game.pass(1s);
        return game.user().get<HeroTasksPart>().pveTaskList["pveTask"];
    };
    const HeroTaskId task(boardAfter(msg::servantTaskList(cityState)).at(5).toInt());
    boardAfter(msg::servantGetTask(task, cityState));
    EXPECT_EQ(boardAfter(msg::servantTaskList(cityState)).size(), 5U);
    EXPECT_EQ(boardAfter(msg::servantGiveTask()).size(), 6U);

    boardAfter(msg::servantGetTask(task, cityState));
    const Json next = boardAfter(msg::servantReflashTask(cityState));
    game.world().db().run("UPDATE hero_task SET task = ?", next.at(0).toInt()); // as if it were on both
    for (const int aim : {1, 2, 3})
        game.world().db().run("INSERT INTO hero_task_aim VALUES (?, ?, 9)", game.lord().id(), aim);
    EXPECT_EQ(boardAfter(msg::servantGetRewardsTask(cityState)).size(), 6U);
}

TEST_F(HeroTroops, TheBoardIsRefreshedTwiceForNothingAndThenForWhatItSays)
{
    choose(nearestCityState(), "Button_task");
    const std::int64_t diamonds = owned(DIAMOND_GET);
    game.tapThrough({"Button_fresh", "Button_fresh"});
    EXPECT_EQ(owned(DIAMOND_GET), diamonds);
    const std::string price = game.text("no_dimond_text");
    game.tapThrough({"Button_fresh", "btn_ok"});
    EXPECT_EQ(concat(diamonds - owned(DIAMOND_GET)), price);
}

TEST_F(HeroTroops, NobodyPutsAwayTasksOfTheBoardThatHeHasNotSeen)
{
    using enum MsgCode;
    choose(nearestCityState(), "Button_task");
    const auto& refreshes = game.relay().asked(SERVANT_REFLASH_TASK);
    game.relay().delay(SERVANT_REFLASH_TASK);
    game.tap("Button_fresh");
    game.pass(1200ms);
    game.relay().grant(SERVANT_REFLASH_TASK);
    game.pass(300ms);
    game.driver().tap("Button_fresh");
    game.pass(1s);
    EXPECT_EQ(refreshes.size(), 1U) << "the second tap was meant for the first order";

    game.tapThrough({"Button_fresh"});
    skipToLateEvening(game);
    game.tapThrough({"Button_fresh"});
    ASSERT_TRUE(game.shows("btn_ok"));
    game.pass(30s);
    EXPECT_FALSE(game.shows("btn_ok")) << "midnight has brought other tasks";
}

} // namespace
} // namespace hero_troops
