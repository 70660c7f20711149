#include "model/reconnect.hpp"

#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

struct OldRecord
{
    std::vector<ForgottenOnReconnect::GivesBack> parts; // until it is known whether they are told anew
};

void forgetOld(Session& session, const Content& c)
{
    if (!isTakenBack(c))
        return;
    std::vector<ForgottenOnReconnect::GivesBack> parts;
    for (const auto& forget : ForgottenOnReconnect::all())
        parts.push_back(forget(session));
    if (auto& old = session.part<OldRecord>().parts; old.empty()) // else the connection was lost once more
        old = std::move(parts);
}

void giveBack(Session& session, const Content&)
{
    for (const auto& give : std::exchange(session.part<OldRecord>().parts, {}))
        give(session);
}

// The city is built when ROLE_INFO comes. So whoever tells anything anew has told the buildings by then,
// while the other lists may still follow.
const Handles reconnect({{MsgCode::AUTH_SIGN_RELOGIN, forgetOld},
                         {MsgCode::CITY_BUILDING_INIT,
                          [](Session& s, const Content&) { s.part<OldRecord>().parts.clear(); }},
                         {MsgCode::ROLE_INFO, giveBack}});

} // namespace

std::vector<ForgottenOnReconnect::Forgets>& ForgottenOnReconnect::all()
{
    static std::vector<Forgets> kinds;
    return kinds;
}
