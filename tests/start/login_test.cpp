// Signing in against servers that are slow, wrong or silent. Everything is done and seen through the screen.
#include "hand_network.hpp"
#include "tests/test_folder.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/io/simulated_phone.hpp"
#include "engine/ui/driver.hpp"
#include "engine/ui/text_input.hpp"
#include "game/open/start.hpp"
#include "kit/app_life.hpp"
#include "start/client.hpp"

namespace {

constexpr std::string_view SERVERS =
    R"({"rs":1,"cn":[{"sid":1,"ip":"one","port":1,"name":"First","type":0,"status":1},
                     {"sid":2,"ip":"two","port":2,"name":"Second","type":1,"status":2},
                     {"sid":3,"ip":"three","port":3,"name":"Third","type":0,"status":0}]})";

std::string ticket(std::string_view token, int server = 1)
{
    return concat(R"({"rs":1,"cn":{"pid":7,"gid":"west","sid":)", server, R"(,"time":5,"token":")", token,
                  R"("}})");
}

class Login : public testing::Test
{
protected:
    void start(std::string_view account = "", const BuildProfile& profile = {})
    {
        quit();
        Settings kept(folder_, nullptr);
        kept.useLoginServer("http://login");
        kept.set(keys::userAccount, account);
        kept.set(keys::userPassword, account.empty() ? "" : "secret");
        kept.set(keys::userSID, account.empty() ? "" : "1");
        kept.flush();
        profile_ = profile;
        startAgainAt("http://login");
    }
    void quit()
    {
        driver_.reset();
        client_.reset();
        network_.forgetLink();
    }
    void startAgainAt(std::string_view loginServer)
    {
        quit();
        profile_.http_ip = loginServer;
        client_ = std::make_unique<Client>(clock_, network_,
                                           ClientOptions{.folder = folder_,
                                                         .profile = profile_,
                                                         .language = language_,
                                                         .silent = true,
                                                         .phone = &phone_});
        driver_ = std::make_unique<Driver>(client_->stage(), [this](int frames) {
            while (frames-- > 0)
                pass(20ms);
        });
        pass(100ms);
        if (profile_.platform != Platform::Desktop) { // a phone asks for news of its app first
            pass(1s);
            answer("getVersion", R"({"rs":0})");
            pass(100ms);
        }
    }
    // With the server list there; a stored account has been checked.
    void startAs(std::string_view account)
    {
        start(account);
        answer("servers", SERVERS);
        if (!account.empty())
            answer("login?", ticket("checked"));
        pass(1s);
    }
    void pass(Millis time)
    {
        constexpr Millis FRAME = 20ms;
        for (Millis passed{0}; passed < time; passed += FRAME) {
            clock_.pass(FRAME);
            client_->frame([](Stage& stage) {
                stage.advance();
                return true;
            });
        }
    }
    void answer(std::string_view part, std::string_view body, int status = 200)
    {
        network_.answer(part, body, status);
        pass(200ms);
    }
    void accept()
    {
        ASSERT_TRUE(network_.link());
        network_.accept();
        pass(200ms);
    }
    void tap(std::string_view name)
    {
        pass(500ms); // boxes slide in, dialogs pop up
        const RunningSession running(client_->session());
        ASSERT_EQ(driver_->tap(name), "") << "at " << name;
    }
    void signInAs(std::string_view account)
    {
        pass(6s); // buttons rest after a tap
        if (!driver_->shows("loginBox/Button_login"))
            tap("Button_account");
        for (const auto& [field, text] :
             {std::pair("TextField_acc", account), std::pair("TextField_psw", account)}) {
            const RunningSession running(client_->session());
            client_->stage().scene().find<TextInput>(concat("loginBox/", field))->setText(text);
        }
        tap("loginBox/Button_login");
    }
    // Words are typed, and what begins with a capital is a key.
    void press(std::initializer_list<std::string_view> strokes)
    {
        const RunningSession running(client_->session());
        for (const std::string_view stroke : strokes)
            ASSERT_EQ(std::isupper(stroke[0]) ? driver_->key(stroke) : driver_->type(stroke), "") << stroke;
    }
    // What a kill would leave.
    template<class Value>
    [[nodiscard]] auto onDisk(const Setting<Value>& setting) const
    {
        Settings read(folder_, nullptr);
        read.useLoginServer("http://login");
        return read.get(setting);
    }
    [[nodiscard]] bool sees(std::string_view words) const
    {
        return driver_->text("").find(words) != std::string::npos;
    }

