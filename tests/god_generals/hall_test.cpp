// The hall of the god-generals: trials, the book, skills and soldiers.
#include "game/open/mail.hpp"
#include "model/fort_heroes.hpp"
#include "model/god_book.hpp"
#include "net/msg/forts.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"

#include "tests/forts/fort_game.hpp"
#include "tests/play/receive.hpp"

#include <gmock/gmock.h>

namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

constexpr ItemId SUN_EMBER{3301}, MOON_DEW{3302};
constexpr std::string_view HOLDER = "alliance-rank 1; fort 1500750 own; level 30; soldiers 110 9000";

void enterHall(Game& game)
{
    openMenuOf(game, HARROWGATE);
    game.tapThrough({"Button_enter_Fortress"});
}

void enterAsHolder(Game& game, std::string_view more)
{
    game.setUp(concat(HOLDER, "; ", more));
    goToMap(game);
    enterHall(game);
}

std::string refusalOf(Game& game, MsgCode code, const JsonWriter& content)
{
    const std::optional<realm::Refusal> refusal = game.world().act(game.lord().id(), code, content);
    return refusal ? std::string(refusal->alert) : "";
}

std::string attack(Game& game, std::int64_t soldiers)
{
    const auto refusal =
        realm::war::order(game.lord(), HERO_EXPER, HARROWGATE, {{SoldierId(2110), soldiers}});
    return refusal ? std::string(refusal->alert) : "";
}

std::int64_t soldiersOf(Game& game, int kind)
{
    return realm::army::at(game.lord(), realm::army::Place::Home)[SoldierId(kind)];
}

void skipToLastOfTheDay(Game& game, Millis rest)
{
    const Millis wait = (48h - rest - game.world().now() % Millis(24h)) % Millis(24h);
    game.setUp(concat("skip ", wait / 1s, 's'));
}

TEST(GodHall, ALordPassesATrialLevelsTheBookAndFiresItsSkill)
{
    Game game("ally");
    enterAsHolder(game, "give 3301 30; give 9002 100000; alliance-activity 100; shield 9d");
    game.tapThrough({"Panel_card/Button_open"});
    EXPECT_EQ(game.text("Text_attempts"), "Attempts left: 5");
    EXPECT_EQ(attack(game, 1000), "");
    EXPECT_EQ(attack(game, 1000), "EXPER_COLDING");
    game.setUp("skip 9h");
    EXPECT_EQ(soldiersOf(game, 2110), 9000);
    EXPECT_EQ(attack(game, 1000), "ONT_OPEN_EXPER");

    enterHall(game);
    game.tapThrough({"Button_rank"});
    EXPECT_EQ(game.text("kill_num"), "1/5");
    game.tapThrough(
        {"fortRankview/Button_close", "Button_general", "Button_activity", "Button_upgrade", "optBtn_imme"});
    game.waitUntil([&game] { return game.user().get<GodBookPart>().heroSkillStatus; });
    game.pass(3s);
    EXPECT_FALSE(game.shows("fortgeneralView"));
    EXPECT_TRUE(game.shows("Image_hand")) << "a hand points at the new button";

    const double before = game.user().lord.propertyValue.at("AtkBigType5");
    game.tapThrough({"Button_heroSkill"});
    game.tapThrough({"Panel_unlocked", "Button_use"});
    EXPECT_NEAR(game.user().lord.propertyValue.at("AtkBigType5"), before + 0.1, 1e-6);
    EXPECT_TRUE(game.shows("Image_skillCD"));
    EXPECT_EQ(refusalOf(game, MsgCode::WORLD_FORT_HERO_USE_SKILL, JsonWriter().member("id", 12)),
              "SKILL_COLDING");
    const Tile city = realm::homeOf(game.lord());
    const std::string skill = game.session().config[GodSkillId(12)].skillname;
    openMenuOf(game, city);
    EXPECT_THAT(game.text("info"), HasSubstr(skill)) << "the map tells what works for a lord";
    game.setUp("skip 2h");
    EXPECT_NEAR(game.user().lord.propertyValue.at("AtkBigType5"), before, 1e-6);
    openMenuOf(game, city);
    EXPECT_THAT(game.text("info"), Not(HasSubstr(skill)));

    openMailReports();
    game.pass(1s);
    EXPECT_THAT(game.text("Table_reports"), AllOf(HasSubstr("God-general trial"), HasSubstr("Stranger")));
}

