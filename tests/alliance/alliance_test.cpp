#include "game/open/alliance.hpp"

#include "alliance/alliance_screen.hpp"
#include "alliance/log_view.hpp"
#include "data/player/recharge.hpp"
#include "data/texts.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/screen.hpp"
#include "model/alliance.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"

#include "tests/play/receive.hpp"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view ALLIANCE = "guildBtn/Button_open", MEMBERS = "Button_manage/Button_open";

void hear(Game& game, MsgCode code, std::string_view content)
{
    receive(game, code, content);
    game.pass(500ms);
}

TableView& tableOf(Game& game, std::string_view name)
{
    return dynamic_cast<TableView&>(*game.driver().find(name));
}

// Of the rows that can be seen.
std::vector<std::string> column(Game& game, std::string_view table, std::string_view text)
{
    std::vector<std::string> texts;
    for (int i = 0; Node* const row = tableOf(game, table).cellAt(i); ++i)
        texts.push_back(row->find<Text>(text)->text());
    return texts;
}

void tapIn(Game& game, std::string_view table, int row, std::string_view button)
{
    EXPECT_TRUE(Form(*tableOf(game, table).cellAt(row)).widget(button).click()) << button;
    game.pass(1s);
}

TEST(Alliance, OneFoundsAndAnotherAppliesIsPromotedAndExpelled)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.tapThrough({ALLIANCE, "alliance_create_Button"});
    EXPECT_TRUE(ann.says(tr("ALLIANCE_NOT_NULL_ALLIANCE_NAME")));
    ann.type("Input_name", "Oaks");
    ann.type("Input_brief", "Welcome");
    ann.tapThrough({"Image_selectFlag"});
    ann.driver().tap(Vec2{640 + 48, 400});
    ann.tapThrough({"Button_OK", "Button_alliance_list", "Button_alliance_create", "alliance_create_Button"});
    EXPECT_EQ(ann.text("alliance_name"), "[OAK] Oaks");
    EXPECT_EQ(ann.text("alliance_announcement"), "Welcome");
    EXPECT_NE(realm::alliance::of(ann.lord())->flag, 1);

    bo.tapThrough({ALLIANCE, "Button_alliance_list", "Button_Application_add"});
    EXPECT_TRUE(bo.says("Applied"));
    EXPECT_EQ(ann.text("allianceApplyHint"), "1");
    ann.tapThrough({MEMBERS, "Button_apply", "i_a_Button_invite"});
    EXPECT_EQ(tableOf(ann, "Node_i_a_tab").count(), 0);
    EXPECT_EQ(bo.text("alliance_member_num"), "2/20");

    bo.tapThrough({MEMBERS});
    EXPECT_FALSE(bo.shows("Button_apply"));
    ann.tapThrough({"Button_member_manage"});
    tapIn(ann, "m_m_Node_tab", 1, "m_m_cell_appoint_button");
    ann.tapThrough({"Button_a_Vice_Chief"});
    EXPECT_THAT(column(bo, "m_m_Node_tab", "m_m_cell_postion"), ElementsAre("Leader", "Deputy leader"));

    // Demoted while he looks at a deputy's page.
    bo.tapThrough({"Button_apply"});
    tapIn(ann, "m_m_Node_tab", 1, "m_m_cell_appoint_button");
    ann.tapThrough({"Button_a_member"});
    EXPECT_FALSE(bo.shows("Button_apply") || bo.shows("Button_open"));
    EXPECT_EQ(tableOf(bo, "m_m_Node_tab").count(), 2);

    tapIn(ann, "m_m_Node_tab", 1, "m_m_cell_appoint_button");
    ann.tapThrough({"Button_a_dismiss"});
    EXPECT_EQ(tableOf(ann, "m_m_Node_tab").count(), 1);
    EXPECT_TRUE(bo.says(tr("ALLIANCE_BY_REJECT")));
    bo.tapThrough({"btn_ok", ALLIANCE});
    EXPECT_TRUE(bo.shows("alliance_create_Button"));

    ann.tapThrough({"Button_cancel", "Button_log"});
    EXPECT_THAT(ann.text("body"), HasSubstr("has expelled"));
}