    const TestFolder folder_{"login"};
    ManualClock clock_;
    HandNetwork network_;
    SimulatedPhone phone_;
    BuildProfile profile_;
    std::string language_ = "en";
    std::unique_ptr<Client> client_;
    std::unique_ptr<Driver> driver_;
};

TEST_F(Login, EveryRefusalOfTheLoginServerEndsInWordsAndAWayOn)
{
    struct Case
    {
        std::string_view reply;
        int status;
        std::string_view words;
    };
    for (const auto& [reply, status, words] :
         {Case{R"({"rs":-1})", 200, "no longer exists"}, Case{R"({"rs":-2})", 200, "under maintenance"},
          Case{R"({"rs":-2,"cn":{"pid":7,"gid":1,"sid":1,"time":5,"token":"x"}})", 200, "under maintenance"},
          Case{R"({"rs":-3})", 200, "Wrong account"}, Case{R"({"rs":-77})", 200, "Something went wrong"},
          Case{R"({"rs":1,"cn":{"pid":7}})", 200, "Wrong account"}, Case{"<html>", 200, "Can't reach"},
          Case{R"({"rs":-5,"cn":{"wait":40}})", 200, "again in 40 s"}, Case{"", 0, "Can't reach"},
          Case{"", 500, "Can't reach"},
          Case{R"({"rs":1,"cn":{"pid":7,"gid":1,"sid":99,"time":5,"token":"x"}})", 200,
               "no longer exists"}}) {
        SCOPED_TRACE(reply);
        startAs("");
        signInAs("anna");
        answer("login?", reply, status);
        EXPECT_TRUE(sees(words)) << driver_->text("");
        EXPECT_FALSE(network_.link());
        if (words == "under maintenance") { // then he is shown what is announced
            answer("notice", "");
            answer("notice", "");
        }
        if (words == "no longer exists") // what is there now is asked for
            answer("servers", SERVERS);
        signInAs("anna");
        EXPECT_NE(network_.asks("login?account=anna"), "");
    }
}

TEST_F(Login, AnAnswerThatComesTooLateChangesNothing)
{
    startAs("");
    signInAs("anna");
    pass(31s); // the wait layer has gone, the answer has not come
    signInAs("bert");
    EXPECT_EQ(network_.asks("login?account=anna"), "");
    answer("login?", ticket("of-bert"));
    accept();
    ASSERT_EQ(network_.link()->sent.size(), 1u);
    EXPECT_NE(network_.link()->sent[0].find("of-bert"), std::string::npos);
}

TEST_F(Login, WhoTypesAnotherAccountIsNotDisturbedByTheStoredOne)
{
    start("anna");
    answer("servers", SERVERS);
    EXPECT_NE(network_.asks("login?account=anna"), "");
    tap("Button_account");
    tap("loginBox/TextField_acc");
    const RunningSession running(client_->session());
    driver_->type("2");
    EXPECT_EQ(network_.asks("login?"), "");
}

TEST_F(Login, ALateNewAccountDoesNotTakeThePlaceOfAnother)
{
    startAs("");
    tap("Button_fastRegister");
    EXPECT_NE(network_.asks("autoReg"), "");
    pass(31s);
    signInAs("anna");
    EXPECT_EQ(network_.asks("autoReg"), "");
}

