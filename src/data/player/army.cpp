#include "data/player/army.hpp"

TrainData::TrainData(const Json& c, const Clock& clock)
    : bindex(c["buildIndex"].toInt()), sid(c["defId"].toInt()), num(int(c["num"].toInt())),
      time(c["time"].toInt()), end(clock, time * num - Millis(c["ptime"].toInt()), time * num)
{}

TrainViewData::TrainViewData(const Json& c)
    : bindex(c["bindex"].toInt()), tnum(int(c["tranum"].toInt())), totalNum(int(c["totalNum"].toInt()))
{
    for (const Json& offer : c["list"])
        list[SoldierId(offer["defid"].toInt())] = std::chrono::seconds(offer["num"].toInt());
}

RevertingData::RevertingData(const Json& c, const Clock& clock)
    : bid(c["bid"].toInt()),
      end(clock, Millis(c["time"].toInt() - c["ptime"].toInt()), Millis(c["time"].toInt()))
{
    for (const Json& healed : c["army"])
        army[SoldierId(healed.at(0).toInt())] = healed.at(1).toInt();
}

ArmySummary::ArmySummary(const Json& c)
    : soliderNum(c["soliderNum"].toInt()), atkTrap(c["atkTrap"].toInt()),
      totalAtkTrap(c["totalAtkTrap"].toInt()), toops(int(c["toops"].toInt())),
      totalToops(int(c["totalToops"].toInt())), desableSoliderNum(c["desableSoliderNum"].toInt()),
      totalDesableSoliderNum(c["totalDesableSoliderNum"].toInt())
{}
