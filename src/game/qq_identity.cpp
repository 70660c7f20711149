#include "game/qq_identity.hpp"

#include "data/player/platform.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/account.hpp"
#include "kit/build.hpp"
#include "kit/dialogs.hpp"
#include "model/session.hpp"
#include "rules/typed_text.hpp"

bool isQQEdition()
{
    const Device& device = session().device;
    return device.profile.QGSDK_INTEGRATION &&
           isAndroidQGPackage(device.profile, device.bridge.getAppBundleIdentifierMark());
}

bool checkQQIdentity()
{
    if (!session().user.get<PlatformPart>().QQ_OpenId.empty())
        return true;
    confirm(tr("CHAT_BIND_QQ"), [] { showBindingSelectView(); });
    return false;
}

void setQGAtributes(std::string qqAccessToken, std::string qqOpenId, std::string_view qqExpiresTime,
                    bool updateSDK)
{
    if (!isQQEdition())
        return;
    const Millis expiry(isPureNumber(qqExpiresTime) ? parseInt(qqExpiresTime).value_or(-1) : -1);
    auto& identity = session().user.get<PlatformPart>();
    identity = {std::move(qqOpenId), std::move(qqAccessToken), expiry.count()};
    if (!updateSDK)
        return;
    const auto left = std::chrono::ceil<std::chrono::seconds>(expiry - session().serverClock.now());
    session().device.bridge.request(native::onRequestQGSetOpenidAndToken,
                                    JsonWriter()
                                        .member("access_token", identity.QQ_AccessToken)
                                        .member("openid", identity.QQ_OpenId)
                                        .member("expires_in", concat(left.count())));
}

std::string takeQQIdentity(const Json& signIn)
{
    setQGAtributes(signIn["qqAccessToken"].toText(), signIn["qqOpenId"].toText(),
                   signIn["qqExpiresTime"].toText(), true);
    return session().user.get<PlatformPart>().QQ_OpenId;
}

void doQGLoginOutAction()
{
    setQGAtributes("", "", "", false);
    session().device.bridge.request(native::addLogout);
}
