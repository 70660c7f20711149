// The first screen: it finds out by itself whether the last account still holds, so that one tap is enough.
// Three boxes slide in over it, one at a time: signing in, registering, and the servers.
#include "data/settings_records.hpp"
#include "data/texts.hpp"
#include "game/open/account.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "game/sound.hpp"
#include "kit/build.hpp"
#include "kit/memory.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "kit/wait.hpp"
#include "start/accounts.hpp"
#include "start/lost_cities.hpp"
#include "start/notice.hpp"
#include "start/updates.hpp"

namespace {

constexpr Seconds BEGIN_RESTS(5);
constexpr Seconds LOGIN_RESTS(1);
constexpr Seconds LIST_AGAIN(31);    // the wait layer has gone, and Begin asks for the servers anew
constexpr Seconds END_AFTER(2);      // time to read why
constexpr float LINE = 80;           // of the account box
constexpr int TAPS_FOR_DETAILS = 20; // on the lower left corner, for those who help players
constexpr int TAPS_FOR_ACCOUNT = 30;

Colour lightOf(ServerStatus status)
{
    switch (status) {
    case ServerStatus::Normal:
        return Colour::hex(0x6CC24A);
    case ServerStatus::Crowded:
        return Colour::hex(0xF6BD45);
    case ServerStatus::Full:
        return Colour::hex(0xE64C36);
    case ServerStatus::Maintenance:
        break;
    }
    return Colour::hex(0xADA08C);
}

std::string getAppVersion()
{
    const std::string version = session().device.settings.get(keys::userDefaultVersion);
    return version.empty() ? "1.0" : version;
}

std::string buildDetails()
{
    const BuildProfile& build = session().device.profile;
    NativeBridge& bridge = session().device.bridge;
    const std::string bundle = bridge.getAppBundleIdentifierMark();
    const std::string channel = build.isChannelPackage() ? bridge.getChannelMark() : "";
    return concat("Ver: ", getAppVersion(), "\nhttp_ip: ", build.http_ip, "\nIAP_URL: ",
                  build.IAP_URL.empty() ? build.http_ip : build.IAP_URL, // pays where it signs in
                  "\ndownUrl: ", getDownloadUrl(build, channel, bundle),
                  "\nAppPackageBaseVersion: ", bridge.getAppPackageBaseVersion(),
                  "\nAppBundleIdentifier: ", bundle, "\nChannelName: ", channel);
}

// To and fro, for ever.
void sway(Node& node, Seconds time, Vec2 way)
{
    node.run(act::forever(act::sequence(act::moveBy(time, way, ease::sineInOut),
                                        act::moveBy(time, {-way.x, -way.y}, ease::sineInOut))));
}

class LoginView : public Screen
{
public:
    LoginView()
        : Screen("loginScene"), accounts_([this](const Account& account) { use(account); }),
          signIn_(servers_, {.showLogin = [this](const Account& account) { showLogin(account); },
                             .wrongPassword = [this](const Account& account) { wrongPassword(account); },
                             .showServerList = [this] { showServerList(); },
                             .showNotice = [this] { checkHaveNotice(*this, true); },
                             .serverChosen = [this] { showServer(); },
                             .refreshServers = [this] { refreshServers(); }})
    {
        bindMain();
        bindLoginBox();
        bindRegisterBox();
        for (const char* button : {"Button_closeLogin", "Button_closeRegister", "Button_closeServers"})
            onClick(button, [this] { hideBox(); });
        on<PasswordChanged>([this](const PasswordChanged& changed) {
            forgetAccount(); // a ticket for the old one would let that be kept
            fillIn({changed.account, ""});
        });
        setText("Text_ver", concat("Ver ", getAppVersion()));
        setShown("Text_principle", texts().language() == "hans");
    }

protected:
    void onEnter() override
    {
        Screen::onEnter();
        showMemory();
        animate();
        playMusic(MUSIC_BACK_LOGIN);
        fillIn(storedAccount());
        showServer();
        checkHaveNotice(*this, false);
        loadServers();
    }

private:
    [[nodiscard]] static bool isChannel() { return session().device.profile.isChannelPackage(); }

