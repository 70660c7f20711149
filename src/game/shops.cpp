#include "game/shops.hpp"

#include "data/config/currencies.hpp"
#include "data/config/items.hpp"
#include "data/number_text.hpp"
#include "data/player/coins.hpp"
#include "data/texts.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"
#include "net/msg/shops.hpp"

#include <algorithm>
#include <limits>

namespace {

template<std::int64_t CoinsPart::*coin>
std::int64_t coins()
{
    return session().user.get<CoinsPart>().*coin;
}

constexpr Currency DIAMONDS{DIAMOND_GET, [] { return session().user.wealth.diamond; }};
constexpr Currency PRESTIGE_POINTS{PRESTIGE, [] { return session().user.lord.prestige; }};
constexpr Currency CONTRIBUTIONS{CONTRIBUTION, coins<&CoinsPart::gongxian>};
constexpr Currency SILVER_COINS{SILVER_COIN, coins<&CoinsPart::silverCoin>};
constexpr Currency SACRED_EMBLEMS{SACRED_EMBLEM, coins<&CoinsPart::sacredEmblem>};
constexpr Currency MOON_CAKES{MOON_CAKE, coins<&CoinsPart::moonCake>};
constexpr Currency HERO_SOULS{HERO_SOUL, coins<&CoinsPart::heroSoul>};
constexpr Currency POINTS{ItemId(), coins<&CoinsPart::drawCardIntegrall>};

struct Shop
{
    ShopId id;
    ShopTerms terms;
};
constexpr Shop SHOPS[]{
    {GETMORESHOP_TYPE, {.currency = DIAMONDS, .usesAtOnce = true, .mostAtOnce = 100}},
    {VIPSHOP_TYPE, {.currency = DIAMONDS, .usesAtOnce = true, .keepsLimit = true}},
    {POWERSHOP_TYPE, {.currency = DIAMONDS, .usesAtOnce = true}},
    {ALLIANCESHOP_TYPE, {.currency = CONTRIBUTIONS, .keepsLimit = true}},
    {ARMY_ADD_TYPE, {.currency = DIAMONDS, .usesAtOnce = true}},
    {FARMERSHOP_TYPE, {.currency = DIAMONDS, .usesAtOnce = true}},
    {NORMALSHOP_TYPE, {.currency = DIAMONDS}},
    {HERO_FIGHTSHOP, {.currency = SACRED_EMBLEMS, .keepsLimit = true}},
    {SEAWAR_SHOP, {.currency = SILVER_COINS}},
    {CITY_MOVESHOP, {.currency = DIAMONDS}},
    {VIP_NEWSHOP_TYPE, {.currency = DIAMONDS}},
    {ZHONGQIU_SHOP_TYPE, {.currency = MOON_CAKES, .keepsLimit = true}},
    {HEROSOUL_SHOP_TYPE, {.currency = HERO_SOULS}},
    {EXCHANGE_SHOP_TYPE, {.currency = POINTS}},
};
constexpr ShopTerms FOR_PRESTIGE{.currency = PRESTIGE_POINTS};

} // namespace

std::string Currency::icon() const
{
    return item ? getItemIcon(item) : "";
}

const ShopTerms& termsOf(ShopId shop)
{
    const auto found = std::ranges::find(SHOPS, shop, &Shop::id);
    return found == std::end(SHOPS) ? FOR_PRESTIGE : found->terms;
}

int mostToBuy(const ShopEntry& entry)
{
    const ShopTerms& terms = termsOf(entry.shop);
    std::int64_t most = entry.price > 0 ? terms.currency.balance() / entry.price : 0;
    if (terms.keepsLimit && entry.left)
        most = std::min<std::int64_t>(most, *entry.left);
    return int(std::clamp<std::int64_t>(most, 0, terms.mostAtOnce.value_or(std::numeric_limits<int>::max())));
}

Request purchaseOf(const ShopEntry& entry, int amount)
{
    const ShopTerms& terms = termsOf(entry.shop);
    return &terms == &FOR_PRESTIGE ? msg::shopBuyForPrestige(entry.shop, entry.uid, amount)
                                   : msg::shopBuy(entry.shop, entry.uid, amount, terms.usesAtOnce);
}

std::string rebateText(double rebate)
{
    return tr("FOLD", decimalText(texts().language() == "hans" ? rebate * 10 : (1 - rebate) * 100));
}
