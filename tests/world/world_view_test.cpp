#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "data/settings_keys.hpp"
#include "kit/banners.hpp"
#include "net/codes.hpp"
#include "tests/world/map_test.hpp"

namespace {

constexpr Vec2 MIDDLE{640, 360};

class WorldMap : public MapTest
{
protected:
    [[nodiscard]] int blocks() const { return int(std::ranges::count(arrived_, MsgCode::WORLD_MAP_VIEW)); }
    void tapAt(Vec2 place)
    {
        EXPECT_EQ(driver_.tap(place), "");
        pass(60ms);
    }
    void sayCity(std::string_view lord)
    {
        say(MsgCode::WORLD_MAP_VIEW, concat(R"({"list":[{"uid":7,"centerId":999999,)", lord, R"(,"list":[
            {"x":853,"y":404,"type":100,"state":1},{"x":852,"y":403,"type":102,"state":1}]}]})"));
    }

    std::vector<Tile> selected_;
    Scoped hearing_ = session_->signals.on<CellSelected>(
        [this](const CellSelected& selected) { selected_.push_back(selected.tile); });
};

TEST_F(WorldMap, OpensOnTheCityAndAsksOnceForStopsThatFollowEachOther)
{
    EXPECT_EQ(map().centre(), HOME);
    EXPECT_EQ(blocks(), 1);
    map().lookMapAt({100, 100});
    pass(500ms);
    map().lookMapAt({200, 200});
    pass(500ms);
    EXPECT_EQ(blocks(), 1);
    pass(400ms);
    EXPECT_EQ(blocks(), 2);

    EXPECT_EQ(driver_.drag("Panel_Map", {300, 0}), "");
    pass(4s);
    EXPECT_NE(map().mCur(), (Tile{200, 200}));
    EXPECT_EQ(map().mCur(), map().centre());
    EXPECT_GT(blocks(), 2);
}

TEST_F(WorldMap, TheCameraStaysOverTheMapAndTellsOfItsArrival)
{
    std::vector<Tile> arrivals;
    const auto note = [&] { arrivals.push_back(map().centre()); };
    map().lookMapAt({-1, 5}, 0s, note);
    EXPECT_EQ(map().centre(), HOME);
    settings_.set(keys::userMapScrollEffect, true);
    map().lookMapAt({900, 400}, 0.25s, note);
    pass(100ms);
    map().lookMapAt({1201, 0}, 0s, note);
    pass(1s);
    EXPECT_EQ(arrivals, (std::vector{Tile{1200, 1}}));
    EXPECT_EQ(map().centre(), (Tile{1200, 1}));

    EXPECT_EQ(driver_.drag("Panel_Map", {-500, 0}), "");
    pass(2s);
    EXPECT_EQ(map().centre(), (Tile{1200, 1}));
    EXPECT_EQ(text("pointRotText"), "531KM");
    EXPECT_EQ(tap("pointRot/Button_home"), "");
    pass(40ms);
    EXPECT_EQ(map().centre(), HOME);
    EXPECT_FALSE(find("pointRot")->visible());
}

TEST_F(WorldMap, TheArrowHomeCoversNeitherTheWayToTheBookmarksNorTheMiddle)
{
    showBanner({.text = {plainRun("news")}});
    for (int aside = 0; aside <= 10; ++aside) {
        map().lookMapAt({HOME.x - 10, HOME.y + aside});
        pass(1s);
        EXPECT_GT(distance(find("pointRot")->position(), MIDDLE), 200) << aside;
        EXPECT_EQ(tap("map_signBtn"), "") << aside;
        closeScreens();
    }
}

TEST_F(WorldMap, ATapOnABaseTileChoosesItsCityAndAHastySecondOneNothing)
{
    sayCity(R"("name":"Ada")");
    tapAt(MIDDLE + Vec2{0, cellSize.height});
    EXPECT_TRUE(map().objectAt(HOME)->find("icon")->acting());
    closeScreens();
    tapAt(MIDDLE - Vec2{0, cellSize.height});
    EXPECT_EQ(selected_, std::vector{HOME});
}

TEST_F(WorldMap, TheThroneIsChosenOnlyWithTheServersAnswer)
{
    map().lookMapAt({601, 601});
    say(MsgCode::WORLD_MAP_VIEW, R"({"list":[{"list":[{"x":600,"y":600,"type":106}]}]})");
    tapAt(MIDDLE);
    EXPECT_TRUE(selected_.empty());
    say(MsgCode::WORLD_THRONE_CREATE);
    pass(60ms);
    EXPECT_EQ(selected_, (std::vector{Tile{600, 600}}));

    for (const int strategy : {2, 0, 1})
        say(MsgCode::WORLD_THRONE_STRATEGY_START, concat(R"({"strategyId":)", strategy, '}'));
    EXPECT_TRUE(find("BowShoot") && !find("lapidation"));
    for (int i = 0; i < 100 && find("BowShoot"); ++i)
        pass(100ms);
    EXPECT_TRUE(find("lapidation"));
}

