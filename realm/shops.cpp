#include "realm/shops.hpp"

#include "data/player/items.hpp"
#include "realm/buff_list.hpp"
#include "realm/item_use.hpp"

namespace realm {
namespace {

constexpr Process PURCHASED{12};

const Shop& shopNamedIn(const Json& content)
{
    const Shop* const shop = findHook<Shop>(content["shopId"].toInt());
    if (!shop)
        throw Refusal{"MIRACLE_SHOP_NOT_FOUND"};
    return *shop;
}

JsonWriter describe(const Player& player, const OfferRow& offer)
{
    const auto [item, amount] = offer.goods.at(0);
    const auto [currency, price] = offer.price.at(0);
    using enum ShopItemData::SellType;
    return JsonWriter()
        .member("id", offer.id)
        .member("itemDefId", item)
        .member("amount", amount)
        .member("itemtype", player.config()[item].useType)
        .member("sellType", int(currency == DIAMOND_GET ? Diamonds : Contribution))
        .member("price", std::vector<std::vector<std::int64_t>>{{price}})
        .member("buyed", offer.limit > 0 ? boughtOf(player, offer) : 0)
        .member("limit", offer.limit);
}

void tellShop(const Player& player, const Shop& shop)
{
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), shop.key()))
        list.push_back(describe(player, *offer));
    player.send(MsgCode::SHOP_INIT, JsonWriter().member("shopId", shop.id).member("list", list));
}

void tellAtEntry(Player& player)
{
    for (const Shop& shop : hooks<Shop>())
        if (shop.toldAtEntry)
            tellShop(player, shop);
}

void sell(Player& player, const Json& content)
{
    const OfferRow& offer =
        offerOf(player.config(), shopNamedIn(content).key(), OfferId(content["defId"].toInt()));
    const auto [item, amount] =
        buy(player, offer, {.amount = content["buyAmount"].toInt(), .process = PURCHASED}).at(0);
    if (content["use"].toBool())
        useItems(player, item, amount);
    player.send(MsgCode::SHOP_BUY, JsonWriter().member("defId", item).member("amount", amount));
    refreshBuffList(player, content);
}

const Feature feature({
    .name = "shops",
    .requests = {{MsgCode::SHOP_INIT,
                  [](Player& player, const Json& content) { tellShop(player, shopNamedIn(content)); }},
                 {MsgCode::SHOP_BUY, sell}},
    .hooks = {Shop{GETMORESHOP_TYPE, true}, Shop{ARMY_ADD_TYPE}},
    .tell = tellAtEntry,
});

} // namespace
} // namespace realm
