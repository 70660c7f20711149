// How many go on a march, how fast they are and what they carry. The realm grants what the expedition screen
// forecasts. `lords` are the lord's properties, `skills` those of the heroes and the pet who go along.
#pragma once

#include "data/config/items.hpp"
#include "data/map/point_types.hpp"
#include "data/player/heroes.hpp"
#include "net/march_status.hpp"
#include "rules/march_time.hpp"
#include "rules/troops.hpp"

#include <array>

struct MapEventRow;

inline constexpr std::size_t HEROES_IN_A_MARCH = 4;

[[nodiscard]] Properties skillsOf(const Config& config, const std::vector<ServantData>& heroes,
                                  ItemId pet = {});

// --- Size and load ---
[[nodiscard]] std::int64_t marchLimit(const Properties& lords);
[[nodiscard]] std::int64_t moreSoldiersBy(const Properties& skills);
// What one point of a soldier's `carry` is worth.
[[nodiscard]] double carryFactor(const Properties& lords, const Properties& skills);
[[nodiscard]] std::int64_t loadOf(const Config& config, const SoldierCounts& soldiers, double factor);
// The load that one of a resource takes up; 1 for anything else.
[[nodiscard]] std::int64_t weightOf(const Config& config, ItemId item);

// --- Speed ---
// 0 without soldiers.
[[nodiscard]] int slowestSpeed(const Config& config, const SoldierCounts& soldiers);
// A share. `kind` is an ArmyType, or 0 for a march against nobody.
[[nodiscard]] double speedBonus(int kind, const Properties& lords, const Properties& skills);
// The share on top for who hurries to a carriage that stands on neither own nor allied land.
[[nodiscard]] double carriageBonus(const Config& config, const MapEventRow* event, OccState land);
// 0 for a speed of 0.
[[nodiscard]] std::chrono::seconds marchTime(double distance, int speed, double bonus);

// --- Digging ---
inline constexpr std::array DIG_COUNTS{1, 10, 20, 50, 100};
// For one dig. The farther from the city, the longer it takes.
[[nodiscard]] std::int64_t digLoad(const Config& config);
[[nodiscard]] std::int64_t digStamina(const Config& config);
[[nodiscard]] std::chrono::seconds digTime(const Config& config, double distance);

[[nodiscard]] std::int64_t banditsStamina(const Config& config);
