// What is on sale only while an activity runs.
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/offers.hpp"
#include "realm/pay/products.hpp"

namespace realm {
namespace {

using namespace calendar;

constexpr int BONUS_DIAMONDS = 30, GIFT_PACK = 31, OPENING_PACK = 32; // types of products

// --- Diamonds with more on top ---

void describeBonus(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const product : payment::productsOf(player.config(), BONUS_DIAMONDS))
        list.push_back(payment::describe(player, *product));
    describeRun(player, run, detail);
    detail.member("list", list);
}

bool isBonusOn(const Player& player, const ProductRow&)
{
    return runOf(player, ACTIVITY_ID_DIAMOND_BONUS).isOpen();
}

// --- Gift packs: the larger the picture, the fewer of them, and the longer they stay ---

constexpr int LARGEST_PICTURE = 4;

std::int64_t limitOf(const ProductRow& pack)
{
    return 1 + LARGEST_PICTURE - pack.icon;
}

Millis timeLeftOf(const Player& player, const Run& run, const ProductRow& pack)
{
    return std::max<Millis>(0ms, run.left(player.now()) - (LARGEST_PICTURE - pack.icon) * 12h);
}

std::int64_t purchasesOf(const Player& player, const Run& run, const ProductRow& pack)
{
    return tally(player, payment::PURCHASED, pack.id.number(), run.days());
}

void describeGifts(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> packs;
    for (const ProductRow* const pack : payment::productsOf(player.config(), GIFT_PACK))
        packs.push_back(JsonWriter()
                            .member("id", pack->id)
                            .member("rid", pack->id)
                            .member("itemId", pack->itemId)
                            .member("bg", pack->icon)
                            .member("gem", pack->diamond)
                            .member("value", purchasesOf(player, run, *pack))
                            .member("limit", limitOf(*pack))
                            .member("time", timeLeftOf(player, run, *pack) / 1s));
    detail.member("rewarder", packs);
}

bool isGiftOnSale(const Player& player, const ProductRow& pack)
{
    const Run run = runOf(player, ACTIVITY_ID_GIFT);
    return run.isOpen() && timeLeftOf(player, run, pack) > 0ms &&
           purchasesOf(player, run, pack) < limitOf(pack);
}

void tellGift(const Player& player, const ProductRow& pack)
{
    const Run run = runOf(player, ACTIVITY_ID_GIFT);
    const JsonWriter counts = JsonWriter().member(concat(pack.id.number()), purchasesOf(player, run, pack));
    tellUpdate(player, run.id, JsonWriter().member("gls", counts));
}

// --- The founders' packs ---

void describeOpening(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const pack : payment::productsOf(player.config(), OPENING_PACK))
        list.push_back(JsonWriter()
                           .member("id", list.size() + 1)
                           .member("rid", pack->id)
                           .member("itemId", pack->itemId)
                           .member("price", double(pack->rmb) / 100)
                           .member("num", pack->limit - payment::purchasesLeft(player, *pack).value_or(0))
                           .member("dayBuyNum", pack->limit)
                           .member("packdiamond", payment::worthOf(player.config(), pack->itemId)));
    detail.member("endtime", run.left(player.now()).count()).member("list", list);
}

bool isOpening(const Player& player, const ProductRow&)
{
    return runOf(player, ACTIVITY_ID_OPENDAY).isOpen();
}

void tellOpening(const Player& player, const ProductRow&)
{
    JsonWriter detail = JsonWriter().member("activityId", ACTIVITY_ID_OPENDAY);
    describeOpening(player, runOf(player, ACTIVITY_ID_OPENDAY), detail);
    player.send(MsgCode::ACTIVITY_INIT_VIEW, detail);
}

// --- The festival's packs: offers under its number, each of one box ---

constexpr ItemId COUPON{8299};
constexpr double WITH_A_COUPON = 0.8;

void countPack(const Player& player, const Run& run, const OfferRow& offer, JsonWriter& counts)
{
    counts.member("id", offer.id.number() % 1000)
        .member("gem", offer.price.at(0).second)
        .member("buyNum", boughtOf(player, offer, run.number))
        .member("limitBuyNum", offer.limit);
}

void describeFestival(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), run.id.number())) {
        const ItemId box = offer->goods.at(0).first;
        list.push_back(JsonWriter()
                           .member("itemId", box)
                           .member("show", payment::worthOf(player.config(), box))
                           .member("rewards", asPairs(player.config()[box].contents)));
        countPack(player, run, *offer, list.back());
    }
    describeRun(player, run, detail);
    detail.member("itemid", COUPON).member("discount", WITH_A_COUPON).member("list", list);
}

ItemAmounts buyFestivalPack(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    const std::int64_t shop = run.id.number();
    OfferRow offer = offerOf(player.config(), shop, OfferId(shop * 1000 + asked["defid"].toInt() % 1000));
    offer.goods = player.config()[offer.goods.at(0).first].contents;
    const bool cheaper = owned(player, COUPON) > 0;
    ItemAmounts goods = buy(player, offer, {.run = run.number, .priceFactor = cheaper ? WITH_A_COUPON : 1});
    if (cheaper)
        take(player, {{COUPON, 1}}, Process::Spent);
    countPack(player, run, offer, reply);
    return goods;
}

const Feature feature({
    .name = "activity packs",
    .hooks = {Activity{.id = ACTIVITY_ID_DIAMOND_BONUS, .describe = describeBonus},
              Activity{.id = ACTIVITY_ID_ARCHAEOLOGY_BONUS, .describe = describeRun},
              Activity{.id = ACTIVITY_ID_GIFT, .describe = describeGifts},
              Activity{.id = ACTIVITY_ID_OPENDAY, .describe = describeOpening},
              Activity{.id = ACTIVITY_DOUBLE_PACKAGE, .describe = describeFestival, .claim = buyFestivalPack},
              payment::Sells{.type = BONUS_DIAMONDS, .isOnSale = isBonusOn},
              payment::Sells{.type = GIFT_PACK, .isOnSale = isGiftOnSale, .credited = tellGift},
              payment::Sells{.type = OPENING_PACK, .isOnSale = isOpening, .credited = tellOpening}},
});

} // namespace
} // namespace realm
