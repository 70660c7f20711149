#include "realm/city/builders.hpp"

#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/city/harvest.hpp"
#include "realm/city/prices.hpp"
#include "realm/city/work.hpp"
#include "realm/city/workers.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "realm/setups.hpp"
#include "rules/needs.hpp"
#include "rules/wonders.hpp"
#include "rules/work.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr int FIRST = 1, SECOND = 2;
constexpr Millis FOR_EVER{-1}; // the time of the first queue, as clients know it
constexpr std::string_view HIRE_ENDS = "hire ends";

struct Queue
{
    int number = 0;
    int builders = 0;
    Millis hiredUntil{0};
    PlotId plot{}; // where it works

    [[nodiscard]] const BuildingQueueRow& row(const Config& config) const
    {
        return config[BuildingQueueId(number)];
    }
};

std::vector<Queue> queuesOf(const Player& player)
{
    std::vector<Queue> queues;
    for (const DbRow& row : player.db().query(
             "SELECT number, builders, hired_until, plot FROM build_queue WHERE player = ? ORDER BY number",
             player.id()))
        queues.push_back({.number = int(row.integer(0)),
                          .builders = int(row.integer(1)),
                          .hiredUntil = Millis(row.integer(2)),
                          .plot = PlotId(row.integer(3))});
    return queues;
}

void keep(const Player& player, const Queue& queue)
{
    player.db().run("INSERT OR REPLACE INTO build_queue VALUES (?, ?, ?, ?, ?)", player.id(), queue.number,
                    queue.builders, queue.hiredUntil.count(), queue.plot.number());
}

Queue queueNumbered(const Player& player, std::int64_t number)
{
    for (const Queue& queue : queuesOf(player))
        if (queue.number == number)
            return queue;
    throw Refusal{"NO_LINE_FREE"};
}

// They finish what they are at, also when their hire runs out meanwhile.
Millis timeLeft(const Player& player, const Queue& queue)
{
    if (queue.number == FIRST)
        return FOR_EVER;
    if (queue.hiredUntil > player.now())
        return queue.hiredUntil - player.now();
    const auto work = queue.plot ? workAt(player, queue.plot) : std::nullopt;
    return work ? work->left(player.now()) : Millis(0);
}

bool isHired(const Player& player, const Queue& queue)
{
    return timeLeft(player, queue) != Millis(0);
}

JsonWriter describe(const Player& player, const Queue& queue)
{
    return JsonWriter()
        .member("id", queue.number)
        .member("defId", queue.number)
        .member("curFamer", queue.builders)
        .member("time", timeLeft(player, queue).count())
        .member("buildId", queue.plot.number());
}

std::vector<JsonWriter> describeQueues(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const Queue& queue : queuesOf(player))
        list.push_back(describe(player, queue));
    return list;
}

Millis buildTime(const Player& player, const BuildingRow& target, const Queue& queue)
{
    return std::chrono::duration_cast<Millis>(
        getCurFarmerBuildCostTime(target, queue.row(player.config()), queue.builders, propertiesOf(player)));
}

std::int64_t priceAtOnce(const Player& player, const BuildingRow& target)
{
    Millis byCrew = target.time;
    for (const Queue& queue : queuesOf(player))
        if (!queue.plot && isHired(player, queue))
            byCrew = std::min(byCrew, buildTime(player, target, queue));
    return getGemCost(player.config(), target, byCrew, stockOf(player), propertiesOf(player));
}

// The queue that the player asked for, if it is free, or the other one.
Queue freeQueue(const Player& player, const BuildingRow& target, std::int64_t preferred)
{
    std::vector<Queue> queues = queuesOf(player);
    std::stable_partition(queues.begin(), queues.end(),
                          [&](const Queue& queue) { return queue.number == preferred; });
    const char* reason = "BUILD_LINE_BUYSY";
    for (const Queue& queue : queues) {
        if (queue.plot || !isHired(player, queue))
            continue;
        if (queue.number == FIRST || buildTime(player, target, queue) <= timeLeft(player, queue))
            return queue;
        reason = "NOT_ENOUGH_TIME"; // the builders would leave before they are done
    }
    throw Refusal{reason};
}

