#include "kit/icons.hpp"
#include "tests/kit/kit_test.hpp"

#include "data/config/buildings.hpp"
#include "data/config/items.hpp"
#include "data/fort_colour.hpp"
#include "engine/draw/textures.hpp"
#include "engine/io/files.hpp"
#include "kit/colours.hpp"

TEST_F(KitTest, WhatHasNoRowOrNoPictureShowsTheUnknownIcon)
{
    ASSERT_TRUE(textures().has(UNKNOWN_ICON));
    EXPECT_EQ(getItemIcon(FOOD_GET), "icon/food");
    EXPECT_EQ(getServantHeadIcon(HeroId(101)), "face/brunna");
    EXPECT_TRUE(textures().has(heroBgHeadIcon(12)) && textures().has(heroSmallHeadIcon(12)));
    EXPECT_EQ(getItemIcon(ItemId(-5)), UNKNOWN_ICON);
    EXPECT_EQ(getServantHeadIcon(HeroId(-5)), UNKNOWN_ICON);
    EXPECT_EQ(getServantImage(HeroId(-5)), UNKNOWN_ICON);

    session_->config.load(ItemRow::TABLE, resources(), "en", nullptr, {{"9001", "icon", "not-drawn-yet"}});
    EXPECT_EQ(getItemIcon(FOOD_GET), UNKNOWN_ICON);
}

// The unknown icon is for what a server names; in our own tables it would hide a slip.
TEST_F(KitTest, EveryItemHasItsPicture)
{
    for (const ItemRow& row : session_->config.all<ItemRow>())
        EXPECT_NE(getItemIcon(row.id), UNKNOWN_ICON) << "item " << row.id.number() << ": " << row.icon;
}

TEST_F(KitTest, EveryKindOfBuildingAndGroveHasASmallIcon)
{
    for (const BuildingRow& row : session_->config.all<BuildingRow>())
        ASSERT_TRUE(textures().has(buildSmallIcon(row))) << row.type;
    for (const CityResourceRow& row : session_->config.all<CityResourceRow>())
        EXPECT_TRUE(textures().has(resSmallIcon(row))) << row.type;
}

// Qualities and colour codes come from servers and tables.
TEST(Qualities, EndWhereTheirScalesEnd)
{
    EXPECT_EQ(isTextColor(7), COLOR_RED);
    EXPECT_EQ(isTextColor(8), std::nullopt);
    EXPECT_EQ(returnColor(0), COLOR_WHITE);
    EXPECT_EQ(returnColor(ALLOCCFORT_DRAKGREEN), COLOR_EXPED_GREEN);
    EXPECT_EQ(getHeroQuality(1), getQuality(3));
    EXPECT_EQ(getHeroQuality(4), "cell-orange");
    EXPECT_EQ(getHeroQuality(5), "cell-lime");
}
