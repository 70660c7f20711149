#include "kit/app_life.hpp"

#include "data/profile.hpp"
#include "data/settings.hpp"
#include "engine/io/audio.hpp"
#include "model/session.hpp"
#include "net/msg/statistics.hpp"

static void tellServer(bool foreground)
{
    if (session().game.state() == Connection::State::Connected)
        session().send(msg::analysisForegroundBackground(foreground));
}

void onApplicationDidEnterBackground()
{
    session().device.audio.setHushed(true);
    session().device.settings.flush(); // a phone ends what is in the background without a word
    tellServer(false);
}

void applicationWillEnterForeground(bool playing)
{
    session().device.audio.setHushed(false);
    // A phone may have lost the link while it slept, and the player should know before the next tap.
    if (playing && session().device.profile.platform != Platform::Desktop)
        session().game.check();
    tellServer(true);
}
