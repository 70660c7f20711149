// Help, research, privileges, forts and the revolt, as they are played.
#include "alliance/revolt.hpp"
#include "data/config/currencies.hpp"
#include "game/open/alliance.hpp"
#include "game/option_ids.hpp"
#include "kit/screen.hpp"
#include "model/alliance_research.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"

#include "tests/play/game.hpp"
#include "tests/play/phone.hpp"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

constexpr std::string_view ALLIANCE = "guildBtn/Button_open", HELP = "bg_frame/Button_help/Button_open",
                           RESEARCH = "Button_alliance_tech/Button_open", DONATE = "Slot_1/Button_given";

std::string badgeOf(Game& game, std::string_view type)
{
    return concat("signs_", game.plotOf(type).number(), "/Button_help");
}

bool isEnabled(Game& game, std::string_view button)
{
    return dynamic_cast<Widget&>(*game.driver().find(button)).enabled();
}

Millis workLeft(Game& game, std::string_view type)
{
    return workAt(game.plotOf(type)).end.left(game.stage().clock());
}

// The barracks, which are a level behind the town centre then.
void upgradeAndAskForHelp(Game& game)
{
    game.setUp("build barrack 19");
    game.openOption(BUILDING_TYPE_BARRACK, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    game.tapThrough({badgeOf(game, BUILDING_TYPE_BARRACK)});
    EXPECT_FALSE(game.shows(badgeOf(game, BUILDING_TYPE_BARRACK)));
}

// While the window of a technology takes them.
void donateAll(Game& game)
{
    for (game.wait(DONATE); game.shows(DONATE); game.pass(2500ms))
        game.tap(DONATE);
}

TEST(AllianceLife, AMemberIsAdmittedHelpedDonatesUntilAStudyStartsAndIsExpelled)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.tapThrough({ALLIANCE});
    ann.type("Input_name", "Oaks");
    ann.type("Input_brief", "Welcome");
    ann.tapThrough({"alliance_create_Button"});
    bo.tapThrough({ALLIANCE, "Button_alliance_list", "Button_Application_add"});
    ann.tapThrough(
        {"Button_manage/Button_open", "Button_apply", "i_a_Button_invite", "Button_member_manage"});
    ann.tapThrough({"m_m_cell_appoint_button#1", "Button_a_Vice_Chief", "Button_cancel"});
    EXPECT_EQ(bo.text("alliance_position"), "Deputy leader");

    bo.tapThrough({"Button_cancel"});
    upgradeAndAskForHelp(bo);
    bo.tapThrough({ALLIANCE, HELP});
    EXPECT_EQ(bo.text("a_h_left_num"), "0/15");
    EXPECT_EQ(ann.text("allianceHelpHint"), "1");
    const Millis before = workLeft(bo, BUILDING_TYPE_BARRACK);
    ann.tapThrough({HELP, "a_h_right_help_Button"});
    EXPECT_LT(workLeft(bo, BUILDING_TYPE_BARRACK), before - 1min);
    EXPECT_EQ(bo.text("a_h_left_num"), "1/15");
    EXPECT_TRUE(bo.says("helped you upgrade the Barracks"));
    EXPECT_FALSE(ann.shows("a_h_right_help_Button") || isEnabled(ann, "a_r_all_help_Button"));

    ann.tapThrough({"Button_cancel", RESEARCH, "Tech_1/Button_center"});
    bo.tapThrough({"Button_cancel", RESEARCH, "Tech_1/Button_center"});
    donateAll(bo);
    EXPECT_EQ(ann.text("Text_totalProcess"), "100/100");
    bo.tapThrough({"Button_study"});
    ann.pass(2s);
    EXPECT_THAT(ann.text("Tech_1/Text_time"), HasSubstr("00:09:5"));
    EXPECT_EQ(bo.text("Text_GivenNum"), concat(realm::owned(bo.lord(), CONTRIBUTION)));

    bo.tapThrough({"Tech_1/Button_center", "Button_immediately"}); // which asks first
    bo.setUp("alliance-expelled");
    bo.tapThrough({"btn_ok"});
    bo.session();
    EXPECT_TRUE(openScreens().empty());

    ann.tapThrough({"Tech_1/Button_center"});
    const std::int64_t diamonds = ann.user().wealth.diamond;
    const std::string price = ann.text("Button_immediately/Text_detail");
    ann.tapThrough({"Button_immediately", "btn_ok"});
    EXPECT_EQ(concat(diamonds - ann.user().wealth.diamond), price);
    EXPECT_EQ(ann.text("Tech_1/Text_level"), "1/10");
}

