/*
 * Sells offers and keeps how many of each a player has bought. buy() makes all its checks before
 * it takes the price, then notes the new count and gives the goods. The count belongs to a period,
 * which is the day, the run or no period at all, so a limit starts over without anything being
 * reset: boughtOf() just finds no entry for the new period.
 */
#include "realm/offers.hpp"

#include "realm/item_use.hpp"
#include "rules/rebate.hpp"

#include <limits>

namespace realm {
namespace {

constexpr std::int64_t MOST_AT_ONCE = std::numeric_limits<int>::max(); // as far as a client's slider goes

// An offer limited neither by day nor by run has period 0 for good, so its count never starts
// over.
std::int64_t periodOf(const Player& player, const OfferRow& offer, std::int64_t run)
{
    if (offer.per == OfferRow::Per::Day)
        return dayOf(player.now());
    return offer.per == OfferRow::Per::Run ? run : 0;
}

ItemAmounts times(ItemAmounts items, std::int64_t amount, double factor = 1)
{
    // The price of one is rounded before it is multiplied: 5 at a factor of 0.7 is 4, so three
    // cost 12 and not 11.
    for (auto& [item, count] : items)
        count = rebated(double(count), factor) * amount;
    return items;
}

// The period isn't in the key, so a purchase in a new period replaces the old count and the table
// keeps one row for each player and offer.
const Feature offers({
    .name = "offers",
    .tables = {"CREATE TABLE bought (player INTEGER, offer INTEGER, period INTEGER, count INTEGER,"
               " PRIMARY KEY (player, offer)) WITHOUT ROWID"},
});

} // namespace

std::vector<const OfferRow*> offersOf(const Config& config, std::int64_t shop)
{
    std::vector<const OfferRow*> list;
    for (const OfferRow& offer : config.all<OfferRow>())
        if (offer.shop() == shop)
            list.push_back(&offer);
    return list;
}

const OfferRow& offerOf(const Config& config, std::int64_t shop, OfferId id)
{
    const OfferRow* const offer = config.find(id);
    if (!offer || offer->shop() != shop)
        throw Refusal{"MIRACLE_SHOP_NOT_FOUND"};
    return *offer;
}

ItemAmounts buy(const Player& player, const OfferRow& offer, const Purchase& purchase)
{
    if (!offer.needs.empty())
        require(player, Goal(offer.needs));
    if (offer.goods.size() == 1)
        requireUseFor(player, offer.goods.front().first);
    const std::int64_t before = boughtOf(player, offer, purchase.run);
    // With a limit of 5 and 3 bought, 2 are left; once it is used up, every amount is refused. An
    // amount below 1 must be refused too, as a negative one would turn the price around.
    const std::int64_t most = offer.limit > 0 ? offer.limit - before : MOST_AT_ONCE;
    if (purchase.amount < 1 || purchase.amount > most)
        throw Refusal{"THAN_LIMIT_SHOP"};
    take(player, times(offer.price, purchase.amount, purchase.priceFactor), Process::Spent);
    player.db().run("INSERT OR REPLACE INTO bought VALUES (?, ?, ?, ?)", player.id(), offer.id.number(),
                    periodOf(player, offer, purchase.run), before + purchase.amount);
    ItemAmounts goods = times(offer.goods, purchase.amount);
    give(player, goods, purchase.process);
    did(player, "bought", purchase.amount, offer.shop());
    return goods;
}

std::int64_t boughtOf(const Player& player, const OfferRow& offer, std::int64_t run)
{
    return player.db().integer("SELECT count FROM bought WHERE player = ? AND offer = ? AND period = ?",
                               player.id(), offer.id.number(), periodOf(player, offer, run));
}

} // namespace realm