TEST(Alliance, WhoAppliesToOneThatHasEndedNoLongerSeesItListed)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.setUp("alliance Oaks");
    bo.tapThrough({ALLIANCE, "Button_alliance_list"});
    EXPECT_EQ(tableOf(bo, "Node_tab_list").count(), 1);
    ann.tapThrough({ALLIANCE, MEMBERS, "Button_alliance_exit", "Button_N_E_exit", "btn_ok"});
    ann.setUp("skip 30m");
    bo.tapThrough({"Button_Application_add"});
    EXPECT_TRUE(bo.says("This alliance no longer exists"));
    EXPECT_EQ(tableOf(bo, "Node_tab_list").count(), 0);
}

TEST(Alliance, ALonePlayerIsInvitedDeclinesAndIsAdmittedByName)
{
    Game game("neighbours");
    game.setUp("alliance-invites Sun Riders");
    game.wait("Button_add_alliance");
    game.setUp("alliance-invites Red Wolves");
    EXPECT_EQ(game.text("alliance_name"), "Takeo"); // the second doesn't pop up over the first
    game.tapThrough({"close", ALLIANCE, "Button_alliance_anvite", "Button_refuse_alliance"});
    EXPECT_THAT(column(game, "Node_tab_invite", "cr_cell_alliance_name"), ElementsAre("[SUN] Sun Riders"));

    game.tapThrough({"Button_alliance_list"});
    game.type("Input_search", "Oak");
    game.tapThrough({"application_Button"});
    EXPECT_TRUE(game.says(tr("ALLIANCE_NOT_ALLIANCE")));
    game.type("Input_search", "wardens");
    game.driver().key("Return");
    game.wait("Button_log", 1min);
    EXPECT_EQ(game.text("alliance_owner_name"), "Morcant");

    // A member may write the notice, too. What is refused isn't shown as saved.
    for (const std::string_view notice : {"Ride at dawn", "Mine\x01"}) {
        game.tapThrough({"Button_amend_notice"});
        dynamic_cast<TextInput&>(*game.driver().find("alliance_input")).setText(notice);
        game.tapThrough({"Button_notice_save"});
    }
    game.tapThrough({"Button_notice_cancel"});
    EXPECT_EQ(game.text("alliance_announcement"), "Ride at dawn");

    game.tapThrough({MEMBERS, "Button_alliance_exit", "Button_N_E_exit", "btn_ok"});
    EXPECT_TRUE(openScreens().empty());
    game.tapThrough({ALLIANCE});
    EXPECT_THAT(game.text("createCd"), HasSubstr("00:59:5"));
}

TEST(Alliance, MembersStandByRankAndAbsenceUntilAHeadSortsThem)
{
    Game game("town");
    game.setUp("alliance Oaks");
    game.tapThrough({ALLIANCE, MEMBERS});
    hear(game, MsgCode::MSG_FAMILY_INIT_MEMBER_LIST, R"({"list":[
        {"uid":7,"name":"long away","degree":4,"level":9,"lastlogout":1000},
        {"uid":8,"name":"away","degree":4,"level":10,"lastlogout":2000},
        {"uid":9,"name":"here","degree":7,"level":30},
        {"uid":10,"name":"officer","degree":3,"level":2,"lastlogout":500}]})");
    const std::string own = game.user().lord.name;
    const auto names = [&] { return column(game, "m_m_Node_tab", "m_m_cell_name"); };
    EXPECT_THAT(names(), ElementsAre(own, "officer", "here", "away", "long away"));
    game.tapThrough({"m_m_level/Button_sort"});
    EXPECT_THAT(names(), ElementsAre("here", own, "away", "long away", "officer"));
    game.tapThrough({"m_m_level/Button_sort"});
    EXPECT_EQ(names().front(), "officer");

    game.tapThrough({"Button_captive"});
    hear(game, MsgCode::FAMILY_CAPTIVE_LIST,
         R"({"list":[{"name":"a","landSize":"9"},{"name":"b","fname":"Elms","landSize":"10"}]})");
    game.tapThrough({"m_c_num/Button_sort"});
    EXPECT_THAT(column(game, "m_c_Node_tab", "m_c_cell_unionName"), ElementsAre("Elms", "--"));

    game.tapThrough({"Button_apply"});
    hear(game, MsgCode::FAMILY_INVITE_LIST,
         R"({"list":[{"uid":9,"nickName":"first"},{"uid":7,"nickName":"second"}]})");
    EXPECT_THAT(column(game, "Node_i_a_tab", "i_a_name"), ElementsAre("first", "second"));
}

