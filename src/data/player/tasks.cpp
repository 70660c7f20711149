#include "data/player/tasks.hpp"

TaskData::TaskData(const Json& c)
    : id(c["id"].toInt()), defid(c["defId"].toInt()),
      progress(Progress(c["progress"].toInt(int(Progress::Hidden)))), value(c["value"].toInt()),
      count(c["count"].toInt())
{
    for (const Json& item : c["awards"])
        awards.emplace_back(item.at(0).toInt(), item.at(1).toInt());
}
