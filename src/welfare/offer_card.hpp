// A pack on an upright card, layout offerCard: in the sets of offers, and among the daily packs.
#pragma once

#include "data/player/recharge.hpp"
#include "kit/form.hpp"

namespace welfare {

struct OfferCard
{
    ItemId itemId; // holds its goods
    std::int64_t rid = 0;
    std::string name{}; // in place of its item's
    // Markup with a bar, which stands for the product's diamonds and for the worth of its goods.
    std::string diamondLine{}, worthLine{};
    int chest = 1; // 1 to 4
};

// Its button shows the price and buys. Without a product there are only the goods, and nullptr is returned.
const RechargeData* showOfferCard(const Form& card, const OfferCard& offer);
// Words in place of the prices on its button.
void showCardCaption(const Form& card, std::string_view caption);

} // namespace welfare
