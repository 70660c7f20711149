/*
 * Drives purchases from the shop to the realm's credit and checks that whatever was paid is
 * credited exactly once. An order is opened either by fetching the address that pay::getIAPUrl
 * builds, as a browser or phone would, or by pay::getOrderId, after which the client carries it
 * through to the store. The phone's recorded calls tell how often a store was paid and the realm's
 * tally tells how often that was credited, so most checks compare the two after a kill, a delay or
 * a repeated request. Tests that replace uiServices().browser put openInBrowser back at the end,
 * because later tests share it.
 */
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/services.hpp"
#include "game/open/offers.hpp"
#include "game/products.hpp"
#include "net/codes.hpp"
#include "pay/pay_manager.hpp"
#include "pay/simulated_channel.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/pay/products.hpp"
#include "tests/play/game.hpp"
#include "tests/play/phone.hpp"

namespace {

constexpr std::int64_t HEAP = 2; // 1,000 diamonds, and as many on top the first time
// Sold only once: after one purchase its open page answers "not on sale" and it leaves the shop.
constexpr std::int64_t FIRST_PACK = 101;

// Counts purchases of all products together, not diamonds: buying HEAP once raises this by 1 while
// the diamonds rise by 2,000.
std::int64_t credits(Game& game)
{
    return realm::tally(game.lord(), realm::payment::PURCHASED);
}

// The id must exist in the client's product table, since the result of find is dereferenced
// unchecked.
const RechargeData& product(Game& game, std::int64_t id)
{
    return *game.user().get<RechargePart>().find(id);
}

// As a browser gets it.
std::string fetch(Game& game, std::string_view address)
{
    // Drops scheme, host and port, so that the handler gets path and query alone. An address
    // without "/j-pay/" makes substr throw.
    return game.world().handlers().get(address.substr(address.find("/j-pay/"))).body;
}

// Puts together the request that pressing the page's button would send, from the first action and
// the first value in it: action "confirm" with value "17" gives /j-pay/confirm?orderId=17.
std::string buttonOf(const std::string& page)
{
    // The attribute is passed with its opening quote, so the value begins right behind the match
    // and ends before the next quote. It has to be present: npos plus its length would wrap round
    // to a small position.
    const auto valueOf = [&page](std::string_view attribute) {
        const std::size_t from = page.find(attribute) + attribute.size();
        return page.substr(from, page.find('"', from) - from);
    };
    const std::string action = valueOf("action=\"");
    EXPECT_FALSE(action.starts_with('/')) << "the realm of a game keeps its pages below a path of its own";
    return concat("/j-pay/", action, "?orderId=", valueOf("value=\""));
}

// Keeps the order of the calls, so at(0) is the oldest and back() the latest. Arguments that are
// not JSON fail the test at value().
std::vector<Json> callsOf(const SimulatedPhone& phone, std::string_view method)
{
    std::vector<Json> calls;
    for (const auto& [name, argument] : phone.calls)
        if (name == method)
            calls.push_back(Json::parse(argument).value());
    return calls;
}

// The session shows its profile as const. Tests write to it to pose as another build, and do so
// before the step that reads the changed field.
BuildProfile& buildOf(Game& game)
{
    return const_cast<BuildProfile&>(game.session().device.profile);
}

TEST(Pay, DiamondsAreBoughtInABrowserOnceHoweverOftenItsButtonIsPressed)
{
    Game game("town");
    std::string address;
    // Stands in for the browser: keeps the address for fetch and reports success if there was one.
    uiServices().browser = [&](std::string_view opened) { return !(address = opened).empty(); };
    const std::int64_t before = game.user().wealth.diamond;
    game.tapThrough({"allotBtn_diamond/rechargeBtn"});
    game.driver().wheel("Panel_itemList", -100);
    game.pass(2s);
    EXPECT_EQ(game.text("diamonds_2/Text_give"), "+1,000");
    game.tapThrough({"diamonds_2/Button_buy", "iosPaypalBtn"});
    EXPECT_TRUE(address.ends_with("&productId=shop.diamond2&itemId=2&mode=4&en=1")) << address;

    const std::string page = fetch(game, address);
    EXPECT_NE(page.find("Test purchase. No money is taken"), page.npos);
    // Opening the page only makes an order; the credit comes with its button.
    EXPECT_EQ(credits(game), 0);
    fetch(game, buttonOf(page));
    // The same order again. The total below is 1,000 diamonds plus 1,000 for the first time, not
    // twice that.
    fetch(game, buttonOf(page));
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.diamond, before + 2000);
    EXPECT_FALSE(game.shows("iosPaypalBtn"));
    EXPECT_EQ(game.text("diamonds_2/Text_give"), "+100");
    // The credit refreshes the shop, and the list must stay where the player had scrolled it.
    EXPECT_TRUE(dynamic_cast<ListView&>(*game.driver().find("Panel_itemList")).atEnd());