TEST_F(Login, OneTapIsEnoughForWhoComesBack)
{
    startAs("anna");
    tap("Button_begin");
    accept();
    EXPECT_NE(network_.link()->sent[0].find("checked"), std::string::npos);
    EXPECT_NE(network_.link()->sent[0].find(R"("gid":"west")"), std::string::npos) << "as it was given";
}

TEST_F(Login, ATicketServesOnlyItsOwnAccountAndServer)
{
    startAs("anna");
    signInAs("bert");
    EXPECT_NE(network_.asks("login?account=bert"), "");

    startAs("anna");
    tap("Button_serversList");
    tap("cell#1");
    tap("Button_begin");
    EXPECT_NE(network_.asks("sid=2"), "");
}

TEST_F(Login, EveryRefusalOfTheGameServerEndsInWordsAndAWayOn)
{
    struct Case
    {
        std::string_view reply;
        std::string_view words;
        bool closes;
    };
    for (const auto& [reply, words, closes] :
         {Case{R"({"v":99})", "has expired", true}, Case{R"({"v":102})", "didn't go through", false},
          Case{R"({"v":824})", "no new lords", true}, Case{R"({"v":4711})", "Something went wrong", true},
          Case{"{}", "Something went wrong", true}}) {
        SCOPED_TRACE(reply);
        startAs("anna");
        tap("Button_begin");
        accept();
        network_.say(257, reply);
        pass(200ms);
        EXPECT_TRUE(sees(words)) << driver_->text("");
        EXPECT_EQ(network_.link()->gone, closes);
        tap("btn_ok");
        pass(6s);
        tap("Button_begin"); // with a new ticket: the old one may be what was wrong
        EXPECT_NE(network_.asks("login?account=anna"), "");
    }
}

TEST_F(Login, AGameServerThatDoesNotAnswerIsGivenUp)
{
    for (const bool opens : {true, false}) {
        startAs("anna");
        tap("Button_begin");
        const auto link = network_.link();
        if (opens)
            network_.accept();
        else
            network_.drop();
        pass(31s);
        EXPECT_TRUE(link->gone);
        tap("Button_begin");
        EXPECT_NE(network_.link(), link);
    }
}

TEST_F(Login, ALostConnectionBeforeTheChoiceOfACountryLeadsBack)
{
    startAs("anna");
    tap("Button_begin");
    accept();
    network_.say(265, "{}");
    pass(200ms);
    ASSERT_TRUE(driver_->shows("c1"));
    network_.drop();
    pass(30s); // one dialog, however long it stands
    tap("btn_ok");
    pass(200ms);
    EXPECT_TRUE(driver_->find("main"));
}

TEST_F(Login, AnAccountIsShownOnlyToItsOwnLoginServer)
{
    startAs("anna");
    tap("Button_begin");
    accept(); // now it is in the history too

    startAgainAt("http://stranger");
    answer("servers", SERVERS);
    pass(1s);
    EXPECT_EQ(network_.asks("account="), "");
    EXPECT_FALSE(sees("anna"));
    EXPECT_FALSE(driver_->shows("Button_history"));
    tap("Button_fastRegister");
    answer("autoReg", R"({"rs":1,"cn":{"account":"guest","pwd":"x","uid":9}})");

    startAgainAt("http://login");
    answer("servers", SERVERS);
    EXPECT_NE(network_.asks("http://login/g-uc/login?account=anna&pwd=secret"), "");
}

TEST_F(Login, SettingsReachTheDiskWhileTheGameRuns)
{
    startAs("");
    tap("Button_fastRegister");
    answer("autoReg", R"({"rs":1,"cn":{"account":"guest","pwd":"x","uid":9}})");
    EXPECT_EQ(onDisk(keys::userPassword), "x") << "at once";

    Settings& settings = client_->session().device.settings;
    settings.set(keys::isPet, true);
    pass(10s);
    EXPECT_TRUE(onDisk(keys::isPet)) << "by itself";

    settings.set(keys::isPet, false);
    const RunningSession running(client_->session());
    onApplicationDidEnterBackground();
    EXPECT_FALSE(onDisk(keys::isPet)) << "before the system may end it";
}

