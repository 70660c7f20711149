#include "ocean/fleets.hpp"

#include "city/harbour_ship.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "game/exped_path.hpp"
#include "kit/chance.hpp"
#include "kit/fraction.hpp"

#include <algorithm>

namespace ocean {
namespace {

constexpr float WAVE_SPEED = 0.6f;
constexpr int ROOF = 170;      // of a stronghold, which would hide the name of a ship that lies behind it
constexpr float ABSENT = 0.5f; // the opacity of a ship on its way from or to the city

bool sails(const OceanLineData& fleet)
{
    return fleet.status == SHIP_STATE_MOVING || fleet.status == SHIP_STATE_BATTLEING ||
           fleet.status == SHIP_STATE_BATTLE_RETURNING;
}

void steer(Actor& hull, std::optional<Facing> course)
{
    const std::string_view action = course ? MANI_STATE_MOVE : MANI_STATE_IDLE;
    if (hull.state() != action || course.value_or(hull.direction()) != hull.direction())
        hull.doAction(action, course);
}

} // namespace

Bearing bearingOn(std::span<const Tile> route, float share)
{
    Seconds passed(share);
    const RouteTimes legs = getIndexAndTimes(route, passed, 1s);
    if (!legs.leg)
        return {placeOf(route.back()), placeOf(route.back())};
    const std::size_t leg = *legs.leg;
    for (std::size_t before = 0; before < leg; ++before)
        passed -= legs.times[before];
    const Vec2 ahead = placeOf(route[leg + 1]);
    return {mix(placeOf(route[leg]), ahead, float(passed / legs.times[leg])), ahead};
}

Fleets::Fleets(SeaMap& map) : map_(map)
{
    keepFresh([this] {
        showMembers();
        showShip();
    });
    every(0s, [this] { moveOnPath(); });
}

std::optional<Vec2> Fleets::ownPlace() const
{
    return own_.node ? std::optional(own_.node->position()) : std::nullopt;
}

Fleets::Ship Fleets::createShip(const ShipRow& kind, std::string_view name) const
{
    Panel& node = map_.put("oceanShip", {});
    const Form ship(node);
    ship.setText("Text_name", name);
    Panel& holder = ship.the("Node_hull");
    Actor& hull = addHarbourShip(holder, kind.icon, holder.bounds().centre());
    hull.doAction(MANI_STATE_IDLE, Facing(getRandom(DIR_TOP)));
    if (auto* const wave = hull.find<Armature>("waveEffect"))
        wave->setSpeed(WAVE_SPEED);
    return {&kind, &node, &hull};
}

// --- The force ---

void Fleets::showMembers()
{
    const Config& config = session().config;
    const std::map<PlayerId, OceanMember>& force = oceanManger().groupData;
    std::erase_if(members_, [&](const auto& shown) {
        const auto* const member = findIn(force, shown.first);
        const bool stays = member && member->seaAreaId == shown.second.area &&
                           findShip(config, member->shipId) == shown.second.ship.kind;
        if (!stays)
            shown.second.ship.node->remove();
        return !stays;
    });
    for (const auto& [uid, member] : force) {
        const ShipRow* const kind = findShip(config, member.shipId);
        if (uid == session().user.lord.uid || !member.seaAreaId || !kind)
            continue;
        Member& shown = members_[uid];
        if (!shown.ship.node) {
            shown = {createShip(*kind, member.name), member.seaAreaId, std::nullopt};
            shown.ship.node->setName(concat("memberShip_", uid.number()));
        }
        if (!shown.berth)
            shown.berth = freeBerthIn(shown.area);
        shown.ship.node->setVisible(shown.berth.has_value());
        if (!shown.berth)
            continue;
        standAt(*shown.ship.node, placeOf(config[shown.area].points[*shown.berth]));
        shown.ship.node->setZOrder(shown.ship.node->zOrder() + ROOF);
    }
}

// The gathering point is for the buoy, or for the player, whose routes begin and end there.
std::optional<std::size_t> Fleets::freeBerthIn(SeaAreaId area) const
{
    for (std::size_t berth = 1; berth < session().config[area].points.size(); ++berth)
        if (std::ranges::none_of(members_, [area, berth](const auto& shown) {
                return shown.second.area == area && shown.second.berth == berth;
            }))
            return berth;
    return std::nullopt;
}

// --- The player ---

void Fleets::showShip()
{
    const Config& config = session().config;
    const OceanManger& war = oceanManger();
    const OceanLineData* const fleet = war.fleet();
    const ShipRow* const kind = fleet ? findShip(config, fleet->shipId) : nullptr;
    if (own_.node && own_.kind != kind)
        std::exchange(own_, {}).node->remove();
    setPath(kind && sails(*fleet) ? fleet->route(config) : std::vector<Tile>());
    if (!kind)
        return;
    if (!own_.node) {
        own_ = createShip(*kind, tr("OCEAN_TEXT_MY_SHIP"));
        own_.node->setName("ownShip");
        Form(*own_.node).setShown("LoadingBar_Hp", true);
        Form(*own_.node).the<Text>("Text_name").setColourName("bright");
    }
    Form(*own_.node).the<Bar>("LoadingBar_Hp").setPercent(percentOf(war.curHp, war.hp));
    Form(*own_.node).setShown("Panel_plate", !sails(*fleet)); // it would cover a stronghold's own
    own_.node->setOpacity(sails(*fleet) || fleet->isStopped() ? 1 : ABSENT);
    if (sails(*fleet))
        return moveOnPath();
    steer(*own_.hull, std::nullopt);
    standAt(*own_.node, placeOf(fleet->seaAreaId ? config[fleet->seaAreaId].point() : fleet->tag));
}

void Fleets::setPath(std::vector<Tile> route)
{
    if (route == route_)
        return;
    route_ = std::move(route);
    if (trail_)
        std::exchange(trail_, nullptr)->remove();
    if (route_.empty())
        return;
    std::vector<Vec2> points;
    for (const Tile point : route_)
        points.push_back(placeOf(point));
    trail_ = &map_.floor().make<ExpedPath>(points, PathStyle{.drawing = PathStyle::Fleet});
}

void Fleets::moveOnPath()
{
    const OceanLineData* const fleet = oceanManger().fleet();
    if (route_.empty() || !fleet || !sails(*fleet))
        return;
    const Bearing bearing = bearingOn(route_, fleet->end.share(session().device.clock));
    standAt(*own_.node, bearing.place);
    steer(*own_.hull, getDirPTP(bearing.place, bearing.ahead));
}

} // namespace ocean
