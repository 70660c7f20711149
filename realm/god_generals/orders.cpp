// A friendly god-general offers a few troops of his soldiers each day, ready to march.
#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/deeds.hpp"
#include "realm/god_generals/friendship.hpp"
#include "realm/goods.hpp"
#include "rules/price.hpp"

namespace realm::gods {
namespace {

constexpr int OFFERS = 6, FOR_DIAMONDS = 2; // the last ones
constexpr int FREE_REFRESHES = 2;
constexpr std::int64_t FREE_ORDERS = 100; // + a `herotype`: the order's row while it is refreshed for nothing
constexpr std::int64_t TROOP = 10, MOST_TROOPS = 6;
constexpr std::int64_t DIAMOND_REBATE = 2; // against having them trained at once

// Today's. The offers follow from it and the dice.
struct Order
{
    int herotype = 0;
    int friendship = 0; // when the offers were drawn
    int refreshes = 0;
    std::int64_t bought = 0; // a bit for each offer
    bool isTold = false;     // what a client still shows after midnight is yesterday's

    [[nodiscard]] int freeRefreshes() const { return std::max(0, FREE_REFRESHES - refreshes); }
    [[nodiscard]] SoldierOrderId row() const
    {
        return SoldierOrderId(herotype + (freeRefreshes() > 0 ? FREE_ORDERS : 0));
    }
    [[nodiscard]] bool isBought(std::int64_t index) const { return (bought >> index & 1) != 0; }
};

struct Offer
{
    SoldierId soldier;
    std::int64_t count = 0;
    bool costsDiamonds = false;
    ItemAmounts price{};
};

Order orderNamedBy(const Player& player, const Json& content)
{
    const GodGeneralRow& god = friendOf(player, int(content["type"].toInt()));
    requireFortOf(player, god.herotype);
    if (god.level < player.config()[SoldierOrderId(god.herotype)].needherolevel)
        throw Refusal{"GOD_NO_FRIEND"};
    for (const DbRow& row : player.db().query(
             "SELECT friendship, refreshes, bought FROM god_order WHERE player = ? AND type = ? AND day = ?",
             player.id(), god.herotype, dayOf(player.now())))
        return {god.herotype, int(row.integer(0)), int(row.integer(1)), row.integer(2), true};
    return {god.herotype, god.level};
}

void keep(const Player& player, const Order& order)
{
    player.db().run("INSERT OR REPLACE INTO god_order VALUES (?, ?, ?, ?, ?, ?)", player.id(), order.herotype,
                    dayOf(player.now()), order.friendship, order.refreshes, order.bought);
}

// Each level of friendship from the second on brings better soldiers into the draw.
Offer offerOf(const Player& player, const Order& order, int index)
{
    const std::uint64_t luck =
        player.world().dice(concat("god order ", order.herotype, ' ', order.refreshes, ' ', index),
                            player.id(), dayOf(player.now()));
    const std::vector<const MiracleRecruitRow*> levels = recruitsOf(player.config(), order.herotype);
    const std::size_t open = std::clamp(std::size_t(order.friendship - 1), std::size_t(1), levels.size());
    const SoldierRow& soldier = player.config()[levels[luck % open]->soldier()];
    Offer offer{soldier.id, TROOP * (1 + std::int64_t(luck / open % MOST_TROOPS)),
                index >= OFFERS - FOR_DIAMONDS};
    const Stock cost = soldier.cost * offer.count;
    offer.price = asItems(cost);
    if (offer.costsDiamonds) {
        const GemRequest atOnce{WorkKind::Training, cost, soldier.traintime * offer.count};
        offer.price = {{DIAMOND_GET, 1 + getGemCost(player.config(), atOnce, {}) / DIAMOND_REBATE}};
    }
    return offer;
}

void tellOrder(const Player& player, const Order& order)
{
    keep(player, order);
    std::vector<JsonWriter> list;
    for (int index = 0; index < OFFERS; ++index) {
        const Offer offer = offerOf(player, order, index);
        JsonWriter& entry = list.emplace_back();
        entry.member("id", offer.soldier).member("nm", offer.count).member("tp", offer.costsDiamonds ? 2 : 1);
        entry.member("nd", asPairs(offer.price)).member("hs", int(order.isBought(index)));
    }
    player.send(MsgCode::WORLD_FORT_RECURIT_SOLDIER, JsonWriter()
                                                         .member("id", order.row())
                                                         .member("cn", order.freeRefreshes())
                                                         .member("cd", untilTomorrow(player).count())
                                                         .member("list", list));
}

void showGods(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    bool holdsAny = false;
    for (int type = 1; type <= GOD_GENERAL_TYPES; ++type) {
        const GodGeneralRow& god = friendOf(player, type);
        const bool holds = holdsFortOf(player, type);
        holdsAny = holdsAny || holds;
        // The others show what their friendship would bring.
        if (holds || god.level < player.config()[SoldierOrderId(type)].needherolevel)
            list.push_back(JsonWriter().member("id", god.id).member("sd", type));
    }
    if (!holdsAny)
        throw Refusal{"NO_FAL_HERO"};
    player.send(MsgCode::WORLF_FORT_HERO_SOLDIER, JsonWriter().member("list", list));
}

void showOrder(Player& player, const Json& content)
{
    tellOrder(player, orderNamedBy(player, content));
}

void refresh(Player& player, const Json& content)
{
    const Order order = orderNamedBy(player, content);
    payDiamonds(player, player.config()[order.row()].refreshcost);
    tellOrder(player, {order.herotype, friendOf(player, order.herotype).level, order.refreshes + 1});
}

void buy(Player& player, const Json& content)
{
    Order order = orderNamedBy(player, content);
    const std::int64_t index = content["index"].toInt(-1);
    if (!order.isTold || index < 0 || index >= OFFERS || order.isBought(index))
        throw Refusal{"GOD_ORDER_TAKEN"};
    const Offer offer = offerOf(player, order, int(index));
    take(player, offer.price, Process::Spent);
    army::enlist(player, {{offer.soldier, offer.count}});
    order.bought |= std::int64_t(1) << index;
    keep(player, order);
    player.send(MsgCode::WORLD_FORT_SOLDIER_BUY,
                JsonWriter().member("dx", index).member("tm", order.freeRefreshes()));
}

const Feature feature({
    .name = "god orders",
    .tables = {"CREATE TABLE god_order (player INTEGER, type INTEGER, day INTEGER, friendship INTEGER,"
               " refreshes INTEGER, bought INTEGER, PRIMARY KEY (player, type))"},
    .requests = {{MsgCode::WORLF_FORT_HERO_SOLDIER, showGods},
                 {MsgCode::WORLD_FORT_RECURIT_SOLDIER, showOrder},
                 {MsgCode::WORLD_FORT_SOLDIER_UPDATA, refresh},
                 {MsgCode::WORLD_FORT_SOLDIER_BUY, buy}},
});

} // namespace
} // namespace realm::gods