TEST(GodHall, ATrialThatRunsPastMidnightLeavesTheNextDayItsOwn)
{
    Game game("ally");
    game.setUp(concat(HOLDER, "; alliance-activity 300"));
    const auto open = [&game] {
        return refusalOf(game, MsgCode::WORLD_FORT_HERO_OPEN,
                         JsonWriter().member("x", HARROWGATE.x).member("y", HARROWGATE.y));
    };
    skipToLastOfTheDay(game, 4h);
    EXPECT_EQ(open(), "");
    game.setUp("skip 9h");
    EXPECT_EQ(open(), "");
    game.setUp("skip 9h");
    EXPECT_EQ(open(), "TRIAL_ONCE_A_DAY");
}

TEST(GodHall, ATrialOpensAtAFortOfTheGodGeneralThatIsShown)
{
    Game game("ally");
    game.relay().edit(MsgCode::WORLD_FORT_HERO_GENERAL, [](const Json& content) {
        std::vector<Json> others; // all but him of the hall's fort
        for (const Json god : content["list"])
            if (god["cur"].toInt() != 1)
                others.push_back(god);
        return changed(content, "list", others);
    });
    enterAsHolder(game, "fort 1500500 own; shield 9d");
    game.tapThrough({"Panel_card/Button_open"});
    const std::vector<Json>& asked = game.relay().asked(MsgCode::WORLD_FORT_HERO_OPEN);
    ASSERT_EQ(asked.size(), 1u);
    EXPECT_EQ(readTile(asked[0]), (Tile{150, 500}));
    EXPECT_THAT(game.text("Panel_forts"), HasSubstr("(150,500)"));
}

TEST(GodHall, WhatIsAnnouncedLeavesItsTabsFree)
{
    Game game("ally");
    enterAsHolder(game, "shield 9d");
    game.setUp("banner Hear me");
    game.pass(1s);
    const Node& strip = *game.stage().scene().find("marqueeLayer")->find("Image_bg");
    EXPECT_FALSE(strip.boundsOnStage().overlaps(game.stage().scene().find("Button_order")->boundsOnStage()));
}

TEST(GodHall, AlliesFollowAnAttemptButMakeNoneAlone)
{
    Game game("ally");
    game.setUp(concat(HOLDER, "; shield 9d; trial 1500750; skip 1h"));
    const auto ranks = [&game] {
        game.session().send(msg::worldfortherorankgeneral(HARROWGATE));
        game.pass(1s);
        return game.user().get<FortHeroesPart>().fortheroRankList.value().RankList.size();
    };
    EXPECT_EQ(ranks(), 0);
    ASSERT_EQ(attack(game, 10), "");
    game.setUp("skip 2h");
    EXPECT_EQ(ranks(), 3);
}

TEST(GodHall, ALayerBringsWhatTheHallShowsAlsoWhenTheFriendshipHasGrown)
{
    Game game("ally");
    enterAsHolder(game, "shield 9d; friendship 1 900; trial 1500750");
    constexpr std::string_view OF_STRANGERS = "1132", OF_THE_KNOWN = "1133";
    const auto won = [&game](std::string_view item) {
        return game.lord().db().has(
            concat("SELECT 1 FROM mail WHERE content LIKE '{\"id\":3302%' AND items LIKE '%", item, "%'"));
    };
    ASSERT_EQ(attack(game, 600), "");
    game.setUp("skip 1h");
    EXPECT_TRUE(won(OF_STRANGERS));
    ASSERT_EQ(attack(game, 4000), "");
    game.setUp("skip 1h");
    EXPECT_TRUE(won(OF_THE_KNOWN));
}

TEST(GodHall, ASeriesOfUpgradesEndsWithWhateverGoesWrongAndSpendsNoMore)
{
    Game game("ally");
    enterAsHolder(game, "god-book 14; give 3301 400; give 9002 3000000");
    game.tapThrough({"Button_general"});
    const std::pair<const char*, std::function<void()>> endings[]{
        {"stopped", [&game] { game.tap("optBtn_imme"); }},
        {"closed", [&game] { game.tap("fortIdentifyUpgradeView/Button_close"); }},
        {"refused", [&game] { game.setUp("god-book 13"); }},
        {"cut off", [&game] { game.killRealm(), game.pass(1s), game.startRealm(); }}};
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        game.setUp("god-book 14");
        if (!game.shows("optBtn_imme"))
            game.tapThrough({"Button_upgrade"});
        const std::int64_t before = realm::owned(game.lord(), SUN_EMBER);
        game.tapThrough({"optBtn_imme"});
        end();
        game.pass(1s);
        const std::int64_t left = realm::owned(game.lord(), SUN_EMBER);
        EXPECT_LT(left, before - 4); // more than one attempt
        game.pass(6s);
        EXPECT_EQ(realm::owned(game.lord(), SUN_EMBER), left);
        EXPECT_FALSE(game.says("Stop"));
    }
}

