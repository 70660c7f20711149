#include "data/player/city.hpp"

#include "data/config/constants.hpp"
#include "data/config/items.hpp"

#include <algorithm>

BuildIngData::BuildIngData(const Json& c)
    : index(c["index"].toInt()), defid(c["defId"].toInt()), data(c["data"].toInt()),
      worker(int(c["farmer"].toInt()))
{}

BuildIngStructData::BuildIngStructData(const Json& c, BuildingState theState, const Clock& clock)
    : index(c["index"].toInt()), defid(c["defId"].toInt()), state(theState),
      end(clock, Millis(c["countdown"].toInt()))
{}

BuildingQueue::BuildingQueue(const Json& c, const Clock& clock)
    : id(c["id"].toInt()), defid(c["defId"].toInt()), curFamer(int(c["curFamer"].toInt())),
      buildId(c["buildId"].toInt())
{
    // The lord's own queue is the one whose time never ends.
    const Millis time(c["time"].toInt());
    queueType = time == Millis(-1) ? BQ_BUILDING_QUEUE_FIRST : BQ_BUILDING_QUEUE_SECOND;
    if (queueType == BQ_BUILDING_QUEUE_SECOND)
        hireEnd = EndTime(clock, time);
}

const ItemRow* getItemDef(const Config& config, int queueType)
{
    return config.find(
        ItemId(std::int64_t(constantFor(config, ConstKey::CK_BUILDING_QUEUE_ITEMS, queueType))));
}

std::chrono::seconds getDuration(const Config& config, int queueType)
{
    const ItemRow* item = getItemDef(config, queueType);
    return std::chrono::seconds(item ? std::int64_t(item->useEffect) : 0);
}

int getCost(const Config& config, int queueType)
{
    const ItemRow* item = getItemDef(config, queueType);
    return item ? int(constantFor(config, ConstKey::CK_SECOND_BUILDING_QUEUE_COST, double(item->id.number())))
                : 0;
}

CityRandResource::CityRandResource(const Json& c, const Config& config, const Clock& clock)
    : defid(c["defId"].toInt()), place(c["place"].toInt()), value(c["value"].toInt()),
      work(Work(c["work"].toInt(int(Work::Idle)))), outValue(c["outValue"].toInt())
{
    const CityResourceRow& row = config[defid];
    if (row.out > 0)
        end =
            EndTime(clock, Millis(row.time) * std::clamp<std::int64_t>(row.out - value, 0, row.out) / row.out,
                    row.time);
}

PackageData::PackageData(const Json& c, const Clock& clock)
    : id(c["id"].toInt()), status(Status(c["status"].toInt())), next(clock, Millis(c["times"].toInt()))
{
    for (const Json& item : c["award"])
        award.emplace_back(item.at(0).toInt(), item.at(1).toInt());
}

const BuildIngData* CityPart::centerBuild(const Config& config) const
{
    for (const auto& [index, built] : building)
        if (config[built.defid].type == BUILDING_TYPE_CENTER)
            return &built;
    return nullptr;
}

int CityPart::buildingTypeNum(const Config& config, std::string_view type) const
{
    return int(std::count_if(building.begin(), building.end(),
                             [&](const auto& entry) { return config[entry.second.defid].type == type; }));
}

const BuildingQueue* CityPart::queueAt(PlotId plot) const
{
    const auto found = std::find_if(buildingQueue.begin(), buildingQueue.end(),
                                    [plot](const auto& entry) { return entry.second.buildId == plot; });
    return found == buildingQueue.end() ? nullptr : &found->second;
}
