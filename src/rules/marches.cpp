#include "rules/marches.hpp"

#include "data/config/constants.hpp"
#include "data/config/map.hpp"
#include "data/config/marches.hpp"
#include "data/resources.hpp"
#include "rules/hero_growth.hpp"

#include <algorithm>

Properties skillsOf(const Config& config, const std::vector<ServantData>& heroes, ItemId pet)
{
    Properties skills;
    for (const ServantData& hero : heroes)
        addSkills(config, hero, skills);
    if (const PetRow* const row = config.all<PetRow>().find(pet);
        row && row->useEffect.first == PROPERTYVALUE_SPEED)
        skills[row->useEffect.first] += row->useEffect.second;
    return skills;
}

std::int64_t marchLimit(const Properties& lords)
{
    return wholePart(propertyOf(lords, PROPERTYVALUE_BINGLIADD) * (1 + propertyOf(lords, "BingliAddPct")));
}

std::int64_t moreSoldiersBy(const Properties& skills)
{
    return wholePart(propertyOf(skills, PROPERTYVALUE_BINGLIADD));
}

double carryFactor(const Properties& lords, const Properties& skills)
{
    return 1 + propertyOf(lords, PROPERTYVALUE_CARRY) + propertyOf(skills, PROPERTYVALUE_CARRY);
}

std::int64_t loadOf(const Config& config, const SoldierCounts& soldiers, double factor)
{
    std::int64_t plain = 0;
    for (const auto& [kind, count] : soldiers)
        plain += config[kind].carry * count;
    return wholePart(double(plain) * factor);
}

std::int64_t weightOf(const Config& config, ItemId item)
{
    const Resource* const resource = findResource(&Resource::item, item);
    if (!resource)
        return 1;
    const double type = double(resource - RESOURCES.data() + 1);
    return std::max<std::int64_t>(1, wholePart(constantFor(config, ConstKey::CK_RESOURCE_LOAD, type)));
}

int slowestSpeed(const Config& config, const SoldierCounts& soldiers)
{
    int slowest = 0;
    for (const auto& [kind, count] : soldiers)
        if (count > 0 && (slowest == 0 || config[kind].speed < slowest))
            slowest = config[kind].speed;
    return slowest;
}

double speedBonus(int kind, const Properties& lords, const Properties& skills)
{
    double bonus = propertyOf(lords, PROPERTYVALUE_SPEED) + propertyOf(lords, "SpeedPct") +
                   propertyOf(skills, PROPERTYVALUE_SPEED);
    if (kind == ARMYTYPEPVE || kind == ARMYTYPEPVEANDPVP)
        bonus += propertyOf(lords, PROPERTYVALUE_SPEEDPVE);
    if (kind == ARMYTYPEPVP || kind == ARMYTYPEPVEANDPVP)
        bonus += propertyOf(lords, PROPERTYVALUE_SPEEDPVP);
    return bonus;
}

double carriageBonus(const Config& config, const MapEventRow* event, OccState land)
{
    const bool isFriendly = land == OCC_STATE_OWN || land == OCC_STATE_OWN_OFF || land == OCC_STATE_ALLIED;
    return event && event->isCarriage() && !isFriendly
               ? constant(config, ConstKey::CK_COLLECTING_SPEED_UP_HOSTILE)
               : 0;
}

std::chrono::seconds marchTime(double distance, int speed, double bonus)
{
    constexpr double SLOWEST = 0.1; // whatever hinders them
    if (speed <= 0)
        return 0s;
    const Seconds aTile = getMarchTimeTwoPoint({0, 0}, {1, 0}, speed * std::max(SLOWEST, 1 + bonus));
    return std::chrono::seconds(-wholePart(-aTile.count() * distance));
}

std::int64_t digLoad(const Config& config)
{
    constexpr int FINDS = 2;
    return FINDS * wholePart(constant(config, ConstKey::CK_ARCH_LOAD_PER_MAT));
}

std::int64_t digStamina(const Config& config)
{
    return wholePart(constant(config, ConstKey::CK_ARCH_ONE_TIME_COST));
}

std::chrono::seconds digTime(const Config& config, double distance)
{
    std::chrono::seconds longest = 1s;
    for (const BookSpeedRow& row : config.all<BookSpeedRow>()) {
        if (row.dist1 <= distance && distance < row.dist2)
            return row.time;
        longest = std::max(longest, row.time);
    }
    return longest;
}

std::int64_t banditsStamina(const Config& config)
{
    return wholePart(constant(config, ConstKey::CK_ATTACK_ROVING_POWER_COST));
}
