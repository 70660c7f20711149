// The help centre, with its pages of links and of the ways to reach somebody.
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/ui/services.hpp"
#include "game/open/profile_ways.hpp"
#include "kit/build.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "settings/screens.hpp"
#include "start/login_server.hpp"
#include "start/notice.hpp"

namespace settings {
namespace {

constexpr std::string_view NETWORKS[] = {"facebook", "twitter", "youtube"};
constexpr float NOT_OFFERED = 0.45f; // opacity

class CommunityView : public Screen
{
public:
    explicit CommunityView(const Json& links) : Screen("communityView", {.popIn = "bg"})
    {
        for (const std::string_view network : NETWORKS) {
            const std::string link = links[network].toText(), name = concat("Button_", network);
            onClick(name, [link] { openPage(link); });
            setActive(name, isWebAddress(link));
            the<Button>(name).setOpacity(isWebAddress(link) ? 1 : NOT_OFFERED);
        }
    }
};

class ContactUsView : public Screen
{
public:
    ContactUsView() : Screen("contactUsView", {.popIn = "bg"})
    {
        const BuildProfile& build = session().device.profile;
        const bool forChina = !build.MULTI_LANGUAGE_VERSION() ||
                              (texts().language() == "hans" &&
                               isUnionPackage(build, session().device.bridge.getAppBundleIdentifierMark()));
        if (forChina && !(build.playerGroupNumber + build.customerServiceNumber).empty())
            setText("Text_skype",
                    tr("CONTACTUS_NUMBERS", build.playerGroupNumber, build.customerServiceNumber));
    }
};

class HelpCenterView : public Screen
{
public:
    HelpCenterView() : Screen("helpCenterView", {.popIn = "bg"})
    {
        const BuildProfile& build = session().device.profile;
        setShown("Button_account", !isAndroidChannelInReviewState(build));
        setShown("Button_community", build.MULTI_LANGUAGE_VERSION());
        setShown("Button_contactUs", !build.isChannelPackage());
        onClick("Button_account", openLogoutView);
        onClick("Button_notice", [this] { checkHaveNotice(*this, true); });
        onClick("Button_community", [this] { sendLikeLinksMsg(); });
        onClick("Button_FAQ", openFAQView);
        onClick("Button_contactUs", [this] { openChild<ContactUsView>(); });
    }

private:
    void sendLikeLinksMsg()
    {
        get(loginServer().likelinkUrl(), [this](const HttpReply& reply) {
            const Json links = reply.json();
            if (!reply.ok())
                showMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"), {});
            else if (std::ranges::any_of(NETWORKS,
                                         [&links](std::string_view name) { return links.has(name); }))
                openChild<CommunityView>(links);
            else
                showTips(tr("HELPCENTER_COMING_SOON"));
        });
    }
};

const Provides help(openHelpCenter, [] { open<HelpCenterView>(); });
// The realm inside the game has no links.
const GalleryEntry community("Community", [] {
    open<CommunityView>(*Json::parse(R"({"youtube": "https://example.org"})"));
});

} // namespace
} // namespace settings
