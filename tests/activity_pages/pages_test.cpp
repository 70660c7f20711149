#include "data/config/activities.hpp"
#include "data/config/currencies.hpp"
#include "data/player/items.hpp"
#include "engine/ui/widgets.hpp"
#include "game/open/activities.hpp"
#include "game/scenes.hpp"
#include "kit/exchange_list.hpp"
#include "model/activities.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "tests/play/game.hpp"

namespace {

void openPage(Game& game, ActivityId id)
{
    game.session();
    closeScreens();
    showPromotionView(id);
    game.wait("Text_heading");
    game.pass(500ms);
    EXPECT_EQ(game.text("Text_heading"), realmConfig()[id].name);
}

// The shows of what was won lie over the page.
void awaitShows(Game& game)
{
    game.pass(1s);
    game.wait("bg_frame/Button_close");
}

struct Claim
{
    std::string_view name;
    ActivityId id;
    std::string_view deed; // that earns it
    std::string_view button;
    ItemId item;
    std::int64_t count;
    std::string_view says; // afterwards
};

class PageWithAClaim : public testing::TestWithParam<Claim>
{};

TEST_P(PageWithAClaim, GivesOnceWhatADeedHasEarned)
{
    const Claim& claim = GetParam();
    Game game(NO_PRESET);
    game.setUp(concat("diamonds 1000; open ", claim.id.number()));
    const std::int64_t before = realm::owned(game.lord(), claim.item);
    if (!claim.deed.empty()) {
        openPage(game, claim.id);
        static_cast<void>(game.driver().tap(claim.button));
        game.pass(1s);
        EXPECT_EQ(realm::owned(game.lord(), claim.item), before);
        game.setUp(claim.deed);
    }
    openPage(game, claim.id);
    game.tap(claim.button);
    static_cast<void>(game.driver().tap(claim.button));
    awaitShows(game);

    EXPECT_EQ(realm::owned(game.lord(), claim.item) - before, claim.count);
    EXPECT_TRUE(game.says(claim.says)) << game.text("Panel_right");
    EXPECT_FALSE(getTipsMarkState(ActivityGroup::Centre, claim.id));
    game.comeBack();
    game.session();
    EXPECT_FALSE(getTipsMarkState(ActivityGroup::Centre, claim.id));
}

const Claim CLAIMS[]{
    {"FirstPurchase", ACTIVITY_ID_FIRST, "did purchased", "Button_buy", ItemId(2019), 3, "Collected"},
    {"SevenDays", ACTIVITY_ID_SEVENTHLOGIN, "", "Button_getReward", ItemId(1102), 5, "Collected"},
    {"SignIn", ACTIVITY_ID_SIGNIN, "", "day_1/Button_item", ItemId(1202), 2, "Day 1 of 28"},
    {"Newcomer", ACTIVITY_ID_NEWCOMER, "", "Button_buy", DIAMOND_GET, -200, "Purchased"},
    {"Feast", ACTIVITY_ID_FRESHMEAT, "", "Button_eat", ENERGY, 20, "Starts in"},
    {"Cake", ACTIVITY_ID_NEWFRESHMEAT, "", "Button_eat", ENERGY, 15, "Left: 2"},
    {"Plunder", ACTIVITY_ID_PLUNDER, "did pillage 10001 9001", "Button_getReward", ItemId(1143), 2,
     "Collected"},
    {"Caravans", ACTIVITY_ID_NEW_PLUNDER, "did carriageCollect 5001 9002", "Button_getReward", ItemId(1181),
     1, "Collected"},
    {"Parade", ACTIVITY_ID_NATIONALDAY, "did tradeArmy 150 101", "gift_3112/Button_charge", ItemId(3112), 1,
     "Soldiers' gift"},
    {"Tasks", ACTIVITY_CHRISTMAS_TASK, "did taxation 5", "Button_getReward", ItemId(3101), 4, "Collected"},
};
INSTANTIATE_TEST_SUITE_P(, PageWithAClaim, testing::ValuesIn(CLAIMS),
                         [](const auto& test) { return std::string(test.param.name); });

TEST(ActivityPages, WhoCannotPayIsLedToTheShop)
{
    for (const ActivityId id : {ACTIVITY_ID_FIRST, ACTIVITY_ID_NEWCOMER}) {
        Game game(NO_PRESET);
        game.setUp("open 4; diamonds 199");
        openPage(game, id);
        game.tapThrough({"Button_buy"});
        EXPECT_FALSE(game.driver().find("promotionView"));
        EXPECT_TRUE(game.driver().find("packageShopView"));
        EXPECT_EQ(game.user().wealth.diamond, 199);
    }
}

TEST(ActivityPages, AnExchangeIsOfferedAsOftenAsBagAndLimitAllow)
{
    Game game(NO_PRESET);
    game.setUp("open 49");
    openPage(game, ACTIVITY_CHRISTMAS_CONVERT);
    game.tapThrough({"Button_get#1"});
    EXPECT_TRUE(game.says("You don't have the items for this"));

    game.setUp("give 3102 7; give 3103 9"); // for three of the second row, which has two
    const ItemsPart& bag = game.user().get<ItemsPart>();
    const ItemAmounts price{{ItemId(3103), 1}, {ItemId(3102), 2}, {ItemId(3101), 0}};
    EXPECT_EQ(mostExchanges({.use = price, .reward = {}, .left = 5}, bag), 3);
    game.tapThrough({"Button_get#1", "btn_add"});
    EXPECT_EQ(game.driver().tap("btn_add"), "btn_add is disabled");
    game.tapThrough({"btn_ok"});
    awaitShows(game);
    EXPECT_EQ(bag.countOf(ItemId(1106)), 2);
    EXPECT_EQ(game.text("Text_plunderNum#1"), "Exchanges left: 0/2");
    EXPECT_TRUE(game.says("3/2"));
}

TEST(ActivityPages, ThePointsShopCountsDownPointsAndLimit)
{
    Game game(NO_PRESET);
    game.setUp("open 61; give 9010 130");
    game.relay().edit(MsgCode::ACTIVITY_UPDATE_DETAIL, [](const Json& c) { // as some servers tell it
        return changed(c, "activityId", std::optional<int>());
    });
    game.tapThrough({"DoubleActivityBtn/Button_open", "activity_61", "ware_1525", "btn_add"});
    EXPECT_EQ(game.driver().tap("btn_add"), "btn_add is disabled");
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.text("Text_figure"), "Points: 10");
    EXPECT_EQ(game.text("ware_1525/Text_limitNum"), "Left: 3");
    EXPECT_EQ(game.user().get<ItemsPart>().countOf(ItemId(1525)), 2);
}

