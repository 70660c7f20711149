// The festival's exchanges and the shop for summoning points. Their offers stand under their activities'
// numbers.
#include "data/config/currencies.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/shops.hpp"

namespace realm {
namespace {

using namespace calendar;

// --- Exchanges ---

std::int64_t exchangesLeft(const Player& player, const Run& run, const OfferRow& offer)
{
    return offer.limit - boughtOf(player, offer, run.number);
}

void describeExchanges(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), run.id.number()))
        list.push_back(JsonWriter()
                           .member("defId", offer->id)
                           .member("num", exchangesLeft(player, run, *offer))
                           .member("maxNum", offer->limit)
                           .member("use", asPairs(offer->price))
                           .member("reward", asPairs(offer->goods)));
    detail.member("time", run.secondsLeft(player.now())).member("list", list);
}

ItemAmounts makeExchange(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const OfferRow& offer = offerOf(player.config(), run.id.number(), OfferId(asked["defid"].toInt()));
    ItemAmounts goods = buy(player, offer, {.amount = asked["num"].toInt(), .run = run.number});
    reply.member("id", offer.id).member("num", exchangesLeft(player, run, offer));
    return goods;
}

// --- The shop ---

JsonWriter describeGood(const Player& player, const Run& run, const OfferRow& offer)
{
    return JsonWriter()
        .member("id", offer.id)
        .member("itemDefId", offer.goods.at(0).first)
        .member("price", std::vector<std::vector<std::int64_t>>{{offer.price.at(0).second}})
        .member("limit", offer.limit)
        .member("buyed", boughtOf(player, offer, run.number));
}

void describeShop(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), run.id.number()))
        list.push_back(describeGood(player, run, *offer));
    describeRun(player, run, detail);
    detail.member("drawCardIntegrall", owned(player, SUMMON_POINTS)).member("list", list);
}

std::int64_t runOfShop(const Player& player)
{
    const Run run = runOf(player, ACTIVITY_EXCHANGE_SHOP);
    if (!run.isOpen())
        throw Refusal{run.listed ? "ACTIVITY_NO_OPEN" : "ACTIVITY_OVER"};
    return run.number;
}

void tellSale(const Player& player, const OfferRow& offer)
{
    const Run run = runOf(player, ACTIVITY_EXCHANGE_SHOP);
    tellUpdate(player, run.id,
               describeGood(player, run, offer).member("drawCardIntegrall", owned(player, SUMMON_POINTS)));
}

const Feature feature({
    .name = "activity stalls",
    .hooks = {Activity{
                  .id = ACTIVITY_CHRISTMAS_CONVERT, .describe = describeExchanges, .claim = makeExchange},
              Activity{.id = ACTIVITY_EXCHANGE_SHOP, .describe = describeShop},
              Shop{.id = EXCHANGE_SHOP_TYPE, .run = runOfShop, .sold = tellSale}},
});

} // namespace
} // namespace realm
