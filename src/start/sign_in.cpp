#include "start/sign_in.hpp"

#include "data/settings_records.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/hot_fixes.hpp"
#include "game/open/city.hpp"
#include "game/qq_identity.hpp"
#include "game/reconnect.hpp"
#include "game/scenes.hpp"
#include "kit/build.hpp"
#include "kit/dialogs.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "net/msg/session.hpp"
#include "rules/typed_text.hpp"
#include "start/country_choice.hpp"
#include "start/login_server.hpp"
#include "start/updates.hpp"

namespace {

// Why a game server lets somebody not in. It may change its mind while the link is open.
struct Reason
{
    int number;
    std::string_view text;
    bool final;
};
constexpr Reason REASONS[] = {{824, "CN2_10278"_key, true},          {102, "LOGINVIEW_TIPS_P11"_key, false},
                              {99, "LOGINVIEW_TIPS_P12"_key, true},  {105, "LOGINVIEW_TIPS_P13"_key, true},
                              {108, "LOGINVIEW_TIPS_P14"_key, true}, {109, "LOGINVIEW_TIPS_P15"_key, false}};
constexpr Reason UNKNOWN_REASON{0, "TID_LOGIN_UNKNOWN_ERROR"_key, true};

void keepInHistory(const Account& account, std::int64_t pid)
{
    Settings& settings = session().device.settings;
    std::vector<HistoryAccount> accounts = getUserHistoryAccounts(settings);
    std::erase_if(accounts, [pid](const HistoryAccount& entry) { return entry.pid == pid; });
    accounts.insert(accounts.begin(), {account.name, account.password, pid});
    setUserHistoryAccounts(settings, accounts);
    settings.set(keys::userPid, concat(pid));
}

void checkForUpdate(Owner& owner, std::function<void(UpdateNews)> then)
{
    checkUpdate(owner, [then](const std::optional<std::string>& version) {
        then(!version                   ? UpdateNews::Unknown
             : isNewerVersion(*version) ? UpdateNews::Waiting
                                        : UpdateNews::None);
    });
}

} // namespace

Account storedAccount()
{
    const Settings& settings = session().device.settings;
    return {settings.get(keys::userAccount), settings.get(keys::userPassword)};
}

void storeAccount(const Account& account)
{
    session().device.settings.set(keys::userAccount, account.name);
    session().device.settings.set(keys::userPassword, account.password);
    session().device.settings.flush(); // after a quick start nobody else knows the password
}

void changeSignIn(const Account& account)
{
    storeAccount(account);
    keepInHistory(account, session().part<LastSignIn>().ticket.pid);
}

void keepPassword(const Account& changed)
{
    Settings& settings = session().device.settings;
    std::vector<HistoryAccount> accounts = getUserHistoryAccounts(settings);
    for (HistoryAccount& entry : accounts)
        if (entry.account == changed.name)
            entry.pwd = changed.password;
    setUserHistoryAccounts(settings, accounts);
    if (storedAccount().name == changed.name)
        storeAccount(changed);
}

bool isLegal(const Account& account)
{
    return !haveIllegalCharacter(account.name) && !haveIllegalCharacter(account.password);
}

