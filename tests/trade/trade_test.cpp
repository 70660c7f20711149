#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/player/deliveries.hpp"
#include "data/texts.hpp"
#include "kit/costs.hpp"
#include "kit/screen.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/war/marches.hpp"
#include "rules/trade.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

class Trade : public testing::Test
{
protected:
    Trade()
    {
        game.setUp("build center 6; build market 1; stock 100000; diamonds 1000");
        game.openOption(BUILDING_TYPE_MARKET, "goldTrade");
        game.wait("Button_trade");
    }
    std::int64_t owned(ItemId item) { return realm::owned(game.lord(), item); }
    std::int64_t number(std::string_view name)
    {
        std::string digits = game.text(name);
        std::erase(digits, ',');
        return parseInt(digits).value();
    }
    void awaitCaravan()
    {
        game.setUp("skip 30m");
        ASSERT_TRUE(realm::war::marchesOf(game.lord()).empty());
    }

    Game game{NO_PRESET};
};

TEST(TradeRates, NoCoinIsLostToFractions)
{
    EXPECT_EQ(tradeYield(1000, FOOD_GET, GOLD_GET, 115), 230);
    EXPECT_EQ(tradeYield(200, GOLD_GET, FOOD_GET, 120), 1200);
    EXPECT_EQ(tradeYield(500, STONE_GET, GOLD_GET, 100), 200);
}

