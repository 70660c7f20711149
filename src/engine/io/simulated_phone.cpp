/*
 * Plays the native side of a phone within the process. Each call is noted first; then either the
 * report set for its method goes out, or the store, the notifications and the QQ groups look in
 * turn whether the method is theirs. Reports are made before call returns its fixed answer.
 * Payments stay in unfinished_ until the game finishes them, and notifications stay in pending_
 * until advance finds them due or they are removed.
 */
#include "engine/io/simulated_phone.hpp"

#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/io/native_store.hpp"

#include <random>

namespace {

constexpr std::string_view PAY_RESULT = "java_nativePayresult";
// GOOGLE_PLAY is also a border: payments with a higher mode belong to a publishing channel and are
// told to channelIsPaid.
constexpr int APP_STORE = 1, PAYPAL = 4, GOOGLE_PLAY = 5, LAST_WITH_ONE_FOR_PAID = 7;

// Receipts end up in the keys of unfinished_, so two random numbers make it unlikely that one
// payment replaces another.
std::string newReceipt()
{
    std::random_device chance;
    return concat(SIMULATED_RECEIPT, std::int64_t(chance()), '-', std::int64_t(chance()));
}

// The whole text of this record is the payment's detail and its key in unfinished_. The game has
// to hand back exactly this text to finish the payment.
std::string purchaseRecord(const Json& request, std::string_view receipt)
{
    return JsonWriter()
        .member("orderId", concat("store-", receipt))
        .member("developerPayload", request["orderid"].toText())
        .member("itemId", request["goodmark"].toText())
        .member("purchaseToken", receipt)
        .text();
}

// Takes the method's name on either system, so that one simulated phone serves both builds. Where
// only one system knows a step, the callers compare with that name alone.
bool is(std::string_view method, const NativeMethod& wanted)
{
    return method == wanted.android || method == wanted.ios;
}

} // namespace

SimulatedPhone::SimulatedPhone()
    : answers{{"onGetVersionName", "2.9"},
              {"onGetPackageName", "game.cairnhold.simulated"},
              {"onGetDefaultLanguageCode", "en"},
              {"onGetRegistrationID", "simulated"},
              {"getBundleIdentifier", "game.cairnhold.simulated"},
              {"onGetChannelType", "4000"},
              {"isChannelSDKInitFinshed", "true"}},
      reports{
          {"addLogin",
           {"java_nativeInsertAccountData",
            R"({"username":"channel_player","accesstoken":"simulated","sid":"channel_player","channelType":4000})"}},
          {"addLogout", {"java_gotoLogin", R"({"action":1})"}},
          {"callShare", {"java_shareActionResult", R"({"success":true})"}},
          {"onClickShare", {"java_QGShareActionResult", R"({"action":1})"}},
          {"onRequestFacebookLogin",
           {"java_thirdPartyLoginResult",
            R"({"platform":1,"state":1,"access_token":"simulated","uid":"facebook_player"})"}},
          {"onRequestGooglePlusLogin",
           {"java_thirdPartyLoginResult", R"({"platform":2,"state":1,"access_token":"google_player"})"}}}
{}

void SimulatedPhone::installQQEdition()
{
    answers["onGetPackageName"] = "game.cairnhold.durevudezozeZivovIzuvuzid";
    // Only the JSON is replaced; the callback stays as the constructor set it.
    reports["addLogin"].json =
        R"({"accesstoken":"simulated","sid":"qq_player","channelType":3000,"expiresTime":"4102444800000"})";
    reports.erase("addLogout"); // QQ lets the game's own account stay
}

std::optional<std::string> SimulatedPhone::call(std::string_view method, std::string_view json)
{
    calls.emplace_back(method, json);
    // A report set for a method replaces all acting below. This is how a test lets a payment fail:
    // nothing is then kept in unfinished_ either.
    if (const auto due = reports.find(method); due != reports.end()) {
        report(due->second.callback, due->second.json);
    } else {
        // Text that isn't JSON becomes an empty value, so methods that are called without
        // arguments pass through as well.
        const Json request = Json::parse(json).value_or(Json());
        actAsStore(method, request);
        keepNotifications(method, request);
        actAsQQGroups(method, request);
    }
    const auto answer = answers.find(method);
    return answer == answers.end() ? "" : answer->second;
}

