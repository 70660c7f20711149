// The way to what only the device's own code can do: outside sign-ins, stores, notifications, sharing.
//
// A phone brings a NativeSide. A desktop has none: its requests do nothing, its questions have fixed answers.
// What takes the phone longer is reported later, to whoever listens then: `bridge.results.on<PayResult>(…)`.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/json.hpp"
#include "engine/base/signals.hpp"
#include "engine/io/platform.hpp"

// The phone's own code. A call names a method and hands it a JSON object; nothing comes back where it fails.
class NativeSide
{
public:
    virtual ~NativeSide() = default;
    virtual std::optional<std::string> call(std::string_view method, std::string_view json) = 0;

    // Reports what a call has led to: a callback's name and a JSON object. Set by the bridge.
    std::function<void(std::string_view callback, std::string_view json)> report;
};

// What a method is called on either phone; empty: that phone has none.
struct NativeMethod
{
    std::string_view android;
    std::string_view ios;
};

// Requests that give no answer of their own.
namespace native {
inline constexpr NativeMethod addLogin{"addLogin", "OnRequestChannelLogin"}; // through the publishing channel
inline constexpr NativeMethod addLogout{"addLogout", "OnRequestChannelLogout"};
inline constexpr NativeMethod onRequestFacebookLogin{"onRequestFacebookLogin", "OnRequestAuthFacebook"};
inline constexpr NativeMethod onRequestGooglePlusLogin{"onRequestGooglePlusLogin", "OnRequestAuthGmail"};
inline constexpr NativeMethod LoginEvent{"", "LoginEvent"};
inline constexpr NativeMethod submitExtendData{"submitExtendData", "OnRequestChannelSubmitData"};

// Events for those who count installations; sent with sendAppFlyerEvents.
inline constexpr NativeMethod OnAppsFlyerCompleteRegistration{"OnAppsFlyerCompleteRegistration",
                                                              "OnAppsFlyerCompleteRegistration"};
inline constexpr NativeMethod OnAppsFlyerLogin{"OnAppsFlyerLogin", "OnAppsFlyerLogin"};
inline constexpr NativeMethod OnAppsFlyerInitiatedCheckout{"OnAppsFlyerInitiatedCheckout",
                                                           "OnAppsFlyerInitiatedCheckout"};
inline constexpr NativeMethod OnAppsFlyerPurchase{"OnAppsFlyerPurchase", "OnAppsFlyerPurchase"};

inline constexpr NativeMethod addPayItem{"addPayItem", "OnRequestChannelPay"};
inline constexpr NativeMethod onRequestPayPal{"", "OnRequestPayPalInterface"};

inline constexpr NativeMethod requestShareAction{"callShare", "OnRequestShareAction"};

inline constexpr NativeMethod addLocalNotification{"onAddLocalNotification", "OnAddLocalNotification"};
inline constexpr NativeMethod removeLocalNotification{"onRemoveLocalNotification", "OnRemoveNotification"};
inline constexpr NativeMethod removeAllLocalNotification{"onClearLocalNotifications",
                                                         "OnRemoveAllNotification"};

inline constexpr NativeMethod onRequestQGSetOpenidAndToken{"setOpenidAndToken", ""};
inline constexpr NativeMethod onRequestQGShare{"onClickShare", ""};
inline constexpr NativeMethod onRequestQGMakeFriend{"gameMakeFriend", ""};
inline constexpr NativeMethod onRequestQGJoinGameGroup{"gameJoinQQGroup", ""};
inline constexpr NativeMethod onRequestQGBindGameGroup{"gameBindGroup", ""};
inline constexpr NativeMethod onRequestQGUnbindGameGroup{"unBindGroup", ""};
inline constexpr NativeMethod onRequestQGCheckBindGameGroup{"checkBindGroup", ""};
} // namespace native

// How an outside sign-in or payment has ended.
enum class AuthState
{
    MSG_AUTH_COMPLETE = 1,
    MSG_AUTH_ERROR = 2,
    MSG_AUTH_CANCEL = 3
};

enum class SignInPlatform
{
    TPL_PLATFORM_FACEBOOK = 1,
    TPL_PLATFORM_GOOGLEPLUS = 2,
    TPL_PLATFORM_CHANNEL = 3 // a publishing channel, or QQ
};

struct OutsideSignIn
{
    SignInPlatform platform = SignInPlatform::TPL_PLATFORM_CHANNEL;
    AuthState state = AuthState::MSG_AUTH_COMPLETE;
    std::string accesstoken{};
    std::string sid{}; // who signed in, as the platform knows them
    std::string username{};
    std::optional<std::string> appId{};
    int channelType = 0;
    std::string expiresTime = "-1";
};
struct SignedOutOutside // in the channel's own menus
{};
struct SwitchedAccountOutside
{
    OutsideSignIn account;
};
struct PayResult
{
    std::string id; // the store's detail
    int state = 0;  // means another thing for each store
    int payMode = 0;
    std::string orderId{}; // the request's `orderid`, where the phone hands it back
};
struct ShareResult
{
    bool success = false;
};
struct QQGroupResult
{
    enum Request : int
    {
        Join,
        Bind,
        Unbind,
        Check
    };
    Request request;
    bool done = false;
    Json response; // of the QQ service
};

class NativeBridge
{
public:
    struct Build
    {
        Platform platform = Platform::Desktop;
        std::string version{};  // where the device has no answer
        std::string bundleId{}; // the same
        bool registers = true;  // for push notifications
        bool canQuit = false;   // an iOS app rarely may
    };

    NativeBridge(const Clock& clock, Build build, NativeSide* phone = nullptr);

    // False where the device can't do it.
    bool request(const NativeMethod& method, const JsonWriter& argument = {});
    // Hands on what the phone has reported; once a frame.
    void update();
    Signals results;

    // App and device
    [[nodiscard]] std::string getAppPackageBaseVersion();
    [[nodiscard]] std::string getAppBundleIdentifier();
    [[nodiscard]] std::string getAppBundleIdentifierMark();
    [[nodiscard]] std::string getCurDeviceLanguageSetting(); // "en", "hans", …; empty when unknown
    [[nodiscard]] std::string getJPushRegistrationID();
    bool openAppStore(std::string_view url);
    bool unzipResourcePackage(std::string_view folder);
    bool endGame(); // false where the player has to do it

    // The publishing channel; only of interest in its builds
    [[nodiscard]] bool isChannelSDKInitFinshed();
    [[nodiscard]] std::string getChannelMark();
    [[nodiscard]] int getChannelType(); // × 1000, and a number within that type; 0 without an answer

    // Only one edition counts its installations on Android.
    void sendAppFlyerEvents(const NativeMethod& event, const JsonWriter& details);

private:
    struct Report
    {
        Millis due;
        std::function<void()> handOn;
    };

    [[nodiscard]] std::optional<std::string> ask(const NativeMethod& method, const JsonWriter& argument = {});
    void receive(std::string_view callback, std::string_view json);
    template<class Result>
    void later(Millis delay, Result result);

    const Clock& clock_;
    const Build build_;
    NativeSide* const phone_;
    std::vector<Report> reports_;
};
