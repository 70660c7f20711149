// A single march on a throne: it attacks a foreign one as its Target says, and stays to defend its own.
#include "realm/war/battle.hpp"

namespace realm::war {
namespace {

std::int64_t checkThrone(const Player& player, const March& march)
{
    const Cell cell = cellAt(player.world(), march.place());
    const Target* const target = hookFor<Target>(cell);
    if (cell.type != POINT_THRONE || !target)
        throw Refusal{"CAN_NOT_ATTACK"};
    if (!isOurs(player, cell))
        return target->check(player, cell);
    if (std::ranges::count(marchesStayingAt(player.world(), cell.place), player.id(), &March::lord) > 0)
        throw Refusal{"ARMY_EXITS"};
    return 0;
}

void reachThrone(Player& player, March& march)
{
    if (isOurs(player, cellAt(player.world(), march.place())))
        stay(player.world(), march, THRONE_DEFEND);
    else
        assault(player, {&march, 1});
}

const Feature feature({
    .name = "marches on thrones",
    .hooks = {MarchKind{.status = THRONE_SINGLE_BATTLE, .check = checkThrone, .arrive = reachThrone},
              MarchKind{.status = THRONE_DEFEND, .way = MarchKind::Staying}},
});

} // namespace
} // namespace realm::war