    // The first order is paid by now, so the same address yields a page with a new order. Only
    // that one adds anything: 1,000 and the usual 100 on top bring 2,000 to 3,100.
    const std::string next = fetch(game, address);
    EXPECT_NE(fetch(game, buttonOf(page)).find("It has arrived"), page.npos)
        << "it stands open in another tab";
    fetch(game, buttonOf(next));
    game.pass(1s);
    EXPECT_EQ(game.user().wealth.diamond, before + 3100);
    uiServices().browser = openInBrowser;
}

TEST(Pay, APackWithoutDiamondsShowsNone)
{
    constexpr std::int64_t DAILY_PACK = 201;
    Game game("town");
    // Both products go through the same view, so the diamond panel must be hidden again for the
    // pack, while a price is shown for either.
    for (const std::int64_t id : {HEAP, DAILY_PACK}) {
        checkChooseIap(product(game, id));
        game.pass(1s);
        EXPECT_EQ(game.driver().find("Panel_diamonds")->visible(), id == HEAP);
        EXPECT_NE(game.text("Text_price"), "");
    }
}

TEST(Pay, ALimitHoldsAgainstOpenPagesAndForgedAddresses)
{
    Game game("town");
    const std::string address = pay::getIAPUrl(ORDER_SOURCE_ALIPY, product(game, FIRST_PACK));
    const std::string page = fetch(game, address);
    // An unpaid order is used again for the same product, so reloading gives an identical page.
    EXPECT_EQ(fetch(game, address), page) << "or whoever goes on looking would fill the save";
    // Uses up the limit behind the open page. The button must therefore check the limit anew
    // instead of relying on the check made when the page was built.
    game.setUp(concat("purchase ", FIRST_PACK));
    EXPECT_NE(fetch(game, buttonOf(page)).find("not on sale"), std::string::npos);

    const std::string lord = concat(game.lord().id());
    // The first address is genuine but its product is used up, the second pairs a product name
    // with another item's number, and the third names a different lord. None may offer a button.
    for (const std::string& forged : {address, "/j-pay/main?sn=" + lord + "&productId=shop.diamond1&itemId=6",
                                      std::string("/j-pay/main?sn=777777&productId=shop.diamond1&itemId=1")})
        EXPECT_EQ(fetch(game, forged).find("<button"), std::string::npos) << forged;
    // This realm believes no phone.
    EXPECT_EQ(fetch(game, pay::getIAPUrl(ORDER_SOURCE_PAYPAL, product(game, HEAP))), R"({"rs":0})");
    // The one credit is the purchase from setUp.
    EXPECT_EQ(credits(game), 1);
}

TEST(Pay, AReceiptPaysOneOrderOfItsOwnStore)
{
    // Declared before the game, so it is in place when the game starts and is destroyed after it.
    const PlaysOnPhone phone(Platform::Android);
    Game game("town");
    // A phone gets JSON with an order id instead of a page, and each call opens an order of its
    // own.
    const auto order = [&] {
        return Json::parse(fetch(game, pay::getIAPUrl(ORDER_SOURCE_PAYPAL, product(game, HEAP))))
            ->
            operator[]("orderId")
            .toText();
    };
    // Sends a receipt for an order as the client does; 1 means that the order is paid, 0 that the
    // receipt was refused.
    const auto verdict = [&](OrderSource store, const std::string& id, std::string_view receipt) {
        return Json::parse(fetch(game, pay::conIAPUrl(store, id, receipt)))->operator[]("rs").toInt();
    };
    const std::string first = order(), second = order();
    EXPECT_EQ(verdict(ORDER_SOURCE_PAYPAL, first, "forged"), 0);
    EXPECT_EQ(verdict(ORDER_SOURCE_APPLE, first, "simulated>1"), 0);
    // An order made for a phone cannot be paid by way of the browser's confirmation.
    EXPECT_NE(fetch(game, "/j-pay/confirm?orderId=" + first).find("not on sale"), std::string::npos);
    // The & and + have a meaning in a query, so this receipt arrives whole only if conIAPUrl
    // escapes it.
    EXPECT_EQ(verdict(ORDER_SOURCE_PAYPAL, first, "simulated>1&+"), 1);
    // A repeated verification is answered with 1 again, because the client may have missed the
    // first answer, but it credits nothing more. With the second order the same receipt is
    // refused.
    EXPECT_EQ(verdict(ORDER_SOURCE_PAYPAL, first, "simulated>1&+"), 1);
    EXPECT_EQ(verdict(ORDER_SOURCE_PAYPAL, second, "simulated>1&+"), 0);
    EXPECT_EQ(credits(game), 1);
}

