// Which scene the player is in, and the way to another one.
//
// The way is the target's opener. Its feature provides it: loads what is needed and then shows the scene.
//
//     const Provides city(enterCity, [](CityEntry entry) { … showScene(GameState::GAME_STATE_CITY, …); });
//
// Everybody else switches to it, and not by calling the opener: the game server is asked for a sign of life
// first. So nobody ends up before a loading screen over a dead connection.
//
//     doSceneSwitch(enterCity, CityEntry::First);
//
// City, maps and sea are left behind clouds: leaveScene of game/clouds.hpp does that and this.
#pragma once

#include "engine/scene/node.hpp"
#include "kit/opener.hpp"

#include <type_traits>

enum class GameState
{
    GAME_STATE_LOADING, // something is being fetched, unpacked or built
    GAME_STATE_LOGON,
    GAME_STATE_CITY,
    GAME_STATE_WORLDMAP,
    GAME_STATE_OCEAN,
    GAME_STATE_WORLDMAP_NETBATTLE, // the map of the cross-server war
    GAME_STATE_WORLDMAP_DUMMY      // the tutorial's map
};

// Puts a scene on the stage in place of the running one.
void showScene(GameState state, NodePtr scene);

// Frees figures and pictures. Each loading screen, and each minute, does so for what five of them have gone
// by without; forced, as at the login and the first entry into the city, all goes that the new scene doesn't
// show.
enum class Purge
{
    Stale,
    Forced,
    AtOnce // all that isn't on the screen now: the device runs out of memory
};
void purgeCachedData(Purge purge);

[[nodiscard]] GameState currentGameState();
// The player plays: no loading or login screen, and not the tutorial's map.
[[nodiscard]] bool isInGameState();
// The same, or the tutorial's map: there is a scene that a lost connection spoils.
[[nodiscard]] bool isOnScene();

// Switches as soon as the game server answers, and waits until then. Of two switches the later one holds; a
// lost connection ends the wait, and so does another scene. The way back to the login screen needs no server:
// call backToLogin().
void switchOnAnswer(std::function<void()> load);

template<class... Arguments>
void doSceneSwitch(const Opener<Arguments...>& scene, const std::type_identity_t<Arguments>&... arguments)
{
    if (scene)
        switchOnAnswer([&scene, arguments...] { scene(arguments...); });
}
