// Heroes, their troop on the map, and the ocean war.
#include "game/open/heroes.hpp"
#include "data/config/buildings.hpp"
#include "game/open/hero_troops.hpp"
#include "game/scenes.hpp"
#include "hero_troops/pieces.hpp"
#include "net/codes.hpp"
#include "net/msg/ocean.hpp"
#include "ocean/sea_map.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/orders/orders.hpp"

namespace {

using namespace hero_troops;

// --- The troop of a lord who has accepted a task ---

void formTroop(Game& game)
{
    goToMap(game);
    openServantAdventureView(ownTask()->place);
}

void explore(Game& game)
{
    formTroop(game);
    game.tapThrough({"Button_march"});
    game.setUp(concat("skip ", ownTroop()->end.left(game.stage().clock()) / 1s + 1, 's'));
    openPveExploreView(PveExploreView::VIEW_TYPE_EXPLORE);
}

void prepareDigs(Game& game)
{
    explore(game);
    game.tapThrough({"Button_explore", "Button_close"});
    openDigging(ownTroop()->tag);
}

void handTaskIn(Game& game)
{
    explore(game);
    game.setUp("skip 2h");
    openTaskBoard(ownTask()->cityState);
}

// --- The sea ---

void enterSea(Game& game)
{
    game.session().send(msg::oceanview_signupinit(0));
    game.waitUntil([] { return currentGameState() == GameState::GAME_STATE_OCEAN; });
    game.pass(2s);
    game.tapThrough({"btn_ok"}); // "Welcome aboard"
    dynamic_cast<ocean::SeaMap&>(*game.driver().find("seaMap"))
        .centreOn(game.driver().find("buoy_6")->position());
    game.tapThrough({"buoy_6", "btn_ok"});
}

const PlayedOrders orders{
    {.name = "ASummonsOfAHero",
     .request = MsgCode::SERVANT_SUMMON,
     .preset = "town",
     .setUp = "give 1504 12",
     .open = [](Game&) { openHero(HeroId(104), HeroJump::NONE); },
     .taps = {"Button_forge"}},
    {.name = "ATaleForAHero",
     .request = MsgCode::SERVANT_UPGRADE,
     .preset = "town",
     .open = [](Game&) { openHero(HeroId(408), HeroJump::NONE); },
     .taps = {"Button_upgrade", "Panel_ExpCell"}},
    {.name = "APromotionOfAHero",
     .request = MsgCode::SERVANT_STAGE_UP,
     .preset = "town",
     .setUp = "hero 203 80 2; give 1507 900",
     .open = [](Game&) { openHero(HeroId(203), HeroJump::NONE); },
     .taps = {"Button_stageUp", "Btn_upgrade"}},
    {.name = "ADrawForHeroes",
     .request = MsgCode::DRAWCARD_SENDMESSAGE,
     .preset = "town",
     .open = [](Game&) { openDrawCard(); },
     .taps = {"Button_normaltence", "btn_ok"}},
    {.name = "AppointmentsOfHeroes",
     .request = MsgCode::HEROENTER_DATASEND,
     .preset = "town",
     .open = option(BUILDING_TYPE_CASTLE, "HeroEnter"),
     .taps = {"Button_quick", "Button_appointAll", "Button_close"}},
    {.name = "ATroopOfHeroes",
     .request = MsgCode::SERVANT_TROOP_STATE_CHANGE,
     .preset = "town",
     .setUp = "hero-task 1",
     .open = formTroop,
     .taps = {"Button_march"}},
    {.name = "TheEndOfAnExploration",
     .request = MsgCode::PVE_EXPROLE_SHOP,
     .preset = "town",
     .setUp = "hero-task 5",
     .open = explore,
     .taps = {"Button_explore"}},
    {.name = "DigsOfHeroes",
     .request = MsgCode::SERVANT_PVE_ARCHAEOLOGY_ACTION,
     .preset = "town",
     .setUp = "hero-task 5",
     .open = prepareDigs,
     .taps = {"Button_explore", "Button_selectArchBtn"}},
    {.name = "TheRewardOfATaskForHeroes",
     .request = MsgCode::SERVANT_GETREWARDS_TASK,
     .preset = "town",
     .setUp = "hero-task 1",
     .open = handTaskIn,
     .taps = {"Button_accept"}},
    {.name = "OtherTasksForHeroes", // the first two times for nothing
     .request = MsgCode::SERVANT_REFLASH_TASK,
     .preset = "town",
     .setUp = "hero-task 1",
     .open = [](Game&) { openTaskBoard(ownTask()->cityState); },
     .taps = {"Button_fresh", "Button_fresh", "Button_fresh", "btn_ok"}},
    {.name = "ASideInTheOceanWar",
     .request = MsgCode::MSG_OCEANWAR_JOINUS,
     .preset = "town",
     .setUp = "ship; sea-signup 10m",
     .open = [](Game& game) { game.visit(game.plotOf(BUILDING_TYPE_DOCK)); },
     .taps = {"Button_SeaWar", "Button_pirates", "btn_ok"}},
    {.name = "AFleet",
     .request = MsgCode::MSG_OCEAN_WAR_GOING,
     .preset = "town",
     .setUp = "ship; sea-war navy",
     .open = enterSea,
     .taps = {"bg/Button_Battle"}},
    {.name = "AHurriedFleet",
     .request = MsgCode::MSG_OCEAN_WAR_SPEED_UP,
     .preset = "town",
     .setUp = "ship; sea-war navy",
     .open = enterSea,
     .taps = {"bg/Button_Battle", "Button_Farter", "Button_use#1", "btn_ok"}},
};

} // namespace
