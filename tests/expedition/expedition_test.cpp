#include "expedition/expedition.hpp"

#include "data/config/currencies.hpp"
#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/warnings.hpp"
#include "data/texts.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/heroes.hpp"
#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/shield.hpp"
#include "realm/war/marches.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

constexpr SoldierId MILITIA{2101}, RIDERS{2201}, RAMS{2401}; // of the people that a test plays

class Expeditions : public testing::Test
{
protected:
    void begin(std::string_view commands)
    {
        game.setUp(concat("city 8; stock 100000; ", commands));
        game.comeBack();
        toMap();
    }
    void toMap()
    {
        game.tapThrough({"battleBtn/Button_open"});
        game.wait("homeBtn/Button_open");
        game.pass(3s);
    }
    Tile beside(int tiles)
    {
        const Tile home = realm::homeOf(game.lord());
        return {home.x + tiles, home.y - 1};
    }
    // Past the explanation that the first event of a kind gets.
    void choose(Tile tile, std::string_view button)
    {
        for (int tries = 0; tries < 2 && !game.shows(button); ++tries) {
            game.session();
            closeScreens();
            pWorldMap()->doClickEvent(tile);
            game.pass(2s);
        }
        game.tapThrough({button});
    }
    void leave() { game.tapThrough({"bg/Button_Battle"}); }
    realm::war::March march() { return realm::war::marchesOf(game.lord()).at(0); }
    const Config& tables() { return game.session().config; }

    Game game{NO_PRESET};
};

TEST_F(Expeditions, SoldiersAndTwoHeroesHuntACampInTheTimeAndWithTheLoadForecast)
{
    begin("techs 10; soldiers 101 300; soldiers 201 200; hero 102; hero 103; hero 104; give 1192 1; event "
          "503 6");
    choose(beside(6), "Button_Eexplore");
    const std::string unhurried = game.text("Text_MarchTime");
    game.tapThrough(
        {"Panel_Icon5", "petIcon", "Panel_Icon1", "heroScroll/Panel_heroCell", "Button_listDone"});
    const std::string time = game.text("Text_MarchTime"), load = game.text("Text_Weight");
    EXPECT_LT(time, unhurried);
    leave();

    EXPECT_EQ(formartSecTime(march().way), time);
    EXPECT_EQ(numberText(realm::war::roomIn(tables(), march())), load);
    ASSERT_EQ(march().heroes.size(), 2U);
    const HeroId leader = march().heroes[0];
    EXPECT_FALSE(isHeroFree(leader));
    EXPECT_EQ(game.user().get<ArmyPart>().countOf(MILITIA), 0);

    game.pass(2 * march().way + 1s);
    EXPECT_EQ(realm::tally(game.lord(), "event"), 1);
    EXPECT_TRUE(isHeroFree(leader));
    EXPECT_TRUE(game.user().get<ArmyPart>().isDesableSolider);
    EXPECT_EQ(game.user().get<ArmyPart>().soldierData,
              realm::army::at(game.lord(), realm::army::Place::Home));
    EXPECT_TRUE(linesOf(gameMap(), game.user().lord.uid).empty());
}

TEST_F(Expeditions, GatherersAreJustEnoughForTheCarriageAndGoOnWhileTheGameIsClosed)
{
    begin("soldiers 401 400; event 201 3");
    const std::int64_t wood = realm::owned(game.lord(), WOOD_GET);
    const std::int64_t all = realm::cellAt(game.world(), {beside(3)}).event->left;
    choose(beside(3), "Button_Eexplore");
    const std::int64_t each = realmConfig()[SoldierId(401)].carry;
    EXPECT_EQ(game.text("Text_Weight"), numberText((all + each - 1) / each * each));
    const std::string time = game.text("Text_MarchTime");
    leave();
    EXPECT_EQ(formartSecTime(march().way), time);

    game.pass(1min);
    game.killRealm();
    game.startRealm();
    game.comeBack(30min);
    EXPECT_EQ(game.user().wealth.stock.wood, wood + all);
    EXPECT_EQ(game.user().get<ArmyPart>().countOf(RAMS), 400);
}

