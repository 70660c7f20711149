/*
 * Obtains an account by registering, by a quick start, by recovering an old one, or by exchanging
 * a sign-in from another platform. The replies of the login server all pass through take(), which
 * tells the player the outcome and hands a complete account to found_. An outside sign-in has two
 * stages: the phone is asked first, its answer arrives as a signal, and only then is the login
 * server asked. The ways share one request_ and one wait_, and forget() drops whatever is pending.
 */
#include "start/accounts.hpp"

#include "data/texts.hpp"
#include "kit/build.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "start/login_server.hpp"

namespace {

// When this runs out only the wait on screen goes. asksPhone_ stays set, so a player who needs
// longer still gets in.
constexpr Seconds PATIENCE(60);     // the player signs in elsewhere meanwhile
constexpr Seconds CHANNEL_AGAIN(3); // time to read why, also where the channel answers by itself

struct Reason
{
    int number; // `rs`
    std::string_view text;
};
// Refusals with a text of their own; any other number is left to take().
constexpr Reason REASONS[] = {{-4, "TID_LOGIN_FAILED_HAS_ACCOUNT"_key},
                              {-3, "TID_LOGIN_UNKNOWN_ERROR"_key},
                              {-2, "TID_LOGIN_FAILED_PWD_NOT_MATCH"_key},
                              {-1, "TID_LOGIN_FAILED_ACCOUNT_NOT_MATCH"_key}};

struct OutsidePlatform
{
    SignInPlatform id;
    NativeMethod request;
    std::string_view method; // as those call it who count registrations
    std::string_view done;
    std::string_view failed;
    std::string_view cancelled;
    std::string_view unclear;
};
constexpr OutsidePlatform PLATFORMS[] = {
    {SignInPlatform::TPL_PLATFORM_FACEBOOK, native::onRequestFacebookLogin, "Regist by Facebook",
     "LOGINVIEW_TIPS_P1"_key, "LOGINVIEW_TIPS_P2"_key, "LOGINVIEW_TIPS_P3"_key, "LOGINVIEW_TIPS_P4"_key},
    {SignInPlatform::TPL_PLATFORM_GOOGLEPLUS, native::onRequestGooglePlusLogin, "Regist by Gmail",
     "LOGINVIEW_TIPS_P5"_key, "LOGINVIEW_TIPS_P6"_key, "LOGINVIEW_TIPS_P7"_key, "LOGINVIEW_TIPS_P8"_key},
    {SignInPlatform::TPL_PLATFORM_CHANNEL, native::addLogin, "Regist by Android Channel",
     "LOGINVIEW_CHANNEL_SIGNED_IN"_key, "LOGINVIEW_CHANNEL_FAILED"_key, "LOGINVIEW_CHANNEL_CANCELLED"_key,
     "LOGINVIEW_CHANNEL_UNKNOWN"_key}};

// Gives nullptr for a platform without a row. openOutsideLogin() uses the result unchecked, so it
// must be called only with platforms from the table.
const OutsidePlatform* find(SignInPlatform id)
{
    const auto found = std::ranges::find(PLATFORMS, id, &OutsidePlatform::id);
    return found == std::end(PLATFORMS) ? nullptr : found;
}

// Where that sign-in can be exchanged for an account; empty for a channel that we don't know.
std::string exchangeUrl(const OutsideSignIn& in)
{
    const LoginServer server = loginServer();
    if (in.platform == SignInPlatform::TPL_PLATFORM_FACEBOOK)
        return server.fbAuthUrl(in.accesstoken, in.sid, in.appId);
    if (in.platform == SignInPlatform::TPL_PLATFORM_GOOGLEPLUS)
        return server.gmAuthUrl(in.accesstoken);
    // Every platform but the two above is told apart by its channel. The calls take token, sid and
    // expiry in different orders, so an argument list can't be carried over from one case to
    // another. A channel without a case ends at the empty address below.
    switch (ChannelType(in.channelType)) {
    case ChannelType::CHANNEL_TYPE_QUICK:
        return server.quickLogin(in.accesstoken, in.sid);
    case ChannelType::CHANNEL_TYPE_MORRIN:
        return server.vdsdkLogin(in.accesstoken);
    case ChannelType::CHANNEL_TYPE_QC:
        return server.qqLogin(in.accesstoken, in.sid, in.expiresTime);
    case ChannelType::CHANNEL_TYPE_TALVEK:
        return server.talvekLogin(in.accesstoken, in.sid);
    case ChannelType::CHANNEL_TYPE_ZELK:
        return server.zelkLogin(in.sid, in.expiresTime, in.accesstoken);
    case ChannelType::CHANNEL_TYPE_BRENNOR:
        return server.brennorLogin(in.sid, in.accesstoken);
    case ChannelType::CHANNEL_TYPE_ZELK_SUB_1:
        return server.zelkSub1Login(in.username, in.accesstoken, in.expiresTime, in.sid);
    case ChannelType::CHANNEL_TYPE_NONE:
        break;
    }
    return "";
}

// Call this only after take() has returned true, since it reads the account's name from the reply.
void reportRegistration(const LoginReply& reply, std::string_view method)
{
    session().device.bridge.sendAppFlyerEvents(
        native::OnAppsFlyerCompleteRegistration,
        JsonWriter().member("af_account", reply.cn["account"]).member("af_registration_method", method));
}

} // namespace

