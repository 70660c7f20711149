// The ways between the city and the home world: the large button of the display, and jumps to coordinates.
#include "data/map/terrain.hpp"
#include "data/texts.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/stage.hpp"
#include "game/hot_fixes.hpp"
#include "game/open/world.hpp"
#include "game/sound.hpp"
#include "kit/dialogs.hpp"
#include "kit/guide.hpp"
#include "kit/tips.hpp"
#include "model/feature_buttons.hpp"
#include "net/msg/world.hpp"
#include "start/loading.hpp"
#include "world/world_view.hpp"

namespace {

constexpr MapProfile HOME_WORLD{.terrain = homeTerrain, .walls = true};
constexpr Seconds MOMENT = 0.05s;

void showMap(const MapProfile& profile, const MapEntry& entry)
{
    excuteHotFix(HotFixSection::WORLD);
    if (profile.kind == MapKind::Cross)
        excuteHotFix(HotFixSection::CROSS);
    if (profile.kind == MapKind::Story)
        excuteHotFix(HotFixSection::DUMMY);
    playMusic(MUSIC_BACK_MAP);
    showScene(profile.state, std::make_unique<WorldMapView>(session().device.stage.size(), profile, entry));
}

const Provides homeWorld(enterWorldMap, [](const MapEntry& entry) {
    session().send(msg::allianceSendMoveCity());
    loadMap(HOME_WORLD, entry);
    initFortData(session());
});

// From any scene that isn't a map of tiles.
void goWorldMapView(const MapEntry& entry)
{
    leaveScene([entry] { enterWorldMap(entry); });
}

const Provides toWorld(goToWorldMap, [](const MapEntry& entry) { goWorldMapView(entry); });

void jump(const MapJump& to)
{
    WorldMapView* const map = pWorldMap();
    if (!map) {
        goWorldMapView({.warningPoint = to.place.tile, .showMark = true});
    } else if (isInGameState()) {
        map->lookMapAt(to.place.tile);
        if (to.marked)
            map->showPositionMark(to.place.tile);
    }
    if (to.then)
        session().device.stage.scene().run(act::sequence(act::delay(MOMENT), act::call(to.then)));
}

const Provides lookMap(doLookMap, [](const MapJump& to) {
    if (!isFeatureOpen(OpenButtonID_Battle))
        return showTips(tr("USE_NOT_OPEN"));
    const auto [tile, kind] = to.place;
    if (kind != gameMapKind())
        return showTips(tr(kind == MapKind::Cross ? "PLACE_AT_THE_WAR"_key : "PLACE_AT_HOME"_key));
    if (!isPointLegal(gameMap().grid, tile))
        return showTips(tr("FORTw_POINT_ILLEGAL"));
    if (to.agreed)
        return jump(to);
    confirm(tr("SKIP_COORD", concat(tile.x), concat(tile.y)), [to] { jump(to); });
});

void goHome()
{
    announce(GuideEvent::HomeTapped);
    goCityView();
}

const DisplayButtons ways({{.name = "battleBtn",
                            .place = DisplayPlace::Way,
                            .scenes = IN_CITY,
                            .icon = "world",
                            .caption = "IMG_CITY_WORLD"_key,
                            .feature = OpenButtonID_Battle,
                            .open = [] { goWorldMapView({}); }},
                           {.name = "homeBtn",
                            .place = DisplayPlace::Way,
                            .scenes = ON_TILE_MAPS,
                            .icon = "city",
                            .caption = "DISPLAY_CITY"_key,
                            .open = goHome}});

} // namespace

void loadMap(const MapProfile& profile, const MapEntry& entry, MapAdmission admit)
{
    mapOf(session(), profile.kind).cleanGameMapObj();
    const auto loadPictures = [] { return textures().preload({"map/*"}); };
    const auto show = [profile, entry] { showMap(profile, entry); };
    startLoading({.look = LoadingLook::Clouds,
                  .steps = {{.name = "pictures of the map", .work = loadPictures, .essential = false}},
                  .done = [show, admit] { admit ? admit(show) : show(); }});
}