TEST_F(Expeditions, GatherersAreHurriedAndRecalledFromTheirTile)
{
    begin("soldiers 101 500; event 201 2; diamonds 100");
    choose(beside(2), "Button_Eexplore");
    game.relay().ignore(MsgCode::WORLD_ARMY_DP);
    leave();
    game.relay().say(MsgCode::WORLD_ARMY_DP, R"({"id":99,"uid":99,"ox":1,"oy":1,"x":9,"y":9,"time":60000})");
    game.relay().say(MsgCode::ERROR_ALERT, R"({"alert":"SYSTEM_BUSY","alertType":2})");
    game.pass(1s);
    game.relay().grant(MsgCode::WORLD_ARMY_DP);
    EXPECT_TRUE(game.shows("bg/Button_Battle")) << "another's march is no answer to this order";
    leave();
    game.pass(30s);
    choose(beside(2), "Button_speedUp");
    EXPECT_FALSE(game.shows("Button_Eexplore")); // its carriage is taken
    game.tapThrough({"reflash_btn", "btn_ok"});
    EXPECT_TRUE(march().isBoosted);
    choose(beside(2), "Button_speedCallback");
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(march().status, EXPED_STATE_BACKHOME);
    EXPECT_FALSE(march().load.empty());
}

TEST_F(Expeditions, ANeighbourIsScoutedAndAttackedOnceTheShieldIsGivenUpAndHisRaidIsSurvived)
{
    begin("neighbours 1; soldiers 107 400; shield 1h");
    const realm::Player neighbour = realm::neighboursOf(game.world()).front();
    ASSERT_EQ(game.world().setUp(neighbour.id(), "shield 0s"), "");
    choose(realm::homeOf(neighbour), "Button_Battle");
    leave();
    game.tapThrough({"btn_cancel"});
    EXPECT_TRUE(realm::isShielded(game.lord()));
    game.tapThrough({"bg/Button_close"});

    choose(realm::homeOf(neighbour), "Button_Spy");
    game.tapThrough({"btn_ok"});
    choose(realm::homeOf(neighbour), "Button_Spy");
    game.pass(1min);
    EXPECT_EQ(realm::tally(game.lord(), "spyPlayer"), 1);

    game.setUp("raid");
    EXPECT_EQ(gameMap().lasting<WarningsPart>().warningList.size(), 1U);
    game.pass(3min);
    EXPECT_TRUE(gameMap().lasting<WarningsPart>().warningList.empty());
    EXPECT_EQ(realm::tally(game.lord(), "pvpDefVic"), 1);

    choose(realm::homeOf(neighbour), "Button_Battle");
    leave();
    EXPECT_TRUE(game.says(tr("FORTLAYER_NEWADDDESC27")));
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(march().against, neighbour.id());
}

TEST_F(Expeditions, WhoSendsFewerThanTheLandsGuardsIsAskedFirst)
{
    begin("soldiers 110 9");
    const Tile land = realm::freeLandBeside(game.lord()).front();
    ASSERT_FALSE(game.world().transact([&] { realm::endEvent(game.world(), {land}); }));
    choose(land, "Button_Battle");
    leave();
    EXPECT_TRUE(game.says(tr("ARMY_ENEMY_STRONG")));
    game.tapThrough({"btn_ok"});
    game.pass(20s);
    EXPECT_EQ(game.user().home.lansize, 1);
}

TEST_F(Expeditions, RowsKeepTheLimitAndWhoStaysAtHomeOrGoesAlongDoesSoAfterARestart)
{
    begin("soldiers 101 600; soldiers 201 100; event 601 2; give 1192 1");
    choose(beside(2), "Button_Eexplore");
    EXPECT_EQ(game.text("Text_TroopsNum"), "500/500");
    game.tap("Button_Add");
    game.pass(300ms);
    EXPECT_TRUE(game.says(tr("TID_THAN_MAX_SOLDIER")));
    game.drag("Slider_Soldier", {200, 0});
    EXPECT_EQ(game.text("Text_TroopsNum"), "500/500");
    game.tapThrough({"Button_Reduce", "animalCheckBox"});
    EXPECT_EQ(game.text("Text_TroopsNum"), "499/500") << "a pet changes no numbers";
    game.tapThrough({"Button_Army_Quick"});
    leave();
    EXPECT_TRUE(game.says(tr("TID_PLEASE_SELECT_TROOP")));
    game.tapThrough({"Panel_ArmySelect", "bg/Button_close"});

    game.comeBack();
    toMap();
    choose(beside(2), "Button_Eexplore");
    leave();
    EXPECT_EQ(march().soldiers, (SoldierCounts{{RIDERS, 100}}));
    EXPECT_EQ(march().pet, ItemId(1192));
}

TEST_F(Expeditions, WhoFallsOrComesHomeMeanwhileIsNoLongerOrNowOffered)
{
    begin("soldiers 101 300; event 601 2");
    choose(beside(2), "Button_Eexplore");
    game.tapThrough({"Button_Reduce"});
    const std::string chosen = game.text("Text_TroopsNum");
    game.setUp("soldiers 201 100");
    EXPECT_EQ(game.text("Text_TroopsNum"), chosen);
    EXPECT_EQ(game.text("expedItem#1/Text_Num"), "0");

    game.setUp("soldiers none; soldiers 201 40");
    EXPECT_EQ(game.text("Text_TroopsNum"), "0/500");
    game.driver().hold("Slider_Soldier", [this] { game.setUp("soldiers none"); });
    EXPECT_TRUE(game.says(tr("ARMYVIEW_EMPTY")));
}

