#include "settings/requests.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "game/reconnect.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"

namespace settings {

std::string asPlayer(std::string url)
{
    return withTicket(std::move(url), session().part<LastSignIn>().ticket);
}

std::string storedPid()
{
    return session().device.settings.get(keys::userPid);
}

std::string lastLoginSID()
{
    return session().device.settings.get(keys::userSID);
}

std::string lordsUid()
{
    return concat(session().user.lord.uid.number());
}

void tellVerdict(const HttpReply& reply, std::span<const Verdict> verdicts, std::string_view otherwise)
{
    const LoginReply result(reply);
    const auto known = std::ranges::find(verdicts, result.rs, &Verdict::rs);
    if (!reply.ok())
        showTips(tr("TID_LOGIN_HTTP_CONNECT_ERROR"));
    else if (result.arrived && known != verdicts.end())
        showTips(tr(known->tip));
    else if (!otherwise.empty())
        showTips(tr(otherwise));
}

PhoneWait::PhoneWait()
{
    on<ServerAnswers>([this](const ServerAnswers&) { end(); });
}

void PhoneWait::begin()
{
    layer_ = showWait(Wait::GameSocket);
}

} // namespace settings
