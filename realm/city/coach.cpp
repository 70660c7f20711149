#include "realm/city/coach.hpp"

#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/properties.hpp"
#include "rules/land.hpp"

#include <algorithm>

namespace realm {
namespace {

using Loads = std::map<ItemId, double>;

Loads hourlyOf(const Player& player)
{
    return hourlyYield(propertiesOf(player));
}

// What lies there already stays, also beyond the capacity.
Loads waitingOf(const Player& player)
{
    const auto capacity = double(highestOf(player, BUILDING_TYPE_COACH).capacity);
    Loads hourly = hourlyOf(player), waiting;
    for (const DbRow& row :
         player.db().query("SELECT item, amount, since FROM coach WHERE player = ?", player.id())) {
        const ItemId item(row.integer(0));
        const Seconds grown = player.now() - Millis(row.integer(2));
        waiting[item] =
            std::max(row.number(1), std::min(row.number(1) + hourly[item] * (grown / 1h), capacity));
    }
    return waiting;
}

void keepLoads(const Player& player, Loads loads)
{
    for (const Resource& resource : RESOURCES)
        player.db().run("INSERT OR REPLACE INTO coach VALUES (?, ?, ?, ?)", player.id(),
                        resource.item.number(), loads[resource.item], player.now().count());
}

// Lands change hands within changeProperties.
void bank(const Player& player)
{
    keepLoads(player, waitingOf(player));
}

std::vector<JsonWriter> describe(const Loads& loads)
{
    std::vector<JsonWriter> list;
    for (const auto& [item, amount] : loads)
        if (amount >= 1)
            list.push_back(JsonWriter().member("itemId", item).member("num", std::int64_t(amount)));
    return list;
}

Loads waitingAt(const Player& player, PlotId plot)
{
    if (buildingAt(player, plot).row->type != BUILDING_TYPE_COACH)
        throw Refusal{"BUILDING_NOT_MATCH"};
    return waitingOf(player);
}

void collect(Player& player, const Json& content)
{
    Loads loads = waitingAt(player, PlotId(content["index"].toInt()));
    const std::vector<JsonWriter> list = describe(loads);
    ItemAmounts goods;
    for (auto& [item, amount] : loads)
        if (const auto whole = std::int64_t(amount); whole > 0) {
            goods.emplace_back(item, whole);
            amount -= double(whole);
        }
    keepLoads(player, loads);
    give(player, goods, Process::Carted);
    player.send(MsgCode::GET_NEWCOACHRES, JsonWriter().member("list", list));
}

void tellWaiting(Player& player, const Json& content)
{
    const PlotId plot(content["bindex"].toInt());
    player.send(MsgCode::NEWCOACHRES_INFO,
                JsonWriter().member("bindex", plot).member("list", describe(waitingAt(player, plot))));
}

const Feature feature({
    .name = "coach",
    .tables = {"CREATE TABLE coach (player INTEGER, item INTEGER, amount REAL, since INTEGER,"
               " PRIMARY KEY (player, item)) WITHOUT ROWID"},
    .requests = {{MsgCode::GET_NEWCOACHRES, collect}, {MsgCode::NEWCOACHRES_INFO, tellWaiting}},
    .hooks = {GrowsByProperties{.bank = bank, .tell = [](const Player&) {}}},
    .found = [](Player& player) { keepLoads(player, {}); },
});

} // namespace

std::vector<JsonWriter> describeCoachYield(const Player& player)
{
    return describe(hourlyOf(player));
}

} // namespace realm