TEST(AllianceLife, ALonePlayerHasTheSameCompanyAmongTheNeighbours)
{
    Game game("neighbours");
    game.tapThrough({ALLIANCE, "Button_alliance_list"});
    game.type("Input_search", "oakwardens");
    game.tapThrough({"application_Button"});
    game.wait("Button_log", 1min);
    game.tapThrough({"Button_cancel"});

    upgradeAndAskForHelp(game);
    const Millis before = workLeft(game, BUILDING_TYPE_BARRACK);
    game.pass(1min);
    EXPECT_LT(workLeft(game, BUILDING_TYPE_BARRACK), before - 3min);
    game.visit(game.plotOf(BUILDING_TYPE_CENTER));
    game.tapThrough({badgeOf(game, BUILDING_TYPE_CENTER)});
    EXPECT_TRUE(game.says(tr("ALLIANCE_SUCCEED_HELP")));
    EXPECT_FALSE(game.shows(badgeOf(game, BUILDING_TYPE_CENTER)));

    game.tapThrough({ALLIANCE, RESEARCH, "Tech_1/Button_center"});
    donateAll(game);
    game.waitUntil([&] { return allianceTechOf(*findAllianceTech(realmConfig(), 1, 1)).isStudied(); }, 1min);
    game.setUp(concat("give ", CONTRIBUTION.number(), " 50")); // the neighbours may have donated more than he
    game.pass(1min);
    EXPECT_EQ(game.text("alliance_position"), "Officer");
    game.tapThrough({"Tech_1/Button_center"});
    EXPECT_FALSE(isEnabled(game, "Button_immediately"));

    game.setUp("alliance-expelled");
    game.tapThrough({"btn_ok"});
    EXPECT_TRUE(openScreens().empty());
}

TEST(AllianceLife, ResearchHealingAndRepairsAreHelpedToo)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.setUp("alliance Oaks");
    bo.setUp("alliance Oaks; tech 1 7; wounded 107 500");
    ann.tapThrough({ALLIANCE, HELP});
    const auto isHelped = [&](std::string_view type, const std::string& call, const std::string& news) {
        bo.visit(bo.plotOf(type));
        bo.tapThrough({badgeOf(bo, type)});
        ann.wait("a_h_right_help_Button");
        EXPECT_EQ(ann.text("a_h_right_center"), call);
        const Millis before = workLeft(bo, type);
        ann.tapThrough({"a_h_right_help_Button"});
        EXPECT_LT(workLeft(bo, type), before - 1min) << type;
        EXPECT_TRUE(bo.says(news)) << news;
    };
    const std::string helper = realm::nameOf(ann.lord());

    bo.openOption(BUILDING_TYPE_COLLEGE, BTN_STUDY);
    bo.tapThrough({"Field_1/Button_checkTech", "Tech_1/Button_center", "Button_study", "btn_ok"});
    bo.pass(2s);
    bo.comeBack();
    isHelped(BUILDING_TYPE_COLLEGE, tr("TID_ALLIANCE_HELP_TIPS_RESEARCH"),
             tr("TID_ALLIANCE_HELP_ME_RESEARCH", helper));

    bo.openOption(BUILDING_TYPE_ABBEY, BTN_TREAT);
    bo.tapThrough({"Button_All", "Button_Treat"});
    isHelped(BUILDING_TYPE_ABBEY, tr("TID_ALLIANCE_HELP_TIPS_HEAL"), tr("TID_ALLIANCE_HELP_ME_HEAL", helper));

    bo.setUp("ship; ship-damage 30");
    bo.openOption(BUILDING_TYPE_DOCK, BTN_REPAIR);
    bo.tapThrough({"Button_repair"});
    isHelped(BUILDING_TYPE_DOCK, "Repairing a ship", tr("ALLIANCE_HELP_ME_REPAIR", helper));
}

