#include "rules/ocean.hpp"

#include "data/resources.hpp"
#include "rules/troops.hpp"

#include <cmath>

namespace {

double legLength(std::span<const Tile> route, std::size_t leg)
{
    return std::hypot(route[leg + 1].x - route[leg].x, route[leg + 1].y - route[leg].y);
}

} // namespace

double occupancyOf(std::int64_t held, std::size_t strongholds)
{
    return held <= 0 || strongholds == 0 ? 0 : std::round(100 * double(held) / double(strongholds)) / 100;
}

std::vector<Tile> getPathByOceanId(const Config& config, SeaAreaId from, SeaAreaId to)
{
    const OceanAreaRow& start = config[from];
    const auto via = start.path.find(to);
    if (via == start.path.end())
        return {};
    std::vector<Tile> route{start.point()};
    for (const SeaAreaId area : via->second)
        route.push_back(config[area].point());
    route.push_back(config[to].point());
    return route;
}

double lengthOf(std::span<const Tile> route)
{
    double length = 0;
    for (std::size_t leg = 0; leg + 1 < route.size(); ++leg)
        length += legLength(route, leg);
    return length;
}

RouteTimes getIndexAndTimes(std::span<const Tile> route, Seconds elapsed, Seconds total)
{
    const double whole = lengthOf(route);
    RouteTimes found;
    Seconds sum{0};
    for (std::size_t leg = 0; leg + 1 < route.size(); ++leg) {
        found.lengths.push_back(legLength(route, leg));
        found.times.push_back(whole > 0 ? total * found.lengths.back() / whole : Seconds(0));
        sum += found.times.back();
        if (!found.leg && sum > elapsed)
            found.leg = leg;
    }
    return found;
}

Millis repairTimeOf(const ShipRow& ship, std::int64_t damage)
{
    return std::chrono::round<Millis>(Seconds(double(damage) * ship.repairTime));
}

std::int64_t damageOf(const ShipRow& ship, Millis repair)
{
    return std::clamp<std::int64_t>(-wholePart(-Seconds(repair).count() / ship.repairTime), 0, ship.hp);
}

GemRequest repairOf(const ShipRow& ship, Millis time)
{
    GemRequest repair{.kind = WorkKind::Healing, .time = time};
    const double share = repair.time.count() / ship.repairTime * ship.repairRatio / ship.hp;
    for (const Resource& resource : RESOURCES)
        repair.needed.*resource.amount =
            std::max<std::int64_t>(1, wholePart(share * double(ship.cost.*resource.amount)));
    return repair;
}
