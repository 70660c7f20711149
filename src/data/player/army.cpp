#include "data/player/army.hpp"

namespace {

constexpr std::int64_t MOST_SOLDIERS = 100'000'000;
constexpr Millis LONGEST = std::chrono::days(1000);

} // namespace

Millis readTime(const Json& number)
{
    return std::clamp(Millis(number.toInt()), Millis(0), LONGEST);
}

int readCount(const Json& number)
{
    return int(std::clamp<std::int64_t>(number.toInt(), 0, MOST_SOLDIERS));
}

TrainData::TrainData(const Json& c, const Clock& clock)
    : bindex(c["buildIndex"].toInt()), sid(c["defId"].toInt())
{
    retime(readCount(c["num"]), readTime(c["time"]), readTime(c["ptime"]), clock);
}

void TrainData::retime(int units, Millis ofOne, Millis spent, const Clock& clock)
{
    num = units;
    time = ofOne;
    const Millis whole = std::min(time * num, LONGEST);
    end = EndTime(clock, whole - spent, whole);
}

float TrainData::unitShare(const Clock& clock) const
{
    if (time <= Millis(0))
        return 1;
    const Millis spent = time * num - end.left(clock);
    return std::clamp(float(spent.count()) / float(time.count()), 0.f, 1.f);
}

TrainViewData::TrainViewData(const Json& c)
    : bindex(c["bindex"].toInt()), tnum(readCount(c["tranum"])), totalNum(readCount(c["totalNum"]))
{
    for (const Json& offer : c["list"])
        list[SoldierId(offer["defid"].toInt())] = readTime(offer["num"]);
}

RevertingData::RevertingData(const Json& c, const Clock& clock)
    : bid(c["bid"].toInt()), end(clock, readTime(c["time"]) - readTime(c["ptime"]), readTime(c["time"]))
{
    for (const Json& healed : c["army"])
        army[SoldierId(healed.at(0).toInt())] = readCount(healed.at(1));
}

ArmySummary::ArmySummary(const Json& c)
    : soliderNum(readCount(c["soliderNum"])), atkTrap(readCount(c["atkTrap"])),
      totalAtkTrap(readCount(c["totalAtkTrap"])), toops(readCount(c["toops"])),
      totalToops(readCount(c["totalToops"])), desableSoliderNum(readCount(c["desableSoliderNum"])),
      totalDesableSoliderNum(readCount(c["totalDesableSoliderNum"]))
{}

std::int64_t ArmyPart::countOf(SoldierId kind) const
{
    const auto found = soldierData.find(kind);
    return found == soldierData.end() ? 0 : found->second;
}
