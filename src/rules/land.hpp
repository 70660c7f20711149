// What land brings, what strongholds cost, and where an alliance may settle: for client and realm alike.
#pragma once

#include "data/config/map.hpp"
#include "data/map/forts.hpp"
#include "data/stock.hpp"
#include "rules/properties.hpp"

// What a lord's lands send to the coach yard in an hour.
[[nodiscard]] std::map<ItemId, double> hourlyYield(const Properties& properties);
// In diamonds.
[[nodiscard]] std::int64_t priceToGiveUp(const Config& config, const LandRow& land);

// What the list of lands says has come to one.
enum LandEventType : int
{
    LAND_EVENT_TYPE_NONE = 0,
    LAND_EVENT_TYPE_FORT = 1,
    LAND_EVENT_TYPE_COACH = 2,
    LAND_EVENT_TYPE_ROVING = 3,
    LAND_EVENT_TYPE_BOX = 4
};

inline constexpr BastionId FIRST_BASTION{1};
inline constexpr int LONGEST_BASTION_NAME = 12; // characters, of one that the player types

[[nodiscard]] Stock costOf(const BastionRow& level);
// In diamonds: for its time, and for what `owned` lacks of its cost.
[[nodiscard]] std::int64_t priceAtOnce(const Config& config, const BastionRow& level, const Stock& owned);
// Finishing a level that is under way, whose cost is paid.
[[nodiscard]] std::int64_t priceToFinish(const Config& config, Millis left);

// The square of an alliance's move reaches so far from its centre.
[[nodiscard]] constexpr int reachOfMove(int side)
{
    return side / 2 - 1;
}
