// What differs between builds of the game: platform, publishing channel, languages, addresses. A profile is a
// file in res/profile; what it leaves out is as below.
#pragma once

#include "engine/io/platform.hpp"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SearchPath;

enum class ChannelType
{
    CHANNEL_TYPE_NONE = 0, // the game's own accounts and stores
    CHANNEL_TYPE_QUICK = 1,
    CHANNEL_TYPE_MORRIN = 2,
    CHANNEL_TYPE_QC = 3,
    CHANNEL_TYPE_TALVEK = 4,
    CHANNEL_TYPE_ZELK = 5,
    CHANNEL_TYPE_BRENNOR = 6,
    CHANNEL_TYPE_ZELK_SUB_1 = 7
};

struct BuildProfile
{
    Platform platform = Platform::Desktop;
    ChannelType CHANNEL_MARK = ChannelType::CHANNEL_TYPE_NONE;

    // With one language there is nothing to choose.
    std::vector<std::string> languages{"en", "hans", "de", "fr", "pt", "ru", "tr", "vi"};
    int APP_VER = 2;                  // of what the login server offers
    std::string APPSTORE_VER = "2.9"; // the game's version

    bool SHARE_SDK_INTEGRATION = false;
    bool QGSDK_INTEGRATION = false;
    bool VD_INIT_FIX_MARK = false;         // the morrin channel reports when it is ready
    bool RESOURCE_PACKAGE_VERSION = false; // what ships is a package that is unpacked at the first start
    bool IOS_QUITE_FUNC_CALL = false;
    bool COMPLEX_PRODUCT_ID = false; // the store's ids begin with the bundle's
    bool IOS_CHINA_UNION_MARK = false;
    int TPL_PAY_MARK = 0; // the outside payment service, 0 for none

    // While a store reviews the build it hides some things.
    bool IS_IOS_IN_REVIEW_STATE = false;
    bool ANDROID_CHANNEL_IN_REVIEW_STATE = false;

    bool development = false; // hidden taps on the login screen switch the debug mode on

    // Without a login server the game plays with the realm inside itself.
    std::string http_ip;
    std::string realmKey; // with which that realm knows its owner; drawn at each start, and in no file
    // For servers that have no encryption: http:// and ws:// also beyond this machine, passwords and all.
    bool plainAddresses = false;
    std::string IAP_URL;
    std::string WEXIN_IAP_URL;
    // The QQ numbers at which Chinese players get help with a payment; an empty one isn't shown.
    std::string playerGroup;
    std::string serviceAccount;
    std::string downUrl = "http://127.0.0.1/zoxComQkDezeroZiveveVizuz";
    std::string translateUrl;
    std::string hotFixKey; // whose signature makes a downloaded text run, in hexadecimal; empty: none runs
    std::string updateKey; // the same for update packages; empty: the build looks for none

    // Of the help centre and of invitations
    std::string playerGroupNumber;
    std::string customerServiceNumber;
    std::string sharePictureUrl;

    // Of a server that would hear passwords, orders or what players write over a way that others read too;
    // empty if there is none.
    [[nodiscard]] std::string addressInTheClear() const;
    [[nodiscard]] bool OPEN_ONLINE_UPDATE() const
    {
        return platform != Platform::Desktop && !updateKey.empty();
    }
    [[nodiscard]] bool MULTI_LANGUAGE_VERSION() const { return languages.size() > 1; }
    [[nodiscard]] bool isChannelPackage() const { return CHANNEL_MARK != ChannelType::CHANNEL_TYPE_NONE; }
    // The build's folder on the download server, which is its bundle id too.
    [[nodiscard]] std::string getBOUNDID() const;
};

// "desktop", "phone", "channel" or "qq". Nothing if there is no such file or it isn't sound; `problem` then
// tells.
[[nodiscard]] std::optional<BuildProfile> loadProfile(const SearchPath& files, std::string_view name,
                                                      std::string* problem = nullptr);
