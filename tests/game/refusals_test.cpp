#include "net/codes.hpp"
#include "server_test.hpp"
#include "tests/expected_log.hpp"

namespace {

class Refusals : public ServerTest
{
protected:
    // What the player reads after that refusal.
    std::string shown(std::string_view alert)
    {
        say(MsgCode::ERROR_ALERT, alert);
        pass(1s);
        const std::string read = !find("msg")                  ? "tip: " + text("Text_tip")
                                 : driver_.shows("btn_cancel") ? "question: " + text("msg")
                                                               : "dialog: " + text("msg");
        closeScreens();
        pass(3s);
        return read;
    }
};

TEST_F(Refusals, EndInWords)
{
    const ExpectedLog unknown("there are no words for the refusal NEVER_HEARD_OF");
    const std::pair<const char*, const char*> cases[] = {
        {R"({"alert":"FOOD_NOT_ENOUGH","alertType":2})",
         "tip: Not enough food. Harvest your mills or use food items."},
        {R"({"alert":"FOOD_NOT_ENOUGH","alertType":1})",
         "dialog: Not enough food. Harvest your mills or use food items."},
        {R"({"alert":"FOOD_NOT_ENOUGH","alertType":3,"content":["5"]})",
         "tip: Not enough food. Harvest your mills or use food items."},
        {R"({"alert":"CHAT_LEVEL_NOT_ENOUGH","alertType":2,"content":[7]})",
         "tip: You can chat here from Town Centre Lv. 7 on"},
        {R"({"alert":"NEVER_HEARD_OF","alertType":2})", "tip: NEVER_HEARD_OF"},
    };
    for (const auto& [alert, expected] : cases)
        EXPECT_EQ(shown(alert), expected) << alert;
}

TEST_F(Refusals, OfAnUnknownKindAreNotShown)
{
    say(MsgCode::ERROR_ALERT, R"({"alert":"FOOD_NOT_ENOUGH","alertType":4})");
    pass(500ms);
    EXPECT_FALSE(find("msg") || find("Text_tip"));
}

// Those that lead on to something do so in one way only; in any other they are words.
TEST_F(Refusals, AreShownAsTheServerWishes)
{
    const std::pair<const char*, std::array<const char*, 3>> cases[] = {
        // as a dialog, a red tip, a white tip
        {"FOOD_NOT_ENOUGH", {"dialog", "tip", "tip"}},
        {"LAND_THAN_MAX", {"question", "tip", "tip"}},
        {"PROTECTED_IN_PVP", {"question", "tip", "tip"}},
        {"OTHER_LOGIN", {nullptr, "tip", "tip"}},                // ends the game, see the scenes
        {"FAMILY_APPLY_NEED_BUY_PAK", {"dialog", "tip", "tip"}}, // names no pack here
        {"CHAT_LEVEL_NOT_ENOUGH", {"dialog", "tip", "tip"}},
        {"TEAM_THAN_MAX", {"dialog", "tip", "tip"}},
        {"TROOP_FULL", {"tip", "tip", "tip"}}, // no level of his would add a march
    };
    for (const auto& [alert, ways] : cases)
        for (int way = 1; way <= 3; ++way)
            if (const char* const expected = ways[std::size_t(way - 1)]) {
                const std::string read =
                    shown(JsonWriter().member("alert", alert).member("alertType", way).text());
                EXPECT_EQ(read.substr(0, read.find(':')), expected) << alert << " as " << way;
            }
    EXPECT_EQ(session_->game.state(), Connection::State::Connected);
    EXPECT_EQ(arrived_, std::vector<MsgCode>());
}

TEST_F(Refusals, OfferAWayPastThem)
{
    say(MsgCode::ERROR_ALERT, R"({"alert":"PROTECTED_IN_PVP","alertType":1})");
    pass(1s);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_EQ(arrived_, std::vector{MsgCode::CANCALPROTECTSTATE});
}

} // namespace
