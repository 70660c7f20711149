#include "realm/pay/products.hpp"

#include "net/codes.hpp"
#include "net/stores.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/setups.hpp"

namespace realm::payment {
namespace {

ItemAmounts itemsOf(const Config& config, const ProductRow& product)
{
    return product.itemId ? config[product.itemId].contents : ItemAmounts();
}

// Web pages are always there; a phone's stores only where their receipts count.
std::vector<JsonWriter> describeStores(const World& world)
{
    const bool phones = world.options().simulatesPlatforms;
    const auto store = [](int list, OrderSource source, bool open) {
        return JsonWriter().member("type", list).member("chanel", int(source)).member("state", int(open));
    };
    return {store(STORES_OF_IOS, ORDER_SOURCE_APPLE, phones),
            store(STORES_OF_IOS, ORDER_SOURCE_PAYPAL, true),
            store(STORES_OF_ANDROID, ORDER_SOURCE_ALIPY, true),
            store(STORES_OF_ANDROID, ORDER_SOURCE_WEIXIN, true),
            store(STORES_OF_ANDROID, ORDER_SOURCE_PAYPAL, phones),
            store(STORES_OF_ANDROID, ORDER_SOURCE_GOOGLEPLAY, phones)};
}

void tellProducts(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const ProductRow& product : player.config().all<ProductRow>())
        list.push_back(describe(player, product));
    player.send(MsgCode::RECHARGE,
                JsonWriter().member("list", list).member("pay", describeStores(player.world())));
}

void setUpPurchase(Player& player, Words& words)
{
    credit(player, words.row<ProductRow>(player.config()));
}

const Feature feature({
    .name = "products",
    .hooks = {Setup{"purchase", "ID", "credits that row of product.json, as a payment does", setUpPurchase}},
    .tell = [](Player& player) { tellProducts(player); },
});

} // namespace

std::vector<const ProductRow*> productsOf(const Config& config, int type)
{
    std::vector<const ProductRow*> list;
    for (const ProductRow& product : config.all<ProductRow>())
        if (product.type == type)
            list.push_back(&product);
    return list;
}

std::optional<std::int64_t> purchasesLeft(const Player& player, const ProductRow& product)
{
    if (product.limit == 0)
        return std::nullopt;
    const std::int64_t bought =
        tally(player, PURCHASED, product.id.number(), product.daily ? today(player) : Days());
    return std::max<std::int64_t>(0, product.limit - bought);
}

bool isOnSale(const Player& player, const ProductRow& product)
{
    if (product.limitGive == 0 && purchasesLeft(player, product) == 0)
        return false;
    const Sells* const seller = findHook<Sells>(product.type);
    return !seller || !seller->isOnSale || seller->isOnSale(player, product);
}

void credit(const Player& player, const ProductRow& product)
{
    const bool limited = product.limitGive > 0 && purchasesLeft(player, product) > 0;
    const Sells* const seller = findHook<Sells>(product.type);
    ItemAmounts goods = !seller || seller->givesItems ? itemsOf(player.config(), product) : ItemAmounts();
    if (const std::int64_t diamonds = product.diamond + (limited ? product.limitGive : product.give))
        goods.emplace(goods.begin(), DIAMOND_GET, diamonds);
    give(player, goods, Process::PaidFor);
    did(player, PURCHASED, 1, product.id.number());
    did(player, RECHARGED, product.diamond, product.id.number());
    if (seller && seller->credited)
        seller->credited(player, product);
    tellProducts(player);
}

std::int64_t worthOf(const Config& config, ItemId box)
{
    std::int64_t worth = 0;
    if (box)
        for (const auto& [item, count] : config[box].contents)
            worth += config[item].price * count;
    return worth;
}

JsonWriter describe(const Player& player, const ProductRow& product)
{
    const ItemAmounts items = itemsOf(player.config(), product);
    return JsonWriter()
        .member("id", product.id)
        .member("type", product.type)
        .member("limit", purchasesLeft(player, product).value_or(0))
        .member("rmb", product.rmb)
        .member("gid", product.gid)
        .member("diamond", product.diamond)
        .member("give", product.give)
        .member("limitGive", product.limitGive)
        .member("icon", product.icon)
        .member("items", asPairs(items))
        .member("originPrice", worthOf(player.config(), product.itemId))
        .member("pricePercent", product.pricePercent);
}

JsonWriter describePackage(const Player& player, const ProductRow& product, std::optional<Millis> left)
{
    constexpr int FIRST_RECHARGE = 1, NORMAL_PACKAGE = 2, NO_LIMIT = 99, NO_END = -1;
    return JsonWriter()
        .member("packageType", product.type == PRODUCT_FIRST_PACK ? FIRST_RECHARGE : NORMAL_PACKAGE)
        .member("rid", product.id)
        .member("itemId", product.itemId)
        .member("bg", product.icon)
        .member("icon", product.icon)
        .member("titleBg", product.icon)
        .member("price", product.icon)
        .member("title", product.icon)
        .member("limit", purchasesLeft(player, product).value_or(NO_LIMIT))
        .member("time", left.value_or(product.daily ? untilTomorrow(player) : Millis(NO_END)).count());
}

} // namespace realm::payment