// The row of what is being built at a plot.
const BuildingRow& targetOf(const Player& player, const Work& work)
{
    return player.config()[BuildingId(work.subject)];
}

int countOf(const Player& player, const std::vector<Building>& city, std::string_view type)
{
    int count = 0;
    for (const Building& building : city)
        count += building.row->type == type;
    for (const Work& work : workOf(player))
        count += work.kind == WorkKind::Building && targetOf(player, work).type == type &&
                 !findBuildingAt(player, work.plot);
    return count;
}

// When their hire ends, or the job that has outlasted it. Those beyond the ones who came along go back to the
// city's workers.
void endHire(Player& player, std::int64_t number)
{
    if (Queue queue = queueNumbered(player, number); !isHired(player, queue)) {
        queue.builders = queue.row(player.config()).initMinFamer;
        keep(player, queue);
    }
    tellQueues(player);
    tellCity(player); // clients count a hired crew's people by its queue
}

void release(const Player& player, PlotId plot)
{
    player.db().run("UPDATE build_queue SET plot = 0 WHERE player = ? AND plot = ?", player.id(),
                    plot.number());
}

bool converts(const Player& player, PlotId plot, const BuildingRow& target)
{
    const auto standing = findBuildingAt(player, plot);
    return standing && isConversion(*standing->row, target);
}

void complete(const Player& player, PlotId plot, const BuildingRow& target)
{
    if (!converts(player, plot, target))
        did(player, "dailyBuilding", 1, target.id.number());
    raise(player, plot, target);
}

void finishBuilding(Player& player, const Work& work)
{
    release(player, work.plot);
    complete(player, work.plot, targetOf(player, work));
    endHire(player, SECOND);
}

void abandonBuilding(Player& player, const Work& work)
{
    release(player, work.plot);
    const BuildingRow& target = targetOf(player, work);
    const Stock paid =
        converts(player, work.plot, target) ? asConversion(player.config(), target).cost : target.cost;
    refundCalledOff(player, asItems(paid));
    endHire(player, SECOND);
}

// Begins what is asked for, or finishes it at once for diamonds, which also stand in for missing resources.
void build(Player& player, PlotId plot, const BuildingRow& target, MsgCode answer, const Json& content)
{
    const bool atOnce = content["quick"].toBool();
    if (!areNeedsMet(player.config(), rowsOf(buildingsOf(player)), target))
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    if (workAt(player, plot))
        throw Refusal{"BUILDING_PRODUCTION_BUSY"};
    JsonWriter reply;
    reply.member("index", plot.number()).member("defId", target.id.number());
    if (atOnce) {
        payAtOnce(player, asItems(target.cost), priceAtOnce(player, target));
        player.send(answer, reply.member("countdown", 0).member("quick", true));
        complete(player, plot, target);
        return;
    }
    Queue queue = freeQueue(player, target, content["isFirst"].toInt(FIRST));
    pay(player, target.cost);
    const Millis time = buildTime(player, target, queue);
    beginWork(player, {.plot = plot,
                       .kind = WorkKind::Building,
                       .subject = target.id.number(),
                       .ends = player.now() + time});
    queue.plot = plot;
    keep(player, queue);
    player.send(answer, reply.member("countdown", time.count()).member("line", describe(player, queue)));
}

void buildNew(Player& player, const Json& content)
{
    const Config& config = player.config();
    const BuildingShopRow* offer = config.find(BuildingShopId(content["shopId"].toInt()));
    if (!offer || offer->countryId != countryOf(player))
        throw Refusal{"COUNTRY_NOT_MACTH"};
    const BuildingRow& target = config[offer->buildingId];
    const PlotId plot(content["index"].toInt());
    if (!isPlotFor(player, plot, target))
        throw Refusal{"BUILDING_NOT_MATCH"};
    if (findBuildingAt(player, plot) || workAt(player, plot))
        throw Refusal{"REPEAT_BUILD_INDEX"};
    const std::vector<Building> city = buildingsOf(player);
    if (!isUnlocked(config, rowsOf(city), target))
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    if (countOf(player, city, target.type) >= allowedBuildings(centreOf(player), target.type))
        throw Refusal{"BUILD_THAN_MAX"};
    build(player, plot, target, MsgCode::CITY_BUILDING_STRUCT, content);
}

