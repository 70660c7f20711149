// Where a player chooses how to pay, and the web page that takes a payment within the game. Both close when
// the products come anew, as they do after a purchase.
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/products.hpp"
#include "kit/build.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "pay/pay_manager.hpp"

namespace pay {
namespace {

constexpr bool isGooglePlayPackage = false; // no edition is sold there yet

struct StoreButton
{
    std::string_view name;
    OrderSource store;
    // A pointer to the member, not the set itself: the table can be constant, and the player's own
    // set is looked up when the view opens.
    std::set<int> RechargePart::*openStores;
    // The number that is sought in openStores. It equals store unless given, as for PAYPAL_PAGE,
    // which opens as PAYPAL_IOS but is listed as PAYPAL.
    OrderSource listedAs = store;
};
constexpr auto IOS = &RechargePart::paymentIOSChanels;
constexpr auto ANDROID = &RechargePart::paymentAndroidChanels;
constexpr StoreButton APP_STORE{"iosAppleBtn", ORDER_SOURCE_APPLE, IOS};
constexpr StoreButton PAYPAL_PAGE{"iosPaypalBtn", ORDER_SOURCE_PAYPAL_IOS, IOS, ORDER_SOURCE_PAYPAL};
constexpr StoreButton GOOGLE_PLAY{"androidGooglePlayBtn", ORDER_SOURCE_GOOGLEPLAY, ANDROID};
constexpr StoreButton PAYPAL{"androidPaypalBtn", ORDER_SOURCE_PAYPAL, ANDROID};
constexpr StoreButton ALIPAY{"AliPayBtn", ORDER_SOURCE_ALIPY, ANDROID};
constexpr StoreButton WECHAT{"WeChatPayBtn", ORDER_SOURCE_WEIXIN, ANDROID};

// The buttons of this build, whether or not the player may use them; PayView decides that.
// Anything but Android gets the iOS choice.
std::vector<StoreButton> storesOf(const BuildProfile& build)
{
    // A build with a single language counts as Chinese, whatever texts() says.
    const bool chinese = !build.MULTI_LANGUAGE_VERSION() || texts().language() == "hans";
    if (build.platform != Platform::Android)
        return chinese ? std::vector{APP_STORE, ALIPAY, WECHAT} : std::vector{APP_STORE, PAYPAL_PAGE};
    std::vector stores = chinese ? std::vector{ALIPAY, WECHAT} : std::vector<StoreButton>{PAYPAL};
    if (build.MULTI_LANGUAGE_VERSION() && isGooglePlayPackage)
        stores.insert(stores.begin(), GOOGLE_PLAY);
    return stores;
}

// Either line may be missing. The line break is added just when both are there, and with neither
// the text is empty.
std::string numbersOf(const BuildProfile& build)
{
    std::string lines = build.playerGroup.empty() ? "" : concat("官方群:", build.playerGroup);
    if (!build.serviceAccount.empty())
        lines += concat(lines.empty() ? "" : "\n", "客服QQ:", build.serviceAccount);
    return lines;
}

// Channel packages show no contact. The numbers are for builds with one language and for union
// packages read in "hans"; the others get the translated text.
std::string contactOf(const BuildProfile& build)
{
    if (build.isChannelPackage())
        return "";
    const bool ofUnion = isUnionPackage(build, session().device.bridge.getAppBundleIdentifierMark());
    if (!build.MULTI_LANGUAGE_VERSION() || (ofUnion && texts().language() == "hans"))
        return numbersOf(build);
    return concat(tr("PAYVIEW_CONTACT_CUSTOMER_SERVICE"), '\n', tr("SETTINGVIEW_SKYPE"));
}

// Shows the buttons that storesOf names and doesn't touch the others, so those stay as the form
// has them.
class PayView : public Screen
{
public:
    explicit PayView(const RechargeData& product) : Screen("payView", {.popIn = "bg"}), product_(product)
    {
        const BuildProfile& build = session().device.profile;
        setShown("Panel_diamonds", product.diamond > 0);
        setText("Text_diamonds", product.diamond);
        setText("Text_price", priceTextOf(product));
        setText("Text_contact", contactOf(build));
        for (const StoreButton& button : storesOf(build)) {
            setShown(button.name, true);
            // A store that is closed to this player keeps its button, but inactive.
            setActive(button.name,
                      (session().user.get<RechargePart>().*button.openStores).contains(button.listedAs));
            // The store is copied into the handler, because the list of buttons is gone after the
            // loop.
            onClick(button.name, [this, store = button.store] { payIn(store); });
        }
        on(MsgCode::RECHARGE, [this](const Content&) { close(); });
    }

private:
    // A store without an order path sells on a web page, so its address is opened directly. For
    // the others an order has to be opened first, and the payment follows from that.
    void payIn(OrderSource store) const
    {
        if (orderPathOf(store).empty())
            openPage(getIAPUrl(store, product_));
        else
            getOrderId(store, product_);
    }

    // A copy, since the buttons are pressed long after the caller's reference may have ended.
    const RechargeData product_;
};

class PayWebView : public Screen
{
public:
    // A touch beside the page must not close it, as that would break off a payment under way. The
    // store has no part in the address; it merely decides whether the picture of the payment is
    // shown.
    PayWebView(const std::string& address, OrderSource store)
        : Screen("payWebView", {.popIn = "bg", .backdropCloses = false})
    {
        the<WebView>("Web_page").open(address);
        setShown("Image_payType", store != ORDER_SOURCE_NONE);
        on(MsgCode::RECHARGE, [this](const Content&) { close(); });
    }
};

const GalleryEntry webPayment("Web payment", [] {
    open<PayWebView>(concat("http://127.0.0.1", WEB_ORDER_PATH), ORDER_SOURCE_ZELK_XSOLLA);
});

} // namespace

void openPayView(const RechargeData& product)
{
    open<PayView>(product);
}

void openPayWebView(const std::string& address, OrderSource store)
{
    open<PayWebView>(address, store);
}

} // namespace pay
