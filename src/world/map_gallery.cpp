// For the gallery: a piece of the world with every kind of map object in its rarer states, and the effects.
#include "data/config/buildings.hpp"
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "engine/scene/stage.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "world/land/ground.hpp"
#include "world/map_effects.hpp"
#include "world/objects/cell_objects.hpp"
#include "world/world_view.hpp"

namespace {

constexpr Tile CITY{155, 753};
constexpr Tile FORT{150, 750};
constexpr Tile FIRST_LAIR{157, 761};
constexpr Tile CAPTIVE_CITY{155, 749};
constexpr Tile POST{157, 751};
// One and three tiles from CITY, so within the square that checkSpecialLand looks at around it.
constexpr Tile SPECIAL_LAND{156, 756};
constexpr PlayerId LORD{7};
constexpr PlayerId CAPTIVE{8};

// The time counts from the device's clock at the moment of the call, that is, when the screen is
// made.
EndTime fromNow(Millis time)
{
    return {session().device.clock, time};
}

void addCities(MapState& map)
{
    // Takes whichever building comes first in the configuration, which must hold at least one.
    const BuildingId centre = session().config.all<BuildingRow>().begin()->id;
    auto& lords = map.get<CellsPart>().overLordDatas;
    for (const PlayerId uid : {LORD, CAPTIVE}) {
        lords[uid].centerId = centre;
        lords[uid].name = uid == LORD ? "Rowan" : "Bertha";
        lords[uid].shorName = "OAK";
        lords[uid].familyFlag = FlagId(uid.number());
    }
    lords[LORD].protectedType = ProtectedType::PROTECTED_TYPE_MINE;
    lords[LORD].protectedTime = fromNow(8h);
    lords[CAPTIVE].cityMasterName = "Tamsin";
    // The cells name their owners by id alone; names, flags and protection are found under the
    // same id in overLordDatas.
    storeCell(map, {.crood = CITY, .pointType = POINT_CITY, .ownerId = LORD});
    storeCell(map, {.crood = CAPTIVE_CITY, .pointType = POINT_CITY, .ownerId = CAPTIVE});
}

void addOutposts(MapState& map)
{
    storeCell(map,
              {.crood = POST, .pointType = POINT_POST, .ownerId = LORD, .postPos = Tile{POST.x, POST.y - 1}});
    // The flag also serves as an offset of 0 or 1: the older stronghold stands on (158, 753), the
    // new one on (159, 752).
    for (const bool isNew : {false, true})
        storeCell(map, {.crood = {158 + isNew, 753 - isNew},
                        .pointType = POINT_STRONG_HOLD,
                        .ownerId = LORD,
                        .stronghold = CellStronghold{.strongHoldtime = fromNow(5min),
                                                     .strongHoldName = "Outpost",
                                                     .strongHoldNew = isNew}});
    placeHeroTaskSet(map, {153, 755}, session().config.all<PveBuildRow>().begin()->id.number());
    // One tile for each state, side by side on y = 757. The loop needs the states to be numbered
    // without gaps between these two.
    for (int state = OCC_STATE_HOSTILE; state <= OCC_STATE_CAPTIVE_MATSTER_FAMILY; ++state)
        storeCell(map, {.crood = {152 + state, 757},
                        .occState = OccState(state),
                        .pstatus = state == OCC_STATE_OWN ? LAND_PROTECTED : LAND_PLAIN,
                        .gtime = fromNow(1h)});
}

void addFort(MapState& map)
{
    FortsPart& forts = map.get<FortsPart>();
    forts.add(fortAt(FORT.x, FORT.y));
    // The first entry is the fort just added only because the map had no forts before, so this
    // must run on a fresh map.
    FortData& fort = forts.fortDatas.begin()->second;
    fort.famdata = {"Oakwardens", true};
    fort.familyFlag = FlagId(1);
    fort.start = true;
    fort.oType = FORT_PROTECTED;
    fort.dtime = fromNow(2h);
    fort.abandonTime = fromNow(90s);
    storeCell(map, {.crood = FORT, .pointType = POINT_FORT});
    map.get<MapFloor>().openRoad(FORT, {FORT.x + STEP_SEG, FORT.y});
}

void addBosses(MapState& map)
{
    constexpr int IN_A_ROW = 4;
    int count = 0;
    for (const BossRow& row : session().config.all<BossRow>()) {
        // Four lairs share a row on the screen, as x + y stays the same while `across` grows. The
        // count goes up only in the next line, after it has been used here. Boss number 5, counted
        // from 0, has across 1 and down 2 and lands on (160, 762).
        const int across = count % IN_A_ROW;
        const int down = count++ / IN_A_ROW * 2;
        storeCell(map, {.crood = {FIRST_LAIR.x + across + down, FIRST_LAIR.y - across + down},
                        .boss = BossData{.bossId = row.id, .bossTime = {}, .bossun = {}}});
    }
}

// Fills a map of its own by hand and shows it through the same land, cell objects and signs as a
// world map. A button leads from sight to sight, and a timer plays the effects over and over.
class MapObjects : public Screen
{
public:
    MapObjects()
        : Screen("mapObjects"), land_(the("Panel_land").make<WorldLand>(places_, map_.get<MapFloor>()))
    {
        // The land exists already, but its ground refers to the floor instead of copying it, so
        // the road opened by addFort is painted too.
        for (const auto addTo : {addCities, addOutposts, addFort, addBosses})
            addTo(map_);
        land_.setSize(session().device.stage.size());
        lookAtNext();
        onClick("Button_next", [this] { lookAtNext(); });
        // Must follow the filling of the map, as the cells decide which tiles are built over.
        signs_.checkSpecialLand(map_, CITY);
        every(0s, [this] { objects_.follow(); });
        every(3s, [this] { showEffects(); });
    }

private:
    void lookAtNext()
    {
        // The third sight, (160, 761), is centred on the lairs: their first row runs from -604 to
        // -598 in x - y, and this is -601.
        constexpr Tile SIGHTS[]{CITY, FORT, {FIRST_LAIR.x + 3, FIRST_LAIR.y}};
        land_.jumpTo(places_.convertToScreenCoord(SIGHTS[sight_++ % std::size(SIGHTS)]));
    }

