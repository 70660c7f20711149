// Prices in diamonds: to have something at once, and to be spared what one lacks.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/items.hpp"
#include "data/stock.hpp"
#include "engine/base/clock.hpp"
#include "rules/properties.hpp"

enum class WorkKind
{
    Building = 1,
    Training = 2,
    Research = 3,
    Healing = 4,
    Traps = 5
};

struct GemRequest
{
    WorkKind kind = WorkKind::Building;
    Stock needed{};
    Seconds time{0};
    double spItemCost = 0; // diamonds for special items that are missing
};

// Beginning and finishing at once, with the resources that are `owned`.
[[nodiscard]] std::int64_t getGemCost(const Config& config, const GemRequest& request, const Stock& owned);
// The same, with the time that the lord's properties leave.
[[nodiscard]] std::int64_t getGemCost(const Config& config, const GemRequest& request, const Stock& owned,
                                      const Properties& properties);
// Building at once, what the lord's largest idle crew would take so long for.
[[nodiscard]] std::int64_t getGemCost(const Config& config, const BuildingRow& target, Seconds byCrew,
                                      const Stock& owned, const Properties& properties);
// Finishing work that is under way. What a building could finish free of charge isn't paid for.
[[nodiscard]] std::int64_t getImmeCost(const Config& config, WorkKind kind, Seconds left,
                                       const Properties& properties);
// So many special items of a kind.
[[nodiscard]] double getSpItemCost(const Config& config, ItemId item, std::int64_t count);
