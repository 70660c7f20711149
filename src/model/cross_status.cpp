#include "model/cross_status.hpp"

#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

int& statusOf(Session& session)
{
    return session.user.get<CrossStatusPart>().Cross_Sever_Status;
}

const Handles status({
    {MsgCode::CROSS_SEVER_STATUS, [](Session& s, const Content& c) { take(c["status"], statusOf(s)); }},
    {MsgCode::MSG_CROSS_PLAYER_ENTRY, [](Session& s, const Content&) { statusOf(s) = mCross_Sever; }},
    {MsgCode::CROSS_SEVER_ONEXIT, [](Session& s, const Content&) { statusOf(s) = mCross_Sever_Out; }},
});

} // namespace
