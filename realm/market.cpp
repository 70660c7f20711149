// The market's hall: which shops it holds, the two of them that sell bargains, and the exchange of material.
// A stock of bargains follows from the dice, the day and the refreshes so far, so only these are kept.
#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/buttons.hpp"
#include "realm/shops.hpp"

#include <algorithm>

namespace realm {
namespace {

// All three are rows of the config's constants; listed() and constantAt() read them.
constexpr ConstKey CK_BARGAIN_REFRESH_PRICES{8602}, CK_BARGAIN_TENTHS{8603}, CK_ALLIANCE_REBATE{8604};
constexpr std::size_t ON_THE_SHELF = 8;
// A run is the day times 100 plus the day's refreshes, and a bargain's id is its run times 10 plus
// its place. On day 20000 after 3 refreshes the run is 2000003, and the third bargain is 20000032.
// So a day must have fewer than 100 refreshes and the shelf at most 10 places, or two stocks would
// share ids.
constexpr std::int64_t RUNS_A_DAY = 100, PLACES = 10;

// The constant must be in the config, as its row is used without a check. What each pair means is
// up to the caller.
const std::vector<std::pair<double, double>>& listed(const Player& player, ConstKey key)
{
    return player.config().all<ConstRow>().find(key)->param;
}

// --- Bargains ---

struct Bargain
{
    std::int64_t id = 0; // of this stock alone: one that has been replaced sells nothing
    const OfferRow* offer = nullptr;
    double tenths = 10; // that are paid of its price
};

// Counts what refresh() notes with did(). The shop's number keeps the two bargain shops apart, so
// a refresh in one leaves the other's stock and price alone.
std::int64_t refreshesToday(const Player& player, ShopId shop)
{
    return tally(player, "shopRefresh", shop.number(), today(player));
}

// Names the present stock. It changes with every refresh and with every new day, and the limits of
// offers that count by run start over with it.
std::int64_t runOf(const Player& player, ShopId shop)
{
    return dayOf(player.now()) * RUNS_A_DAY + refreshesToday(player, shop);
}

// The price of the next refresh: the refreshes made today are the place in the list of prices, so
// the first price applies again the next day.
std::int64_t refreshPriceOf(const Player& player, ShopId shop)
{
    return constantAt(player.config(), CK_BARGAIN_REFRESH_PRICES, refreshesToday(player, shop));
}

// Nothing of the stock is stored, so each call works it out again. Showing and selling agree only
// because the same player, shop and run give the same order, tenths and ids.
std::vector<Bargain> stockOf(const Player& player, ShopId shop)
{
    const std::int64_t run = runOf(player, shop);
    // The number depends on the offer, the player and the run alone. Sorting by it shuffles the
    // offers differently for each player and run, yet the same way at each call.
    const auto dice = [&](const OfferRow* offer) {
        return player.world().dice(concat("bargain ", offer->id.number()), player.id(), run);
    };
    std::vector<const OfferRow*> offers = offersOf(player.config(), shop.number());
    std::ranges::sort(offers, {}, dice);
    // With fewer than eight offers all of them are shown; a plain resize to eight would fill the
    // rest with null pointers.
    offers.resize(std::min(offers.size(), ON_THE_SHELF));
    const auto& tenths = listed(player, CK_BARGAIN_TENTHS);
    std::vector<Bargain> stock;
    // The size before the insertion is the bargain's place, from 0 to 7. The offer's dice also
    // pick its tenths, so the list of tenths mustn't be empty; an entry that stands there twice
    // comes up twice as often.
    for (const OfferRow* const offer : offers)
        stock.push_back({run * PLACES + std::ssize(stock), offer, tenths[dice(offer) % tenths.size()].first});
    return stock;
}

// Any currency that isn't in the list is told as 1.
int typeOfPrice(ItemId currency)
{
    constexpr std::pair<ItemId, int> TYPES[]{{WOOD_GET, 5}, {FOOD_GET, 6}, {STONE_GET, 7}, {GOLD_GET, 8}};
    const auto found = std::ranges::find(TYPES, currency, &std::pair<ItemId, int>::first);
    return found == std::end(TYPES) ? 1 : found->second;
}

// An offer's price is for all of its goods, but the client is told the price of one piece: 500 for
// 10 pieces goes out as 50. The rebate isn't in it, as the tenths are sent beside it. The state
// turns to 1 as soon as the bargain has been bought.
JsonWriter describeStock(const Player& player, ShopId shop)
{
    std::vector<JsonWriter> list;
    for (const Bargain& bargain : stockOf(player, shop)) {
        const auto [item, count] = bargain.offer->goods.at(0);
        const auto [currency, price] = bargain.offer->price.at(0);
        list.push_back(JsonWriter()
                           .member("id", bargain.id)
                           .member("itemId", item)
                           .member("num", count)
                           .member("price", double(price) / double(count))
                           .member("disCount", bargain.tenths)
                           .member("type", typeOfPrice(currency))
                           .member("state", int(boughtOf(player, *bargain.offer, runOf(player, shop)) > 0)));
    }
    return JsonWriter()
        .member("needPrice", refreshPriceOf(player, shop))
        .member("time", untilTomorrow(player).count())
        .member("list", list);
}

void refresh(const Player& player, ShopId shop)
{
    // After 98 refreshes one more is let through, after 99 none. The count thus stays at 99 or
    // less, and the run can't reach the first one of the next day.
    if (refreshesToday(player, shop) + 1 >= RUNS_A_DAY)
        throw Refusal{"BUY_NUMBER_LIMITE"};
    // The price must be read and paid before did() counts this refresh, or the player would pay
    // the price of the one after it.
    payDiamonds(player, refreshPriceOf(player, shop));
    did(player, "shopRefresh", 1, shop.number());
}

// The client names a bargain by its id, which holds the run. If a refresh or a new day has
// replaced the stock since it was shown, the id is no longer found and the purchase is refused,
// rather than selling whatever now has that place.
std::int64_t sellBargain(const Player& player, ShopId shop, const Json& content)
{
    const std::vector<Bargain> stock = stockOf(player, shop);
    const auto bargain = std::ranges::find(stock, content["defId"].toInt(), &Bargain::id);
    if (bargain == stock.end())
        throw Refusal{"MIRACLE_SHOP_NOT_FOUND"};
    // Tenths of 7 become a factor of 0.7. The run goes along so that a limit for each run is
    // counted against this stock.
    buy(player, *bargain->offer, {.run = runOf(player, shop), .priceFactor = bargain->tenths / 10});
    return bargain->id;
}

void showDiscountShop(Player& player, const Json&)
{
    player.send(MsgCode::GOLD_SHOP_INIT, describeStock(player, GOLD_SHOP_VIEW_MYSTERY));
}

void refreshDiscountShop(Player& player, const Json&)
{
    refresh(player, GOLD_SHOP_VIEW_MYSTERY);
    // Described only after the refresh, so the client gets the new ids, without which it couldn't
    // buy.
    player.send(MsgCode::GOLD_SHOP_REFLASH, describeStock(player, GOLD_SHOP_VIEW_MYSTERY));
}

void sellInDiscountShop(Player& player, const Json& content)
{
    // The answer names just the bargain that was sold, whereas the black market answers with its
    // whole stock.
    const JsonWriter bought = JsonWriter().member("id", sellBargain(player, GOLD_SHOP_VIEW_MYSTERY, content));
    player.send(MsgCode::GOLDSHOP_BUY, JsonWriter().member("list", std::vector{bought}));
}

void showBlackMarket(Player& player, const Json&)
{
    player.send(MsgCode::CITYSTATE_BLACKLIST, describeStock(player, GOLD_SHOP_VIEW_BLACK));
}

void refreshBlackMarket(Player& player, const Json&)
{
    refresh(player, GOLD_SHOP_VIEW_BLACK);
    player.send(MsgCode::CITYSTATE_BLACKSHOPRFALSH, describeStock(player, GOLD_SHOP_VIEW_BLACK));
}

void sellInBlackMarket(Player& player, const Json& content)
{
    sellBargain(player, GOLD_SHOP_VIEW_BLACK, content);
    player.send(MsgCode::CITYSTATE_BLACKSHOPBUY, describeStock(player, GOLD_SHOP_VIEW_BLACK));
}

// A flag rather than a count: 1 when the next refresh in the discount shop costs nothing,
// otherwise 0.
void writeFreeRefresh(const Player& player, JsonWriter& tips)
{
    tips.member("shopFreeCount", int(refreshPriceOf(player, GOLD_SHOP_VIEW_MYSTERY) == 0));
}

// --- The other shops ---

double allianceRebate(const Player& player)
{
    // The constant holds the percent for each level above the first, and the most there can be.
    // With 2 and 20, an alliance of level 6 gives 10 percent and so a factor of 0.9; from level 11
    // on it stays at 0.8.
    const auto [perLevel, most] = listed(player, CK_ALLIANCE_REBATE).at(0);
    return (100 - std::min(most, perLevel * (alliance::require(player).level - 1))) / 100;
}

void listShops(Player& player, const Json&)
{
    std::vector shops{GOLD_SHOP_VIEW_MYSTERY, NORMALSHOP_TYPE};
    if (alliance::idOf(player) != 0)
        shops.push_back(ALLIANCESHOP_TYPE);
    shops.insert(shops.end(), {SEAWAR_SHOP, HERO_FIGHTSHOP, HEROSOUL_SHOP_TYPE});
    // This shop is listed only as long as the player still has a moon cake.
    if (owned(player, MOON_CAKE) > 0)
        shops.push_back(ZHONGQIU_SHOP_TYPE);
    player.send(MsgCode::ALLSTORE_INIT, JsonWriter().member("res", shops));
}

void listShopsOfCityStates(Player& player, const Json&)
{
    player.send(MsgCode::CITYSTATE_SHOPINIT,
                JsonWriter().member("res", std::vector{PRESTIGE_SHOP_TYPE, GOLD_SHOP_VIEW_BLACK}));
}

// The limit goes out as it stands in the row, and buy() takes 0 as no limit.
void showPrestigeShop(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const OfferRow* const offer : offersOf(player.config(), PRESTIGE_SHOP_TYPE.number()))
        list.push_back(JsonWriter()
                           .member("id", offer->id)
                           .member("itemDefId", offer->goods.at(0).first)
                           .member("price", offer->price.at(0).second)
                           .member("limit", offer->limit)
                           .member("buyed", boughtOf(player, *offer)));
    player.send(MsgCode::CITYSTATE_SHOPLIST,
                JsonWriter().member("list", list).member("prestige", owned(player, PRESTIGE)));
}

// The client names the item that it wants, not an offer, so the first offer whose goods begin with
// that item is used. The answer tells how much the player has left of what he paid with.
void exchangeMaterial(Player& player, const Json& content)
{
    const ItemId wanted(content["itemUid"].toInt());
    for (const OfferRow* const offer : offersOf(player.config(), MATERIAL_EXCHANGE.number()))
        if (offer->goods.at(0).first == wanted) {
            buy(player, *offer, {.amount = content["amount"].toInt()});
            return player.send(MsgCode::MSG_COURAGEHAVE,
                               JsonWriter().member("count", owned(player, offer->price.at(0).first)));
        }
    throw Refusal{"MIRACLE_SHOP_NOT_FOUND"};
}

// The two shops with bargains and the exchange have no Shop hook; the requests listed here serve
// them.
const Feature feature({
    .name = "market",
    .requests = {{MsgCode::ALLSTORE_INIT, listShops},
                 {MsgCode::CITYSTATE_SHOPINIT, listShopsOfCityStates},
                 {MsgCode::CITYSTATE_SHOPLIST, showPrestigeShop},
                 {MsgCode::GOLD_SHOP_INIT, showDiscountShop},
                 {MsgCode::GOLD_SHOP_REFLASH, refreshDiscountShop},
                 {MsgCode::GOLDSHOP_BUY, sellInDiscountShop},
                 {MsgCode::CITYSTATE_BLACKLIST, showBlackMarket},
                 {MsgCode::CITYSTATE_BLACKSHOPRFALSH, refreshBlackMarket},
                 {MsgCode::CITYSTATE_BLACKSHOPBUY, sellInBlackMarket},
                 {MsgCode::MSG_COURAGEHAVE, exchangeMaterial}},
    .hooks = {Shop{NORMALSHOP_TYPE}, Shop{.id = ALLIANCESHOP_TYPE, .rebate = allianceRebate},
              Shop{PRESTIGE_SHOP_TYPE}, Shop{SEAWAR_SHOP}, Shop{HERO_FIGHTSHOP}, Shop{ZHONGQIU_SHOP_TYPE},
              Shop{HEROSOUL_SHOP_TYPE}, TipState{writeFreeRefresh}},
});

} // namespace
} // namespace realm
