// The throne and the kingdom, played through their screens.
#include "model/kingdom.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/marches.hpp"

#include "tests/forts/fort_game.hpp"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

void openKingdom(Game& game)
{
    tapThrone(game);
    game.tapThrough({"Button_throne"});
}

double outputOf(Game& game)
{
    return propertyOf(game.user().lord.propertyValue, "OutTypeAll");
}

TEST(KingdomPlay, AnAllianceWinsTheThroneAndItsKingRules)
{
    Game king(NO_PRESET);
    Game officer(king, NO_PRESET);
    king.setUp("level 30; soldiers 110 12000; diamonds 1000; alliance Stonehearth");
    officer.setUp("alliance Stonehearth");
    const std::string kingsName = king.user().lord.name, officersName = officer.user().lord.name;
    goToMap(king);
    tapThrone(king);
    EXPECT_TRUE(king.shows("Text_preDes"));

    king.setUp("throne open");
    tapThrone(king);
    king.tapThrough({"Button_occupy", "bg/Button_Battle"});
    const Millis way = realm::war::marchesOf(king.lord()).at(0).way;
    king.setUp(concat("skip ", way / 1s + 1, "s"));
    EXPECT_THAT(king.text("Text_holder"), HasSubstr("Stonehearth"));
    king.setUp("skip 1h");
    ASSERT_EQ(realm::kingdom::stateOf(king.world()), THRONE_RULED);

    openKingdom(king);
    king.tapThrough({"Button_king", "Button_left"});
    king.type("Input_name", kingsName);
    king.tapThrough({"Button_confirm"});
    EXPECT_EQ(king.text("Text_kingName"), kingsName);
    EXPECT_NE(king.user().get<KingdomPart>().kingdon_foundationData.stock, Stock()) << "his first taxes";

    goToMap(officer);
    openKingdom(officer);
    officer.tapThrough({"Button_militaryPolicy"});
    const double before = outputOf(officer);
    king.tapThrough(
        {"post_2", "Button_left", "Button_alliance", "Table_members/Panel_cell", "Button_confirm"});
    EXPECT_EQ(king.text("post_2/Text_name"), officersName);
    EXPECT_NEAR(outputOf(officer), before + 0.08, 1e-9);

    king.tapThrough({"Button_foundation", "Button_given"});
    const Stock held = king.user().get<KingdomPart>().kingdon_foundationData.stock;
    king.type("Input_name", officersName);
    king.tapThrough({"Panel_wood/btn_add", "Panel_food/btn_reduce", "Button_confirm"});
    EXPECT_EQ(king.user().get<KingdomPart>().kingdon_foundationData.stock, held - (Stock{0, 2, 1, 1}));
    EXPECT_TRUE(king.says("has made a grant to"));

    king.tapThrough({"Button_nationalPolicy", "policy_4/Button_publish", "btn_ok"});
    EXPECT_EQ(king.text("Text_active"), "Age of learning");
    EXPECT_EQ(king.text("Text_crystal"), "0");
    EXPECT_NEAR(propertyOf(officer.user().lord.propertyValue, "TechTime"), 0.1, 1e-9);

    king.tapThrough({"Button_militaryPolicy"});
    king.setUp("crystals 300");
    officer.tapThrough({"policy_8/Button_publish", "btn_ok"}); // on a page older than his post
    EXPECT_EQ(king.text("Text_active"), "Field hospitals");
    EXPECT_EQ(king.text("Text_crystal"), "100");

    king.setUp("crystals 200; skip 71h");
    king.tapThrough({"Button_officer", "Button_militaryPolicy", "policy_8/Button_publish", "btn_ok"});
    EXPECT_EQ(king.text("Text_active"), "Field hospitals");
    king.setUp("skip 1h");
    EXPECT_TRUE(king.says("No policy is active")) << "it ends with the reign";
}

TEST(KingdomPlay, TheKingSpeaksDonatesAndHuntsALord)
{
    Game game(NO_PRESET);
    game.setUp("diamonds 0; alliance Stonehearth; throne won; crown; give 1104 3");
    goToMap(game);
    openKingdom(game);
    game.tapThrough({"Button_rename"});
    EXPECT_FALSE(game.shows("Image_mottoPrice")) << "the first words are free";
    game.type("Input_motto", "abc");
    game.tapThrough({"Button_mottoConfirm"});
    EXPECT_TRUE(game.says("at least 4 characters"));
    game.type("Input_motto", "Peace");
    game.tapThrough({"Button_mottoConfirm"});
    EXPECT_THAT(game.text("Text_notice"), HasSubstr("Peace"));
    game.setUp("diamonds 1000");
    game.tapThrough({"Button_rename", "Button_mottoConfirm"});
    EXPECT_EQ(game.user().wealth.diamond, 950);

    game.tapThrough({"Button_foundation", "Button_donate", "Button_Add"});
    EXPECT_THAT(game.text("Text_desc_left"), HasSubstr("24"));
    game.relay().hold(MsgCode::KINGDOM_FOUNDATION_DONATE);
    game.tapThrough({"Button_confirm", "kingdomView_foundation_donate/Button_close"});
    game.relay().pass(MsgCode::KINGDOM_FOUNDATION_DONATE);
    game.pass(1s);
    EXPECT_FALSE(game.shows("Table_items")) << "he has closed it";
    EXPECT_EQ(game.text("Text_total"), "324");
    game.tapThrough({"Button_donate", "Button_confirm"});
    EXPECT_FALSE(game.shows("Table_items")) << "nothing is left";
    game.relay().say(MsgCode::KINGDOM_GIVEN_ITEM, R"({"exHistory":["0,2002,OAK,Ann,,Colt,1,1,1,1"]})");
    game.pass(1s);
    EXPECT_THAT(game.text("Rich_line"), HasSubstr("No alliance"));

    game.tapThrough({"Button_militaryPolicy", "policy_7/Button_publish", "btn_ok"});
    EXPECT_EQ(game.text("Text_active"), "Forced march");
    EXPECT_TRUE(game.shows("policy_7/Text_cooling"));

    game.tapThrough({"Button_nationalPolicy", "policy_10/Button_publish", "btn_ok"});
    game.type("Input_name", game.user().lord.name);
    game.tapThrough({"Button_ok"});
    EXPECT_FALSE(game.shows("Button_nationalPolicy"));
    EXPECT_EQ(pWorldMap()->centre(), realm::homeOf(game.lord()));
}

TEST(KingdomPlay, AStrategyIsLaunchedAndGoesIntoTheChronicle)
{
    Game game(NO_PRESET);
    game.setUp("stock 100000; alliance Stonehearth; throne open");
    const std::int64_t stone = game.user().wealth.stock.stone;
    goToMap(game);
    tapThrone(game);
    game.tapThrough({"Button_strategy", "Button_launch"});
    EXPECT_FALSE(game.shows("Button_launch"));
    EXPECT_EQ(game.user().wealth.stock.stone, stone - 40000);

    tapThrone(game);
    game.tapThrough({"Button_strategy", "Button_launch"}); // too soon
    EXPECT_TRUE(game.shows("Text_countdown"));
    EXPECT_TRUE(game.says("1/2"));
    tapThrone(game);
    game.tapThrough({"Button_Throne_event"});
    EXPECT_THAT(game.text("Rich_line"), HasSubstr("Stone throw"));
}

} // namespace
