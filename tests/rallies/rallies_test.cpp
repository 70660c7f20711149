#include "net/codes.hpp"
#include "realm/rally/rallies.hpp"

#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/rallies.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/alliance.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

#include <gmock/gmock.h>

namespace {

constexpr ItemId HORN{73};

void toMap(Game& game)
{
    game.tapThrough({"battleBtn/Button_open"});
    game.wait("homeBtn/Button_open");
    game.pass(3s);
}

void choose(Game& game, Tile tile, std::string_view button)
{
    game.session();
    pWorldMap()->lookMapAt(tile);
    game.pass(1s);
    pWorldMap()->doClickEvent(tile);
    game.tapThrough({button});
}

realm::war::March marchOf(Game& game)
{
    return realm::war::marchesOf(game.lord()).at(0);
}

void skipTo(Game& game, Millis moment)
{
    game.setUp(concat("skip ", (moment - game.world().now()) / 1s + 1, 's'));
}

std::int64_t lastReport(Game& game)
{
    DbRows rows = game.world().db().query("SELECT max(report) FROM mail WHERE player = ?", game.lord().id());
    return rows.first()->integer(0);
}

TEST(RallyPlay, ALordCallsAlliesJoinOneIsSentHomeAndAllReadTheSameReport)
{
    Game ann("ally");
    Game bo(ann, "town");
    bo.setUp("alliance Oakwardens; shield 0s");
    ann.setUp("shield 0s; tech 23002 2");
    const std::vector<realm::Player> neighbours = realm::neighboursOf(ann.world());
    const realm::Player foe = *std::ranges::find_if(neighbours, [&ann](const realm::Player& lord) {
        return realm::war::areEnemies(ann.lord(), lord.id()) && !realm::isShielded(lord);
    });
    toMap(ann);
    choose(ann, realm::homeOf(foe), "Button_ArchBattle");
    ann.tapThrough({"Button_time#1"});
    const std::string forecast = ann.text("Text_MarchTime");
    ann.tapThrough({"bg/Button_Battle"});
    EXPECT_EQ(marchOf(ann).ends - marchOf(ann).begins, 15min);

    bo.visit(bo.plotOf(BUILDING_TYPE_TOWER));
    bo.tapThrough({"towerBtn", "Button_battle"});
    EXPECT_EQ(bo.text("con_name"), realm::nameOf(foe));
    bo.tapThrough({"Text_ours"});
    bo.tapThrough({"n_r_add_ash", "Button_mobilize"});
    const std::string promised = bo.text("Text_MarchTime");
    bo.tapThrough({"bg/Button_Battle"});
    EXPECT_EQ(formartSecTime(marchOf(bo).way), promised);
    bo.tapThrough({"btn_cancel"}); // he stays in his city

    ann.tapThrough({"Panel_troopLine/Button_Farter"});
    ann.setUp("skip 61s");
    ann.pass(1s);
    const std::vector<realm::war::March> members =
        realm::war::marchesOfRally(ann.world(), marchOf(ann).rally);
    ASSERT_EQ(members.size(), 4u);
    EXPECT_TRUE(ann.text("up_pople_num").starts_with("4/"));
    ann.tapThrough({"n_r_army_name#3", "Button_repatriate_army"});
    EXPECT_TRUE(bo.text("up_pople_num").starts_with("3/"));
    EXPECT_EQ(realm::war::findMarch(ann.world(), members[3].id).value_or(realm::war::March()).rally, 0);

    skipTo(ann, marchOf(ann).ends);
    EXPECT_EQ(formartSecTime(marchOf(ann).way), forecast);
    const std::vector<realm::war::March> gone = realm::war::marchesOfRally(ann.world(), marchOf(ann).rally);
    EXPECT_EQ(std::ranges::count(gone, members[3].lord, &realm::war::March::lord), 0);
    skipTo(ann, marchOf(ann).ends);
    ann.pass(1s);
    EXPECT_FALSE(bo.shows("up_team_name"));
    EXPECT_TRUE(bo.says(tr("ALLIANCECONVERGE_HINT")));
    EXPECT_FALSE(bo.session().user.get<AlliancePart>().allianceConvergeHint.any());
    EXPECT_NE(lastReport(ann), 0);
    EXPECT_EQ(ann.world().db().integer("SELECT count(*) FROM report JOIN report AS his USING (index2)"
                                       " WHERE report.id = ? AND his.id = ?",
                                       lastReport(ann), lastReport(bo)),
              1)
        << "the same troops, but each with his own spoils";
    bo.tapThrough({"Button_record"});
    EXPECT_EQ(bo.text("Next_attack_pople_num"), concat(gone.size()));
}

TEST(RallyPlay, WhoHasNoAllianceIsToldSoBeforeHeChoosesAnything)
{
    Game game("neighbours");
    toMap(game);
    game.session();
    callRally(realm::homeOf(realm::neighboursOf(game.world()).front()), TEAM_WAIT, TEAM_TYPE_CITY);
    game.pass(200ms);
    EXPECT_TRUE(game.says(tr("CN2_10182")));
    EXPECT_FALSE(game.shows("Button_time"));
}

TEST(RallyPlay, AReinforcementDefendsTheCityAndIsCalledBack)
{
    Game ann("ally");
    Game bo(ann, "town");
    bo.setUp("alliance Oakwardens");
    toMap(bo);
    choose(bo, realm::homeOf(ann.lord()), "Button_ArchDef");
    EXPECT_EQ(bo.text("Text_2"), "0/3,000");
    bo.tapThrough({"Button_confirm", "Button_mobilize", "bg/Button_Battle"});
    EXPECT_EQ(sumOf(marchOf(bo).soldiers), 3000);
    skipTo(bo, marchOf(bo).ends);

    ann.openOption(BUILDING_TYPE_TOWER, "war");
    ann.tapThrough({"Button_reinforce"});
    EXPECT_EQ(ann.text("relief_name"), bo.user().lord.name);
    ann.setUp("raid");
    skipTo(ann, realm::war::marchesAgainst(ann.lord()).at(0).ends);
    EXPECT_NE(lastReport(bo), 0);
    EXPECT_EQ(lastReport(bo), lastReport(ann));
    EXPECT_LT(sumOf(marchOf(bo).soldiers), 3000);
    EXPECT_THAT(ann.text("relief_army_num"), testing::HasSubstr(numberText(sumOf(marchOf(bo).soldiers))));

    bo.pass(3s);
    bo.session();
    closeScreens();
    choose(bo, realm::homeOf(ann.lord()), "Button_ArchInfo");
    bo.tapThrough({"Button_aid"});
    EXPECT_EQ(marchOf(bo).status, EXPED_STATE_BACKHOME);
    EXPECT_TRUE(ann.says(tr("TCN1_JHYHDGGRHSH")));
}

TEST(RallyPlay, TheEndOfAnotherRallyLeavesTheDetailOpenAndCountsSurviveALostConnection)
{
    Game game("ally");
    game.setUp("rally ally; rally foe");
    game.killRealm();
    game.startRealm();
    game.comeBack();
    EXPECT_EQ(ownAlliance().allianceConvergeHint.attack, 1);
    EXPECT_EQ(ownAlliance().allianceConvergeHint.defener, 1);
    openAllianceRallies();
    game.wait("Text_ours#1");
    EXPECT_FALSE(game.shows("Button_flag"));
    game.tapThrough({"Text_ours#1"});
    EXPECT_EQ(game.text("n_l_name"), game.user().lord.name);

    const std::int64_t allys = realm::rally::all(game.world()).front().id;
    const std::int64_t leader = realm::war::findMarch(game.world(), MarchId(allys))->lord;
    ASSERT_FALSE(game.world().act(leader, MsgCode::WORLD_TEAM_RELEASE, JsonWriter().member("teamId", allys)));
    game.pass(1s);
    EXPECT_TRUE(game.shows("up_team_name"));
    EXPECT_EQ(ownAlliance().allianceConvergeHint.attack, 0);

    game.relay().refuse(MsgCode::WORLD_TEAM_DETAIL);
    game.relay().say(MsgCode::WORLD_TEAM_RELEASE); // of whom, it doesn't say
    game.pass(1s);
    EXPECT_FALSE(game.shows("up_team_name"));

    game.relay().grant(MsgCode::WORLD_TEAM_DETAIL);
    game.setUp("rally");
    closeScreens(); // the alliance's would take it along
    openRallyDetail(RallyId(marchOf(game).rally));
    game.wait("Button_5");
    game.setUp("alliance-expelled");
    game.tapThrough({"btn_ok"});
    EXPECT_FALSE(game.shows("Button_5"));
}

TEST(RallyPlay, FortsOfTheCrossServerMapAndUnknownLegionsHaveNames)
{
    Game game("ally");
    game.relay().answer(MsgCode::WORLD_TEAM_INFO, MsgCode::WORLD_TEAM_INFO,
                        R"({"teamAttack":[{"teamId":1,"ConergeType":6,"ffrId":500050,"x":50,"y":50},
                                          {"teamId":2,"ConergeType":2,"centerId":99999,"name":"Reavers"}]})");
    openAllianceRallies();
    game.wait("Text_theirs#1");
    EXPECT_EQ(game.text("Text_theirs"), "Crown Keep");
    EXPECT_EQ(game.text("con_name#1"), "Reavers");
}

