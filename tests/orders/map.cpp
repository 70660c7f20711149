// Orders that are given on the world map: land and strongholds, moves of the city, marches and rallies.
#include "game/open/backpack.hpp"
#include "model/strongholds.hpp"
#include "net/codes.hpp"
#include "realm/map/homes.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/orders/orders.hpp"

namespace {

constexpr std::string_view FIRST_MARCH = "Panel_troopLine/Button_Farter";

void chooseTile(Game& game, Tile tile)
{
    goToMap(game);
    openMenuOf(game, tile);
}

// Where the set-up commands put an event, and send a march with -1 as its second number.
template<int TILES>
void chooseBesideCity(Game& game)
{
    const Tile home = realm::homeOf(game.lord());
    chooseTile(game, {home.x + TILES, home.y - 1});
}

void chooseOwnLand(Game& game)
{
    chooseTile(game, realm::landsOf(game.lord()).at(0));
}

void chooseStronghold(Game& game)
{
    chooseTile(game, strongholds().begin()->second.pos);
}

// The day's free ones are used up.
void beginPaidSearch(Game& game)
{
    const JsonWriter wish =
        JsonWriter().member("type", int(EVENTSKIPLAYER_LIUKOU)).member("lv", 1).member("useGem", 0);
    do
        game.pass(1s);
    while (!game.world().act(game.lord().id(), MsgCode::WORLD_USER_SEARCH, wish));
    goToMap(game);
}

const PlayedOrders orders{
    {.name = "LandGivenUp",
     .request = MsgCode::GIVEUP_LANDNOW,
     .preset = "town",
     .setUp = "lands 2; calm",
     .open = chooseOwnLand,
     .taps = {"Button_GiveUp", "btn_NowGiveUp"}},
    {.name = "AStronghold",
     .request = MsgCode::WORLD_STRONG_HOLD_STRUCT,
     .preset = "town",
     .setUp = "lands 2; calm",
     .open = chooseOwnLand,
     .taps = {"Button_buildStrongHold", "optBtn_create_imm", "okBtn", "btn_ok"}},
    {.name = "AStrongholdsUpgrade",
     .request = MsgCode::WORLD_STRONG_HOLD_UPlEVEL,
     .preset = "town",
     .setUp = "lands 2; calm; stronghold",
     .open = chooseStronghold,
     .taps = {"Button_hold_Info", "Button_update", "optBtn_lvup_imm", "btn_ok"}},
    {.name = "AFortGivenUp",
     .request = MsgCode::GIVEUPL_FORTRESS,
     .preset = "leader",
     .setUp = "fort 1500750 own",
     .open = [](Game& game) { chooseTile(game, HARROWGATE); },
     .taps = {"Button_GiveUp_Fortress", "btn_ok"}},
    {.name = "ASearch",
     .request = MsgCode::WORLD_USER_SEARCH,
     .preset = "town",
     .open = beginPaidSearch,
     .taps = {"Search_Btn/Button_open", "Btn_Skip", "btn_ok"}},
    {.name = "AnAdvancedMove",
     .request = MsgCode::MSG_CITYMOVE_HIGH,
     .preset = "town",
     .setUp = "calm; give 98",
     .open = chooseBesideCity<6>,
     .taps = {"Button_Fort", "Button_Move", "btn_ok"}},
    {.name = "AMoveByChance",
     .request = MsgCode::RAND_PLACE_MOVECITY,
     .preset = NO_PRESET,
     .setUp = "give 99",
     .open = [](Game&) { openBackpackView(); },
     .taps = {"Button_user", "btn_ok"}},
    {.name = "Gatherers",
     .request = MsgCode::WORLD_ARMY_DP,
     .preset = "town",
     .setUp = "event 201 12",
     .open = chooseBesideCity<12>,
     .taps = {"Button_Eexplore", "bg/Button_Battle"}},
    {.name = "FasterGatherers",
     .request = MsgCode::COLLECTING_SPEED_UP,
     .preset = "town",
     .setUp = "event 201 12; march explore 12 -1; skip 2m",
     .open = chooseBesideCity<12>,
     .taps = {"Button_speedUp", "reflash_btn", "btn_ok"}},
    {.name = "GatherersRecalled",
     .request = MsgCode::WORLD_MAP_ARMY_CALL_BACK,
     .preset = "town",
     .setUp = "event 201 12; march explore 12 -1; skip 2m",
     .open = goToMap,
     .taps = {FIRST_MARCH, "btn_ok"}},
    {.name = "AFasterMarch",
     .request = MsgCode::SPEED_GOHOME_BUFF,
     .preset = "town",
     .setUp = "event 201 12; march explore 12 -1; give 1182 2",
     .open = goToMap,
     .taps = {FIRST_MARCH, "Button_use#1"}},
    {.name = "Scouts",
     .request = MsgCode::WORLD_MAP_SPY,
     .preset = "town",
     .setUp = "event 502 12",
     .open = chooseBesideCity<12>,
     .taps = {"Button_Spy"}},
    {.name = "ARally",
     .request = MsgCode::WORLD_ARMY_DP,
     .preset = "ally",
     .setUp = "boss 101 3",
     .open = chooseBesideCity<3>,
     .taps = {"Button_ArchBattle", "Button_time#1", "bg/Button_Battle"}},
    {.name = "ARallyDismissed",
     .request = MsgCode::WORLD_TEAM_RELEASE,
     .preset = "ally",
     .setUp = "rally",
     .open = goToMap,
     .taps = {FIRST_MARCH, "Button_5"}},
    {.name = "AnAllySentHome",
     .request = MsgCode::WORLD_TEAM_REJECT_ARMY,
     .preset = "ally",
     .setUp = "reinforcements 2",
     .open = option(BUILDING_TYPE_TOWER, "war"),
     .taps = {"Button_reinforce", "relief_name", "Button_repatriate"}},
};

} // namespace
