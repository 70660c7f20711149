// Lists of items, as messages carry them.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/json.hpp"

// Reads all three forms: the list [[9001, 500], [1104, 2]], that list as a JSON text, and "9001:500,1104:2".
// A pair without a count is one item; what names no item is left out.
[[nodiscard]] ItemAmounts readItemAmounts(const Json& list);
// The last form.
[[nodiscard]] std::string writeItemAmounts(const ItemAmounts& items);

// Each item stays one entry of the sum; none is begun for a count of 0.
void addTo(ItemAmounts& sum, const ItemAmounts& more);
