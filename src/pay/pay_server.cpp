/*
 * Builds the addresses at which orders are opened and payments verified, and keeps two lists in
 * the device's settings: verifications without an answer, and the orders handed to a store. Both
 * lists are plain text with an entry per line, and a change reads the whole list, alters it and
 * writes it back. The order lists are apart by store, and their lines are small JSON records that
 * go through the same PayOrder constructor as a server's reply. The account, the build and the
 * settings come from session(), so the results follow whoever is signed in at the call.
 */
#include "pay/pay_server.hpp"

#include "data/settings_keys.hpp"
#include "engine/io/base64.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/io/url.hpp"
#include "kit/build.hpp"
#include "model/session.hpp"

#include <algorithm>

namespace pay {
namespace {

// One text per store: the store's number goes with the key at each get and set. Within it there is
// one order per line.
constexpr keys::Text ORDER_AT_STORE{.key = "payOrderAtStore", .of = keys::OF_ACCOUNT, .flush = true};
// Marks where the path begins in a kept address. getPayOrderLog leaves out a line without it, so a
// verify path that lacks this part would be lost at the next reading.
constexpr std::string_view PAY_PATHS = "/j-pay/";
constexpr std::size_t MOST_AT_A_STORE = 8; // orders; some never get a result

// A build without a pay server of its own pays where it signs in.
std::string onPayServer(std::string_view path)
{
    const BuildProfile& build = session().device.profile;
    // WeChat orders have an address of their own. Where that is empty they go to http_ip, not to
    // IAP_URL.
    const std::string& own = path == WEIXIN_ORDER_PATH ? build.WEXIN_IAP_URL : build.IAP_URL;
    return concat(own.empty() ? build.http_ip : own, path);
}

// The writer is returned unfinished, so that getIAPUrl can add to it. Here productId is the gid
// and itemId the id; storeOrder names the same two itemId and id, so the parameters can't be
// shared.
UrlWriter webOrder(std::string_view path, OrderSource mode, const RechargeData& product)
{
    const LordPart& lord = session().user.lord;
    return UrlWriter(onPayServer(path))
        .with("source", session().device.bridge.getAppBundleIdentifierMark())
        .with("sid", lord.sid)
        .with("sn", lord.uid.number())
        .with("productId", product.gid)
        .with("itemId", product.id)
        .with("mode", int(mode));
}

// The source is the lord's here, while a web page gets the mark of the app's bundle.
UrlWriter storeOrder(OrderSource store, const RechargeData& product)
{
    const LordPart& lord = session().user.lord;
    return UrlWriter(onPayServer(orderPathOf(store)))
        .with("source", lord.source)
        .with("sid", lord.sid)
        .with("uid", lord.uid.number())
        .with("itemId", product.gid)
        .with("id", product.id);
}

// A line break parts the entries, so an address must not contain one.
void setPayOrderLog(const std::vector<std::string>& addresses)
{
    session().device.settings.set(keys::payOrderList, joined(addresses, "\n"));
}

// The newest is the last.
std::vector<std::string> ordersAt(OrderSource store)
{
    const std::string lines = session().device.settings.get(ORDER_AT_STORE, int(store));
    std::vector<std::string> orders;
    // Empty pieces are skipped, so that a list with nothing in it gives no orders instead of a
    // blank one.
    for (const std::string_view line : split(lines, '\n'))
        if (!line.empty())
            orders.emplace_back(line);
    return orders;
}

// Gives back just the members that keepOrder writes; price, name and itemId are read as missing. A
// line that can't be parsed is read as an empty Json, and keptOrder passes over an order without
// an id.
PayOrder orderOf(std::string_view line)
{
    const Json kept = Json::parse(line).value_or(Json());
    return {kept, kept["rechargeId"].toInt()};
}

void setOrdersAt(OrderSource store, const std::vector<std::string>& orders)
{
    session().device.settings.set(ORDER_AT_STORE, int(store), joined(orders, "\n"));
}

} // namespace

// Serves replies and kept lines alike. A missing payMode counts as Apple and a missing currency as
// USD. The game's own product number is handed in, as it is not read from the reply.
PayOrder::PayOrder(const Json& reply, std::int64_t product)
    : orderId(reply["orderId"].toText()), itemId(reply["itemId"].toText()),
      payMode(OrderSource(reply["payMode"].toInt(ORDER_SOURCE_APPLE))), price(reply["price"].toNumber()),
      name(reply["name"].toText()), currencyCode(reply["currencyCode"].toText("USD")), rechargeId(product)
{}

std::string storeProductOf(std::string_view gid)
{
    const Device& device = session().device;
    return getComplexProductID(device.profile, device.bridge.getAppBundleIdentifier(), gid);
}

std::string getIAPUrl(OrderSource store, const RechargeData& product)
{
    switch (store) {
    // The page knows PayPal by its general number, so the iOS variant is replaced in the mode.
    case ORDER_SOURCE_PAYPAL_IOS:
        return webOrder(WEB_ORDER_PATH, ORDER_SOURCE_PAYPAL, product).with("en", 1).text();
    case ORDER_SOURCE_ALIPY:
    case ORDER_SOURCE_ZELK_XSOLLA:
        return webOrder(WEB_ORDER_PATH, store, product).text();
    case ORDER_SOURCE_WEIXIN:
        return webOrder(WEIXIN_ORDER_PATH, store, product).text();
    case ORDER_SOURCE_APPLE:
        return storeOrder(store, product).with("bid", session().device.profile.getBOUNDID()).text();
    default:
        // Without an order path there is nowhere to send the order, and the empty text tells the
        // caller so.
        return orderPathOf(store).empty() ? "" : storeOrder(store, product).text();
    }
}

// The detail differs by store: Apple's is the receipt, PayPal's a payment id, and for the others a
// JSON record. In that last case orderId is not used, as the record brings its own.
std::string conIAPUrl(OrderSource store, std::string_view orderId, std::string_view detail)
{
    if (store == ORDER_SOURCE_APPLE)
        return UrlWriter(onPayServer(APPLE_VERIFY_PATH))
            .with("orderId", orderId)
            .with("receipt", toBase64(detail))
            .text();
    if (store == ORDER_SOURCE_PAYPAL)
        return UrlWriter(onPayServer(PAYPAL_VERIFY_PATH))
            .with("orderId", orderId)
            .with("paymentId", detail)
            .text();
    const Json record = Json::parse(detail).value_or(Json());
    return UrlWriter(onPayServer(GOOGLEPLAY_VERIFY_PATH))
        .with("orderId", record["orderId"].toText())
        .with("googleOrderId", record["developerPayload"].toText())
        .with("googleItemId", record["itemId"].toText())
        .with("googleToken", record["purchaseToken"].toText())
        .text();
}

// The realm inside the game has another port at each start, so only path and query of a kept address count.
std::vector<std::string> getPayOrderLog()
{
    // With a line of host, port and "/j-pay/x?orderId=7", the part from "/j-pay/" on is kept and
    // put behind the present server's address.
    const std::string lines = session().device.settings.get(keys::payOrderList);
    std::vector<std::string> addresses;
    for (const std::string_view line : split(lines, '\n'))
        if (const std::size_t path = line.find(PAY_PATHS); path != line.npos)
            addresses.push_back(onPayServer(line.substr(path)));
    return addresses;
}

void addToPayOrderLog(const std::string& address)
{
    // The kept lines already name the present server here, so they compare equal to an address
    // built in this run. Erasing first moves a repeated address to the end instead of listing it
    // twice.
    std::vector<std::string> addresses = getPayOrderLog();
    std::erase(addresses, address);
    addresses.push_back(address);
    setPayOrderLog(addresses);
}

// The address has to be one from getPayOrderLog or conIAPUrl of this run; another host or port
// would match nothing.
void dropFromPayOrderLog(const std::string& address)
{
    std::vector<std::string> addresses = getPayOrderLog();
    std::erase(addresses, address);
    setPayOrderLog(addresses);
}

// An order whose result is overdue stays beneath the next, so that its payment still finds one.
void keepOrder(const PayOrder& order)
{
    // With eight orders kept, the first and so the oldest goes before the ninth is added. The
    // length of the list is therefore bounded even if a store reports on none.
    std::vector<std::string> orders = ordersAt(order.payMode);
    if (orders.size() >= MOST_AT_A_STORE)
        orders.erase(orders.begin());
    orders.push_back(JsonWriter()
                         .member("orderId", order.orderId)
                         .member("payMode", int(order.payMode))
                         .member("currencyCode", order.currencyCode)
                         .member("rechargeId", order.rechargeId)
                         .text());
    setOrdersAt(order.payMode, orders);
}

// The search runs on to the end, so the last match wins. With A and then B kept, an empty id finds
// B and "A" finds A; an unknown id gives nothing.
std::optional<PayOrder> keptOrder(OrderSource store, std::string_view orderId)
{
    std::optional<PayOrder> found;
    for (const std::string& line : ordersAt(store)) {
        const PayOrder order = orderOf(line);
        if (!order.orderId.empty() && (orderId.empty() || order.orderId == orderId))
            found = order;
    }
    return found;
}

// Searches the list of the order's payMode, so that must be the store under which it was kept.
// Lines are compared by id, and a repeated order goes with all its copies.
void forgetOrder(const PayOrder& order)
{
    std::vector<std::string> orders = ordersAt(order.payMode);
    std::erase_if(orders,
                  [&order](const std::string& line) { return orderOf(line).orderId == order.orderId; });
    setOrdersAt(order.payMode, orders);
}

} // namespace pay
