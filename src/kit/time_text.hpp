// Times as players read them. Moments are counted from 1970 in Greenwich, as the servers send them.
#pragma once

#include "engine/base/clock.hpp"

#include <optional>
#include <string>
#include <utility>

// --- Durations ---
[[nodiscard]] std::string formartSecTime(Millis duration);   // "02:03:04", "1d 02:03:04"
[[nodiscard]] std::string SpformartSecTime(Millis duration); // "45s", "1.5min", nothing for none
// "5 min ago", in the largest unit that is at least one.
[[nodiscard]] std::string timeAgo(Millis passed);

// --- Moments on the device's clock ---
// "03/07/2024 08:15:02". A second that has begun counts as full.
[[nodiscard]] std::string GetSecTime(Millis moment);
[[nodiscard]] std::string GetSecToHMSTime(Millis moment); // "08:15:02"
[[nodiscard]] std::chrono::sys_days dayOnDevice(Millis moment);
// The same date and time, but only full seconds count: in rankings.
[[nodiscard]] std::string GetSecRankTime(Millis moment);
[[nodiscard]] std::pair<std::string, std::string> GetSecTime_Foundation(Millis moment); // date, time

// --- Moments on the game server's wall clock ---
struct DateRecord
{
    int year = 1970;
    int month = 1;
    int day = 1;
    int hour = 0;
    int min = 0;
    int sec = 0;
};
[[nodiscard]] DateRecord getServerTime(Millis moment, Millis offsetFromGreenwich);
// "2024_03_07", the day that daily counters belong to. Nothing until the server has told its time.
[[nodiscard]] std::optional<std::string> getEventTimeMark();
