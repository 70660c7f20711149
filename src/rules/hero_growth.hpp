// How heroes are won and how they rise. The client foretells with these what the realm then grants.
#pragma once

#include "data/config/heroes.hpp"
#include "data/config/items.hpp"
#include "data/player/heroes.hpp"
#include "rules/properties.hpp"

inline constexpr int DRAWCARDLAYER_NORMAL = 1;
inline constexpr int DRAWCARDLAYER_SENIOR = 2;
inline constexpr int DRAWCARDLAYER_ONENUM = 1;
inline constexpr int DRAWCARDLAYER_TENNUM = 10;
inline constexpr std::int64_t SENIOR_ONEDIMOND = 1000; // for each grand draw without a ticket
inline constexpr ItemId SUMMON_TICKET{2019};

// Each people has heroes whom no other can summon, or even sees.
[[nodiscard]] bool canServe(const HeroRow& hero, CountryId country);
[[nodiscard]] std::int64_t getPower(const Config& config, const ServantData& hero);
// What the unlocked skills of a hero improve for the army that he leads.
void addSkills(const Config& config, const ServantData& hero, Properties& properties);

[[nodiscard]] int maxHeroLevel(const Config& config);
// At the highest level: what that one took.
[[nodiscard]] std::int64_t getNextLevelExp(const Config& config, int level);
// Raises experience and level by that many of an item at most, and tells how many it took: none beyond the
// highest level.
[[nodiscard]] std::int64_t feedHero(const Config& config, ServantData& hero, const ItemRow& item,
                                    std::int64_t count);
// Those that open above the stage `from`, and at `to` at the latest.
[[nodiscard]] std::vector<HeroSkillId> getServantUnlockedSkill(const HeroRow& hero, int from, int to);
