// The scene of a world map: the land with all that its MapState holds, the head-up display, and the clouds
// that part over them. The home world, the cross-server war and the tutorial's story are this one scene with
// another profile. It sends nothing and shows whatever the state holds after each DataChanged; who fills the
// state, and all else on the map, adds itself: see map_feature.hpp.
#pragma once

#include "engine/map/map_view.hpp"
#include "game/clouds.hpp"
#include "game/open/world.hpp"
#include "game/scenes.hpp"
#include "kit/map_geometry.hpp"
#include "model/map.hpp"
#include "world/map_feature.hpp"

class CellObjects;
class Display;
class Terrain;
class WorldLand;

inline constexpr Size cellSize{247, 124};

struct MapProfile
{
    MapKind kind = MapKind::Home;
    GameState state = GameState::GAME_STATE_WORLDMAP;
    DisplayScenes scene = ON_WORLD_MAP; // which buttons and features it has
    const Terrain& (*terrain)() = nullptr;
    bool walls = false; // those of the rims that aren't open yet
};

// Loads behind closed clouds and shows the scene. Go there by leaveScene. With `admit` the clouds stay until
// that has called what it is given.
using MapAdmission = std::function<void(std::function<void()> show)>;
void loadMap(const MapProfile& profile, const MapEntry& entry, MapAdmission admit = {});

// --- What the scene raises ---

struct MapOpened // the clouds have parted, and the player can begin
{};
struct MapMoved // in every frame in which the land lies elsewhere
{};
struct MapRests // the camera has come to a stand, or a finger has stopped it
{
    Tile centre;
};
struct MapTouched // a finger comes down on the land: a menu that is open there closes
{};
// A finger has tapped a tile. Whoever has to ask a server first, or wants another tile chosen, takes the tap
// and calls doClickEvent later; otherwise the scene does so at once.
struct TileTapped
{
    Tile tile;
    bool& taken;
};
struct CellSelected // the camera has arrived, and the cursor lies on the tile: time for its menu
{
    Tile tile;     // of the building, where a base tile was tapped
    bool fortRank; // the ranks of the fort's trial have just come
};

class WorldMapView : public CloudedScene
{
public:
    WorldMapView(Size window, const MapProfile& profile, const MapEntry& entry);
    ~WorldMapView() override;

    [[nodiscard]] const MapProfile& profile() const { return profile_; }
    [[nodiscard]] MapState& state() const { return state_; }
    [[nodiscard]] Display& display() { return display_; }
    [[nodiscard]] bool opened() const { return opened_; }

    // --- Places. The layers move with the land, and share its space. ---
    [[nodiscard]] const TilePlaces& places() const { return places_; }
    [[nodiscard]] Vec2 placeOf(Tile tile) const { return places_.convertToScreenCoord(tile); } // its middle
    [[nodiscard]] Rect getWindowRect() const;           // what the window shows of the land
    [[nodiscard]] Tile centre() const;                  // the tile in the middle of the window
    [[nodiscard]] Tile mCur() const { return rested_; } // and at the last MapRests
    [[nodiscard]] Node& groundLayer(); // lies flat, under all that stands: paths, marked areas
    [[nodiscard]] Node& skyLayer();    // above all that stands and its names: marches, pins, effects
    // What shows a cell, with its origin in the middle of the tile; nullptr while that is out of view.
    [[nodiscard]] Node* objectAt(Tile tile) const;

    // --- The camera ---
    // Brings a tile to the middle: in a glide if a time is given and the player likes glides, else at once. A
    // tile beyond the map is refused with a tip. `then` follows if the camera arrives.
    void lookMapAt(Tile tile, Seconds time = Seconds(0), std::function<void()> then = {});
    // While the handle lives no finger moves the land; taps go on.
    [[nodiscard]] Scoped hold();

    // --- Choosing a tile ---
    // As a tap does: raises TileTapped, and calls the next one unless that was taken.
    void visit(Tile tile);
    // Looks at it, puts the cursor there and raises CellSelected.
    void doClickEvent(Tile tile, bool fortRank = false);
    Node& setLinkWithPos(Tile tile);  // only the cursor, which is as large as the tile
    void showPositionMark(Tile tile); // the cursor, and for a while a pin

    // For the tutorial: one of the lord's tiles that has an event. It gets the cursor.
    std::optional<Tile> getEventCell();

protected:
    void onEnter() override;
    void onExit() override;
    void onResize() override;

private:
    void initUser();
    void followCamera();
    void rest();
    void touchLand(bool down);
    [[nodiscard]] bool isTooSoon() const; // for another tap
    void tap(Tile tile);
    void onCloudOpen();

    const MapProfile profile_;
    MapState& state_;
    const TilePlaces places_;
    Scoped shown_;
    WorldLand& land_;
    Display& display_;
    std::unique_ptr<CellObjects> objects_;
    MapFeatures features_;
    const MapEntry entry_;
    Node* cursor_ = nullptr;
    Node* mark_ = nullptr;
    Tile rested_;
    std::optional<Millis> lastClickTime_;
    std::optional<Millis> movedAt_; // until it rests
    bool moved_ = false;            // in this frame
    bool touched_ = false;
    bool opened_ = false;
};

// The map, while it is the running scene; else nullptr.
[[nodiscard]] WorldMapView* pWorldMap();
// The tile of the lord's city on the shown map.
[[nodiscard]] Tile majorCityCrood();
