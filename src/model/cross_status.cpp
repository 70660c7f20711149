#include "model/cross_status.hpp"

#include "model/chat.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

void setStatus(Session& session, int status)
{
    session.user.get<CrossStatusPart>().Cross_Sever_Status = status;
    if (status == mCross_Sever_Out)
        forgetWarChat(session);
}

void takeStatus(Session& session, const Content& c)
{
    int status = session.user.get<CrossStatusPart>().Cross_Sever_Status;
    take(c["status"], status);
    setStatus(session, status);
}

const Handles status({
    {MsgCode::CROSS_SEVER_STATUS, takeStatus},
    {MsgCode::MSG_CROSS_PLAYER_ENTRY, [](Session& s, const Content&) { setStatus(s, mCross_Sever); }},
    {MsgCode::CROSS_SEVER_ONEXIT, [](Session& s, const Content&) { setStatus(s, mCross_Sever_Out); }},
});

} // namespace
