/*
 * Places small pieces of the kit straight into the scene and reads back what they show. The tests
 * fill the same piece several times with other values, since a piece is reused and nothing of its
 * earlier contents may remain. Two of them follow a tap further, to the pop-up of an item or the
 * question about a lacking resource. The last one goes through the real activities in each
 * language of the build profile.
 */
#include "data/config/activities.hpp"
#include "engine/ui/scroll_view.hpp"
#include "kit/activity_head.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/motion.hpp"
#include "kit/pieces.hpp"
#include "kit_test.hpp"

namespace {

struct PiecesTest : KitTest
{
    // Loads a layout into the scene without a screen around it, away from the edges so that it can
    // be tapped. The scene owns the piece.
    Panel& place(std::string_view layout)
    {
        Panel& piece = stage_.scene().add(loadLayout(layout));
        piece.setPosition({600, 400});
        return piece;
    }
};

} // namespace

TEST_F(PiecesTest, AnItemShowsItsWorthAndExplainsItself)
{
    const ItemId speedUp(1104);
    const ItemRow& row = session_->config[speedUp];
    Panel& cell = place("itemCell");
    showItem(cell, speedUp, 12'500);
    EXPECT_EQ(text("Text_count"), "12.5 K");
    EXPECT_EQ(text("Text_worth"), row.showtxt);
    EXPECT_EQ(cell.look(), getQuality(row.quality));
    tap("itemCell");
    // The pop-up gets time to open before it is read and closed again. It tells the full count of
    // 12,500 that the cell shortens to 12.5 K.
    pass(300ms);
    EXPECT_EQ(text("prop_name"), row.name);
    EXPECT_EQ(text("prop_num"), "x12,500");
    tap("Button_5");

    showItem(cell, speedUp);
    EXPECT_FALSE(find("Text_count")->visible()) << "one needs no number";
    tap("itemCell");
    EXPECT_FALSE(find("prop_num")->visible());
}

TEST_F(PiecesTest, WhatIsMissingOffersMore)
{
    int more = 0;
    Panel& line = place("costLine");
    line.setSize({420, 62});
    Cost cost{
        .picture = "icon/stone", .name = "Stone", .need = 18'500, .have = 9'120, .getMore = [&] { ++more; }};
    showCost(line, cost);
    EXPECT_EQ(text("Text_amount"), "9,120 / 18,500");
    EXPECT_EQ(tap("Button_more"), "");
    EXPECT_EQ(more, 1);

    // From here the numbers are too long to be written out, so both are shortened.
    cost.need = 26'000'000;
    cost.have = 12'345'678;
    showCost(line, cost);
    EXPECT_EQ(text("Text_amount"), "12.3 M / 26.0 M");
    // Both would round to 26.0 M, so they are written out in full to show that something is still
    // lacking.
    cost.have = 25'999'000;
    showCost(line, cost);
    EXPECT_EQ(text("Text_amount"), "25,999,000 / 26,000,000") << "26.0 M of 26.0 M would be enough";

    // Once there is enough, only the need is told, and the tick takes the place of the button.
    cost.need = 18'500;
    cost.have = 20'000;
    showCost(line, cost);
    EXPECT_EQ(text("Text_amount"), "18,500");
    EXPECT_TRUE(driver_.shows("Image_tick"));
    EXPECT_FALSE(find("Button_more")->visible());
}

TEST_F(PiecesTest, APriceNamesWhatIsLackingAndLeadsToIt)
{
    // Static, so that the provided function can reach it without a capture.
    static std::string wanted;
    provide(openResourceItems, [](std::string_view key) { wanted = key; });
    session_->user.wealth.stock = {.food = 500, .wood = 0, .stone = 20, .gold = 0};
    const Stock price{.food = 500, .stone = 21};
    addLayout("costs",
              R"(<layout name="costs" size="420 200"><column name="Panel_costs" width="420"/></layout>)");
    Node& lines = *place("costs").find("Panel_costs");
    // Wood and gold cost nothing and get no line, which leaves food and stone, in this order.
    // Exactly 500 food for a price of 500 counts as enough.
    showCosts(lines, price);
    ASSERT_EQ(lines.children().size(), 2u);
    EXPECT_EQ(Form(*lines.children()[1]).the<Text>("Text_amount").text(), "20 / 21");

    EXPECT_FALSE(tellShortage({.food = 500, .stone = 20}));
    // Only stone is short, by one. The shortage opens a question, and its OK asks for the items of
    // that resource.
    ASSERT_TRUE(tellShortage(price));
    pass(300ms);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_EQ(wanted, "stone");
}

TEST_F(PiecesTest, NothingCanBeTappedWhilePanelsMove)
{
    int taps = 0;
    auto& out = stage_.scene().make<Button>("gold");
    auto& in = stage_.scene().make<Button>("plain");
    stage_.scene().setSize({1280, 720});
    in.setName("Button_in");
    in.setSize({212, 64});
    in.setPosition({0, 100});
    in.onClick([&] { ++taps; });
    leftOutRightIn(out, in);
    pass(400ms);
    // Half way through the move, the tap has to be refused with a reason.
    EXPECT_NE(tap("Button_in"), "");
    out.remove(); // a panel that goes must not leave its blocker behind
    pass(400ms);
    EXPECT_EQ(in.position().x, 640);
    EXPECT_EQ(tap("Button_in"), "");
    EXPECT_EQ(taps, 1);
}

// Whoever has to scroll for the last words may never find them.
TEST_F(PiecesTest, TheRulesOfEveryActivityFitItsHeadInAllLanguages)
{
    Panel& head = place("activityHead");
    for (const std::string& language : BuildProfile().languages) {
        // A fresh Config for each language keeps the session's own texts and rows as they are.
        Config config;
        ASSERT_TRUE(config.loadAll(resources(), language));
        for (const ActivityRow& row : config.all<ActivityRow>()) {
            if (row.id == ACTIVITY_ID_CONSUMPTION)
                continue; // its page lists them below
            showActivityHead(head, row.banner, row.name, row.desc);
            // Nothing left to scroll means that the rules fit as a whole.
            EXPECT_EQ(head.find<ScrollView>("Panel_rules")->furthest().y, 0)
                << language << ' ' << row.id.number() << ": " << row.desc;
        }
    }
}
