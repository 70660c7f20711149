// Forts and the throne while nobody holds them.
#include "data/map/forts.hpp"
#include "realm/map/view.hpp"
#include "realm/war/battle.hpp"

namespace realm {
namespace {

constexpr int THRONE_SHUT = 0;
constexpr std::int64_t IN_A_WAVE = 1000; // times the fort's ring
constexpr int TIERS_ABOVE_RING = 3;

void tellFort(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    const FortRow& fort = viewer.config()[fortAt(cell.centre.x, cell.centre.y)];
    entry.member("type", int(FORT_NORMAL))
        .member("defense", fort.defense)
        .member("srcDefense", fort.defense)
        .member("npc", fort.npc)
        .member("srcNpc", fort.npc)
        .member("firstOccupy", 0);
}

// All its waves, as scouts count them.
war::Party garrisonOfFort(World& world, const Cell& cell)
{
    const FortRow& fort = world.config()[fortAt(cell.centre.x, cell.centre.y)];
    return war::wildParty(concat("npc_fort:", fort.id.number()), cell.centre, fort.huan + TIERS_ABOVE_RING,
                          IN_A_WAVE * fort.huan * fort.npc);
}

std::int64_t refuseAttack(const Player&, const Cell&)
{
    throw Refusal{"CAN_NOT_ATTACK"};
}

void tellThrone(Player& player, const Json&)
{
    player.send(MsgCode::WORLD_THRONE_CREATE, JsonWriter().member("st", THRONE_SHUT));
}

const Feature feature({
    .name = "landmarks",
    .requests = {{MsgCode::WORLD_THRONE_CREATE, tellThrone}},
    .hooks = {Site{POINT_FORT, tellFort},
              war::Target{POINT_FORT, war::Ground::Fort, refuseAttack, garrisonOfFort, nullptr}},
});

} // namespace
} // namespace realm
