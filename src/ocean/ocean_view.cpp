// The scene of the ocean war, and the ways into it and out of it. All that it shows follows model/ocean.
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/stage.hpp"
#include "game/clouds.hpp"
#include "game/hot_fixes.hpp"
#include "game/open/ocean.hpp"
#include "game/scenes.hpp"
#include "game/sound.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"
#include "ocean/areas.hpp"
#include "ocean/fleets.hpp"
#include "ocean/strongholds.hpp"
#include "start/loading.hpp"
#include "world/world_view.hpp"

namespace ocean {
namespace {

constexpr Vec2 FIRST_CORNER{768, 640}; // the place of the sea at the window's lower left
constexpr Seconds BEFORE_THE_HINT = 1s;

class OceanView : public CloudedScene
{
public:
    explicit OceanView(Size window)
        : CloudedScene("oceanView", window), map_(make<SeaMap>()), display_(make<Display>(window, ON_OCEAN)),
          afloat_(std::in_place, map_)
    {
        setSize(window);
        map_.centreOn(
            afloat_->fleets.ownPlace().value_or(FIRST_CORNER + Vec2{window.width, window.height} / 2));
        map_.onTouch([](bool down) {
            if (down)
                session().signals.raise(SeaTouched{});
        });
    }

protected:
    void onEnter() override
    {
        // The way in may also be shut while the war goes on, and points are still to come.
        on(MsgCode::MSG_OCEAN_WAR_FORCE_DOOR_STATE, [](const Content& c) {
            if (c["navalBattleState"].toInt() != 1 && oceanManger().countdown.over(session().device.clock))
                tellOfTheEnd();
        });
        cloudOpen([this] { after(BEFORE_THE_HINT, welcome); });
    }

    void onExit() override
    {
        afloat_.reset();
        endAll();
        oceanManger().clearData();
    }

    void onResize() override
    {
        map_.setSize(size());
        display_.setSize(size());
        CloudedScene::onResize();
    }

private:
    struct Afloat
    {
        explicit Afloat(SeaMap& map) : areas(map), strongholds(map), fleets(map) {}

        SeaAreas areas;
        SeaStrongholds strongholds;
        Fleets fleets;
    };

    static void welcome()
    {
        if (oceanManger().entered)
            showMessageDialog(tr("OCEAN_WAR_FIRST_HINT"), {},
                              {.confirm = tr("QUICKTROOPS_TROOP_SURE"), .oneButton = true});
    }

    // Every order would be refused from now on.
    static void tellOfTheEnd()
    {
        closeScreens();
        showMessageDialog(tr("OCEAN_WAR_IS_OVER"), [](Choice) { goCityView(); },
                          {.confirm = tr("QUICKTROOPS_TROOP_SURE"), .oneButton = true});
    }

    SeaMap& map_;
    Display& display_;
    std::optional<Afloat> afloat_;
};

void showOcean()
{
    excuteHotFix(HotFixSection::WORLD);
    excuteHotFix(HotFixSection::OCEAN);
    playMusic(MUSIC_BACK_MAP);
    showScene(GameState::GAME_STATE_OCEAN, std::make_unique<OceanView>(session().device.stage.size()));
}

void loadOceanView()
{
    const auto loadPictures = [] { return textures().preload({"sea/*", "map/path-own"}); };
    startLoading({.look = LoadingLook::Clouds,
                  .steps = {{.name = "pictures of the sea", .work = loadPictures, .essential = false}},
                  .done = showOcean});
}

// The activities' page lets the player in from the world map, too. At sea the views follow the new store.
class WayToTheSea : public Owner
{
public:
    WayToTheSea()
    {
        on(MsgCode::MSG_OCEAN_WAR_INFO, [](const Content&) {
            if (currentGameState() == GameState::GAME_STATE_OCEAN)
                closeScreens();
            else if (mainCity() || currentGameState() == GameState::GAME_STATE_WORLDMAP)
                leaveScene([] { enterOcean(); });
        });
    }
};
const InEverySession<WayToTheSea> wayToTheSea;

const Provides entering(enterOcean, [] { loadOceanView(); });

const DisplayButtons home({{.name = "homeBtn",
                            .place = DisplayPlace::Way,
                            .scenes = ON_OCEAN,
                            .icon = "city",
                            .caption = "DISPLAY_CITY"_key,
                            .open = goCityView}});

} // namespace
} // namespace ocean
