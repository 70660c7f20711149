#include "city/city_map.hpp"
#include "data/config/buildings.hpp"
#include "data/config/currencies.hpp"
#include "data/config/offers.hpp"
#include "data/config/troops.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "engine/ui/image.hpp"
#include "game/open/backpack.hpp"
#include "game/open/offers.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "net/msg/shops.hpp"
#include "net/shop_types.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/coach.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "rules/price.hpp"
#include "rules/rebate.hpp"
#include "tests/play/game.hpp"
#include "tests/play/midnight.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

void hear(Game& game, MsgCode code, const JsonWriter& content)
{
    EXPECT_FALSE(game.world().transact([&] { game.lord().send(code, content); }));
    game.pass(200ms);
}

TEST(ShopHall, ABargainAndThreeOfAnItemAreBoughtAndOnlyTheFirstRefreshIsFree)
{
    Game game("town");
    game.setUp("give 9008 5000; give 9001 90000; give 9002 90000; give 9003 90000; give 9004 9000");
    game.openOption(BUILDING_TYPE_MARKET, "shop");
    game.tapThrough({"item_name#0"});
    const Vec2 place = game.driver().find("GoldShopcell/Button_buy")->boundsOnStage().centre();
    for (int hasty = 0; hasty < 3; ++hasty) {
        game.driver().tap(place);
        game.pass(200ms);
    }
    EXPECT_TRUE(game.says(tr("TID_PURCHASED")));
    EXPECT_EQ(game.relay().asked(MsgCode::GOLDSHOP_BUY).size(), 1U) << "and not what lies beneath";
    for (const char* const ware : {"item_name#1", "item_name#2"}) {
        game.driver().tap(game.driver().find(ware)->boundsOnStage().centre());
        game.pass(250ms);
        game.driver().tap(place);
        game.pass(250ms);
    }
    EXPECT_EQ(game.relay().asked(MsgCode::GOLDSHOP_BUY).size(), 3U) << "in a steady rhythm";

    game.relay().refuse(MsgCode::SHOP_INIT);
    game.tapThrough({"shop_12"}); // the bargains stay, and go on as before
    game.relay().grant(MsgCode::SHOP_INIT);

    std::int64_t diamonds = game.user().wealth.diamond;
    game.tapThrough({"reflash_btn"});
    game.pass(1s);
    EXPECT_FALSE(game.says(tr("TID_PURCHASED")));
    EXPECT_EQ(game.text("reflash_dimondNums"), "20");
    game.tapThrough({"reflash_btn"});
    EXPECT_EQ(game.user().wealth.diamond, diamonds);
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, diamonds -= 20);

    const std::int64_t hours = realm::owned(game.lord(), ItemId(1104));
    game.tapThrough({"shop_12", "ware_1104", "btn_add"});
    game.tapThrough({"btn_add", "btn_ok"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(1104)), hours + 3);
    EXPECT_EQ(game.user().wealth.diamond, diamonds - 3 * 59);
}

TEST(ShopHall, ALateListOfAnotherShopSellsNothing)
{
    Game game("town");
    game.setUp("give 9016 1000");
    game.relay().hold(MsgCode::ALLSTORE_INIT);
    openGoldShopView();
    game.pass(1s);
    game.relay().pass(MsgCode::ALLSTORE_INIT);
    game.pass(1s);
    EXPECT_TRUE(game.shows("reflash_btn")); // it opens on the first of the hall's own
    game.tapThrough({"shop_20", "shop_14"});
    for (const Request& late : {msg::initShop(HEROSOUL_SHOP_TYPE), msg::InitGoldShopView()})
        game.session().send(late);
    game.pass(1s);
    EXPECT_FALSE(game.shows("reflash_btn"));
    game.tapThrough({"ware_2019", "btn_ok"});
    EXPECT_EQ(game.user().lord.prestige, 440);
    EXPECT_EQ(game.text("Text_1"), "440");
}

TEST(ShopHall, ATappedTabStaysWhenTheHallsOwnShopsAreListedLater)
{
    Game game("town");
    game.relay().hold(MsgCode::ALLSTORE_INIT);
    openGoldShopView();
    game.tapThrough({"shop_14"});
    game.relay().pass(MsgCode::ALLSTORE_INIT);
    game.pass(1s);
    EXPECT_TRUE(game.shows("shop_10"));
    EXPECT_FALSE(game.shows("reflash_btn"));
}