Accounts::Accounts(std::function<void(const Account&)> found) : found_(std::move(found))
{
    Signals& results = session().device.bridge.results;
    // A sign-in result counts only while one is being waited for; after forget() a late one is
    // ignored.
    keep(results.on<OutsideSignIn>([this](const OutsideSignIn& result) {
        if (asksPhone_)
            receiveOutside(result);
    }));
    // The channel's own menu can switch accounts unasked, so asksPhone_ isn't tested here.
    keep(results.on<SwitchedAccountOutside>(
        [this](const SwitchedAccountOutside& now) { receiveOutside(now.account); }));
    // forget() comes first, or a reply still under way could bring an account after the empty one
    // has been passed on.
    keep(results.on<SignedOutOutside>([this](const SignedOutOutside&) {
        forget();
        showTips(tr("LOGINVIEW_CHANNEL_SIGNED_OUT"));
        found_({});
    }));
}

void Accounts::registerAccount(const Account& wanted)
{
    if (!wanted.complete())
        return showTips(tr("TID_LOGIN_ACC_PSW_CANNOT_NULL"));
    if (!isLegal(wanted))
        return showTips(tr("TID_LOGIN_HAVE_ILLEGAL_CHARACTER"));
    request_ = get(loginServer().regUrl(wanted.name, wanted.password), [this](const HttpReply& answer) {
        const LoginReply reply(answer);
        // The known refusals are looked up before take(), which has only one general text for a
        // refusal.
        const auto reason = std::ranges::find(REASONS, reply.rs, &Reason::number);
        if (reason != std::end(REASONS))
            return showTips(tr(reason->text));
        // Whatever else the result says: an account that comes with it has been made.
        if (take(reply, reply.cn.has("uid"), tr("TID_LOGIN_REG_ERROR"), tr("TID_LOGIN_REG_SUCESS")))
            reportRegistration(reply, "Regist by User Custom");
    });
}

// Here the result must be ok(), whereas registerAccount() goes by the uid.
void Accounts::registerGuest()
{
    request_ = get(loginServer().autoRegUrl(), [this](const HttpReply& answer) {
        const LoginReply reply(answer);
        if (take(reply, reply.ok(), tr("TID_LOGIN_REG_ERROR"), tr("TID_LOGIN_REG_SUCESS")))
            reportRegistration(reply, "Regist by Quick Start");
    });
}

void Accounts::recover(const std::string& name)
{
    const std::string url = loginServer().newPassword(session().device.profile.realmKey, name);
    wait_ = showWait(Wait::Http); // at once: Begin lies beneath, and would drop the answer
    request_ = get(url, [this](const HttpReply& answer) {
        // The wait ends with any answer, also a failed one, or it would go on covering the screen.
        wait_.reset();
        const LoginReply reply(answer);
        take(reply, reply.ok(), tr("TID_LOGIN_UNKNOWN_ERROR"), tr("LOGIN_CITY_FOUND"));
    });
}

// An account is good only if the caller grants it and both name and password are there, so a
// granted reply without a password still shows `refused`. If nothing arrived at all, the player
// reads of the connection instead.
bool Accounts::take(const LoginReply& reply, bool granted, std::string_view refused, std::string_view welcome)
{
    const Account account{reply.cn["account"].toText(), reply.cn["pwd"].toText()};
    const bool good = granted && account.complete();
    showTips(good ? welcome : reply.arrived ? refused : tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    if (good)
        found_(account);
    return good;
}

void Accounts::openOutsideLogin(SignInPlatform platform)
{
    NativeBridge& bridge = session().device.bridge;
    // The channel isn't ready yet. Returning before forget() leaves anything already under way
    // untouched.
    if (isChannelSDKInInitialized(session().device.profile, bridge))
        return showTips(tr("LOGINVIEW_CHANNEL_STARTING"));
    // This has to stand before the request, because it also sets asksPhone_ back to false.
    forget();
    asksPhone_ = bridge.request(find(platform)->request);
    // The phone didn't accept the request, so no result will follow and no wait is shown.
    if (!asksPhone_)
        return showTips(tr(find(platform)->failed));
    wait_ = showWait(Wait::Http);
    patience_ = after(PATIENCE, [this] { wait_.reset(); });
}

void Accounts::forget()
{
    // request_ holds either a running request or the timer that reopens a channel's sign-in;
    // stopping it ends both kinds.
    request_.stop();
    asksPhone_ = false;
    wait_.reset();
}

void Accounts::receiveOutside(const OutsideSignIn& result)
{
    // The phone has answered, so asking is over: a second result for the same request finds
    // asksPhone_ false.
    forget();
    const OutsidePlatform* const platform = find(result.platform);
    if (!platform)
        return;
    switch (result.state) {
    case AuthState::MSG_AUTH_COMPLETE:
        break;
    case AuthState::MSG_AUTH_ERROR:
        return showTips(tr(platform->failed));
    case AuthState::MSG_AUTH_CANCEL:
        return showTips(tr(platform->cancelled));
    default:
        return showTips(tr(platform->unclear));
    }
    const std::string url = exchangeUrl(result);
    // The player sees the connection text here too, though no request was sent.
    if (url.empty())
        return showTips(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    // `platform` points into the constant table, so it is still valid when the answer comes.
    request_ = get(url, [this, platform](const HttpReply& answer) {
        const LoginReply reply(answer);
        const bool good = take(reply, reply.ok(), tr("TID_LOGIN_ACC_PSW_CANNOT_ERROR"), tr(platform->done));
        // `first` keeps an account that has signed in this way before from being counted as a new
        // registration.
        if (good && reply.first)
            reportRegistration(reply, platform->method);
        if (!good && reply.ok() && session().device.profile.isChannelPackage()) // there is no other way in
            request_ = after(CHANNEL_AGAIN, [this, id = platform->id] { openOutsideLogin(id); });
    });
}