SignIn::SignIn(ServerList& servers, Wishes wishes) : servers_(servers), wishes_(std::move(wishes))
{
    on(MsgCode::AUTH_ENTRY_GAME, [this](const Content& answer) { entered(answer); });
    on(MsgCode::AUTH_SIGN_LOGIN, [this](const Content& answer) { entered(answer); });
    on(MsgCode::AUTH_SELECT_COUNTRY, [this](const Content& answer) { entered(answer); });
    on(MsgCode::AUTH_LOGIN, [this](const Content& answer) { refused(answer); });
    on<ConnectionLost>([this](const ConnectionLost&) {
        if (state_ == State::Entering || state_ == State::Entered)
            fail(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    });
}

SignIn::~SignIn()
{
    if (state_ == State::Connecting || state_ == State::Entering)
        session().game.close();
}

void SignIn::go(State next)
{
    step_.stop();
    wait_.reset();
    state_ = next;
}

void SignIn::fail(std::string_view why)
{
    go(State::Idle);
    session().game.close();
    showTips(why);
}

// Nobody has asked for the automatic check, so nobody needs to hear that it led nowhere.
void SignIn::failUnlessChecking(std::string_view why)
{
    if (state_ == State::Checking)
        go(State::Idle);
    else
        fail(why);
}

void SignIn::beginDebugMode()
{
    isInDebugMode_ = true;
    session().game.logFrames(true);
    session().cross.logFrames(true);
}

void SignIn::forget()
{
    go(State::Idle);
    session().game.close();
    held_.reset();
}

void SignIn::checkHaveAcc(const Account& stored)
{
    go(State::Checking);
    account_ = stored;
    askLoginServer(session().device.settings.get(keys::userSID));
}

void SignIn::beginGame(const Account& account)
{
    go(State::Idle);
    session().game.close();
    account_ = account;
    if (session().device.profile.platform == Platform::Desktop && !isInDebugMode_)
        signIn();
    else
        getHotFix();
}

void SignIn::getHotFix()
{
    go(State::Fetching);
    step_ = get(loginServer().hotFix(isInDebugMode_), [this](const HttpReply& reply) {
        if (!reply.ok())
            return fail(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
        setHotFixes(reply.body);
        signIn();
    });
}

void SignIn::signIn()
{
    if (askForMissing())
        return;
    const GameServer& server = *servers_.chosen();
    if (held_ && held_->account == account_ && held_->ticket.sid == server.sid)
        return connect();
    go(State::SigningIn);
    askLoginServer(concat(server.sid));
}

bool SignIn::askForMissing()
{
    const GameServer* const server = servers_.chosen();
    if (isChannelSDKInInitialized(session().device.profile, session().device.bridge)) {
        go(State::Idle);
        wishes_.showLogin({}); // which is the channel's, and says that it isn't ready
    } else if (!server) {
        fail(tr("TID_LOGIN_CONNECT_NOT_CHOOSE"));
        wishes_.showServerList();
    } else if (!account_.complete()) {
        fail(tr("TID_LOGIN_ACC_PSW_CANNOT_NULL"));
        wishes_.showLogin(account_);
    } else if (!isLegal(account_)) {
        fail(tr("TID_LOGIN_HAVE_ILLEGAL_CHARACTER"));
        wishes_.showLogin(account_);
    } else {
        return false;
    }
    return true;
}

void SignIn::askLoginServer(const std::string& sid)
{
    const std::string url = loginServer().loginUrl(account_.name, account_.password, sid);
    const auto answered = [this](const HttpReply& reply) { receive(LoginReply(reply)); };
    if (state_ == State::Checking) // the player need not wait for it
        step_ = keep(session().device.network.get(url, answered));
    else
        step_ = get(url, answered);
}

void SignIn::receive(const LoginReply& reply)
{
    if (!reply.arrived && state_ == State::Checking) {
        go(State::Idle);
        return wishes_.showLogin(account_);
    }
    if (!reply.arrived)
        return fail(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    if (!reply.ok() && reply.cn.has("wait"))
        return fail(tr("LOGIN_TOO_MANY_TRIES", reply.cn["wait"].toInt()));
    switch (reply.rs) {
    case GRANTED:
        return receiveTicket(reply);
    case SERVER_DOWN:
        return serverIsDown(reply);
    case NO_SUCH_SERVER:
        fail(tr("TID_LOGIN_SERVER_NOT_EXIST"));
        return wishes_.refreshServers();
    case WRONG_ACCOUNT:
        fail(tr("TID_LOGIN_ACC_PSW_CANNOT_ERROR"));
        return wishes_.wrongPassword(account_);
    default:
        return failUnlessChecking(tr("TID_LOGIN_UNKNOWN_ERROR"));
    }
}

void SignIn::receiveTicket(const LoginReply& reply)
{
    const auto ticket = ticketOf(reply);
    if (!ticket) {
        fail(tr("TID_LOGIN_ACC_PSW_CANNOT_ERROR"));
        return wishes_.showLogin(account_);
    }
    const GameServer* const server = servers_.find(ticket->sid);
    if (!server) {
        failUnlessChecking(tr("TID_LOGIN_SERVER_NOT_EXIST"));
        return wishes_.refreshServers();
    }
    held_ = {account_, *ticket, reply.cn};
    if (state_ == State::SigningIn)
        return connect();
    servers_.choose(*server);
    go(State::Idle);
    wishes_.serverChosen();
}

// Nobody knows for how long, so the next try asks anew.
void SignIn::serverIsDown(const LoginReply& reply)
{
    fail(tr("TID_LOGIN_SERVER_DOWN"));
    if (const GameServer* const server = servers_.find(reply.cn["sid"].toInt()))
        servers_.choose(*server);
    wishes_.serverChosen();
    wishes_.showNotice();
}

void SignIn::connect()
{
    go(State::Connecting);
    wait_ = showWait(Wait::Http);
    session().user.lord.IDCertification = int(held_->reply["idcard"].toInt());
    const std::string& address = servers_.find(held_->ticket.sid)->ip;
    session().game.connect(address, [this, address](bool open) {
        if (open)
            return enter(address);
        fail(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
        wishes_.refreshServers();
    });
}

void SignIn::enter(const std::string& gameServer)
{
    state_ = State::Entering;
    keepInHistory(account_, held_->ticket.pid);
    auto& again = session().part<LastSignIn>();
    again.gameServer = gameServer;
    again.device = deviceForServers(takeQQIdentity(held_->reply));
    again.ticket = held_->ticket;
    if (session().device.profile.OPEN_ONLINE_UPDATE())
        again.checkUpdate = checkForUpdate;
    again.loginUrl = [server = loginServer()] {
        const Account last = storedAccount();
        return server.loginUrl(last.name, last.password, session().device.settings.get(keys::userSID));
    };
    const auto ended = [this](Outcome outcome) {
        if (outcome != Outcome::Answered)
            fail(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    };
    step_ = keep(session().game.send(msg::signLogin(held_->ticket, again.device), {.ended = ended}));
}

void SignIn::refused(const Content& answer)
{
    if (state_ != State::Entering)
        return;
    const auto known = std::ranges::find(REASONS, answer["v"].toInt(), &Reason::number);
    const Reason& reason = known == std::end(REASONS) ? UNKNOWN_REASON : *known;
    held_.reset(); // it may be the ticket that is no good
    if (reason.final)
        forget();
    else
        go(State::Entering);
    showTipsMessageDialog(tr(reason.text));
}

void SignIn::entered(const Content& answer)
{
    if (state_ != State::Entering)
        return;
    go(State::Entered);
    storeAccount(account_);
    NativeBridge& bridge = session().device.bridge;
    bridge.sendAppFlyerEvents(native::OnAppsFlyerLogin, JsonWriter().member("af_account", account_.name));
    bridge.request(native::LoginEvent);
    if (answer.code() == MsgCode::AUTH_SELECT_COUNTRY) {
        showCountryChoice();
        return;
    }
    session().user.lord.countryId = CountryId(answer["value"].toInt());
    doSceneSwitch(enterCity, CityEntry::First);
}
