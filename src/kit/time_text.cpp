#include "kit/time_text.hpp"

#include "data/language_style.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "model/session.hpp"

#include <algorithm>
#include <ctime>

namespace {

using std::chrono::seconds;

std::string clockText(std::int64_t hours, std::int64_t minutes, std::int64_t secs)
{
    return concat(twoDigits(hours), ':', twoDigits(minutes), ':', twoDigits(secs));
}

DateRecord recordOf(const std::tm& parts)
{
    return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec};
}

DateRecord onDevice(seconds moment)
{
    const std::time_t stamp = moment.count();
    std::tm parts{};
    tzset(); // who travels reads the time of where he is; localtime_r alone may keep the first zone
    localtime_r(&stamp, &parts);
    return recordOf(parts);
}

} // namespace

std::string formartSecTime(Millis duration)
{
    const std::int64_t total = std::chrono::floor<seconds>(std::max(duration, Millis(0))).count();
    const std::int64_t days = total / 86400;
    const std::string clock = clockText(total / 3600 % 24, total / 60 % 60, total % 60);
    return days > 0 ? tr("TIME_DAYS", days, clock) : clock;
}

std::string SpformartSecTime(Millis duration)
{
    const double total = std::max(Seconds(duration).count(), 0.0);
    if (total == 0)
        return "";
    return total < 60 ? tr("TIME_SECONDS", total) : tr("TIME_MINUTES", total / 60);
}

std::string timeAgo(Millis passed)
{
    constexpr std::chrono::hours DAY = 24h;
    constexpr std::chrono::hours MONTH = 30 * DAY;
    constexpr std::chrono::hours YEAR = 365 * DAY;
    if (passed >= YEAR)
        return tr("MAIL_TIME_YEAR_BRFORE", passed / YEAR);
    if (passed >= MONTH)
        return tr("MAIL_TIME_MONTH_BEFORE", passed / MONTH);
    if (passed >= 2 * DAY)
        return tr("MAIL_TIME_DAY_BEFORE", passed / DAY);
    if (passed >= DAY)
        return tr("MAIL_TIME_YERSTERDAY");
    if (passed >= 1h)
        return tr("MAIL_TIME_HOUR", passed / 1h);
    return passed >= 1min ? tr("MAIL_TIME_MIN", passed / 1min) : tr("MAIL_JUST");
}

std::string GetSecTime(Millis moment)
{
    const auto [date, time] = GetSecTime_Foundation(moment);
    return concat(date, ' ', time);
}

std::string GetSecToHMSTime(Millis moment)
{
    return GetSecTime_Foundation(moment).second;
}

std::chrono::sys_days dayOnDevice(Millis moment)
{
    const DateRecord date = onDevice(std::chrono::ceil<seconds>(moment));
    return std::chrono::year(date.year) / date.month / date.day;
}

std::string GetSecRankTime(Millis moment)
{
    return GetSecTime(std::chrono::floor<seconds>(moment));
}

std::pair<std::string, std::string> GetSecTime_Foundation(Millis moment)
{
    const DateRecord date = onDevice(std::chrono::ceil<seconds>(moment));
    return {writtenDate(date.year, date.month, date.day, styleOf(texts().language())),
            clockText(date.hour, date.min, date.sec)};
}

DateRecord getServerTime(Millis moment, Millis offsetFromGreenwich)
{
    // Broken down without the device's time zone, whose summer time is none of the server's business.
    const std::time_t stamp = std::chrono::ceil<seconds>(moment + offsetFromGreenwich).count();
    std::tm parts{};
    gmtime_r(&stamp, &parts);
    return recordOf(parts);
}

std::optional<std::string> getEventTimeMark()
{
    const ServerClock& clock = session().serverClock;
    if (!clock.known())
        return std::nullopt;
    const DateRecord date = getServerTime(clock.now(), session().user.lord.serverTimeOffset);
    return concat(date.year, '_', twoDigits(date.month), '_', twoDigits(date.day));
}
