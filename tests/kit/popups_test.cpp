// The pop-ups that the whole game shares: of items, of amounts, of help.
#include "data/item_amounts.hpp"
#include "engine/draw/textures.hpp"
#include "kit/amount_picker.hpp"
#include "kit/help.hpp"
#include "kit/item_popups.hpp"
#include "kit/rich_markup.hpp"
#include "kit_test.hpp"

using Popups = KitTest;

TEST(ItemAmounts, AreReadInAllTheirForms)
{
    const ItemAmounts both{{FOOD_GET, 5}, {WOOD_GET, 10}};
    // The same list comes as an array, as an array within a string, or as id:count pairs, where a
    // third part and a closing comma are ignored. An id alone counts once. Whatever is broken or
    // empty gives an empty list and no error.
    const std::vector<std::pair<std::string, ItemAmounts>> cases{
        {R"([[9001,5],["9002","10"]])", both},
        {R"("[[9001,5],[9002,10]]")", both},
        {R"("9001:5,9002:10:3,")", both},
        {R"("9001")", {{FOOD_GET, 1}}},
        {R"("[[9001,5")", {}},
        {R"([7,[],["x",1]])", {}},
        {R"("")", {}},
        {"null", {}},
    };
    for (const auto& [json, items] : cases)
        EXPECT_EQ(readItemAmounts((*Json::parse(concat(R"({"items":)", json, '}')))["items"]), items) << json;
}

TEST_F(Popups, OpenedBoxesMultiplyTheirListAndTellOnlyOfAConfirmation)
{
    int confirmed = 0;
    for (const std::string_view button : {"Button_close", "Button_MoreInfo"}) {
        // 25 food in each of 4 boxes makes 100. Both buttons close the pop-up, but only
        // Button_MoreInfo calls back, hence one confirmation from two rounds.
        open<GiftDetailCell>(ItemAmounts{{FOOD_GET, 25}}, OpenedBoxes{4, [&] { ++confirmed; }});
        pass(300ms);
        EXPECT_EQ(text("promotion_title"), "Rewards");
        EXPECT_EQ(text("p_reward_num"), "100");
        driver_.tap(Vec2{10, 10});
        EXPECT_EQ(tap(button), "") << "a tap beside it leaves it open";
        EXPECT_TRUE(openScreens().empty());
    }
    EXPECT_EQ(confirmed, 1);
}

TEST_F(Popups, AnUnknownRewardDoesNotHideTheOthers)
{
    const ExpectedLog unknown("unknown item 77777");
    // The unknown item is logged and left out, so wood is the first reward with a name.
    open<GiftDetailCell>(ItemAmounts{{ItemId(77777), 1}, {WOOD_GET, 3}});
    EXPECT_EQ(text("promotion_title"), "Contents");
    EXPECT_EQ(text("p_reward_name"), "Wood");
}

TEST_F(Popups, AnAmountStaysBetweenItsBounds)
{
    std::vector<int> confirmed;
    const auto pick = [&](int one, int other) {
        open<ChooseAmountView>(
            AmountStyle{.minValue = one, .maxValue = other, .addStep = 5, .confirmCallback = [&](int amount) {
                            confirmed.push_back(amount);
                        }});
        pass(300ms);
    };
    // The bounds are given the wrong way round and still mean 1 to 12, starting at 1.
    pick(12, 1);
    EXPECT_EQ(text("Text_maxWorker"), "/12");
    std::string amounts;
    for (const char sign : std::string_view("++++----+")) {
        tap(sign == '+' ? "btn_add" : "btn_reduce");
        amounts += text("maxfarmer_curNum") + ' ';
    }
    // Steps of 5 stop at the bounds: 11 goes to 12 and not 16, and 2 goes to 1 and not -3. From
    // there the next step leads to 6.
    EXPECT_EQ(amounts, "6 11 12 12 7 2 1 1 6 ");
    tap("btn_ok");

    pick(100, 110);
    // A tap in the middle of the slider gives the middle of 100 to 110, so it starts at the lower
    // bound and not at 0.
    tap("Slider_worker");
    EXPECT_EQ(text("maxfarmer_curNum"), "105") << "the slider spans the bounds";
    driver_.tap(Vec2{10, 10});
    EXPECT_TRUE(openScreens().empty());
    // Closing with a tap beside the pop-up confirms nothing, so the 105 never arrives.
    EXPECT_EQ(confirmed, std::vector{6});
}

TEST_F(Popups, HelpHasItsTitleAndItsLinesAndScrolls)
{
    showHelp(HELP_GOD_BATTLE);
    EXPECT_EQ(text("Text_title"), "Rules");
    showHelp(HELP_HEROES);
    pass(300ms);
    EXPECT_EQ(text("Text_title"), "Help");
    const std::string words = stage_.scene().find<Text>("Text_Info")->text();
    // Line breaks in the help must have become real ones, with no backslash left over.
    EXPECT_TRUE(words.find("\n\n") != words.npos && words.find('\\') == words.npos);
    EXPECT_GT(stage_.scene().find<ScrollView>("infoList")->furthest().y, 0);
    // A tap on the text must leave the help open; only one beside it closes it.
    tap("infoList");
    EXPECT_FALSE(openScreens().empty());
    driver_.tap(Vec2{10, 10});
    EXPECT_TRUE(openScreens().empty());
}

TEST_F(Popups, ItemsInATextHaveTheirPictureSizeAndCount)
{
    // The ids are hexadecimal: 2329 is 9001, the food that gets its count below, and 232a is 9002,
    // wood, which gets none.
    auto runs = parseRichText("<pet3232,002329>icon/gift&<txt0018,000000> &<pet3232,00232a>nothing/like/it&");
    giveCounts(runs, {{FOOD_GET, 500}});
    auto& words = stage_.scene().make<RichText>();
    words.setPosition({400, 300});
    words.show(richRuns(runs));
    words.arrange();
    EXPECT_EQ(find("itemCell")->size().width, 64);
    // More than the picture's width lies between the two, because the space in the text takes its
    // own room.
    EXPECT_GT(driver_.find("itemCell#1")->position().x, driver_.find("itemCell#0")->position().x + 64);
    EXPECT_EQ(dynamic_cast<Image*>(driver_.find("Image_icon#0"))->picture(),
              &textures().picture("icon/gift"));
    EXPECT_EQ(text("itemCell#0"), "500");
    EXPECT_EQ(text("itemCell#1"), "");
    tap("itemCell#1");
    EXPECT_EQ(text("simpleTipsLayer"), "Wood");
}
