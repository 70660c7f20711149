// The pay server. It takes no money and says so: its web page asks for nothing, and the only receipts that it
// knows are those of the simulated phone. An order is credited in the transaction that marks it as paid, so
// once, however often and whenever it is verified.
#include "engine/io/base64.hpp"
#include "engine/io/native_store.hpp"
#include "net/codes.hpp"
#include "net/stores.hpp"
#include "realm/accounts.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/pay/products.hpp"

namespace realm::payment {
namespace {

constexpr std::string_view CONFIRM_PAGE = "confirm"; // beside the page that leads there, below any path
constexpr std::string_view HTML = "text/html; charset=utf-8";
constexpr std::size_t ID_LENGTH = 24;
constexpr Millis WEB_ORDER_LASTS = 24h;

struct Order
{
    std::string id;
    std::int64_t lord = 0;
    const ProductRow* product = nullptr;
    OrderSource store = ORDER_SOURCE_NONE;
    bool onTheWeb = false;
    std::optional<std::string> receipt{}; // once it is paid
};

std::string titleFor(const Player& buyer, const ProductRow& product)
{
    const ItemId item = product.itemId ? product.itemId : DIAMOND_GET;
    const std::string name = inLanguageOf(buyer, buyer.config()[item].name);
    return product.itemId ? name : concat(product.diamond, ' ', name);
}

// On the web anybody may look as often as he likes. So a lord has one open order there for each product, and
// who opens its page again finds the same one.
void takeOver(const World& world, Order& order)
{
    for (const DbRow& open : world.db().query(
             "SELECT id FROM pay_order WHERE web AND receipt IS NULL AND player = ? AND product = ?",
             order.lord, order.product->id.number()))
        order.id = open.text(0);
}

// Nothing for who is no lord, and for what he can't buy now.
std::optional<Order> openOrder(World& world, std::string_view lord, std::string_view product,
                               std::string_view gid, OrderSource store, bool onTheWeb)
{
    Order order{.id = drawOwnerKey().substr(0, ID_LENGTH),
                .lord = parseInt(lord).value_or(0),
                .product = world.config().find(ProductId(parseInt(product).value_or(0))),
                .store = store,
                .onTheWeb = onTheWeb};
    if (!std::ranges::count(allLords(world), order.lord, &Player::id) || !order.product ||
        order.product->gid != gid || !isOnSale({world, order.lord}, *order.product))
        return std::nullopt;
    if (onTheWeb)
        takeOver(world, order);
    // A store's order stays: its receipt may come at any time.
    world.db().run("DELETE FROM pay_order WHERE web AND receipt IS NULL AND opened < ?",
                   (world.now() - WEB_ORDER_LASTS).count());
    world.db().run("REPLACE INTO pay_order VALUES (?, ?, ?, ?, ?, ?, NULL)", order.id, order.lord,
                   order.product->id.number(), int(store), onTheWeb, world.now().count());
    return order;
}

std::optional<Order> findOrder(const World& world, const std::string& id)
{
    DbRows rows =
        world.db().query("SELECT player, product, store, web, receipt FROM pay_order WHERE id = ?", id);
    const DbRow* const row = rows.first();
    const ProductRow* const product = row ? world.config().find(ProductId(row->integer(1))) : nullptr;
    if (!product)
        return std::nullopt;
    Order order{id, row->integer(0), product, OrderSource(row->integer(2)), row->integer(3) != 0};
    if (!row->isNull(4))
        order.receipt = row->text(4);
    return order;
}

void settleOrder(World& world, const Order& order, std::string_view receipt)
{
    world.db().run("UPDATE pay_order SET receipt = ? WHERE id = ?", receipt, order.id);
    const Player player(world, order.lord);
    credit(player, *order.product);
    player.send(MsgCode::ANALYSIS_WEB_PAY_INFOS,
                JsonWriter()
                    .member("revenue", order.product->rmb)
                    .member("content_type", titleFor({world, order.lord}, *order.product))
                    .member("content_id", order.product->gid)
                    .member("order_id", order.id)
                    .member("payChannel", int(order.store)));
}

std::string verdict(bool granted)
{
    return JsonWriter().member("rs", int(granted)).text();
}

// --- The stores of phones ---

template<OrderSource store>
std::string orderForStore(World& world, const Query& query)
{
    const std::optional<Order> order =
        world.options().simulatesPlatforms
            ? openOrder(world, query["uid"], query["id"], query["itemId"], store, false)
            : std::nullopt;
    if (!order)
        return verdict(false);
    return JsonWriter()
        .member("rs", 1)
        .member("orderId", order->id)
        .member("uid", order->lord)
        .member("itemId", order->product->gid)
        .member("payMode", int(store))
        .member("price", double(order->product->rmb) / 100)
        .member("name", titleFor({world, order->lord}, *order->product))
        .member("currencyCode", "USD")
        .text();
}

template<OrderSource store>
Page orderPage()
{
    return {orderPathOf(store), orderForStore<store>};
}

// `store` is none for any channel.
std::string verify(World& world, OrderSource store, const std::string& id, const std::string& receipt)
{
    const std::optional<Order> order = findOrder(world, id);
    if (!order || order->onTheWeb ||
        (store == ORDER_SOURCE_NONE ? !isChannel(order->store) : order->store != store))
        return verdict(false);
    if (order->receipt)
        return verdict(order->receipt == receipt);
    if (!receipt.starts_with(SIMULATED_RECEIPT) ||
        world.db().has("SELECT 1 FROM pay_order WHERE receipt = ?", receipt))
        return verdict(false);
    if (!world.options().simulatesPlatforms)
        return JsonWriter().member("rs", -1).text(); // can't be judged now: the client keeps it
    settleOrder(world, *order, receipt);
    return verdict(true);
}

std::string verifyApple(World& world, const Query& query)
{
    return verify(world, ORDER_SOURCE_APPLE, query["orderId"], fromBase64(query["receipt"]).value_or(""));
}

std::string verifyPayPal(World& world, const Query& query)
{
    return verify(world, ORDER_SOURCE_PAYPAL, query["orderId"], query["paymentId"]);
}

std::string verifyGooglePlay(World& world, const Query& query)
{
    return verify(world, ORDER_SOURCE_GOOGLEPLAY, query["googleOrderId"], query["googleToken"]);
}

std::string hearChannel(World& world, const Query& query)
{
    return verify(world, ORDER_SOURCE_NONE, query["orderId"], query["receipt"]);
}

// --- The web page. Nothing that an address holds is written into it. ---

std::string webPage(const Player& reader, std::string_view body)
{
    return concat(
        R"(<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width">)"
        "<title>Cairnhold</title><style>"
        "body{margin:0;min-height:100vh;display:grid;place-items:center;background:#2b3a42;"
        "font:18px/1.5 sans-serif;color:#3d2b1a}"
        "main{max-width:24em;padding:2em 3em;border-radius:1em;background:#f6ead0;text-align:center}"
        "button{font:inherit;font-weight:bold;padding:.7em 2em;border:0;border-radius:.6em;"
        "background:#f0b429;cursor:pointer}</style><main>",
        body, "<p><small>", inLanguageOf(reader, "Test purchase. No money is taken."), "</small></p></main>");
}

std::string heading(std::string_view text)
{
    return concat("<h1>", text, "</h1>");
}

std::string notOnSale(const Player& reader)
{
    return webPage(reader, heading(inLanguageOf(reader, "This is not on sale")));
}

std::string offerOnTheWeb(World& world, const Query& query)
{
    const std::optional<Order> order = openOrder(world, query["sn"], query["itemId"], query["productId"],
                                                 OrderSource(parseInt(query["mode"]).value_or(0)), true);
    const Player reader(world, parseInt(query["sn"]).value_or(0));
    if (!order)
        return notOnSale(reader);
    return webPage(reader, concat(heading(titleFor(reader, *order->product)), R"(<form action=")",
                                  CONFIRM_PAGE, R"("><button name="orderId" value=")", order->id, R"(">)",
                                  inLanguageOf(reader, "Buy"), "</button></form>"));
}

