// What the world map costs: its terrain, the way onto it, frames while it flies by, marches, and an hour of
// scrolling.
#include "compare.hpp"
#include "data/map/terrain.hpp"
#include "engine/draw/textures.hpp"
#include "engine/io/files.hpp"
#include "game/exped_path.hpp"
#include "net/codes.hpp"
#include "scene.hpp"
#include "world/world_view.hpp"

namespace {

constexpr Tile HOME{853, 404};
// Gives the 625 objects that the titles speak of: 25 x 25.
constexpr int BLOCK_SIDE = 25;
constexpr int MAX_CELL_NUMS = 600;

// Every tile holds something: a named city, hostile land, or a camp.
std::string blockAround(Tile centre, int side = BLOCK_SIDE, int most = MAX_CELL_NUMS)
{
    std::vector<JsonWriter> cells;
    for (int i = 0; i < side * side; ++i) {
        // Row by row around the centre: with a side of 25, i = 27 is two tiles right of the left
        // edge, in the second row.
        const Tile tile{centre.x - side / 2 + i % side, centre.y - side / 2 + i / side};
        JsonWriter cell = JsonWriter().member("x", tile.x).member("y", tile.y).member("state", 1);
        // HOME itself is such a tile, as 853 % 12 is 1 and 404 % 12 is 8. Of the other tiles,
        // those with an even i get an event and the rest stay plain land of the lord below.
        if (tile.x % 12 == 1 && tile.y % 12 == 8)
            cell.member("type", int(POINT_CITY));
        else if (i % 2 == 0)
            cell.member("eventId", 503);
        cells.push_back(cell);
    }
    const JsonWriter lord = JsonWriter().member("uid", 7).member("name", "Rowan").member("list", cells);
    return frameOf(MsgCode::WORLD_MAP_VIEW, JsonWriter()
                                                .member("x", centre.x)
                                                .member("y", centre.y)
                                                .member("max_cell_nums", most)
                                                .member("list", std::vector{lord}));
}

// The scene that all measurements but the terrain's share. It stays on the map once enter() has
// been called, and flown runs on from one measurement to the next.
struct MeasuredMap : MeasuredScene
{
    MeasuredMap()
    {
        session.user.home.x = HOME.x;
        session.user.home.y = HOME.y;
    }
    // The map isn't there at once: frames have to run until it is.
    void enter()
    {
        enterWorldMap({});
        while (!pWorldMap())
            frame();
    }
    // To and fro across the block, as fast as a hard fling.
    void fly()
    {
        // Forty frames one way, forty back. Frames 0 to 39 move the camera by (40, 12) each and 40
        // to 79 by the opposite, so 80 frames end where they began.
        constexpr int TURN = 40;
        auto& land = *stage.scene().find<MapView>("Panel_Map");
        const float way = flown++ / TURN % 2 == 0 ? 1 : -1;
        land.setCamera({land.camera().corner + Vec2{40, 12} * way});
        frame();
    }

