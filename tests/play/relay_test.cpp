// What stands between client and realm in all tests that play with another server's habits.
#include "game.hpp"
#include "net/msg/chat.hpp"
#include "net/msg/statistics.hpp"

TEST(Relay, ChangesWhatTheClientHears)
{
    Game game;
    game.enterCity();
    Relay& relay = game.relay();
    const auto heardAfter = [&game](std::string_view commands) {
        game.setUp(commands);
        return game.user().wealth.diamond;
    };

    EXPECT_EQ(heardAfter("diamonds 10"), 10);
    relay.drop(MsgCode::ROLE_GEM_UPDATE);
    EXPECT_EQ(heardAfter("diamonds 20"), 10);
    relay.hold(MsgCode::ROLE_GEM_UPDATE);
    EXPECT_EQ(heardAfter("diamonds 30"), 10);
    relay.pass(MsgCode::ROLE_GEM_UPDATE);
    EXPECT_EQ(heardAfter(""), 30);
    relay.edit(MsgCode::ROLE_GEM_UPDATE, [](const Json& news) { return changed(news, "value", 7); });
    EXPECT_EQ(heardAfter("diamonds 40"), 7);
    relay.say(MsgCode::ROLE_GEM_UPDATE, R"({"value":8})");
    EXPECT_EQ(heardAfter(""), 8);
}

TEST(Relay, AnswersInTheRealmsPlace)
{
    Game game;
    game.enterCity();
    Relay& relay = game.relay();
    const std::size_t before = relay.asked(MsgCode::GET_CHAT_RECORD).size();
    std::vector<Outcome> ended;
    std::vector<Scoped> asked;
    const auto ask = [&](const Request& request = msg::getChatRecord()) {
        asked.push_back(
            game.session().send(request, {.ended = [&ended](Outcome outcome) { ended.push_back(outcome); }}));
        game.pass(1s);
    };

    relay.refuse(MsgCode::GET_CHAT_RECORD);
    ask();
    relay.ignore(MsgCode::GET_CHAT_RECORD);
    ask();
    relay.grant(MsgCode::GET_CHAT_RECORD);
    relay.repeat(MsgCode::GET_CHAT_RECORD);
    ask(); // one answer for each of both
    EXPECT_EQ(ended, (std::vector{Outcome::Refused, Outcome::Answered, Outcome::Answered}));
    ask(msg::msgaddstatistics(8)); // no message answers it, and it doesn't wait for one
    EXPECT_EQ(ended.size(), 4);
    EXPECT_EQ(relay.asked(MsgCode::GET_CHAT_RECORD).size(), before + 3);
}
