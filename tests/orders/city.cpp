#include "data/config/buildings.hpp"
#include "game/open/buffs.hpp"
#include "game/open/buildings.hpp"
#include "game/open/tasks.hpp"
#include "game/open/workers.hpp"
#include "game/option_ids.hpp"
#include "net/codes.hpp"
#include "tests/orders/orders.hpp"

namespace {

void beginAnUpgrade(Game& game)
{
    game.openOption(BUILDING_TYPE_BARRACK, BTN_UPGRADE);
    game.tapThrough({"optBtn_lvup"});
}

// The same, and on to an option of the barrack.
std::function<void(Game&)> underWork(std::string_view id)
{
    return [id](Game& game) {
        beginAnUpgrade(game);
        game.openOption(BUILDING_TYPE_BARRACK, id);
    };
}

const PlayedOrders orders{
    {.name = "AnUpgrade",
     .request = MsgCode::CITY_BUILDING_UPLEVEL,
     .preset = "town",
     .setUp = "build center 21; build barrack 7",
     .open = option(BUILDING_TYPE_BARRACK, BTN_UPGRADE),
     .taps = {"optBtn_lvup"}},
    {.name = "AnUpgradeAtOnce",
     .request = MsgCode::CITY_BUILDING_UPLEVEL,
     .preset = "town",
     .setUp = "build center 21; build barrack 7",
     .open = option(BUILDING_TYPE_BARRACK, BTN_UPGRADE),
     .taps = {"optBtn_imme", "btn_ok"}},
    {.name = "AConstruction",
     .request = MsgCode::CITY_BUILDING_STRUCT,
     .preset = "newcomer",
     .setUp = "build center 20; stock 1000000",
     .open = [](Game&) { openBuildShop(BUILDING_TYPE_DOCK, 0); },
     .taps = {"offer_dock/needBtn", "optBtn_lvup"}},
    {.name = "AnotherWonder",
     .request = MsgCode::WONDER_CHANGE,
     .preset = "town",
     .open = option(BUILDING_TYPE_WONDER, BTN_CHANGE),
     .taps = {"btn_change"}},
    {.name = "AnEndToWork",
     .request = MsgCode::CITY_BUILDING_CANCEL,
     .preset = "town",
     .setUp = "build center 21; build barrack 7",
     .open = underWork(BTN_INFO),
     .taps = {"Button_cancel", "btn_ok"}},
    {.name = "WorkDoneForDiamonds",
     .request = MsgCode::CITY_QUICK_GEM,
     .preset = "town",
     .setUp = "build center 21; build barrack 7",
     .open = underWork(BTN_FASTER),
     .taps = {"btn_ok"}},
    {.name = "WorkDoneByItems",
     .request = MsgCode::CITY_QUICK_ITEM,
     .preset = "town",
     .setUp = "build center 21; build barrack 19",
     .open = underWork(BTN_FASTER_ITEM),
     .taps = {"Button_use", "btn_ok"}},
    {.name = "WorkDoneForNothing",
     .request = MsgCode::CITY_QUICK_FREE,
     .preset = "town",
     .setUp = "build center 21; build barrack 2",
     .open = beginAnUpgrade,
     .taps = {"Button_buildingQueueFirst"}},
    {.name = "ASecondCrew",
     .request = MsgCode::ACTIVE_SECOND_BUILDING_QUEUE,
     .preset = "newcomer",
     .taps = {"Button_buildingQueueSecond", "Button_buy", "btn_ok"}},
    {.name = "FewerBuilders",
     .request = MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER,
     .preset = "town",
     .setUp = "builders 10",
     .open = [](Game&) { openAllotLayer(); },
     .taps = {"place_1", "btn_reduce", "btn_ok"}},
    {.name = "MoreWorkers",
     .request = MsgCode::CITY_BUILDING_FARMERCHANGE,
     .preset = "town",
     .open = [](Game& game) { openWorkersOf(game.plotOf(BUILDING_TYPE_FOOD)); },
     .taps = {"btn_add", "btn_ok"}},
    {.name = "AHarvest",
     .request = MsgCode::CITY_GET_RESOURCE,
     .preset = "town",
     .setUp = "skip 1h; stock 0",
     .open =
         [](Game& game) {
             game.visit(game.plotOf(BUILDING_TYPE_STONE));
             game.pass(61s);
         },
     .taps = {"gainBtn"}},
    {.name = "GoodsOfTheCoachYard",
     .request = MsgCode::GET_NEWCOACHRES,
     .preset = "town",
     .setUp = "build center 21; lands 5; skip 3h",
     .open =
         [](Game& game) {
             game.visit(game.plotOf(BUILDING_TYPE_COACH));
             game.pass(61s);
         },
     .taps = {"gainBtn"}},
    {.name = "GatherersForAGrove",
     .request = MsgCode::CITY_RAND_RESOURCE,
     .preset = "newcomer",
     .open = [](Game&) { jumpToRandomRes(); },
     .taps = {"optBtn"}},
    {.name = "WhatAGroveYields",
     .request = MsgCode::CITY_RAND_RESOURCE_GET,
     .preset = "newcomer",
     .open =
         [](Game& game) {
             jumpToRandomRes();
             game.tapThrough({"optBtn"});
             game.pass(45s);
         },
     .taps = {"gainBtn"}},
    {.name = "ATax",
     .request = MsgCode::CITY_TAX_GET,
     .preset = "town",
     .setUp = "stock 0",
     .open = [](Game&) { openTaxView(); },
     .taps = {"Image_TaxRes_3"}},
    {.name = "AShield",
     .request = MsgCode::ROLE_PROTECTED,
     .preset = "town",
     .setUp = "shield 0s",
     .open = option(BUILDING_TYPE_CENTER, BTN_GUARD),
     .taps = {"Button_study", "btn_ok"}},
    {.name = "AnEndToAShieldsRest",
     .request = MsgCode::ROLE_CLEAN_PROTECTED_COUNTDONW,
     .preset = "town",
     .setUp = "shield 1s; skip 10s",
     .open = option(BUILDING_TYPE_CENTER, BTN_GUARD),
     .taps = {"Button_study_0", "btn_ok"}},
    {.name = "ABoost",
     .request = MsgCode::RES_BUILD_BUFF_BUY,
     .preset = "town",
     .open = option(BUILDING_TYPE_FOOD, BTN_FOODSPEED),
     .taps = {"reflash_btn", "btn_ok"}},
    {.name = "ABoostInTheList",
     .request = MsgCode::RES_BUILD_BUFF_BUY,
     .preset = "town",
     .open = [](Game&) { openWholeBuffView(); },
     .taps = {"Image_9#2", "Button_15"}},
    {.name = "AnAlliancesBuff",
     .request = MsgCode::ALLIANCEWHOLEINFO_ACTIVE,
     .preset = "town",
     .setUp = "alliance Oaks; alliance-activity 100",
     .open = [](Game&) { openWholeBuffView(); },
     .taps = {"Button_kind2", "Button_15_0", "btn_ok"}},
};

} // namespace