// One way to pay: the phone's platform, the store, and the name of the native call that takes the
// money there, which is what the tests count.
struct Road
{
    Platform platform;
    OrderSource store;
    std::string_view paysWith;
};

class PayRoads : public testing::TestWithParam<Road>
{};

// Ends either the client, while the realm runs on, or the realm, which stays away for 3 seconds
// while the client runs on. The last 3 seconds give outstanding verifications time to be settled,
// so callers may compare totals right afterwards.
void killAndComeBack(Game& game, bool client)
{
    if (client) {
        game.restart();
    } else {
        game.killRealm();
        game.pass(3s);
        game.startRealm();
    }
    game.comeBack();
    game.pass(3s);
}

// The steps: order asked, opened, paid in the store, its result held back, heard, verified, answered.
TEST_P(PayRoads, WhateverIsKilledAtWhicheverStepWhatWasPaidIsCreditedOnce)
{
    PlaysOnPhone phone(GetParam().platform);
    Game game("town");
    // The phone outlives every restart in the loop, so this count keeps growing along with the
    // credits and the two can be compared as totals.
    const auto payments = [&] { return std::ssize(callsOf(phone, GetParam().paysWith)); };
    int cutWhilePaid = 0;
    // Frames of 20 ms: the cuts fall within the first 60 ms, at 1 s, and between 2 s and 2.08 s
    // after the order.
    for (const int frames : {0, 1, 2, 3, 50, 100, 101, 102, 103, 104})
        for (const bool client : {true, false}) {
            pay::getOrderId(GetParam().store, product(game, HEAP));
            for (int frame = 0; frame < frames; ++frame)
                game.pass(20ms);
            // Counts the cuts that came after the payment and before its credit. At least 8 of the
            // 20 must fall there; otherwise a change in timing could leave the test passing
            // without trying the dangerous moment.
            cutWhilePaid += payments() > credits(game);
            killAndComeBack(game, client);
            ASSERT_EQ(credits(game), payments()) << frames << (client ? " frames, client" : " frames, realm");
            // An address left in the log would be sent again at the next return.
            ASSERT_TRUE(pay::getPayOrderLog().empty());
        }
    EXPECT_GE(cutWhilePaid, 8);
}

TEST_P(PayRoads, AnOverduePaymentBuysItsOwnProductWhileNewerOrdersAreOpen)
{
    PlaysOnPhone phone(GetParam().platform);
    Game game("town");
    const std::string paysWith(GetParam().paysWith);
    const auto bought = [&](std::int64_t id) {
        return realm::tally(game.lord(), realm::payment::PURCHASED, id);
    };
    // Gives what the store was asked.
    const auto leaveOpen = [&](std::int64_t id) {
        phone.reports[paysWith] = {"java_shareActionResult", "{}"}; // no word of the payment
        pay::getOrderId(GetParam().store, product(game, id));
        game.pass(200ms);
        game.pass(61s);
        phone.reports.erase(paysWith);
        // Searches from the end, because earlier orders have called the same method.
        return std::find_if(phone.calls.rbegin(), phone.calls.rend(),
                            [&](const auto& call) { return call.first == paysWith; })
            ->second;
    };
    // Repeats the recorded request now that the phone reports results again, as if the store had
    // finished it late.
    const auto payAtLast = [&](const std::string& request) {
        phone.call(paysWith, request);
        game.pass(3s);
    };
    // The first pack is ordered first, so the heap is the newest open order when the overdue
    // payment arrives. Crediting the newest order would show in the counts below.
    const std::string overdue = leaveOpen(FIRST_PACK), newer = leaveOpen(HEAP);
    payAtLast(overdue);
    EXPECT_EQ(bought(FIRST_PACK), 1);
    EXPECT_EQ(bought(HEAP), 0);

    for (int more = 0; more < 8; ++more) // until the device has forgotten the order
        leaveOpen(1);
    payAtLast(newer);
    EXPECT_EQ(bought(HEAP), 1);
    // The eight orders for product 1 were never paid and count for nothing.
    EXPECT_EQ(credits(game), 2);
}

