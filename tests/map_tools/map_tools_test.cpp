#include "data/config/hero_tasks.hpp"
#include "data/config/map.hpp"
#include "data/player/hero_tasks.hpp"
#include "data/settings_keys.hpp"
#include "engine/ui/lists.hpp"
#include "game/coordinates.hpp"
#include "map_tools/bookmarks.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"
#include "tests/play/game.hpp"
#include "tests/world/map_test.hpp"

namespace {

using namespace map_tools;
using Bookmarks = KitTest;
using MapSearch = MapTest;

void enterMap(Game& game)
{
    game.tapThrough({"battleBtn/Button_open"});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
}

TEST_F(Bookmarks, EachMapHasItsOwnAndOddNamesSurvive)
{
    settings_.set(keys::MAPPOINTTABLE, "7,8,old");
    setMapPoint({10, 20}, "a,b;c");
    setMapPoint({11, 20}, "");
    {
        const Scoped cross = showGameMap(*session_, MapKind::Cross);
        EXPECT_FALSE(isMarked({10, 20}));
        setMapPoint({10, 20}, "over there");
        removeMapPoint({10, 20});
    }
    const std::vector<MarkedPlace> places = markedPlaces();
    ASSERT_EQ(places.size(), 3);
    EXPECT_EQ(places[1].name, "a,b;c");
    EXPECT_FALSE(renameMapPoint(places[0], "old"));
    EXPECT_TRUE(renameMapPoint(places[0], "new"));
    EXPECT_EQ(markedPlaces()[0].name, "new");
}

TEST_F(Bookmarks, OneInAFortGoesByTheFortsNameUntilItIsRenamed)
{
    initFortData(*session_);
    const FortRow& fort = *session_->config.all<FortRow>().begin();
    setMapPoint({fort.x + 1, fort.y}, "land");
    EXPECT_EQ(markedPlaces()[0].name, fort.name);
    EXPECT_TRUE(renameMapPoint(markedPlaces()[0], "ours"));
    EXPECT_EQ(markedPlaces()[0].name, "ours");
}

TEST_F(Bookmarks, WhatHeroesHaveToDoKeepsTheNameThatItIsGiven)
{
    const UnionCityRow& cityState = *session_->config.all<UnionCityRow>().begin();
    HeroTasksPart& tasks = session_->user.get<HeroTasksPart>();
    tasks.unionCitysMark.insert(HOME_GRID.tile(cityState.x, cityState.y));
    setMapPoint({cityState.x, cityState.y}, "mine"); // which the city-state stands for
    PveTaskData& task = tasks.curPveTaskData.emplace();
    task.id = session_->config.all<HeroTaskRow>().begin()->id;
    task.place = {5, 6};
    for (const std::size_t place : {0, 1}) {
        ASSERT_EQ(markedPlaces().size(), 2);
        EXPECT_TRUE(renameMapPoint(markedPlaces()[place], "ours"));
        EXPECT_EQ(markedPlaces()[place].name, "ours");
    }
}

TEST(BookmarkNames, AreCutBetweenCharacters)
{
    EXPECT_EQ(cutString("abcdefghi"), "abcdefgh");
    EXPECT_EQ(cutString("Дорога к морю"), "Дорога к");
    EXPECT_EQ(cutString("abcdefg城堡"), "abcdefg城");
}

TEST_F(MapSearch, ArrowsLeadToTheKindsThatDoNotFit)
{
    openSearch(std::nullopt);
    pass(60ms);
    say(MsgCode::WORLD_USER_SEARCH_INFO,
        R"({"eventType":[1,2,3,4,5,6,7,-1,-2,-3],"free":1,"min":1,"max":10})");
    pass(1s);
    const auto& strip = dynamic_cast<const TableView&>(*find("tableView"));
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(strip.atEnd());
        EXPECT_EQ(tap("Button_right"), "");
        pass(1s);
    }
    EXPECT_TRUE(strip.atEnd());
    EXPECT_EQ(tap("Button_left"), "");
    pass(1s);
    EXPECT_FALSE(strip.atEnd());
}

TEST_F(MapSearch, TheHandPointsOnlyAtTheSearchForWhatWasWanted)
{
    for (const int offered : {EVENTSKIPLAYER_LIUKOU, EVENTSKIPLAYER_NIANSHOU}) {
        openSearch(EVENTSKIPLAYER_NIANSHOU);
        pass(60ms);
        say(MsgCode::WORLD_USER_SEARCH_INFO,
            concat(R"({"eventType":[1,)", offered, R"(],"free":1,"min":1,"max":10})"));
        pass(1s);
        EXPECT_EQ(find("pointer") != nullptr, offered == EVENTSKIPLAYER_NIANSHOU);
        closeScreens();
    }
}

TEST(PlayMapTools, ABookmarkIsFollowedAfterARestart)
{
    Game game(NO_PRESET);
    enterMap(game);
    const Tile place{333, 444};
    pWorldMap()->doClickEvent(place);
    game.tapThrough({"Button_Sign"});

    game.comeBack();
    enterMap(game);
    game.tapThrough({"map_signBtn", "Button_rename"});
    EXPECT_EQ(game.driver().type("Quarry"), "");
    EXPECT_EQ(game.driver().key("Return"), "");
    game.pass(100ms);
    EXPECT_EQ(game.text("Text_sName"), "Quarry");
    game.tapThrough({"Text_sName"});
    EXPECT_EQ(game.text("coord"), coordinatesText(place));

    game.tapThrough({"map_signBtn", "Button_delete"});
    EXPECT_FALSE(isMarked(place));
    game.type("Image_croodX", "9999");
    game.tapThrough({"Button_skip"});
    EXPECT_EQ(pWorldMap()->centre(), (Tile{1200, 444}));
}

TEST(PlayMapTools, CoordinatesAreTypedWithEnter)
{
    Game game(NO_PRESET);
    enterMap(game);
    game.tapThrough({"map_signBtn", "Image_croodX"});
    for (const std::string_view number : {"123", "456"}) {
        EXPECT_EQ(game.driver().type(number), "");
        EXPECT_EQ(game.driver().key("Return"), "");
    }
    game.pass(1s);
    EXPECT_EQ(pWorldMap()->centre(), (Tile{123, 456}));
}

TEST(PlayMapTools, TheSearchFindsBanditsOfTheChosenLevel)
{
    Game game(NO_PRESET);
    enterMap(game);
    game.tapThrough({"Search_Btn/Button_open", "level/Button_Add", "level/Button_Add", "Btn_Skip"});
    game.pass(1s);
    const MapCellData* const cell = getMapCellData(gameMap(), pWorldMap()->centre());
    ASSERT_TRUE(cell);
    EXPECT_EQ(game.session().config[cell->eventId].type, EVENTSKIPLAYER_LIUKOU);
    EXPECT_EQ(game.session().config[cell->eventId].level, 3);
    EXPECT_FALSE(game.shows("Btn_Skip"));
}

} // namespace