// This is the payment, so the limit is asked once more: the page may have stood open for long.
std::string confirmOnTheWeb(World& world, const Query& query)
{
    const std::optional<Order> order = findOrder(world, query["orderId"]);
    const Player reader(world, order ? order->lord : 0);
    if (!order || !order->onTheWeb)
        return notOnSale(reader);
    if (!order->receipt) {
        if (!isOnSale(reader, *order->product))
            return notOnSale(reader);
        // Only the last purchase is remembered, or buying without end would fill the save.
        world.db().run(
            "DELETE FROM pay_order WHERE web AND receipt IS NOT NULL AND player = ? AND product = ?",
            order->lord, order->product->id.number());
        settleOrder(world, *order, order->id);
    }
    return webPage(reader, heading(inLanguageOf(reader, "It has arrived in your city")));
}

const Feature feature({
    .name = "pay server",
    .tables = {"CREATE TABLE pay_order (id TEXT PRIMARY KEY, player INTEGER, product INTEGER, store INTEGER,"
               " web INTEGER, opened INTEGER, receipt TEXT UNIQUE)"},
    .pages = {{"/g-uc/jump.jsp", [](World&, const Query&) { return std::string("[]"); }},
              orderPage<ORDER_SOURCE_APPLE>(),
              orderPage<ORDER_SOURCE_PAYPAL>(),
              orderPage<ORDER_SOURCE_GOOGLEPLAY>(),
              orderPage<ORDER_SOURCE_QUICK>(),
              orderPage<ORDER_SOURCE_MORRIN>(),
              orderPage<ORDER_SOURCE_TALVEK>(),
              orderPage<ORDER_SOURCE_ZELK>(),
              orderPage<ORDER_SOURCE_BRENNOR>(),
              orderPage<ORDER_SOURCE_ZELK_SUB_1>(),
              {APPLE_VERIFY_PATH, verifyApple},
              {PAYPAL_VERIFY_PATH, verifyPayPal},
              {GOOGLEPLAY_VERIFY_PATH, verifyGooglePlay},
              {CHANNEL_NOTICE_PATH, hearChannel},
              {WEB_ORDER_PATH, offerOnTheWeb, HTML},
              {WEIXIN_ORDER_PATH, offerOnTheWeb, HTML},
              {"/j-pay/confirm", confirmOnTheWeb, HTML}},
});

} // namespace
} // namespace realm::payment
