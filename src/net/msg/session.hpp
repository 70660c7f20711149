// Heartbeat, sign-in and the player's own record.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"
#include "net/ticket.hpp"

namespace msg {

inline Request signIn(MsgCode code, const Ticket& ticket, const Device& device)
{
    return Request(code)
        .with("pid", ticket.pid)
        .with("gid", ticket.gid)
        .with("sid", ticket.sid)
        .with("time", ticket.time)
        .with("source", "")
        .with("token", ticket.token)
        .with("lan", device.language)
        .with("language", unlessEmpty(device.unnumbered))
        .with("qqOpenId", unlessEmpty(device.qqOpenId));
}
inline Request signLogin(const Ticket& ticket, const Device& device)
{
    return signIn(AUTH_SIGN_LOGIN, ticket, device)
        .with("account", ticket.account)
        .with("registerId", device.registerId)
        .with("channel", device.channel);
}
inline Request reSignLogin(const Ticket& ticket, const Device& device)
{
    return signIn(AUTH_SIGN_RELOGIN, ticket, device);
}
inline Request selectCountryMsg(const Device& device, CountryId id = CountryId(1))
{
    return Request(AUTH_SELECT_COUNTRY).with("id", id).with("registerId", device.registerId);
}

inline Request pingMsg() { return Request(PING); }
inline Request loadDataMsg(bool afterReconnect, std::string_view version)
{
    return Request(ROLE_INFO).with("opt", int(afterReconnect)).with("ver", version);
}
inline Request loadDateLineDataMsg() { return Request(ROLE_DATELINE_DATA); }
inline Request roleInfor(PlayerId uid) { return Request(ROLE_VIEW_PLAYER_INFO).with("uid", uid); }

} // namespace msg