TEST(Alliance, ConditionsOfRecruitmentAreBoundedAndOutliveThePage)
{
    Game game("leader");
    game.tapThrough({ALLIANCE, MEMBERS, "Button_apply", "i_a_setup_Button_bg", "CheckBox_needBuyPackage"});
    EXPECT_TRUE(game.says(tr("ALLIANCEVIEW_TIPS_P1", 5)));
    game.type("i_a_input_lowest_level_bg", "45");
    game.tapThrough({"i_a_Button_refuse", "i_a_determine_button", "i_a_setup_Button_bg"});
    game.type("i_a_input_lowest_fight_bg", "2500");
    game.tapThrough({"i_a_determine_button"});
    EXPECT_EQ(game.text("i_a_left_level"), "Lv. 30");
    EXPECT_EQ(realm::alliance::of(game.lord())->minPower, 2500);

    game.tapThrough({"Node_invite_application/Button_open"});
    EXPECT_FALSE(game.shows("i_a_setup_Button_bg") || realm::alliance::of(game.lord())->recruits);
}

TEST(Alliance, DeputyRewritesTheNoticeAtOnce)
{
    Game game("ally");
    game.tapThrough({ALLIANCE, "Button_rename", "editorBtn"});
    game.type("decEb", "Feast at dusk.");
    game.driver().tap(Vec2{10, 10}); // puts the keyboard away
    game.tapThrough({"saveBtn"});
    EXPECT_TRUE(game.text("alliance_announcement").ends_with("Feast at dusk."));
}

TEST(Alliance, ANoticeCanBeWrittenWhileANewNameIsOnItsWay)
{
    Game game("leader");
    game.tapThrough({ALLIANCE, "Button_rename", "allianceName/goBtn"});
    game.type("nameBody/Input_text", "Elms");
    game.relay().delay(MsgCode::FAMILY_NOTICE_EDIT);
    game.tapThrough({"nameBody/doBtn", "btn_ok", "dec/goBtn", "editorBtn"});
    game.type("decEb", "Feast at dusk.");
    game.relay().grant(MsgCode::FAMILY_NOTICE_EDIT);
    game.pass(1s);
    EXPECT_TRUE(game.says(tr("AMEND_SUCCEED")));
    game.tapThrough({"saveBtn"});
    EXPECT_TRUE(game.text("alliance_announcement").ends_with("Feast at dusk."));
}

