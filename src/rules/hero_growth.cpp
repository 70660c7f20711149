#include "rules/hero_growth.hpp"

#include "rules/heroes.hpp"

#include <algorithm>

namespace {

std::int64_t expToMaxLevel(const Config& config, const ServantData& hero)
{
    std::int64_t needed = -hero.exp;
    for (const HeroLevelRow& row : config.all<HeroLevelRow>())
        if (row.id > hero.lv)
            needed += row.exp;
    return std::max<std::int64_t>(needed, 0);
}

} // namespace

bool canServe(const HeroRow& hero, CountryId country)
{
    return !hero.featureHero || hero.featureHero == country;
}

std::int64_t getPower(const Config& config, const ServantData& hero)
{
    return getPower(getAttribute(config, hero.id, hero.lv, hero.step));
}

void addSkills(const Config& config, const ServantData& hero, Properties& properties)
{
    for (const HeroSkillId skill : getServantUnlockedSkill(config[hero.id], 0, hero.step))
        properties[config[skill].exttype] += config[skill].ext;
}

int maxHeroLevel(const Config& config)
{
    int highest = 1;
    for (const HeroLevelRow& row : config.all<HeroLevelRow>())
        highest = std::max(highest, row.id);
    return highest;
}

std::int64_t getNextLevelExp(const Config& config, int level)
{
    const HeroLevelRow* const next =
        config.all<HeroLevelRow>().find(std::min(level + 1, maxHeroLevel(config)));
    return next ? next->exp : 0;
}

std::int64_t feedHero(const Config& config, ServantData& hero, const ItemRow& item, std::int64_t count)
{
    const std::int64_t each = std::max<std::int64_t>(1, std::int64_t(item.useEffect));
    const std::int64_t fed = std::min(count, (expToMaxLevel(config, hero) + each - 1) / each);
    const int highest = maxHeroLevel(config);
    hero.exp += fed * each;
    for (; hero.lv < highest && hero.exp >= getNextLevelExp(config, hero.lv); ++hero.lv)
        hero.exp -= getNextLevelExp(config, hero.lv);
    if (hero.lv >= highest)
        hero.exp = 0;
    return fed;
}

std::vector<HeroSkillId> getServantUnlockedSkill(const HeroRow& hero, int from, int to)
{
    std::vector<HeroSkillId> skills;
    for (const auto& [opensAt, skill] : hero.skills)
        if (from < opensAt && opensAt <= to)
            skills.push_back(skill);
    return skills;
}