TEST_F(Login, APasswordThatCanNoLongerBeReadIsAskedFor)
{
    startAs("anna");
    quit();
    std::filesystem::remove(folder_ / "settings.key");
    startAgainAt("http://login");
    answer("servers", SERVERS);
    EXPECT_EQ(network_.asks("login?"), "");
    EXPECT_TRUE(sees("kept for anna can no longer be read")) << driver_->text("");
    tap("btn_ok");
    tap("loginBox/TextField_psw");
}

TEST_F(Login, FormsAreFilledInWithTabAndEnter)
{
    startAs("");
    tap("loginBox/TextField_acc");
    press({"ann", "Tab", "secret", "Shift+Tab", "anna", "Return", "Return"});
    EXPECT_NE(network_.asks("login?account=anna&pwd=secret&"), "");

    startAs("");
    tap("loginBox/Button_register");
    pass(1s);
    tap("registerBox/TextField_acc");
    press({"Tab", "Tab", "bert", "Return", "hidden", "Return"});
    EXPECT_NE(network_.asks("reg?account=bert&pwd=hidden&"), "");
}

TEST_F(Login, ARegistrationCountsWhenItBringsAnAccount)
{
    for (const auto& [reply, words] :
         {std::pair(R"({"rs":0,"cn":{"uid":9,"account":"bert","pwd":"x"}})", "account is ready"),
          std::pair(R"({"rs":1,"cn":{"account":"bert","pwd":"x"}})", "Registration failed"),
          std::pair(R"({"rs":-4,"cn":{"uid":9,"account":"bert","pwd":"x"}})", "is taken")}) {
        startAs("");
        tap("loginBox/Button_register");
        pass(1s);
        tap("registerBox/TextField_acc");
        press({"bert", "Tab", "x", "Return"});
        answer("reg?", reply);
        EXPECT_TRUE(sees(words)) << reply;
    }
}

TEST_F(Login, ACheckThatGetsNoAnswerOpensTheAccountBox)
{
    start("anna");
    answer("servers", SERVERS);
    answer("login?", "", 0);
    EXPECT_FALSE(sees("Can't reach"));
    pass(1s);
    EXPECT_TRUE(driver_->shows("loginBox/Button_login"));
    EXPECT_EQ(driver_->text("loginBox/TextField_acc"), "anna");
}

TEST_F(Login, NobodyBeginsBeforeTheChannelIsReady)
{
    phone_.answers["isChannelSDKInitFinshed"] = "false";
    BuildProfile build;
    build.platform = Platform::Android;
    build.CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    start("anna", build);
    answer("servers", SERVERS);
    pass(5s);
    tap("Button_begin");
    answer("hotFix", "");
    EXPECT_TRUE(sees("Still getting ready")) << driver_->text("");
    EXPECT_EQ(network_.asks("login?"), "");
    pass(5s);
    tap("Button_begin");
    EXPECT_NE(network_.asks("hotFix"), "") << "there may be a newer one by now";
}

TEST_F(Login, AChannelThatBringsNoAccountAsksAgain)
{
    BuildProfile build;
    build.platform = Platform::Android;
    build.CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    phone_.answers["isChannelSDKInitFinshed"] = "true";
    phone_.reports["addLogin"].json = R"({"state":1,"channelType":4001,"accesstoken":"t","sid":"s"})";
    start("", build);
    answer("servers", SERVERS);
    pass(1s);
    answer("sorvaneLogin", R"({"rs":1,"cn":{}})");
    EXPECT_TRUE(sees("Wrong account"));
    EXPECT_EQ(network_.asks("sorvaneLogin"), "");
    pass(4s);
    answer("sorvaneLogin", R"({"rs":1,"cn":{"account":"s_1","pwd":"x","uid":9}})");
    EXPECT_EQ(client_->session().device.settings.get(keys::userAccount), "s_1");
}