// Two stores share one native call, so the cases are named by the number of the store, which keeps
// the names unique.
INSTANTIATE_TEST_SUITE_P(Stores, PayRoads,
                         testing::Values(Road{Platform::Android, ORDER_SOURCE_PAYPAL, "addPayItem"},
                                         Road{Platform::Android, ORDER_SOURCE_GOOGLEPLAY, "addPayItem"},
                                         Road{Platform::Ios, ORDER_SOURCE_APPLE, "requestPayment"}),
                         [](const auto& road) { return concat("Store", int(road.param.store)); });

TEST(Pay, AChannelsPaymentIsCreditedOnceWhateverIsKilledAroundItsNotice)
{
    PlaysOnPhone phone(Platform::Android);
    Game game("town");
    // The channel's server reports the payment to the realm by itself. The guard has to live as
    // long as the test, and the server answers at the address from the build.
    const Scoped channel = pay::simulateChannelServer(phone, game.network(), buildOf(game).http_ip);
    const auto payments = [&] { return std::ssize(callsOf(phone, "addPayItem")); };
    int cutWhilePaid = 0;
    // At most 80 ms pass before the cut, and at least 2 of the 10 cuts must fall between payment
    // and credit.
    for (const int frames : {0, 1, 2, 3, 4})
        for (const bool client : {true, false}) {
            pay::getOrderId(ORDER_SOURCE_TALVEK, product(game, HEAP));
            for (int frame = 0; frame < frames; ++frame)
                game.pass(20ms);
            cutWhilePaid += payments() > credits(game);
            killAndComeBack(game, client);
            ASSERT_EQ(credits(game), payments()) << frames << (client ? " frames, client" : " frames, realm");
        }
    EXPECT_GE(cutWhilePaid, 2);
}

TEST(Pay, APageInABrowserOutlastsClientAndRealmAndPaysOnce)
{
    Game game("town");
    for (const bool client : {true, false}) {
        const std::int64_t before = credits(game);
        const std::string button =
            buttonOf(fetch(game, pay::getIAPUrl(ORDER_SOURCE_ALIPY, product(game, HEAP))));
        // The order has to survive in the realm's save, as the browser holds nothing but its
        // number.
        killAndComeBack(game, client);
        EXPECT_EQ(credits(game), before);
        fetch(game, button);
        // This kill follows the press at once, so the credit must already be saved.
        killAndComeBack(game, client);
        EXPECT_EQ(credits(game), before + 1);
        fetch(game, button);
        EXPECT_EQ(credits(game), before + 1);
        EXPECT_EQ(game.user().wealth.diamond, realm::owned(game.lord(), DIAMOND_GET));
    }
}

TEST(Pay, APaymentThatIsReportedAfterTheNextOrderWasCancelledStillCounts)
{
    constexpr int PAID = 1, CANCELLED = 3;
    PlaysOnPhone phone(Platform::Android);
    Game game("town");
    phone.reports["addPayItem"] = {"java_shareActionResult", "{}"}; // no word of the payment
    // Leaves two orders open, the pack and then the heap, each without any result for 61 seconds.
    for (const std::int64_t id : {FIRST_PACK, HEAP}) {
        pay::getOrderId(ORDER_SOURCE_PAYPAL, product(game, id));
        game.pass(61s);
    }
    // Results carry no order. The cancellation is taken for the newer one, the heap, so the
    // payment that follows must go to the pack.
    for (const int state : {CANCELLED, PAID}) {
        game.session().device.bridge.results.raise(PayResult{"simulated>1", state, ORDER_SOURCE_PAYPAL});
        game.pass(1s);
    }
    EXPECT_EQ(credits(game), 1);
    EXPECT_EQ(realm::tally(game.lord(), realm::payment::PURCHASED, FIRST_PACK), 1);
}

