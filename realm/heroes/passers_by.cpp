// Whoever looks at the map sees the heroes of neighbours who live there walk about. They are out on no
// errand, so a client makes up where they go.
#include "net/codes.hpp"
#include "realm/heroes/troop.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"

namespace realm::heroes {
namespace {

JsonWriter describe(const Player& lord, Tile home)
{
    JsonWriter troop = JsonWriter()
                           .member("id", -lord.id()) // no march has such a number
                           .member("uid", lord.id())
                           .member("x", home.x)
                           .member("y", home.y)
                           .member("heros", std::vector{faceOfNeighbour(lord)});
    writeOwner(lord, troop);
    return troop;
}

void showPassersBy(const Player& viewer, Area view)
{
    if (view.middle.map != HOME_MAP)
        return;
    std::vector<JsonWriter> list;
    for (const Cell& cell : heldCellsIn(viewer.world(), view))
        if (const Player lord(viewer.world(), cell.lord); cell.type == POINT_CITY && isNeighbour(lord))
            list.push_back(describe(lord, cell.place.tile));
    if (!list.empty())
        viewer.send(MsgCode::SERVANT_PVE_OTHER_PLAYERS, JsonWriter().member("list", list));
}

const Feature feature({.name = "passers-by", .hooks = {InView{showPassersBy}}});

} // namespace
} // namespace realm::heroes
