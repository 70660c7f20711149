// Soldiers who hold a friendly place until they are called, and defend it meanwhile.
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/war/battle.hpp"

namespace realm::war {
namespace {

std::int64_t checkStation(const Player& player, const March& march)
{
    const Cell cell = cellAt(player.world(), march.place());
    const std::int64_t holder = cell.type == POINT_FORT
                                    ? alliance::holderOf(player.world(), fortAt(cell.centre.x, cell.centre.y))
                                    : 0;
    const OccState relation = relationOf(player, cell.lord);
    if (relation != OCC_STATE_OWN && relation != OCC_STATE_CAPTIVE && alliance::isCaptive(player))
        throw Refusal{"CAPTINEING"};
    const bool isOwnFort = holder != 0 && holder == alliance::idOf(player);
    if (!isOwnFort && !isOurs(player, cell) && (cell.lord == 0 || areEnemies(player, cell.lord)))
        throw Refusal{"NOT_MINE_LAND"};
    if (cell.lord == player.id() && cell.type == POINT_CITY)
        throw Refusal{"NOT_VAILD_POINT"};
    for (const March& there : marchesStayingAt(player.world(), cell.place))
        if (there.lord == player.id() && there.status == EXPED_STATE_STATIONED)
            throw Refusal{"ARMY_EXITS"};
    return 0;
}

void station(Player& player, March& march)
{
    stay(player.world(), march, EXPED_STATE_STATIONED);
}

const Feature feature({
    .name = "stations",
    .hooks = {MarchKind{.status = EXPED_STATE_STATION, .check = checkStation, .arrive = station},
              MarchKind{.status = EXPED_STATE_STATIONED, .way = MarchKind::Staying}},
});

} // namespace
} // namespace realm::war