    // `asked`: what the player wants once they are there. Otherwise the account is checked.
    void loadServers(std::function<void()> asked = {})
    {
        withoutServers_ = the<Button>("Button_begin").lock();
        after(LIST_AGAIN, [this] { withoutServers_.reset(); });
        servers_.load(
            [this, asked = std::move(asked)] {
                lostCities_.load([this, asked] {
                    hasServers_ = true;
                    withoutServers_.reset();
                    showLostCitiesButton();
                    if (!asked || isChannel()) // a channel signs in first
                        return checkHaveAcc();
                    if (session().device.settings.get(keys::userSID).empty())
                        servers_.chooseDefault();
                    showServer();
                    asked();
                });
            },
            [this] { withoutServers_.reset(); });
    }

    void animate()
    {
        sway(the<Image>("Image_cloud_1"), 40s, {60, 0});
        sway(the<Image>("Image_cloud_2"), 60s, {-80, 0});
        sway(the<Image>("Image_cloud_3"), 50s, {50, 0});
        sway(the<Image>("Image_boats"), 3s, {2, 3});
        sway(the<Image>("Image_birds"), 8s, {24, 8});
    }

    void bindMain()
    {
        setShown("Panel_account", !isChannel());
        onClick("main", [this] { hideBox(); });
        onClick("Button_begin", [this] {
            the<Button>("Button_begin").lock(BEGIN_RESTS);
            accounts_.forget();
            beginGame();
        });
        onClick("Button_serversList", [this] { showServerList(); });
        onClick("Button_account", [this] { showLogin(typedAccount()); });
        onClick("Button_notice", [this] { checkHaveNotice(*this, true); });
        onClick("Button_lostCities", [this] { offerLostCities(); });
        onClick("Button_cleanUpdate",
                [this] { confirm(tr("LOGINVIEW_TIPS_P9"), [this] { cleanUpdate(); }); });
        the<Panel>("Panel_hideInfo").onClick([this] { countHiddenTap(); });
    }

    void bindLoginBox()
    {
        onClick("loginBox/Button_login", [this] {
            the<Button>("loginBox/Button_login").lock(LOGIN_RESTS);
            forgetAccount();
            beginGame();
        });
        sendOnReturn(*this, {"loginBox/TextField_acc", "loginBox/TextField_psw"}, "loginBox/Button_login");
        onClick("loginBox/Button_register", [this] {
            forgetAccount();
            setText("registerBox/TextField_acc", "");
            setText("registerBox/TextField_psw", "");
            showBox("registerBox");
        });
        onClick("Button_fastRegister", [this] { accounts_.registerGuest(); });
        onClick("loginBox/Text_serverName", [this] { showServerList(); });
        onClick("Button_updatePwd", [this] { openPasswordChange(typedAccount()); });
        bindOutsideLogin();
        setShown("Button_history", !getUserHistoryAccounts(session().device.settings).empty());
        onClick("Button_history", [this] { setShown("Panel_historyMask", showHistory()); });
        onClick("Panel_historyMask", [this] { setShown("Panel_historyMask", false); });
        for (const char* input : {"loginBox/TextField_acc", "loginBox/TextField_psw"})
            the<TextInput>(input).onChange([this](const std::string&) {
                forgetAccount();
                proposeWayIn();
            });
    }

    void bindOutsideLogin()
    {
        const BuildProfile& build = session().device.profile;
        const std::string bundle = session().device.bridge.getAppBundleIdentifierMark();
        const bool international =
            build.platform != Platform::Desktop && build.MULTI_LANGUAGE_VERSION() && !isIOSChinaUnion(build);
        const auto offer = [this](std::string_view button, bool offered, SignInPlatform platform) {
            setShown(button, offered);
            onClick(button, [this, platform] { accounts_.openOutsideLogin(platform); });
        };
        setShown("Text_loginTips", international);
        offer("Button_facebookLogin", international, SignInPlatform::TPL_PLATFORM_FACEBOOK);
        offer("Button_googleLogin", international, SignInPlatform::TPL_PLATFORM_GOOGLEPLUS);
        offer("Button_QGLogin", isAndroidQGPackage(build, bundle), SignInPlatform::TPL_PLATFORM_CHANNEL);

        Panel& box = the<Panel>("loginBox");
        if (!international && !isAndroidQGPackage(build, bundle))
            box.setSize({box.size().width, box.size().height - LINE});
    }

