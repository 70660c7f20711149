#include "data/map/floor.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/properties.hpp"
#include "realm_fixture.hpp"

#include <gmock/gmock.h>

namespace {

using namespace realm;

class RealmMap : public RealmFixture
{
protected:
    static Json look(TestPlayer& client, Tile at)
    {
        return client.ask(MsgCode::WORLD_MAP_VIEW,
                          JsonWriter().member("opt", 1).member("x", at.x).member("y", at.y));
    }
    static Tile tileOf(const Json& entry) { return {int(entry["x"].toInt()), int(entry["y"].toInt())}; }
    static Json entryAt(const Json& block, Tile tile)
    {
        for (const Json& group : block["list"])
            for (const Json& entry : group["list"])
                if (tileOf(entry) == tile)
                    return entry;
        return {};
    }
    static JsonWriter wish(int kind, int level, int useGem = 0)
    {
        return JsonWriter().member("type", kind).member("lv", level).member("useGem", useGem);
    }
    Tile home(const TestPlayer& client) { return homeOf(inRealm(client)); }
};

TEST_F(RealmMap, CitiesStandApartOnOpenGroundAndSeeEachOther)
{
    TestPlayer ann = newLord();
    std::vector<Tile> homes{home(ann)};
    for (int i = 0; i < 40; ++i) {
        const Tile next = home(newLord());
        EXPECT_TRUE(isWallState(MapFloor(), next));
        for (const Tile other : homes)
            EXPECT_FALSE((Area{{other}, 3}.contains(next)));
        homes.push_back(next);
    }
    for (const Tile city : homes)
        for (int i = 0; i < 16; ++i)
            EXPECT_FALSE(cellAt(*world, {{city.x - 2 + i % 4, city.y - 2 + i / 4}}).event);

    const Json block = look(ann, homes[0]);
    EXPECT_EQ(entryAt(block, homes[0])["state"].toInt(), OCC_STATE_OWN);
    EXPECT_EQ(entryAt(block, {homes[0].x - 1, homes[0].y - 1})["type"].toInt(), POINT_CBASE);
    EXPECT_EQ(entryAt(block, homes[1])["type"].toInt(), POINT_CITY);
    EXPECT_EQ(entryAt(block, homes[1])["state"].toInt(), OCC_STATE_HOSTILE);
}

TEST_F(RealmMap, WhereverOneStopsOnLandThereIsSomethingToWant)
{
    for (int x = 130; x < 1100; x += 61)
        for (int y = 130; y < 1100; y += 67) {
            if (homeTerrain().isSea({x, y}))
                continue;
            const std::vector<Cell> cells = cellsIn(*world, {{{x, y}}, 6});
            EXPECT_FALSE(cells.empty()) << x << ", " << y;
            for (const Cell& cell : cells) {
                const Cell alone = cellAt(*world, cell.place);
                ASSERT_EQ(alone.type, cell.type);
                ASSERT_EQ(alone.event.has_value(), cell.event.has_value());
                EXPECT_TRUE(!cell.event || (cell.land->isTaken && !cell.land->wall));
                if (cell.event && cell.event->row && cell.event->row->isCarriage()) {
                    EXPECT_GE(cell.event->left, cell.event->row->load.first);
                    EXPECT_LE(cell.event->left, cell.event->row->load.second);
                }
            }
        }
}

TEST_F(RealmMap, EveryTileHasALandRowAndEveryFortItsCrossing)
{
    const MapFloor walled(homeTerrain(), 0);
    for (int x = 0; x < HOME_GRID.width(); x += 5)
        for (int y = 0; y < HOME_GRID.width(); y += 3)
            ASSERT_TRUE(getMapConfigData(config(), walled, {x, y}).id) << x << ", " << y;
    std::map<int, int> byGeneral;
    for (const FortRow& fort : config().all<FortRow>()) {
        EXPECT_TRUE(isRoad(walled.at({fort.x, fort.y}))) << fort.name;
        EXPECT_EQ(ringOf({fort.x, fort.y}), fort.huan) << fort.name;
        EXPECT_LE(++byGeneral[fort.herotype], 4); // all that a row of the overview holds
    }
}

TEST_F(RealmMap, WhoWatchesHearsOfChangesAndOfWhatHasGone)
{
    TestPlayer ann = newLord();
    const Tile camp{home(ann).x + 1, home(ann).y - 1};
    look(ann, home(ann));

    ann.forgetHeard();
    TestPlayer bo = newLord();
    EXPECT_TRUE(ann.has(MsgCode::WORLD_MAP_VIEW)) << "only a block brings a new lord";

    ann.forgetHeard();
    setUp(bo, "city 6");
    EXPECT_EQ(config()[BuildingId(ann.last(MsgCode::WORLD_POINT)["centerId"].toInt())].level, 6);

    setUp(bo, "shield 2h");
    EXPECT_EQ(ann.last(MsgCode::WORLD_POINT)["protectedTime"].toInt(), 7200);

    setUp(ann, "event 503");
    EXPECT_EQ(ann.last(MsgCode::WORLD_POINT)["eventId"].toInt(), 503);
    EXPECT_EQ(attempt([&] { endEvent(*world, {camp}); }), "");
    EXPECT_EQ(tileOf(ann.last(MsgCode::MSG_WORLD_REMOVE)), camp);

    // What ends while she looks elsewhere is taken back when she returns.
    setUp(ann, "event 503");
    look(ann, {600, 600});
    ann.forgetHeard();
    EXPECT_EQ(attempt([&] { endEvent(*world, {camp}); }), "");
    EXPECT_TRUE(ann.heard().empty());
    look(ann, home(ann));
    EXPECT_EQ(tileOf(ann.last(MsgCode::MSG_WORLD_REMOVE)), camp);

    // Another has looked at the map too, and has left.
    look(bo, {220, 720});
    bo.disconnect();
    for (int time = 0; time < 2; ++time) {
        ann.forgetHeard();
        pass(6h);
        EXPECT_TRUE(ann.has(MsgCode::MSG_WORLD_REMOVE)) << "events leave while one only watches";
        EXPECT_LE(std::ranges::count(ann.heard(), MsgCode::WORLD_MAP_VIEW, &Message::code), 2)
            << "she slept: how it stands now is enough";
    }
}

TEST_F(RealmMap, AnEventThatHasEndedStaysAwayUntilItsPatchHasAnother)
{
    const std::vector<Cell> cells = cellsIn(*world, {{{220, 720}}, 8});
    const Cell wild = *std::ranges::find_if(cells, [](const Cell& cell) { return cell.event.has_value(); });
    EXPECT_EQ(attempt([&] { endEvent(*world, wild.place); }), "");
    pass(wild.event->ends - world->now() - 1s);
    EXPECT_FALSE(cellAt(*world, wild.place).event);
}

TEST_F(RealmMap, LandAddsToItsHoldersOutputUntilAnotherTakesIt)
{
    const TestPlayer ann = newLord();
    const TestPlayer bo = newLord();
    Tile farm{200, 710};
    while (cellAt(*world, {farm}).land->id != LandId(106))
        ++farm.x;
    const auto food = [this](const TestPlayer& lord) { return propertiesOf(inRealm(lord))["OutType2"]; };

    EXPECT_EQ(attempt([&] { holdLand(inRealm(ann), {farm}); }), "");
    EXPECT_DOUBLE_EQ(food(ann), config()[LandId(106)].ext.back().second);
    EXPECT_EQ(attempt([&] { holdLand(inRealm(bo), {farm}); }), "");
    EXPECT_EQ(food(ann), 0);
    EXPECT_GT(food(bo), 0);
    EXPECT_EQ(ann.last(MsgCode::ROLE_LANDSIZE_UPDATE)["v"].toInt(-1), 0);
    EXPECT_EQ(attempt([&] { holdLand(inRealm(bo), {home(ann)}); }), "NOT_VAILD_POINT");
}

TEST_F(RealmMap, TheSearchFindsEveryKindAndGoesOnToTheNext)
{
    TestPlayer ann = newLord();
    const auto search = [&](std::int64_t kind) {
        pass(1s);
        return ann.ask(MsgCode::WORLD_USER_SEARCH, wish(int(kind), 3));
    };
    for (const Json& kind : ann.ask(MsgCode::WORLD_USER_SEARCH_INFO)["eventType"])
        EXPECT_TRUE(search(kind.toInt()).has("x")) << kind.dump();

    const Tile first = tileOf(search(EVENTSKIPLAYER_LIUKOU));
    EXPECT_EQ(entryAt(look(ann, first), first)["eventId"].toInt(), 503);
    const Tile second = tileOf(search(EVENTSKIPLAYER_LIUKOU));
    EXPECT_NE(second, first);
    EXPECT_EQ(entryAt(look(ann, second), second)["eventId"].toInt(), 503);

    const Event carriage{.row = &config()[MapEventId(101)], .left = 500, .ends = world->now() + 1h};
    EXPECT_EQ(attempt([&] { keepAndTell(*world, {second}, carriage); }), "");
    look(ann, first);
    EXPECT_NE(tileOf(search(EVENTSKIPLAYER_LIUKOU)), second) << "a carriage stands there now";
}

TEST_F(RealmMap, TheFestivalBringsABeastAndPumpkinsThatTheSearchFinds)
{
    TestPlayer ann = newLord();
    const auto offered = [&] {
        std::vector<std::int64_t> kinds;
        for (const Json& kind : ann.ask(MsgCode::WORLD_USER_SEARCH_INFO)["eventType"])
            kinds.push_back(kind.toInt());
        return kinds;
    };
    EXPECT_EQ(ann.refusal(MsgCode::WORLD_USER_SEARCH, wish(EVENTSKIPLAYER_JIERIMACHE, 1)),
              "WORLD_NOT_FIND_NEED");
    setUp(ann, "open 50");
    for (const MapEventRow& row : config().all<MapEventRow>())
        EXPECT_THAT(offered(), testing::Contains(row.type)) << row.name;
    look(ann, home(ann));
    const auto found = [&](int kind) {
        pass(1s);
        const Tile tile = tileOf(ann.ask(MsgCode::WORLD_USER_SEARCH, wish(kind, 3)));
        return entryAt(look(ann, tile), tile);
    };
    EXPECT_EQ(found(EVENTSKIPLAYER_JIERIMACHE)["eventId"].toInt(), 701);
    EXPECT_EQ(found(EVENTSKIPLAYER_NIANSHOU)["bossId"].toInt(), BEAST_OF_THE_YEAR.number());
}

TEST_F(RealmMap, OnlyASearchThatFindsCostsAndOnlyWhatWasAgreed)
{
    TestPlayer ann = newLord();
    const Json terms = ann.ask(MsgCode::WORLD_USER_SEARCH_INFO);
    const std::int64_t diamonds = owned(inRealm(ann), DIAMOND_GET);
    EXPECT_EQ(ann.refusal(MsgCode::WORLD_USER_SEARCH, wish(EVENTSKIPLAYER_LIUKOU, 99)),
              "WORLD_NOT_FIND_NEED");
    for (std::int64_t left = terms["free"].toInt(); left > 0; --left, pass(1s))
        ASSERT_EQ(ann.refusal(MsgCode::WORLD_USER_SEARCH, wish(EVENTSKIPLAYER_LIUKOU, 1)), "");
    EXPECT_EQ(ann.refusal(MsgCode::WORLD_USER_SEARCH, wish(EVENTSKIPLAYER_LIUKOU, 1)), "NO_FREE_SEARCH_LEFT");
    EXPECT_EQ(ann.refusal(MsgCode::WORLD_USER_SEARCH, wish(EVENTSKIPLAYER_LIUKOU, 1, 1)), "");
    EXPECT_EQ(diamonds - owned(inRealm(ann), DIAMOND_GET), terms["useGem"].toInt());
}

} // namespace
