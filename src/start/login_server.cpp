#include "start/login_server.hpp"

#include "data/profile.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "kit/build.hpp"
#include "model/session.hpp"

namespace {

bool hasOwnNews(int channelType)
{
    return channelType == int(ChannelType::CHANNEL_TYPE_ZELK) ||
           channelType == int(ChannelType::CHANNEL_TYPE_ZELK_SUB_1);
}

} // namespace

LoginServer loginServer()
{
    const BuildProfile& build = session().device.profile;
    NativeBridge& bridge = session().device.bridge;
    return LoginServer({.address = build.http_ip,
                        .translator = build.translateUrl,
                        .appVersion = build.APP_VER,
                        .platform = getPlatformCode(build),
                        .bundleMark = bridge.getAppBundleIdentifierMark(),
                        .bundleId = bridge.getAppBundleIdentifier(),
                        .channelMark = build.isChannelPackage() ? bridge.getChannelMark() : "",
                        .channelCode = concat(getChannelPackageCode(build, bridge)),
                        .channelNotices = hasOwnNews(getChannelPackageType(build, bridge))});
}

msg::Device deviceForServers(std::string qqOpenId)
{
    NativeBridge& bridge = session().device.bridge;
    const std::string bundle = bridge.getAppBundleIdentifierMark();
    const std::string channel = session().device.profile.isChannelPackage() ? bridge.getChannelMark() : "";
    const std::string& language = texts().language();
    return {.language = languageCode(language).value_or(0),
            .unnumbered = languageCode(language) ? "" : language,
            .registerId = bridge.getJPushRegistrationID(),
            .channel = bundle.empty() || channel.empty() ? bundle : concat(bundle, '_', channel),
            .qqOpenId = std::move(qqOpenId)};
}
