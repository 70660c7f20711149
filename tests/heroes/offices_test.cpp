#include "heroes/pieces.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "net/msg/heroes.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/properties.hpp"
#include "tests/play/game.hpp"

namespace {

class Offices : public testing::Test
{
protected:
    void open()
    {
        game.openOption(BUILDING_TYPE_CASTLE, "HeroEnter");
        game.wait("Button_quick");
    }
    // The levels on the cards, which tell the town's heroes apart.
    std::string slots()
    {
        std::string levels;
        for (const NodePtr& slot : game.driver().find("Panel_slotRow")->children())
            levels +=
                (slot->find("Panel_card")->visible() ? std::string(slot->find<Text>("Text_level")->text())
                                                     : "-") +
                ' ';
        return levels;
    }
    double property(std::string_view name) { return propertyOf(propertiesOf(game.lord()), name); }

    Game game{"town"};
};

TEST_F(Offices, AHeroKeepsHisSlotBehindEmptyOnesAndBringsWhatThePickerSaid)
{
    const double before = property(PROPERTYVALUE_OUTTYPE2);
    const auto output = [&] {
        const PlotId mill = game.plotOf(BUILDING_TYPE_FOOD);
        return yieldAt(mill, buildingAt(mill)->inmaxfarmer).hourly;
    };
    const auto outputBefore = output();
    open();
    game.tapThrough({"Button_interior", "Office_food", "Button_slot#2"});
    EXPECT_TRUE(game.text("Text_nowAdd").ends_with("+6.60%")) << game.text("Text_nowAdd");
    game.tapThrough({"Button_forge", "Button_close"});
    EXPECT_NEAR(property(PROPERTYVALUE_OUTTYPE2) - before, 0.066, 1e-9);

    game.killRealm();
    game.startRealm();
    game.comeBack();
    EXPECT_GT(output(), outputBefore);
    open();
    game.tapThrough({"Button_interior", "Office_food"});
    EXPECT_EQ(slots(), "- - 24 ");
    game.setUp("hero 105 44 3");
    EXPECT_NEAR(property(PROPERTYVALUE_OUTTYPE2) - before, 0.096, 1e-9);
}

TEST(HeroShares, AreShownWithTwoDecimalsAndNotRoundedUp)
{
    EXPECT_EQ(heroes::shownPercent(0.0015 * 27), 4.04);
    EXPECT_EQ(heroes::shownPercent(0), 0);
}

TEST_F(Offices, AllAreAppointedBestFirstAndABusyBuildingKeepsItsOwn)
{
    game.setUp("appoint 408 range; build center 21; build door 14"); // which opens the wall's third place
    game.openOption(BUILDING_TYPE_RANGE, "upgrade");
    game.tapThrough({"optBtn_lvup"});
    open();
    game.tapThrough({"Office_horse", "Button_quick", "Button_appointAll"});
    EXPECT_EQ(slots(), "24 22 18 ");
    game.tapThrough({"Office_door"});
    EXPECT_EQ(slots(), "15 10 - ");

    game.tapThrough({"Button_slot#1", "servant_cell_105", "Button_forge"});
    EXPECT_EQ(slots(), "15 24 - ") << "moved here, in place of another";
    game.tapThrough({"Button_slot#2", "servant_cell_408", "Button_forge"});
    EXPECT_TRUE(game.says("This hero is needed"));
    game.tapThrough({"servant_cell_203", "Button_forge"});
    EXPECT_EQ(slots(), "- 24 - ") << "dismissed from her own slot";
    game.tapThrough({"Button_close"});
    ASSERT_EQ(realm::heroes::onTheWall(game.lord()).size(), 1u);

    open();
    game.tapThrough({"Button_quick", "Button_dismissAll", "Office_range", "Button_slot"});
    EXPECT_TRUE(game.says("This building is busy"));
    EXPECT_EQ(slots(), "4 - - ");
    game.tapThrough({"Button_close"});
    EXPECT_TRUE(realm::heroes::onTheWall(game.lord()).empty());
}

TEST_F(Offices, WhatALostConnectionSwallowsIsToldAndSentAgain)
{
    open();
    game.tapThrough({"Button_quick", "Button_appointAll"});
    game.killRealm();
    game.tap("Button_close");
    game.waitUntil([&] { return game.says("aren't saved yet"); });
    game.startRealm();
    game.tapThrough({"btn_ok"});
    game.waitUntil([&] { return realm::heroes::onTheWall(game.lord()).size() == 3; });
}

TEST_F(Offices, TheRealmRefusesAnImpossibleSetWhole)
{
    game.setUp("appoint 105 door");
    const HeroId own(202);
    for (const Appointments& set :
         {Appointments{{"door", {own}}, {"food", {own}}}, Appointments{{"door", {HeroId(101)}}},
          Appointments{{"house", {own}}}, Appointments{{"door", {{}, {}, {}, own}}}}) {
        EXPECT_TRUE(game.world().act(game.lord().id(), MsgCode::HEROENTER_DATASEND,
                                     JsonWriter().member("enterData", msg::listOf(set))));
        EXPECT_EQ(realm::heroes::onTheWall(game.lord()).at(0).id, HeroId(105));
    }
}

} // namespace
