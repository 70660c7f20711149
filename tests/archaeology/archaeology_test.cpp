#include "data/config/buildings.hpp"
#include "data/player/guide.hpp"
#include "game/gear_pieces.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/scenes.hpp"
#include "model/finds.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "rules/properties.hpp"
#include "tests/play/game.hpp"

namespace {

constexpr ItemId IRON_ORE{7011}, MILITIA_HELMET{7261}, KNIGHTS_HELMET{7262}, STEEL_PICK{7142},
    HELMET_SCROLL{7442};

void openAt(Game& game, ItemId entry)
{
    game.session();
    goToForgeArchItem(entry);
    game.wait("Button_Altas");
    game.pass(1s);
}

// Its kind stands second in the menu.
void openHelmets(Game& game)
{
    game.openOption(BUILDING_TYPE_BLACKSMITH, "addition");
    game.tapThrough({"menuLine#2"});
}

TEST(Archaeology, AHelmetIsForgedWornRefinedAndEnchantedAndTheOldOneBrokenDown)
{
    Game game("town");
    game.setUp("take 7261; take 7271; wear 7261");
    const std::int64_t power = game.user().lord.grade;
    game.openOption(BUILDING_TYPE_BLACKSMITH, "forge");
    game.tapThrough({"archDebris#5"});
    ASSERT_EQ(game.text("pitch__name"), "Knight's helmet");
    game.tapThrough({"Button_Altas"}); // there is enough for one
    EXPECT_EQ(game.text("pitch_group_num#0"), "2/6") << "as it will be";
    EXPECT_EQ(getArchItemHaveNum(KNIGHTS_HELMET), 0);
    game.pass(2s);
    EXPECT_EQ(game.text("pitch_group_num#0"), "2/6");
    EXPECT_EQ(getEquip(ITEM_USE_TYPE_ARTIFACT1)->defid, KNIGHTS_HELMET);
    EXPECT_GT(game.user().lord.grade, power);
    EXPECT_DOUBLE_EQ(propertyOf(game.user().lord.propertyValue, "DefBigType5"), 0.07);

    game.tapThrough({"close"});
    openHelmets(game);
    game.tapThrough({"Button_Addition"});
    EXPECT_TRUE(game.says("Refine a socket first"));
    game.tapThrough({"Button_refined", "Btn_upgrade"});
    EXPECT_EQ(game.text("Text_Attack"), "Refined sockets: 1");

    game.tapThrough({"Button_close", "Button_Addition", "btn_addtion"});
    game.wait("Button_confirm");
    const Attribute rolled = getEquip(ITEM_USE_TYPE_ARTIFACT1)->tmpPro.at(0);
    const double before = propertyOf(game.user().lord.propertyValue, rolled.first);
    EXPECT_EQ(game.text("list_new_att/Text_itemNum"),
              attributeValueText(rolled.second, AttributeKind::Magic));
    game.tapThrough({"Button_confirm"});
    EXPECT_DOUBLE_EQ(propertyOf(game.user().lord.propertyValue, rolled.first), before + rolled.second);
    game.tapThrough({"btn_search"});
    EXPECT_TRUE(game.says("+2.0% – +8.0%"));

    game.tapThrough({"Button_close", "close", "Button_carryabout", "Button_Addition"});
    EXPECT_FALSE(game.shows("btn_ok")) << "what is worn stays";
    const std::int64_t ore = getArchItemHaveNum(IRON_ORE);
    game.tapThrough({"bg_left/gearCell#2"});
    ASSERT_EQ(game.text("pitch__name"), "Militia helmet");
    game.tapThrough({"Button_Addition", "btn_ok"});
    EXPECT_TRUE(game.shows("archReturns"));
    EXPECT_EQ(getArchItemHaveNum(MILITIA_HELMET), 0);
    EXPECT_EQ(getArchItemHaveNum(IRON_ORE), ore + 2);
    game.pass(1s);
    EXPECT_FALSE(game.shows("archReturns"));
}

TEST(Archaeology, WhatIsUnderWayIsSentOnceHoweverItEnds)
{
    Game game("town");
    game.setUp("take 7261; give 7011 30; give 7031 30");
    for (const std::string_view ending : {"archDebris#0", "close"}) {
        const std::int64_t before = owned(game.lord(), IRON_ORE);
        openAt(game, MILITIA_HELMET);
        game.tapThrough({"Button_Altas", "btn_ok", ending});
        game.pass(3s);
        EXPECT_EQ(before - owned(game.lord(), IRON_ORE), 3) << ending;
        if (game.shows("close"))
            game.tapThrough({"close"});
    }

    game.session().user.get<GuidePart>().isCurrentInGuideState = true;
    openAt(game, MILITIA_HELMET);
    for (int press = 0; press < 3; ++press) {
        game.tap("Button_Altas");
        game.pass(400ms);
    }
    game.pass(2s);
    EXPECT_EQ(getArchItemHaveNum(MILITIA_HELMET), 5);
}

TEST(Archaeology, NothingIsMadeWhileThePageTurns)
{
    Game game("town");
    game.setUp("give 7011 30; give 7031 30");
    openAt(game, MILITIA_HELMET);
    EXPECT_TRUE(game.shows("Button_Altas"));
    game.relay().hold(MsgCode::BOOK_INIT);
    game.tapThrough({"Image_cover#1"});
    EXPECT_FALSE(game.shows("Button_Altas"));

    game.pass(30s); // until nobody waits for it any more
    game.tapThrough({"Button_Altas"});
    game.relay().pass(MsgCode::BOOK_INIT);
    game.tapThrough({"btn_ok"});
    game.pass(2s);
    EXPECT_GT(getArchItemHaveNum(MILITIA_HELMET), 1) << "that was the question";
}

TEST(Archaeology, TheAtlasOpensWhereItWasLeftAndOwnsAToolOnce)
{
    Game game("town");
    EXPECT_FALSE(betterThan(STEEL_PICK));
    openAt(game, STEEL_PICK);
    game.tapThrough({"Button_Altas"});
    game.pass(2s);
    EXPECT_EQ(game.text("pitch_have"), "Already yours");
    EXPECT_TRUE(betterThan(STEEL_PICK));
    EXPECT_FALSE(betterThan(ItemId(7132))) << "a saw is another kind";
    game.tapThrough({"close"});
    game.openOption(BUILDING_TYPE_BLACKSMITH, "forge");
    game.wait("Button_carryabout");
    EXPECT_EQ(game.text("pitch__name"), "Steel pick");
    game.relay().refuse(MsgCode::BOOK_INIT);
    game.tapThrough({"Image_cover#0"});
    game.relay().grant(MsgCode::BOOK_INIT);
    game.tapThrough({"Image_cover#0"});
    EXPECT_EQ(game.text("pitch__name"), "Militia sword") << "another tap asks for its pages again";
    game.tapThrough({"archDebris#12"});
    EXPECT_EQ(game.text("pitch_have"), "Needs a blacksmith of Lv. 22");
}

TEST(Archaeology, AMaterialLeadsToItsDigSite)
{
    Game game("town");
    openAt(game, ItemId(7263));
    game.tapThrough({"pitch_group_quality#0", "Button_point", "btn_ok"});
    EXPECT_TRUE(game.says("You lack the right tool"));
    game.tapThrough({"btn_ok"});
    game.waitUntil([] { return currentGameState() == GameState::GAME_STATE_WORLDMAP; });
}

TEST(Archaeology, TheSmithySuggestsOnlyWhatIsNew)
{
    Game game(NO_PRESET);
    game.setUp("city 8; give 7011 3; give 7031 2");
    EXPECT_EQ(haveArchItemsToForge(), MILITIA_HELMET);
    game.visit(game.plotOf(BUILDING_TYPE_BLACKSMITH));
    game.tapThrough({"customBtn"});
    EXPECT_EQ(game.text("pitch__name"), "Militia helmet");
    game.setUp("wear 7262");
    EXPECT_EQ(haveArchItemsToForge(), ItemId());
}

TEST(Archaeology, ARollThatIsCutOffChangesNothing)
{
    Game game("town");
    game.setUp("take 7261; wear 7262 2");
    openHelmets(game);
    game.tapThrough({"Button_Addition", "btn_addtion"});
    game.comeBack();
    openHelmets(game);
    game.tapThrough({"Button_Addition"});
    EXPECT_TRUE(game.shows("Text_noMagic"));
    EXPECT_TRUE(game.shows("btn_addtion"));
    EXPECT_EQ(getArchItemHaveNum(HELMET_SCROLL), 1);
}

TEST(Archaeology, ARollIsOfferedHoweverLateItsAnswerComes)
{
    Game game("town");
    game.setUp("take 7261; wear 7262 2");
    openHelmets(game);
    game.relay().hold(MsgCode::MSG_EQUIPADDITION);
    game.tapThrough({"Button_Addition", "btn_addtion"});
    game.pass(40s);
    game.relay().pass(MsgCode::MSG_EQUIPADDITION);
    game.wait("Button_confirm");
}

TEST(Archaeology, ScreensOfAPieceThatIsGoneClose)
{
    Game game("town");
    openHelmets(game);
    game.tapThrough({"Button_refined"});
    game.setUp("take 7261");
    EXPECT_FALSE(game.shows("Btn_upgrade"));
    EXPECT_TRUE(game.shows("text_no_equip"));
}

TEST(Archaeology, HeroItemsAreUsedFromTheBackpackAndGivenBackByTheirSlots)
{
    Game game(NO_PRESET);
    game.setUp("give 7311");
    openBackpackMaterials();
    game.pass(1s);
    game.tapThrough({"backpackcell#4", "Button_user"}); // behind the four tools
    EXPECT_TRUE(game.shows("left_hero_one/Image_fillable"));
    EXPECT_FALSE(game.shows("left_hero_two/Image_fillable"));
    const double before = propertyOf(game.user().lord.propertyValue, "AtkBigType1");
    game.tapThrough({"left_hero_three", "Button_Dress"});
    EXPECT_EQ(game.text("Text_wornName"), "Militia drum");
    EXPECT_DOUBLE_EQ(propertyOf(game.user().lord.propertyValue, "AtkBigType1"), before + 0.03);
    game.tapThrough({"Button_discharge"});
    EXPECT_DOUBLE_EQ(propertyOf(game.user().lord.propertyValue, "AtkBigType1"), before);
}

TEST(AttributeText, WholeNumbersAreAmountsAndFractionsShares)
{
    using enum AttributeKind;
    const std::tuple<double, AttributeKind, std::string_view> cases[]{
        {0.05, Base, "+5%"},     {12, Base, "+12"},      {-3, Base, "-3"},       {1, Magic, "+1"},
        {0.025, Magic, "+2.5%"}, {0.07, Magic, "+7.0%"}, {-0.02, Magic, "-2.0%"}};
    for (const auto& [value, kind, text] : cases)
        EXPECT_EQ(attributeValueText(value, kind), text);
}

} // namespace
