#include "ocean/orders.hpp"

#include "game/open/marches.hpp"
#include "model/session.hpp"
#include "model/ships.hpp"
#include "net/msg/ocean.hpp"

namespace ocean {

// The player's other lines are told with the code of its answer.
void command(const OceanLineData& line, FleetState state, Tile point)
{
    session().send(msg::oceanWarHandle(line.ncId, line.id, point, state).answerNames("id", line.id));
}

const ShipRow* fleetShip()
{
    const OceanLineData* const fleet = oceanManger().fleet();
    const ShipRow* const afloat = fleet ? findShip(session().config, fleet->shipId) : nullptr;
    return afloat ? afloat : ownShip();
}

void embark(FleetState state, Tile point)
{
    const ShipRow* const ship = fleetShip();
    if (!ship)
        return;
    showExpedLayer({.tag = point,
                    .status = state,
                    .teamType = isReinforc(state) ? TEAM_TYPE_FLEET_AID : TEAM_TYPE_FLEET,
                    .voyage = MarchPlan::Voyage{.ncId = oceanManger().ncId,
                                                .distance = WAY_TO_THE_SEA,
                                                .speed = std::max(1., oceanManger().totalSpeed()),
                                                .ship = ship->soldierId,
                                                .shipSpeed = ship->speed,
                                                .room = ship->bingli}});
}

} // namespace ocean
