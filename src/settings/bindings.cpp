// What the account is bound to. A phone number has its form; for QQ the player signs in there, and the login
// server is shown the result.
#include "data/player/platform.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/account.hpp"
#include "game/qq_identity.hpp"
#include "game/scenes.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/account.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"

#include <set>

namespace settings {
namespace {

constexpr Verdict OF_THE_STATE[] = {{-3, "LOGOUTVIEW_TIPS_P1"_key}};
constexpr Verdict OF_BINDING[] = {{1, "QQ_BOUND"_key},       {-1, "QQ_BAD_VALUES"_key},
                                  {-2, "QQ_NO_ACCOUNT"_key}, {-3, "QQ_HAS_ONE"_key},
                                  {-4, "QQ_TAKEN"_key},      {-5, "QQ_UNPROVEN"_key}};
constexpr Verdict OF_RELEASING[] = {{1, "QQ_UNBOUND"_key},     {-1, "QQ_BAD_VALUES"_key},
                                    {-2, "QQ_NO_ACCOUNT"_key}, {-3, "QQ_HAS_NONE"_key},
                                    {-4, "QQ_UNPROVEN"_key},   {-5, "QQ_OTHER"_key}};

enum BindAction
{
    BIND_ACTION_NONE = -1,
    BIND_ACTION_UNBIND = 0,
    BIND_ACTION_BIND = 1
};

std::vector<BindingType> offeredBindings()
{
    if (session().device.profile.MULTI_LANGUAGE_VERSION() && texts().language() != "hans")
        return {};
    if (isQQEdition())
        return {BINDING_TYPE_PHONE_NUMBER, BINDING_TYPE_QQ};
    return {BINDING_TYPE_PHONE_NUMBER};
}

class BindingSelectView : public Screen
{
public:
    explicit BindingSelectView(const std::set<std::int64_t>& bound)
        : Screen("bindingSelectView", {.popIn = "bg"})
    {
        const std::vector<BindingType> types = offeredBindings();
        the<ListView>("ListView_cells").show(int(types.size()), [&](Node& row, int index) {
            const BindingType type = types[std::size_t(index)];
            showRow(row, type, bound.contains(type));
        });
        on<AccountBoundUpdate>([this](const AccountBoundUpdate&) { close(); });
        keep(session().device.bridge.results.on<OutsideSignIn>(
            [this](const OutsideSignIn& result) { QQAccountInfoEvent(result); }));
    }

private:
    void showRow(Node& node, BindingType type, bool isBound)
    {
        const bool isPhone = type == BINDING_TYPE_PHONE_NUMBER;
        const Form row(node);
        node.setName(numbered("Panel_selectCell", type));
        row.setPicture("Image_icon", isPhone ? "icon/phone" : "icon/chat");
        row.setText("Text_cellTitle", isPhone ? tr("PHONEBINDINGVIEW_TEXT_PHONENUMBER_P2") : "QQ");
        row.setText("Text_cellContent", isBound ? tr("BINDINGSELECTVIEW_TEXT_CELLCONTENT_P1")
                                                : tr("BINDINGSELECTVIEW_TEXT_CELLCONTENT_P2"));
        row.the<Text>("Text_cellContent").setColourName(isBound ? "good" : "bad");
        row.setShown("Button_bind", !isBound);
        row.setShown("Button_unbind", isBound);
        row.onClick("Button_bind", [this, isPhone] {
            isPhone ? openPhoneBindingView(BINDING_VIEW_TYPE_BIND) : signInToQQ(BIND_ACTION_BIND);
        });
        row.onClick("Button_unbind", [this, isPhone] {
            isPhone ? openPhoneBindingView(BINDING_VIEW_TYPE_UNBIND) : signInToQQ(BIND_ACTION_UNBIND);
        });
    }

    void signInToQQ(BindAction action)
    {
        currentAction_ = action;
        wait_.begin();
        session().device.bridge.request(native::addLogin);
    }

    void QQAccountInfoEvent(const OutsideSignIn& result)
    {
        wait_.end();
        const BindAction action = std::exchange(currentAction_, BIND_ACTION_NONE); // one tap, one request
        if (result.state == AuthState::MSG_AUTH_ERROR)
            showTips(tr("QQ_AUTH_FAILED"));
        else if (result.state == AuthState::MSG_AUTH_CANCEL)
            showTips(tr("QQ_AUTH_CANCELLED"));
        else if (result.state != AuthState::MSG_AUTH_COMPLETE)
            showTips(tr("QQ_AUTH_UNKNOWN"));
        else if (action == BIND_ACTION_BIND)
            requestQQBindAction(result);
        else if (action == BIND_ACTION_UNBIND)
            requestQQUnbindAction(result);
    }

    void requestQQBindAction(const OutsideSignIn& qq)
    {
        const std::string url =
            loginServer().qqBindAccount(qq.accesstoken, qq.sid, qq.expiresTime, storedPid());
        const auto answered = [view = Weak<BindingSelectView>(this), qq](const HttpReply& answer) {
            tellVerdict(answer, OF_BINDING, "QQ_UNKNOWN"_key);
            if (!LoginReply(answer).ok())
                return doQGLoginOutAction();
            setQGAtributes(qq.accesstoken, qq.sid, qq.expiresTime, false);
            if (view)
                view->close();
        };
        session().part<AccountRequests>().get(asPlayer(url), answered);
    }

    void requestQQUnbindAction(const OutsideSignIn& qq)
    {
        session().part<AccountRequests>().get(
            asPlayer(loginServer().qqUnbindAccount(qq.accesstoken, qq.sid, storedPid())),
            [view = Weak<BindingSelectView>(this)](const HttpReply& answer) {
                tellVerdict(answer, OF_RELEASING, "QQ_UNKNOWN"_key);
                if (!LoginReply(answer).ok()) { // the phone gets back who was signed in before
                    const auto& before = session().user.get<PlatformPart>();
                    return setQGAtributes(before.QQ_AccessToken, before.QQ_OpenId,
                                          concat(before.QQ_ExpiresTime), true);
                }
                doQGLoginOutAction();
                session().send(msg::QQUnbindAction());
                if (view)
                    view->close();
            });
    }

    BindAction currentAction_ = BIND_ACTION_NONE; // whose sign-in is awaited
    PhoneWait wait_;
};

// Of the session: whoever leads here may close at once.
class BindingState : public Owner
{
public:
    void fetch() { request_ = get(asPlayer(loginServer().accountBindState(storedPid())), receive); }

private:
    static void receive(const HttpReply& answer)
    {
        const LoginReply reply(answer);
        if (!reply.ok())
            return tellVerdict(answer, OF_THE_STATE);
        const std::string state = reply.cn["state"].toText();
        std::set<std::int64_t> bound;
        for (const std::string_view type : split(state, ','))
            bound.insert(parseInt(type).value_or(0));
        if (isInGameState())
            open<BindingSelectView>(bound);
    }

    Started request_;
};

const Provides bindings(showBindingSelectView, [] { session().part<BindingState>().fetch(); });

} // namespace
} // namespace settings
