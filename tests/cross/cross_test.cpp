// The way to the cross-server map and back, with all that may go wrong on it, and the war's screens.
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "data/player/army.hpp"
#include "data/player/cross_bonus.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/open/activities.hpp"
#include "game/open/start.hpp"
#include "game/open/tasks.hpp"
#include "kit/time_text.hpp"
#include "model/alliance.hpp"
#include "model/cross_status.hpp"
#include "model/cross_war.hpp"
#include "net/activity_ids.hpp"
#include "net/msg/cross_server.hpp"
#include "realm/army/army.hpp"
#include "realm/cross/round.hpp"
#include "realm/map/homes.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/shield.hpp"
#include "realm/tickets.hpp"
#include "realm/war/orders.hpp"

#include "tests/forts/fort_game.hpp"
#include "tests/mail/samples.hpp"

#include <gmock/gmock.h>

namespace {

using enum GameState;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Tile OWN_THRONE{32, 68}, RIVAL_THRONE{32, 32}, KEEP{50, 50};

class CrossWar : public testing::Test
{
protected:
    CrossWar() { begin("town"); }
    explicit CrossWar(std::string_view preset) { begin(preset); }

    void begin(std::string_view preset)
    {
        game.enterCity(preset);
        game.setUp("open 57");
        settle();
        home = majorCityCrood();
    }

    void settle()
    {
        game.pass(2s);
        game.session();
        closeScreens();
    }
    void tapThrone()
    {
        settle();
        mainCity()->lookAt(cityMap().point("Cross_throne"));
        game.pass(2s);
        game.tap("Cross_throne");
        if (isAway())
            return;
        game.wait("btn_ok");
        game.tap("btn_ok");
    }
    void enter()
    {
        tapThrone();
        game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
        ASSERT_EQ(currentGameState(), GAME_STATE_WORLDMAP_NETBATTLE);
    }
    void awaitCity()
    {
        game.waitUntil([] { return mainCity() && mainCity()->opened(); }, 40s);
    }
    void expectAllAtHome()
    {
        game.pass(1s);
        EXPECT_FALSE(isAway());
        EXPECT_FALSE(isLinked());
        EXPECT_EQ(majorCityCrood(), home);
        EXPECT_THAT(realm::war::marchesOf(game.lord()), IsEmpty());
        EXPECT_EQ(sumOf(realm::army::at(game.lord(), realm::army::Place::Away)), 0);
        EXPECT_THAT(realm::landsOf(game.lord(), realm::CROSS_MAP), IsEmpty());
        EXPECT_FALSE(realm::isShielded(game.lord()));
    }

    // The realm ends a lord's cross connection when another one signs in for him.
    void cutCrossLink()
    {
        JsonWriter ticket;
        ASSERT_FALSE(
            game.world().transact([&] { ticket = realm::crossTicketFor(game.world(), game.lord().id()); }));
        const Json told = Json::parse(ticket.text()).value();
        const Request signIn = msg::NetBattlePlayerAuthMsg(told);
        intruder.connect("ws://127.0.0.1:4000/", [this, signIn](bool) { intruder.send(signIn); });
        game.pass(500ms);
        intruder.close();
    }

    // The refusal, if there is one; else the march has arrived.
    std::string march(MarchStatus status, Tile tile)
    {
        const auto refusal = realm::war::order(away(), status, tile, realm::war::detach(game.lord(), 1));
        if (!refusal)
            game.setUp(concat("skip ", realm::war::marchesOf(game.lord()).back().way / 1s + 1, 's'));
        return refusal ? std::string(refusal->alert) : "";
    }

    realm::Player away() { return game.lord().on(realm::Link::Cross); }
    bool isAway() { return game.user().get<CrossStatusPart>().isAway(); }
    bool isLinked() { return game.session().cross.state() == Connection::State::Connected; }