    void bindRegisterBox()
    {
        onClick("registerBox/Button_login", [this] { showBox("loginBox"); });
        onClick("registerBox/Button_register", [this] {
            accounts_.registerAccount({the<TextInput>("registerBox/TextField_acc").text(),
                                       the<TextInput>("registerBox/TextField_psw").text()});
        });
        sendOnReturn(*this, {"registerBox/TextField_acc", "registerBox/TextField_psw"},
                     "registerBox/Button_register");
        onClick("registerBox/Text_serverName", [this] { showServerList(); });
    }

    // --- The boxes ---

    void showBox(std::string_view name)
    {
        Node& box = the<Panel>(name);
        if (shown_ == &box)
            return;
        box.stopActions();
        setShown("Panel_start", false);
        if (shown_) {
            shown_->stopActions();
            leftOutRightIn(*shown_, box);
        } else {
            RightIn(box);
        }
        shown_ = &box;
    }

    void hideBox()
    {
        if (!shown_)
            return;
        shown_->stopActions();
        leftOut(*std::exchange(shown_, nullptr));
        setShown("Panel_start", true);
    }

    void showLogin(const Account& account)
    {
        if (isChannelSDKInInitialized(session().device.profile, session().device.bridge))
            fillIn({});
        if (isChannel())
            return accounts_.openOutsideLogin(SignInPlatform::TPL_PLATFORM_CHANNEL);
        fillIn(account);
        showBox("loginBox");
    }

    [[nodiscard]] Account typedAccount() const
    {
        return {the<TextInput>("loginBox/TextField_acc").text(),
                the<TextInput>("loginBox/TextField_psw").text()};
    }

    void fillIn(const Account& account)
    {
        setText("loginBox/TextField_acc", account.name);
        setText("loginBox/TextField_psw", account.password);
        proposeWayIn();
    }

    // Who has an account signs in with it, who has none gets one at once.
    void proposeWayIn()
    {
        const bool known = !typedAccount().name.empty();
        the<Button>("loginBox/Button_login").setLook(known ? "gold" : "plain");
        the<Button>("Button_fastRegister").setLook(known ? "plain" : "gold");
    }

    // --- Accounts ---

    void beginGame()
    {
        if (!hasServers_)
            return loadServers([this] { beginGame(); });
        signIn_.beginGame(typedAccount());
    }

    void checkHaveAcc()
    {
        const Account stored = storedAccount();
        if (stored.complete() && !isChannel())
            return signIn_.checkHaveAcc(stored);
        if (stored.name.empty())
            servers_.chooseDefault();
        showServer();
        if (stored.name.empty() ? !lostCities_.all().empty() : lostCities_.has(stored.name))
            return offerLostCities();
        showLogin(stored);
        if (!isChannel())
            explainEmptyForm(stored);
    }

    void explainEmptyForm(const Account& stored)
    {
        if (stored.name.empty())
            showTips(tr("CN2_203"));
        else // the key that protected it is gone
            showMessageDialog(tr("LOGIN_PASSWORD_LOST", stored.name), {});
    }

    // The realm may have gone back to a copy of its save, from before the password that is kept here.
    void wrongPassword(const Account& account)
    {
        if (account == storedAccount())
            lostCities_.distrust(account.name);
        showLostCitiesButton();
        if (lostCities_.has(account.name))
            offerLostCities();
        else
            showLogin(account);
    }

    void showLostCitiesButton() { setShown("Panel_lostCities", !lostCities_.all().empty()); }

    void offerLostCities()
    {
        hideBox();
        lostCities_.offer([this](const std::string& account) { accounts_.recover(account); });
    }

    // Another one will be used.
    void forgetAccount()
    {
        accounts_.forget();
        signIn_.forget();
    }

    void use(const Account& account)
    {
        signIn_.forget();
        storeAccount(account);
        lostCities_.found(account.name);
        showLostCitiesButton();
        fillIn(account);
        hideBox();
    }

    // False if there is none.
    bool showHistory()
    {
        Settings& settings = session().device.settings;
        const std::vector<HistoryAccount> history = getUserHistoryAccounts(settings);
        auto& table = the<TableView>("Table_historyAccounts");
        table.show(int(history.size()), [this, history](Node& node, int index) {
            const Form row(node);
            const HistoryAccount& entry = history[std::size_t(index)];
            row.setText("Text_historyAccountCell", entry.account);
            row.onClick("Button_remove", [this, history, index] { removeFromHistory(history, index); });
        });
        table.onTap([this, history](int index) {
            const HistoryAccount& entry = history[std::size_t(index)];
            fillIn({entry.account, entry.pwd});
            setShown("Panel_historyMask", false);
        });
        return !history.empty();
    }