TEST(ShopHall, TheAlliancesShopTakesWhatItShowsAndCountsDownUntilMidnight)
{
    Game game("ally");
    game.setUp("alliance-level 5; give 9012 1000");
    const std::int64_t before = realm::owned(game.lord(), CONTRIBUTION);
    openGoldShopView();
    game.tapThrough({"shop_4"});
    EXPECT_EQ(game.text("saleNum"), "12% off");
    EXPECT_EQ(game.text("ware_1104/dimondNums_new"), "520");
    game.tapThrough({"ware_1104", "btn_ok"});
    EXPECT_EQ(realm::owned(game.lord(), CONTRIBUTION), before - 520);
    EXPECT_EQ(game.text("ware_1104/Text_limitNum"), "Left: 4");
    closeScreens();
    openGoldShopView();
    game.tapThrough({"shop_4"});
    EXPECT_EQ(game.text("ware_1104/Text_limitNum"), "Left: 4");
    skipToLateEvening(game);
    game.pass(30s);
    EXPECT_EQ(game.text("ware_1104/Text_limitNum"), "Left: 5");
    EXPECT_EQ(rebated(25, 8.8 / 10), 22);
}

TEST(ShopHall, TheAlliancesOwnWindowNamesInChineseTheTenthsThatArePaid)
{
    Game game("town");
    setTexts(Texts::load("hans"));
    GalleryEntry::all().at("Alliance shop")();
    game.pass(500ms);
    EXPECT_EQ(game.text("saleNum"), "9折");
    setTexts(Texts::load("en"));
}

TEST(ShopHall, MaterialIsExchangedForWhatTheTownCentreAllows)
{
    Game game("town");
    game.setUp("give 9020 5");
    const std::int64_t rings = realm::owned(game.lord(), ItemId(101));
    openCourageExchangeView();
    game.tapThrough({"ware_105/Button_buy"});
    EXPECT_FALSE(game.shows("Button_use"));
    game.tapThrough({"ware_101/Button_buy"});
    EXPECT_EQ(game.driver().hold("Image_UseItem", [&] { EXPECT_TRUE(game.shows("Layer_HeroSkillDetail")); }),
              "");
    game.relay().drop(MsgCode::ROLE_BACKPACK_ITEM_CHANGE); // the answer says it too
    game.tapThrough({"btn_add", "Button_use"});
    EXPECT_EQ(realm::owned(game.lord(), ItemId(101)), rings + 2);
    EXPECT_EQ(game.text("Text_1"), "3");

    game.relay().drop(MsgCode::ROLE_BACKPACK_ITEM_REMOVE);
    game.tapThrough({"ware_101/Button_buy", "btn_add", "btn_add", "Button_use"});
    EXPECT_FALSE(std::ranges::any_of(game.user().get<ItemsPart>().pkg,
                                     [](const auto& stack) { return stack.second.defid == ItemId(9020); }));
}

TEST(ShopHall, EveryTokenForWhichMaterialIsExchangedServesSoldiersAndHasItsPriceInDiamonds)
{
    for (const OfferRow& offer : realmConfig().all<OfferRow>()) {
        if (offer.shop() != MATERIAL_EXCHANGE.number())
            continue;
        const ItemId token = offer.goods.at(0).first;
        EXPECT_TRUE(std::ranges::count(realmConfig().all<SoldierRow>(), token, &SoldierRow::specialId) > 0)
            << token.number();
        EXPECT_GT(getSpItemCost(realmConfig(), token, 1), 0) << token.number();
    }
}

