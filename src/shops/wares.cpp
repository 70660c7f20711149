/*
 * Knows the shops of the market's hall and turns the server's lists into wares with finished
 * prices. A caller finds its shop by id, sends that shop's list request and builds a Shelf from
 * the reply with the same shop. The Shelf reads its own terms first, since the rebate enters the
 * price of each ware. Bargain shops and ordinary ones send entries with different fields, so each
 * kind has its own reader.
 */
#include "shops/wares.hpp"

#include "data/config/items.hpp"
#include "data/texts.hpp"
#include "model/session.hpp"
#include "net/msg/shops.hpp"
#include "rules/rebate.hpp"

#include <algorithm>

namespace shops {
namespace {

// The table lasts as long as the program, so the pointers that findHallShop() returns and a Shelf
// keeps stay valid.
constexpr HallShop HALL[]{
    {GOLD_SHOP_VIEW_MYSTERY, "GOLDSHOPVIEW_MYSTERYBTN"_key},
    {GOLD_SHOP_VIEW_BLACK, "CITYSTATE_SHOPBLACK"_key, "", HallShop::Man},
    {NORMALSHOP_TYPE, "GOLDSHOPVIEW_NORMALBTN"_key},
    {ALLIANCESHOP_TYPE, "GOLDSHOPVIEW_ALLIANCEBTN"_key, "GOLDSHOPVIEW_ALLIANCELAIYUAN"_key},
    {PRESTIGE_SHOP_TYPE, "CITYSTATE_SHOPNORMAL"_key, "SERVANT_BUTTON_STATESHOPINFO"_key, HallShop::Man},
    {SEAWAR_SHOP, "GOLDSHOPVIEW_SEAWAR"_key, "GOLDSHOPVIEW_OCEWARLAIYUAN"_key},
    {HERO_FIGHTSHOP, "GOLDSHOPVIEW_HEROFIGHT"_key, "GOLDSHOPVIEW_SHENJIANGLAIYUAN"_key},
    {ZHONGQIU_SHOP_TYPE, "GOLDSHOPVIEW_ZHONGQIU"_key, "GOLDSHOPVIEW_ZHONGQIULAIYUAN"_key},
    {HEROSOUL_SHOP_TYPE, "GOLDSHOPVIEW_SOULSHOP"_key, "GOLDSHOPVIEW_HEROSOUL"_key},
};

// 5 is wood, 6 food, 7 stone and 8 gold; any other number means diamonds.
ItemId currencyOfType(std::int64_t type)
{
    constexpr ItemId FROM_FIVE[]{WOOD_GET, FOOD_GET, STONE_GET, GOLD_GET};
    return type >= 5 && type <= 8 ? FROM_FIVE[type - 5] : DIAMOND_GET;
}

// The price is for one piece and the discount counts in tenths still to be paid: price 100, num 3
// and disCount 8 give a full price of 300, 240 to pay and 80 percent. Without a disCount the full
// price is paid.
Ware bargainOf(const Json& offer)
{
    const double full = offer["price"].toNumber() * offer["num"].toNumber(1),
                 tenths = offer["disCount"].toNumber(10);
    return {.id = GoodsId(offer["id"].toInt()),
            .item = ItemId(offer["itemId"].toInt()),
            .num = offer["num"].toInt(1),
            .currency = currencyOfType(offer["type"].toInt()),
            .fullPrice = rebated(full, 1),
            .price = rebated(full, tenths / 10),
            .paidPercent = tenths * 10,
            .bought = offer["state"].toInt() == 1};
}

Ware goodsOf(const Json& entry, ShopId shop, double rebate)
{
    // The price comes either as a plain number or nested in two arrays, as in [[50]]; both give
    // 50.
    const double price = (entry["price"].isArray() ? entry["price"].at(0).at(0) : entry["price"]).toNumber();
    // A limit of 5 with 2 bought leaves 3. A limit of 0 leaves `left` empty, which means unlimited
    // and not sold out.
    const std::int64_t limit = entry["limit"].toInt();
    const bool asksForCentre = shop == SEAWAR_SHOP || shop == HERO_FIGHTSHOP;
    return {.id = GoodsId(entry["id"].toInt()),
            .item = ItemId(entry["itemDefId"].toInt()),
            .currency = termsOf(shop).currency.item,
            .fullPrice = rebated(price, 1),
            .price = rebated(price, rebate),
            .left = limit > 0 ? std::optional(int(limit - entry["buyed"].toInt())) : std::nullopt,
            .level = asksForCentre ? int(entry["level"].toInt()) : 0};
}

} // namespace

Request HallShop::listRequest() const
{
    if (id == GOLD_SHOP_VIEW_MYSTERY)
        return msg::InitGoldShopView();
    if (id == GOLD_SHOP_VIEW_BLACK)
        return msg::CityStateblackList();
    return id == PRESTIGE_SHOP_TYPE ? msg::CityStateShopList(id) : msg::initShop(id);
}

const HallShop* findHallShop(ShopId id)
{
    const auto found = std::ranges::find(HALL, id, &HallShop::id);
    return found == std::end(HALL) ? nullptr : found;
}

Shelf::Shelf(const HallShop& owner, const Json& content, const Clock& clock) : shop(&owner)
{
    if (content.has("needPrice"))
        needPrice = content["needPrice"].toInt();
    if (content["time"].toInt() > 0)
        restocked = endInMillis(content["time"], clock);
    // Other shops keep an empty rebate and their goods the full price; an alliance shop without
    // the field gets 1, which costs the same.
    if (owner.id == ALLIANCESHOP_TYPE)
        rebate = content["rebate"].toNumber(1);
    for (const Json entry : content["list"]) {
        const Ware ware =
            owner.sellsBargains() ? bargainOf(entry) : goodsOf(entry, owner.id, rebate.value_or(1));
        // Items that the config doesn't know are dropped, so positions in `wares` need not match
        // those in the server's list.
        if (session().config.find(ware.item))
            wares.push_back(ware);
    }
}

} // namespace shops
