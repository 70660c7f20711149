// Forts and the throne while nobody holds them.
#include "data/map/forts.hpp"
#include "realm/map/view.hpp"

namespace realm {
namespace {

constexpr int THRONE_SHUT = 0;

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

void tellThrone(Player& player, const Json&)
{
    player.send(MsgCode::WORLD_THRONE_CREATE, JsonWriter().member("st", THRONE_SHUT));
}

const Feature feature({
    .name = "landmarks",
    .requests = {{MsgCode::WORLD_THRONE_CREATE, tellThrone}},
    .hooks = {Site{POINT_FORT, tellFort}},
});

} // namespace
} // namespace realm
