#include "game/sound.hpp"

#include "data/end_time.hpp"
#include "data/settings_keys.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/services.hpp"
#include "model/session.hpp"

#include <map>

namespace {

constexpr float MUSIC_VOLUME = 0.3f;
constexpr Millis FRESH = 2s;
constexpr Millis FADE = 600ms; // of the last scene's track
constexpr Millis AT_ONCE = 50ms;

struct Sound
{
    Sound()
    {
        uiServices().sound = [](std::string_view sound) {
            playEffect(sound == "tap" ? MUSIC_EFFECT_BUTTON : sound);
        };
    }

    std::string track;
    Scoped next;      // begins when the last track has died away
    std::string last; // heard, of those that aren't repeated
    EndTime fresh;
    std::map<std::string, EndTime, std::less<>> begun; // which sounds begin just now
};
const InEverySession<Sound> soundOfSession;

void startTrack()
{
    Audio& audio = session().device.audio;
    audio.setMusicVolume(MUSIC_VOLUME);
    audio.playMusic(session().part<Sound>().track);
}

// The switch is the account's: who has signed in may want silence where the last one left music. A track goes
// on through all scenes that share it.
void followSwitch()
{
    Audio& audio = session().device.audio;
    Sound& sound = session().part<Sound>();
    sound.next.reset();
    if (!musicIsOn())
        return audio.stopMusic(true);
    if (audio.music().empty())
        return startTrack();
    if (audio.music() == sound.track)
        return;
    audio.fadeMusic(FADE);
    sound.next = session().device.stage.scheduler().after(FADE, startTrack);
}

void flip(const Setting<bool>& setting)
{
    Settings& settings = session().device.settings;
    settings.set(setting, !settings.get(setting));
}

} // namespace

void playMusic(std::string_view track)
{
    session().part<Sound>().track = track;
    followSwitch();
}

// One sound several times at once, as of three crews that set out together, would only be a louder one.
void playEffect(std::string_view sound)
{
    const Clock& clock = session().device.clock;
    auto& begun = session().part<Sound>().begun;
    std::erase_if(begun, [&clock](const auto& entry) { return entry.second.over(clock); });
    if (effectsAreOn() && begun.try_emplace(std::string(sound), clock, AT_ONCE).second)
        session().device.audio.playEffect(sound);
}

void playUnlessFresh(std::string_view sound)
{
    const Clock& clock = session().device.clock;
    Sound& heard = session().part<Sound>();
    if (sound.empty() || !effectsAreOn() || (heard.last == sound && !heard.fresh.over(clock)))
        return;
    heard.last = sound;
    heard.fresh = EndTime(clock, FRESH);
    playEffect(sound);
}

void preloadEffects()
{
    std::vector<std::string> sounds = resources().list("sound", ".ogg");
    std::erase_if(sounds, [](const std::string& sound) { return sound.ends_with("music"); });
    if (effectsAreOn())
        session().device.audio.preload(std::move(sounds));
}

bool musicIsOn()
{
    return session().device.settings.get(keys::userMic);
}
bool effectsAreOn()
{
    return session().device.settings.get(keys::userEffect);
}

void switchMusic()
{
    flip(keys::userMic);
    followSwitch();
}

void switchEffects()
{
    flip(keys::userEffect);
    if (!effectsAreOn())
        session().device.audio.stopAllEffects();
}