    void showEffects()
    {
        // The first call lights the fire, the next one puts it out and starts a fight, so a fight
        // comes every 6 s while the post drops every 3 s.
        burns_ = !burns_;
        // An object may be absent, so its effect is skipped for that turn.
        if (Node* const city = objects_.objectAt(CAPTIVE_CITY))
            burns_ ? setStarFire(*city) : endFire(*city);
        if (Node* const post = objects_.objectAt(POST))
            showPostBuilt(*post);
        if (!burns_)
            addFightAnimation(land_.skyLayer(), places_.convertToScreenCoord({150, 753}));
    }

    // Members are made in this order: the land needs the map and the places, and the objects and
    // signs need the land.
    MapState map_{HOME_GRID};
    const TilePlaces places_{HOME_GRID, cellSize};
    WorldLand& land_;
    CellObjects objects_{land_, places_, map_};
    SpecialLandSigns signs_{land_.skyLayer(), places_,
                            [](Tile tile) { return tile == SPECIAL_LAND ? ItemId(9008) : ItemId(); }};
    std::size_t sight_ = 0;
    bool burns_ = false;
};
const GalleryEntry objects("World map objects", [] { open<MapObjects>(); });

// A land without edges to try one's fingers on: dragged, thrown and pinched.
class TestMap : public Screen
{
public:
    // Uses a bare MapView instead of WorldLand, so the camera's middle may leave the tiles, and
    // the zoom runs from 0.4 to 3.
    TestMap() : Screen("testMap")
    {
        MapView& map = the("Panel_land")
                           .make<MapView>(CameraRules{.land = places_.land(),
                                                      .farthest = 0.4f,
                                                      .nearest = 3,
                                                      .mayBeMiddle = [](Vec2) { return true; }});
        map.setSize(session().device.stage.size());
        map.land().make<Ground>(places_, map_.get<MapFloor>());
        const Vec2 place = places_.convertToScreenCoord(CITY);
        map.land().make<Sprite>("building/statue").setPosition(place);
        map.lookAt(place);
    }

private:
    MapState map_{HOME_GRID};
    const TilePlaces places_{HOME_GRID, cellSize};
};
const GalleryEntry testMap("Test map", [] { open<TestMap>(); });

// The count of all workers and that of the idle ones take turns in one place.
class WorkerLabels : public Screen
{
public:
    WorkerLabels() : Screen("workerLabels")
    {
        const auto turn = [] { return act::sequence(act::fadeIn(0.5s), act::delay(5s), act::fadeOut(0.5s)); };
        // Made transparent before it is shown, or it would cover the other label until its first
        // turn.
        the<Text>("idle_farmer_label").setOpacity(0);
        setShown("idle_farmer_label", true);
        // A turn lasts 6 s, so with the pause both loops take 11 s and keep their distance for
        // good. The second label begins to fade in at 5 s, the first is gone at 6 s. Change one
        // pause and the other must follow.
        the<Text>("farmer").run(act::forever(act::sequence(turn(), act::delay(5s))));
        the<Text>("idle_farmer_label").run(act::forever(act::sequence(act::delay(5s), turn())));
    }
};
const GalleryEntry workers("Worker counts in turn", [] { open<WorkerLabels>(); });

} // namespace
