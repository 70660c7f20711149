#include "realm/city/workers.hpp"

#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/city/builders.hpp"
#include "realm/city/harvest.hpp"
#include "realm/city/resource_points.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/setups.hpp"
#include "realm/shops.hpp"
#include "rules/ocean.hpp"
#include "rules/research.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr int FIRST_WORKERS = 10;      // who live in the town centre
constexpr int WORKERS_OF_SETTLERS = 5; // whom each such item brings
constexpr std::string_view ALLOTTED = "farmerAllot";

// Changes of buildings' workers, with all that depends on them. Clients hear of them in one message.
class Allotment
{
public:
    explicit Allotment(const Player& player) : player_(player) {}

    void staff(Building building, int workers)
    {
        const Staff before = building.staff();
        bankHarvest(player_, building);
        building.workers = workers;
        keep(player_, building);
        list_.push_back(retimeWork(building, before).member("addFarmer", workers - before.count));
        retimeResearchElsewhere(building, before);
    }

    void tell() const
    {
        player_.send(MsgCode::CITY_BUILDING_FARMERCHANGE, JsonWriter().member("list", list_));
    }
    void tellIfAny() const
    {
        if (!list_.empty())
            tell();
    }

private:
    [[nodiscard]] JsonWriter retimeWork(const Building& building, const Staff& before) const
    {
        const auto work = workAt(player_, building.plot);
        if (!work || work->kind == WorkKind::Building)
            return JsonWriter()
                .member("index", building.plot)
                .member("build", 0)
                .member("farmer", building.workers);
        // Few mend a ship as fast as many; only without any does it stand still.
        const Staff counted = work->kind == SHIP_REPAIR ? building.staff() : before;
        return describeTimes(player_, retime(player_, *work, counted, building.workers));
    }

    // Scholars also do what has begun in another building of their school. There it never stands still:
    // clients look for workers where the work is.
    void retimeResearchElsewhere(const Building& school, const Staff& before)
    {
        const int workers = std::max(school.workers, before.fewest);
        for (const Work& work : workOf(player_))
            if (work.kind == WorkKind::Research && work.plot != school.plot &&
                schoolOf(buildingAt(player_, work.plot).row->type) == school.row->type)
                list_.push_back(describeTimes(player_, retime(player_, work, before, workers)));
    }

    const Player& player_;
    std::vector<JsonWriter> list_;
};

void changeWorkers(Player& player, const Json& content)
{
    Allotment allotment(player);
    for (const Json change : content["blist"]) {
        const Building building = buildingAt(player, PlotId(change["bid"].toInt()));
        allotment.staff(building, requireStaff(player, building.staff(), change["num"].toInt()));
    }
    did(player, ALLOTTED);
    allotment.tell();
    tellCity(player);
}

// Buildings that do nothing just now come first.
std::vector<Building> byDispensability(const Player& player)
{
    std::vector<Building> buildings = buildingsOf(player);
    std::ranges::stable_partition(buildings, [&](const Building& building) {
        return building.row->out1 == 0 && !workAt(player, building.plot);
    });
    return buildings;
}

// "farmerAllot:TYPE|COUNT": also who was sent before the task asked for it. Without a type: times in all.
Progress measureWorkers(const Player& player, const Goal& goal)
{
    std::int64_t count = goal.word(0).empty() ? tally(player, ALLOTTED) : 0;
    for (const Building& building : buildingsOf(player))
        if (building.row->type == goal.word(0))
            count += building.workers;
    return {count, goal.number(1, 1)};
}

void setUpStaff(Player& player, Words& words)
{
    const std::string_view type = words.word();
    const std::int64_t workers = words.number();
    Allotment allotment(player);
    for (const Building& building : buildingsOf(player))
        if (building.row->type == type) {
            // Other than a player, it may leave too few.
            const Staff before{.count = building.workers, .most = building.row->inmaxfarmer};
            allotment.staff(building, requireStaff(player, before, workers));
        }
    allotment.tellIfAny();
    tellCity(player);
}

const Feature workers({
    .name = "workers",
    .requests = {{MsgCode::CITY_BUILDING_FARMERCHANGE, changeWorkers}},
    .hooks = {Measure{ALLOTTED, measureWorkers}, Shop{FARMERSHOP_TYPE},
              Purse{.item = SETTLERS,
                    .tell = [](const Player& player, const ItemAmounts&, Process) { tellCity(player); }},
              Setup{"staff", "TYPE COUNT", "each building of that type has so many workers, also too few",
                    setUpStaff}},
});

} // namespace

Workers workersOf(const Player& player)
{
    const int hired = int(propertyOf(propertiesOf(player), PROPERTYVALUE_FARMERADD));
    const int settled = WORKERS_OF_SETTLERS * int(owned(player, SETTLERS));
    Workers all{.owned = FIRST_WORKERS + settled + hired, .busy = hiredBuilders(player) + gatherers(player)};
    for (const Building& building : buildingsOf(player)) {
        all.busy += building.workers;
        if (building.row->type == BUILDING_TYPE_HOUSE)
            all.owned += int(building.row->capacity);
    }
    return all;
}

void requireIdle(const Player& player, int more)
{
    if (more > 0 && workersOf(player).idle() < more)
        throw Refusal{"WORKER_NOT_ENOUGH"};
}

int requireStaff(const Player& player, const Staff& before, std::int64_t wanted)
{
    if (wanted < before.fewest)
        throw Refusal{"WORKER_NOT_ENOUGH"};
    if (wanted > before.most)
        throw Refusal{"WORKER_THAN_MAX"};
    requireIdle(player, int(wanted) - before.count);
    return int(wanted);
}

void recallSurplus(const Player& player)
{
    int surplus = -workersOf(player).idle();
    if (surplus <= 0)
        return;
    surplus -= recallBuilders(player, surplus);
    Allotment allotment(player);
    for (const bool stops : {false, true})
        for (const Building& building : byDispensability(player)) {
            const int leave = std::min(surplus, building.workers - (stops ? 0 : building.row->infarmer));
            if (leave > 0) {
                allotment.staff(building, building.workers - leave);
                surplus -= leave;
            }
        }
    allotment.tellIfAny();
}

void sendIdleWorkers(const Player& player)
{
    Allotment allotment(player);
    int idle = workersOf(player).idle();
    for (const Building& building : buildingsOf(player))
        if (const int more = std::min(building.row->infarmer - building.workers, idle); more > 0) {
            allotment.staff(building, building.workers + more);
            idle -= more;
        }
    allotment.tellIfAny();
    tellCity(player);
}

} // namespace realm