TEST_F(Expeditions, AnEmptyPresetLeadsToItsEditorAndASavedOneIsTaken)
{
    begin("soldiers 101 300; hero 102; event 601 2");
    choose(beside(2), "Button_Eexplore");
    game.tapThrough({"Button_formation_2/Button_formation"});
    EXPECT_TRUE(game.says(tr("ARMYVIEW_NO_ACTIVITY")));
    game.tapThrough({"Button_formation_1/Button_formation", "btn_ok", "btn_add", "Button_Battle",
                     "Button_formation_1/Button_formation"});
    leave();
    EXPECT_EQ(march().soldiers, (SoldierCounts{{MILITIA, 1}}));
    EXPECT_TRUE(march().heroes.empty());
}

TEST_F(Expeditions, WhatIsMissingIsToldAndLeadsToMore)
{
    begin("event 501 2; lands 1; diamonds 500");
    const Tile land = realm::landsOf(game.lord()).front();
    choose(beside(2), "Button_Eexplore");
    EXPECT_TRUE(game.says(tr("WORLD_TRAIN_ARMY")));
    game.tapThrough({"btn_ok"});

    game.setUp("soldiers 101 200");
    ASSERT_FALSE(game.world().transact([&] { realm::take(game.lord(), {{ENERGY, 95}}, Process::Spent); }));
    choose(beside(2), "Button_Eexplore");
    leave();
    const std::int64_t diamonds = game.user().wealth.diamond;
    const std::string price = game.text("Text_cost");
    game.tapThrough({"Button_buy"});
    EXPECT_EQ(numberText(diamonds - game.user().wealth.diamond), price);
    EXPECT_NE(game.text("Text_cost"), price);
    game.tapThrough({"Image_frameBg/Button_close"});
    EXPECT_EQ(game.text("Text_costShrength_num"), "10/55");
    leave();

    game.setUp("soldiers 101 200");
    choose(land, "Button_Station");
    game.tapThrough({"Button_goToUniversity"});
    EXPECT_TRUE(game.says("Captains"));
}

TEST_F(Expeditions, WhoLacksSoldiersOrASlotIsLedToThoseWhoAreStationed)
{
    begin("soldiers 101 100; event 601 9; lands 1");
    choose(realm::landsOf(game.lord()).front(), "Button_Station");
    leave();
    game.pass(30s);
    for (const std::string_view question : {"MAPOPTMENULAYER_TIPS_P6", "MAPOPTMENULAYER_TIPS_P7"}) {
        choose(beside(9), "Button_Eexplore");
        EXPECT_TRUE(game.says(tr(question))) << question;
        game.tapThrough({"btn_ok"});
        EXPECT_TRUE(openScreens().empty());
        EXPECT_TRUE(pWorldMap()->getWindowRect().contains(pWorldMap()->placeOf(march().target)));
        game.setUp("soldiers 101 100");
    }
}

TEST_F(Expeditions, TheNearestStartIsProposedAndAMoveKeepsTheRoomOfItsStronghold)
{
    begin("level 30; soldiers 101 9000; event 601 5");
    auto& strongholds = gameMap().lasting<BastionsPart>().bastionData;
    for (const auto& [id, tiles, count] : {std::tuple{1, 12, 40}, {2, 7, 4800}, {3, 6, 0}}) {
        BastionData& stronghold = strongholds[id];
        stronghold.name = concat("Hold ", id);
        stronghold.pos = beside(tiles);
        stronghold.lv = 1;
        stronghold.army = {{RIDERS, count}};
    }
    choose(beside(5), "Button_Eexplore");
    EXPECT_EQ(game.text("Strong_name"), "Hold 2");
    EXPECT_EQ(game.text("strong_distance"), "2.0");
    EXPECT_FALSE(game.says("Hold 3"));
    game.tapThrough({"Right_stor_cell", "Button_mobilize"});
    EXPECT_EQ(game.text("expedItem/Text_Num"), "9,000");
    game.tapThrough({"bg/Button_close"});

    showExpedLayer(
        {.ori = beside(0), .tag = beside(10), .status = EXPED_STATE_MOBILIZE, .stronghold = strongholds[2]});
    game.pass(1s);
    EXPECT_EQ(game.text("Strong_right/Strong_army"), "5,000/5,000");
    EXPECT_EQ(game.text("Text_MarchTime"), "00:00:32") << "48 s, and half as fast again";
    game.tapThrough({"Button_Add"});
    EXPECT_TRUE(game.says(tr("TID_MAX_STRONGHOLD")));
}

