/*
 * Keeps a publishing channel and the running game in step. Each report about the lord is passed on
 * to the channel with a description of the role, and a sign-out or change of account in the
 * channel's menus takes the player back to the login screen. describeRole() reads everything from
 * the current session, so one must be running when it is called.
 */
#include "start/channel.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "model/events.hpp"
#include "start/sign_in.hpp"

namespace {

constexpr Seconds TIME_TO_READ(2);

// Players can sign out or change the account in the channel's own menus at any time. The login screen has its
// own answer to that.
class ChannelWatch : public Owner
{
public:
    ChannelWatch()
    {
        NativeBridge& bridge = session().device.bridge;
        // The bridge belongs to the device and not to the session, so the handler may hold a
        // reference to it.
        on<LordReported>([&bridge](const LordReported& report) {
            bridge.request(native::submitExtendData, describeRole().member("submitType", int(report.reason)));
        });
        // The stored account is emptied before leave(), and so also when the login screen is
        // already open and leave() does nothing.
        keep(bridge.results.on<SignedOutOutside>([this](const SignedOutOutside&) {
            storeAccount({});
            leave(tr("LOGINVIEW_CHANNEL_LEFT"));
        }));
        keep(bridge.results.on<SwitchedAccountOutside>(
            [this](const SwitchedAccountOutside&) { leave(tr("LOGINVIEW_CHANNEL_SWITCHED")); }));
    }

private:
    void leave(std::string_view why)
    {
        // On the login screen Accounts hears the same two signals; acting here as well would show
        // a second tip and restart the login.
        if (currentGameState() == GameState::GAME_STATE_LOGON)
            return;
        showTips(why);
        after(TIME_TO_READ, [] { backToLogin(); });
    }
};
const InEverySession<ChannelWatch> channelWatch;

} // namespace

// All values are read afresh at each call. The creation time is divided by one second, which turns
// a duration into a plain number: 90 s becomes 90.
JsonWriter describeRole()
{
    const Settings& settings = session().device.settings;
    const Player& user = session().user;
    return JsonWriter()
        .member("serverID", settings.get(keys::userSID))
        .member("serverName", settings.get(keys::userIPName))
        .member("gameRoleName", user.lord.name)
        .member("gameRoleID", user.lord.uid.number())
        .member("gameRoleLevel", user.lord.lv)
        .member("vipLevel", user.vip.vip)
        .member("gameRolePower", user.lord.grade)
        .member("DiamondNum", user.wealth.diamond)
        .member("roleCreateTime", user.lord.roleCreateTime / 1s);
}
