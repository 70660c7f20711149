// A mill, sawmill or quarry yields more for a time; a coach yard lets all of a lord's carriages gather
// faster.
#pragma once

#include "data/config/boosts.hpp"
#include "realm/city/buildings.hpp"
#include "rules/work.hpp"

namespace realm {

[[nodiscard]] std::vector<OutputBoost> boostsAt(const Player& player, PlotId plot);
// Nothing where none runs.
[[nodiscard]] std::optional<Millis> boostLeftAt(const Player& player, PlotId plot);
// In diamonds.
[[nodiscard]] std::int64_t priceOfBoost(const Player& player, const BuffSaleRow& sale,
                                        const Building& building);

} // namespace realm