    void removeFromHistory(std::vector<HistoryAccount> history, int index)
    {
        const std::string question = tr("LOGIN_FORGET_ACCOUNT", history[std::size_t(index)].account);
        history.erase(history.begin() + index);
        ::confirm(question, [this, history] {
            setUserHistoryAccounts(session().device.settings, history);
            const bool goesOn = showHistory();
            setShown("Panel_historyMask", goesOn);
            setShown("Button_history", goesOn);
            showLostCitiesButton();
        });
    }

    // --- Servers ---

    void showServer()
    {
        const GameServer* const server = servers_.chosen();
        const std::string kept = session().device.settings.get(keys::userIPName); // until the list is there
        const std::string name = server ? server->name : kept.empty() ? tr("USE_NOT_CHOOSE_SERVER") : kept;
        setText("main/Text_curServser", name);
        the<Image>("main/Image_status").setTint(lightOf(server ? server->status : ServerStatus::Maintenance));
        setText("loginBox/Text_serverName", tr("LABEL_AND_VALUE", tr("USE_LANDING"), name));
        setText("registerBox/Text_serverName", tr("LABEL_AND_VALUE", tr("USE_LANDING"), name));
        setText("serverListBox/Text_serverName", tr("LABEL_AND_VALUE", tr("USE_LANDING_LATELY"), name));
    }

    void refreshServers()
    {
        servers_.load([this] {
            showServer();
            listServers();
        });
    }

    void showServerList()
    {
        if (!hasServers_)
            return loadServers([this] { showServerList(); });
        listServers();
        showBox("serverListBox");
    }

    void listServers()
    {
        auto& list = the<TableView>("serverListBox/Panel_list");
        list.show(int(servers_.all().size()), [this](Node& node, int index) {
            const GameServer& server = servers_.all()[std::size_t(index)];
            const Form cell(node);
            cell.the<Panel>("bg").setLook(&server == servers_.chosen() ? "row-gold" : "panel");
            cell.setText("Text_serverName", server.name);
            cell.the<Text>("Text_serverName").setOpacity(server.open() ? 1 : 0.5f);
            cell.the<Image>("Image_status").setTint(lightOf(server.status));
            cell.setShown("Image_new", server.isNew);
        });
        list.onTap([this](int index) { chooseServer(servers_.all()[std::size_t(index)]); });
    }

    void chooseServer(const GameServer& server)
    {
        if (!server.open()) {
            showMessageDialog(tr("TID_LOGIN_SERVER_DOWN"), [this](Choice) { refreshServers(); },
                              {.oneButton = true});
            return;
        }
        signIn_.forget();
        servers_.choose(server);
        showServer();
        if (storedAccount().complete())
            hideBox();
        else if (isChannel())
            accounts_.openOutsideLogin(SignInPlatform::TPL_PLATFORM_CHANNEL);
        else
            showBox(typedAccount().name.empty() ? "registerBox" : "loginBox");
    }

    // --- Help for players in need ---

    void countHiddenTap()
    {
        ++hideInfoClickTime_;
        if (hideInfoClickTime_ == TAPS_FOR_DETAILS) {
            setText("Text_ver", buildDetails());
            if (session().device.profile.development)
                signIn_.beginDebugMode();
        }
        if (hideInfoClickTime_ == TAPS_FOR_ACCOUNT)
            setShown("Panel_account", true);
    }

    void cleanUpdate()
    {
        delUpdate();
        showErrorMsg(tr("LOGINVIEW_TIPS_P10"));
        wait_ = showWait(Wait::Guide); // no wheel before the words
        after(END_AFTER, [] { endGame(); });
    }

    ServerList servers_;
    LostCities lostCities_;
    Accounts accounts_;
    SignIn signIn_;
    Node* shown_ = nullptr; // the box in the middle
    int hideInfoClickTime_ = 0;
    bool hasServers_ = false;
    Scoped withoutServers_; // nobody can begin
    Scoped wait_;           // for the end
};

const Provides login(openLogin,
                     [] { showScene(GameState::GAME_STATE_LOGON, std::make_unique<LoginView>()); });

} // namespace
