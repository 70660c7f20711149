/*
 * Passes calls to the phone's own code and turns the JSON it reports back into typed results.
 * Requests and questions go through ask(), which picks the method name for the platform and gives
 * no answer without a phone. Reports take the other way: receive() reads the JSON, builds a result
 * and has later() queue it with a due time, then update() raises those that are due on `results`.
 * So listeners hear nothing until update() is called, even for a report without delay.
 */
#include "engine/io/native_bridge.hpp"

#include "engine/base/text.hpp"
#include "engine/io/browser.hpp"
#include "engine/io/native_store.hpp"

#include <algorithm>
#include <cstdlib>

namespace {

// The phone returns to the game before it hears of these.
constexpr Millis AFTER_SIGN_IN = 1s;
constexpr Millis AFTER_PAYMENT = 2s;

constexpr std::string_view ATTRIBUTED_BUNDLE = "durevudezozeZivovIzuvuzid";

// Desktops tell it as "zh_CN.UTF-8".
std::string desktopLanguage()
{
    // The first variable that is set and not empty decides, so LC_ALL overrides the other two.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const value = std::getenv(variable);
        if (!value || !*value)
            continue;
        const std::string language = std::string(value).substr(0, 2);
        return language == "zh" ? "hans" : language;
    }
    return "";
}

OutsideSignIn channelAccount(const Json& data)
{
    // Without a `state` the sign-in counts as complete. The division drops the number within the
    // type: 3012 becomes channel type 3.
    return {.platform = SignInPlatform::TPL_PLATFORM_CHANNEL,
            .state = AuthState(data["state"].toInt(int(AuthState::MSG_AUTH_COMPLETE))),
            .accesstoken = data["accesstoken"].toText(),
            .sid = data["sid"].toText(),
            .username = data["username"].toText(),
            .channelType = int(data["channelType"].toInt()) / 1000,
            .expiresTime = data["expiresTime"].toText("-1")};
}

OutsideSignIn thirdPartyAccount(const Json& data)
{
    // `appId` stays absent, rather than empty, where the phone sends none, so that listeners can
    // tell the two apart.
    return {.platform = SignInPlatform(data["platform"].toInt()),
            .state = AuthState(data["state"].toInt()),
            .accesstoken = data["access_token"].toText(),
            .sid = data["uid"].toText(),
            .appId = data.has("appId") ? std::optional(data["appId"].toText()) : std::nullopt};
}

QQGroupResult groupResult(QQGroupResult::Request request, const Json& data)
{
    // `response` is itself JSON written as text, so it needs a second parse. Where that fails the
    // result still goes out, with an empty response.
    return {request, data["action"].toInt() == 1, Json::parse(data["response"].textView()).value_or(Json())};
}

} // namespace

NativeBridge::NativeBridge(const Clock& clock, Build build, NativeSide* phone)
    : clock_(clock), build_(std::move(build)), phone_(phone)
{
    if (phone_)
        phone_->report = [this](std::string_view callback, std::string_view json) {
            receive(callback, json);
        };
}

std::optional<std::string> NativeBridge::ask(const NativeMethod& method, const JsonWriter& argument)
{
    const std::string_view name = build_.platform == Platform::Ios ? method.ios : method.android;
    // Only iOS takes the second name; a desktop build that is given a phone uses the Android one.
    // An empty name ends here without a call.
    return phone_ && !name.empty() ? phone_->call(name, argument.text()) : std::nullopt;
}

bool NativeBridge::request(const NativeMethod& method, const JsonWriter& argument)
{
    // An empty text is an answer too, and counts as success.
    return ask(method, argument).has_value();
}

std::string NativeBridge::getAppPackageBaseVersion()
{
    const std::string version = ask({"onGetVersionName", "getAppVersion"}).value_or(build_.version);
    const auto parts = split(version, '.');
    // On iOS "1.2.3" becomes "1.2", while "1.2" stays as it is. Other platforms keep the whole
    // version.
    return build_.platform == Platform::Ios && parts.size() > 2 ? concat(parts[0], '.', parts[1]) : version;
}

std::string NativeBridge::getAppBundleIdentifier()
{
    return ask({"onGetPackageName", "getBundleIdentifier"}).value_or(build_.bundleId);
}

std::string NativeBridge::getAppBundleIdentifierMark()
{
    const std::string identifier = getAppBundleIdentifier();
    const auto parts = split(identifier, '.');
    // The third part, or the last where there are fewer: "com.example.game.beta" gives "game",
    // "com.example" gives "example". The test for empty keeps `size() - 1` from wrapping around.
    return parts.empty() ? "" : std::string(parts[std::min<std::size_t>(parts.size() - 1, 2)]);
}

std::string NativeBridge::getCurDeviceLanguageSetting()
{
    if (!phone_)
        return desktopLanguage();
    const auto told = ask({"onGetDefaultLanguageCode", "getCurDeviceLanguageSetting"});
    return std::string(trim(told.value_or("")));
}