void upgrade(Player& player, const Json& content)
{
    const Building building = buildingAt(player, PlotId(content["index"].toInt()));
    const BuildingRow* target = player.config().find(building.row->nextlvid);
    if (!target)
        throw Refusal{"BUILD_NOT_NEXT_LV"};
    build(player, building.plot, *target, MsgCode::CITY_BUILDING_UPLEVEL, content);
}

void changeWonder(Player& player, const Json& content)
{
    const Building wonder = buildingAt(player, PlotId(content["index"].toInt()));
    const BuildingRow* target = player.config().find(BuildingId(content["defid"].toInt()));
    if (!target || !isConversion(*wonder.row, *target))
        throw Refusal{"BUILDING_NOT_MATCH"};
    build(player, wonder.plot, asConversion(player.config(), *target), MsgCode::WONDER_CHANGE, content);
}

void staff(const Player& player, Queue queue, int builders)
{
    const Staff before = staffOf(queue.row(player.config()), queue.builders);
    queue.builders = builders;
    keep(player, queue);
    JsonWriter reply;
    if (const auto work = queue.plot ? workAt(player, queue.plot) : std::nullopt)
        reply.member("index", queue.plot)
            .member("countdown", retime(player, *work, before, builders).left(player.now()).count());
    reply.member("line", describe(player, queue)).member("addFarmer", builders - before.count);
    player.send(MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER, reply);
}

void assignBuilders(Player& player, const Json& content)
{
    const Queue queue = queueNumbered(player, content["lineId"].toInt());
    if (!isHired(player, queue))
        throw Refusal{"NO_TIME_SECOND_LINE"};
    const Staff before = staffOf(queue.row(player.config()), queue.builders);
    staff(player, queue, requireStaff(player, before, content["famer"].toInt()));
    tellCity(player);
}

void setUpBuilders(Player& player, Words& words)
{
    const Queue queue = queueNumbered(player, FIRST);
    const Staff before = staffOf(queue.row(player.config()), queue.builders);
    staff(player, queue, requireStaff(player, before, words.number()));
    tellCity(player);
}

// Hiring again while their hire runs adds to it.
void hire(const Player& player, Queue queue, Millis duration)
{
    if (queue.plot && queue.hiredUntil <= player.now()) // what they are at, they finish for nothing
        throw Refusal{"BUILD_LINE_BUYSY"};
    queue.hiredUntil = std::max(queue.hiredUntil, player.now()) + duration;
    keep(player, queue);
    player.setTimer(HIRE_ENDS, SECOND, queue.hiredUntil);
    player.send(MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, describe(player, queue));
    tellCity(player);
}

void hireSecondQueue(Player& player, const Json& content)
{
    const Queue queue = queueNumbered(player, content["lineId"].toInt());
    const Config& config = player.config();
    const double item = constantFor(config, ConstKey::CK_BUILDING_QUEUE_ITEMS, queue.number);
    const double price = constantFor(config, ConstKey::CK_SECOND_BUILDING_QUEUE_COST, item);
    const std::chrono::seconds duration{std::int64_t(config[ItemId(std::int64_t(item))].useEffect)};
    if (queue.number != SECOND || price <= 0 || duration == 0s)
        throw Refusal{"NOT_HAVE_SECOND_LINE"};
    payDiamonds(player, std::int64_t(price));
    hire(player, queue, duration);
}

void hireWithItems(Player& player, const ItemRow& item, std::int64_t count)
{
    hire(player, queueNumbered(player, SECOND), std::chrono::seconds(std::int64_t(item.useEffect) * count));
}

void foundQueues(Player& player)
{
    for (const int number : {FIRST, SECOND})
        keep(player, {.number = number, .builders = player.config()[BuildingQueueId(number)].initMinFamer});
}

