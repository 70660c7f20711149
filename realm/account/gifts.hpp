// Gifts that stand among the constants, as "item:count,item:count".
#pragma once

#include "data/config/constants.hpp"
#include "data/config/items.hpp"

namespace realm::account {

[[nodiscard]] inline ItemAmounts giftOf(const Config& config, ConstKey key)
{
    ItemAmounts gift;
    for (const auto& [item, count] : config.all<ConstRow>().find(key)->param)
        gift.push_back({ItemId(std::int64_t(item)), std::int64_t(count)});
    return gift;
}

} // namespace realm::account
