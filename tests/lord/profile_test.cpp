#include "data/number_text.hpp"
#include "engine/ui/widgets.hpp"
#include "game/open/lord.hpp"
#include "model/finds.hpp"
#include "model/lord.hpp"
#include "realm/goods.hpp"
#include "tests/play/game.hpp"

namespace {

constexpr ItemId MILITIA_HELMET{7261}, NIGHT_HELMET{7263}, LETTER_OF_NAME{1291};

void tryName(Game& game, std::string_view name)
{
    game.stage().scene().find<TextInput>("Panel_input")->setText(name);
    game.tapThrough({"doBtn"});
}

TEST(Profile, ItShowsTheRecordAndFollowsIt)
{
    Game game("town");
    game.tapThrough({"userInfoBtn"});
    EXPECT_EQ(game.text("overlordView/Text_name"), game.user().lord.name);
    EXPECT_EQ(game.text("Text_Conquer"), "0/44");
    const std::int64_t food = game.user().wealth.perHour.food;
    game.setUp("lands 20");
    EXPECT_GT(game.user().wealth.perHour.food, food);
    EXPECT_EQ(game.text("Text_FoodPer"), shortNumber(game.user().wealth.perHour.food) + "/h");
    game.setUp("take 9007 30");
    EXPECT_EQ(game.text("Text_perNum_strength"), "70/100");
    game.tapThrough({"Button_strength"});
    EXPECT_TRUE(game.says("Next point of energy: 05:5"));

    game.tapThrough({"Button_about"});
    EXPECT_EQ(game.text("Text_Title"), "Knights and castles");
    game.tapThrough({"boxBg"});
    EXPECT_FALSE(game.shows("boxBg"));
    game.tapThrough({"Button_MoreInfo"});
    EXPECT_TRUE(game.says("Free finishing"));
}

TEST(Profile, GearIsChangedInItsSlotAndLastsOverARestart)
{
    Game game(NO_PRESET);
    game.setUp("wear 7261 2; give 7263");
    game.tapThrough({"userInfoBtn"});
    EXPECT_TRUE(game.shows("left_equip_one/left_have_dress"));
    EXPECT_TRUE(game.shows("left_equip_one/star2"));
    EXPECT_FALSE(game.shows("left_equip_one/star3"));
    EXPECT_FALSE(game.shows("left_equip_two/left_have_dress"));

    game.tapThrough({"left_equip_one"});
    EXPECT_EQ(game.text("Button_equip"), "Take off") << "what is worn stands first";
    game.tapThrough({"Table_gear/gearCell#1", "Button_equip"});
    EXPECT_EQ(getEquip(ITEM_USE_TYPE_ARTIFACT1)->defid, NIGHT_HELMET);
    EXPECT_EQ(game.text("text_equip_att_1/Text_itemNum"), "+12%");
    game.tapThrough({"Button_equip"});
    EXPECT_TRUE(game.says("Taken off"));
    EXPECT_EQ(getEquip(ITEM_USE_TYPE_ARTIFACT1), nullptr);

    game.setUp("take 7263"); // the chosen piece goes while its screen is open
    game.tapThrough({"Button_equip"});
    game.comeBack();
    game.session();
    EXPECT_EQ(getEquip(ITEM_USE_TYPE_ARTIFACT1)->defid, MILITIA_HELMET);
    EXPECT_EQ(getEquip(ITEM_USE_TYPE_ARTIFACT1)->holeNum, 2);
}

TEST(Profile, TheFirstNameBringsAGiftTheNextCostsALetterThenDiamonds)
{
    Game game(NO_PRESET);
    game.setUp("give 1291; diamonds 100");
    game.tapThrough({"userInfoBtn", "Button_rename"});
    tryName(game, "     ");
    EXPECT_TRUE(game.says("Enter a new name first"));
    tryName(game, "Ada");
    EXPECT_TRUE(game.says("too short"));
    game.tapThrough({"btn_ok"});
    tryName(game, "张");
    EXPECT_TRUE(game.says("too short. Use 2 to 10 characters"));
    game.tapThrough({"btn_ok"});
    tryName(game, "Kỳ");
    EXPECT_TRUE(game.says("too short. Use 3 to 13 characters"));
    game.tapThrough({"btn_ok"});
    tryName(game, "Александр Великий");
    EXPECT_TRUE(game.says("Use 3 to 16 characters"));
    game.tapThrough({"btn_ok"});
    tryName(game, "Rowan");
    EXPECT_EQ(game.text("overlordView/Text_name"), "Rowan");
    EXPECT_EQ(game.user().wealth.diamond, 200);

    game.tapThrough({"close", "bagBtn/Button_open", "Button_user"});
    EXPECT_EQ(game.text("price"), " x 1");
    tryName(game, "João");
    EXPECT_EQ(owned(game.lord(), LETTER_OF_NAME), 0);
    EXPECT_EQ(game.user().wealth.diamond, 200);

    game.tapThrough({"Button_cancel", "userInfoBtn", "Button_rename"});
    EXPECT_EQ(game.text("price"), "200");
    tryName(game, "Isolde");
    game.tapThrough({"btn_ok", "close"});
    EXPECT_EQ(game.text("uname"), "Isolde");
    EXPECT_EQ(game.user().wealth.diamond, 0);
}

TEST(Profile, AForcedChangeStaysUntilANameIsGranted)
{
    Game game(NO_PRESET);
    Game other(game, NO_PRESET);
    other.tapThrough({"userInfoBtn", "Button_rename"});
    tryName(other, "Rowan");

    game.session();
    bool done = false;
    openLordChangeName(NameChange::TYPE_FORCE_CHANGE, [&done] { done = true; });
    game.pass(1s);
    EXPECT_FALSE(game.shows("close"));
    tryName(game, "rowan");
    EXPECT_TRUE(game.says("This name is taken"));
    EXPECT_FALSE(done);
    game.tapThrough({"Button_randomName"});
    game.type("Panel_input", "Ash");
    EXPECT_EQ(game.text("Panel_input"), "Ash") << "what is typed takes the proposal's place";
    game.tapThrough({"Button_randomName", "doBtn"});
    EXPECT_TRUE(done);
    EXPECT_FALSE(game.shows("doBtn"));
}

TEST(Profile, TheChosenFaceStandsOnTheDisplayForGood)
{
    Game game("town");
    game.tapThrough({"userInfoBtn", "Button_head", "Panel_Icon#1", "Button_close", "close"});
    EXPECT_TRUE(game.shows("Image_heroFace"));
    const HeroId face = lordsFace();
    game.comeBack();
    game.session();
    EXPECT_EQ(lordsFace(), face);
    game.tapThrough({"userInfoBtn", "Button_head", "Panel_Icon#0", "Button_close", "close"});
    EXPECT_FALSE(game.shows("Image_heroFace"));
}

} // namespace
