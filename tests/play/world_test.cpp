#include "game/coordinates.hpp"
#include "tests/play/game.hpp"
#include "world/world_view.hpp"

namespace {

void waitForMap(Game& game)
{
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
}

TEST(PlayWorld, ALordPassesTheCloudsReadsHisCityAndComesHome)
{
    Game game("newcomer");
    game.tapThrough({"battleBtn/Button_open"});
    waitForMap(game);
    EXPECT_EQ(pWorldMap()->centre(), majorCityCrood());
    EXPECT_TRUE(game.says(game.user().lord.name));
    EXPECT_TRUE(pWorldMap()->objectAt(majorCityCrood()));

    EXPECT_EQ(game.driver().tap(Vec2{640, 300}), "");
    game.tapThrough({"Button_Lord"});
    game.wait("battleBtn/Button_open");
}

TEST(PlayWorld, ACoordinateLeadsFromTheCityToItsTileWithAMark)
{
    Game game(NO_PRESET);
    const std::pair<MapPlace, std::string_view> refused[] = {
        {{{0, 500}, MapKind::Home}, "There is no such place on the map"},
        {{{50, 50}, MapKind::Cross}, "This place lies on the map of the cross-server war"}};
    for (const auto& [place, tip] : refused) {
        jumpToPlace(place);
        game.pass(200ms);
        EXPECT_TRUE(game.says(tip));
    }

    jumpToPlace({{598, 603}, MapKind::Home});
    game.tapThrough({"btn_ok"});
    waitForMap(game);
    EXPECT_EQ(pWorldMap()->centre(), (Tile{598, 603}));
    EXPECT_TRUE(pWorldMap()->find("positionMark"));
    EXPECT_TRUE(pWorldMap()->objectAt({600, 600}));
}

} // namespace
