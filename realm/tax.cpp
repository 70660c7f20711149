// Taxes in kind: a few free collections a day, more for tribute items, and then for ever more diamonds.
#include "data/config/constants.hpp"
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "rules/price.hpp"

#include <cmath>

namespace realm {
namespace {

constexpr ConstKey CK_TAX_LEVEL{1801}, CK_TAX_FREE{1802}, CK_TAX_PAID{1803}, CK_TAX_YIELD{1804},
    CK_TAX_PRICE{1805}, CK_TAX_LUCK{1806}, CK_TAX_TRIBUTE{1807};

struct Taxes
{
    std::int64_t freeUsed = 0; // today
    std::int64_t paid = 0;
    std::int64_t tributes = 0; // free collections for items, which keep
};

std::int64_t setting(const Player& player, ConstKey key)
{
    return std::int64_t(constant(player.config(), key));
}

Taxes taxesOf(const Player& player)
{
    DbRows rows =
        player.db().query("SELECT day, free_used, paid, tributes FROM tax WHERE player = ?", player.id());
    const DbRow* const row = rows.first();
    if (!row)
        return {};
    if (row->integer(0) != dayOf(player.now()))
        return {.tributes = row->integer(3)};
    return {row->integer(1), row->integer(2), row->integer(3)};
}

void keep(const Player& player, const Taxes& taxes)
{
    player.db().run("INSERT OR REPLACE INTO tax VALUES (?, ?, ?, ?, ?)", player.id(), dayOf(player.now()),
                    taxes.freeUsed, taxes.paid, taxes.tributes);
}

// A quest opens them early; a town centre of some size has them anyway.
bool isOpen(const Player& player)
{
    return hasEarned(player, OpenButtonID_Tax) || centreLevel(player) >= setting(player, CK_TAX_LEVEL);
}

void requireOpen(const Player& player)
{
    if (!isOpen(player))
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
}

// Each level of the town centre adds as many shares as its number.
std::int64_t yieldOf(const Player& player, const Resource& resource)
{
    const int level = centreLevel(player);
    const double share = constantFor(player.config(), CK_TAX_YIELD, double(resource.item.number()));
    return std::int64_t(share) * level * (level + 1) / 2;
}

std::int64_t priceOf(const Player& player, const Resource& resource)
{
    Stock yield;
    yield.*resource.amount = yieldOf(player, resource);
    const auto [first, rise] = player.config().all<ConstRow>().find(CK_TAX_PRICE)->param.at(0);
    const auto worth = double(getGemCost(player.config(), {.needed = yield}, {}));
    return std::int64_t(std::ceil(worth * (first + rise * double(taxesOf(player).paid))));
}

std::int64_t drawMultiplier(const Player& player)
{
    double roll = player.world().random(100);
    for (const auto& [times, percent] : player.config().all<ConstRow>().find(CK_TAX_LUCK)->param)
        if ((roll -= percent) < 0)
            return std::int64_t(times);
    return 1;
}

void tellTaxes(Player& player, const Json&)
{
    requireOpen(player);
    const Taxes taxes = taxesOf(player);
    std::vector<JsonWriter> info;
    for (const Resource& resource : RESOURCES)
        info.push_back(JsonWriter()
                           .member("itemId", resource.item)
                           .member("num", yieldOf(player, resource))
                           .member("useGem", priceOf(player, resource)));
    player.send(MsgCode::CITY_TAX_INFO,
                JsonWriter()
                    .member("defId", setting(player, CK_TAX_TRIBUTE))
                    .member("freeCount", setting(player, CK_TAX_FREE) - taxes.freeUsed + taxes.tributes)
                    .member("info", info));
}

// A free collection goes first, also where the client thinks that there is none: a new day may have begun.
void charge(const Player& player, const Resource& resource, bool mayCost)
{
    Taxes taxes = taxesOf(player);
    if (taxes.freeUsed < setting(player, CK_TAX_FREE)) {
        ++taxes.freeUsed;
    } else if (taxes.tributes > 0) {
        --taxes.tributes;
    } else {
        if (!mayCost)
            throw Refusal{"TAX_COUNT_TIME"};
        if (taxes.paid++ >= setting(player, CK_TAX_PAID))
            throw Refusal{"TAX_PAY_COUNT_LIMIT"};
        payDiamonds(player, priceOf(player, resource));
    }
    keep(player, taxes);
}

void collect(Player& player, const Json& content)
{
    requireOpen(player);
    const Resource* const resource = findResource(&Resource::item, ItemId(content["itemId"].toInt()));
    if (!resource)
        throw Refusal{"ITEM_NOT_MATCH"};
    charge(player, *resource, content["useGem"].toBool());
    const std::int64_t crit = drawMultiplier(player);
    const std::int64_t gain = yieldOf(player, *resource) * crit;
    give(player, {{resource->item, gain}}, Process::Taxed);
    did(player, "taxation");
    player.send(MsgCode::CITY_TAX_GET,
                JsonWriter().member("itemId", resource->item).member("num", gain).member("crit", crit));
    tellTaxes(player, content);
}

void handInTribute(Player& player, const Json& content)
{
    take(player, {{ItemId(setting(player, CK_TAX_TRIBUTE)), 1}}, Process::ItemUsed);
    Taxes taxes = taxesOf(player);
    ++taxes.tributes;
    keep(player, taxes);
    tellTaxes(player, content);
}

const Feature feature({
    .name = "tax",
    .tables = {"CREATE TABLE tax (player INTEGER PRIMARY KEY, day INTEGER, free_used INTEGER, paid INTEGER,"
               " tributes INTEGER)"},
    .requests = {{MsgCode::CITY_TAX_INFO, tellTaxes},
                 {MsgCode::CITY_TAX_GET, collect},
                 {MsgCode::NEWCOACH_FREEINFO, handInTribute}},
    .hooks = {Opens{OpenButtonID_Tax, isOpen}},
});

} // namespace
} // namespace realm