TEST(AllianceLife, AnApplicantBuysThePackThatIsAskedForAndAMemberTheDailyOne)
{
    const PlaysOnPhone phone(Platform::Android);
    Game ann("town");
    Game bo(ann, "town");
    ann.setUp("alliance Oaks; alliance-level 5");
    ann.tapThrough({ALLIANCE, "Button_manage/Button_open", "Button_apply", "i_a_setup_Button_bg",
                    "CheckBox_needBuyPackage", "i_a_determine_button"});
    bo.tapThrough({ALLIANCE, "Button_alliance_list", "Button_Application_add", "btn_ok"});
    EXPECT_FALSE(ann.shows("i_a_Button_invite"));
    bo.tapThrough({"package_301/Button_buy", "androidPaypalBtn"});
    bo.tapThrough({"Button_Application_add"});
    ann.tapThrough({"i_a_Button_invite"});

    const auto packs = [&]() -> PageView& {
        return dynamic_cast<PageView&>(*bo.driver().find("Panel_package"));
    };
    const auto isOnSale = [&](int page) {
        return Form(*packs().page(page)).widget("Button_packgeBuy").enabled();
    };
    ASSERT_EQ(packs().count(), 2);
    EXPECT_FALSE(isOnSale(0));
    EXPECT_TRUE(isOnSale(1));
    packs().showPage(1);
    bo.setUp("purchase 302");
    EXPECT_FALSE(isOnSale(1));
    EXPECT_EQ(packs().current(), 1) << "news of the alliance turn no page";
}

TEST(AllianceLife, TheNextWorkOfABuildingCanAskForHelpAgain)
{
    Game game("town");
    game.setUp("alliance Oaks");
    upgradeAndAskForHelp(game);
    game.comeBack();
    game.visit(game.plotOf(BUILDING_TYPE_BARRACK));
    EXPECT_FALSE(game.shows(badgeOf(game, BUILDING_TYPE_BARRACK)));
    game.setUp("finish");
    upgradeAndAskForHelp(game);
    EXPECT_EQ(ownAlliance().familyBeHelpList.size(), 1u);
}

TEST(AllianceLife, ALockedStudySaysWhyAndAFullCooldownIsClearedForDiamonds)
{
    Game game("town");
    game.setUp("alliance Oaks; alliance-tech 1 6");
    game.tapThrough({ALLIANCE, RESEARCH, "Tech_5/Button_center"});
    EXPECT_THAT(game.text("Table_needs"), HasSubstr("Shared library"));
    EXPECT_FALSE(game.shows(DONATE));

    const JsonWriter donation = JsonWriter()
                                    .member("techId", 107)
                                    .member("resourceId", resourceToDonate(game.world().now()).item)
                                    .member("num", 1)
                                    .member("number", 1);
    for (int i = 0; i < 25; ++i) {
        ASSERT_FALSE(game.world().act(game.lord().id(), MsgCode::FAMILY_TECH_GIVEN, donation));
        game.pass(50ms);
    }
    game.tapThrough({"Button_close", "Tech_1/Button_center", DONATE, "btn_ok"});
    EXPECT_EQ(ownAlliance().donationCooldown.left(game.stage().clock()), 0ms);
    const std::string before = game.text("Text_totalProcess");
    game.relay().hold(MsgCode::FAMILY_TECH_GIVEN);
    game.tapThrough({DONATE});
    EXPECT_NE(game.text("Text_totalProcess"), before);
    game.relay().pass(MsgCode::FAMILY_TECH_GIVEN);
    game.tapThrough({DONATE}); // it stands open again, though what it offers has come before the answer
}

TEST(AllianceLife, AnOpenWindowFollowsWhatIsAskedFor)
{
    Game game("town");
    game.setUp("alliance Oaks");
    game.tapThrough({ALLIANCE, RESEARCH, "Tech_1/Button_center"});
    game.pass(31min);
    game.tapThrough({DONATE}); // which may be refused
    game.tapThrough({DONATE});
    EXPECT_NE(game.text("Text_totalProcess"), "0/100");
}

