// Taking, holding and giving up forts, and the overview of them all.
#include "data/map/floor.hpp"
#include "data/map/terrain.hpp"
#include "data/texts.hpp"
#include "engine/ui/text_input.hpp"
#include "forts/chart.hpp"
#include "game/notice_text.hpp"
#include "game/open/mail.hpp"
#include "kit/rich_markup.hpp"
#include "model/chat.hpp"
#include "model/fort_heroes.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/forts/forts.hpp"
#include "realm/war/orders.hpp"
#include "rules/marches.hpp"

#include "tests/forts/fort_game.hpp"

#include <gmock/gmock.h>

namespace {

using testing::AllOf;
using testing::HasSubstr;

constexpr Tile FORT{150, 750};
constexpr FortId FORT_ID{1500750};
constexpr SoldierId IRONCLADS{2110};
constexpr std::string_view WARLORD = "level 30; soldiers 110 12000; alliance Stonehearth";

realm::forts::Fort fortIn(Game& game)
{
    return realm::forts::fortOf(game.world(), realmConfig()[FORT_ID]);
}

// The refusal, if there is one.
std::string march(Game& game, MarchStatus status, Tile tile, std::int64_t soldiers)
{
    return std::string(realm::war::order(game.lord(), status, tile, {{IRONCLADS, soldiers}})
                           .value_or(realm::Refusal{""})
                           .alert);
}

TEST(Forts, AnAllianceTakesOneAndItsMembersNumbersRise)
{
    Game game(NO_PRESET);
    game.setUp(WARLORD);
    goToMap(game);
    const auto& [property, bonus] = realmConfig()[FORT_ID].ext.front();
    const double before = propertyOf(game.user().lord.propertyValue, property);
    openMenuOf(game, FORT);
    game.tapThrough({"Button_Battle_Fort", "bg/Button_Battle"});
    game.setUp("skip 20m");

    EXPECT_NEAR(propertyOf(game.user().lord.propertyValue, property), before + bonus, 1e-9);
    const FortData& fort = gameMap().get<FortsPart>().fortDatas.at(FORT_ID);
    ASSERT_TRUE(fort.famdata);
    EXPECT_TRUE(fort.famdata->mine);
    EXPECT_EQ(fort.oType, FORT_PROTECTED);
    EXPECT_TRUE(fort.firstOccupy);
    EXPECT_EQ(std::ranges::count_if(gameMap().lasting<RoadsPart>().lineSegmentDatas,
                                    [](const auto& road) { return road.second.connected; }),
              4);
    openMailReports();
    game.pass(1s);
    EXPECT_THAT(game.text("Table_reports"), AllOf(HasSubstr("Occupied"), HasSubstr("Durability -")));
}

TEST(Forts, WhoLooksOnSeesItsProtectionEndItsNewCastellanAndTheNextWallFall)
{
    Game game(NO_PRESET);
    game.setUp(concat(WARLORD, "; fort-breach 1500750"));
    ASSERT_EQ(march(game, EXPED_STATE_OCC, FORT, 10000), "");
    game.setUp("skip 20m");
    goToMap(game);
    openMenuOf(game, FORT);
    const FortData& fort = gameMap().get<FortsPart>().fortDatas.at(FORT_ID);
    EXPECT_EQ(fort.oType, FORT_PROTECTED);
    ASSERT_FALSE(
        game.world().act(game.lord().id(), MsgCode::ALLIANCEFORTINFO_SEND,
                         JsonWriter().member("defId", FORT_ID).member("appointUid", game.lord().id())));
    game.pass(1s);
    EXPECT_EQ(fort.appointName, game.user().lord.name);
    game.setUp("skip 2h");
    EXPECT_EQ(fort.oType, FORT_OCCUPIED);

    const auto wall = [] { return gameMap().get<MapFloor>().at({250, 728}); };
    EXPECT_EQ(wall(), FLOOR_WALL_ALONG_Y);
    game.setUp("skip 1d");
    EXPECT_NE(wall(), FLOOR_WALL_ALONG_Y);
}

TEST(Forts, TheRoadsCloseForWhoLeavesTheAlliance)
{
    Game game("ally");
    game.setUp("fort 1500750 own");
    goToMap(game);
    const auto paved = [] {
        return std::ranges::count_if(gameMap().lasting<RoadsPart>().lineSegmentDatas,
                                     [](const auto& road) { return road.second.connected; });
    };
    EXPECT_EQ(paved(), 4);
    game.setUp("alliance-expelled");
    EXPECT_EQ(paved(), 0);
}

TEST(Forts, GuardsThatHaveFallenAreMissingForAnHour)
{
    Game game(NO_PRESET);
    game.setUp(WARLORD);
    ASSERT_EQ(march(game, EXPED_STATE_OCC, FORT, 1100), "");
    game.setUp("skip 20m");
    EXPECT_EQ(fortIn(game).stateAt(game.world().now()), FORT_CONTESTED);
    EXPECT_LT(fortIn(game).waves, 3);
    EXPECT_GT(realm::forts::weakeningOf(game.world(), 2), 0) << "its whole ring is weaker";
    EXPECT_EQ(fortIn(game).holder, 0);
    game.setUp("skip 1h");
    EXPECT_EQ(fortIn(game).stateAt(game.world().now()), FORT_NORMAL);
    EXPECT_EQ(fortIn(game).waves, 3);
    EXPECT_EQ(realm::forts::weakeningOf(game.world(), 2), 0);
    EXPECT_EQ(fortIn(game).defense, realmConfig()[FORT_ID].defense);
}

TEST(Forts, WhatCanNotBeAttackedIsRefused)
{
    Game game(NO_PRESET);
    game.setUp("level 30; soldiers 110 12000");
    EXPECT_EQ(march(game, EXPED_STATE_OCC, FORT, 10), "NOT_HAVE_FAMILY");
    game.setUp("alliance Stonehearth");
    EXPECT_EQ(march(game, EXPED_STATE_OCC, {250, 800}, 10), "FORTRESS_RING_SHUT");
    EXPECT_EQ(march(game, EXPED_STATE_STATION, FORT, 10), "NOT_MINE_LAND");
    game.setUp("fort 1500750 own");
    EXPECT_EQ(march(game, EXPED_STATE_OCC, FORT, 10), "FORTRESS_FAMILY");
    EXPECT_EQ(march(game, EXPED_STATE_OCC, {150, 500}, 10), "FORTRESS_NO_ROOM");
}

class ContestedFort : public testing::Test
{
protected:
    void SetUp() override
    {
        holder_.setUp(concat(WARLORD, "; fort 1500750 own"));
        raider_.setUp("level 30; soldiers 110 12000; alliance Wolves");
    }

