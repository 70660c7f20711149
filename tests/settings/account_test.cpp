#include "data/degree.hpp"
#include "data/player/platform.hpp"
#include "data/settings_keys.hpp"
#include "data/settings_records.hpp"
#include "data/texts.hpp"
#include "engine/ui/services.hpp"
#include "game/open/account.hpp"
#include "game/open/alliance.hpp"
#include "game/open/mail.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "model/mail.hpp"
#include "net/codes.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"
#include "start/sign_in.hpp"
#include "tests/expected_log.hpp"
#include "tests/play/phone.hpp"
#include "tests/settings/steps.hpp"

namespace {

constexpr std::string_view TEL = "13800138000";

// The newest mail in these words, as the lord finds it when he opens his mail.
std::optional<MailData> mailOf(Game& game, int words)
{
    game.session();
    closeScreens();
    openMailView();
    game.tapThrough({"Button_system"});
    closeScreens();
    std::optional<MailData> newest;
    for (const auto& [id, mail] : mailboxOf(session(), Server::Game).mailList)
        if (mail.words == MailTemplateId(words))
            newest = mail;
    return newest;
}

void fillIn(Game& game, std::initializer_list<std::pair<std::string_view, std::string_view>> inputs)
{
    for (const auto& [name, text] : inputs)
        game.stage().scene().find<TextInput>(name)->setText(text);
}

int signIn(Game& game, std::string_view name, std::string_view password)
{
    return int(askPage(game, loginServer().loginUrl(name, password, ""))["rs"].toInt());
}

TEST(Account, APasswordIsChangedAndSignsIn)
{
    Game game(NO_PRESET);
    const Account old = storedAccount();
    openSettings(game);
    game.tapThrough({"Button_acount"});
    EXPECT_EQ(game.text("account"), old.name);
    EXPECT_FALSE(game.shows("bindingBtn"));
    game.tapThrough({"logoutBtn"});
    game.wait("Button_begin");
    game.tapThrough({"Button_account", "Button_updatePwd"});

    const std::array<std::string_view, 3> refusals[] = {{"", "fresh_1", "Enter your old password"},
                                                        {old.password, "no way", "The new password can have"},
                                                        {"wrong", "fresh_1", "old password is wrong"}};
    for (const auto& [before, after, tip] : refusals) {
        fillIn(game, {{"Input_phoneNumber", old.name}, {"Input_pwdOld", before}, {"Input_pwd", after}});
        game.tapThrough({"Button_ok"});
        game.waitUntil([&, words = tip] { return game.says(words); });
    }
    // Nobody has ever seen the password of a quick start, so the form brings it.
    game.tapThrough({"Button_cancel", "Button_updatePwd"});
    game.type("Input_pwd", "fresh_1");
    game.network().setSilent(true);
    game.tapThrough({"Button_ok"});
    game.wait("Button_cancel", 1min);
    game.tapThrough({"Button_cancel"});
    game.network().setSilent(false);
    game.pass(1s);
    EXPECT_EQ(game.stage().scene().find<TextInput>("loginBox/TextField_psw")->text(), "")
        << "the answer counts also when its form has closed";
    EXPECT_EQ(storedAccount().password, "fresh_1") << "for who quits now";
    EXPECT_EQ(getUserHistoryAccounts(session().device.settings).at(0).pwd, "fresh_1");
    game.type("loginBox/TextField_psw", "fresh_1");
    game.tapThrough({"loginBox/Button_login"});
    game.wait("buildBtn/Button_open", 60s);
    EXPECT_EQ(storedAccount().password, "fresh_1");
    EXPECT_EQ(signIn(game, old.name, old.password), -3);
}

TEST(Account, AFormerAccountIsRemovedAfterAQuestionAndASecondTapRemovesNoOther)
{
    Game game(NO_PRESET);
    setUserHistoryAccounts(session().device.settings, {{"ann", "secret", 901}, {"bo", "secret", 902}});
    openSettings(game);
    game.tapThrough({"Button_acount", "logoutBtn"});
    game.wait("Button_begin");
    game.tapThrough({"Button_account", "Button_history"});
    const Vec2 place = game.driver().find("Button_remove")->boundsOnStage().centre();
    for (int taps = 0; taps < 2; ++taps) {
        game.driver().tap(place);
        game.pass(300ms);
    }
    EXPECT_EQ(getUserHistoryAccounts(session().device.settings).size(), 2U);
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(getUserHistoryAccounts(session().device.settings).size(), 1U);
    game.tapThrough({"Button_remove", "btn_ok"});
    EXPECT_FALSE(game.shows("Button_history")) << "there is nothing left to choose";
}

TEST(Account, APhoneIsBoundWithTheMailedCodeAndReleased)
{
    Game game(NO_PRESET);
    const std::string name = storedAccount().name;
    changeLanguage(game, "hans");
    const auto withCode = [&](std::string_view button) {
        openSettings(game);
        game.tapThrough({"Button_acount", "bindingBtn", button});
        game.type("Input_phoneNumber", TEL);
        game.tapThrough({"Button_getCode"});
        EXPECT_FALSE(isActive(game, "Button_getCode"));
        const std::string code = mailOf(game, 2501).value().param.at(0);
        showBindingSelectView();
        game.tapThrough({button});
        fillIn(game, {{"Input_phoneNumber", TEL}, {"Input_verifyCode", code}, {"Input_pwd", "secret"}});
    };
    withCode("Button_bind");
    game.tapThrough({"Button_ok", "btn_ok"});
    EXPECT_TRUE(openScreens().empty());
    EXPECT_EQ(askPage(game, loginServer().loginUrl(TEL, "secret", ""))["cn"]["account"].toText(), name);
    EXPECT_EQ(storedAccount().password, "secret") << "a lost link signs in again with it";

    changeSignIn({std::string(TEL), "secret"});
    game.setUp("skip 2m");
    withCode("Button_unbind");
    const std::string code = game.stage().scene().find<TextInput>("Input_verifyCode")->text();
    fillIn(game, {{"Input_verifyCode", "wrong"}});
    game.tapThrough({"Button_ok", "btn_ok"});
    EXPECT_EQ(storedAccount().name, TEL) << "which still signs in";
    fillIn(game, {{"Input_verifyCode", code}});
    game.network().setSilent(true);
    game.tapThrough({"Button_ok", "btn_ok"});
    EXPECT_EQ(storedAccount().name, name) << "before the answer, which may never come";
    storeAccount({std::string(TEL), "secret"});
    closeScreens();
    settings::openLogoutView();
    game.network().setSilent(false);
    game.tapThrough({"btn_ok"});
    EXPECT_EQ(game.text("account"), name);
    EXPECT_EQ(storedAccount().name, name) << "also from an answer that comes after the form has closed";
    EXPECT_EQ(getUserHistoryAccounts(session().device.settings).at(0).account, name);
    EXPECT_EQ(signIn(game, TEL, "secret"), -3);
}

TEST(Account, NobodyBindsAnothersAccountOrGuessesACode)
{
    Game game(NO_PRESET);
    const LoginServer server = loginServer();
    const std::string pid = settings::storedPid();
    const auto ask = [&](const std::string& url) {
        return askPage(game, settings::asPlayer(url))["rs"].toInt();
    };
    EXPECT_EQ(askPage(game, server.sendCode(pid, TEL, 1))["rs"].toInt(), -1) << "without a ticket";
    EXPECT_EQ(ask(server.sendCode("77", TEL, 1)), -1);
    EXPECT_EQ(ask(server.sendCode(pid, TEL, 2)), -7);
    EXPECT_EQ(ask(server.sendCodeUp(TEL)), -3);
    EXPECT_EQ(ask(server.qqBindAccount("token", "somebody", "1", pid)), -5)
        << "only a simulated phone is believed";
    EXPECT_EQ(ask(server.sendCode(pid, TEL, 1)), 1);
    EXPECT_EQ(ask(server.sendCode(pid, TEL, 1)), -6);

    std::string code = mailOf(game, 2501).value().param.at(0);
    EXPECT_EQ(ask(server.bindAccount(pid, "13900000000", code, "secret")), -3);
    for (int guess = 0; guess < 5; ++guess)
        EXPECT_EQ(ask(server.bindAccount(pid, TEL, concat(guess), "secret")), -2);
    EXPECT_EQ(ask(server.bindAccount(pid, TEL, code, "secret")), -2) << "guessing has spoilt it";

    game.setUp("skip 2m");
    EXPECT_EQ(ask(server.sendCode(pid, TEL, 1)), 1);
    code = mailOf(game, 2501).value().param.at(0);
    game.setUp("skip 11m");
    EXPECT_EQ(ask(server.bindAccount(pid, TEL, code, "secret")), -2);

    EXPECT_EQ(ask(server.sendCode(pid, TEL, 1)), 1);
    code = mailOf(game, 2501).value().param.at(0);
    for (const int result : {1, 1}) // the second time he hasn't heard the answer
        EXPECT_EQ(ask(server.bindAccount(pid, TEL, code, "secret")), result);
    EXPECT_EQ(ask(server.bindAccount(pid, TEL, code, "another")), -2);
}

TEST(Account, ACodeToResetThePasswordGoesToTheNumbersOwnerAndNotIntoTheLog)
{
    Game game(NO_PRESET);
    const auto askForCode = [&](std::string_view tip) {
        GalleryEntry::all().at("Reset password")();
        game.wait("Button_getCode");
        fillIn(game, {{"Input_phoneNumber", TEL}});
        game.tapThrough({"Button_getCode"});
        EXPECT_TRUE(game.says(tr(tip)));
    };
    askForCode("PHONEBINDINGVIEW_TIPS_P19");
    EXPECT_FALSE(mailOf(game, 2501));

    game.world().db().run("UPDATE account SET phone = ?", TEL);
    const ToleratedLog frames("rev msg:ROLE_MAIL");
    session().game.logFrames(true);
    askForCode("PHONEBINDINGVIEW_TIPS_P11");
    const std::string code = mailOf(game, 2501).value().param.at(0);
    std::string logged;
    for (const std::string& line : frames.lines())
        logged += line;
    EXPECT_NE(logged.find("2501"), std::string::npos) << "the mail itself is there";
    EXPECT_EQ(logged.find(concat('"', code)), std::string::npos) << logged;
}

TEST(Account, AMinorIsToldSoAlsoAfterTheNextSignIn)
{
    Game game(NO_PRESET);
    const std::chrono::year_month_day today{
        std::chrono::sys_days(std::chrono::floor<std::chrono::days>(game.world().now()))};
    const std::string born = concat("110105", int(today.year()) - 17, "0601002");
    std::vector<std::int64_t> accepted; // one check sign fits
    for (const char sign : std::string_view("0123456789X")) {
        const std::string url = loginServer().idCard(storedAccount().name, "1", born + sign, "Li");
        if (const Json reply = askPage(game, settings::asPlayer(url)); reply["rs"].toInt() == 1)
            accepted.push_back(reply["cn"].toBool());
    }
    EXPECT_EQ(accepted, std::vector<std::int64_t>{0});
    changeLanguage(game, "hans");
    openSettings(game);
    game.tapThrough({"Button_Certification"});
    EXPECT_TRUE(game.says("由于您还未成年"));
    EXPECT_FALSE(game.shows("Button_ok"));
}

TEST(Account, ARealNameIsRewardedOnce)
{
    Game game(NO_PRESET);
    changeLanguage(game, "hans");
    const std::int64_t before = game.user().wealth.diamond;
    openSettings(game);
    game.tapThrough({"Button_Certification"});
    EXPECT_EQ(game.text("Text_reward"), "x100");
    for (const auto& [card, tip] : {std::pair("1101051949123100", "身份证号格式有误"),
                                    {"110105194912310021", "验证身份证数据失败"},
                                    {"11010519491231002X", "验证成功"}}) {
        fillIn(game, {{"Input_IDCardNumber", card}, {"Input_name", "李 &四"}});
        game.tapThrough({"Button_ok"});
        game.waitUntil([&, words = tip] { return game.says(words); });
    }
    EXPECT_TRUE(game.says("你已成功完成实名验证。"));
    const std::string again = loginServer().idCard(storedAccount().name, "1", "11010519491231002X", "Li");
    EXPECT_EQ(askPage(game, settings::asPlayer(again))["rs"].toInt(), -5);
    game.comeBack();
    EXPECT_EQ(game.user().lord.IDCertification, 1);
    EXPECT_EQ(game.user().wealth.diamond, before + 100);
}

TEST(Account, BothGetTheirGiftWhenAnInvitedFriendHasGrown)
{
    Game host("town");
    Game guest(host, NO_PRESET);
    guest.setUp("level 3");
    guest.comeBack();
    const auto ownCode = [](Game& game) {
        openSettings(game);
        game.tapThrough({"Button_Invite"});
        return game.text("Text_inviteCode").substr(std::string_view("Your code: ").size());
    };
    const auto redeem = [](Game& game, const std::string& code, std::string_view tip) {
        fillIn(game, {{"msgEb", code}});
        game.tapThrough({"Button_exchange"});
        game.waitUntil([&] { return game.says(tip); });
    };
    const std::string hosts = ownCode(host), guests = ownCode(guest);
    redeem(guest, "a_b", "characters can't be used");
    redeem(guest, "nobody", "no such code");
    redeem(guest, guests, "can't be used here");
    redeem(guest, hosts, "Code redeemed");
    EXPECT_FALSE(isActive(guest, "Button_exchange"));
    redeem(host, guests, "can't be used here");
    EXPECT_FALSE(mailOf(host, 2502));

    guest.setUp("level 6");
    guest.comeBack();
    host.comeBack();
    EXPECT_EQ(host.user().lord.invitedNum, 1);
    EXPECT_NE(guest.user().lord.beenInvited, 1);
    EXPECT_EQ(mailOf(host, 2502).value().itemList.size(), 3U);
    EXPECT_EQ(mailOf(guest, 2503).value().itemList.size(), 3U);
}

TEST(Account, AChannelSignsItsPlayerOut)
{
    PlaysOnPhone phone(Platform::Android);
    Game game(NO_PRESET);
    const_cast<BuildProfile&>(session().device.profile).CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    phone.reports.erase("addLogin"); // it would sign in again at once
    const auto answer = phone.reports.extract("addLogout");
    openSettings(game);
    game.tapThrough({"Button_acount", "logoutBtn"});
    EXPECT_FALSE(game.shows("logoutBtn"));
    game.wait("logoutBtn"); // a channel that never answers doesn't hold the game

    phone.reports["addLogout"] = answer.mapped();
    game.tapThrough({"logoutBtn"});
    game.waitUntil([&] { return game.says("Ver "); });
    EXPECT_EQ(storedAccount().name, "");
}

class QQEdition : public testing::Test
{
protected:
    void SetUp() override
    {
        phone_.installQQEdition();
        phone_.edition = [](BuildProfile& build) {
            build.QGSDK_INTEGRATION = build.SHARE_SDK_INTEGRATION = true;
            build.languages = {"en"};
        };
        game_.emplace("town");
    }
    void useRow(std::string_view button, std::string_view tip)
    {
        game_->tapThrough({concat("Panel_selectCell2/", button)});
        expectTip(tip);
    }
    void expectTip(std::string_view tip)
    {
        game_->waitUntil([&] { return game_->says(tip); });
    }
    void bind()
    {
        showBindingSelectView();
        useRow("Button_bind", "Linked!");
    }
    [[nodiscard]] std::string openId() { return game_->session().user.get<PlatformPart>().QQ_OpenId; }
    [[nodiscard]] Json lastCall(std::string_view method) const
    {
        Json last;
        for (const auto& [called, json] : phone_.calls)
            if (called == method)
                last = Json::parse(json).value();
        return last;
    }

