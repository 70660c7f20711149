// Every message, damaged, while the screens are open that listen to it.
#include "city/city_view.hpp"
#include "engine/base/log.hpp"
#include "game/activity_page.hpp"
#include "random_player.hpp"
#include "tests/any_content.hpp"
#include "tests/expected_log.hpp"
#include "ways.hpp"

namespace {

// The pages of all activities at once, each as its window makes it.
void openActivityPages()
{
    for (const PageKind& kind : ActivityPages::all()) {
        keepDetail(*Json::parse(concat("{\"activityId\":", kind.id.number(), '}')));
        if (auto page = kind.make({.id = kind.id, .reply = {}}))
            showScreen(std::move(page));
    }
}

void say(Game& game, MsgCode code, const Json& content)
{
    Session& session = game.session();
    const Server shown = session.crossMapShown ? Server::Cross : Server::Game;
    session.messages.receive(session, Content(code, shown, content));
}

// The page of an activity hears only what names it.
void sayToActivities(Game& game, MsgCode code, std::string_view content)
{
    for (const PageKind& kind : ActivityPages::all())
        say(game, code, *Json::parse(concat("{\"activityId\":", kind.id.number(), ',', content.substr(1))));
}

// Rightly, to the login screen or to sea.
bool leadsAway(MsgCode code)
{
    return code == MsgCode::AUTH_SIGN_RELOGIN ||
           (code == MsgCode::MSG_OCEAN_WAR_INFO && currentGameState() != GameState::GAME_STATE_OCEAN);
}

// Each code once, with one of its damaged contents.
void sayEverything(Game& game, Soak& chance)
{
    // A long run goes further than a usual check.
    static const std::vector<std::string> texts =
        std::getenv("SOAK_SECONDS") ? damagedMembers() : damagedContents();
    static const std::vector<Json> contents = [] {
        std::vector<Json> parsed;
        for (const std::string& text : texts)
            parsed.push_back(*Json::parse(text));
        return parsed;
    }();
    const bool toActivities = openScreen<ActivityPage>();
    for (const MsgInfo& message : allMessages()) {
        if (leadsAway(message.code))
            continue;
        const std::size_t which = std::size_t(chance.below(std::int64_t(contents.size())));
        SCOPED_TRACE(concat(message.name, ", content ", which));
        say(game, message.code, contents[which]);
        if (toActivities &&
            (message.code == MsgCode::ACTIVITY_INIT_VIEW || message.code == MsgCode::ACTIVITY_UPDATE_DETAIL))
            sayToActivities(game, message.code, texts[which]);
    }
}

class OpenScreens : public testing::Test
{
protected:
    void outlive(const Way& way)
    {
        SCOPED_TRACE(way.name);
        if (std::exchange(preset_, way.preset) != way.preset) {
            player_.reset();
            player_.emplace(game_.emplace(way.preset), chance_);
        } else {
            player_->comeBack(); // what was said to the last one is forgotten
        }
        game_->waitUntil([] { return mainCity() && mainCity()->opened(); }, 60s);
        way.open();
        game_->waitUntil([&way] { return currentGameState() == way.scene; }, 60s);
        game_->pass(1s);
        EXPECT_TRUE(!openScreens().empty() || way.scene != GameState::GAME_STATE_CITY);
        for (int pages = 0; pages < 3; ++pages) {
            sayEverything(*game_, chance_);
            game_->pass(300ms);
            player_->tap();
        }
        ASSERT_FALSE(HasFailure()) << player_->story();
    }

    Soak chance_{1};

private:
    const ToleratedLog refusal_{"there are no words for the refusal"}, picture_{"there is no picture "},
        product_{"is sold as the unknown product"}, notice_{"showNoticeWithCfg : id = "},
        packs_{"The gift packs have come without their list"}, prizes_{"The election has no prizes"};
    std::string_view preset_;
    std::optional<Game> game_;
    std::optional<RandomPlayer> player_;
};

TEST_F(OpenScreens, OfActivitiesOutliveDamagedMessages)
{
    while (chance_.goesOn())
        ASSERT_NO_FATAL_FAILURE(outlive({"activity pages", openActivityPages}));
}

// A share each, which run side by side.
constexpr int SHARES = 5;
class AllOpenScreens : public OpenScreens, public testing::WithParamInterface<int>
{};

TEST_P(AllOpenScreens, OutliveDamagedMessages)
{
    while (chance_.goesOn())
        for (std::size_t way = std::size_t(GetParam()); way < std::size(WAYS); way += SHARES)
            ASSERT_NO_FATAL_FAILURE(outlive(WAYS[way]));
}
INSTANTIATE_TEST_SUITE_P(Play, AllOpenScreens, testing::Range(0, SHARES));

} // namespace
