#include "pay/pay_manager.hpp"

#include "data/texts.hpp"
#include "engine/io/native_store.hpp"
#include "engine/ui/services.hpp"
#include "game/open/offers.hpp"
#include "game/scenes.hpp"
#include "kit/build.hpp"
#include "kit/dialogs.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "model/feature_buttons.hpp"
#include "net/codes.hpp"
#include "pay/reports.hpp"
#include "start/channel.hpp"
#include "start/login_server.hpp"

#include <set>

namespace pay {
namespace {

constexpr int PAID = 1;     // in the stores whose payments are verified
constexpr int VERIFIED = 1; // the pay server's `rs`; any other than these decides nothing
constexpr int REFUSED = 0;
constexpr Seconds STORE_IS_AWAITED = 60s;                 // a result that comes later still counts
constexpr Seconds FIRST_PAUSE = 2s, LONGEST_PAUSE = 300s; // between inquiries of the App Store

const BuildProfile& build()
{
    return session().device.profile;
}

NativeBridge& bridge()
{
    return session().device.bridge;
}

OrderSource storeOfChannel()
{
    switch (ChannelType(getChannelPackageType(build(), bridge()))) {
    case ChannelType::CHANNEL_TYPE_QUICK:
        return ORDER_SOURCE_QUICK;
    case ChannelType::CHANNEL_TYPE_MORRIN:
        return ORDER_SOURCE_MORRIN;
    case ChannelType::CHANNEL_TYPE_TALVEK:
        return ORDER_SOURCE_TALVEK;
    case ChannelType::CHANNEL_TYPE_ZELK:
        return ORDER_SOURCE_ZELK;
    case ChannelType::CHANNEL_TYPE_BRENNOR:
        return ORDER_SOURCE_BRENNOR;
    case ChannelType::CHANNEL_TYPE_ZELK_SUB_1:
        return ORDER_SOURCE_ZELK_SUB_1;
    default:
        return ORDER_SOURCE_NONE;
    }
}

void sendThirdPartyPay(OrderSource store, const RechargeData& product)
{
    if (store != ORDER_SOURCE_ZELK_XSOLLA)
        return;
    if (build().platform == Platform::Desktop)
        openPage(getIAPUrl(store, product));
    else if (isInGameState())
        openPayWebView(getIAPUrl(store, product), store);
}

// The jump list names the editions that sell on a web site of their own.
void routeOnIos(const RechargeData& product, const Json& jumpList)
{
    const std::string bundle = bridge().getAppBundleIdentifier();
    if (bundle.empty())
        return;
    if (!isFeatureOpen(OpenButtonID_Iap))
        return getOrderId(ORDER_SOURCE_APPLE, product);
    std::optional<std::string> site;
    for (const Json entry : jumpList)
        if (entry["bid"].toText() == bundle)
            site = entry["url"].toText();
    if (!site)
        return openPayView(product);
    confirm(tr("PAYVIEW_TIPS"), [site] { openPage(*site); });
}

void route(const RechargeData& product, const Json& jumpList)
{
    if (build().isChannelPackage())
        getOrderId(storeOfChannel(), product);
    else if (build().TPL_PAY_MARK > 0)
        sendThirdPartyPay(OrderSource(build().TPL_PAY_MARK), product);
    else if (build().platform == Platform::Ios)
        routeOnIos(product, jumpList);
    else
        openPayView(product);
}

JsonWriter payRequest(const PayOrder& order)
{
    const LordPart& lord = session().user.lord;
    return describeRole()
        .member("price", order.price)
        .member("uid", lord.uid)
        .member("uname", lord.name)
        .member("orderid", order.orderId)
        .member("payMode", int(order.payMode))
        .member("goodmark", order.itemId)
        .member("shortDescription", order.name)
        .member("currencyCode", order.currencyCode);
}

// False where this device has no such store.
bool handToStore(const PayOrder& order)
{
    const Platform platform = build().platform;
    if (order.payMode == ORDER_SOURCE_APPLE)
        return bridge().request(native::requestPayment, JsonWriter()
                                                            .member("productId", order.itemId)
                                                            .member("quantity", 1)
                                                            .member("orderid", order.orderId));
    if (order.payMode == ORDER_SOURCE_PAYPAL && platform == Platform::Ios)
        return bridge().request(native::onRequestPayPal, JsonWriter()
                                                             .member("price", order.price)
                                                             .member("shortDescription", order.name)
                                                             .member("currencyCode", order.currencyCode)
                                                             .member("orderid", order.orderId));
    const bool ofAndroid = order.payMode == ORDER_SOURCE_PAYPAL || order.payMode == ORDER_SOURCE_GOOGLEPLAY;
    return (isChannel(order.payMode) || (ofAndroid && platform == Platform::Android)) &&
           bridge().request(native::addPayItem, payRequest(order));
}

// Gives the address that verifies the payment. The store lets go of it only when that is on the disk.
std::string takeOver(const PayResult& payment, std::string_view orderId)
{
    const std::string address = conIAPUrl(OrderSource(payment.payMode), orderId, payment.id);
    addToPayOrderLog(address);
    bridge().request(native::finishPayment, JsonWriter().member("data", payment.id));
    return address;
}

// Gives the pay server's verdict, with which the address has done its duty.
std::int64_t takeVerdict(const std::string& address, const HttpReply& reply)
{
    const std::int64_t verdict = reply.json()["rs"].toInt(-1);
    if (verdict == VERIFIED || verdict == REFUSED)
        dropFromPayOrderLog(address);
    return verdict;
}

class PayMgr : public Owner
{
public:
    PayMgr()
    {
        keep(bridge().results.on<PayResult>([this](const PayResult& result) { PayResultCheck(result); }));
        keep(bridge().results.on<ProductsResult>(
            [this](const ProductsResult& result) { takeProducts(result); }));
        on(MsgCode::ROLE_INFO, [this](const Content&) {
            checkIapOrder();
            inquireAllItem();
        });
        on(MsgCode::ANALYSIS_WEB_PAY_INFOS, [this](const Content& payment) {
            reportPurchase(payment);
            endWait(); // a channel need not report its success to the phone as well
            if (build().isChannelPackage())
                showTips(tr("USE_BUY_SUCCEED"));
        });
    }

