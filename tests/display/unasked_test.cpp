// Windows that the server opens by itself, with the message that otherwise answers a tap.
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "tests/play/game.hpp"

namespace {

using enum MsgCode;

TEST(OpensUnasked, EachMessageOpensItsWindowInTheCity)
{
    // Holds a message, its body and the name of the node that must then be found in the scene.
    const struct
    {
        MsgCode code;
        std::string_view content;
        std::string_view window;
    } cases[] = {
        {CITY_ARMY_INFO, "{}", "armyView"},
        {BUFF_INIT, R"({"list":[]})", "buffView"},
        {MSG_EVERYDAY_TASKINIT, R"({"list":[],"allList":[]})", "EveryDayTaskView"},
        {MSG_DAILY_PACK, R"({"list":[]})", "newDaysPackageLayer"},
        {MSG_QQ_PACKAGE, "{}", "QQPackageView"},
        {NEW_YEAR_PUSHBACK_GETDATA, R"({"rid":1071,"itemId":8209,"time":90000})", "packageShowView"},
        {DIMOND_TURNTABLE, R"({"list":[]})", "turntableView"},
        {WORLD_RANK_LIST, R"({"typeId":3,"duid":0,"list":[]})", "rankview"},
        {MSG_OCEANVIEW_SIGNUPINIT, R"({"type":1,"state":0})", "SeaWarSignUpLayer"},
    };
    // One game runs through all the cases, so each window has to be closed again before the next
    // message comes.
    Game game("town");
    for (const auto& [code, content, window] : cases) {
        game.relay().say(code, content);
        game.pass(1s);
        EXPECT_TRUE(game.stage().scene().find(window)) << window << ": " << game.driver().tree();
        game.session();
        closeScreens();
        // Gives the closed window time to leave, so that it isn't in the way of the next case or
        // of the empty screen list expected below.
        game.pass(500ms);
    }

    // The same message opened rankview above with typeId 3; here the type decides that nothing
    // opens.
    game.relay().say(WORLD_RANK_LIST, R"({"typeId":25,"list":[]})"); // belongs to an activity's own screen
    game.pass(1s);
    EXPECT_TRUE(openScreens().empty());
    // With this screen open, the sign-up message that opened a window of its own in the list above
    // must not do so again.
    game.tapThrough({"promotionBtn/Button_open"});
    game.relay().say(MSG_OCEANVIEW_SIGNUPINIT, R"({"type":1,"state":0})"); // a page of what is open
    game.pass(1s);
    EXPECT_FALSE(game.stage().scene().find("SeaWarSignUpLayer"));
}

} // namespace