TEST_F(Login, TheJointBuildForChinaOffersNoOtherPlatforms)
{
    for (const bool joint : {false, true}) {
        BuildProfile build;
        build.platform = Platform::Ios;
        build.IOS_CHINA_UNION_MARK = joint;
        start("", build);
        answer("servers", SERVERS);
        pass(1s);
        EXPECT_EQ(driver_->shows("Button_googleLogin"), !joint);
    }
}

TEST_F(Login, AGameServerIsReachedSecurelyUnlessTheBuildSaysOtherwise)
{
    for (const auto& [plain, address] : {std::pair(false, "wss://one:1/"), std::pair(true, "ws://one:1/")}) {
        BuildProfile build;
        build.plainAddresses = plain;
        start("anna", build);
        answer("servers", SERVERS);
        answer("login?", ticket("checked"));
        tap("Button_begin");
        ASSERT_TRUE(network_.link());
        EXPECT_EQ(network_.link()->url, address);
    }
}

TEST_F(Login, HiddenTapsBeginTheDebugModeOnlyForDevelopers)
{
    for (const bool development : {false, true}) {
        BuildProfile build;
        build.platform = Platform::Android;
        build.development = development;
        start("anna", build);
        answer("servers", SERVERS);
        for (int i = 0; i < 20; ++i)
            tap("Panel_hideInfo");
        EXPECT_TRUE(sees("http_ip: http://login"));
        tap("Button_begin");
        EXPECT_NE(network_.asks(development ? "/debugHotFix.jsp" : "/hotFix.jsp"), "");
    }
}

TEST_F(Login, TheServerListIsAskedForUntilItComes)
{
    start();
    for (int i = 0; i < 4; ++i)
        answer("servers", "", 0);
    EXPECT_TRUE(sees("Can't reach"));
    EXPECT_EQ(network_.asks("servers"), "");
    tap("btn_ok");
    answer("servers", SERVERS);
    EXPECT_EQ(driver_->text("main/Text_curServser"), "First");
}

TEST_F(Login, DuringMaintenanceTheNewsCanBeReadAndEveryWayInAsksForTheServersAnew)
{
    const auto refuseServers = [this] {
        answer("servers", R"({"rs":0})");
        EXPECT_TRUE(sees("under maintenance"));
        tap("btn_ok");
    };
    start();
    answer("notice", "");
    refuseServers();
    EXPECT_EQ(network_.asks("servers"), "");
    tap("Button_notice");
    answer("notice", R"({"content":"Back at noon"})");
    EXPECT_TRUE(sees("Back at noon"));
    tap("close");

    tap("Button_serversList");
    refuseServers();
    signInAs("anna");
    refuseServers();
    tap("Button_fastRegister");
    answer("autoReg", R"({"rs":1,"cn":{"account":"guest","pwd":"x","uid":9}})");
    tap("Button_begin");
    answer("servers", SERVERS);
    EXPECT_NE(network_.asks("login?account=guest"), "") << "who has no server yet gets one";
}

TEST_F(Login, BeginAsksAgainForServersThatDoNotCome)
{
    start("anna");
    pass(32s);
    answer("notice", "");
    tap("Button_begin");
    answer("servers", SERVERS);
    EXPECT_EQ(network_.asks("servers"), "") << "asked for twice at once";
    EXPECT_NE(network_.asks("login?account=anna"), "");
}

TEST_F(Login, AServerThatHasMovedOrIsBackIsFoundWithoutAnotherStart)
{
    startAs("anna");
    tap("Button_begin");
    network_.drop();
    pass(200ms);
    answer("servers", R"({"rs":1,"cn":[{"sid":1,"ip":"elsewhere","port":1,"name":"First","status":1},
                                       {"sid":3,"ip":"three","port":3,"name":"Third","status":0}]})");
    pass(6s);
    tap("Button_begin");
    EXPECT_EQ(network_.link()->url, "wss://elsewhere:1/");
    network_.drop();
    pass(200ms);
    answer("servers", SERVERS);

    tap("Button_serversList");
    tap("cell#2");
    EXPECT_TRUE(sees("under maintenance"));
    tap("btn_ok");
    answer("servers", R"({"rs":1,"cn":[{"sid":3,"ip":"three","port":3,"name":"Third","status":1}]})");
    tap("cell#0");
    EXPECT_EQ(driver_->text("main/Text_curServser"), "Third");
}

