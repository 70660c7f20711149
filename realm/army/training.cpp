// Soldiers and traps are ordered together and come one by one. The order is one piece of work, whose end
// workers and speed-ups move; how many are still to come follows from what is left of it.
#include "realm/army/training.hpp"

#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/city/prices.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/presence.hpp"
#include "rules/work.hpp"

#include <algorithm>

namespace realm::army {
namespace {

constexpr std::string_view TIMER = "recruit";
// Who come faster, come together; nobody watches those of an absent lord.
constexpr Millis SHORTEST_GAP = 500ms, GAP_WHILE_ABSENT = 10min;

struct Order
{
    std::int64_t ordered = 1;
    std::int64_t waiting = 0;
};

Order orderAt(const Player& player, PlotId plot)
{
    DbRows rows = player.db().query("SELECT ordered, waiting FROM training WHERE player = ? AND plot = ?",
                                    player.id(), plot.number());
    return rows.first() ? Order{rows.first()->integer(0), rows.first()->integer(1)} : Order();
}

void keep(const Player& player, PlotId plot, const Order& order)
{
    player.db().run("INSERT OR REPLACE INTO training VALUES (?, ?, ?, ?)", player.id(), plot.number(),
                    order.ordered, order.waiting);
}

bool isTraining(const Work& work)
{
    return work.kind == WorkKind::Training || work.kind == WorkKind::Traps;
}

// An order as clients count it: what is left is num × time − ptime.
struct Times
{
    std::int64_t num = 0;
    Millis time{0};
    Millis ptime{0};
};

Times timesOf(const Player& player, const Work& work)
{
    const Order order = orderAt(player, work.plot);
    const Millis each = std::max(1ms, (work.whole + Millis(order.ordered - 1)) / order.ordered);
    const Millis left = work.left(player.now());
    const std::int64_t num = std::min(order.waiting, std::max<std::int64_t>(1, (left + each - 1ms) / each));
    return {num, each, std::max(0ms, each * num - left)};
}

JsonWriter describeOrder(const Work& work, const Times& times)
{
    return JsonWriter()
        .member("buildIndex", work.plot)
        .member("defId", work.subject)
        .member("num", times.num)
        .member("time", times.time.count())
        .member("ptime", times.ptime.count());
}

// All but `times.num` leave the building.
void deliver(const Player& player, const Work& work, const Times& times)
{
    const Order order = orderAt(player, work.plot);
    if (order.waiting <= times.num)
        return;
    keep(player, work.plot, {order.ordered, times.num});
    recruit(player, SoldierId(work.subject), order.waiting - times.num);
    player.on(Link::Game).send(MsgCode::CITY_P_SOLDIER_FINISH, describeOrder(work, times));
}

// The last one comes with the end of the work.
void deliverWhoIsDue(const Player& player, const Work& work)
{
    const Times times = timesOf(player, work);
    deliver(player, work, times);
    if (work.halted || times.num <= 1)
        return player.stopTimer(TIMER, work.plot.number());
    const bool watched = isSignedIn(player);
    const Millis next = std::max(work.ends - times.time * (times.num - 1),
                                 player.now() + (watched ? SHORTEST_GAP : GAP_WHILE_ABSENT));
    player.setTimer(TIMER, work.plot.number(), next);
}

void nextUnit(Player& player, std::int64_t plot)
{
    if (const auto work = workAt(player, PlotId(plot)); work && isTraining(*work))
        deliverWhoIsDue(player, *work);
}

void forget(const Player& player, PlotId plot)
{
    player.db().run("DELETE FROM training WHERE player = ? AND plot = ?", player.id(), plot.number());
    player.stopTimer(TIMER, plot.number());
}

void finish(Player& player, const Work& work)
{
    deliver(player, work, {});
    forget(player, work.plot);
}

void callOff(Player& player, const Work& work)
{
    const std::int64_t untrained = timesOf(player, work).num;
    const SoldierId kind(work.subject);
    if (const std::int64_t done = orderAt(player, work.plot).waiting - untrained; done > 0)
        recruit(player, kind, done);
    forget(player, work.plot);
    refundCalledOff(player, priceOf(player.config()[kind], untrained));
}

// Workers or a speed-up have moved the end: some may be done by that, and the next comes at another time.
void followNewTimes(const Player& player, const Work& work, JsonWriter& entry)
{
    deliverWhoIsDue(player, work);
    const Times times = timesOf(player, work);
    entry.member("countdown", times.ptime.count())
        .member("time", times.time.count())
        .member("pnum", times.num);
}

// --- What a building offers ---

Building trainerAt(const Player& player, const Json& plot)
{
    const Building building = buildingAt(player, PlotId(plot.toInt()));
    const bool tooLow = building.row->type == BUILDING_TYPE_DOOR && building.row->level < TRAPS_FROM_LEVEL;
    if (building.row->show.empty() || tooLow)
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    return building;
}

// The time of one, for each kind that its level has opened.
std::map<SoldierId, Millis> offerOf(const Player& player, const Building& building)
{
    Properties properties = propertiesOf(player);
    const BuildingRow& row = *building.row;
    const auto faster = row.type == BUILDING_TYPE_DOOR ? PROPERTYVALUE_TRAPTIME : PROPERTYVALUE_TRAINTIME;
    properties = {{std::string(PROPERTYVALUE_TRAINTIME), propertyOf(properties, faster)}};
    std::map<SoldierId, Millis> offer;
    for (const auto& [kind, opens] : row.show)
        if (opens <= 0)
            offer[kind] =
                std::chrono::round<Millis>(getCostTime(building.workers, row.infarmer, row.inmaxfarmer,
                                                       player.config()[kind].traintime, properties));
    return offer;
}

std::int64_t largestOrder(const Player& player, const BuildingRow& building)
{
    if (building.type == BUILDING_TYPE_DOOR)
        return std::max<std::int64_t>(0, roomForTraps(player) - traps(player));
    return building.capacity + wholePart(propertyOf(propertiesOf(player), PROPERTYVALUE_TRAINNUMADD));
}

void showOffer(Player& player, const Json& content)
{
    const Building building = trainerAt(player, content["bid"]);
    std::vector<JsonWriter> list;
    for (const auto& [kind, time] : offerOf(player, building))
        list.push_back(JsonWriter().member("defid", kind).member("num", time.count()));
    const std::int64_t largest = largestOrder(player, *building.row);
    const bool isGate = building.row->type == BUILDING_TYPE_DOOR;
    player.send(MsgCode::CITY_P_SOLDIER_VIEW, JsonWriter()
                                                  .member("bindex", building.plot)
                                                  .member("tranum", largest)
                                                  .member("totalNum", isGate ? roomForTraps(player) : largest)
                                                  .member("list", list));
}

void train(Player& player, const Json& content)
{
    const Building building = trainerAt(player, content["bid"]);
    const SoldierRow& soldier = player.config()[SoldierId(content["sid"].toInt())];
    const std::int64_t count = content["num"].toInt();
    const auto offer = offerOf(player, building);
    if (!offer.contains(soldier.id))
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    if (count < 1 || count > largestOrder(player, *building.row))
        throw Refusal{"BUILDING_PRODUCTION_THAN_MAX"};
    if (workAt(player, building.plot))
        throw Refusal{"BUILDING_PRODUCTION_BUSY"};
    if (building.staff().tooFew())
        throw Refusal{"WORKER_NOT_ENOUGH"};
    const Millis each =
        unitTime(player.config(), building.row->type, offer.at(soldier.id), propertiesOf(player));
    if (content["quick"].toBool()) {
        payToTrainAtOnce(player, soldier, count, each);
        return recruit(player, soldier.id, count);
    }

    beginWork(player, {.plot = building.plot,
                       .kind = soldier.isTrap() ? WorkKind::Traps : WorkKind::Training,
                       .subject = soldier.id.number(),
                       .ends = player.now() + each * count});
    take(player, priceOf(soldier, count), Process::Spent);
    keep(player, building.plot, {count, count});
    const Work work = *workAt(player, building.plot);
    deliverWhoIsDue(player, work);
    player.send(MsgCode::CITY_P_SOLDIER, describeOrder(work, timesOf(player, work)));
}

void tellSoldiers(Player& player)
{
    std::vector<JsonWriter> orders;
    for (const Work& work : workOf(player))
        if (isTraining(work)) {
            deliverWhoIsDue(player, work);
            orders.push_back(describeOrder(work, timesOf(player, work)));
        }
    player.send(MsgCode::CITY_P_SOLDIER_INIT,
                JsonWriter().member("soldier", describe(everAt(player, Place::Home))).member("prod", orders));
}

const Feature training({
    .name = "training",
    .tables = {"CREATE TABLE training (player INTEGER, plot INTEGER, ordered INTEGER, waiting INTEGER,"
               " PRIMARY KEY (player, plot)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_P_SOLDIER_VIEW, showOffer}, {MsgCode::CITY_P_SOLDIER, train}},
    .timers = {{TIMER, nextUnit}},
    .hooks = {WorkRules{WorkKind::Training, finish, callOff, followNewTimes},
              WorkRules{WorkKind::Traps, finish, callOff, followNewTimes}},
    .tell = tellSoldiers,
});

} // namespace

ItemAmounts priceOf(const SoldierRow& soldier, std::int64_t count)
{
    ItemAmounts price = asItems(soldier.cost * count);
    if (soldier.specialId)
        price.emplace_back(soldier.specialId, soldier.specialCount * count);
    return price;
}

void payToTrainAtOnce(const Player& player, const SoldierRow& soldier, std::int64_t count, Millis each)
{
    const std::int64_t special = soldier.specialId ? owned(player, soldier.specialId) : 0;
    const GemRequest request = trainingAtOnce(player.config(), soldier, int(count), each, special);
    payAtOnce(player, priceOf(soldier, count), getGemCost(player.config(), request, stockOf(player)));
}

void recruit(const Player& player, SoldierId kind, std::int64_t count)
{
    if (!player.config()[kind].isTrap())
        did(player, "tradeArmy", count, kind.number());
    enlist(player, {{kind, count}});
}

} // namespace realm::army
