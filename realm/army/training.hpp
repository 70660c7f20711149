// What barracks and the god-generals' forts share, which both train soldiers.
#pragma once

#include "realm/goods.hpp"
#include "rules/troops.hpp"

namespace realm::army {

[[nodiscard]] ItemAmounts priceOf(const SoldierRow& soldier, std::int64_t count);
// The diamonds pay for the time, `each` so much, and for what the lord lacks of the price.
void payToTrainAtOnce(const Player& player, const SoldierRow& soldier, std::int64_t count, Millis each);
// Those who are trained join the others at home.
void recruit(const Player& player, SoldierId kind, std::int64_t count);

} // namespace realm::army
