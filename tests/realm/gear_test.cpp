#include "net/codes.hpp"
#include "realm/gear/finds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/properties.hpp"
#include "realm/war/orders.hpp"
#include "rules/gear.hpp"
#include "tests/realm/realm_fixture.hpp"

#include <set>

namespace {

using namespace realm;
using enum MsgCode;

class Gear : public RealmFixture
{
protected:
    std::int64_t uidOf(const TestPlayer& lord, int item)
    {
        for (const gear::Find& find : gear::findsOf(inRealm(lord)))
            if (find.item->id == ItemId(item))
                return find.uid;
        return 0;
    }
    static Json siteOf(TestPlayer& lord, ItemId item)
    {
        return lord.ask(GET_CROOD, JsonWriter().member("type", 1).member("param", item));
    }
};

TEST_F(Gear, WhatCannotBeGrantedIsRefused)
{
    TestPlayer ann =
        newLord("city 8; wear 7261 2; give 7251; give 7412; give 7411; give 7462; give 7011 3; give 7021 3");
    const TestPlayer bo = newLord("give 7271");
    const auto make = [](int item, std::int64_t count) {
        return JsonWriter().member("id", item).member("num", count);
    };
    const auto piece = [&](int item) { return JsonWriter().member("itemUid", uidOf(ann, item)); };
    const std::tuple<MsgCode, JsonWriter, std::string_view> cases[]{
        {BOOK_COMPOUND, make(7251, 0), "BOOK_OUT_LIMIT"},
        {BOOK_COMPOUND, make(7251, 1000), "BOOK_OUT_LIMIT"},
        {BOOK_COMPOUND, make(7251, 2), "BOOK_NOT_ENOUGH"},
        {BOOK_COMPOUND, make(7253, 1), "BOOK_MENU_NOT_ACTIVE"},
        {BOOK_COMPOUND, make(7111, 1), "BOOK_OUT_LIMIT"},
        {BOOK_INIT, JsonWriter().member("id", 9), "BOOK_NOT_ACTIVE"},
        {BOOK_EQUIP, JsonWriter().member("uid", uidOf(bo, 7271)), "EQUIP_IS_GONE"},
        {BOOK_EQUIP, JsonWriter().member("uid", uidOf(ann, 7011)), "EQUIP_ITEM_NOT_MATCHING"},
        {MSG_REFINED, piece(7261), "EQUIP_ADD_HOLE_MAX"},
        {MSG_REFINED, piece(7251), "ITEM_NOT_ENOUGH"},
        {MSG_REFINED, piece(7111), "EQUIP_ADD_HOLE_DEF_NOT_FIND"},
        {MSG_EQUIPADDITION, piece(7251).member("defId", 7411), "EQUIP_ITEM_NOT_MATCHING"}, // no hole
        {MSG_EQUIPADDITION, piece(7261).member("defId", 7411), "EQUIP_ITEM_NOT_MATCHING"}, // for weapons
        {MSG_EQUIPADDITION, piece(7261).member("defId", 7462), "LEVEL_NOT_ENOUGH"},
        {MSG_DETERMINE_ADDTION, piece(7261), "EQUIP_NOTHING_ROLLED"},
        {MSG_EQUIP_RESOLVE, JsonWriter().member("itemId", uidOf(ann, 7261)).member("num", 1),
         "EQUIP_IS_WORN"},
        {MSG_LOARDCHANGE_ICON, JsonWriter().member("defId", 105), "FACE_NOT_OWNED"},
    };
    for (const auto& [code, content, refusal] : cases)
        EXPECT_EQ(ann.refusal(code, content), refusal) << content.text();
}

TEST_F(Gear, ARollWaitsForItsConfirmationAndCountsOnce)
{
    TestPlayer ann = newLord("city 8; wear 7262 3; give 7412 2");
    const JsonWriter helmet = JsonWriter().member("itemUid", uidOf(ann, 7262));
    const Properties before = propertiesOf(inRealm(ann));
    ann.ask(MSG_EQUIPADDITION, JsonWriter(helmet).member("defId", 7412));
    const auto rolled =
        readAttributes(ann.ask(MSG_EQUIPADDITION, JsonWriter(helmet).member("defId", 7412))["pro"]);
    EXPECT_EQ(std::map(rolled.begin(), rolled.end()).size(), 3u);
    EXPECT_EQ(propertiesOf(inRealm(ann)), before);

    ann.disconnect();
    ann.enter();
    EXPECT_EQ(readAttributes(ann.ask(MSG_DETERMINE_ADDTION, helmet)["pro"]), rolled);
    for (const auto& [name, value] : rolled) {
        EXPECT_TRUE(value >= 0.005 && value <= 0.02) << value;
        EXPECT_DOUBLE_EQ(propertyOf(propertiesOf(inRealm(ann)), name), propertyOf(before, name) + value);
    }
    EXPECT_EQ(ann.refusal(MSG_DETERMINE_ADDTION, helmet), "EQUIP_NOTHING_ROLLED");
}

TEST_F(Gear, ItsAttributesReachTheBattles)
{
    const auto damage = [this](std::string_view gear) {
        TestPlayer lord = newLord(concat("city 8; soldiers 101 500; boss 1001 2; ", gear));
        const Tile home = homeOf(inRealm(lord)), lair{home.x + 2, home.y - 1};
        EXPECT_FALSE(war::order(inRealm(lord), SPRING_FESTIVAL_ATTACK, lair, {{SoldierId(101), 500}}));
        pass(1min);
        return config()[BEAST_OF_THE_YEAR].hp - cellAt(*world, {lair}).event.value().left;
    };
    const std::int64_t bare = damage("");
    EXPECT_EQ(damage("give 7254"), bare);
    EXPECT_GT(damage("wear 7254"), bare * 11 / 10);
}

TEST_F(Gear, EveryMaterialLiesSomewhereAndDeepLandNeedsItsTool)
{
    TestPlayer ann = newLord("city 8; soldiers 101 100");
    std::set<ItemId> materials;
    for (const BookRow& entry : config().all<BookRow>())
        for (const auto& [material, need] : entry.recipe)
            materials.insert(material);
    for (const ItemId material : materials)
        EXPECT_NE(siteOf(ann, material)["state"].toInt(), 0) << config()[material].name;
    EXPECT_EQ(siteOf(ann, ItemId(7261))["state"].toInt(), 0);
    EXPECT_EQ(siteOf(ann, ItemId(7011))["state"].toInt(), 1);

    const Json site = siteOf(ann, ItemId(7012));
    EXPECT_EQ(site["state"].toInt(), -1);
    const auto dig = [&] {
        const Tile tile{int(site["x"].toInt()), int(site["y"].toInt())};
        return war::order(inRealm(ann), EXPED_STATE_ARCH, tile, {{SoldierId(101), 100}}, 10)
            .value_or(Refusal())
            .alert;
    };
    EXPECT_EQ(dig(), "TOOL_NOT_MATCH");
    setUp(ann, "give 7142");
    ASSERT_EQ(dig(), "");
    for (int hour = 0; hour < 24; ++hour)
        pass(1h);
    EXPECT_GT(owned(inRealm(ann), ItemId(7012)) + owned(inRealm(ann), ItemId(7042)) +
                  owned(inRealm(ann), ItemId(7050)),
              0);
}

TEST_F(Gear, AForgedHeroItemTakesThePlaceOfALesserOne)
{
    TestPlayer ann = newLord("city 8; give 7021 4; give 7022 8; give 7050 9");
    const double before = propertyOf(propertiesOf(inRealm(ann)), "AtkBigType1");
    for (const int drum : {7311, 7312})
        ASSERT_EQ(ann.refusal(BOOK_COMPOUND, JsonWriter().member("id", drum).member("num", 1)), "");
    EXPECT_DOUBLE_EQ(propertyOf(propertiesOf(inRealm(ann)), "AtkBigType1"), before + 0.07);
}

TEST_F(Gear, NamesMustBeFitFreeAndPaidFor)
{
    TestPlayer ann = newLord(), bo = newLord();
    const auto rename = [](TestPlayer& lord, std::string_view name) {
        return lord.refusal(LORD_RENAME, JsonWriter().member("name", name));
    };
    ASSERT_EQ(rename(bo, " Rowan "), "");
    EXPECT_EQ(nameOf(inRealm(bo)), "Rowan");
    const std::pair<std::string_view, std::string_view> cases[]{
        {"ROWAN", "CHANGENAME_EXIST"},
        {"Ada", "CHANGENAME_LENGTH"},
        {"一二三四五六七八九十百", "CHANGENAME_LENGTH"},
        {"      ", "CHANGENAME_ERROR"},
        {"\u3000\u3000\u3000", "CHANGENAME_ERROR"},
        {"Ro\nwan", "CHANGENAME_ERROR"},
        {"npc_fort:1", "CHANGENAME_ERROR"},
        {"罗、文", "CHANGENAME_ERROR"},
        {"Lord1077", "CHANGENAME_ERROR"},
        {"LORD1077", "CHANGENAME_ERROR"},
        {"罗文", ""}};
    for (const auto& [name, refusal] : cases)
        EXPECT_EQ(rename(ann, name), refusal) << name;
    setUp(ann, "diamonds 199");
    EXPECT_EQ(rename(ann, "Maren"), "CHANGENAME_DIAMOND");
}

} // namespace
