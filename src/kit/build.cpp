#include "kit/build.hpp"

#include "engine/base/text.hpp"
#include "engine/io/native_bridge.hpp"

static int channelCode(const BuildProfile& build, NativeBridge& bridge)
{
    return build.isChannelPackage() ? bridge.getChannelType() : 0;
}

PlatformCode getPlatformCode(const BuildProfile& build)
{
    switch (build.platform) {
    case Platform::Ios:
        return PT_PLATFORM_TYPE_IOS;
    case Platform::Android:
        return PT_PLATFORM_TYPE_ANDROID;
    case Platform::Desktop:
        return PT_PLATFORM_TYPE_WINDOWS;
    }
    return PT_PLATFORM_TYPE_UNKNOWN;
}

int getChannelPackageType(const BuildProfile& build, NativeBridge& bridge)
{
    return channelCode(build, bridge) / 1000;
}
int getChannelPackageCode(const BuildProfile& build, NativeBridge& bridge)
{
    return channelCode(build, bridge) % 1000;
}

bool isAndroidChannelInReviewState(const BuildProfile& build)
{
    return build.isChannelPackage() && build.ANDROID_CHANNEL_IN_REVIEW_STATE;
}

bool isChannelSDKInInitialized(const BuildProfile& build, NativeBridge& bridge)
{
    const bool reportsWhenReady =
        build.CHANNEL_MARK == ChannelType::CHANNEL_TYPE_TALVEK ||
        (build.CHANNEL_MARK == ChannelType::CHANNEL_TYPE_MORRIN && build.VD_INIT_FIX_MARK);
    return reportsWhenReady && !bridge.isChannelSDKInitFinshed();
}

bool isAndroidQGPackage(const BuildProfile& build, std::string_view bundleMark)
{
    return build.platform == Platform::Android && build.QGSDK_INTEGRATION && !build.isChannelPackage() &&
           bundleMark == "durevudezozeZivovIzuvuzid";
}

bool isUnionPackage(const BuildProfile& build, std::string_view bundleMark)
{
    return build.platform == Platform::Ios && build.MULTI_LANGUAGE_VERSION() &&
           bundleMark.find("dezeroziveveVizuz") != bundleMark.npos;
}

bool isIOSChinaUnion(const BuildProfile& build)
{
    return build.platform == Platform::Ios && build.IOS_CHINA_UNION_MARK;
}

std::string getDownloadUrl(const BuildProfile& build, std::string_view channelMark,
                           std::string_view bundleMark)
{
    if (build.isChannelPackage())
        return concat(build.downUrl, '_', channelMark);
    if (isIOSChinaUnion(build))
        return concat(build.downUrl, '_', bundleMark);
    return build.downUrl;
}

std::string editionOf(const BuildProfile& build, NativeBridge& bridge)
{
    const std::string folder =
        getDownloadUrl(build, bridge.getChannelMark(), bridge.getAppBundleIdentifierMark());
    return folder.substr(folder.rfind('/') + 1);
}

std::string getComplexProductID(const BuildProfile& build, std::string_view bundleId,
                                std::string_view product)
{
    return build.COMPLEX_PRODUCT_ID && !bundleId.empty() ? concat(bundleId, '_', product)
                                                         : std::string(product);
}