TEST(Market, ItsBadgeCallsForTradeGoodsBeforeTheFreeRefresh)
{
    Game game("town");
    game.visit(game.plotOf(BUILDING_TYPE_MARKET));
    hear(game, MsgCode::MSG_TRADING_FINISH,
         JsonWriter().member("keys", std::vector{9001}).member("vals", std::vector{50}));
    EXPECT_EQ(dynamic_cast<Image&>(*game.driver().find("Image_market")).picture(),
              Sprite("icon/goods").picture());
    hear(game, MsgCode::MSG_GET_TRADING_RES, JsonWriter());
    game.openOption(BUILDING_TYPE_MARKET, "shop");
    game.tapThrough({"GoldShopView/close", "marketBtn"}); // what is left is the gift for being online
    game.tapThrough({"OnlineRewardsView/Button_close"});
    for (const int free : {0, 1})
        hear(game, MsgCode::UPDATE_STATE, JsonWriter().member("shopFreeCount", free));
    game.tapThrough({"marketBtn", "GoldShopView/close"});
    skipToLateEvening(game);
    game.pass(30s);
    game.tapThrough({"marketBtn", "GoldShopView/close"}); // the new day's
}

TEST(Market, TheCoachBringsWhatTheLandsYield)
{
    Game game("town");
    game.setUp("lands 4; skip 2h");
    game.comeBack();
    const PlotId yard = game.plotOf(BUILDING_TYPE_COACH);
    game.visit(yard);
    game.pass(31s);
    const Stock before = realm::stockOf(game.lord());
    game.tapThrough({concat("signs_", yard.number(), "/gainBtn")});
    const Stock after = realm::stockOf(game.lord());
    EXPECT_GT(after.wood + after.stone + after.gold + after.food,
              before.wood + before.stone + before.gold + before.food + 20);
    EXPECT_FALSE(game.shows(concat("signs_", yard.number(), "/gainBtn")));
    EXPECT_LT(distance(game.driver().find("caravan")->position(), cityMap().plot(yard)->middle()), 150);
}

TEST(Market, TheCoachsBoostBringsTheHalfMoreThatItPromises)
{
    Game game("town");
    game.setUp("lands 4");
    const auto hourly = [&game] {
        return Json::parse(realm::describeCoachYield(game.lord()).at(0).text()).value()["num"].toNumber();
    };
    const double plain = hourly();
    game.setUp("boost mapCarriage");
    EXPECT_NEAR(hourly(), plain * 1.5, 1);
    game.setUp("skip 25h");
    EXPECT_EQ(hourly(), plain);
}

using RealmShops = RealmFixture;

TEST_F(RealmShops, ABargainCostsWhatItsListSaysOnceAndNotAfterItsStockIsGone)
{
    TestPlayer ann =
        newLord("give 9008 9000; give 9001 900000; give 9002 900000; give 9003 900000; give 9004 90000");
    const auto buy = [&](const Json& offer) {
        pass(2s);
        return ann.refusal(MsgCode::GOLDSHOP_BUY, JsonWriter().member("defId", offer["id"]));
    };
    const std::map<std::int64_t, ItemId> CURRENCIES{
        {1, DIAMOND_GET}, {5, WOOD_GET}, {6, FOOD_GET}, {7, STONE_GET}, {8, GOLD_GET}};
    const Json stock = ann.ask(MsgCode::GOLD_SHOP_INIT)["list"];
    ASSERT_EQ(stock.size(), 8u);
    for (const Json offer : stock) {
        const ItemId currency = CURRENCIES.at(offer["type"].toInt());
        const std::int64_t before = realm::owned(inRealm(ann), currency);
        EXPECT_EQ(buy(offer), "");
        EXPECT_EQ(buy(offer), "THAN_LIMIT_SHOP");
        EXPECT_EQ(
            before - realm::owned(inRealm(ann), currency),
            rebated(offer["price"].toNumber() * offer["num"].toNumber(), offer["disCount"].toNumber() / 10));
    }
    const Json refreshed = ann.ask(MsgCode::GOLD_SHOP_REFLASH)["list"];
    EXPECT_EQ(buy(stock.at(0)), "MIRACLE_SHOP_NOT_FOUND");
    pass(24h);
    EXPECT_EQ(buy(refreshed.at(0)), "MIRACLE_SHOP_NOT_FOUND");
    EXPECT_EQ(ann.ask(MsgCode::GOLD_SHOP_INIT)["needPrice"].toInt(-1), 0);
}