TEST(Alliance, NamesFlagsAndInvitationsCostWhatTheirScreensSay)
{
    Game game("leader");
    std::int64_t diamonds = game.user().wealth.diamond;
    const auto spent = [&] {
        const std::int64_t before = std::exchange(diamonds, game.user().wealth.diamond);
        return before - diamonds;
    };
    game.tapThrough({ALLIANCE, "Button_rename", "allianceName/goBtn"});
    game.type("nameBody/Input_text", "ab");
    game.tapThrough({"nameBody/doBtn"});
    EXPECT_TRUE(game.says(tr("ALLIANCE_NAME_GREATER_THREE")));
    game.type("nameBody/Input_text", "石");
    const std::string price = game.text("nameBody/payNum");
    game.tapThrough({"nameBody/doBtn", "btn_ok"});
    EXPECT_EQ(concat("×", spent()), price);
    EXPECT_EQ(game.text("alliance_name"), "[STO] ab石");

    game.tapThrough({"Image_flag", "Button_OK"});
    EXPECT_TRUE(game.says(tr("ALLIANCEFLAGSELECTVIEW_SAME_SELECT")));
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.text("Label_DiamondCost"), "Free");
    game.driver().tap(Vec2{640 + 48, 400});
    game.relay().hold(MsgCode::FAMILY_INIT); // the next one costs something before the record says so
    game.tapThrough({"Button_OK", "Image_flag"});
    game.relay().pass(MsgCode::FAMILY_INIT);
    EXPECT_EQ(spent(), 0);
    EXPECT_EQ(game.text("Label_DiamondCost"), "200");

    game.tapThrough({"Button_close", MEMBERS, "Button_invite_application", "Button_all_invite"});
    const std::string forAll = game.text("Text_detail");
    game.tapThrough({"Button_add_alliance"});
    EXPECT_EQ(concat(spent()), forAll);
    EXPECT_FALSE(game.shows("m_m_cell_appoint_button"));
}

TEST(Alliance, ALeaderCanThinkAgainOfHandingOverAndOfDissolving)
{
    Game game("neighbours");
    game.setUp("alliance Elms; alliance-company 1");
    game.tapThrough({ALLIANCE, MEMBERS});
    tapIn(game, "m_m_Node_tab", 1, "m_m_cell_appoint_button");
    game.tapThrough({"Button_a_make"});
    game.pass(2s);
    EXPECT_THAT(game.text("m_m_cell_hand_lord"), HasSubstr("00:29:5"));
    game.tapThrough({"m_m_cell_cancel_button", "btn_ok"});
    EXPECT_EQ(realm::alliance::of(game.lord())->heir, 0);
    EXPECT_FALSE(game.shows("m_m_cell_hand_lord"));

    tapIn(game, "m_m_Node_tab", 1, "m_m_cell_appoint_button");
    game.tapThrough({"Button_a_dismiss", "Button_alliance_exit", "Button_N_E_exit", "btn_ok"});
    EXPECT_EQ(game.text("Button_N_E_exit"), "Cancel");
    game.tapThrough({"Button_N_E_exit"});
    EXPECT_EQ(game.text("Button_N_E_exit"), "Dissolve");
    game.relay().delay(MsgCode::FAMILY_MEMBER_ESC);
    game.tapThrough({"Button_N_E_exit", "btn_ok", "Button_member_manage", "Button_alliance_exit",
                     "Button_N_E_exit"}); // he asks again, as nothing seems to come of it
    game.relay().grant(MsgCode::FAMILY_MEMBER_ESC);
    game.pass(1s);
    EXPECT_FALSE(game.shows("btn_ok")) << "another yes would end the dissolution";
    game.setUp("skip 1h");
    EXPECT_FALSE(hasAlliance() || game.shows("Button_N_E_exit"));
}