void SimulatedPhone::actAsStore(std::string_view method, const Json& request)
{
    // Only this method names its way of paying in the request. The two below stand for one way
    // each, so the mode is fixed here.
    if (is(method, native::addPayItem))
        pay(int(request["payMode"].toInt()), request);
    else if (method == native::onRequestPayPal.ios)
        pay(PAYPAL, request);
    else if (method == native::requestPayment.ios)
        pay(APP_STORE, request);
    else if (method == native::requestProducts.ios || method == native::requestMoreProducts.ios)
        report("storeProductsResult", JsonWriter()
                                          .member("all", method == native::requestMoreProducts.ios)
                                          .member("code", ProductsResult::ON_SALE)
                                          .text());
    else if (method == native::finishPayment.android)
        unfinished_.erase(request["data"].toText());
    else if (method == native::reportUnfinishedPayments.android)
        for (const auto& [detail, result] : unfinished_) {
            // The stored result is enough to tell the payment again: up to GOOGLE_PLAY the game
            // hears it once more, above that the channel's server does. The key is then the bare
            // receipt, since pay wraps it into a record for Google Play only.
            const Json payment = Json::parse(result).value_or(Json());
            if (payment["payMode"].toInt() <= GOOGLE_PLAY)
                report(PAY_RESULT, result);
            else if (channelIsPaid)
                channelIsPaid(payment["orderid"].toText(), detail);
        }
}

void SimulatedPhone::pay(int payMode, const Json& request)
{
    const std::string receipt = newReceipt();
    const std::string detail = payMode == GOOGLE_PLAY ? purchaseRecord(request, receipt) : receipt;
    // The success mark depends on the mode: mode 5 reports a count of 1, while mode 8 reports 0
    // for a payment that succeeded just as well.
    const std::string result = JsonWriter()
                                   .member("payMode", payMode)
                                   .member("count", payMode <= LAST_WITH_ONE_FOR_PAID ? 1 : 0)
                                   .member("data", detail)
                                   .member("orderid", request["orderid"].toText())
                                   .text();
    // Kept before anyone is told, so that a game which finishes the payment while it hears of it
    // finds the entry to erase.
    unfinished_[detail] = result; // a channel's payment is finished by its server, not by the game
    // The channel's server hears of the payment before the game does.
    if (payMode > GOOGLE_PLAY && channelIsPaid)
        channelIsPaid(request["orderid"].toText(), receipt);
    report(PAY_RESULT, result);
}

void SimulatedPhone::keepNotifications(std::string_view method, const Json& request)
{
    // The identifier is the key, so a second notification with the same one replaces the first.
    // The interval is in seconds and is multiplied before it is cut to whole milliseconds: 2.5
    // becomes 2500.
    if (is(method, native::addLocalNotification))
        pending_[request["requestIdentifier"].toText()] = {
            request["title"].toText(),
            now_ + Millis(std::int64_t(1000 * request["timeInterval"].toNumber()))};
    else if (is(method, native::removeLocalNotification))
        pending_.erase(request["identifiers"].toText());
    else if (is(method, native::removeAllLocalNotification))
        pending_.clear();
}

// Takes the time itself, not the step since the last call. What is due exactly now is announced
// too, in the order of the identifiers and not of the due times.
void SimulatedPhone::advance(Millis now)
{
    now_ = now;
    std::erase_if(pending_, [this](const auto& entry) {
        if (entry.second.due > now_)
            return false;
        logInfo("the phone announces: ", announced.emplace_back(entry.second.title));
        return true;
    });
}

void SimulatedPhone::actAsQQGroups(std::string_view method, const Json& request)
{
    const std::string alliance = request["groupid"].toText();
    // The response travels as a text inside the outer JSON, so it is written out twice and the
    // receiver has to parse it twice.
    const auto answer = [this](std::string_view callback, const JsonWriter& response) {
        report(callback, JsonWriter().member("action", 1).member("response", response.text()).text());
    };
    if (is(method, native::onRequestQGCheckBindGameGroup)) {
        // Asking about an alliance without a group makes an entry with an empty name, and that
        // empty name is the answer. After binding, the name given there comes back.
        const std::string& name = groups_[alliance];
        answer("java_QGCheckBindGameGroupActionResult", JsonWriter()
                                                            .member("retCode", 0)
                                                            .member("gc", alliance)
                                                            .member("group_key", alliance)
                                                            .member("group_name", name));
    } else if (is(method, native::onRequestQGBindGameGroup)) {
        groups_[alliance] = request["groupname"].toText();
        answer("java_QGBindGameGroupActionResult", JsonWriter().member("ret", 0));
    } else if (is(method, native::onRequestQGUnbindGameGroup)) {
        groups_.erase(alliance);
        answer("java_QGUnbindGameGroupActionResult", JsonWriter().member("retCode", 0));
    } else if (is(method, native::onRequestQGJoinGameGroup)) {
        answer("java_QGJoinGameGroupActionResult", JsonWriter().member("ret", 0));
    }
}
