#include "server_test.hpp"

#include "engine/draw/offscreen.hpp"
#include "engine/draw/texture.hpp"
#include "engine/draw/textures.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/reconnect.hpp"
#include "game/scenes.hpp"
#include "kit/node_pool.hpp"

namespace {

int loginScreens = 0;
std::vector<CityEntry> entries;

class Scenes : public ServerTest
{
protected:
    Scenes()
    {
        provide(backToLogin, [] { ++loginScreens; });
        provide(enterCity, [](CityEntry entry) {
            entries.push_back(entry);
            showScene(GameState::GAME_STATE_CITY, std::make_unique<Node>("city"));
        });
        session_->part<LastSignIn>() = {.loginUrl = [] { return "http://127.0.0.1:4000/login"; },
                                        .gameServer = GAME};
    }
    void play() { showScene(GameState::GAME_STATE_CITY, std::make_unique<Node>("city")); }
    [[nodiscard]] bool asks() { return find("btn_ok") != nullptr; }
    // Until the login screen comes, once the link is lost.
    int triesToReconnect()
    {
        play();
        server_.reset();
        pass(1s);
        serve();
        int tries = 0;
        for (loginScreens = 0; loginScreens == 0 && asks() && tries < 9; ++tries) {
            EXPECT_EQ(tap("btn_ok"), "");
            pass(31s); // as long as an answer is waited for
        }
        EXPECT_EQ(loginScreens, 1);
        EXPECT_FALSE(asks());
        return tries;
    }
};

TEST_F(Scenes, ChangeWhenTheServerAnswers)
{
    doSceneSwitch(enterCity, CityEntry::First);
    doSceneSwitch(enterCity, CityEntry::Return); // the later one holds
    EXPECT_TRUE(entries.empty());
    pass(200ms);
    EXPECT_EQ(entries, std::vector{CityEntry::Return});
    EXPECT_TRUE(isInGameState());
    pass(30s); // each heartbeat is an answer too
    EXPECT_EQ(entries.size(), 1U);
}

TEST_F(Scenes, LeaveOnlyHeroCardsInThePool)
{
    const PoolTag card{PoolKind::SERVANT_CELL, 3}, figure{PoolKind::HERO_MODEL, 3};
    addGlobalPoolItem(card, std::make_unique<Node>("card"));
    addGlobalPoolItem(figure, std::make_unique<Node>("figure"));
    addGlobalPoolItem(figure, std::make_unique<Node>("figure"));
    EXPECT_FALSE(getGlobalPoolItem({PoolKind::HERO_MODEL, 4}));
    EXPECT_EQ(getGlobalPoolItem(figure)->name(), "figure");

    play();
    EXPECT_FALSE(getGlobalPoolItem(figure));
    EXPECT_TRUE(getGlobalPoolItem(card));
    EXPECT_FALSE(getGlobalPoolItem(card)); // it was there once
}

TEST_F(Scenes, StayWhenTheLinkIsLost)
{
    play();
    network_.setSilent(true);
    doSceneSwitch(enterCity, CityEntry::Return);
    pass(10s);
    EXPECT_TRUE(asks());
    network_.setSilent(false);
    pass(1s);
    EXPECT_TRUE(entries.empty());
}

TEST_F(Scenes, ALostLinkLeadsBackIntoTheCity)
{
    play();
    server_.reset();
    pass(1s);
    ASSERT_TRUE(asks());
    EXPECT_EQ(tap("btn_ok"), ""); // the server is still away
    pass(1s);
    ASSERT_TRUE(asks());

    serve();
    EXPECT_EQ(tap("btn_ok"), "");
    pass(1s);
    EXPECT_EQ(arrived_, std::vector{MsgCode::AUTH_SIGN_RELOGIN});
    EXPECT_FALSE(asks());
    say(MsgCode::AUTH_SIGN_RELOGIN, R"({"v":0})");
    pass(1s);
    EXPECT_EQ(entries, std::vector{CityEntry::Reconnect});

    say(MsgCode::AUTH_SIGN_RELOGIN, R"({"v":1})");
    EXPECT_EQ(loginScreens, 1);
}

TEST_F(Scenes, SigningInAgainReloadsTheCityThoughThePlayerWasOnHisWayOut)
{
    play();
    Node& city = session_->device.stage.scene();
    city.run(act::sequence(act::delay(50ms), act::call([] { doSceneSwitch(enterCity, CityEntry::Return); })));
    say(MsgCode::AUTH_SIGN_RELOGIN, R"({"v":0})");
    pass(1s);
    EXPECT_EQ(entries, std::vector{CityEntry::Reconnect});
}

TEST_F(Scenes, WhosePasswordHasChangedIsNotAskedToReconnectForEver)
{
    login_ = R"({"rs":-3})";
    EXPECT_EQ(triesToReconnect(), 1);
}

TEST_F(Scenes, NorIsWhoseServerIsUnderMaintenance)
{
    login_ = R"({"rs":-2})";
    EXPECT_EQ(triesToReconnect(), 1);
}

TEST_F(Scenes, NorIsWhoseServerHasMoved)
{
    session_->part<LastSignIn>().gameServer = "ws://127.0.0.1:4001/";
    EXPECT_EQ(triesToReconnect(), 3);
}

TEST_F(Scenes, NorIsWhomTheGameServerNeverAnswers)
{
    EXPECT_EQ(triesToReconnect(), 3);
}

TEST_F(Scenes, NobodyIsAskedOutsideOfPlay)
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<Node>());
    server_.reset();
    pass(5s);
    EXPECT_FALSE(asks());
    play(); // it still has no link
    pass(11s);
    EXPECT_TRUE(asks());
}