    int flown = 0;
};

void measureTerrain()
{
    const std::string packed = resources().read("map/world.map").value_or("");
    // Taken after the file has been read, so the packed bytes aren't counted. However often the
    // terrain is unpacked, the optional holds just one in the end.
    const double before = megabytesInUse();
    std::optional<Terrain> terrain;
    compare("The home world: 1201 x 1201 tiles",
            {{"reading them", [&] { terrain = Terrain::unpack(packed, HOME_GRID); }, {.milliseconds = 100}}},
            11);
    std::printf("  they take %.1f MB", megabytesInUse() - before);
    printLimit("  at most %.0f", 8, megabytesInUse() - before);
    std::printf("\n");
}

void measureWayIn(MeasuredMap& map)
{
    const auto enter = [&map] {
        // Without this, only the first entry would pay for loading the pictures.
        textures().dropAll();
        map.enter();
        map.frame();
    };
    compare("From the city to the map",
            {{"from closed clouds until they begin to part", enter, {.milliseconds = 700}}}, 5);
}

// A single slow frame would vanish in the total of many, yet it is what a player feels.
double slowestOf(int frames, const std::function<void()>& frame)
{
    double slowest = 0;
    for (int i = 0; i < frames; ++i)
        slowest = std::max(slowest, millisecondsOf(frame));
    return slowest;
}

void printSlowest(const char* what, double milliseconds, double limit)
{
    std::printf("  %-52s %9.2f ms", what, milliseconds);
    printLimit("  at most %.3g ms", limit, milliseconds);
    std::printf("\n");
}

void measureFrames(MeasuredMap& map)
{
    const std::string block = blockAround(HOME);
    const auto fly = [&map] { map.fly(); };
    // The frame with the delivery and 39 others make 40, one whole way across, so twoWays starts
    // at a turn.
    const double building = std::max(millisecondsOf([&] {
                                         map.stream.deliver(block);
                                         map.fly();
                                     }),
                                     slowestOf(39, fly));
    // To and fro once, so each run passes over the same ground and the two comparisons below can
    // be set against each other.
    const auto twoWays = [&map] {
        for (int i = 0; i < 80; ++i)
            map.fly();
    };
    const double few =
        compare("Flinging across 625 objects, outside of the GL calls", {{"80 frames", twoWays}})[0];
    printSlowest("the slowest of 400 frames", slowestOf(400, fly), 4);
    printSlowest("the slowest while the block is built", building, 8);
    // 71 x 71 are 5,041 tiles around a place far from HOME. If frames took longer for objects that
    // nobody sees, the ratio below would pass 1.1.
    map.stream.deliver(blockAround({200, 200}, 71, 100'000));
    const double many = compare("The same with 5,041 more out of view", {{"80 frames", twoWays}})[0];
    std::printf("  that is %.2f of the time", many / few);
    printLimit("  at most %.2f", 1.1, many / few);
    std::printf("\n");
}

// The whole hour is still to go, so the march has only just set out and stays under way while it
// is measured.
std::string marchOf(int id, Tile from, Tile to)
{
    constexpr int AN_HOUR = 3'600'000;
    return frameOf(MsgCode::WORLD_ARMY_DP, JsonWriter()
                                               .member("id", id)
                                               .member("uid", 7)
                                               .member("name", "Rowan")
                                               .member("status", int(EXPED_STATE_OCC))
                                               .member("ox", from.x)
                                               .member("oy", from.y)
                                               .member("x", to.x)
                                               .member("y", to.y)
                                               .member("time", AN_HOUR)
                                               .member("countdown", AN_HOUR)
                                               .member("army", std::vector{101, 201, 301, 401})
                                               .member("servants", std::vector{101, 102, 103, 104}));
}

// The largest formations, with four heroes each, over a full block.
void measureMarches(MeasuredMap& map)
{
    constexpr int MARCHES = 200, IN_VIEW = 20;
    // The marches in view start around HOME, so the camera has to be there first.
    pWorldMap()->lookMapAt(HOME);
    for (int id = 1; id <= MARCHES; ++id) {
        // The first 20 start in a field of 5 x 4 tiles around HOME: id 7 at (853, 403). The others
        // start along y = 900, from x = 83 for id 21 to x = 620 for id 200.
        const Tile from =
            id <= IN_VIEW ? Tile{HOME.x - 2 + id % 5, HOME.y - 2 + id / 5 % 4} : Tile{20 + id * 3, 900};
        // The targets lie -10 to 14 tiles off in both directions. Neither offset is ever 0, so
        // every march has a way to go, and the ways point in many directions.
        map.stream.deliver(marchOf(id, from, {from.x + id % 7 * 4 - 10, from.y + id % 3 * 12 - 10}));
    }
    compare("200 marches, 20 of them in view, outside of the GL calls",
            {{"a frame", [&map] { map.frame(); }, {.milliseconds = 4}}}, 401);
    // The measurements that follow are to run without marches. The lines are taken out of the data
    // directly, so the signal has to tell the scene.
    for (int id = 1; id <= MARCHES; ++id)
        removeLine(gameMap(), MarchId(id));
    map.session.signals.raise(DataChanged{});
}

// Both cross the whole window.
void measureRoutes(MeasuredMap& map)
{
    const auto route = [&map](Tile from, Tile to) {
        return [&map, from, to] {
            // Made once for each run and then drawn 100 times, so a costly construction shows up
            // as well as costly drawing.
            const ExpedPath path({pWorldMap()->placeOf(from), pWorldMap()->placeOf(to)}, {});
            const Transform camera = pWorldMap()->groundLayer().toStage();
            for (int frame = 0; frame < 100; ++frame) {
                map.canvas.begin({0, 0, map.stage.size().width, map.stage.size().height});
                path.draw(map.canvas, camera);
            }
        };
    };
    // The second route is 1,199 tiles long, some 75 times the first, yet may take only a tenth
    // longer: the cost is to depend on what the window shows, not on the length.
    compare("A march's route, made and drawn 100 times",
            {{"16 tiles", route({HOME.x - 8, HOME.y}, {HOME.x + 8, HOME.y})},
             {"across the whole map", route({1, HOME.y}, {1200, HOME.y}), {.ratio = 1.1}}});
}

// A stop and a block every two seconds, on a round through the world.
void measureMemory(MeasuredMap& map)
{
    constexpr int STOPS = 1800;
    std::printf("\nAn hour of scrolling\n");
    for (int stop = 1; stop <= STOPS; ++stop) {
        // A round has 45 x 10 = 450 stops, so the hour makes four. Memory is printed at the end of
        // each, always at (100, 100); what grows from one line to the next can't come from places
        // seen for the first time.
        const Tile place{100 + stop % 45 * 20, 100 + stop / 45 % 10 * 90};
        pWorldMap()->lookMapAt(place);
        map.stream.deliver(blockAround(place));
        // Four frames of 500 ms make the two seconds of a stop.
        for (int i = 0; i < 4; ++i)
            map.frame(500ms);
        if (stop % (STOPS / 4) == 0)
            std::printf("  after %2d minutes %7.1f MB\n", stop / 30, megabytesInUse());
    }
}

} // namespace

// The order matters: the terrain is weighed before a map exists, and measureWayIn() enters the map
// that all later measurements find through pWorldMap().
int main()
{
    const auto window = openQuietWindow();
    if (!window)
        return 1;
    measureTerrain();
    MeasuredMap map;
    measureWayIn(map);
    measureFrames(map);
    measureMarches(map);
    measureRoutes(map);
    measureMemory(map);
}