    Game game;
    Connection intruder{Server::Cross, game.stage().clock(), game.network(), {[](const Content&) {}, [] {}}};
    Tile home;
};

class CrossWarWithRivals : public CrossWar
{
protected:
    CrossWarWithRivals() : CrossWar("cross") {}
};

class CrossWarOfAKing : public CrossWar
{
protected:
    CrossWarOfAKing() : CrossWar("king") {}
};

TEST_F(CrossWarWithRivals, ALordTakesLandGoesHomeReturnsAndIsRewarded)
{
    const int landsAtHome = game.user().home.lansize;
    enter();
    const Tile city = realm::cityOf(away()), land = realm::freeLandBeside(away()).front();
    EXPECT_EQ(pWorldMap()->centre(), city);
    openMenuOf(game, land);
    game.tapThrough({"Button_Battle", "bg/Button_Battle"});
    game.setUp("skip 2m");
    game.pass(1s);
    EXPECT_EQ(game.user().get<CrossPlacePart>().lansize, 1);
    EXPECT_EQ(game.user().home.lansize, landsAtHome);

    settle();
    game.tapThrough({"homeBtn/Button_open"});
    awaitCity();
    EXPECT_TRUE(isAway() && isLinked());
    EXPECT_EQ(majorCityCrood(), home);
    EXPECT_TRUE(realm::isShielded(game.lord()));
    EXPECT_EQ(realm::war::order(game.lord(), EXPED_STATE_OCC, realm::freeLandBeside(game.lord()).front(),
                                realm::war::detach(game.lord(), 1))
                  ->alert,
              "CROSS_AWAY");

    enter();
    EXPECT_EQ(majorCityCrood(), city);
    EXPECT_EQ(getMapCellData(gameMap(), land)->occState, OCC_STATE_OWN);
    EXPECT_EQ(march(EXPED_STATE_STATION, land), "");
    jumpToPlace({home, MapKind::Home});
    game.pass(200ms);
    EXPECT_TRUE(game.says("This place lies on the map of your own server"));

    game.setUp("close 57");
    game.wait("Panel_Touch");
    EXPECT_THAT(game.text("Table_servers"), HasSubstr("[S2]Frostmere"));
    game.tapThrough({"Panel_Touch"});
    awaitCity();
    expectAllAtHome();
    settle();
    openTab(game, "Button_system");
    EXPECT_TRUE(game.says("The cross-server round is over"));
}

TEST_F(CrossWar, ALessonThatBeginsOnTheWayThereWaitsForTheCity)
{
    game.setUp("task 1008; tutorial 99");
    game.comeBack();
    tapThrone();
    game.setUp("task 1017");
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    ASSERT_TRUE(game.user().get<GuidePart>().isCurrentInGuideState);
    game.tapThrough({"homeBtn/Button_open"});
    game.wait("guideViewIndex/Panel_dialog");
}

TEST_F(CrossWarWithRivals, TheWayToATechnologyLeadsHome)
{
    enter();
    taskContinue("studyTech:college");
    awaitCity();
    game.wait("techSelectView");
}

TEST_F(CrossWarWithRivals, ARallyGuardsItsOwnThroneAndEndsWhenItsLordLeaves)
{
    game.setUp("techs 10; cross-join");
    const auto rally = [this] {
        return realm::war::order(away(), THRONE_TEAM_WAIT, OWN_THRONE, realm::war::detach(game.lord(), 0.1),
                                 0, {.wait = 5min});
    };
    ASSERT_FALSE(rally());
    game.setUp("skip 10m");
    EXPECT_EQ(realm::war::marchesOf(game.lord()).at(0).status, THRONE_DEFEND);

    ASSERT_FALSE(rally());
    game.session().send(msg::Cross_Sever_onExit());
    expectAllAtHome();
    EXPECT_THAT(realm::rally::all(game.world()), IsEmpty());
}

TEST_F(CrossWar, AWrongTicketOrADeadAddressLeavesThePlayerInHisCity)
{
    for (const int port : {4000, 9}) {
        tapThrone();
        receive(game, MsgCode::ACTIVITY_CROSS_APPLY_AUTH,
                concat(R"({"uid": 1, "time": 1, "sid": 1, "token": "x", "url": "127.0.0.1", "port": )", port,
                       '}'));
        game.pass(1s);
        EXPECT_TRUE(
            game.says(port == 9 ? tr("TID_LOGIN_HTTP_CONNECT_ERROR") : tr("REFUSAL_CROSS_WRONG_TICKET")));
        EXPECT_TRUE(mainCity());
        expectAllAtHome();
    }
    enter();
}

TEST_F(CrossWar, ALinkThatBreaksBehindTheCloudsLeadsBackToTheCity)
{
    tapThrone();
    game.waitUntil([this] { return !game.world().signedIn(realm::Link::Cross).empty(); });
    game.pass(100ms);
    cutCrossLink();
    game.pass(6s);
    awaitCity();
    expectAllAtHome();

    tapThrone();
    game.waitUntil([] { return currentGameState() == GAME_STATE_LOADING; });
    game.network().setSilent(true);
    game.waitUntil([] { return currentGameState() == GAME_STATE_CITY; }, 30s);
    EXPECT_FALSE(isLinked());
}

TEST_F(CrossWar, AfterALostLinkOrANewStartHeIsSignedInThereUnseen)
{
    enter();
    const Tile city = majorCityCrood();
    const auto expectToBeBack = [&] {
        awaitCity();
        game.pass(1s);
        EXPECT_TRUE(isAway() && isLinked());
        EXPECT_EQ(majorCityCrood(), home);
        enter();
        EXPECT_EQ(majorCityCrood(), city);
    };
    cutCrossLink();
    game.tapThrough({"btn_ok"});
    expectToBeBack();

    game.killRealm();
    game.startRealm();
    game.tapThrough({"btn_ok"});
    expectToBeBack();

    game.session();
    backToLogin();
    game.pass(2s);
    EXPECT_FALSE(isAway() || isLinked());
    EXPECT_THAT(game.world().signedIn(realm::Link::Cross), IsEmpty());
    game.comeBack();
    expectToBeBack();
}

TEST_F(CrossWar, ARoundThatEndsWhileHeIsOnTheHomeMapLeavesThatAlone)
{
    game.setUp("cross-join");
    goToMap(game);
    ASSERT_TRUE(isLinked());
    EXPECT_TRUE(getUserLordData()->isInCross);
    game.setUp("close 57");
    expectAllAtHome();
    EXPECT_EQ(getMapCellData(gameMap(), home)->pointType, POINT_CITY);
    EXPECT_FALSE(getUserLordData()->isInCross);
}

TEST_F(CrossWar, AMarchTakesTheTimeThatItsScreenPromisesWithTheServersSpeed)
{
    enter();
    game.setUp("cross-fort 320050 1");
    openMenuOf(game, KEEP);
    game.tapThrough({"Button_Battle_Fort"});
    game.wait("bg/Button_Battle");
    const std::string promised = game.text("bg/Button_Battle");
    game.tapThrough({"bg/Button_Battle"});
    EXPECT_THAT(promised, HasSubstr(formartSecTime(realm::war::marchesOf(game.lord()).at(0).way)));
}

TEST_F(CrossWar, AFortStrengthensMarchesThereAndNotAtHome)
{
    const auto limit = [this] { return game.user().get<ArmyPart>().maxTroopsNum; };
    game.setUp("soldiers 110 20000");
    const int atHome = limit();
    enter();
    for (int attack = 0; attack < 3 && realm::cross::bonusOf(away()).empty(); ++attack) {
        EXPECT_EQ(march(EXPED_STATE_OCC, KEEP), "");
        game.setUp("skip 10m");
    }
    EXPECT_EQ(march(EXPED_STATE_OCC, KEEP), "CROSS_OURS");
    EXPECT_NEAR(limit(), atHome * 1.1, 1);
    const auto send = [&](int count) {
        return realm::war::order(away(), EXPED_STATE_STATION, KEEP, {{SoldierId(2110), count}});
    };
    EXPECT_TRUE(send(limit() + 1));
    EXPECT_FALSE(send(limit()));

    settle();
    game.tapThrough({"fortBtn/Button_open", "fort_cell_name"});
    EXPECT_EQ(game.text("fortress_name"), "Crown Keep");
    game.type("Image_11", "150");
    EXPECT_EQ(game.text("Image_11"), "100");
    settle();
    game.tapThrough({"homeBtn/Button_open"});
    awaitCity();
    EXPECT_EQ(limit(), atHome);
    EXPECT_THAT(game.user().get<CrossBonusPart>().propertyValue_Server, IsEmpty());
}

TEST_F(CrossWarWithRivals, ARallyOnAThroneIsCalledWithoutAKind)
{
    enter();
    openMenuOf(game, RIVAL_THRONE);
    game.tapThrough({"Button_arch_throne", "Button_time", "bg/Button_Battle"});
    const std::vector<Json>& marches = game.relay().asked(MsgCode::WORLD_ARMY_DP);
    ASSERT_EQ(marches.size(), 1U);
    EXPECT_EQ(marches[0]["status"].toInt(), THRONE_TEAM_WAIT);
    EXPECT_EQ(marches[0]["teamType"].toInt(-1), 0);
}

TEST_F(CrossWarWithRivals, WhoseCityThereHasFallenLeavesByAThronesButton)
{
    enter();
    openMenuOf(game, OWN_THRONE);
    EXPECT_FALSE(game.shows("Button_throne"));
    game.setUp("cross-captive");
    openMenuOf(game, OWN_THRONE);
    game.tapThrough({"Button_throne"});
    awaitCity();
    expectAllAtHome();
    EXPECT_FALSE(isCaptured());
}

TEST_F(CrossWarOfAKing, WhoIsCrownedAtHomeMarksATargetForHisServer)
{
    enter();
    openMenuOf(game, RIVAL_THRONE);
    game.tapThrough({"Button_Sign_King"});
    EXPECT_TRUE(game.stage().scene().find<Node>("kingsMark"));
    game.session().send(msg::Cross_Sever_onExit());
    awaitCity();
    EXPECT_FALSE(game.user().get<CrossPlacePart>().markKingPos);
}

TEST_F(CrossWarWithRivals, WhoIsCrownedWhileHeIsThereMarksATargetToo)
{
    game.setUp("alliance-rank 1");
    enter();
    game.setUp("throne won; crown");
    openMenuOf(game, RIVAL_THRONE);
    game.tapThrough({"Button_Sign_King"});
    EXPECT_TRUE(game.stage().scene().find<Node>("kingsMark"));
}

TEST_F(CrossWar, ThronesOpenLateAndWhoLosesHisLeavesForGood)
{
    game.setUp("soldiers 110 20000");
    enter();
    EXPECT_EQ(march(THRONE_SINGLE_BATTLE, RIVAL_THRONE), "CROSS_THRONES_SHUT");
    game.setUp("skip 20m; cross-breach 2000");
    EXPECT_EQ(march(THRONE_SINGLE_BATTLE, RIVAL_THRONE), "");
    game.wait("Button_sure");
    EXPECT_EQ(game.text("Text_news"), "[S1]Cairnhold has taken the throne of [S2]Frostmere!");
    game.tapThrough({"Button_sure"});
    EXPECT_TRUE(isAway());
    game.setUp("skip 30m");

    openMenuOf(game, OWN_THRONE);
    EXPECT_THAT(game.text("info"), HasSubstr(game.user().lord.name + " (S1)"));
    EXPECT_FALSE(game.shows("Button_occupy"));
    game.tapThrough({"Button_Sign_King"});
    EXPECT_TRUE(game.says(tr("MAPOPTMENULAYER_TIPS_P8")));
    EXPECT_EQ(march(THRONE_SINGLE_BATTLE, OWN_THRONE), "");
    EXPECT_EQ(realm::war::marchesOf(game.lord()).back().status, THRONE_DEFEND);

    game.setUp("cross-fall 1 3000");
    game.tapThrough({"Button_Out"});
    awaitCity();
    expectAllAtHome();
    EXPECT_EQ(game.world().act(game.lord().id(), MsgCode::ACTIVITY_CROSS_APPLY_AUTH)->alert, "CROSS_OVER");

    // He still gets his prizes, and the records tell of it.
    game.setUp("close 57");
    EXPECT_EQ(game.lord()
                  .db()
                  .query("SELECT count(*) FROM mail WHERE content LIKE '%340_,%' AND items <> ''")
                  .first()
                  ->integer(0),
              2);
    settle();
    showPromotionView(ACTIVITY_ID_CROSSSERVER);
    game.tapThrough({"Button_rank"});
    EXPECT_THAT(game.text("Table_groups"), HasSubstr("(fallen to [S3]Thornvale)"));
    game.tapThrough({"Button_score"});
    EXPECT_THAT(game.text("Panel_ranks"), HasSubstr("S1 (Cairnhold)"));
}

TEST_F(CrossWar, ResultsAreReadOneAfterAnotherBeforeTheLordGoesHome)
{
    enter();
    for (int telling = 0; telling < 2; ++telling) // again after a lost connection
        receive(game, MsgCode::CROSS_THRONE_OCCUPY, R"({"mstShortName": "S3", "shortName": "S1", "win": 0})");
    receive(game, MsgCode::CROSS_THRONE_OCCUPY, R"({"mstShortName": "S1", "shortName": "S2", "win": 1})");
    std::vector<JsonWriter> servers;
    for (int id = 1; id <= 8; ++id)
        servers.push_back(
            JsonWriter().member("id", id).member("sn", concat('S', id)).member("nm", "Cairnhold"));
    receive(game, MsgCode::CROSS_THRONE_END, JsonWriter().member("list", servers).text());
    EXPECT_EQ(openScreens().size(), 1U);
    EXPECT_THAT(game.text("Text_news"), HasSubstr("[S3]"));
    game.tapThrough({"Button_Out"});
    EXPECT_THAT(game.text("Text_news"), HasSubstr("[S2]"));
    game.tapThrough({"Button_sure"});
    EXPECT_THAT(game.text("Table_servers"), HasSubstr("[S1]Cairnhold"));
    game.drag("Table_servers", {0, 250});
    game.pass(1s);
    EXPECT_THAT(game.text("Table_servers"), HasSubstr("[S8]Cairnhold"));
    EXPECT_EQ(currentGameState(), GAME_STATE_WORLDMAP_NETBATTLE);
    game.tapThrough({"Panel_Touch"});
    awaitCity();
}

TEST_F(CrossWar, TheThroneAtHomeShowsThereTooAndALettersSenderIsAskedOfItsOwnServer)
{
    enter();
    receive(game, MsgCode::WORLD_THRONE_MORALE, "{}");
    game.pass(1s);
    EXPECT_TRUE(game.shows("Panel_occupation"));

    settle();
    receive(game, MsgCode::ROLE_MAIL_INFO,
            concat(R"({"list": [{"uid": 1, "type": 1, "source": "Ann", "content": ["Hello"], "roleUid": )",
                   game.user().lord.uid.number(), "}]}"),
            Server::Cross);
    std::optional<Server> asked;
    const Scoped ears = game.session().messages.on(MsgCode::ROLE_VIEW_PLAYER_INFO,
                                                   [&asked](const Content& c) { asked = c.from(); });
    openTab(game, "Button_personal");
    game.tapThrough({"Button_pople_info"});
    EXPECT_EQ(asked, Server::Cross);
}

TEST_F(CrossWar, TheRoundsWindowSaysWhyNotAndLeadsIntoTheOpenRound)
{
    receive(game, MsgCode::CROSS_SEVER_PROMOTION_LIST, R"({"list": [{"id": 2, "status": 0, "time": 5000}]})");
    game.tapThrough({"Cross_one_enter"});
    EXPECT_TRUE(game.says(tr("KINGDOMVIEW_CROSS_TIPS_P1")));
    game.pass(5s);
    EXPECT_EQ(game.text("Cross_one_time"), tr("CROSS_ROUND_OVER"));
    game.relay().edit(MsgCode::CROSS_SEVER_REWARD, [](const Json& table) {
        return changed(table, "award", Json::parse(R"([{"bg":1,"ed":1,"rw":[[1104,5]]}])").value());
    });
    game.tapThrough({"Cross_one_reward_Button"});
    EXPECT_EQ(game.relay().asked(MsgCode::CROSS_SEVER_REWARD).size(), 1U);
    EXPECT_EQ(game.text("Table_ranges/Text_range"), "1") << "some servers write the rows as a list";
    game.tapThrough({"Button_total"});
    EXPECT_EQ(game.text("Table_ranges/Text_caption"), tr("CROSS_SERVER_TEXT_FLOOD"));

    settle();
    game.setUp("cross-rounds");
    game.tapThrough({"Cross_one_explian"});
    EXPECT_THAT(game.text("Text_des"), HasSubstr("first round"));
    game.tapThrough({"Panel_8", "Cross_one_enter", "btn_ok"});
    game.waitUntil([] { return currentGameState() == GAME_STATE_WORLDMAP_NETBATTLE; });
}

TEST_F(CrossWar, ALinkLostInTheCityIsTakenUpAgain)
{
    game.setUp("cross-join");
    game.pass(2s);
    ASSERT_TRUE(isLinked());
    cutCrossLink();
    game.pass(500ms);
    EXPECT_FALSE(isLinked());
    EXPECT_FALSE(game.says(tr("TID_LOGIN_HTTP_CONNECT_ERROR"))) << "he isn't there";
    game.pass(30s);
    EXPECT_TRUE(isAway() && isLinked());
}

TEST_F(CrossWar, NewsThatComeOnTheHomeMapWaitForTheCity)
{
    game.setUp("cross-join");
    goToMap(game);
    game.setUp("cross-fall 1 3000");
    game.pass(1s);
    EXPECT_FALSE(game.shows("Button_Out"));
    game.tapThrough({"homeBtn/Button_open"});
    awaitCity();
    game.tapThrough({"Button_Out"});
    expectAllAtHome();
}

TEST_F(CrossWarWithRivals, WhatThreatensInOneWorldDoesntShowInTheOther)
{
    game.setUp("techs 10; cross-join");
    ASSERT_FALSE(
        realm::war::order(away(), TEAM_WAIT, KEEP, realm::war::detach(game.lord(), 0.1), 0, {.wait = 5min}));
    game.setUp("cross-storm; cross-captive");
    game.pass(1s);
    EXPECT_FALSE(rallyHint().any() || isCaptured() || game.shows("Button_warning"));
    enter();
    game.pass(1s);
    EXPECT_TRUE(rallyHint().any() && isCaptured() && game.shows("Button_warning"));
}

TEST(CrossRecords, AnEmptyEntryEndsAGroupsResults)
{
    const auto ranks = readServerRanks(
        Json::parse(R"([{"data": "1000:A:7:0,2000:B:3:1000,,3000:C:1:0"}, {"data": "1000:A,"}])").value());
    ASSERT_EQ(ranks.size(), 2U);
    ASSERT_EQ(ranks[0].data.size(), 2U);
    EXPECT_EQ(ranks[0].data[1].fellTo, 1000);
    EXPECT_EQ(ranks[1].data.size(), 1U);
}

} // namespace
