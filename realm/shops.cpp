#include "realm/shops.hpp"

#include "data/config/currencies.hpp"
#include "data/player/items.hpp"
#include "net/codes.hpp"
#include "realm/buff_list.hpp"
#include "realm/item_use.hpp"

namespace realm {
namespace {

const Shop& shopNamedIn(const Json& content)
{
    const Shop* const shop = findHook<Shop>(content["shopId"].toInt());
    if (!shop)
        throw Refusal{"MIRACLE_SHOP_NOT_FOUND"};
    return *shop;
}

const Shop& sellerOf(const Player& player, const Json& content)
{
    const Shop& named = shopNamedIn(content);
    for (const Shop& shop : hooks<Shop>())
        if (shop.boughtAs == named.id)
            for (const OfferRow* const offer : offersOf(player.config(), shop.key()))
                if (offer->id == OfferId(content["defId"].toInt()))
                    return shop;
    return named;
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
        .member("limit", offer.limit)
        .member("level", offer.level());
}

// These currencies reach a client with their shop's list, and with each purchase there.
JsonWriter withBalance(const Player& player, const OfferRow& offer, JsonWriter message)
{
    constexpr std::pair<ItemId, std::string_view> NAMES[]{{CONTRIBUTION, "gongxian"},
                                                          {SILVER_COIN, "silverCoin"},
                                                          {SACRED_EMBLEM, "sacredEmblem"},
                                                          {MOON_CAKE, "moonCake"},
                                                          {HERO_SOUL, "heroSoul"}};
    for (const auto& [currency, name] : NAMES)
        if (offer.price.at(0).first == currency)
            message.member(name, owned(player, currency));
    return message;
}

void tellShop(const Player& player, const Shop& shop)
{
    const std::vector<const OfferRow*> offers = offersOf(player.config(), shop.key());
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offers)
        list.push_back(describe(player, *offer));
    JsonWriter shelf = JsonWriter().member("shopId", shop.id).member("list", list);
    if (shop.rebate)
        shelf.member("rebate", shop.rebate(player));
    player.send(MsgCode::SHOP_INIT, offers.empty() ? shelf : withBalance(player, *offers.front(), shelf));
}

void tellAtEntry(Player& player)
{
    for (const Shop& shop : hooks<Shop>())
        if (shop.toldAtEntry)
            tellShop(player, shop);
}

void sell(Player& player, const Json& content)
{
    const Shop& shop = sellerOf(player, content);
    const OfferRow& offer = offerOf(player.config(), shop.key(), OfferId(content["defId"].toInt()));
    const ItemId goods = offer.goods.at(0).first;
    const bool staysInBag = shop.boughtAs && !findHook<ItemEffect>(player.config()[goods].useType);
    const bool isUsed = content["use"].toBool() && !staysInBag;
    const std::int64_t wanted = content["buyAmount"].toInt();
    const auto [item, amount] = buy(player, offer,
                                    {.amount = isUsed ? std::min(wanted, countOfUse(player, goods)) : wanted,
                                     .run = shop.run ? shop.run(player) : 0,
                                     .priceFactor = shop.rebate ? shop.rebate(player) : 1,
                                     .process = Process::Purchased})
                                    .at(0);
    if (isUsed)
        useItems(player, item, amount);
    player.send(
        MsgCode::SHOP_BUY,
        withBalance(player, offer,
                    JsonWriter().member("id", offer.id).member("defId", item).member("amount", amount)));
    if (shop.sold)
        shop.sold(player, offer);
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
