// What soldiers cost to train, heal and feed, and what a lord's properties add to them. The realm charges
// what the screens promise.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/troops.hpp"
#include "rules/price.hpp"

inline constexpr std::string_view PROPERTYVALUE_TRAINNUMADD = "TrainNumAdd"; // more in one order
inline constexpr std::string_view PROPERTYVALUE_TRAPNUMADD = "TrapNumAdd";   // more room at the gate
inline constexpr std::string_view PROPERTYVALUE_TREATNUMADD = "TreatNumAdd"; // more beds

// --- Training ---
inline constexpr int TRAPS_FROM_LEVEL = 6;     // of the gate
inline constexpr double MOST_TIME_SAVED = 0.9; // by one property
// Whom a kind of building trains; none for all others.
[[nodiscard]] SoldierKind trainedIn(std::string_view buildingType);
// One unit, from the time that the server offers: each kind of building has a property of its own.
[[nodiscard]] Millis unitTime(const Config& config, std::string_view buildingType, Millis offered,
                              const Properties& properties);
// Having them at once, for who owns so many of their special item.
[[nodiscard]] GemRequest trainingAtOnce(const Config& config, const SoldierRow& soldier, int count,
                                        Millis each, std::int64_t specialOwned);

// --- Healing ---
// What it needs and how long it takes, also as the price of having it at once.
[[nodiscard]] GemRequest healingOf(const Config& config, const SoldierCounts& wounded,
                                   const Properties& properties);

// --- In the field ---
[[nodiscard]] std::int64_t powerOf(const Config& config, const SoldierCounts& army);
[[nodiscard]] double foodPerMinute(const Config& config, const SoldierCounts& army,
                                   const Properties& properties);

// Shares of a kind's plain figures. Traps get none.
struct SoldierBonus
{
    double attack = 0;
    double defense = 0;
    double hp = 0;
};
[[nodiscard]] SoldierBonus bonusOf(const Config& config, const SoldierRow& soldier,
                                   const Properties& properties);
// Rounded down, but not for what fractions lose on their way.
[[nodiscard]] std::int64_t wholePart(double amount);
