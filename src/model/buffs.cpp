// The lord's running buffs. They always come as a whole list.
#include "data/player/buffs.hpp"
#include "model/session.hpp"

namespace {

void takeBuffs(Session& session, const Content& c)
{
    std::vector<RunningBuff>& running = session.user.get<BuffsPart>().list;
    running.clear();
    for (const Json buff : c["list"])
        running.push_back(
            {BuffId(buff["id"].toInt()), EndTime(session.device.clock, Millis(buff["countDown"].toInt()))});
}

const Handles buffs({{MsgCode::BUFF_INIT, takeBuffs}, {MsgCode::BUFF_TIPSINIT, takeBuffs}});

} // namespace
