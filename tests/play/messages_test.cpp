#include "engine/base/log.hpp"
#include "net/codes.hpp"
#include "receive.hpp"
#include "tests/any_content.hpp"
#include "tests/expected_log.hpp"

// Whatever the server sends, the player plays on.
TEST(Play, NoMessageEndsTheGame)
{
    const ToleratedLog nameless("there are no words for the refusal");
    const ToleratedLog unsellable("A pack is sold as the unknown product");
    Game game;
    game.enterCity();
    std::vector<std::string> contents = damagedContents();
    contents.push_back(soundContent());
    contents.push_back("{}");
    for (const MsgInfo& message : allMessages()) {
        if (message.code == MsgCode::AUTH_SIGN_RELOGIN)
            continue; // rightly leads back to the login screen
        SCOPED_TRACE(message.name);
        for (const std::string& content : contents)
            receive(game, message.code, content);
        game.pass(20ms);
    }
    game.pass(5s);
    while (game.shows("Image_levelUp/Button_close")) // one for each level that was told
        game.tapThrough({"Image_levelUp/Button_close"});
    game.tapThrough({"homeBtn/Button_open"}); // the news of a sea war has rightly taken him to sea
    game.pass(5s);
    while (game.shows("kingdomView_Cross_Out/Panel_Touch")) // each result of the cross-server war waits
        game.tapThrough({"kingdomView_Cross_Out/Panel_Touch"});
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}
