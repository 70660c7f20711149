// Who is marching against the lord.
#include "data/player/warnings.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

void attackAlert(Session& session, const Content& c)
{
    const Clock& clock = session.device.clock;
    if (const WarningData warning(c, clock); warning.uid != 0)
        mapOf(session, c).lasting<WarningsPart>().add(warning, clock);
}

void attackAlertRemove(Session& session, const Content& c)
{
    mapOf(session, c).lasting<WarningsPart>().remove(c["uid"].toInt());
}

const Handles warnings({
    {MsgCode::ROLE_BE_ATTACK_ALERT, attackAlert},
    {MsgCode::ROLE_BE_ATTACK_ALERT_REMOVE, attackAlertRemove},
});

} // namespace
