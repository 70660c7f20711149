// The technologies of an alliance, as the screens and the realm reckon with them.
#pragma once

#include "data/config/alliance.hpp"
#include "data/resources.hpp"
#include "engine/base/clock.hpp"

// Each donation adds to a member's cooldown. He may go on while it is below this.
inline constexpr Millis DONATION_WINDOW = 4h;

// One of the three offers to donate.
struct DonationSlot
{
    int nm = 1; // times the contribution and the reward
    bool isOpen = false;
    std::int64_t gem = 0; // diamonds, in place of a resource
};

// nullptr where there is no such level.
[[nodiscard]] const AllianceTechRow* findAllianceTech(const Config& config, int techid, int level);
[[nodiscard]] int getMaxFamilyTechLevelByTechId(const Config& config, int techid);

// What is asked for changes with each quarter of an hour.
[[nodiscard]] const Resource& resourceToDonate(Millis since1970);
// In diamonds, for so much of a study.
[[nodiscard]] std::int64_t studyPrice(const Config& config, Millis time);
