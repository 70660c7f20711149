// One form for four things: binding a phone number, releasing it, changing the password, and asking for a
// code to reset it.
#include "data/texts.hpp"
#include "game/open/account.hpp"
#include "game/reconnect.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "rules/typed_text.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"
#include "start/sign_in.hpp"

namespace settings {
namespace {

constexpr int WRONG_CODE = -2, NUMBER_UNKNOWN = -3;
constexpr Verdict OF_A_CODE[] = {{1, "PHONEBINDINGVIEW_TIPS_P11"_key},  {0, "PHONEBINDINGVIEW_TIPS_P5"_key},
                                 {-1, "PHONEBINDINGVIEW_TIPS_P6"_key},  {-2, "PHONEBINDINGVIEW_TIPS_P2"_key},
                                 {-3, "PHONEBINDINGVIEW_TIPS_P16"_key}, {-4, "PHONEBINDINGVIEW_TIPS_P17"_key},
                                 {-5, "PHONEBINDINGVIEW_TIPS_P20"_key}, {-6, "PHONEBINDINGVIEW_TIPS_P21"_key},
                                 {-7, "PHONEBINDINGVIEW_TIPS_P18"_key}};
constexpr Verdict OF_A_BINDING[] = {{0, "PHONEBINDINGVIEW_TIPS_P5"_key},
                                    {-1, "PHONEBINDINGVIEW_TIPS_P6"_key},
                                    {WRONG_CODE, "PHONEBINDINGVIEW_TIPS_P7"_key},
                                    {-3, "PHONEBINDINGVIEW_TIPS_P8"_key}};
constexpr Verdict OF_A_PASSWORD[] = {{1, "PHONEBINDINGVIEW_TIPS_P15"_key},
                                     {-3, "PHONEBINDINGVIEW_TIPS_P14"_key}};

// By BindingViewType, from 1.
constexpr std::string_view TITLES[] = {
    "PHONEBINDINGVIEW_TEXT_TITLE_P1"_key, "PHONEBINDINGVIEW_TEXT_TITLE_P3"_key,
    "PHONEBINDINGVIEW_TEXT_TITLE_P2"_key, "PHONEBINDINGVIEW_TEXT_TITLE_P4"_key};

// Says what is wrong, if something is.
bool check(bool right, std::string_view tip)
{
    if (!right)
        showTips(tr(tip));
    return right;
}

bool checkWord(std::string_view word, std::string_view tip)
{
    return check(!haveIllegalCharacter(word), tip);
}

class PhoneBindingView : public Screen
{
public:
    explicit PhoneBindingView(BindingViewType mode, const Account& account = {})
        : Screen("phoneBindingView", {.popIn = "bg"}), viewType_(mode)
    {
        const bool changesPassword = mode == BINDING_VIEW_TYPE_CHANGE_PWD;
        setText("Text_title", tr(TITLES[mode - 1]));
        setShown("Panel_verifyCode", !changesPassword);
        setShown("Panel_pwdOld", changesPassword);
        setShown("Panel_pwd", mode != BINDING_VIEW_TYPE_UNBIND);
        if (changesPassword) {
            setText("Text_phoneNumber", tr("PHONEBINDINGVIEW_TEXT_PHONENUMBER_P1"));
            setText("Input_phoneNumber", account.name);
            setText("Input_pwdOld", account.password); // after a quick start only the device knows it
            sendOnReturn(*this, {"Input_phoneNumber", "Input_pwdOld", "Input_pwd"}, "Button_ok");
        } else {
            sendOnReturn(*this, {mode == BINDING_VIEW_TYPE_UNBIND ? "Input_verifyCode" : "Input_pwd"},
                         "Button_ok");
        }
        onClick("Button_getCode", [this] { sendCode(); });
        onClick("Button_ok", [this] { submit(); });
        onClick("Button_cancel", [this] { close(); });
        on<AccountBoundUpdate>([this](const AccountBoundUpdate&) { close(); });
    }

private:
    [[nodiscard]] const std::string& typed(std::string_view input) const
    {
        return the<TextInput>(input).text();
    }
    [[nodiscard]] const std::string& tel() const { return typed("Input_phoneNumber"); }
    [[nodiscard]] const std::string& code() const { return typed("Input_verifyCode"); }
    [[nodiscard]] bool checkTel() const { return check(isPureNumber(tel()), "PHONEBINDINGVIEW_TIPS_P2"_key); }
    [[nodiscard]] bool checkTelAndCode() const
    {
        return checkTel() && checkWord(code(), "PHONEBINDINGVIEW_TIPS_P3"_key);
    }

    void offerCode(bool offered)
    {
        setActive("Button_getCode", offered);
        setText("Button_getCode", offered ? tr("PHONEBINDINGVIEW_BUTTON_GETCODE_P1")
                                          : tr("PHONEBINDINGVIEW_BUTTON_GETCODE_P2"));
    }

