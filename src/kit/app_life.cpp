#include "kit/app_life.hpp"

#include "model/session.hpp"
#include "net/msg/statistics.hpp"

static void tellServer(bool foreground)
{
    if (session().game.state() != Connection::State::Disconnected)
        session().send(msg::analysisForegroundBackground(foreground));
}

void onApplicationDidEnterBackground() { tellServer(false); }

void applicationWillEnterForeground(bool playing)
{
    // The link may have died while the device slept; the player should know before the next tap.
    if (playing)
        session().game.check();
    tellServer(true);
}
