// What sails in the ocean war: a lord's fleet, which is his ship with soldiers aboard, and soldiers whom he
// sends to strongholds of his force. Both are marches on SEA_MAP. Their `way` is always that to the city, and
// a fleet's `amount` is its ship.
#pragma once

#include "realm/war/marches.hpp"
#include "rules/ocean.hpp"

namespace realm::sea {

// His fleet first.
[[nodiscard]] std::vector<war::March> linesOf(const Player& player);
[[nodiscard]] std::optional<war::March> fleetOf(const Player& player);
[[nodiscard]] std::vector<JsonWriter> describeLines(const Player& player);

[[nodiscard]] inline FleetState stateOf(const war::March& line)
{
    return FleetState(line.status);
}
// Where it lies, or has set out; an empty row on its way from the city.
[[nodiscard]] const OceanAreaRow& areaOf(const Config& config, const war::March& line);
[[nodiscard]] double speedBonusOf(const Player& player);

} // namespace realm::sea
