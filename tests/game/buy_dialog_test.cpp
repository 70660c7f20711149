/*
 * Tests buying: how many a shop allows, what the request says, and the dialog with its slider,
 * buttons and questions. offer() opens the dialog, and amountAndTotal() and mayBuy() read it back.
 * Money comes from the session's user or from messages that say() sends in the server's place.
 * Where a purchase goes through, asked() counts the requests, and the dialog has to be closed once
 * say() has answered.
 */
#include "data/config/items.hpp"
#include "data/player/coins.hpp"
#include "game/buy_dialog.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

constexpr ItemId SPEED_UP{1104};

struct Buying : KitTest
{
    void offer(ShopId shop, std::int64_t price, std::optional<int> left = {}, ItemId item = SPEED_UP)
    {
        showBackpackBuy({shop, GoodsId(7), item, price, left});
        pass(300ms);
    }
    bool mayBuy() { return stage_.scene().find<Button>("btn_ok")->enabled(); }
    // Reads like "3 for 30", the amount and what it costs in all.
    std::string amountAndTotal() { return concat(text("work_num"), " for ", text("Text_diamondNum")); }
};

} // namespace

TEST_F(Buying, EveryShopHasItsCurrencyItsMostAndItsRequest)
{
    connect();
    // Each currency gets an amount of its own, so that the most in the table tells which one a
    // shop takes: at a price of 10, 60 silver coins allow 6, and 90 prestige allow 9.
    session_->user.wealth.diamond = 2500;
    session_->user.lord.prestige = 90;
    say(MsgCode::FAMILY_TECH_GIVEN, JsonWriter().member("gongxian", 20));
    say(MsgCode::SHOP_INIT,
        JsonWriter().member("silverCoin", 60).member("moonCake", 30).member("heroSoul", 70));
    say(MsgCode::SHOP_BUY, JsonWriter().member("sacredEmblem", 40));
    say(MsgCode::ACTIVITY_UPDATE_DETAIL, JsonWriter().member("drawCardIntegrall", 80));
    struct Case
    {
        // mostOfOneLeft is the most when a single piece is left; where it equals most although
        // that is above 1, the shop pays no heed to what is left. use is the number expected in
        // the request.
        int shop, most, mostOfOneLeft, use;
    };
    // Shop 1 stops at 100, though 2500 diamonds would pay for 250. Only 2, 4, 15 and 19 come down
    // to what is left.
    for (const auto& [shop, most, mostOfOneLeft, use] : {Case{1, 100, 100, 1},
                                                         {2, 250, 1, 1},
                                                         {3, 250, 250, 1},
                                                         {4, 2, 1, 0},
                                                         {5, 250, 250, 1},
                                                         {11, 250, 250, 1},
                                                         {12, 250, 250, 0},
                                                         {15, 4, 1, 0},
                                                         {16, 6, 6, 0},
                                                         {17, 250, 250, 0},
                                                         {19, 3, 1, 0},
                                                         {20, 7, 7, 0},
                                                         {61, 8, 8, 0},
                                                         {14, 9, 9, 0},
                                                         {803, 9, 9, 0}}) {
        ShopEntry entry{ShopId(shop), GoodsId(7), SPEED_UP, 10};
        EXPECT_EQ(mostToBuy(entry), most) << shop;
        entry.left = 1;
        EXPECT_EQ(mostToBuy(entry), mostOfOneLeft) << shop;
        // The shops paid in prestige add three fields to the request and are known here by their
        // most of 9. A new row that comes to 9 in another currency would be taken for one of them.
        const auto prestige =
            most == 9 ? R"(,"isBuffListOpenBuy":0,"buffListOpenBuyId":0,"isPrestigeBuy":1)" : "";
        EXPECT_EQ(purchaseOf(entry, 3).content(),
                  concat(R"({"shopId":)", shop, R"(,"defId":7,"buyAmount":3,"use":)", use, prestige, '}'));
    }
    EXPECT_EQ(mostToBuy({NORMALSHOP_TYPE, GoodsId(7), SPEED_UP, 0}), 0) << "no price is no division";
}