TEST_F(WorldMap, TheThronesLateAnswerLeavesAnotherChoiceAlone)
{
    map().lookMapAt({600, 600});
    say(MsgCode::WORLD_MAP_VIEW, R"({"list":[{"list":[{"x":600,"y":600,"type":106}]}]})");
    tapAt(MIDDLE);
    map().doClickEvent(HOME);
    say(MsgCode::WORLD_THRONE_CREATE);
    pass(60ms);
    EXPECT_EQ(selected_, std::vector{HOME});
}

TEST_F(WorldMap, ACityWithUnknownRowsAndMarkupInItsNameIsShownUntilSomethingElseLiesThere)
{
    sayCity(
        R"("name":"<txt0015,ff0000>A&%s","shorName":"OAK","familyFlag":9999,"protectedType":2,"protectedTime":10)");
    EXPECT_EQ(text("signs_853_404/name"), "[OAK]<txt0015,ff0000>A&%s");
    EXPECT_EQ(text("Protect_TimeText"), "Shield 00:00:10");
    pass(11s);
    EXPECT_FALSE(find("Protect_TimeCount")->visible());
    const Node& city = *map().objectAt(HOME); // its picture is a new one
    EXPECT_GT(city.find("Image_flag")->zOrder(), city.find("icon")->zOrder());

    say(MsgCode::WORLD_POINT, R"({"x":853,"y":404,"uid":7,"state":1})");
    EXPECT_FALSE(map().objectAt(HOME)->find("icon") || find("signs_853_404/name"));
    say(MsgCode::MSG_WORLD_REMOVE, R"({"x":853,"y":404})");
    EXPECT_FALSE(map().objectAt(HOME));
}

TEST_F(WorldMap, OnlyCellsInViewHaveObjectsAndAnEventOutlastsItsSecondBlock)
{
    std::string cells = R"({"x":100,"y":100,"eventId":503})";
    for (int i = 0; i < 81; ++i)
        cells +=
            concat(R"(,{"x":)", HOME.x - 4 + i % 9, R"(,"y":)", HOME.y - 4 + i / 9, R"(,"eventId":503})");
    const std::string block = concat(R"({"list":[{"list":[)", cells, "]}]}");
    say(MsgCode::WORLD_MAP_VIEW, block);
    pass(100ms);
    const Weak<Node> camp = map().objectAt({HOME.x + 4, HOME.y + 4});
    say(MsgCode::WORLD_MAP_VIEW, block);
    EXPECT_TRUE(camp);
    EXPECT_FALSE(map().objectAt({100, 100}));

    map().lookMapAt({100, 100});
    EXPECT_TRUE(map().objectAt({100, 100}));
    EXPECT_FALSE(map().objectAt(HOME));
}

TEST_F(WorldMap, TheBarOfADigBeginsAnewWithEveryRound)
{
    storeCell(map().state(), {.crood = HOME, .occState = OCC_STATE_OWN});
    map().state().get<CellsPart>().stays.emplace(HOME_GRID.tile(HOME),
                                                 StayingMarch{.id = MarchId(1),
                                                              .status = EXPED_STATE_ARCHING,
                                                              .occ = 1,
                                                              .end = {clock_, 15s},
                                                              .archBookTime = 6s});
    session_->signals.raise(DataChanged{});
    pass(100ms);
    EXPECT_EQ(text("signs_853_404/Text_time"), "00:00:03");
    pass(3100ms);
    EXPECT_EQ(text("signs_853_404/Text_time"), "00:00:06");
}

TEST_F(WorldMap, AHeldFortPavesItsRoadsAndAPostItsForkUntilItGoes)
{
    const MapFloor& floor = map().state().get<MapFloor>();
    map().state().get<FortsPart>().add(fortAt(600, 500));
    say(MsgCode::WORLD_FORTRESS_UPDATE, R"({"list":[{"x":600,"y":500,"occ":1}]})");
    EXPECT_EQ(floor.at({600, 525}), 246);

    const int before = floor.at({854, 404});
    for (int twice = 0; twice < 2; ++twice)
        say(MsgCode::WORLD_MAP_VIEW, R"({"list":[{"uid":7,"name":"Ada","list":[
            {"x":853,"y":404,"type":101,"px":854,"py":404}]}]})");
    EXPECT_EQ(floor.at({854, 404}), 243);
    say(MsgCode::MSG_WORLD_REMOVE, R"({"x":853,"y":404})");
    EXPECT_EQ(floor.at({854, 404}), before);
}

TEST_F(WorldMap, TheCloudsPartAgainWhenTheConnectionIsLostOnTheWayHome)
{
    EXPECT_EQ(tap("homeBtn/Button_open"), "");
    pass(200ms);
    EXPECT_TRUE(find("Panel_Cloud")->visible());
    session_->signals.raise(ConnectionLost{Server::Game});
    pass(1s);
    ASSERT_TRUE(pWorldMap());
    EXPECT_FALSE(find("Panel_Cloud")->visible());
}

TEST_F(WorldMap, AnEagleComesAfterAMinute)
{
    pass(50s);
    EXPECT_FALSE(find("eagle"));
    pass(9s);
    EXPECT_TRUE(find("eagle"));
}

} // namespace
