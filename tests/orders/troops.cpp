// Soldiers, ships and research; what is in the bag, and the lord's gear; tasks and their rewards.
#include "game/open/troops.hpp"
#include "data/config/buildings.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/open/marches.hpp"
#include "game/open/profile_ways.hpp"
#include "game/open/research.hpp"
#include "game/open/tasks.hpp"
#include "game/option_ids.hpp"
#include "net/codes.hpp"
#include "tests/orders/orders.hpp"

namespace {

auto inBag(int item)
{
    return [item](Game&) { openBackpackAt(ItemId(item)); };
}

void openHelmets(Game& game)
{
    game.openOption(BUILDING_TYPE_BLACKSMITH, BTN_ADDITION);
    game.tapThrough({"menuLine#2"});
}

constexpr std::string_view A_DAYS_DEEDS = "button 35; did gather 10; did taxation 3";
void openTheDay(Game& game)
{
    game.tapThrough({"EveryDayTask/Button_open"});
}

const PlayedOrders orders{
    {.name = "Training",
     .request = MsgCode::CITY_P_SOLDIER,
     .preset = "town",
     .open = option(BUILDING_TYPE_BARRACK, BTN_TRAIN),
     .taps = {"btn_train"}},
    {.name = "SoldiersAtOnce",
     .request = MsgCode::CITY_P_SOLDIER,
     .preset = "town",
     .open = option(BUILDING_TYPE_BARRACK, BTN_TRAIN),
     .taps = {"btn_imme", "btn_ok"}},
    {.name = "Healing",
     .request = MsgCode::CITY_P_REVERT_SOLDIER,
     .preset = "town",
     .open = option(BUILDING_TYPE_ABBEY, BTN_TREAT),
     .taps = {"Button_All", "Button_Treat"}},
    {.name = "HealthAtOnce",
     .request = MsgCode::CITY_P_REVERT_SOLDIER,
     .preset = "town",
     .open = option(BUILDING_TYPE_ABBEY, BTN_TREAT),
     .taps = {"Button_All", "Button_Fast", "btn_ok"}},
    {.name = "ADismissal",
     .request = MsgCode::WOUNDED_SOLDIERS_DISBANDED,
     .preset = "town",
     .open = [](Game&) { openArmyView(); },
     .taps = {"Panel_table/Image_Icon", "Button_dismiss", "treatDisabled/btn_ok", "msgBox/btn_ok"}},
    {.name = "Research",
     .request = MsgCode::CITY_TECH_UPLEVEL,
     .preset = "town",
     .open = [](Game& game) { openTechnology(game.plotOf(BUILDING_TYPE_COLLEGE), 1); },
     .taps = {"Button_study", "btn_ok"}},
    {.name = "AShip",
     .request = MsgCode::MSG_SHIP_START,
     .preset = "town",
     .open = option(BUILDING_TYPE_DOCK, BTN_BUILDINGSHIP),
     .taps = {"btn_train"}},
    {.name = "ARepair",
     .request = MsgCode::MSG_REPAIR_START,
     .preset = "town",
     .setUp = "ship; ship-damage 30",
     .open = option(BUILDING_TYPE_DOCK, BTN_REPAIR),
     .taps = {"Button_fast", "btn_ok"}},
    {.name = "AnItem",
     .request = MsgCode::ROLE_BACKPACK_USE,
     .preset = "newcomer",
     .setUp = "give 1261; give 1281",
     .open = inBag(1261),
     .taps = {"Button_user"}},
    {.name = "SomeChests",
     .request = MsgCode::ROLE_BACKPACK_USE,
     .preset = "newcomer",
     .setUp = "give 1303 5",
     .open = inBag(1303),
     .taps = {"Button_user", "btn_reduce", "btn_ok"}},
    {.name = "FoodForTheStores",
     .request = MsgCode::ROLE_BACKPACK_USE,
     .preset = "newcomer",
     .setUp = "give 1201 3",
     .taps = {"allotBtn_food", "Button_use", "btn_ok"}},
    {.name = "FragmentsOfAHero",
     .request = MsgCode::ROLE_BACKPACK_HERO_EXPLAIN,
     .preset = "newcomer",
     .setUp = "give 1502 3",
     .open = inBag(1502),
     .taps = {"Button_user", "btn_ok"}},
    {.name = "Tokens",
     .request = MsgCode::ANTICENTHERO_COMPOSE,
     .preset = "newcomer",
     .setUp = "give 101 5",
     .open = inBag(101),
     .taps = {"Button_user", "btn_ok", "msgBox/btn_ok"}},
    {.name = "AHelmet",
     .request = MsgCode::BOOK_COMPOUND,
     .preset = "town",
     .open = [](Game&) { goToForgeArchItem(ItemId(7262)); },
     .taps = {"Button_Altas"}},
    {.name = "AnotherHelmet",
     .request = MsgCode::BOOK_EQUIP,
     .preset = "newcomer",
     .setUp = "wear 7261; give 7263",
     .open =
         [](Game& game) {
             game.tapThrough({"userInfoBtn", "left_equip_one"});
         },
     .taps = {"Table_gear/gearCell#1", "Button_equip"}},
    {.name = "ASocket",
     .request = MsgCode::MSG_REFINED,
     .preset = "town",
     .setUp = "take 7261; wear 7262",
     .open = openHelmets,
     .taps = {"Button_refined", "Btn_upgrade"}},
    {.name = "RolledMagic",
     .request = MsgCode::MSG_DETERMINE_ADDTION,
     .preset = "town",
     .setUp = "take 7261; wear 7262 2",
     .open = openHelmets,
     .taps = {"Button_Addition", "btn_addtion", "Button_confirm"}},
    {.name = "BrokenGear",
     .request = MsgCode::MSG_EQUIP_RESOLVE,
     .preset = "town",
     .setUp = "take 7261; wear 7262; give 7261",
     .open = openHelmets,
     .taps = {"Button_carryabout", "bg_left/gearCell#1", "Button_Addition", "btn_ok"}},
    {.name = "Energy",
     .request = MsgCode::NEW_POWER_BUY,
     .preset = "town",
     .open = [](Game&) { openNewPowerBuyView(); },
     .taps = {"Button_buy"}},
    {.name = "AnAchievement",
     .request = MsgCode::ACHIEVEVIEW_GETRWARDS,
     .preset = "newcomer",
     .setUp = "button 28; did taxation 20",
     .open = [](Game&) { openAchieveView(); },
     .taps = {"Button_get"}},
    {.name = "AChestOfTheDay",
     .request = MsgCode::MSG_EVERYDAY_GETREWARDS,
     .preset = "town",
     .setUp = A_DAYS_DEEDS,
     .open = openTheDay,
     .taps = {"Panel_box1/Image_box", "Panel_claim/Button_getReward"}},
    {.name = "ATaskOfTheDay",
     .request = MsgCode::TASK_COMPLETE,
     .preset = "town",
     .setUp = A_DAYS_DEEDS,
     .open = openTheDay,
     .taps = {"Task_4002/Button_getReward"}},
    {.name = "ATask",
     .request = MsgCode::TASK_COMPLETE,
     .preset = "newcomer",
     .setUp = "did summon 1 104; task 2014",
     .open = [](Game&) { openTaskView(); },
     .taps = {"Button_get_goods"}},
    {.name = "TheDisplaysTask",
     .request = MsgCode::TASK_COMPLETE,
     .preset = "newcomer",
     .setUp = "did summon 1 104; task 2014",
     .taps = {"Button_mainTaskTips"}},
};

} // namespace
