#include "data/player/warnings.hpp"

#include "net/march_status.hpp"

static WarningData::Kind kindOf(std::int64_t status)
{
    using enum WarningData::Kind;
    return status == TEAM_SPY ? Scout : status == TEAM_RUN ? Rally : Attack;
}

WarningData::WarningData(const Json& c, const Clock& clock)
    : uid(c["uid"].toInt()), name(c["name"].toText()), family(c["family"].toText()), time(c["time"].toInt()),
      ox(int(c["ox"].toInt())), oy(int(c["oy"].toInt())), x(int(c["x"].toInt())), y(int(c["y"].toInt())),
      status(kindOf(c["status"].toInt())), city(c.has("city")),
      arrival(clock, Millis(c["countTime"].toInt()), Millis(c["allTime"].toInt()))
{}

void WarningsPart::add(WarningData warning, const Clock& clock)
{
    remove(warning.uid);
    const auto later = std::ranges::find_if(warningList, [&](const WarningData& other) {
        return other.arrival.left(clock) > warning.arrival.left(clock);
    });
    warningList.insert(later, std::move(warning));
}

void WarningsPart::remove(std::int64_t uid)
{
    std::erase_if(warningList, [uid](const WarningData& warning) { return warning.uid == uid; });
}