    void sendCode()
    {
        if (!checkTel())
            return;
        const bool resets = viewType_ == BINDING_VIEW_TYPE_RESET;
        const LoginServer server = loginServer();
        get(resets ? server.sendCodeUp(tel()) : asPlayer(server.sendCode(storedPid(), tel(), viewType_)),
            [this, resets](const HttpReply& answer) {
                const LoginReply reply(answer);
                if (resets && reply.rs == NUMBER_UNKNOWN)
                    return showTips(tr("PHONEBINDINGVIEW_TIPS_P19"));
                tellVerdict(answer, OF_A_CODE);
                if (reply.ok())
                    offerCode(false);
            });
    }

    void submit()
    {
        switch (viewType_) {
        case BINDING_VIEW_TYPE_BIND:
            return bindAccount();
        case BINDING_VIEW_TYPE_UNBIND:
            return confirm(tr("PHONEBINDINGVIEW_TIPS_P1"), [this] { cancelBindAccount(); });
        case BINDING_VIEW_TYPE_CHANGE_PWD:
            return updateUserPwd();
        case BINDING_VIEW_TYPE_RESET: // the login server has no request for it
            return;
        }
    }

    void bindAccount()
    {
        const std::string password = typed("Input_pwd");
        if (checkTelAndCode() && checkWord(password, "PHONEBINDINGVIEW_TIPS_P4"_key))
            changeBinding(loginServer().bindAccount(storedPid(), tel(), code(), password),
                          "PHONEBINDINGVIEW_TIPS_P9"_key, [password](const LoginReply&) {
                              changeSignIn({storedAccount().name, password});
                          });
    }

    void cancelBindAccount()
    {
        if (!checkTelAndCode())
            return;
        changeBinding(loginServer().cancelBindAccount(storedPid(), tel(), code()),
                      "PHONEBINDINGVIEW_TIPS_P10"_key,
                      [](const LoginReply& reply) { keepName(reply.cn["account"].toText()); });
        // The account's own name signs in before and after: without the answer nobody would learn it.
        keepName(session().part<LastSignIn>().ticket.account);
    }

    static void keepName(const std::string& account)
    {
        if (!account.empty())
            changeSignIn({account, storedAccount().password});
    }

    void changeBinding(const std::string& url, std::string_view news,
                       std::function<void(const LoginReply&)> keepChange)
    {
        const auto answered = [form = Weak<PhoneBindingView>(this), before = storedAccount(), news,
                               keepChange](const HttpReply& answer) {
            const LoginReply reply(answer);
            if (!reply.ok()) {
                if (reply.arrived)
                    changeSignIn(before);
                tellVerdict(answer, OF_A_BINDING);
                if (form && reply.rs == WRONG_CODE)
                    form->offerCode(true);
                return;
            }
            keepChange(reply);
            ::showMessageDialog(tr(news), {}); // it outlasts the form
            session().signals.raise(AccountBoundUpdate{});
        };
        session().part<AccountRequests>().get(asPlayer(url), answered);
    }

    void updateUserPwd()
    {
        const std::string account = typed("Input_phoneNumber"), old = typed("Input_pwdOld"),
                          now = typed("Input_pwd");
        if (!checkWord(account, "PHONEBINDINGVIEW_TIPS_P22"_key) ||
            !checkWord(old, "PHONEBINDINGVIEW_TIPS_P12"_key) ||
            !checkWord(now, "PHONEBINDINGVIEW_TIPS_P13"_key))
            return;
        const auto answered = [form = Weak<PhoneBindingView>(this), account, now](const HttpReply& answer) {
            const LoginReply reply(answer);
            if (!reply.ok() && reply.cn.has("wait"))
                return showTips(tr("LOGIN_TOO_MANY_TRIES", reply.cn["wait"].toInt()));
            tellVerdict(answer, OF_A_PASSWORD);
            if (!reply.ok())
                return;
            keepPassword({account, now});
            session().signals.raise(PasswordChanged{account});
            if (form)
                form->close();
        };
        session().part<AccountRequests>().get(loginServer().updateUserPwd(account, old, now), answered);
    }

    const BindingViewType viewType_;
};

const Provides passwordChange(openPasswordChange, [](const Account& account) {
    open<PhoneBindingView>(BINDING_VIEW_TYPE_CHANGE_PWD, account);
});
const GalleryEntry passwordReset("Reset password", [] { open<PhoneBindingView>(BINDING_VIEW_TYPE_RESET); });

} // namespace

void openPhoneBindingView(BindingViewType mode)
{
    open<PhoneBindingView>(mode);
}

} // namespace settings
