#include "data/config/buildings.hpp"
#include "game/open/backpack.hpp"
#include "game/open/heroes.hpp"
#include "game/option_ids.hpp"
#include "net/codes.hpp"
#include "tests/orders/orders.hpp"

namespace {

const PlayedOrders orders{
    {.name = "AWareOfAShop",
     .request = MsgCode::SHOP_BUY,
     .preset = "town",
     .open = [](Game&) { openGoldShopView(); },
     .taps = {"shop_12", "ware_1104", "btn_ok"}},
    {.name = "AnUpgrade",
     .request = MsgCode::CITY_BUILDING_UPLEVEL,
     .preset = "town",
     .setUp = "build center 21; build barrack 7",
     .open = [](Game& game) { game.openOption(BUILDING_TYPE_BARRACK, BTN_UPGRADE); },
     .taps = {"optBtn_lvup"}},
};

} // namespace
