// What the sea map costs in a full war: sixty fleets, every area fought over, and a long record.
#include "compare.hpp"
#include "engine/map/map_view.hpp"
#include "game/open/ocean.hpp"
#include "game/scenes.hpp"
#include "model/ocean.hpp"
#include "net/codes.hpp"
#include "scene.hpp"

namespace {

// Stages an ocean war at full size and times frames of its map, with and without news of a battle.
// The war and the strongholds are delivered as messages before the ocean is entered, so the scene
// finds its data when it opens. Frames then run until the game state says ocean, and the camera is
// drawn back to its farthest zoom. The message builders share CROWN_SOUND, so the fleet's start,
// the strongholds and the battles lie in one area.
constexpr int FLEETS = 60, AREAS = 20, FORCES = 4, LORD = 1, AN_HOUR = 3'600'000;
constexpr SeaAreaId CROWN_SOUND{8};

// Serves both the old records and the fresh news. Forces take turns and hp runs from 1 to 100,
// never 0: number 100 gives force 1 and hp 1.
JsonWriter resultOf(int number)
{
    return JsonWriter()
        .member("uid", 2)
        .member("name", "Bertha")
        .member("groupId", 1 + number % FORCES)
        .member("strongholdId", 81)
        .member("seaAreaId", CROWN_SOUND)
        .member("hp", 1 + number % 100);
}

std::vector<JsonWriter> forces()
{
    std::vector<JsonWriter> all, shares;
    // Each of the four forces holds a quarter of each area, which adds up to 1, so no area belongs
    // to one force alone.
    for (int area = 1; area <= AREAS; ++area)
        shares.push_back(JsonWriter().member("seaAreaId", area).member("occupancy", 0.25));
    for (int force = 1; force <= FORCES; ++force)
        all.push_back(JsonWriter()
                          .member("groupId", force)
                          .member("groupName", "Sea Wolves")
                          .member("color", force)
                          .member("list", shares));
    return all;
}

// The player's own fleet crosses the sea.
std::string war()
{
    std::vector<JsonWriter> members, records;
    // Three fleets come to each area: uid 19 goes to area 20, and uid 20 starts over at area 1.
    for (int uid = LORD; uid < LORD + FLEETS; ++uid)
        members.push_back(JsonWriter()
                              .member("uid", uid)
                              .member("name", "Rowan")
                              .member("seaAreaId", 1 + uid % AREAS)
                              .member("shipId", 10001 + uid % 3));
    // The record starts with as many entries as MOST_RECORDS names, so the news in main() comes on
    // top of a long list.
    for (int number = 0; number < int(OceanManger::MOST_RECORDS); ++number)
        records.push_back(resultOf(number));
    // The voyage lasts an hour, which is 225,000 frames of 16 ms, so the fleet is still under way
    // while frames are measured.
    const JsonWriter fleet = JsonWriter()
                                 .member("id", 1)
                                 .member("uid", LORD)
                                 .member("shipId", 10003)
                                 .member("state", int(SHIP_STATE_MOVING))
                                 .member("seaAreaId", CROWN_SOUND)
                                 .member("targetSeaAreaId", 16)
                                 .member("time", AN_HOUR)
                                 .member("countdown", AN_HOUR);
    return frameOf(MsgCode::MSG_OCEAN_WAR_INFO, JsonWriter()
                                                    .member("ncId", 1)
                                                    .member("groupId", 1)
                                                    .member("lineData", std::vector{fleet})
                                                    .member("groupData", members)
                                                    .member("list", forces())
                                                    .member("nlist", records));
}

std::string strongholds()
{
    std::vector<JsonWriter> list;
    // Stronghold 81 is the one that resultOf() names, so the news of a battle concerns a
    // stronghold the client has been told of.
    for (const int id : {81, 82, 83})
        list.push_back(JsonWriter().member("stonId", id).member("hp", 100));
    return frameOf(MsgCode::MSG_OCEAN_WAR_AREA_POINTS,
                   JsonWriter().member("seaAreaId", CROWN_SOUND).member("list", list));
}

} // namespace

int main()
{
    // Declared before the scene, so it is destroyed after it: ~MeasuredScene() still runs a frame.
    const auto window = openQuietWindow();
    if (!window)
        return 1;
    MeasuredScene sea;
    // Must match the uid in war() before that message arrives, for the moving fleet to be the
    // player's own.
    sea.session.user.lord.uid = PlayerId(LORD);
    sea.stream.deliver(war());
    sea.stream.deliver(strongholds());
    enterOcean();
    while (currentGameState() != GameState::GAME_STATE_OCEAN)
        sea.frame();
    sea.frame(1s); // the clouds part
    auto& map = *sea.stage.scene().find<MapView>("seaMap");
    map.setCamera(map.rules().zoomed(map.camera(), map.rules().farthest, map.bounds().centre(), map.size()));

    int battles = 0;
    const auto battle = [&] {
        // Counting up makes each piece of news differ from the last: battle 1 brings force 2 with
        // hp 2, battle 2 force 3 with hp 3. Building the message is part of the measured time.
        sea.stream.deliver(frameOf(MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT, resultOf(++battles)));
        sea.frame();
    };
    compare("The sea with 60 fleets from as far as it goes, outside of the GL calls",
            {{"a frame", [&sea] { sea.frame(); }, {.milliseconds = 4}},
             {"a frame with the news of a battle", battle, {.milliseconds = 4}}},
            401);
}