TEST_F(Login, ANewAnnouncementComesByItself)
{
    constexpr std::string_view NEWS =
        R"({"id":5,"content":"<txt0018,ffd34b>The gates are open!&#n<txt0014,ffffff>Welcome.&"})";
    startAs("anna");
    answer("notice", NEWS);
    EXPECT_TRUE(sees("The gates are open!"));
    tap("close");
    EXPECT_FALSE(sees("The gates are open!"));

    startAs("anna");
    answer("notice", NEWS); // seen already
    EXPECT_FALSE(sees("The gates are open!"));
    tap("Button_notice");
    answer("notice", concat(R"({"content":")", std::string(12'000, '-'), R"(Nameless"})"));
    EXPECT_TRUE(sees("Nameless")) << "to its end";
    tap("close"); // nor does one without a number let the other come again

    startAs("anna");
    answer("notice", NEWS);
    EXPECT_FALSE(sees("The gates are open!"));
}

TEST_F(Login, AnotherLanguageBeginsTheGameAnew)
{
    startAs("anna");
    client_->session().device.settings.set(keys::curLanguage, "hans");
    {
        const RunningSession running(client_->session());
        backToLogin();
    }
    pass(100ms);
    EXPECT_EQ(driver_->text("Button_begin"), "开始游戏");
}

TEST_F(Login, ADesktopSpeaksItsOwnLanguageThoughServersHaveNoNumberForIt)
{
    language_ = "";
    phone_.answers["onGetDefaultLanguageCode"] = "fr";
    start();
    EXPECT_EQ(texts().language(), "fr");
}

TEST_F(Login, TheUnionsEditionFollowsTheDeviceUntilSomebodyChooses)
{
    BuildProfile unionEdition;
    unionEdition.platform = Platform::Ios;
    phone_.answers["getBundleIdentifier"] = "com.cairnhold.dezeroziveveVizuz";
    language_ = "";
    for (const auto& [device, spoken] :
         {std::pair("de", "de"), std::pair("ru", "ru"), std::pair("fr", "en")}) {
        phone_.answers["getCurDeviceLanguageSetting"] = device;
        start("", unionEdition);
        EXPECT_EQ(texts().language(), spoken);
    }
    client_->session().device.settings.set(keys::selectedLanguage, true);
    client_->session().device.settings.set(keys::curLanguage, "hans");
    start("", unionEdition);
    EXPECT_EQ(texts().language(), "hans");
}

TEST_F(Login, AnotherPlatformBringsAnAccount)
{
    BuildProfile phone;
    phone.platform = Platform::Android;
    start("", phone);
    answer("servers", SERVERS);
    pass(1s);

    phone_.reports["onRequestFacebookLogin"].json = R"({"platform":1,"state":3})";
    tap("Button_facebookLogin");
    pass(500ms);
    EXPECT_TRUE(sees("Facebook login cancelled"));

    phone_.reports["onRequestFacebookLogin"].json =
        R"({"platform":1,"state":1,"access_token":"a&b","uid":"5"})";
    tap("Button_facebookLogin");
    pass(500ms);
    EXPECT_EQ(network_.asks("fbLogin"), "http://login/g-uc/fbLogin?token=a%26b&fbId=5&source=fb");
    answer("fbLogin", R"({"rs":1,"cn":{"account":"fb_5","pwd":"x","uid":9}})");
    EXPECT_EQ(client_->session().device.settings.get(keys::userAccount), "fb_5");
    EXPECT_TRUE(driver_->find("Panel_start")->visible());
}

} // namespace
