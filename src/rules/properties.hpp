// What a lord's research, heroes, gear and rank improve: a number for each property by its name. Shares are
// fractions, 0.1 is 10 %; a property that nobody has improved is 0.
#pragma once

#include "data/config/lord.hpp"

#include <chrono>
#include <map>
#include <string>
#include <string_view>

using Properties = std::map<std::string, double, std::less<>>;

// What a row of some table grants: pairs of a name and a number.
void addTo(Properties& sum, const auto& bonuses)
{
    for (const auto& [name, value] : bonuses)
        sum[name] += value;
}

[[nodiscard]] double propertyOf(const Properties& properties, std::string_view name);
// The improvement as a share; 0 for a property that is none.
[[nodiscard]] double getTimePercentByPropertyValue1(const Config& config, const Properties& properties,
                                                    std::string_view name);
// What is left of a time or a cost after it.
[[nodiscard]] double getTimePercentByPropertyValue(const Config& config, const Properties& properties,
                                                   std::string_view name);
// Work that takes no longer than this is finished free of charge.
[[nodiscard]] std::chrono::seconds freeTime(const Properties& properties);
// Until one point of energy has come back.
[[nodiscard]] std::chrono::milliseconds energyRecoveryTime(const Config& config,
                                                           const Properties& properties);
