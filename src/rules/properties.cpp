#include "rules/properties.hpp"

#include "data/config/constants.hpp"

#include <algorithm>

namespace {

constexpr double MOST_GOODS_SAVED = 0.9;
constexpr std::chrono::seconds USUAL_FREE_TIME{300};

} // namespace

double propertyOf(const Properties& properties, std::string_view name)
{
    const auto property = properties.find(name);
    return property == properties.end() ? 0 : property->second;
}

double getTimePercentByPropertyValue1(const Config& config, const Properties& properties,
                                      std::string_view name)
{
    const LordInfoRow* info = config.all<LordInfoRow>().find(name);
    if (!info || !info->isPercent)
        return 0;
    const double value = propertyOf(properties, name);
    return name == PROPERTYVALUE_TREATGOODSREDUCE ? std::min(value, MOST_GOODS_SAVED) : value;
}

double getTimePercentByPropertyValue(const Config& config, const Properties& properties,
                                     std::string_view name)
{
    return 1 - getTimePercentByPropertyValue1(config, properties, name);
}

std::chrono::seconds freeTime(const Properties& properties)
{
    const auto property = properties.find(PROPERTYVALUE_FREETIME);
    return property == properties.end() ? USUAL_FREE_TIME
                                        : std::chrono::seconds(std::int64_t(property->second));
}

std::chrono::milliseconds energyRecoveryTime(const Config& config, const Properties& properties)
{
    const double faster = std::clamp(propertyOf(properties, "EnergySpeed"), 0., 1.);
    const std::chrono::duration<double> time(constant(config, ConstKey::CK_ENERGY_RECOVER_CD) * (1 - faster));
    return std::chrono::duration_cast<std::chrono::milliseconds>(time);
}