TEST(Pay, ACreditThatUncoversTheShopLetsThePlayerBuyOn)
{
    PlaysOnPhone phone(Platform::Android);
    Game game("town");
    phone.reports["addPayItem"] = {"java_shareActionResult", "{}"}; // no word of the payment
    pay::getOrderId(ORDER_SOURCE_PAYPAL, product(game, FIRST_PACK));
    game.pass(1s);
    // A credit for an order that the phone knows nothing of. It must free the shop although the
    // pack's own order is still unanswered, or the next order would not get through.
    game.relay().say(MsgCode::ANALYSIS_WEB_PAY_INFOS, R"({"order_id":"of a web page"})");
    game.pass(100ms);
    phone.reports.erase("addPayItem");
    pay::getOrderId(ORDER_SOURCE_PAYPAL, product(game, HEAP));
    game.pass(3s);
    EXPECT_EQ(realm::tally(game.lord(), realm::payment::PURCHASED, HEAP), 1);
}

TEST(Pay, AllUnansweredVerificationsWaitAndFollowTheServerToItsNewPort)
{
    const PlaysOnPhone phone(Platform::Android);
    Game game("town");
    for (const std::string_view receipt : {"simulated>1", "simulated>2"}) {
        const Json order =
            *Json::parse(fetch(game, pay::getIAPUrl(ORDER_SOURCE_PAYPAL, product(game, HEAP))));
        // The verification is logged but never sent, with the port changed to one where the realm
        // does not listen. On coming back the client must resend both to the current port.
        std::string address = pay::conIAPUrl(ORDER_SOURCE_PAYPAL, order["orderId"].toText(), receipt);
        pay::addToPayOrderLog(address.replace(address.find(":4000"), 5, ":3999"));
    }
    game.comeBack();
    EXPECT_EQ(credits(game), 2);
}

TEST(Pay, OnAnIphoneAPurchaseGoesStraightToItsStore)
{
    const PlaysOnPhone phone(Platform::Ios);
    Game game("town");
    checkChooseIap(product(game, HEAP));
    game.pass(3s);
    EXPECT_TRUE(game.says(tr("USE_BUY_SUCCEED")));
    EXPECT_TRUE(callsOf(phone, "requestProducts").empty()); // known since the sign-in
    EXPECT_EQ(callsOf(phone, "OnAppsFlyerInitiatedCheckout").at(0)["af_content_id"].toText(),
              "shop.diamond2");
    EXPECT_EQ(callsOf(phone, "OnAppsFlyerPurchase").at(0)["af_revenue"].toNumber(), 4.99);
}

TEST(Pay, ABuildWithAWebServicePaysOnItsPageWhichClosesWithTheCredit)
{
    const PlaysOnPhone phone(Platform::Android);
    Game game("town");
    std::string address;
    uiServices().browser = [&](std::string_view opened) { return !(address = opened).empty(); };
    // With this mark the purchase opens a page inside the game, from which the browser is called.
    buildOf(game).TPL_PAY_MARK = ORDER_SOURCE_ZELK_XSOLLA;
    checkChooseIap(product(game, HEAP));
    game.pass(1s);
    game.tap("Web_page");
    EXPECT_TRUE(address.ends_with("&itemId=2&mode=12")) << address;
    fetch(game, buttonOf(fetch(game, address)));
    game.pass(1s);
    EXPECT_EQ(credits(game), 1);
    EXPECT_FALSE(game.shows("Web_page"));
    uiServices().browser = openInBrowser;
}