TEST(Alliance, TheLogGroupsByDayAndTakesNoNameForMarkupOrAPlace)
{
    Game game("town");
    const auto ago = [&](Millis time) { return (game.session().serverClock.now() - time).count(); };
    const std::string log = concat(R"([{"id":10,"info":[77],"time":)", ago(45 * 24h),
                                   R"(},{"id":6,"info":["5,5&<txt0014,ff0000>","12,34"],"time":)", ago(0ms),
                                   R"(},{"id":12,"info":["Ann","Oak","12.5K"],"time":)", ago(45 * 24h),
                                   R"(},{"id":99,"time":)", ago(24h), "}]");
    open<alliance::AllianceLogView>(Json::parse(log).value());
    game.pass(1s);

    const std::vector<std::string> days = column(game, "body", "timeText");
    ASSERT_EQ(days.size(), 5u);
    EXPECT_EQ(days[0], "Today");
    EXPECT_EQ(days[2], "1 mo ago");
    EXPECT_THAT(game.text("body"), HasSubstr("5,5&<txt0014,ff0000>"));
    EXPECT_THAT(game.text("body"), HasSubstr("77"));
    EXPECT_THAT(game.text("body"), HasSubstr("12.5K")) << "as another server tells an amount";
    game.driver().tap(Vec2{640, 720 - 247});
    game.pass(1s);
    EXPECT_THAT(game.text("msg"), HasSubstr("12,34"));
}

TEST(Alliance, PacksEndOneByOneAndKeepTheirTimeWhenTheScreenOpensAgain)
{
    Game game("town");
    game.setUp("alliance Oaks");
    RechargeData product;
    product.id = 5;
    product.rmb = 405;
    game.session().user.get<RechargePart>().recharge[product.id] = product;
    hear(game, MsgCode::FAMILY_INIT, R"({"packageInfo":{"list":[
        {"rid":5,"itemId":"1301","icon":1,"time":30000,"buy":true}, {"rid":77,"itemId":1301}, {"rid":5,"itemId":0},
        {"rid":5,"itemId":1302,"icon":"2","time":90000,"buy":true}]}})");
    game.pass(20s);
    alliance::openMainScreen(false);
    game.pass(15s);

    auto& pages = dynamic_cast<PageView&>(*game.driver().find("Panel_package"));
    ASSERT_EQ(pages.count(), 2);
    EXPECT_EQ(game.text("Button_packgeBuy"), "$4.05");
    EXPECT_FALSE(Form(*pages.page(0)).widget("Button_packgeBuy").enabled());
    EXPECT_TRUE(Form(*pages.page(1)).widget("Button_packgeBuy").enabled());
    const auto pictureOn = [&](int page) {
        return pages.page(page)->find<Image>("Image_packageTitle")->picture();
    };
    EXPECT_NE(pictureOn(0), pictureOn(1));
}

TEST(Alliance, TheRecordKeepsOnlyWhatHoldsAndIsDroppedWithTheAlliance)
{
    Game game("town");
    game.setUp("alliance Oaks");
    const AlliancePart& own = ownAlliance();
    hear(game, MsgCode::FAMILY_HELP_LIST, R"({"help":[{"uid":1,"roleUid":7,"name":"Bo","type":3},
                                                      {"uid":2,"roleUid":7,"name":"Bo","type":0}]})");
    hear(game, MsgCode::BULID_HELP_REMOVE, R"({"list":[{"bid":1,"roleUid":7}]})");
    EXPECT_TRUE(game.says(tr("TID_ALLIANCE_HELP_OTHER_HEAL", "Bo")));
    EXPECT_EQ(own.familyHelpList.size(), 1u);

    hear(game, MsgCode::ALLIANCE_CONVERGE_RENIVE_HINT, R"({"atc":1})");
    hear(game, MsgCode::ALLIANCE_CONVERGE_HINT, R"({"atc":1,"def":0})");
    hear(game, MsgCode::FAMILY_MEMBER_ESC, R"({"isSuccess":false})");
    EXPECT_TRUE(own.allianceConvergeHint.any());
    hear(game, MsgCode::FAMILY_MEMBER_ESC, R"({"isSeccuss":true})");
    EXPECT_FALSE(own.allianceConvergeHint.any());
    hear(game, MsgCode::FAMILY_UPDATA_INFO, R"({"familyUid":0,"familyName":""})");
    EXPECT_FALSE(own.famliyInit || own.familyHelpList.size() > 0);
}

} // namespace