TEST_F(Buying, TheAmountFollowsSliderAndButtons)
{
    connect();
    session_->user.wealth.diamond = 35;
    offer(NORMALSHOP_TYPE, 10);
    tap("btn_reduce");
    EXPECT_EQ(amountAndTotal(), "1 for 10");
    // Pulled far to the left, the slider reaches 0, and then btn_ok is disabled.
    driver_.drag("Slider_worker", {-400, 0});
    EXPECT_EQ(amountAndTotal(), "0 for 0");
    EXPECT_FALSE(mayBuy());
    // Five taps, but 35 diamonds pay for only three at 10, so the amount stops there.
    for (int i = 0; i < 5; ++i)
        tap("btn_add");
    EXPECT_EQ(amountAndTotal(), "3 for 30");
    tap("btn_ok");
    pass(60ms);
    EXPECT_EQ(asked(MsgCode::SHOP_BUY), 1);
    say(MsgCode::SHOP_BUY);
    pass(60ms);
    EXPECT_TRUE(openScreens().empty());
}

TEST_F(Buying, OnlyMissingMoneyKeepsThePlayerFromAsking)
{
    session_->user.wealth.diamond = 9;
    offer(NORMALSHOP_TYPE, 10);
    EXPECT_EQ(amountAndTotal(), "0 for 0");
    EXPECT_FALSE(mayBuy());
    // Nothing is left in this offer, yet one can still be chosen: it is the 9 diamonds that count,
    // not the stock.
    offer(VIPSHOP_TYPE, 1, 0);
    tap("btn_add");
    EXPECT_EQ(amountAndTotal(), "1 for 1");
    offer(EXCHANGE_SHOP_TYPE, 10);
    EXPECT_TRUE(mayBuy());
    EXPECT_EQ(text("Text_1"), "Points");
}

TEST_F(Buying, WorkersAreBoughtAfterAWordOnTheCostOrOnTheBuffTheyWouldEnd)
{
    addFile("config/item/workers.json",
            R"([{"id": 70001, "name": "Journeymen", "describe": "", "icon": "worker",
        "quality": 3, "useType": 121, "useEffect": 2, "sort": 1}])");
    // The table has to be loaded again to know the added item, and before offer() shows it.
    session_->config.load(ItemRow::TABLE, resources(), "en");
    connect();
    const auto runs = [&](int buff) {
        // An hour and 0.9 seconds in milliseconds, so that the countdown still shows a full hour
        // when the message is read 400 ms later.
        const std::vector list{JsonWriter().member("id", buff).member("countDown", 3'600'900)};
        say(MsgCode::BUFF_INIT, JsonWriter().member("list", list));
    };
    offer(FARMERSHOP_TYPE, 10, {}, ItemId(70001));
    tap("btn_add");
    // Buff 2 is the item's own useEffect, so nothing would be replaced and the question is about
    // the cost: two at 10 diamonds. With buff 1 running, further down, the message names what the
    // Journeymen would end.
    runs(2);
    tap("btn_ok");
    pass(400ms);
    EXPECT_EQ(text("msg"), "Spend 20 diamonds?");
    tap("btn_cancel");
    // Cancelling sends no request and leaves the dialog open, so that btn_ok can be tapped again
    // below.
    pass(600ms);
    EXPECT_EQ(asked(MsgCode::SHOP_BUY), 0);

    runs(1);
    tap("btn_ok");
    pass(400ms);
    EXPECT_TRUE(text("msg").starts_with("Journeymen takes the place of")) << text("msg");
    // The last digit is left open, as the seconds run on.
    EXPECT_NE(text("msg").find("01:00:0"), std::string::npos) << text("msg");
    // The dialog beneath has a btn_ok too, so the path names the one in the message box.
    tap("msgBox/btn_ok");
    pass(600ms);
    EXPECT_EQ(asked(MsgCode::SHOP_BUY), 1);
    say(MsgCode::SHOP_BUY);
    pass(60ms);
    EXPECT_TRUE(openScreens().empty());
}
