#include "data/player/tasks.hpp"

#include "data/item_amounts.hpp"

TaskData::TaskData(const Json& c)
    : id(c["id"].toInt()), defid(c["defId"].toInt()),
      progress(Progress(c["progress"].toInt(int(Progress::Hidden)))), value(c["value"].toInt()),
      count(c["count"].toInt()), awards(readItemAmounts(c["awards"]))
{
    for (const Json& condition : c["item"])
        item.push_back({ItemId(condition.at(0).toInt()), condition.at(1).toInt(), condition.at(2).toInt()});
}