    PlaysOnPhone phone_{Platform::Android};
    std::optional<Game> game_;
};

TEST_F(QQEdition, AnIdentityIsBoundLastsAndOnlyItsOwnerReleasesIt)
{
    const SimulatedPhone::Report own = phone_.reports["addLogin"];
    showBindingSelectView();
    phone_.reports["addLogin"].json = R"({"state": 3})";
    useRow("Button_bind", "cancelled");
    phone_.report(own.callback, own.json); // nobody has asked for this one
    game_->pass(2s);
    EXPECT_EQ(openId(), "");
    phone_.reports["addLogin"] = own;
    useRow("Button_bind", "Linked!");
    game_->comeBack();
    EXPECT_EQ(openId(), "qq_player");

    showBindingSelectView();
    phone_.calls.clear();
    phone_.reports["addLogin"].json = R"({"accesstoken": "t", "sid": "stranger"})";
    useRow("Button_unbind", "not the QQ that is linked");
    EXPECT_EQ(lastCall("setOpenidAndToken")["openid"].toText(), "qq_player");
    EXPECT_GT(lastCall("setOpenidAndToken")["expires_in"].toInt(), 0);
    phone_.reports["addLogin"] = own;
    useRow("Button_unbind", "Unlinked!");
    EXPECT_EQ(openId(), "");
}

TEST_F(QQEdition, AnAnswerCountsAlsoOnceTheScreenHasClosed)
{
    bind();
    showBindingSelectView();
    bool signedIn = false;
    const Scoped listening = session().device.bridge.results.on<OutsideSignIn>(
        [&signedIn](const OutsideSignIn&) { signedIn = true; });
    game_->wait("Panel_selectCell2/Button_unbind");
    game_->tap("Panel_selectCell2/Button_unbind");
    game_->waitUntil([&signedIn] { return signedIn; });
    closeScreens(); // while the login server is asked
    game_->pass(1s);
    EXPECT_EQ(openId(), "");
    EXPECT_EQ(game_->relay().asked(MsgCode::MSG_QQ_UNBIND_ACTION).size(), 1U);
}

TEST_F(QQEdition, ABoundIdentitySignsInToItsCity)
{
    const auto lord = game_->user().lord.uid;
    bind();
    storeAccount({"", ""});
    game_->restart();
    game_->tapThrough({"Button_QGLogin", "Button_begin"});
    game_->wait("buildBtn/Button_open", 60s);
    EXPECT_EQ(game_->user().lord.uid, lord);
    EXPECT_EQ(openId(), "qq_player");
}

TEST_F(QQEdition, AFriendIsAskedUnlessTheMessageIsTooLong)
{
    GalleryEntry::all().at("QQ friend")();
    game_->wait("Button_send");
    fillIn(*game_, {{"TextField_title", "Ann"}, {"TextField_balabla", std::string(99, 'a') + "好"}});
    game_->tapThrough({"Button_send"});
    EXPECT_TRUE(game_->says(tr("QQ_FRIEND_TOO_LONG")));
    EXPECT_FALSE(lastCall("gameMakeFriend").exists());

    fillIn(*game_, {{"TextField_balabla", "Say \"hello\""}});
    game_->tapThrough({"Button_send"});
    const Json sent = lastCall("gameMakeFriend");
    EXPECT_EQ(
        concat(sent["fopenid"].toText(), '|', sent["flabel"].toText(), '|', sent["addmessage"].toText()),
        "somebody|Ann|Say \"hello\"");
    EXPECT_FALSE(game_->shows("Button_send"));
}

TEST_F(QQEdition, TheLeaderBindsAGroupAndAMemberJoinsIt)
{
    game_->setUp("alliance Foxes");
    openAllianceQQGroup();
    game_->tapThrough({"btn_ok"});
    useRow("Button_bind", "Linked!");

    phone_.reports["gameBindGroup"] = {"java_QGBindGameGroupActionResult",
                                       R"({"action": 1, "response": "{\"ret\": 221005}"})"};
    openAllianceQQGroup();
    game_->tapThrough({"Button_bindGroup", "btn_ok"});
    expectTip("Linking failed");
    expectTip("You don't own that group");
    phone_.reports.erase("gameBindGroup");
    game_->tapThrough({"Button_bindGroup", "btn_ok"});
    game_->waitUntil([] { return openScreens().empty(); });

    const_cast<Player&>(game_->user()).home.degree = DEGREE_DEPUTY;
    openAllianceQQGroup();
    game_->tapThrough({"Button_unbindGroup"});
    EXPECT_EQ(game_->text("Text_group"), "Foxes");
    expectTip("Only the leader");
    game_->tapThrough({"Button_joinGroup"});
    expectTip("Joined!");
}

TEST_F(QQEdition, AMembershipBringsItsGiftAndCodesAreSharedThere)
{
    std::string page;
    uiServices().browser = [&page](std::string_view link) { return !(page = link).empty(); };
    game_->tapThrough({"QQPackage/Button_open", "Button_buySVip", "btn_cancel"});
    EXPECT_EQ(page, "");
    bind();
    game_->tapThrough({"Button_buySVip"});
    uiServices().browser = openInBrowser;
    const std::string buy = page.substr(page.find("/j-pay")) + "&buy=1";
    static_cast<void>(game_->world().handlers().get(buy));
    EXPECT_NE(game_->world().handlers().get(buy).body.find("no such order"), std::string::npos);
    EXPECT_EQ(mailOf(*game_, 2).value().itemList.at(0).second, 500);

    openSettings(*game_);
    game_->tapThrough({"Button_Invite", "Button_share"});
    expectTip("Shared");
    EXPECT_EQ(lastCall("onClickShare")["appname"].toText(), "Cairnhold");
}

} // namespace
