#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "model/cross_war.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "rules/march_time.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

class MapModel : public KitTest
{
protected:
    void tell(MsgCode code, std::string_view content, Server from = Server::Game)
    {
        session_->messages.receive(*session_, Content(code, from, *Json::parse(content)));
    }
    static const MapCellData& cell(int x, int y)
    {
        static const MapCellData BARE{.crood = {}, .pointType = POINT_NONE};
        const MapCellData* const found = getMapCellData(gameMap(), {x, y});
        return found ? *found : BARE;
    }
    static std::size_t cellCount() { return gameMap().get<CellsPart>().mapCellDatas.size(); }
};

constexpr std::string_view CITY = R"({"list":[{"uid":7,"name":"Ada","shorName":"OAK","centerId":-1001,
    "protectedType":2,"protectedTime":60,"list":[{"x":20,"y":30,"type":100,"state":1},
    {"x":19,"y":29,"type":102,"state":1},{"x":21,"y":30,"state":1,"time":300,"pstatus":2},{"x":-4,"y":1},
    {"x":2147483646,"y":1,"type":103}]}]})";

TEST_F(MapModel, ABlockBringsCellsWithTheirLordAndTwiceIsOnce)
{
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    EXPECT_EQ(cellCount(), 3);
    EXPECT_EQ(buildingTileOf(gameMap(), {19, 29}), (Tile{20, 30}));
    const OverLordData* const lord = getOwnerData(gameMap(), cell(21, 30));
    ASSERT_TRUE(lord);
    EXPECT_EQ(lord->taggedName(), "[OAK]Ada");
    EXPECT_EQ(lord->centerId, BuildingId(1001));

    clock_.pass(50s);
    EXPECT_EQ(lord->protectedTime.left(clock_), 10s);
    EXPECT_TRUE(cell(21, 30).bHaveProtect(clock_));
    clock_.pass(250s);
    EXPECT_FALSE(cell(21, 30).bHaveProtect(clock_));
}

TEST_F(MapModel, APointTellsOfCaptureReleaseAndAMoveOfTheOwnCity)
{
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    tell(MsgCode::WORLD_POINT, R"({"x":20,"y":30,"type":100,"uid":7,"cityMasterName":"Bo"})");
    const OverLordData& lord = *getOwnerData(gameMap(), cell(20, 30));
    EXPECT_TRUE(lord.isCaptived());
    EXPECT_TRUE(lord.isProtected());
    EXPECT_EQ(session_->user.home.x, 0);

    session_->user.lord.uid = PlayerId(7);
    tell(MsgCode::WORLD_POINT,
         R"({"x":40,"y":50,"type":100,"uid":7,"cityMasterName":"","protectedType":-1})");
    EXPECT_FALSE(lord.isCaptived() || lord.isProtected());
    EXPECT_EQ(session_->user.home.x, 40);
    tell(MsgCode::MSG_WORLD_REMOVE, R"({"x":20,"y":30})");
    EXPECT_EQ(cell(20, 30).pointType, POINT_NONE);
}

TEST_F(MapModel, NoServerMovesTheLordsCityOnTheOthersMapOrTouchesItsShield)
{
    session_->user.lord.uid = PlayerId(7);
    const auto tellOfBoth = [this](MsgCode code, std::string_view atHome, std::string_view away) {
        tell(code, atHome);
        tell(code, away, Server::Cross);
    };
    const auto domains = [this] {
        const auto text = [](const Domain& d) { return concat(d.x, ',', d.y, " with ", d.lansize); };
        return concat(text(session_->user.home), " and ", text(session_->user.get<CrossPlacePart>()));
    };
    tellOfBoth(MsgCode::ROLE_ORIGIN_UPDATE, R"({"x":600,"y":601})", R"({"x":50,"y":51})");
    EXPECT_EQ(domains(), "600,601 with 0 and 50,51 with 0");
    tellOfBoth(MsgCode::WORLD_POINT, R"({"x":20,"y":30,"type":100,"uid":7})",
               R"({"x":40,"y":41,"type":100,"uid":7})");
    tellOfBoth(MsgCode::ROLE_LANDSIZE_UPDATE, R"({"v":6})", R"({"v":1})");
    EXPECT_EQ(domains(), "20,30 with 6 and 40,41 with 1");

    tellOfBoth(MsgCode::ROLE_PROTECTED, R"({"ptype":2,"time":60})", R"({"ptype":-1,"time":0})");
    EXPECT_EQ(session_->user.protection.protectedType, ProtectedType::PROTECTED_TYPE_MINE);
    tellOfBoth(MsgCode::FORT_RIM_STATE, R"({"step":4})", R"({"step":1})");
    EXPECT_EQ(session_->user.get<WorldPart>().fortRimState, 4);
}