TEST(Pay, AChannelsOwnServerReportsItsPayment)
{
    PlaysOnPhone phone(Platform::Android);
    Game game("town");
    const Scoped channel = pay::simulateChannelServer(phone, game.network(), buildOf(game).http_ip);
    buildOf(game).CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    // Each code is a channel with its own store; seven tries with one refused make the 6 credits
    // below.
    for (const int code : {1000, 2000, 3000, 4000, 5000, 6000, 7000}) { // the third has no store
        phone.answers["onGetChannelType"] = concat(code);
        checkChooseIap(product(game, HEAP));
        game.pass(3s);
    }
    EXPECT_EQ(credits(game), 6);
    // The try without a store must not leave anything covering the city either.
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

TEST(Pay, AStoreThatWasNotPaidSaysWhyAndCreditsNothing)
{
    PlaysOnPhone phone(Platform::Ios);
    Game game("town");
    const struct
    {
        OrderSource store;
        // The store's own code, whose meaning depends on the store: 1 is a payment for PayPal in
        // an earlier test but a cancellation in the last case here.
        int state;
        std::string tip;
        std::string_view event;
    } CASES[]{{ORDER_SOURCE_APPLE, 2, tr("USE_BUY_FAIL"), "Connect to AppStore failed."},
              {ORDER_SOURCE_PAYPAL, 3, tr("PAYMGR_TIPS_P2"), "PayPal action has been cancelled!"},
              {ORDER_SOURCE_PAYPAL, 9, tr("PAYMGR_TIPS_P3"), "Unkonwn error happend in PayPal action."},
              {ORDER_SOURCE_MORRIN, 0, tr("USE_BUY_FAIL"), "Android Morrin Channel pay action failed!"},
              {ORDER_SOURCE_TALVEK, 2, "no funds", "no funds"},
              {ORDER_SOURCE_ZELK_SUB_1, 1, "支付已取消", ""}};
    for (const auto& unpaid : CASES) {
        const std::string result = JsonWriter()
                                       .member("payMode", int(unpaid.store))
                                       .member("count", unpaid.state)
                                       .member("data", "no funds")
                                       .text();
        // Which of the three is called depends on the store, so all get the same result.
        for (const char* const method : {"requestPayment", "OnRequestPayPalInterface", "OnRequestChannelPay"})
            phone.reports[method] = {"java_nativePayresult", result};
        pay::getOrderId(unpaid.store, product(game, HEAP));
        game.pass(2500ms);
        EXPECT_TRUE(game.says(unpaid.tip)) << unpaid.tip;
        EXPECT_EQ(callsOf(phone, "OnAppsFlyerPurchase").back()["af_content_type"].toText(), unpaid.event);
        // Lets the tip go before the next case looks for its own.
        game.pass(5s);
    }
    EXPECT_EQ(credits(game), 0);
}

TEST(Pay, TheChoiceOfStoresNamesOnlyTheContactNumbersThatTheBuildHas)
{
    Game game("town");
    // Fixes the language, since the expected labels are Chinese.
    buildOf(game).languages = {"hans"};
    const struct
    {
        std::string group, service, shown;
    } CASES[]{
        {"", "", ""}, {"12", "", "官方群:12"}, {"", "34", "客服QQ:34"}, {"12", "34", "官方群:12\n客服QQ:34"}};
    for (const auto& contact : CASES) {
        buildOf(game).playerGroup = contact.group;
        buildOf(game).serviceAccount = contact.service;
        pay::openPayView(product(game, HEAP));
        game.pass(500ms);
        EXPECT_EQ(game.text("Text_contact"), contact.shown);
        // The view reads the contacts as it opens, so it is closed before they change.
        game.tapThrough({"payView/close"});
    }
}

TEST(Pay, PricesAreTheStoresOwnWhereItHasNamedThem)
{
    Game game(NO_PRESET);
    RechargeData pack;
    pack.gid = "pack";
    pack.rmb = 1250;
    // The list price is 200 percent of the sale price: 12.50 gives 25. Here trailing zeros are
    // dropped, while priceTextOf keeps two decimals.
    pack.pricePercent = 200;
    EXPECT_EQ(priceTextOf(pack), "$12.50");
    EXPECT_EQ(pricesOf(pack).sale + pricesOf(pack).list, "$12.5$25");
    // From now on the store's text replaces the amount in rmb, and the list price is worked out
    // from it: 6 times 200 percent is 12.
    game.session().user.get<RechargePart>().iaplocalize["pack"] = "￥6.00";
    EXPECT_EQ(pricesOf(pack).sale + pricesOf(pack).list, "￥6￥12");
}

TEST(Pay, APackForOnceLeavesTheShopWhenItIsBoughtOnThePhone)
{
    const PlaysOnPhone phone(Platform::Android);
    Game game("town");
    const std::int64_t scrolls = realm::owned(game.lord(), ItemId(2019));
    jumpToPackageShopView();
    game.tapThrough({"package_101/Button_buy", "androidPaypalBtn"});
    game.pass(2s);
    EXPECT_EQ(realm::owned(game.lord(), ItemId(2019)), scrolls + 1);
    // Only the pack that was bought goes; its neighbour stays on sale.
    EXPECT_FALSE(game.driver().find("package_101"));
    EXPECT_TRUE(game.shows("package_102/Button_buy"));
}

} // namespace
