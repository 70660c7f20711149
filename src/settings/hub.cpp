// The settings: music and sounds, and the ways to all else that this build has.
#include "data/texts.hpp"
#include "game/open/profile_ways.hpp"
#include "game/sound.hpp"
#include "kit/build.hpp"
#include "kit/screen.hpp"
#include "model/feature_buttons.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"

namespace settings {
namespace {

class SettingView : public Screen
{
public:
    SettingView() : Screen("settingView", {.popIn = "bg"})
    {
        bindSwitch("Button_BG", musicIsOn(), switchMusic);
        bindSwitch("Button_effect", effectsAreOn(), switchEffects);

        const BuildProfile& build = session().device.profile;
        const bool inReview = isAndroidChannelInReviewState(build);
        const int channel = getChannelPackageType(build, session().device.bridge);
        const bool keepsAccount = channel == int(ChannelType::CHANNEL_TYPE_ZELK_SUB_1);
        offer("Button_acount", !inReview || keepsAccount, [this] {
            openLogoutView();
            close();
        });
        offer("Button_GameSetting", true, openGameSettingView);
        offer("Button_msg", !inReview, openNotificationSelectView);
        offer("Button_Invite", isFeatureOpen(OpenButtonID_InviteCode), [this] { askForInviteCode(); });
        offer("Button_Language", build.MULTI_LANGUAGE_VERSION(), openLanguageView);
        offer("Button_Certification", texts().language() == "hans", openCertificationView);
    }

private:
    void bindSwitch(std::string_view name, bool isOn, void (*flip)())
    {
        the<CheckBox>(name).setChecked(isOn);
        the<CheckBox>(name).onChange([flip](bool) { flip(); });
    }

    void offer(std::string_view entry, bool offered, std::function<void()> go)
    {
        setShown(entry, offered);
        onClick(entry, std::move(go));
    }

    void askForInviteCode()
    {
        get(asPlayer(loginServer().inviteURL(lastLoginSID(), lordsUid())), [this](const HttpReply& answer) {
            if (const LoginReply reply(answer); reply.ok())
                openInviteCodeView(reply.cn);
            else
                showMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"), {});
        });
    }
};

const Provides hub(openSettingView, [] { open<SettingView>(); });

} // namespace
} // namespace settings