TEST(GodHall, MissingMaterialIsBoughtOnlyWhenTickedOrGotByExchange)
{
    Game game("ally");
    enterAsHolder(game, "god-book 11; give 3302 3; give 9002 100000; give 9008 100");
    const std::int64_t diamonds = game.user().wealth.diamond;
    game.tapThrough({"Button_general", "Button_upgrade", "optBtn_imme"});
    EXPECT_TRUE(game.stage().scene().find("Image_pulse")->visible());
    EXPECT_EQ(game.text("Text_progress"), "Progress 0%");
    game.tapThrough({"CheckBox_auto", "optBtn_lvup"});
    EXPECT_EQ(game.text("Text_sellNum"), concat("Price each: ", diamonds - game.user().wealth.diamond));

    game.tapThrough({"Button_material", "Button_buy", "btn_add"});
    EXPECT_THAT(game.text("Table_targets"), HasSubstr("2"));
    game.tapThrough({"Button_use"});
    EXPECT_EQ(realm::owned(game.lord(), SUN_EMBER), 2);
    EXPECT_EQ(realm::owned(game.lord(), MOON_DEW), 1);
}

TEST(GodHall, EveryActiveSkillDoesWhatItSaysOrKeepsItsCharge)
{
    Game game("town");
    game.setUp("soldiers none; wounded 101 30; wounded 201 20");
    const auto use = [&game](int god) {
        game.setUp(concat("god-book ", god, 2));
        game.pass(2s);
        return refusalOf(game, MsgCode::WORLD_FORT_HERO_USE_SKILL, JsonWriter().member("id", god * 10 + 2));
    };
    const std::pair<int, const char*> told[]{
        {3, "No construction is under way"},    {5, "You receive 60,000 food"}, {9, "30 Militia are healed"},
        {10, "50 Jade guards have joined you"}, {11, "rises for 4 hours"},      {12, "A carriage has come"}};
    for (const auto& [god, words] : told) {
        SCOPED_TRACE(words);
        EXPECT_EQ(use(god), "");
        game.waitUntil([&game, tip = words] { return game.says(tip); });
        EXPECT_EQ(use(god), god == 3 ? "" : "SKILL_COLDING") << god;
    }
    game.waitUntil([&game] { return game.says("wounded rise at") || game.says("stores grow by"); });
    EXPECT_EQ(soldiersOf(game, 7101), 50);
    EXPECT_TRUE(realm::army::inHospital(game.lord()).empty());
    EXPECT_TRUE(std::ranges::any_of(
        realm::cellsIn(game.world(), {{realm::homeOf(game.lord())}, 3}), [](const realm::Cell& cell) {
            const MapEventRow* const row = cell.event ? cell.event->row : nullptr;
            return row && row->isCarriage() && row->level == 6 && cell.event->left == row->load.second;
        }));
    EXPECT_EQ(refusalOf(game, MsgCode::WORLD_FORT_HERO_USE_SKILL, JsonWriter().member("id", 22)),
              "NOT_LEARN_SKILL");
}

TEST(GodHall, AGodGeneralWhomThisVersionDoesntKnowOffersNoSoldiers)
{
    Game game("ally");
    game.relay().edit(MsgCode::WORLF_FORT_HERO_SOLDIER, [](const Json& content) {
        return changed(content, "list",
                       std::vector{JsonWriter().member("id", 9999).member("sd", 1), // of a later one
                                   JsonWriter().member("id", content["list"].at(0)["id"]).member("sd", 1)});
    });
    enterAsHolder(game, "");
    game.tapThrough({"Button_order"});
    EXPECT_NE(game.text("hero_name"), "") << "the one whom it knows";
}

