#include "rules/heroes.hpp"

#include "data/config/troops.hpp"
#include "engine/io/files.hpp"
#include "rules/hero_growth.hpp"

#include <gtest/gtest.h>

TEST(HeroRules, AHeroGrowsByLevelAndStage)
{
    const HeroId hero(101);
    Config config;
    config.load(HeroRow::TABLE, resources(), "en", nullptr,
                {{"101", "soldierId", "101"},
                 {"101", "atkAdd", "25"},
                 {"101", "defAdd", "1"},
                 {"101", "hpAdd", "0"},
                 {"101", "skills", "2:7,3:5,5:6"}});
    config.load(SoldierRow::TABLE, resources(), "en", nullptr,
                {{"101", "attack", "100"}, {"101", "defense", "10"}, {"101", "hp", "50"}});
    config.load(HeroStageRow::TABLE, resources(), "en", nullptr,
                {{"1012", "propertyAddPercent", "10"}, {"1013", "propertyAddPercent", "20"}});

    EXPECT_EQ(getAttribute(config, hero, 1, 1), (HeroAttributes{100, 10, 50}));
    EXPECT_EQ(getAttribute(config, hero, 1, 2), (HeroAttributes{110, 11, 55})); // not 111 by 100 × 1.1
    EXPECT_EQ(getAttribute(config, hero, 11, 3), (HeroAttributes{150, 14, 60}));
    EXPECT_EQ(getAttribute(config, HeroId(-1), 11, 3), HeroAttributes());
    EXPECT_EQ(getServantUnlockedSkill(config[hero], 0, 3), (std::vector{HeroSkillId(7), HeroSkillId(5)}));
    EXPECT_TRUE(getServantUnlockedSkill(config[hero], 0, 1).empty());
}

TEST(HeroRules, LowDefenceTakesNoPowerAway)
{
    EXPECT_EQ(getPower({140, 64, 300}), 29);
    EXPECT_EQ(getPower({140, 32, 300}), 22);
    EXPECT_EQ(getPower({140, 16, 300}), 22);
}
