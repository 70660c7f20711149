// What a lord orders in his alliance and as a king.
#include "data/config/buildings.hpp"
#include "net/codes.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/orders/orders.hpp"

namespace {

constexpr std::string_view ALLIANCE = "guildBtn/Button_open", MEMBERS = "Button_manage/Button_open",
                           RESEARCH = "Button_alliance_tech/Button_open";

void openKingdom(Game& game)
{
    goToMap(game);
    tapThrone(game);
    game.tapThrough({"Button_throne"});
}

const PlayedOrders orders{
    {.name = "AnAllianceOfHisOwn",
     .request = MsgCode::FAMILY_CREATE,
     .preset = "town",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE});
             game.type("Input_name", "Oaks");
         },
     .taps = {"alliance_create_Button"}},
    {.name = "AnInvitation",
     .request = MsgCode::FAMILY_AGREE,
     .preset = "neighbours",
     .setUp = "alliance-invites Sun Riders",
     .taps = {"Button_add_alliance"}},
    {.name = "AFarewell",
     .request = MsgCode::FAMILY_MEMBER_ESC,
     .preset = "ally",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, MEMBERS, "Button_alliance_exit"});
         },
     .taps = {"Button_N_E_exit", "btn_ok"}},
    {.name = "AnApplicant",
     .request = MsgCode::FAMILY_APPLY_INVITE,
     .preset = "leader",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, MEMBERS, "Button_apply"});
         },
     .taps = {"i_a_Button_invite"}},
    {.name = "ANewNameOfTheAlliance",
     .request = MsgCode::FAMILY_NOTICE_EDIT,
     .preset = "leader",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, "Button_rename", "allianceName/goBtn"});
             game.type("nameBody/Input_text", "Elms");
         },
     .taps = {"nameBody/doBtn", "btn_ok"}},
    {.name = "ADonationToResearch",
     .request = MsgCode::FAMILY_TECH_GIVEN,
     .preset = "town",
     .setUp = "alliance Oaks",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, RESEARCH, "Tech_1/Button_center"});
         },
     .taps = {"Slot_1/Button_given"}},
    {.name = "ASalary",
     .request = MsgCode::ALLIANCE_GETBOUNS,
     .preset = "town",
     .setUp = "alliance Oaks; alliance-level 3",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, "Button_allianceBouns/Button_open"});
         },
     .taps = {"Image_BounsBox1/Button_buy"}},
    {.name = "ACastellan",
     .request = MsgCode::ALLIANCEFORTINFO_SEND,
     .preset = "town",
     .setUp = "alliance Oaks; alliance-level 6; alliance-forts 4",
     .open =
         [](Game& game) {
             game.tapThrough({ALLIANCE, "Button_fort/Button_open", "Button_weren"});
         },
     .taps = {"Button_weren", "btn_ok"}},
    {.name = "ARevolt",
     .request = MsgCode::FAMILY_CAPTIVE_REVERT,
     .preset = "captive",
     .open =
         [](Game& game) {
             const PlotId centre = game.plotOf(BUILDING_TYPE_CENTER);
             game.visit(centre);
             const std::string badge = concat("signs_", centre.number(), "/Button_help");
             game.tapThrough({badge, "slider_bg_gold/slider_bar"});
         },
     .taps = {"Button_study"}},
    {.name = "AnOfficerOfTheKing",
     .request = MsgCode::KINGDOM_ADMIN_OFFICER,
     .preset = "king",
     .open =
         [](Game& game) {
             openKingdom(game);
             game.tapThrough({"post_2", "Button_left", "Button_alliance", "Table_members/Panel_cell"});
         },
     .taps = {"Button_confirm"}},
    {.name = "APolicy",
     .request = MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH,
     .preset = "king",
     .open =
         [](Game& game) {
             openKingdom(game);
             game.tapThrough({"Button_nationalPolicy"});
         },
     .taps = {"policy_4/Button_publish", "btn_ok"}},
    {.name = "AStrategyAtTheThrone",
     .request = MsgCode::WORLD_THRONE_STRATEGY_START,
     .preset = "town",
     .setUp = "alliance Oaks; throne open",
     .open =
         [](Game& game) {
             goToMap(game);
             tapThrone(game);
             game.tapThrough({"Button_strategy"});
         },
     .taps = {"Button_launch"}},
};

} // namespace
