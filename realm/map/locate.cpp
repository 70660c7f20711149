#include "realm/map/locate.hpp"

#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/map/homes.hpp"
#include "realm/shield.hpp"
#include "rules/march_time.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr int FIRST_REACH = 16, LAST_REACH = 64;

// The easiest of those nearby, since a task doesn't know how strong the lord is.
template<class Fits>
std::optional<Located> findNearby(const Player& player, Fits fits)
{
    const Tile home = homeOf(player);
    const auto trouble = [home](const Cell& cell) {
        const bool guarded = cell.event && cell.event->row->npc > 0;
        return std::pair(guarded ? cell.event->row->level : 0, getMarchDis(home, cell.place.tile));
    };
    for (int reach = FIRST_REACH; reach <= LAST_REACH; reach *= 2) {
        std::vector<Cell> cells = cellsIn(player.world(), {{home}, reach});
        std::erase_if(cells, std::not_fn(fits));
        if (!cells.empty())
            return Located{std::ranges::min(cells, {}, trouble).place.tile};
    }
    return {};
}

// What stands on another lord's land is his.
const MapEventRow* eventFor(const Player& player, const Cell& cell)
{
    return cell.event && (cell.lord == 0 || cell.lord == player.id()) ? cell.event->row : nullptr;
}

std::optional<Located> findEvent(const Player& player, std::int64_t kind)
{
    return findNearby(player, [&](const Cell& cell) {
        const MapEventRow* const event = eventFor(player, cell);
        return event && (kind == 0 ? event->isCarriage() : event->type == kind);
    });
}

std::optional<Located> findAnyEvent(const Player& player, std::int64_t)
{
    return findNearby(player, [&](const Cell& cell) { return eventFor(player, cell) != nullptr; });
}

std::optional<Located> findFoe(const Player& player, std::int64_t)
{
    return findNearby(player, [&](const Cell& cell) {
        return cell.type == POINT_CITY && cell.centre == cell.place.tile && cell.lord != player.id() &&
               !alliance::areAllies(player, {player.world(), cell.lord}) &&
               !isShielded({player.world(), cell.lord});
    });
}

void locate(Player& player, const Json& content)
{
    const std::int64_t type = content["type"].toInt();
    const std::int64_t param = content["param"].toInt();
    const Locates* const kind = findHook<Locates>(type);
    const std::optional<Located> found = kind ? kind->find(player, param) : std::nullopt;
    JsonWriter answer = JsonWriter().member("type", type).member("param", param);
    if (content["extraParam"].exists())
        answer.member("extraParam", content["extraParam"].toText());
    if (found)
        answer.member("x", found->tile.x).member("y", found->tile.y);
    const CroodState state = !found ? CROOD_NOWHERE : found->hasTool ? CROOD_FOUND : CROOD_LACKS_TOOL;
    player.send(MsgCode::GET_CROOD, answer.member("state", int(state)));
}

const Feature feature({
    .name = "locate",
    .requests = {{MsgCode::GET_CROOD, locate}},
    .hooks = {Locates{CROOD_EVENT, findEvent}, Locates{CROOD_ANY_EVENT, findAnyEvent},
              Locates{CROOD_PLAYER, findFoe}},
});

} // namespace
} // namespace realm
