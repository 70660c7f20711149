// The wait layer: covers the scene while the game waits for somebody. It keeps new touches away and leaves
// one that is under way alone. Whoever waits holds a guard; the layer goes with the last one, and follows to
// another scene.
#pragma once

#include "engine/base/scoped.hpp"
#include "engine/io/network.hpp"
#include "engine/ui/panel.hpp"

enum class Wait
{
    Http,
    GameSocket,
    CrossSocket,
    Guide // the tutorial: without the turning wheel
};
[[nodiscard]] Scoped showWait(Wait reason);
// Its turning wheel alone, after a second, over a screen that goes on taking touches.
[[nodiscard]] Scoped showWheel(Panel& screen);

// What players see of an HTTP request until the handle ends: after a tenth of a second the wait layer, and
// after half a minute a tip in its place.
[[nodiscard]] Scoped showHttpWait();
// A request with that wait. `then` is called once in any case, unless the handle ends before. Screens use
// their own get().
[[nodiscard]] Scoped getHttpString(const std::string& url, Network::Reply then);
