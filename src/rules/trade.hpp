// What a caravan carries to a city-state, and what it gets there. All of it in whole numbers, so that a board
// promises to the last coin what the realm pays.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/items.hpp"

// In food. 0 for what is no resource.
[[nodiscard]] constexpr std::int64_t tradeWorth(ItemId resource)
{
    if (resource == FOOD_GET || resource == WOOD_GET)
        return 1;
    return resource == STONE_GET ? 2 : resource == GOLD_GET ? 5 : 0;
}

// One load of a resource: every load of a market is worth the same.
[[nodiscard]] inline std::int64_t tradeLoad(const BuildingRow& market, ItemId resource)
{
    return tradeWorth(resource) > 0 ? market.capacity / tradeWorth(resource) : 0;
}

[[nodiscard]] constexpr std::int64_t tradeYield(std::int64_t amount, ItemId source, ItemId target,
                                                int percent)
{
    return tradeWorth(target) > 0 ? amount * tradeWorth(source) * percent / (tradeWorth(target) * 100) : 0;
}
