#include "realm/war/errands.hpp"

#include "realm/neighbours.hpp"

namespace realm::war {

bool setOut(const Player& lord, MarchStatus status, Tile target, double share, std::int64_t most,
            RallyOrder rally)
{
    return !lord.world().transact([&] {
        for (March& march : marchesOf(lord))
            if (isNeighbour(lord) &&
                (march.status == EXPED_STATE_COLLECTING || march.status == GODGENERAL_BATTLE_BACK))
                disband(lord.world(), march);
        insist(order(lord, status, target, detach(lord, share, most), 0, rally));
    });
}

} // namespace realm::war