TEST_F(Scenes, WhoSignsInElsewhereEndsTheGameHere)
{
    play();
    say(MsgCode::ERROR_ALERT, R"({"alert":"OTHER_LOGIN","alertType":1})");
    pass(30s);
    EXPECT_EQ(text("msg"), "Your account has logged in on another device.");
    EXPECT_EQ(session_->game.state(), Connection::State::Disconnected);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_EQ(loginScreens, 1);
}

TEST_F(Scenes, TheWordOfASignInElsewhereOutlastsTheLoadingScreen)
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<Node>());
    say(MsgCode::ERROR_ALERT, R"({"alert":"OTHER_LOGIN","alertType":1})");
    pass(1s);
    play();
    pass(1s);
    EXPECT_EQ(tap("btn_ok"), "");
    pass(1s);
    EXPECT_EQ(loginScreens, 1);
    EXPECT_FALSE(find("msg"));
}

TEST_F(Scenes, InTheChannelsBuildASignInElsewhereEndsTheProgram)
{
    profile_.CHANNEL_MARK = ChannelType::CHANNEL_TYPE_TALVEK;
    bool ended = false;
    const Scoped hearing = session_->signals.on<GameEnds>([&](const GameEnds&) { ended = true; });
    play();
    say(MsgCode::ERROR_ALERT, R"({"alert":"OTHER_LOGIN","alertType":1})");
    pass(1s);
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_TRUE(ended);
    EXPECT_EQ(loginScreens, 0);
}

} // namespace

TEST_F(Scenes, PicturesOutliveFourLoadingScreensButNotTheLogin)
{
    ASSERT_TRUE(useOffscreenContext(nullptr));
    Texture& land = *textures().picture("city/neicheng_1_1").texture;
    const auto switchTo = [this](GameState state) {
        showScene(state, std::make_unique<Node>());
        pass(6s);
    };
    (void)land.onCard();
    for (int visit = 1; visit <= 5; ++visit) {
        switchTo(GameState::GAME_STATE_LOADING);
        switchTo(GameState::GAME_STATE_WORLDMAP);
        EXPECT_EQ(land.ready(), visit < 5) << visit;
    }
    (void)land.onCard();
    switchTo(GameState::GAME_STATE_LOGON);
    EXPECT_FALSE(land.ready());
}
