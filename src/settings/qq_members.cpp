// What members of QQ get in the game, with the way to a membership; and the form that asks for a friendship.
#include "data/item_amounts.hpp"
#include "data/player/platform.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/unasked.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/ui/services.hpp"
#include "game/qq_identity.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/item_popups.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/account.hpp"
#include "rules/typed_text.hpp"
#include "settings/requests.hpp"

namespace settings {
namespace {

constexpr int VIP = 1, SVIP = 2;
constexpr int LONGEST_MESSAGE = 100;
constexpr float ABOVE_THE_KEYBOARD = 160;

class QQPackageView : public Screen
{
public:
    explicit QQPackageView(const Json& gifts) : Screen("QQPackageView", {.popIn = "Image_frameBg"})
    {
        offer(VIP, "Button_vipBox", "Button_buyVip", readItemAmounts(gifts["vip"]));
        offer(SVIP, "Button_svipBox", "Button_buySVip", readItemAmounts(gifts["svip"]));
    }

private:
    void offer(int membership, std::string_view box, std::string_view buy, const ItemAmounts& gift)
    {
        onClick(box, [this, gift] { openChild<GiftDetailCell>(gift); });
        onClick(buy, [this, membership] { onRequestQQPackage(membership); });
    }

    void onRequestQQPackage(int membership)
    {
        if (!checkQQIdentity())
            return;
        const auto& qq = session().user.get<PlatformPart>();
        const std::string url = loginServer().qqMemberPackage(session().user.lord.sid, lordsUid(),
                                                              qq.QQ_AccessToken, qq.QQ_OpenId, membership);
        get(asPlayer(url), [](const HttpReply& answer) {
            const LoginReply reply(answer);
            if (!reply.ok() || !uiServices().browser(reply.cn.toText()))
                tellVerdict(answer, {}, "QQ_UNKNOWN"_key);
        });
    }
};

class QQMakeFriendView : public Screen
{
public:
    explicit QQMakeFriendView(const std::string& openId) : Screen("Layer_qqMakeFriend", {.popIn = "bg"})
    {
        if (session().device.profile.platform != Platform::Desktop)
            liftWhileTyping(the<TextInput>("TextField_balabla"), the("bg"), ABOVE_THE_KEYBOARD);
        onClick("Button_send", [this, openId] { request(openId); });
    }

private:
    void request(const std::string& openId)
    {
        const std::string& message = the<TextInput>("TextField_balabla").text();
        if (openId.empty())
            return;
        if (getStringLength(message) > LONGEST_MESSAGE)
            return showTips(tr("QQ_FRIEND_TOO_LONG"));
        session().device.bridge.request(native::onRequestQGMakeFriend,
                                        JsonWriter()
                                            .member("fopenid", openId)
                                            .member("flabel", the<TextInput>("TextField_title").text())
                                            .member("addmessage", message));
        close();
    }
};

const DisplayButtons button({{.name = "QQPackage",
                              .place = DisplayPlace::Activities,
                              .order = 70,
                              .scenes = IN_CITY,
                              .icon = "box-gold",
                              .caption = "QQ_MEMBER"_key,
                              .open = [] { askThenOpen<QQPackageView>(msg::QQPackage()); },
                              .shows = isQQEdition}});
const OpensUnasked unasked(MsgCode::MSG_QQ_PACKAGE, IN_CITY,
                           [](const Content& gifts) { open<QQPackageView>(gifts); });
const GalleryEntry friendship("QQ friend", [] { open<QQMakeFriendView>("somebody"); });

} // namespace
} // namespace settings
