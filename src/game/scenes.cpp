#include "game/scenes.hpp"

#include "engine/anim/figure.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/stage.hpp"
#include "kit/node_pool.hpp"
#include "kit/owner.hpp"
#include "kit/wait.hpp"

#include <malloc.h>

namespace {

constexpr Seconds ASK_AFTER = 0.05s;          // the wait layer is seen first
constexpr int BigTextureReleaseFrequency = 5; // going to and fro between city and map loads nothing again
constexpr Seconds TIDY_EVERY = 60s;
constexpr Seconds TIDY_AFTER = 5s; // by then the new scene has drawn whatever it shares with the last one
constexpr Seconds A_FEW_FRAMES = 0.1s;

void dropStale()
{
    dropUnusedFigures();
    textures().dropUnused(BigTextureReleaseFrequency);
}

class SceneSwitch : public Owner
{
public:
    SceneSwitch()
    {
        on<ServerAnswers>([this](const ServerAnswers&) { release(); });
        on<ConnectionLost>([this](const ConnectionLost& lost) {
            if (lost.server == Server::Game)
                cancel();
        });
        every(TIDY_EVERY, [] { dropStale(); });
    }

    void request(std::function<void()> load)
    {
        pending_ = {.load = std::move(load), .wait = showWait(Wait::GameSocket)};
        pending_.question =
            session().device.stage.scheduler().after(ASK_AFTER, [] { session().game.check(); });
    }
    void cancel() { pending_ = {}; }

    GameState state = GameState::GAME_STATE_LOADING;
    Scoped tidying;

private:
    struct Pending
    {
        std::function<void()> load{};
        Scoped wait{};
        Scoped question{};
    };

    void release()
    {
        if (const auto load = std::exchange(pending_, {}).load)
            load();
    }

    Pending pending_;
};

SceneSwitch& sceneSwitch()
{
    return session().part<SceneSwitch>();
}

} // namespace

void showScene(GameState state, NodePtr scene)
{
    sceneSwitch().cancel();      // it was to lead away from the old scene
    sceneSwitch().state = state; // the new scene may ask for it
    session().device.stage.play(std::move(scene));
    for (const PoolKind ofMarches : {PoolKind::ARMY_MODEL, PoolKind::HERO_MODEL})
        cleanUpGlobalItemsPoolByTag(ofMarches);
    if (state == GameState::GAME_STATE_LOGON)
        purgeCachedData(Purge::Forced);
    else if (state == GameState::GAME_STATE_LOADING) {
        purgeCachedData(Purge::Stale);
        malloc_trim(0); // or what pictures have given back stays with the process; here nobody sees the pause
    }
}

void purgeCachedData(Purge purge)
{
    dropStale();
    sceneSwitch().tidying.reset();
    if (purge != Purge::Stale)
        sceneSwitch().tidying = session().device.stage.scheduler().after(
            purge == Purge::Forced ? TIDY_AFTER : A_FEW_FRAMES, [] { textures().dropUnused(2); });
}

GameState currentGameState()
{
    return sceneSwitch().state;
}

bool isInGameState()
{
    switch (currentGameState()) {
    case GameState::GAME_STATE_CITY:
    case GameState::GAME_STATE_WORLDMAP:
    case GameState::GAME_STATE_OCEAN:
    case GameState::GAME_STATE_WORLDMAP_NETBATTLE:
        return true;
    default:
        return false;
    }
}

bool isOnScene()
{
    return isInGameState() || currentGameState() == GameState::GAME_STATE_WORLDMAP_DUMMY;
}

void switchOnAnswer(std::function<void()> load)
{
    sceneSwitch().request(std::move(load));
}