    void begin(const RechargeData& product)
    {
        step_ = get(loginServer().jumplinkUrl(), [product](const HttpReply& reply) {
            if (reply.ok())
                route(product, reply.json());
            else
                showTipsMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
        });
    }

    void order(OrderSource store, const RechargeData& product)
    {
        const std::string address = getIAPUrl(store, product);
        if (!address.empty() && !busy_)
            step_ = get(address, [this, id = product.id](const HttpReply& reply) {
                checkOut({reply.json(), id});
            });
    }

private:
    void checkOut(PayOrder opened)
    {
        if (opened.orderId.empty()) {
            showTips(tr("USE_BUY_FAIL"));
            return reportFailedCheckout();
        }
        opened.itemId = storeProductOf(opened.itemId);
        reportCheckout(opened);
        if (opened.payMode != ORDER_SOURCE_APPLE || appleStoreInquireSucess_ ||
            !bridge().request(native::requestProducts,
                              JsonWriter().member("products", std::vector{opened.itemId})))
            return sendPayIAP(opened);
        showTips(tr("USE_OBATION_GOODS"));
        inquired_ = std::move(opened);
        awaitStore();
    }

    void takeProducts(const ProductsResult& result)
    {
        const bool onSale = result.code == ProductsResult::ON_SALE;
        if (result.all && onSale) {
            appleStoreInquireSucess_ = true;
        } else if (result.all) {
            inquiry_ = after(pause_, [this] { inquireAllItem(); });
            pause_ = std::min(pause_ * 2, LONGEST_PAUSE);
        } else if (const std::optional<PayOrder> opened = std::exchange(inquired_, {})) {
            endWait();
            onSale ? sendPayIAP(*opened) : showTips(tr("USE_OBATION_GOODS_FAIL"));
        }
    }

    void sendPayIAP(const PayOrder& opened)
    {
        keepOrder(opened);
        if (handToStore(opened))
            return awaitStore();
        forgetOrder(opened);
        if (opened.payMode == ORDER_SOURCE_APPLE)
            showTips(tr("USE_SUPPORT_IOS"));
    }

    void awaitStore()
    {
        busy_ = true;
        waiting_ = keep(showWait(Wait::Http));
        patience_ = after(STORE_IS_AWAITED, [this] { endWait(); });
    }

    void endWait()
    {
        busy_ = false;
        waiting_.stop();
        patience_.stop();
    }

    void PayResultCheck(const PayResult& result)
    {
        endWait();
        const auto store = OrderSource(result.payMode);
        const std::optional<PayOrder> kept = keptOrder(store, result.orderId);
        const bool paid = !isChannel(store) && result.state == PAID;
        if (!kept) {
            // Reported twice, or after very many others: the pay server knows the order still.
            if (paid && !result.orderId.empty())
                verifyQuietly(takeOver(result, result.orderId));
        } else if (paid) {
            const std::string address = takeOver(result, kept->orderId);
            forgetOrder(*kept);
            verify(address, *kept);
        } else {
            forgetOrder(*kept);
            tellUnpaid(*kept, result.state, result.id);
        }
    }

    void verify(const std::string& address, const PayOrder& paid)
    {
        get(address, [address, paid](const HttpReply& reply) {
            const std::int64_t verdict = takeVerdict(address, reply);
            if (verdict == VERIFIED) {
                showTips(tr("USE_BUY_SUCCEED"));
            } else if (verdict == REFUSED || !reply.ok()) {
                showTipsMessageDialog(tr("TID_LOGIN_IAP_FAILED"));
                reply.ok() ? reportRefusedReceipt(paid) : reportUnverified(paid);
            }
        });
    }

    void verifyQuietly(const std::string& address)
    {
        keep(session().device.network.get(
            address, [address](const HttpReply& reply) { takeVerdict(address, reply); }));
    }

    void checkIapOrder()
    {
        for (const std::string& address : getPayOrderLog())
            verifyQuietly(address);
        if (!busy_)
            bridge().request(native::reportUnfinishedPayments);
    }

    void inquireAllItem() const
    {
        if (build().platform != Platform::Ios || appleStoreInquireSucess_)
            return;
        std::set<std::string> products;
        for (const auto& [id, product] : session().user.get<RechargePart>().recharge)
            products.insert(storeProductOf(product.gid));
        bridge().request(native::requestMoreProducts,
                         JsonWriter().member("products", std::vector(products.begin(), products.end())));
    }

    Started step_;      // a purchase that no store has been handed yet gives way to the next
    bool busy_ = false; // a store is asked
    Started waiting_, patience_;

    bool appleStoreInquireSucess_ = false;
    std::optional<PayOrder> inquired_; // waits for the App Store to know its product
    Seconds pause_ = FIRST_PAUSE;
    Started inquiry_;
};
const InEverySession<PayMgr> payMgr;

const Provides purchase(checkChooseIap,
                        [](const RechargeData& product) { session().part<PayMgr>().begin(product); });

} // namespace

void getOrderId(OrderSource store, const RechargeData& product)
{
    session().part<PayMgr>().order(store, product);
}

} // namespace pay
