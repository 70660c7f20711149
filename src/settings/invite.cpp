// The lord's own code, to be shared, and the place for a friend's: the login server checks that one, and the
// game server redeems it.
#include "data/config/constants.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/open/account.hpp"
#include "game/open/mail.hpp"
#include "kit/build.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/account.hpp"
#include "rules/typed_text.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"

namespace settings {
namespace {

constexpr int NO_SUCH_CODE = -1, NOT_FOR_THIS_LORD = -2;

// That the friend must reach before both get their gifts.
double levelForGifts()
{
    return constant(session().config, ConstKey::CK_INVITE_USER_LEVEL);
}

void takeExchange(Session& session, const Content& reply)
{
    int& beenInvited = session.user.lord.beenInvited;
    if (reply["success"].toBool())
        beenInvited = int(reply["beenInvited"].toInt(beenInvited));
}
const Handles exchanged({{MsgCode::INVITE_CODE_EXCHANGE, takeExchange}});

struct CodeAccepted
{};

// Of the session: a good code is redeemed even if its window has closed meanwhile.
class CodeCheck : public Owner
{
public:
    CodeCheck()
    {
        on(MsgCode::INVITE_CODE_EXCHANGE, [](const Content& reply) {
            showTips(reply["success"].toBool() ? tr("INVITECODEVIEW_TIPS_P2", levelForGifts())
                                               : tr("INVITECODEVIEW_TIPS_P3"));
        });
    }

    void begin(const std::string& code)
    {
        request_ = get(asPlayer(loginServer().inviteValidURL(lastLoginSID(), lordsUid(), code)),
                       [](const HttpReply& answer) { receive(LoginReply(answer)); });
    }

private:
    static void receive(const LoginReply& reply)
    {
        if (reply.ok()) {
            session().send(msg::inviteCodeExchange(reply.cn));
            session().signals.raise(CodeAccepted{});
        } else if (reply.rs == NO_SUCH_CODE) {
            showTips(tr("INVITECODEVIEW_TIPS_P5"));
        } else if (reply.rs == NOT_FOR_THIS_LORD) {
            showTips(tr("INVITECODEVIEW_TIPS_P4"));
        } else {
            showMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"), {});
        }
    }

    Started request_;
};

class InviteCodeView : public Screen
{
public:
    explicit InviteCodeView(const Json& record) : Screen("InviteCodeView", {.popIn = "bg"})
    {
        const BuildProfile& build = session().device.profile;
        setText("Text_notice", tr("INVITECODEVIEW_TEXT_NOTICE", levelForGifts()));
        setText("Text_inviteCode", tr("INVITECODEVIEW_TEXT_INVITECODE", record["inviteCode"].toText()));
        setText("Text_invitedNum", tr("INVITECODEVIEW_TEXT_INVITEDNUM", session().user.lord.invitedNum));
        showRewardStrip(the("Panel_rewards"), readItemAmounts(record["rewards"]));

        onClick("Button_share", [record] { share(record); });
        setShown("Button_share", !isAndroidChannelInReviewState(build));
        setActive("Button_share", build.SHARE_SDK_INTEGRATION);

        onClick("Button_exchange", [this] { doExchangeAction(); });
        sendOnReturn(*this, {"msgEb"}, "Button_exchange");
        on<CodeAccepted>([this](const CodeAccepted&) { setText("msgEb", ""); });
        keepFresh([this] {
            const bool mayRedeem = session().user.lord.beenInvited == 1;
            setShown("msgEb", mayRedeem);
            setShown("Text_redeemed", !mayRedeem);
            setActive("Button_exchange", mayRedeem);
        });
    }

private:
    static void share(const Json& record)
    {
        const BuildProfile& build = session().device.profile;
        const std::string code = record["inviteCode"].toText(), link = record["linkURL"].toText();
        if (!build.QGSDK_INTEGRATION)
            return requestShareAction(tr("INVITECODEVIEW_TIPS_P1", code, link));
        requestQQShare(JsonWriter()
                           .member("title", "Cairnhold")
                           .member("summary", tr("INVITECODEVIEW_TIPS_P1", code, " "))
                           .member("url", link)
                           .member("imageUrl", record["imgURL"].toText(build.sharePictureUrl))
                           .member("sharetype", 0)
                           .member("isopen", false)
                           .member("appname", "Cairnhold"));
    }

    void doExchangeAction()
    {
        const std::string& code = the<TextInput>("msgEb").text();
        if (code.empty())
            showTips(tr("CN2_19"));
        else if (haveIllegalCharacter(code) || code.find('_') != code.npos)
            showTips(tr("USE_ILLEGALITY"));
        else
            session().part<CodeCheck>().begin(code);
    }
};

} // namespace

void openInviteCodeView(const Json& record)
{
    open<InviteCodeView>(record);
}

} // namespace settings
