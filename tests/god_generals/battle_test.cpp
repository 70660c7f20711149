// The god-generals' battle, from signing up to its rewards.
#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "game/open/activities.hpp"
#include "game/open/mail.hpp"
#include "model/god_battle.hpp"
#include "net/msg/activities.hpp"
#include "realm/god_generals/battle.hpp"
#include "realm/goods.hpp"
#include "realm/war/orders.hpp"

#include "tests/forts/fort_game.hpp"

#include <gmock/gmock.h>

namespace {

using realm::god_battle::current;
using testing::HasSubstr;

constexpr std::string_view WARLORD = "level 30; soldiers 110 9000; open 42";

void openBattlePage(Game& game)
{
    openMenuOf(game, current(game.world()).forts[0]);
    game.tapThrough({"Button_enter_Fortress", "Button_godGeneralBattle"});
}

std::string refusalOf(const std::optional<realm::Refusal>& refusal)
{
    return refusal ? std::string(refusal->alert) : "";
}

std::string signUp(Game& game, std::size_t side)
{
    return refusalOf(
        game.world().act(game.lord().id(), MsgCode::HERO_FIGHT_ADD,
                         JsonWriter().member("heroId", current(game.world()).row->sides[side].heroId)));
}

std::string march(Game& game, MarchStatus status, Tile tile, std::int64_t soldiers = 1000)
{
    return refusalOf(realm::war::order(game.lord(), status, tile, {{SoldierId(2110), soldiers}}));
}

TEST(GodBattle, ALordJoinsWatchesBothHostsMeetAndCollects)
{
    Game game("ally");
    game.setUp(WARLORD);
    goToMap(game);
    const GodFightRow& fight = *current(game.world()).row;
    const std::string own = concat("column_", fight.sides[0].heroId.number());
    const std::string other = concat("column_", fight.sides[1].heroId.number());
    openBattlePage(game);
    game.tapThrough({"Panel_left/Button_open", "btn_ok"});
    const Tile fort = current(game.world()).forts[0];
    EXPECT_TRUE(game.lord().db().has("SELECT 1 FROM mail WHERE player = ? AND content LIKE ?",
                                     game.lord().id(),
                                     concat("{\"id\":20,%\"", fort.x, "\",\"", fort.y, "\"%")))
        << "the call names the fort where the host gathers";
    EXPECT_FALSE(game.shows("Panel_right/Button_open"));
    game.tapThrough({"Panel_left/Button_open", "bg/Button_Battle"});
    game.setUp("skip 20m");
    game.tapThrough({"Panel_troopLine/Button_Farter"});
    EXPECT_THAT(game.text("ListView_content"), HasSubstr(game.user().lord.name));
    closeScreens();
    for (const GodGeneralHost& host : game.user().get<GodBattlePart>().hosts) {
        EXPECT_GE(host.list.size(), 2) << "neighbours fight on both sides";
        EXPECT_LE(host.list.size(), 5) << "and no more of them on the side that the lord has chosen";
    }

    game.setUp("god-battle");
    const auto gap = [&] {
        return (pWorldMap()->find(own)->position() - pWorldMap()->find(other)->position()).length();
    };
    const float whole = gap();
    game.pass(300ms);
    EXPECT_EQ(gap(), whole) << "a column falls in before it marches";
    game.pass(1s);
    EXPECT_LT(gap(), whole);
    EXPECT_FALSE(pWorldMap()->find(concat("name_", fight.sides[0].buildId.number()))->visible());
    game.pass(117s);
    EXPECT_NEAR(gap(), 180, 1);
    game.pass(4s);
    ASSERT_TRUE(current(game.world()).runs()) << "one round fells no god-general";
    EXPECT_TRUE(gameMap().get<MarchesPart>().heroFightTroopData.empty());
    EXPECT_TRUE(pWorldMap()->find(concat("name_", fight.sides[0].buildId.number()))->visible());
    EXPECT_LT(current(game.world()).hp[1], current(game.world()).hp[0]);

    openBattlePage(game);
    game.tapThrough({"Panel_left/Button_open"});
    EXPECT_TRUE(game.says("during the truce"));
    game.tapThrough({"Button_rank"});
    EXPECT_THAT(game.text("rank_onself_Btn"), HasSubstr(game.user().lord.name));
    game.session().send(msg::CheckActivity_Limit_Reward(12));
    game.wait("Activity_TongyongRewards");
    openBattlePage(game);
    game.tapThrough({"Button_reward", "Panel_tier/Button_getReward"});
    EXPECT_EQ(realm::owned(game.lord(), SACRED_EMBLEM), 10);
    EXPECT_NE(game.world().act(game.lord().id(), MsgCode::GOD_GENERAL_BATTLE_RECEIVE,
                               JsonWriter().member("defId", 1)),
              std::nullopt);

    closeScreens();
    const double attack = propertyOf(game.user().lord.propertyValue, "AtkBigType5");
    game.setUp("close 42");
    EXPECT_FALSE(game.user().get<GodBattlePart>().runs());
    EXPECT_EQ(pWorldMap()->find("fightIcon"), nullptr);
    EXPECT_GT(propertyOf(game.user().lord.propertyValue, "AtkBigType5"), attack);
    openBattlePage(game);
    EXPECT_EQ(game.text("Panel_left/Text_result"), "Victory");
    EXPECT_FALSE(game.shows("Panel_left/Button_open"));
}

TEST(GodBattle, EachStateRefusesWhatItMust)
{
    Game game(NO_PRESET);
    game.setUp("alliance Stonehearth; level 30; soldiers 110 9000");
    EXPECT_EQ(signUp(game, 0), "HERO_FIGHT_IS_END");
    game.setUp("open 42");
    const auto forts = current(game.world()).forts;
    EXPECT_EQ(march(game, GODGENERAL_BATTLE_MASS, forts[0]), "NOT_ZHICHI_HERO");
    EXPECT_EQ(march(game, EXPED_STATE_OCC, {150, 500}), "GOD_BATTLE_RUNS");
    EXPECT_EQ(signUp(game, 0), "");
    EXPECT_EQ(signUp(game, 1), "ACT_ALRDY");
    EXPECT_EQ(march(game, GODGENERAL_BATTLE_MASS, forts[1]), "NOT_ZHICHI_HERO");
    game.setUp("god-battle");
    EXPECT_EQ(march(game, GODGENERAL_BATTLE_MASS, forts[0]), "FIGHTING_NOT_TROOP");
    game.setUp("god-battle");
    EXPECT_EQ(march(game, GODGENERAL_BATTLE_MASS, forts[0]), "TRUCEING_NOT_TROOP");
    game.setUp("god-battle; god-battle; god-battle; god-battle");
    EXPECT_EQ(march(game, GODGENERAL_BATTLE_MASS, forts[0]), "");
    const auto claim = [&game] {
        return refusalOf(game.world().act(game.lord().id(), MsgCode::GOD_GENERAL_BATTLE_RECEIVE,
                                          JsonWriter().member("defId", 1)));
    };
    EXPECT_EQ(claim(), "GOD_BATTLE_MERIT_LOW");
    game.setUp("close 42");
    EXPECT_EQ(claim(), "ACTIVITY_TASK_REWAR_OVER");
    EXPECT_TRUE(game.lord().db().has("SELECT 1 FROM mail WHERE content LIKE '{\"id\":3104,%\"42\"%'"))
        << "what the last round has earned comes by mail";
}

TEST(GodBattle, ItGoesOnWithoutTheLordAndBringsHisArmyHome)
{
    Game game(NO_PRESET);
    game.setUp(concat("alliance Stonehearth; god-book 13; ", WARLORD));
    const realm::calendar::Run run = current(game.world()).run;
    ASSERT_EQ(signUp(game, 1), "");
    ASSERT_EQ(march(game, GODGENERAL_BATTLE_MASS, current(game.world()).forts[1]), "");
    game.comeBack(24h);
    const realm::god_battle::Battle past = realm::god_battle::battleOf(game.world(), run);
    const std::int64_t blows = past.hp[1] - past.hp[0];
    EXPECT_GT(blows, 1000 * realmConfig()[SoldierId(2110)].attack) << "the book makes his soldiers stronger";
    EXPECT_TRUE(realm::war::marchesOf(game.lord()).empty());
    openMailReports();
    game.pass(1s);
    EXPECT_THAT(game.text("Table_reports"), HasSubstr("Durability -" + numberText(blows)));
}

TEST(GodBattle, TheFirstAndTheLastBlowAreHonouredAndAFallEndsIt)
{
    Game game(NO_PRESET);
    game.setUp(concat("alliance Stonehearth; ", WARLORD, "; god-side 2"));
    const auto mails = [&game](int words) {
        return game.world()
            .db()
            .query("SELECT count(*) FROM mail WHERE json_valid(content) AND content ->> 'id' = ?", words)
            .first()
            ->integer(0);
    };
    const auto strike = [&game] {
        ASSERT_EQ(march(game, GODGENERAL_BATTLE_MASS, current(game.world()).forts[1]), "");
        game.setUp("god-battle; god-battle");
    };
    EXPECT_EQ(mails(20), 1);
    strike();
    EXPECT_EQ(mails(19), 1);
    EXPECT_EQ(mails(16), 0);

    game.world().db().run("UPDATE god_damage SET damage = damage + ?", current(game.world()).hp[0] - 1);
    game.setUp("god-battle; skip 12m");
    strike();
    EXPECT_FALSE(current(game.world()).runs());
    for (const int words : {14, 16, 17, 19})
        EXPECT_EQ(mails(words), 1) << words;
    closeScreens();
    game.waitUntil([&game] { return game.says("Host of Winter has felled Solmar"); }, 120s);
}

TEST(GodBattle, AMarchToItIsHurriedLikeOneAgainstALord)
{
    Game game(NO_PRESET);
    game.setUp(concat("give 9008 5000; alliance Stonehearth; ", WARLORD, "; god-side 2"));
    goToMap(game);
    ASSERT_EQ(march(game, GODGENERAL_BATTLE_MASS, current(game.world()).forts[1]), "");
    const realm::war::March before = realm::war::marchesOf(game.lord()).at(0);
    game.tapThrough({"Panel_troopLine/Button_Farter", "Button_use"});
    if (game.shows("btn_ok"))
        game.tapThrough({"btn_ok"});
    const Millis left = realm::war::marchesOf(game.lord()).at(0).ends - game.world().now();
    EXPECT_LT(left, before.way - 1min);
    EXPECT_LT(std::chrono::abs(findLine(gameMap(), before.id)->end.left(game.stage().clock()) - left), 2s);
}

TEST(GodBattle, ItsActivityNamesBothSidesAndCountsDown)
{
    Game game(NO_PRESET);
    game.setUp("open 42");
    game.session();
    showPromotionView(ACTIVITY_ID_FORTFIGHT);
    game.wait("Button_rule");
    EXPECT_EQ(game.text("Panel_heroA/Text_name"), "Solmar, the Noon King");
    EXPECT_EQ(game.text("Panel_heroB/Text_point"), "(250,600)");
    EXPECT_THAT(game.text("EventHeroFightLayer/Text_time"), HasSubstr("Ends in: 01:4"));
    game.tapThrough({"Button_reward"});
    EXPECT_THAT(game.text("Text_Notice"), HasSubstr("merit"));
}

} // namespace
