#include "net/codes.hpp"
#include "realm/god_generals/battle.hpp"
#include "realm/war/orders.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/orders/orders.hpp"

namespace {

constexpr std::string_view HOLDER =
    "alliance-rank 1; fort 1500750 own; shield 9d; friendship 1 1000; alliance-activity 100; build center 10;"
    " give 9001 900000; give 9002 900000; give 9003 900000; give 9008 5000; give 3302 30; god-book 11";
constexpr std::string_view WARLORD = "level 30; soldiers 110 9000; give 9008 5000; open 42";
constexpr std::string_view PLEDGED = "level 30; soldiers 110 9000; give 9008 5000; open 42; god-side 1";

void enterHallAt(Game& game, Tile fort)
{
    goToMap(game);
    openMenuOf(game, fort);
    game.tapThrough({"Button_enter_Fortress"});
}

void enterHall(Game& game)
{
    enterHallAt(game, HARROWGATE);
}

void enterBattlesHall(Game& game)
{
    enterHallAt(game, realm::god_battle::current(game.world()).forts[0]);
}

void watchRecruits(Game& game)
{
    enterHall(game);
    game.tapThrough({"Button_Miracle_recruit", "Button_Recurit", "btn_train", "Button_Recurit"});
}

void march(Game& game, MarchStatus status, Tile fort)
{
    EXPECT_FALSE(realm::war::order(game.lord(), status, fort, {{SoldierId(2110), 1000}}));
}

void joinBattle(Game& game)
{
    march(game, GODGENERAL_BATTLE_MASS, realm::god_battle::current(game.world()).forts[0]);
}

const PlayedOrders orders{
    {.name = "ATrial",
     .request = MsgCode::WORLD_FORT_HERO_OPEN,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Panel_card/Button_open"}},
    {.name = "AGodGeneralForTheBook",
     .request = MsgCode::WORLD_FORT_HERO_ACTIVITION,
     .preset = "ally",
     .setUp = "alliance-rank 1; level 30; soldiers 110 9000; shield 9d; trial 1500750",
     .open =
         [](Game& game) {
             march(game, HERO_EXPER, HARROWGATE);
             game.setUp("skip 9h");
             enterHall(game);
         },
     .taps = {"Button_general", "Button_activity"}},
    {.name = "AGodGeneralsLevel",
     .request = MsgCode::WORLD_FORT_HERO_UPGRADE,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Button_general", "Button_upgrade", "CheckBox_auto", "optBtn_lvup"}},
    {.name = "AGodGeneralsMaterial",
     .request = MsgCode::WORLD_FORT_HERO_EXCHANGE,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Button_general", "Button_upgrade", "Button_material", "Button_buy", "Button_use"}},
    {.name = "AGodGeneralsSkill",
     .request = MsgCode::WORLD_FORT_HERO_USE_SKILL,
     .preset = "town",
     .setUp = "god-book 52",
     .taps = {"Button_heroSkill", "Panel_unlocked", "Button_use"}},
    {.name = "AGodGeneralsSoldiers",
     .request = MsgCode::WORLD_FORT_SOLDIER_BUY,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Button_order", "Button_Recurit", "btn_imme"}},
    {.name = "OtherSoldiersOfAGodGeneral",
     .request = MsgCode::WORLD_FORT_SOLDIER_UPDATA,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Button_order", "Button_Recurit", "Button_renvo"}},
    {.name = "MiracleSoldiers",
     .request = MsgCode::FORT_MIRACLE_RECRUIT_TRAN,
     .preset = "ally",
     .setUp = HOLDER,
     .open = enterHall,
     .taps = {"Button_Miracle_recruit", "Button_Recurit", "btn_imme", "btn_ok"}},
    {.name = "TheRestOfMiracleSoldiers",
     .request = MsgCode::FORT_MIRACLE_RECRUIT_DIAMOND_SPEED,
     .preset = "ally",
     .setUp = HOLDER,
     .open = watchRecruits,
     .taps = {"Button_speedup", "btn_ok"}},
    {.name = "FasterMiracleSoldiers",
     .request = MsgCode::FORT_MIRACLE_RECRUIT_PROP_SPEED,
     .preset = "ally",
     .setUp = HOLDER,
     .open = watchRecruits,
     .taps = {"Button_useSpeed", "useToolsView/Button_use"}},
    {.name = "ASideInTheGodGeneralsBattle",
     .request = MsgCode::HERO_FIGHT_ADD,
     .preset = "ally",
     .setUp = WARLORD,
     .open = enterBattlesHall,
     .taps = {"Button_godGeneralBattle", "Panel_left/Button_open", "btn_ok"}},
    {.name = "AMarchToTheGodGeneralsBattle",
     .request = MsgCode::HERO_FIGHT_RALLY,
     .preset = "ally",
     .setUp = PLEDGED,
     .open = enterBattlesHall,
     .taps = {"Button_godGeneralBattle", "Panel_left/Button_open", "bg/Button_Battle"}},
    {.name = "AFasterMarchToTheGodGeneralsBattle",
     .request = MsgCode::GODGENERAL_FIGHT_SPEED,
     .preset = "ally",
     .setUp = PLEDGED,
     .open =
         [](Game& game) {
             joinBattle(game);
             goToMap(game);
         },
     .taps = {"Panel_troopLine/Button_Farter", "Button_use", "btn_ok"}},
    {.name = "ARewardOfTheGodGeneralsBattle",
     .request = MsgCode::GOD_GENERAL_BATTLE_RECEIVE,
     .preset = "ally",
     .setUp = PLEDGED,
     .open =
         [](Game& game) {
             joinBattle(game);
             game.setUp("god-battle; god-battle");
             enterBattlesHall(game);
         },
     .taps = {"Button_godGeneralBattle", "Button_reward", "Panel_tier/Button_getReward"}},
};

} // namespace