TEST_F(MapModel, ThronesAndFortsCoverTheirTilesAndAFortsAllianceDecidesWhoseTheyAre)
{
    gameMap().get<FortsPart>().add(fortAt(100, 150));
    tell(MsgCode::WORLD_MAP_VIEW, R"({"list":[{"list":[{"x":600,"y":600,"type":106,"name":"Throne"}]}],
        "mini":[[100,150,4],[5,5,3]],
        "flist":[{"x":100,"y":150,"uid":9,"state":1,"name":"Oak","mine":1,"type":2,"abandonTime":-1}]})");
    EXPECT_EQ(cellCount(), 25 + 9);
    EXPECT_EQ(buildingTileOf(gameMap(), {598, 602}), (Tile{600, 600}));
    EXPECT_EQ(getCrossThroneData(gameMap(), cell(598, 602))->name, "Throne");
    EXPECT_EQ(cell(100, 150).ownerId, PlayerId(9));
    EXPECT_EQ(getOccState(gameMap(), cell(101, 151)), OCC_STATE_ALLIED);
    EXPECT_FALSE(getFortData(gameMap(), cell(99, 149))->abandonTime);
    EXPECT_EQ(isPointInFortArea(gameMap(), {99, 151}), fortAt(100, 150));
    EXPECT_FALSE(isPointInFortArea(gameMap(), {102, 150}));

    tell(MsgCode::WORLD_MAP_VIEW, R"({"flist":[{"x":100,"y":150}]})");
    EXPECT_EQ(getOccState(gameMap(), cell(100, 150)), OCC_STATE_NONE);
}

TEST_F(MapModel, CityStatesOutlastBlocksUntilTheMapIsLoadedAnewAndStrongholdsOutlastThatToo)
{
    tell(MsgCode::SERVANT_PVE_GET_UNIONCITY_LIST, R"({"list":[{"x":21,"y":31}]})");
    tell(MsgCode::WORLD_STRONG_HOLD_LIST,
         R"({"list":[{"strongHoldId":3,"army":[[101,5],[102,0],[103,2]]}]})");
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    EXPECT_EQ(getUnionCityData(gameMap(), {20, 30}), (Tile{21, 31}));

    gameMap().cleanGameMapObj();
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    EXPECT_EQ(cell(20, 30).pointType, POINT_CITY);
    auto& bastions = gameMap().lasting<BastionsPart>().bastionData;
    EXPECT_EQ(bastions.at(3).getArmyNum(), 7);
    tell(MsgCode::WORLD_STRONG_HOLD_REMOVE, R"({"strongHoldId":3})");
    EXPECT_TRUE(bastions.empty());
}

TEST_F(MapModel, EachServerFillsItsOwnMap)
{
    tell(MsgCode::WORLD_MAP_VIEW, R"({"list":[{"list":[{"x":30,"y":40,"type":100,"origin":1}]}]})",
         Server::Cross);
    EXPECT_EQ(cellCount(), 0);
    const Scoped shown = showGameMap(*session_, MapKind::Cross);
    EXPECT_EQ(cell(30, 40).ownerId, PlayerId(-300040));
    EXPECT_TRUE(getOwnerData(gameMap(), cell(30, 40))->origin);
}

TEST_F(MapModel, FarPlainCellsAreForgottenOnlyAboveTheServersLimit)
{
    tell(MsgCode::WORLD_MAP_VIEW, CITY);
    tell(MsgCode::WORLD_MAP_VIEW, R"({"x":500,"y":500,"max_cell_nums":3})");
    EXPECT_EQ(cellCount(), 3);
    tell(MsgCode::WORLD_MAP_VIEW, R"({"x":25,"y":35,"max_cell_nums":2})");
    EXPECT_EQ(cellCount(), 3);
    tell(MsgCode::WORLD_MAP_VIEW, R"({"x":500,"y":500,"max_cell_nums":2})");
    EXPECT_EQ(cell(21, 30).pointType, POINT_NONE);
    EXPECT_EQ(cell(20, 30).pointType, POINT_CITY);
}