TEST_F(Expeditions, DiggersAreProposedTheLargestCountThatLoadAndStaminaCover)
{
    begin("soldiers 101 9");
    const Tile land = realm::freeLandBeside(game.lord()).front();
    game.session();
    startMarch(land, EXPED_STATE_ARCH);
    game.pass(1s);
    EXPECT_EQ(game.text("Text_costShrength_num"), "100/100");
    EXPECT_EQ(game.text("Panel_Num50/Text_overLoad"), "Load>600");
    game.tapThrough({"Panel_Num1/Button_time"});
    leave();
    EXPECT_EQ(march().amount, 1);
    EXPECT_EQ(march().soldiers, (SoldierCounts{{MILITIA, 1}}));
}

TEST_F(Expeditions, WhoWouldMissARallyIsAskedAndMayStay)
{
    game.setUp("shield 0s; soldiers 101 300; alliance Oaks");
    ConvergeStrong(beside(20), TEAM_ARMY_JOIN, TEAM_TYPE_CITY,
                   {.teamId = RallyId(9), .room = 120, .leaves = EndTime(game.stage().clock(), 30s)});
    game.tapThrough({"Button_mobilize", "Button_Add"});
    EXPECT_EQ(game.text("Text_TroopsNum"), "120/500");
    EXPECT_TRUE(game.says(tr("CN2_118")));
    leave();
    EXPECT_TRUE(game.says(tr("CN2_132")));
    game.tapThrough({"btn_cancel"});
    EXPECT_TRUE(game.shows("bg/Button_Battle"));
    game.relay().say(MsgCode::WORLD_TEAM_RELEASE, R"({"teamId":9})");
    game.pass(1s);
    EXPECT_FALSE(game.shows("bg/Button_Battle"));
}

TEST_F(Expeditions, AFleetSailsAtItsOwnSpeedWithItsShipAndWithoutPets)
{
    game.setUp("give 1191 1; hero 503; soldiers 101 300; event 201 2; march explore 2 -1 100");
    showExpedLayer(
        {.teamType = TEAM_TYPE_FLEET,
         .voyage = MarchPlan::Voyage{.distance = 100, .speed = 3, .ship = RAMS, .shipSpeed = 7, .room = 80}});
    game.tapThrough({"Panel_Icon5"});
    EXPECT_TRUE(game.says(tr("EXPEDITION_NO_PETS_AT_SEA")));
    EXPECT_EQ(game.text("expedItem/Text_Num"), "1");
    EXPECT_EQ(game.text("Text_TroopsNum"), "80/80");
    EXPECT_EQ(game.text("Text_MarchTime"), "00:00:34");
    EXPECT_EQ(game.text("Text_MspeedAdd"), "") << "a swift hero speeds up no ship";
    game.tapThrough({"Button_Army_Quick", "Button_Army_Equally"});
    EXPECT_EQ(game.text("Text_TroopsNum"), "80/80") << "though the only march is on its way";
}

TEST_F(Expeditions, EachKindOfPlanLeavesWithItsOwnRequest)
{
    const RallyTerms rally{.waitTime = 15, .teamId = RallyId(9), .room = 30};
    const std::tuple<MarchPlan, MsgCode, std::vector<const char*>> cases[] = {
        {{.status = STRONG_ARMY_RETURN},
         MsgCode::WORLD_ARMY_DP,
         {R"("status":73)", R"("servants":"102,104")"}},
        {{.status = TEAM_ARMY_JOIN, .teamType = TEAM_TYPE_FORT, .rally = rally},
         MsgCode::WORLD_ARMY_DP,
         {R"("num":30)", R"("teamId":9)", R"("teamType":6)"}},
        {{.status = GODGENERAL_BATTLE_MASS, .teamType = TEAM_TYPE_GOD_GENERAL},
         MsgCode::HERO_FIGHT_RALLY,
         {R"("servantIds":"102,104")"}},
        {{.status = 3,
          .teamType = TEAM_TYPE_FLEET,
          .voyage = MarchPlan::Voyage{.ncId = OceanWarId(5), .room = 70}},
         MsgCode::MSG_OCEAN_WAR_GOING,
         {R"("ncId":5)", R"("num":70)", R"("status":3)"}}};
    game.setUp("soldiers 101 100");
    for (const auto& [plan, code, parts] : cases) {
        expedition::Expedition planned(plan);
        planned.heroes = {HeroId(102), HeroId(), HeroId(), HeroId(104)};
        planned.autoSelectArmyByExpedType();
        const Request request = planned.request(false);
        EXPECT_EQ(request.code(), code);
        for (const char* part : parts)
            EXPECT_NE(request.content().find(part), std::string::npos) << part << " in " << request.content();
    }
}

} // namespace
