#include "game.hpp"

#include "city/city_view.hpp"
#include "game/open/city.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"

namespace {

class CityWays : public testing::Test
{
protected:
    void SetUp() override { game.enterCity(); }

    // How long until the clouds have parted over a new city.
    Millis untilCity(const std::function<void()>& leave)
    {
        const CityView* const before = city();
        const Millis begin = game.stage().clock().elapsed();
        leave();
        for (int i = 0; i < 500 && (city() == before || !city() || !city()->opened()); ++i)
            game.pass(20ms);
        EXPECT_TRUE(city() && city()->opened());
        return game.stage().clock().elapsed() - begin;
    }
    CityView* city()
    {
        const RunningSession running(game.session());
        return mainCity();
    }
    template<class Call>
    void inGame(Call call)
    {
        const RunningSession running(game.session());
        call();
    }

    Game game;
};

TEST_F(CityWays, ComingBackTakesAShortRoad)
{
    const std::size_t buildings = game.user().city.building.size();
    EXPECT_LT(untilCity([this] { inGame([] { doSceneSwitch(enterCity, CityEntry::Return); }); }), 1500ms);
    EXPECT_EQ(game.user().city.building.size(), buildings);
    EXPECT_TRUE(game.shows("buildBtn/Button_open"));
}

TEST_F(CityWays, ALostServerIsFoundAgain)
{
    const PlayerId player = game.user().lord.uid;
    game.killRealm();
    game.startRealm();
    game.wait("btn_ok", 60s);
    EXPECT_LT(untilCity([this] { game.tap("btn_ok"); }), 2s);
    EXPECT_EQ(game.user().lord.uid, player);
}

TEST_F(CityWays, LoggingOutLeadsToTheLoginScreen)
{
    inGame([] { backToLogin(); });
    game.wait("Button_begin");
    EXPECT_EQ(game.user().lord.uid, PlayerId());
    EXPECT_EQ(city(), nullptr);
}

} // namespace
