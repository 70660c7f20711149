#include "rules/troops.hpp"

#include "data/config/god_gifts.hpp"
#include "data/resources.hpp"
#include "engine/base/text.hpp"

#include <algorithm>
#include <cmath>

namespace {

constexpr double TENTHS_AN_HOUR = 600; // in one a minute

struct Trainer
{
    std::string_view type;
    SoldierKind kind;
    std::string_view property;
};
constexpr Trainer TRAINERS[] = {
    {BUILDING_TYPE_BARRACK, SoldierKind::Infantry, PROPERTYVALUE_BARRACKTRAINTIME},
    {BUILDING_TYPE_HORSE, SoldierKind::Cavalry, PROPERTYVALUE_HORSETRAINTIME},
    {BUILDING_TYPE_RANGE, SoldierKind::Archers, PROPERTYVALUE_RANGETRAINTIME},
    {BUILDING_TYPE_SIEGE, SoldierKind::Siege, PROPERTYVALUE_GIEGETRAINTIME},
    {BUILDING_TYPE_WONDER, SoldierKind::OfAWonder, PROPERTYVALUE_WONDERTRAINTIME},
    {BUILDING_TYPE_DOOR, SoldierKind::Trap, ""},
};

Trainer trainerOf(std::string_view type)
{
    const auto found = std::ranges::find(TRAINERS, type, &Trainer::type);
    return found == std::end(TRAINERS) ? Trainer{type, SoldierKind::None, ""} : *found;
}

} // namespace

SoldierKind trainedIn(std::string_view buildingType)
{
    return trainerOf(buildingType).kind;
}

Millis unitTime(const Config& config, std::string_view buildingType, Millis offered,
                const Properties& properties)
{
    // Where the table doesn't mark the property as a share, it counts in hundredths.
    const std::string_view name = trainerOf(buildingType).property;
    const LordInfoRow* const info = config.all<LordInfoRow>().find(name);
    const double saved = propertyOf(properties, name) / (info && info->isPercent ? 1 : 100);
    return std::chrono::round<Millis>(offered * (1 - std::clamp(saved, -1., MOST_TIME_SAVED)));
}

GemRequest trainingAtOnce(const Config& config, const SoldierRow& soldier, int count, Millis each,
                          std::int64_t specialOwned)
{
    const std::int64_t missing = std::int64_t(soldier.specialCount) * count - specialOwned;
    return {.kind = soldier.isTrap() ? WorkKind::Traps : WorkKind::Training,
            .needed = soldier.cost * count,
            .time = each * count,
            .spItemCost = getSpItemCost(config, soldier.specialId, missing)};
}

GemRequest healingOf(const Config& config, const SoldierCounts& wounded, const Properties& properties)
{
    Stock training;
    GemRequest healing{.kind = WorkKind::Healing};
    for (const auto& [kind, count] : wounded) {
        training += config[kind].cost * count;
        healing.time += config[kind].traintime2 * count;
    }
    const auto left = [&](std::string_view property) {
        return std::clamp(getTimePercentByPropertyValue(config, properties, property), 0., 2.);
    };
    const double share =
        constant(config, ConstKey::CK_TREAT_COST_PERCENT) * left(PROPERTYVALUE_TREATGOODSREDUCE);
    for (const Resource& resource : RESOURCES)
        healing.needed.*resource.amount = wholePart(double(training.*resource.amount) * share);
    healing.time *= constant(config, ConstKey::CK_TREAT_TIME_PERCENT) * left(PROPERTYVALUE_TREATTIME);
    healing.time = Seconds(-wholePart(-healing.time.count()));
    return healing;
}

std::int64_t powerOf(const Config& config, const SoldierCounts& army)
{
    std::int64_t power = 0;
    for (const auto& [kind, count] : army)
        power += config[kind].power * count;
    return power;
}

double foodPerMinute(const Config& config, const SoldierCounts& army, const Properties& properties)
{
    std::int64_t tenths = 0;
    for (const auto& [kind, count] : army)
        tenths += config[kind].upkeep * count;
    return double(tenths) / TENTHS_AN_HOUR *
           std::max(0., getTimePercentByPropertyValue(config, properties, PROPERTYVALUE_COSTFOOD));
}

SoldierBonus bonusOf(const Config& config, const SoldierRow& soldier, const Properties& properties)
{
    if (soldier.isTrap())
        return {};
    const auto sum = [&](std::string_view figure) {
        const auto share = [&](const auto&... name) {
            return getTimePercentByPropertyValue1(config, properties, concat(figure, name...));
        };
        const bool ofALine =
            soldier.bigType >= SoldierKind::Infantry && soldier.bigType <= SoldierKind::Siege;
        return share("BigType5") + (ofALine ? share("BigType", int(soldier.bigType)) : 0) +
               (soldier.miracleSoldier ? share("ExType") : 0);
    };
    const double attack = sum("Atk");
    return {.attack = attack + (1 + attack) * propertyOf(properties, PROPERTYVALUE_DAMAGE),
            .defense = sum("Def"),
            .hp = sum("Hp")};
}

std::int64_t wholePart(double amount)
{
    constexpr double CRUMB = 1e-6, MOST = 1e15;
    return std::isnan(amount) ? 0 : std::int64_t(std::floor(std::clamp(amount, -MOST, MOST) + CRUMB));
}