TEST(GodHall, AnOfferIsBoughtOnceAndTheThirdRefreshCostsDiamonds)
{
    Game game("ally");
    enterAsHolder(
        game,
        "shield 9d; friendship 1 1000; give 9001 900000; give 9002 900000; give 9003 900000; give 9008 100");
    skipToLastOfTheDay(game, 1min);
    game.tapThrough({"Button_order", "Button_Recurit"});
    const FortRecuritSoldier offer = game.user().get<FortHeroesPart>().fortRecuritSoldierList.at(0);
    game.tapThrough({"btn_imme"});
    EXPECT_EQ(soldiersOf(game, 7011), offer.num);
    EXPECT_EQ(
        refusalOf(game, MsgCode::WORLD_FORT_SOLDIER_BUY, JsonWriter().member("type", 1).member("index", 0)),
        "GOD_ORDER_TAKEN");

    const std::int64_t diamonds = game.user().wealth.diamond;
    for (const std::string_view price : {"Free", "Free", "40"}) {
        EXPECT_EQ(game.text("Button_renvo/Text_detail"), price);
        EXPECT_EQ(game.shows("Button_renvo/Image_price"), price != "Free");
        game.tapThrough({"Button_renvo"});
    }
    EXPECT_EQ(game.user().wealth.diamond, diamonds);
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, diamonds - 40);
    EXPECT_EQ(game.text("btn_imme"), "Recruit");

    game.tapThrough({"btn_imme"});
    const auto isTaken = [&game] {
        return game.user().get<FortHeroesPart>().fortRecuritSoldierList.at(0).halfrecurit;
    };
    EXPECT_TRUE(isTaken());
    game.tapThrough({"Button_renvo"});
    game.pass(1min);
    EXPECT_FALSE(isTaken()) << "the open window has the new day's";
    EXPECT_FALSE(game.shows("btn_ok")) << "nobody has seen those yet, so they aren't replaced";
    receive(game, MsgCode::WORLD_FORT_RECURIT_SOLDIER, R"({"id": 1, "cn": 2, "cd": 60000, "list": []})");
    game.session().changed();
    game.pass(100ms);
    EXPECT_EQ(game.text("Button_renvo/Text_detail"), "40") << "its server says when refreshing is free";
    closeScreens();
    game.setUp("skip 1d");
    EXPECT_EQ(
        refusalOf(game, MsgCode::WORLD_FORT_SOLDIER_BUY, JsonWriter().member("type", 1).member("index", 0)),
        "GOD_ORDER_TAKEN")
        << "what is bought now was shown yesterday";
}

TEST(GodHall, MiracleSoldiersComeOneByOneAndTheRestForWhatTheButtonSays)
{
    Game game("ally");
    enterAsHolder(game,
                  "build center 10; give 9001 900000; give 9002 900000; give 9003 900000; give 9008 5000");
    game.tapThrough({"Button_Miracle_recruit", "Button_Recurit", "btn_train"});
    game.setUp("skip 65s");
    EXPECT_EQ(soldiersOf(game, 7011), 3);

    game.tapThrough({"Button_Recurit"});
    const std::int64_t diamonds = game.user().wealth.diamond;
    const std::string price = game.text("Button_speedup/Text_detail");
    game.tapThrough({"Button_speedup", "btn_ok"});
    EXPECT_EQ(std::to_string(diamonds - game.user().wealth.diamond), price);
    EXPECT_EQ(soldiersOf(game, 7011), 200);
    EXPECT_EQ(game.text("Button_Recurit"), "Train");
    game.relay().delay(MsgCode::FORT_MIRACLE_RECRUIT_TRAN);
    game.tapThrough({"Button_Recurit", "btn_imme", "btn_ok"});
    EXPECT_FALSE(game.shows("btn_train")) << "the same soldiers aren't ordered twice";
    game.relay().grant(MsgCode::FORT_MIRACLE_RECRUIT_TRAN);
    game.pass(1s);
    EXPECT_EQ(soldiersOf(game, 7011), 400);
    EXPECT_EQ(refusalOf(game, MsgCode::FORT_MIRACLE_RECRUIT_TRAN,
                        JsonWriter().member("defId", 7012).member("num", 1).member("quick", 0)),
              "LEVEL_NOT_ENOUGH");
}

TEST(GodHall, AFortThatIsLostWhileItsHallIsOpenEndsItsTrialAndSellsNothing)
{
    Game game("ally");
    enterAsHolder(game,
                  "trial 1500750; build center 10; give 9001 900000; give 9002 900000; give 9003 900000");
    game.tapThrough({"Button_Miracle_recruit", "Button_Recurit"});
    game.setUp("fort 1500750 enemy");
    game.tapThrough({"btn_train"});
    EXPECT_TRUE(game.says("This fort isn't yours"));
    EXPECT_EQ(game.user().get<GodBookPart>().trainData.num, 0);
    EXPECT_EQ(attack(game, 100), "ONT_OPEN_EXPER");

    openScreens().back()->close();     // it kept what was chosen
    game.tapThrough({"Button_order"}); // refused: the page stays
    EXPECT_TRUE(game.shows("fortMiracleRecruit"));
    enterHall(game);
    EXPECT_THAT(game.text("Text_attempts"), HasSubstr("does not hold"));
}

} // namespace