TEST_F(RealmShops, ABargainIsCheaperThanTheUsualPriceByWhatItsBadgeSays)
{
    for (const OfferRow& offer : config().all<OfferRow>()) {
        const bool isBargain =
            offer.shop() == GOLD_SHOP_VIEW_MYSTERY.number() || offer.shop() == GOLD_SHOP_VIEW_BLACK.number();
        const auto& [item, count] = offer.goods.at(0);
        if (isBargain && offer.price.at(0).first == DIAMOND_GET) {
            EXPECT_EQ(offer.price.at(0).second, config()[item].price * count) << config()[item].name;
        }
    }
}

TEST_F(RealmShops, WhatALordMayNotBuyIsRefused)
{
    TestPlayer ann = newLord("give 9008 90000; give 9012 9000; give 9018 9000; give 9020 9");
    const struct
    {
        int shop, offer, amount;
        std::string_view refusal;
    } CASES[]{{4, 4001, 1, "NOT_HAVE_FAMILY"},          {10, 10001, 1, "MIRACLE_SHOP_NOT_FOUND"},
              {12, 15001, 1, "MIRACLE_SHOP_NOT_FOUND"}, {12, 12001, -1, "THAN_LIMIT_SHOP"},
              {15, 15002, 4, "THAN_LIMIT_SHOP"},        {15, 15008, 1, "LEVEL_NOT_ENOUGH"},
              {16, 16001, 1, "ITEM_NOT_ENOUGH"},        {18, 18001, 1, "VIP_LEVEL_NOT_ENOUGH"}};
    for (const auto& purchase : CASES) {
        const std::string refusal = ann.refusal(MsgCode::SHOP_BUY, JsonWriter()
                                                                       .member("shopId", purchase.shop)
                                                                       .member("defId", purchase.offer)
                                                                       .member("buyAmount", purchase.amount)
                                                                       .member("use", 0));
        EXPECT_EQ(refusal, purchase.refusal) << purchase.offer;
    }
}

TEST_F(RealmShops, NobodyPaysForWhatRaisesALevelThatIsTheHighest)
{
    TestPlayer ann = newLord("level 60; vip 9; diamonds 5000; give 1263 98");
    realm::Player lord = inRealm(ann);
    ASSERT_EQ(attempt([&] { realm::useItems(lord, ItemId(1263), 98); }), "");
    const auto buy = [&ann](int shop, int offer, int amount, bool use) {
        return ann.refusal(MsgCode::SHOP_BUY, JsonWriter()
                                                  .member("shopId", shop)
                                                  .member("defId", offer)
                                                  .member("buyAmount", amount)
                                                  .member("use", int(use)));
    };
    EXPECT_EQ(buy(2, 2003, 5, true), "");
    EXPECT_EQ(realm::owned(lord, DIAMOND_GET), 5000 - 2 * 900) << "two bring the highest VIP level";
    for (const auto& [shop, offer] : {std::pair(2, 2002), std::pair(12, 12012)}) // VIP points, a chronicle
        EXPECT_EQ(buy(shop, offer, 1, false), "ALREADY_MAX_LEVEL");
    EXPECT_EQ(realm::owned(lord, DIAMOND_GET), 5000 - 2 * 900);
}

TEST_F(RealmShops, AnAllianceThatAsksForItsPackAdmitsWhoHasBoughtIt)
{
    TestPlayer ann = newLord("alliance Wolves; alliance-level 5"), bo = newLord("preset town");
    ASSERT_EQ(
        ann.refusal(MsgCode::FAMILY_SET_RESTRI,
                    JsonWriter().member("minLevel", 0).member("minPower", 0).member("needBuyPackage", 1)),
        "");
    const JsonWriter wolves = JsonWriter().member("uid", realm::alliance::idOf(inRealm(ann)));
    const Json refusal = bo.ask(MsgCode::FAMILY_APPLY, wolves);
    ASSERT_EQ(refusal["alert"].toText(), "FAMILY_APPLY_NEED_BUY_PAK");
    setUp(bo, "purchase " + Json::parse(refusal["content"].at(0).toText()).value()["rid"].toText());
    EXPECT_EQ(bo.refusal(MsgCode::FAMILY_APPLY, wolves), "");
}

} // namespace