TEST_F(MapModel, ARoadFromAHeldFortIsConnectedWhicheverEndIsListedFirst)
{
    for (const std::string_view list :
         {R"({"list":[{"x":100,"y":100,"occ":1},{"x":150,"y":100},{"x":7,"y":7}]})",
          R"({"list":[{"x":150,"y":100},{"x":100,"y":100,"occ":1}]})"}) {
        gameMap() = MapState();
        gameMap().get<FortsPart>().add(fortAt(100, 100));
        gameMap().get<FortsPart>().add(fortAt(150, 100));
        tell(MsgCode::WORLD_FORTRESS_UPDATE, list);
        const auto& roads = gameMap().lasting<RoadsPart>().lineSegmentDatas;
        EXPECT_TRUE(roads.at(segmentBetween(HOME_GRID.tile(100, 100), HOME_GRID.tile(150, 100))).connected);
        EXPECT_FALSE(roads.at(segmentBetween(HOME_GRID.tile(150, 100), HOME_GRID.tile(200, 100))).connected);
    }
}

TEST_F(MapModel, AlliedLandBordersUnlessTheLordIsCaptive)
{
    storeCell(gameMap(), {.crood = {10, 10}, .occState = OCC_STATE_ALLIED});
    storeCell(gameMap(), {.crood = {20, 20}, .occState = OCC_STATE_OWN});
    EXPECT_TRUE(isBorder(gameMap(), {11, 11}, false));
    EXPECT_FALSE(isBorder(gameMap(), {11, 11}, true));
    EXPECT_TRUE(isBorder(gameMap(), {19, 21}, true));
    EXPECT_FALSE(isBorder(gameMap(), {20, 20}, false));
}

TEST_F(MapModel, ACityMovesOntoFourOwnTilesClearOfPlainRoadsAndTheEdge)
{
    const Terrain turf(HOME_GRID);
    MapFloor& floor = gameMap().get<MapFloor>() = MapFloor(turf);
    for (const Tile tile : {Tile{20, 20}, Tile{19, 20}, Tile{20, 19}})
        storeCell(gameMap(), {.crood = tile, .occState = OCC_STATE_OWN});
    EXPECT_FALSE(isGrid(gameMap(), {20, 20}));
    storeCell(gameMap(), {.crood = {19, 19}, .occState = OCC_STATE_OWN});
    EXPECT_TRUE(isGrid(gameMap(), {20, 20}));
    floor.set({25, 15}, 41);
    EXPECT_FALSE(isGrid(gameMap(), {20, 20}));
    floor.set({25, 15}, 241);
    EXPECT_TRUE(isGrid(gameMap(), {20, 20}));
    EXPECT_TRUE(isWallState(floor, {6, 1195}));
    EXPECT_FALSE(isWallState(floor, {5, 100}) || isWallState(floor, {100, 1196}));
}

TEST(MapFloors, WallsStandOnTheRimsThatAreNotOpenAndLeaveGatesAtForts)
{
    const Terrain turf(HOME_GRID);
    EXPECT_EQ(MapFloor(turf, 2).at({150, 310}), FLOOR_NONE);
    EXPECT_EQ(MapFloor(turf, 2).at({250, 310}), FLOOR_WALL_ALONG_Y);
    EXPECT_EQ(MapFloor(turf, 2).at({310, 950}), FLOOR_WALL_ALONG_X);
    EXPECT_EQ(MapFloor(turf, 2).at({250, 301}), FLOOR_NONE);
    EXPECT_EQ(MapFloor(turf, 5).at({550, 580}), FLOOR_WALL_ALONG_Y);
    EXPECT_EQ(MapFloor(turf, 6).at({550, 580}), FLOOR_NONE);
}

TEST(MapFloors, AnOpenedRoadOfTheHomeWorldIsConnectedBetweenItsEnds)
{
    MapFloor floor;
    floor.openRoad({600, 500}, {600, 550});
    floor.openRoad({550, 500}, {600, 550});
    EXPECT_EQ(floor.at({600, 525}), 246);
    EXPECT_FALSE(floor.isOpened({600, 500}) || floor.isOpened({600, 550}) || floor.isOpened({560, 500}));
    EXPECT_FALSE(getConnectedRoadByGird(40) || getConnectedRoadByGird(76));
    EXPECT_FALSE(Terrain::unpack("no map", HOME_GRID));
}

TEST(MarchTime, FiveTilesAtSpeedTwoTakeTwoMinutes)
{
    EXPECT_EQ(getMarchTimeTwoPoint({10, 10}, {13, 14}, 2), 120s);
}

} // namespace
