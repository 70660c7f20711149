// Ships and their ways, as client and realm reckon them.
#pragma once

#include "data/config/ocean.hpp"
#include "rules/price.hpp"

#include <span>

enum FleetState : int
{
    SHIP_STATE_TRANSFERING = 191, // from the city into an area
    SHIP_STATE_MOVING = 192,      // to another area
    SHIP_STATE_BATTLEING = 193,   // to attack a stronghold
    SHIP_STATE_REINFORCING = 194, // soldiers on their way to a stronghold of the own force
    SHIP_STATE_REINFORCED = 195,
    SHIP_STATE_RETURNING = 196, // to the city
    SHIP_STATE_BATTLE_RETURNING = 197,
    SHIP_STATE_STANDING = 199
};
[[nodiscard]] constexpr bool isReinforc(FleetState state)
{
    return state == SHIP_STATE_REINFORCING || state == SHIP_STATE_REINFORCED;
}

enum class SeaSide
{
    None = 0,
    Navy = 1,
    Pirates = 2,
    Leave = 3 // only in a request
};

enum class SeaPhase
{
    Closed = 0,
    SignUp = 1,
    War = 2,
    Over = 4
};

inline constexpr double SHARE_THAT_RULES = 0.5; // of an area's strongholds
inline constexpr int WAY_TO_THE_SEA = 1000;     // from every city

// So many of an area's strongholds, to two decimals.
[[nodiscard]] double occupancyOf(std::int64_t held, std::size_t strongholds);

// The gathering points from one area to another, both included; none without a route.
[[nodiscard]] std::vector<Tile> getPathByOceanId(const Config& config, SeaAreaId from, SeaAreaId to);
[[nodiscard]] double lengthOf(std::span<const Tile> route);

struct RouteTimes
{
    std::optional<std::size_t> leg{}; // from point `leg` to the next; none when the time is over
    std::vector<Seconds> times{};     // of each leg
    std::vector<double> lengths{};
};
[[nodiscard]] RouteTimes getIndexAndTimes(std::span<const Tile> route, Seconds elapsed, Seconds total);

// --- The dock ---
// Its work is priced like training and like healing.
inline constexpr WorkKind SHIP_BUILDING{6}, SHIP_REPAIR{7};

[[nodiscard]] Millis repairTimeOf(const ShipRow& ship, std::int64_t damage);
// The health that a repair which takes so long gives back.
[[nodiscard]] std::int64_t damageOf(const ShipRow& ship, Millis repair);
// At least 1 of each resource.
[[nodiscard]] GemRequest repairOf(const ShipRow& ship, Millis time);
