// All that is sold is a row of the table `offer`, and is bought here. A shop only writes its own messages:
//
//     const OfferRow& offer = offerOf(player.config(), SEA_SHOP, OfferId(content["defId"].toInt()));
//     buy(player, offer, {.amount = content["buyAmount"].toInt()});
#pragma once

#include "data/config/offers.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"

namespace realm {

[[nodiscard]] std::vector<const OfferRow*> offersOf(const Config& config, std::int64_t shop);
// Refuses what that shop doesn't sell.
[[nodiscard]] const OfferRow& offerOf(const Config& config, std::int64_t shop, OfferId id);

struct Purchase
{
    std::int64_t amount = 1; // as the client says; it is checked
    std::int64_t run = 0;    // which one it is, where the limit holds for a run
    double priceFactor = 1;  // a rebate; the price of one is rounded up
    Process process = Process::Reward;
};
// Checks the condition and the limit, takes the price, and gives the goods, which it returns.
ItemAmounts buy(const Player& player, const OfferRow& offer, const Purchase& purchase = {});

// How many count against its limit now.
[[nodiscard]] std::int64_t boughtOf(const Player& player, const OfferRow& offer, std::int64_t run = 0);

} // namespace realm