TEST_F(Trade, ACaravanBringsWhatTheBoardPromisedAndItWaitsAtTheMarket)
{
    const std::int64_t food = owned(FOOD_GET), gold = owned(GOLD_GET);
    const std::int64_t given = number("Text_originPrice"), promised = number("Text_targetPrice");
    game.tapThrough({"Button_trade"});
    EXPECT_EQ(food - owned(FOOD_GET), given);
    EXPECT_EQ(number("Text_TradeNum"), 3);
    EXPECT_TRUE(game.shows("Text_timeLeft"));
    EXPECT_FALSE(game.shows("Button_trade#2"));
    EXPECT_EQ(queueNum(gameMap(), game.user().lord.uid), 0) << "it takes no slot";
    game.tapThrough({"reflash_btn"});
    EXPECT_TRUE(game.says(tr("MAPOPTMENULAYER_TIPS_P5")));

    awaitCaravan();
    EXPECT_EQ(owned(GOLD_GET), gold);
    game.comeBack();
    game.openOption(BUILDING_TYPE_MARKET, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    const std::int64_t left = owned(GOLD_GET);
    game.tapThrough({"marketBtn"});
    EXPECT_EQ(owned(GOLD_GET) - left, promised) << "also while the market is upgraded";
    game.comeBack();
    EXPECT_TRUE(game.user().get<DeliveriesPart>().tradingRes.empty());
}

TEST_F(Trade, WhoIsShortOfGoldHearsOfWhatWaitsAtTheMarket)
{
    const auto isToldOfMore = [this] {
        tellShortage({.gold = owned(GOLD_GET) + 1});
        game.pass(1s);
        const bool isTold = game.says("waiting to be collected");
        closeScreens();
        return isTold;
    };
    EXPECT_FALSE(isToldOfMore());
    game.openOption(BUILDING_TYPE_MARKET, "goldTrade");
    game.tapThrough({"Button_trade"});
    awaitCaravan();
    EXPECT_TRUE(isToldOfMore());
}

TEST_F(Trade, AnotherLordsCaravanDoesNotAnswerForTheOwn)
{
    game.relay().ignore(MsgCode::MSG_TRADING_EXCHANGE);
    game.tapThrough({"Button_trade"});
    for (const std::int64_t uid : {game.user().lord.uid.number() + 1, game.user().lord.uid.number()}) {
        EXPECT_FALSE(game.driver().find("tradeCaravan"));
        game.relay().say(MsgCode::WORLD_ARMY_DP, concat(R"({"id":5,"status":178,"uid":)", uid, '}'));
        game.pass(100ms);
    }
    EXPECT_TRUE(game.driver().find("tradeCaravan"));
}

TEST_F(Trade, ItIsFollowedOnTheMapAndBringsItsLoadHomeWhenRecalled)
{
    game.setUp("button 3");
    const std::int64_t food = owned(FOOD_GET);
    game.tapThrough({"Button_trade", "Button_trade", "btn_ok"});
    game.wait("Panel_troopLine/Button_Farter");
    game.pass(2s);
    EXPECT_TRUE(game.driver().find(concat("march_", realm::war::marchesOf(game.lord()).at(0).id.number())));
    game.tapThrough({"Panel_troopLine/Button_Farter", "btn_ok"});
    awaitCaravan();
    EXPECT_EQ(owned(FOOD_GET), food);
    EXPECT_TRUE(game.user().get<DeliveriesPart>().tradingRes.empty());
}

TEST_F(Trade, TradesRunOutAreBoughtAndComeBackWithTheDay)
{
    for (int trade = 0; trade < 4; ++trade) {
        game.tapThrough({"Button_trade"});
        game.setUp("skip 15m");
    }
    const std::int64_t diamonds = owned(DIAMOND_GET);
    game.relay().delay(MsgCode::MSG_UNION_CITY_TRADE_NUM_ADD);
    game.tapThrough({"Button_trade", "btn_ok", "Button_trade#1"});
    EXPECT_TRUE(game.says("Spend 200 diamonds?"));
    game.relay().grant(MsgCode::MSG_UNION_CITY_TRADE_NUM_ADD);
    game.pass(1s);
    EXPECT_FALSE(game.shows("btn_ok")) << "the next one costs more than the question says";
    EXPECT_TRUE(realm::war::marchesOf(game.lord()).empty());
    EXPECT_EQ(number("Text_TradeNum"), 1);
    EXPECT_EQ(diamonds - owned(DIAMOND_GET), 200);

    const std::string routes = game.text("Panel_items");
    game.tapThrough({"reflash_btn"});
    EXPECT_NE(game.text("Panel_items"), routes);
    EXPECT_EQ(diamonds - owned(DIAMOND_GET), 200) << "the first refresh is free";
    EXPECT_EQ(number("reflash_dimondNums"), 10);

    closeScreens();
    game.setUp("skip 1d");
    game.openOption(BUILDING_TYPE_MARKET, "goldTrade");
    game.wait("Button_trade");
    EXPECT_EQ(number("Text_TradeNum"), 5) << "the one that he has paid for is still his";
}

TEST_F(Trade, TheRealmTakesOnlyWhatItsBoardOffers)
{
    const auto refusal = [this](std::int64_t state, std::int64_t amount, ItemId target) {
        const JsonWriter order = JsonWriter()
                                     .member("defId", state)
                                     .member("selfNum", amount)
                                     .member("selfType", FOOD_GET)
                                     .member("targetType", target)
                                     .member("num", 1);
        const auto why = game.world().act(game.lord().id(), MsgCode::MSG_TRADING_EXCHANGE, order);
        return why.value_or(realm::Refusal()).alert;
    };
    game.tapThrough({"Button_trade"});
    EXPECT_EQ(game.relay().asked(MsgCode::MSG_TRADING_EXCHANGE).at(0)["selfNum"].dump(), R"("5000")")
        << "this window sends its label";
    const std::int64_t state = HOME_GRID.tile(realm::war::marchesOf(game.lord()).at(0).target).number();
    EXPECT_EQ(refusal(state, 5000, GOLD_GET), "TRADE_CARAVAN_OUT");
    awaitCaravan();
    EXPECT_EQ(refusal(state, 5001, GOLD_GET), "TRADE_OFFER_GONE");
    EXPECT_EQ(refusal(state, -5, GOLD_GET), "TRADE_OFFER_GONE");
    EXPECT_EQ(refusal(state, 5000, STONE_GET), "TRADE_OFFER_GONE");
    EXPECT_EQ(refusal(state + 1, 5000, GOLD_GET), "TRADE_OFFER_GONE");
    EXPECT_EQ(refusal(state, 5000, GOLD_GET), "");
}

} // namespace