std::string NativeBridge::getJPushRegistrationID()
{
    const auto id = ask({"onGetRegistrationID", "getJPushRegistrationID"});
    // The phone may answer with the word "error" instead of an id; callers get an empty text for
    // that.
    return build_.registers && id && *id != "error" ? *id : "";
}

bool NativeBridge::openAppStore(std::string_view url)
{
    switch (build_.platform) {
    case Platform::Android:
        return openInBrowser(url);
    case Platform::Ios:
        return isWebAddress(url) && request({"", "openAppstore"}, JsonWriter().member("url", url));
    case Platform::Desktop:
        break;
    }
    return false;
}

bool NativeBridge::unzipResourcePackage(std::string_view folder)
{
    return request({"", "unzipResourcePackage"}, JsonWriter().member("resPath", folder));
}

bool NativeBridge::endGame()
{
    // `canQuit` comes first, so a build that may not quit never asks the phone to.
    return build_.canQuit && request({"endGame", "onExitApplication"});
}

bool NativeBridge::isChannelSDKInitFinshed()
{
    // Without a phone there is nothing to wait for, so it counts as finished. A phone that gives
    // no answer counts as not finished.
    return !phone_ || ask({"isChannelSDKInitFinshed", "isChannelSDKInitFinshed"}) == "true";
}

std::string NativeBridge::getChannelMark()
{
    return ask({"onGetChannelMark", "onGetChannelMark"}).value_or("");
}

int NativeBridge::getChannelType()
{
    // The number is handed over whole, unlike the `channelType` of a sign-in, which is already
    // divided by 1000.
    return int(parseInt(ask({"onGetChannelType", "onGetChannelType"}).value_or("")).value_or(0));
}

void NativeBridge::sendAppFlyerEvents(const NativeMethod& event, const JsonWriter& details)
{
    if (build_.platform == Platform::Ios || getAppBundleIdentifierMark() == ATTRIBUTED_BUNDLE)
        request(event, details);
}

template<class Result>
void NativeBridge::later(Millis delay, Result result)
{
    // The result is kept by its own type inside the closure, so one queue holds results of all
    // types.
    reports_.push_back(
        {clock_.elapsed() + delay, [this, result = std::move(result)] { results.raise(result); }});
}

void NativeBridge::receive(std::string_view callback, std::string_view json)
{
    std::string problem;
    const std::optional<Json> read = Json::parse(json, &problem);
    if (!read) {
        logWarning(callback, " can't be read: ", problem);
        return;
    }
    const Json& data = *read;
    // Both meanings of java_gotoLogin depend on `action`: 1 is a sign-out and has to be tested
    // first, since the branch after it takes every other value as a switch of account.
    if (callback == "java_nativeInsertAccountData")
        later(AFTER_SIGN_IN, channelAccount(data));
    else if (callback == "java_thirdPartyLoginResult")
        later(0s, thirdPartyAccount(data));
    else if (callback == "java_gotoLogin" && data["action"].toInt() == 1)
        later(0s, SignedOutOutside());
    else if (callback == "java_gotoLogin")
        later(0s, SwitchedAccountOutside{channelAccount(data)});
    else if (callback == "java_nativePayresult")
        later(AFTER_PAYMENT, PayResult{data["data"].toText(), int(data["count"].toInt()),
                                       int(data["payMode"].toInt()), data["orderid"].toText()});
    else if (callback == "storeProductsResult")
        later(0s, ProductsResult{data["all"].toBool(), int(data["code"].toInt())});
    else if (callback == "java_shareActionResult")
        later(0s, ShareResult{data["success"].toBool()});
    else if (callback == "java_QGShareActionResult")
        later(0s, ShareResult{data["action"].toInt() == 1});
    else if (callback == "java_QGJoinGameGroupActionResult")
        later(AFTER_SIGN_IN, groupResult(QQGroupResult::Join, data));
    else if (callback == "java_QGBindGameGroupActionResult")
        later(AFTER_SIGN_IN, groupResult(QQGroupResult::Bind, data));
    else if (callback == "java_QGUnbindGameGroupActionResult")
        later(AFTER_SIGN_IN, groupResult(QQGroupResult::Unbind, data));
    else if (callback == "java_QGCheckBindGameGroupActionResult")
        later(AFTER_SIGN_IN, groupResult(QQGroupResult::Check, data));
    else
        logWarning("the phone reports an unknown ", callback);
}

void NativeBridge::update()
{
    // What is handed on may bring further reports.
    std::vector<std::function<void()>> due;
    // Due reports leave the queue before any is handed on. A listener whose request makes the
    // phone report at once adds to `reports_`, which would upset a loop still running over it;
    // that new report waits for the next update().
    std::erase_if(reports_, [&](Report& report) {
        const bool ready = report.due <= clock_.elapsed();
        if (ready)
            due.push_back(std::move(report.handOn));
        return ready;
    });
    for (const auto& handOn : due)
        handOn();
}
