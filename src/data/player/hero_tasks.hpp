// The tasks that city-states give to the lord's hero troop.
#pragma once

#include "data/end_time.hpp"
#include "data/ids.hpp"
#include "engine/base/json.hpp"

#include <optional>
#include <set>

struct PveTaskData
{
    Id<struct HeroTaskRow> id;
    Tile place;
    Tile cityState; // its centre
    EndTime end;
    Json list;          // how far each goal has come
    bool state = false; // it is done
    int curNum = 0;     // encounters so far
};

struct HeroTasksPart
{
    Json pveTaskList; // on offer, as the server has sent them
    std::optional<PveTaskData> curPveTaskData;
    std::set<TileId> unionCitysMark; // the centres of the city-states that have given one
};
