#include "net/codes.hpp"
#include "realm/shield.hpp"
#include "tests/play/game.hpp"

namespace {

constexpr std::string_view SIGN = "icon_protected/Button_open", TIME = "icon_protected/Text_time";

TEST(Shield, ANewcomersLastsUntilTheTownCentreHasGrown)
{
    Game game(NO_PRESET);
    EXPECT_EQ(game.text(TIME), "--:--:--");
    game.tapThrough({SIGN});
    EXPECT_TRUE(game.says("Newcomer shield"));
    game.setUp("city 7; skip 30d; diamonds 1000");
    EXPECT_TRUE(isShielded(game.lord()));
    game.openOption(BUILDING_TYPE_CENTER, "guard");
    game.tapThrough({"Button_study", "btn_ok"});
    EXPECT_TRUE(game.says("before Town Centre Lv. 8"));
    EXPECT_EQ(game.user().wealth.diamond, 1000) << "nobody pays for a second one";
    game.tapThrough({"close"});
    game.setUp("city 8");
    EXPECT_FALSE(isShielded(game.lord()));
    EXPECT_FALSE(game.shows(SIGN));
}

TEST(Shield, ARaisedOneStandsOnTheDisplayEndsAndRests)
{
    Game game(NO_PRESET);
    game.setUp("city 8; diamonds 1000");
    game.openOption(BUILDING_TYPE_CENTER, "guard");
    game.tapThrough({"Button_study", "btn_ok", "close"});
    EXPECT_EQ(game.user().wealth.diamond, 800);
    EXPECT_TRUE(game.text(TIME).starts_with("06:59:")) << game.text(TIME);
    EXPECT_TRUE(game.world().act(game.lord().id(), MsgCode::ROLE_PROTECTED));

    game.comeBack(2h);
    EXPECT_TRUE(game.text(TIME).starts_with("04:59:")) << game.text(TIME);
    game.openOption(BUILDING_TYPE_CENTER, "guard");
    game.tapThrough({"Button_drop"});
    EXPECT_TRUE(game.says("only be dropped in its first hour"));

    game.setUp("skip 5h");
    EXPECT_FALSE(isShielded(game.lord()));
    EXPECT_TRUE(game.says("Cooling down"));
    EXPECT_FALSE(game.shows("Button_study"));
    game.setUp("skip 10h");
    EXPECT_TRUE(game.shows("Button_study"));
}

TEST(Shield, AnItemRaisesItAndDiamondsEndTheRestAfterADrop)
{
    Game game(NO_PRESET);
    game.setUp("city 8; diamonds 499; give 94 1");
    game.openOption(BUILDING_TYPE_CENTER, "guard");
    game.tapThrough({"Button_study", "Button_drop", "btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, 499);
    EXPECT_FALSE(isShielded(game.lord()));
    EXPECT_TRUE(game.world().act(game.lord().id(), MsgCode::ROLE_PROTECTED));
    game.setUp("diamonds 500");
    game.tapThrough({"Button_study_0", "btn_ok"});
    EXPECT_EQ(game.user().wealth.diamond, 0);
    EXPECT_EQ(game.text("Button_study/Text_detail"), "× 200");
}

} // namespace