TEST(AllianceLife, WhatIsDonatedChangesWithEachQuarterOfAnHour)
{
    const std::pair<Millis, ItemId> cases[] = {{15min - 1s, FOOD_GET},
                                               {15min, STONE_GET},
                                               {30min, WOOD_GET},
                                               {60min - 1s, GOLD_GET},
                                               {60min, FOOD_GET}};
    for (const auto& [time, item] : cases)
        EXPECT_EQ(resourceToDonate(480'000h + time).item, item) << time.count();
}

TEST(AllianceLife, ASalaryIsClaimedAtTheOwnLevelAndRank)
{
    Game game("town");
    game.setUp("alliance Oaks; alliance-level 3");
    game.tapThrough({ALLIANCE, "Button_allianceBouns/Button_open", "task_cell_bg_normal"});
    EXPECT_EQ(game.text("Image_BounsBox1/Text_b1_0"), "+0.5%");
    EXPECT_FALSE(game.shows("Button_buy"));
    game.tapThrough({"task_cell_bg_normal#1"});
    EXPECT_EQ(game.text("Image_BounsBox1/Text_b3_0"), "+300");
    EXPECT_FALSE(game.shows("Image_BounsBox2/Button_buy"));
    const std::int64_t diamonds = game.user().wealth.diamond;
    game.tapThrough({"Image_BounsBox1/Button_buy"});
    EXPECT_EQ(game.user().wealth.diamond - diamonds, 27);
    EXPECT_FALSE(ownAlliance().allianceBounshint);
}

TEST(AllianceLife, TheHomePageShowsTheContributionThatIsLeftToSpend)
{
    Game game("leader");
    game.setUp("give 9012 100; take 9012 60");
    game.tapThrough({"guildBtn/Button_open"});
    EXPECT_EQ(game.text("alliance_contribute"), "40");

    game.relay().drop(MsgCode::FAMILY_TECH_GIVEN);
    game.comeBack();
    game.tapThrough({"guildBtn/Button_open"});
    EXPECT_EQ(game.text("alliance_contribute"), "100") << "his merits, until it is told what is left";
}

TEST(AllianceLife, FortsAreSummedAndACastellanIsAppointedAndDismissed)
{
    Game game("town");
    game.setUp("alliance Oaks; alliance-level 6; alliance-forts 4");
    game.tapThrough({ALLIANCE, "Button_fort/Button_open"});
    EXPECT_EQ(game.text("totalHoldNum"), "4");
    EXPECT_THAT(game.text("Table_bonuses"), HasSubstr("output: +"));
    game.tapThrough({"Button_weren"});
    game.tapThrough({"Button_weren", "btn_ok"});
    game.pass(2s);
    EXPECT_THAT(game.text("Text_83"), HasSubstr("00:59:5"));
    game.tapThrough({"Button_cancel", "Button_fort/Button_open"});
    EXPECT_THAT(game.text("Table_forts"), HasSubstr(game.user().lord.name));
    game.tapThrough({"Button_weren"});
    game.tapThrough({"Button_weren", "btn_ok"});
    EXPECT_EQ(game.text("Button_weren"), "Appoint");
}

TEST(AllianceLife, AFallenCityPaysForItsRevoltAndNoMore)
{
    Game game("captive");
    game.visit(game.plotOf(BUILDING_TYPE_CENTER));
    game.tapThrough({badgeOf(game, BUILDING_TYPE_CENTER)});
    const std::int64_t gold = game.user().wealth.stock.gold;
    game.tapThrough({"slider_bg_gold/slider_bar"});
    EXPECT_EQ(game.text("Text_progress"), "400,000/400,000");
    game.relay().hold(MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS);
    game.tapThrough({"Button_study", "Button_close", badgeOf(game, BUILDING_TYPE_CENTER)});
    EXPECT_EQ(gold - game.user().wealth.stock.gold, 40'000);
    game.relay().pass(MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS);
    game.pass(1s);
    EXPECT_FALSE(isCaptured() || game.shows("Button_study"));
}

TEST(AllianceLife, TheRevoltsSlidersStopAtWhatItNeeds)
{
    constexpr std::size_t FOOD = 0, WOOD = 1, STONE = 2; // a stone is worth three
    alliance::Revolt revolt(realmConfig(), {.name = {}, .time = {}, .resource = 50, .maxResource = 200},
                            {.food = 0, .wood = 10'000, .stone = 10'000, .gold = 0});
    struct Step
    {
        std::size_t row;
        int to, stays;
        std::int64_t amount;
        double points;
    };
    for (const Step& step : {Step{FOOD, 50, 50, 0, 0},
                             {WOOD, 2, 2, 150, 150},
                             {WOOD, 3, 2, 150, 150},
                             {WOOD, 1, 1, 100, 100},
                             {STONE, 1, 1, 17, 150},
                             {WOOD, 2, 1, 100, 150}}) {
        revolt.move(step.row, step.to);
        EXPECT_EQ(revolt.row(step.row).position, step.stays);
        EXPECT_EQ(revolt.row(step.row).amount, step.amount);
        EXPECT_EQ(revolt.points(), step.points);
    }
}

} // namespace
