#include "rules/hero_offices.hpp"

#include <algorithm>

int slotsOf(const Config& config, const BuildingRow& building)
{
    constexpr std::ptrdiff_t MOST = 4;
    const HeroOfficeRow* const office = config.all<HeroOfficeRow>().find(building.type);
    const auto isOpen = [&building](int level) { return level <= building.level; };
    return office ? int(std::min(MOST, std::ranges::count_if(office->opens, isOpen))) : 0;
}

std::vector<OfficeSeat> seatsAmong(const Config& config, std::vector<OfficeSeat> buildings)
{
    std::ranges::sort(buildings, {},
                      [](const OfficeSeat& each) { return std::pair(-each.row->level, each.plot); });
    std::vector<OfficeSeat> seats;
    for (const OfficeSeat& building : buildings) {
        const auto isOfItsKind = [&building](const OfficeSeat& seat) {
            return seat.row->type == building.row->type;
        };
        if (config.all<HeroOfficeRow>().find(building.row->type) && std::ranges::none_of(seats, isOfItsKind))
            seats.push_back(building);
    }
    return seats;
}

std::vector<OfficeBonus> bonusesInOffice(const HeroRow& hero, int level, std::string_view buildType)
{
    constexpr int HEAD_START = 20; // levels
    std::vector<OfficeBonus> bonuses;
    for (const OfficeBonus& bonus : hero.attribute)
        if (bonus.buildType == buildType)
            bonuses.push_back({bonus.buildType, bonus.property, bonus.value * (level + HEAD_START)});
    return bonuses;
}
