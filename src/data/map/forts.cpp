#include "data/map/forts.hpp"

#include "data/map/footprints.hpp"
#include "data/reading.hpp"
#include "engine/base/find.hpp"
#include "engine/base/json.hpp"

FortData& FortsPart::add(FortId id)
{
    FortData& fort = fortDatas[id] = {.id = id};
    fort.resetDirGroups();
    return fort;
}

const FortData* getFortData(const MapState& map, const MapCellData& cell)
{
    return findIn(map.get<FortsPart>().fortDatas, cell.getFortId());
}

FortId isPointInFortArea(const MapState& map, Tile tile)
{
    std::vector<Tile> places = getNearCrood(tile);
    places.push_back(tile);
    for (const Tile place : places)
        if (const FortId id = fortAt(place.x, place.y); map.get<FortsPart>().fortDatas.contains(id))
            return id;
    return {};
}

BastionData::BastionData(const Json& entry, const Clock& clock)
    : id(entry["strongHoldId"].toInt()), state(BastionState(entry["state"].toInt(BASTION_NORMAL))),
      name(entry["strongHoldName"].toText()), pos(readTile(entry)), lv(int(entry["strongHoldLv"].toInt())),
      defense(entry["defense"].toInt()), leftTime(clock, Millis(entry["strongHoldtime"].toInt()))
{
    for (const Json& stack : entry["army"])
        if (const std::int64_t count = stack.at(1).toInt(); count > 0)
            army.emplace_back(SoldierId(stack.at(0).toInt()), count);
}

std::int64_t BastionData::getArmyNum() const
{
    std::int64_t sum = 0;
    for (const auto& stack : army)
        sum += stack.second;
    return sum;
}
