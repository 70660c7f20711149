// Who is signed in, and the way out. A publishing channel signs its players out itself, and reports that.
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "game/open/account.hpp"
#include "game/open/start.hpp"
#include "game/qq_identity.hpp"
#include "kit/screen.hpp"
#include "settings/requests.hpp"
#include "settings/screens.hpp"
#include "start/sign_in.hpp"

namespace settings {
namespace {

constexpr Seconds ASK_AFTER(0.05); // the wait layer is seen first

class LogoutView : public Screen
{
public:
    LogoutView() : Screen("logoutView", {.popIn = "bg"})
    {
        const bool isChannel = session().device.profile.isChannelPackage();
        setText("Text_6", tr("LABEL", tr("LOGOUTVIEW_CUR_ID")));
        setText("account", storedAccount().name);
        on<AccountBoundUpdate>(
            [this](const AccountBoundUpdate&) { setText("account", storedAccount().name); });
        setShown("bindingBtn", !isChannel && texts().language() == "hans");
        onClick("bindingBtn", [] { showBindingSelectView(); });
        onClick("logoutBtn", [this, isChannel] { isChannel ? leaveChannel() : backToLogin(); });
    }

private:
    void leaveChannel()
    {
        wait_.begin();
        after(ASK_AFTER, doQGLoginOutAction);
    }

    PhoneWait wait_;
};

} // namespace

void openLogoutView()
{
    open<LogoutView>();
}

} // namespace settings