TEST(RallyPlay, TheTowersResearchTakesHornsFromItsShopAndGivesWhatItsRowSays)
{
    Game game("town");
    game.setUp("own 73 0; tech 22002 2");
    game.openOption(BUILDING_TYPE_TOWER, "war");
    game.tapThrough({"Text_title#1"});
    EXPECT_EQ(game.text("Text_curLv_num#2"), "0%");
    EXPECT_EQ(game.text("Text_nextLv_num#2"), "5%");
    game.tapThrough({"Panel_conditions/Button_more", "Button_buy", "btn_ok"});
    EXPECT_EQ(game.text("Text_hornNum"), "1");
    game.setUp("give 73 2");
    game.tapThrough({"hornShopView/close"});

    const std::string promised = game.text("Text_nextLv_num");
    const std::string price = game.text("optBtn_lvup_imm/Text_detail");
    const std::int64_t diamonds = game.user().wealth.diamond;
    game.tapThrough({"optBtn_lvup_imm", "btn_ok"});
    EXPECT_EQ(std::to_string(diamonds - game.user().wealth.diamond), price);
    EXPECT_EQ(owned(game.lord(), HORN), 0);
    EXPECT_EQ(promised, "48,000");
    EXPECT_EQ(realm::rally::capacityOf(game.lord(), RALLY_FLAG), 48000);
    EXPECT_EQ(game.text("Text_curLv_num"), promised);
}

} // namespace