const Feature feature({
    .name = "builders",
    .tables = {"CREATE TABLE IF NOT EXISTS build_queue (player INTEGER, number INTEGER, builders INTEGER,"
               " hired_until INTEGER, plot INTEGER, PRIMARY KEY (player, number)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_BUILDING_STRUCT, buildNew},
                 {MsgCode::CITY_BUILDING_UPLEVEL, upgrade},
                 {MsgCode::WONDER_CHANGE, changeWonder},
                 {MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER, assignBuilders},
                 {MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, hireSecondQueue}},
    .timers = {{HIRE_ENDS, endHire}},
    .hooks = {ItemEffect{ITEM_USE_TYPE_ACTIVELINE, hireWithItems},
              WorkRules{WorkKind::Building, finishBuilding, abandonBuilding},
              Setup{"builders", "COUNT", "the first queue has so many builders", setUpBuilders}},
    .found = foundQueues,
});

} // namespace

// Plots are numbered from 1 on each kind of ground, and there are as many as the highest town centre allows.
bool isPlotFor(const Player& player, PlotId plot, const BuildingRow& building)
{
    int most = 1;
    for (const BuildingRow& row : player.config().all<BuildingRow>())
        if (row.type == BUILDING_TYPE_CENTER && row.countryId == building.countryId)
            most = std::max(most, allowedBuildings(row, building.type));
    const std::int64_t number = plot.number() - building.iconWeight * std::int64_t(1000);
    return number >= 1 && number <= most;
}

void raise(const Player& player, PlotId plot, const BuildingRow& target)
{
    Building building = findBuildingAt(player, plot).value_or(Building{.plot = plot});
    const bool isNew = building.row == nullptr;
    const MsgCode finished = isNew                                 ? MsgCode::CITY_BUILDING_STRUCT_FINISH
                             : isConversion(*building.row, target) ? MsgCode::WONDER_CHANGE_FINISH
                                                                   : MsgCode::CITY_BUILDING_UPLEVEL_FINISH;
    if (!isNew)
        bankHarvest(player, building);
    const Workers before = workersOf(player);
    const bool worked = !isNew && !building.staff().tooFew();
    building.row = &target;
    building.workers = std::min(building.workers, target.inmaxfarmer);
    if (worked) // Where the new level takes another pair of hands, an idle one comes along.
        building.workers =
            std::max(building.workers, std::min(target.infarmer, building.workers + before.idle()));
    keep(player, building);
    if (isNew)
        bankHarvest(player, building);
    player.send(finished, JsonWriter()
                              .member("index", plot.number())
                              .member("defId", target.id.number())
                              .member("farmer", building.workers)
                              .member("addFarmer", workersOf(player).owned - before.owned));
    tellCity(player);
}

void tellQueues(const Player& player)
{
    player.send(MsgCode::UPDATE_BUILDING_QUEUE, JsonWriter().member("list", describeQueues(player)));
}

void tellJobs(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const Work& work : workOf(player))
        if (work.kind == WorkKind::Building)
            list.push_back(JsonWriter()
                               .member("index", work.plot.number())
                               .member("defId", work.subject)
                               .member("countdown", work.left(player.now()).count()));
    player.send(MsgCode::CITY_BUILDING_DATE_LINE,
                JsonWriter().member("lines", describeQueues(player)).member("list", list));
}

int hiredBuilders(const Player& player)
{
    int builders = 0;
    for (const Queue& queue : queuesOf(player))
        builders += queue.builders - (queue.number == SECOND ? queue.row(player.config()).initMinFamer : 0);
    return builders;
}

int buildersAt(const Player& player, PlotId plot)
{
    const std::vector<Queue> queues = queuesOf(player);
    const auto queue = std::ranges::find(queues, plot, &Queue::plot);
    return queue == queues.end() ? 0 : queue->builders;
}

int recallBuilders(const Player& player, int wanted)
{
    int recalled = 0;
    for (const Queue& queue : queuesOf(player)) {
        const int spare =
            std::min(wanted - recalled, queue.builders - queue.row(player.config()).initMinFamer);
        if (spare > 0) {
            staff(player, queue, queue.builders - spare);
            recalled += spare;
        }
    }
    return recalled;
}

} // namespace realm