TEST(ActivityPages, ACodeIsSentAndItsBoxEmptied)
{
    Game game(NO_PRESET);
    game.setUp("open 17");
    openPage(game, ACTIVITY_ID_GIFT_EXCHANGE);
    game.tapThrough({"Button_exchange"});
    EXPECT_TRUE(game.says("Enter a code first"));
    game.type("msgEb", "welcome");
    game.tapThrough({"Button_exchange"});
    awaitShows(game);
    EXPECT_EQ(game.user().get<ItemsPart>().countOf(ItemId(1301)), 1);
    game.tapThrough({"Button_exchange"});
    EXPECT_TRUE(game.says("Enter a code first"));
}

TEST(ActivityPages, TheFairOpensUnderThePlayersEyesAndItsBarsFollowHisDeeds)
{
    Game game(NO_PRESET);
    game.setUp("open 16; close 16; skip 86390s");
    openPage(game, ACTIVITY_ID_DAILY_HAPPY);
    EXPECT_EQ(game.driver().find("Panel_preview")->children().size(), 4U);
    game.setUp("skip 10s; did dailyBuilding 3");
    game.waitUntil([&] { return game.says("Points: 30"); });
    EXPECT_FLOAT_EQ(dynamic_cast<Bar*>(game.driver().find("LoadingBar_progress"))->percent(), 62.5f);
}

TEST(ActivityPages, TheBossesShowTheirPrizesAndTheWayToTheDemon)
{
    Game game(NO_PRESET);
    game.setUp("open 15; button 3");
    openPage(game, ACTIVITY_ID_FESTIVAL);
    EXPECT_TRUE(game.text("Panel_head/Text_time").starts_with("Open now "));
    openPage(game, ACTIVITY_ID_BOSS);
    game.tapThrough({"Button_reward"});
    EXPECT_EQ(game.text("Text_range#3"), "11-100");
    game.tapThrough({"crossServerrewards/Button_close"});

    game.setUp("open 59");
    openPage(game, ACTIVITY_ID_MUMBO);
    EXPECT_EQ(game.text("Text_state"), "On now");
    game.tapThrough({"Button_goto", "btn_ok"});
    game.wait("homeBtn/Button_open");
    EXPECT_EQ(currentGameState(), GameState::GAME_STATE_WORLDMAP);
    EXPECT_FALSE(game.driver().find("promotionView"));
}

TEST(ActivityPages, TheFirstAllianceWithAFortStandsInTheMiddle)
{
    Game game(NO_PRESET);
    game.setUp("open 32; alliance Larks; alliance-forts 1");
    openPage(game, ACTIVITY_ID_BATTLE_FOR_FORTRESS);
    EXPECT_EQ(game.text("place_1/Text_alliancename"), "Larks");
    EXPECT_EQ(game.text("Text_rewardInfo#1"), "Rewards: First");
    EXPECT_TRUE(game.says("Deputy leader"));
}

} // namespace