    Game holder_{NO_PRESET};
    Game raider_{holder_, NO_PRESET};
};

TEST_F(ContestedFort, IsDefendedByItsGarrisonWhichGoesHomeWhenItIsLost)
{
    ASSERT_EQ(march(holder_, EXPED_STATE_STATION, FORT, 1000), "");
    holder_.setUp("skip 20m; fort-breach 1500750");
    goToMap(holder_);
    openMenuOf(holder_, FORT);
    EXPECT_THAT(holder_.text("stationList"), HasSubstr(holder_.user().lord.name));

    ASSERT_EQ(march(raider_, EXPED_STATE_OCC, FORT, 50), "");
    raider_.setUp("skip 40m");
    EXPECT_EQ(fortIn(holder_).holder, realm::alliance::idOf(holder_.lord()));
    ASSERT_EQ(march(raider_, EXPED_STATE_OCC, FORT, 10000), "");
    raider_.setUp("skip 40m");
    EXPECT_EQ(fortIn(holder_).holder, realm::alliance::idOf(raider_.lord()));
    holder_.session();
    closeScreens();
    holder_.tapThrough({"guildBtn/Button_open", "Button_log"});
    EXPECT_THAT(holder_.text("body"), HasSubstr("who came with  | 10,000"));
    EXPECT_TRUE(realm::war::marchesOf(holder_.lord()).empty());
    EXPECT_EQ(march(holder_, EXPED_STATE_OCC, FORT, 10), "FORTRESS_PROTECTED");
}

TEST_F(ContestedFort, IsToldOfToEverybody)
{
    ASSERT_EQ(march(raider_, EXPED_STATE_OCC, FORT, 50), "");
    raider_.setUp("skip 40m");
    holder_.pass(1s);
    const MsgData& news = holder_.session().user.get<ChatPart>()[ChatChannel::System].lines.back();
    EXPECT_EQ(plainText(getNoticeWithCfg(news.noticeId, news.content)),
              concat("Wolves and Stonehearth fight for ", realmConfig()[FORT_ID].name, '.'));
}

TEST(Forts, StrongNeighboursTakeOneThatNobodyHolds)
{
    Game game("ally");
    game.setUp("fort 1500750 own; shield 9d; siege; skip 2h");
    int held = 0;
    for (const FortRow& row : realmConfig().all<FortRow>())
        held += realm::forts::fortOf(game.world(), row).holder != 0;
    EXPECT_GE(held, 2);
    EXPECT_EQ(fortIn(game).holder, realm::alliance::idOf(game.lord()));
}

TEST(Forts, ARallyTakesOne)
{
    Game game("ally");
    game.setUp("level 30; soldiers 110 12000; shield 9d; fort-breach 1500750");
    ASSERT_EQ(realm::war::order(game.lord(), TEAM_WAIT, FORT, {{IRONCLADS, 500}}, 0, {.wait = 5min}),
              std::nullopt);
    game.setUp("skip 50m");
    EXPECT_EQ(fortIn(game).holder, realm::alliance::idOf(game.lord()));
    EXPECT_TRUE(realm::war::marchesOf(game.lord()).empty());
}

TEST(Forts, GivingUpAsksTakesItsTimeAndCanBeCalledOff)
{
    Game game(NO_PRESET);
    game.setUp(concat(WARLORD, "; fort 1500750 own"));
    goToMap(game);
    openMenuOf(game, FORT);
    game.tapThrough({"Button_GiveUp_Fortress", "btn_ok"});
    openMenuOf(game, FORT);
    game.tapThrough({"Button_GiveUpCancel_Fortress"});
    game.setUp("skip 1h");
    EXPECT_NE(fortIn(game).holder, 0);

    openMenuOf(game, FORT);
    game.tapThrough({"Button_GiveUp_Fortress", "btn_ok"});
    game.setUp("skip 29m");
    EXPECT_NE(fortIn(game).holder, 0);
    openMenuOf(game, FORT); // skipped time ends what he has in view
    game.setUp("skip 2m");
    EXPECT_EQ(fortIn(game).holder, 0);
    EXPECT_FALSE(gameMap().get<FortsPart>().fortDatas.at(FORT_ID).famdata);
}

TEST(Forts, TheMenuScrollsThroughATrialsRanksAboveTheOwnRow)
{
    Game game(NO_PRESET);
    game.setUp(concat(WARLORD, "; fort 1500750 own"));
    goToMap(game);
    openMenuOf(game, FORT);
    game.world()
        .transact([&] {
            const auto rank = [](int place) {
                return JsonWriter()
                    .member("rk", place)
                    .member("nm", concat("Rival ", place))
                    .member("ht", 1200);
            };
            std::vector<JsonWriter> others;
            for (int place = 1; place <= 8; ++place)
                others.push_back(rank(place));
            game.lord().send(MsgCode::WORLD_FORT_HERO_RANK,
                             JsonWriter()
                                 .member("id", 71)
                                 .member("tm", 90000)
                                 .member("hp", realmConfig()[GodGeneralId(71)].hp * 2 / 3 + 1)
                                 .member("list", others)
                                 .member("mrk", rank(9)));
        })
        .reset();
    game.pass(1s);
    pWorldMap()->doClickEvent(FORT, true);
    game.pass(1500ms);
    EXPECT_THAT(game.text("info"),
                testing::AllOf(HasSubstr("Elwen"), HasSubstr("66.67%"), HasSubstr("Rival 1"), HasSubstr("Me"),
                               testing::Not(HasSubstr("Rival 8")), testing::Not(HasSubstr("Rival 9"))));
    game.drag("Table_lines", {0, 90});
    EXPECT_THAT(game.text("info"), HasSubstr("Rival 8"));
}

TEST(Forts, TheTrialOfTheChosenFortBeginsWhenItsWaitIsLifted)
{
    Game game(NO_PRESET);
    game.setUp(concat(WARLORD, "; trial 1500750"));
    goToMap(game);
    openMenuOf(game, FORT);
    ASSERT_FALSE(game.world().transact([&] { game.lord().send(MsgCode::WORLD_FORT_CLEAR_TIME); }));
    game.wait("bg/Button_Battle");
}

TEST(Forts, APastRankKeepsANameWithCommasWhole)
{
    Game game(NO_PRESET);
    const JsonWriter told =
        JsonWriter().member("dt", std::vector<std::string>{"7,Ann, the Bold,12,900,30", "8,Bo"});
    ASSERT_FALSE(
        game.world().transact([&] { game.lord().send(MsgCode::WORLD_FORT_HERO_HOSTORY_GENERAL, told); }));
    game.pass(1s);
    const auto& ranks = game.user().get<FortHeroesPart>().fortheroHistoryRankList.RankList;
    ASSERT_EQ(ranks.size(), 2);
    EXPECT_EQ(ranks[0].name, "Ann, the Bold");
    EXPECT_EQ(ranks[0].Integal, "30");
    EXPECT_EQ(ranks[1].Ranking, 2);
    EXPECT_EQ(ranks[1].level, "");
}

TEST(FortOverview, TheChartsPointsAndTheTilesAgree)
{
    const Game game(NO_PRESET); // the chart is of the map that the player is on
    for (const Tile tile : {Tile{0, 0}, Tile{1200, 0}, Tile{0, 1200}, Tile{1200, 1200}, Tile{853, 407}})
        EXPECT_EQ(forts::getfortPoint(forts::getMapPoint(tile)), tile);
    EXPECT_FALSE(forts::getfortPoint({30, 490})); // a free corner
}

TEST(FortOverview, AFortOfTheListIsToldOfAndJumpedTo)
{
    Game game(NO_PRESET);
    game.setUp("alliance Stonehearth; fort 1500750 own");
    goToMap(game);
    game.tapThrough({"fortBtn/Button_open", "fort_cell_color_1/Button_slot"});
    EXPECT_THAT(game.text("fortress_name"), testing::MatchesRegex(R"(\[.+\]Harrowgate)"));
    EXPECT_THAT(game.text("eventInfo"),
                testing::AllOf(HasSubstr("Stonehearth"), HasSubstr("Solmar"), HasSubstr("No castellan"),
                               HasSubstr("Food output: +3%")));
    game.tapThrough({"fort_Button_skip"});
    EXPECT_EQ(pWorldMap()->centre(), (Tile{150, 750}));
    EXPECT_FALSE(game.shows("fort_Button_skip"));

    game.setUp("fort 1500750 none");
    for (const bool isFresh : {true, false}) {
        game.tapThrough({"fortBtn/Button_open", "fort_cell_color_1/Button_slot"});
        EXPECT_EQ(game.text("fortress_name") != "Harrowgate", isFresh);
        closeScreens();
        game.pass(20s);
    }
}

TEST(FortOverview, ItsLegendSaysWhatMostPlotsOfARingAre)
{
    Game game(NO_PRESET);
    std::array<std::vector<int>, LAST_RIM + 1> levels; // of the plots, by ring
    const Terrain& terrain = homeTerrain();
    for (int x = 0; x < terrain.grid().width(); ++x)
        for (int y = 0; y < terrain.grid().width(); ++y)
            if (const int floor = terrain.floor({x, y});
                floor >= FLOOR_FIRST_PLOT && floor <= FLOOR_LAST_PLOT)
                levels[std::size_t(ringOf({x, y}))].push_back(1 + (floor - FLOOR_FIRST_PLOT) % 10);
    goToMap(game);
    game.tapThrough({"fortBtn/Button_open", "Button_narmal"});
    for (int ring = 1; ring < LAST_RIM; ++ring) {
        std::vector<int>& sorted = levels[std::size_t(ring)];
        std::ranges::sort(sorted);
        EXPECT_EQ(game.text(concat("Text_map_ring_hint_", ring)),
                  tr("FORTWORLD_RESOURCE_LEVEL", sorted[sorted.size() / 4], sorted[sorted.size() * 3 / 4]));
    }
}

TEST(FortOverview, TypedAndTouchedPlacesStayOnTheMap)
{
    Game game(NO_PRESET);
    goToMap(game);
    game.tapThrough({"fortBtn/Button_open"});
    game.wait("Image_10");
    const auto& box = pWorldMap()->find<TextInput>("Image_10");
    for (const auto& [typed, shown] : {std::pair("0", "1"), {"1201", "1200"}, {"77", "77"}}) {
        box->begin();
        box->setText("");
        box->type(typed);
        EXPECT_EQ(box->text(), shown);
        box->setText("");
        box->end();
        EXPECT_EQ(box->text(), shown);
    }
    game.drag("Panel_Touch", {0, 100});
    EXPECT_NEAR(double(parseInt(box->text()).value_or(0)), 317, 12);
    game.tap("Image_10");
    for (const std::string_view number : {"123", "456"}) {
        game.driver().type(number);
        game.driver().key("Return");
    }
    EXPECT_EQ(pWorldMap()->centre(), (Tile{123, 456}));
}

} // namespace
