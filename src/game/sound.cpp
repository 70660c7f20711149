#include "game/sound.hpp"

#include "data/end_time.hpp"
#include "data/settings_keys.hpp"
#include "engine/io/audio.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/services.hpp"
#include "model/session.hpp"

namespace {

constexpr float MUSIC_VOLUME = 0.3f;
constexpr Millis FRESH = 2s;

struct Sound
{
    Sound()
    {
        uiServices().sound = [](std::string_view sound) {
            playEffect(sound == "tap" ? MUSIC_EFFECT_BUTTON : sound);
        };
    }

    std::string track;
    std::string last; // heard, of those that aren't repeated
    EndTime fresh;
};
const InEverySession<Sound> soundOfSession;

// The switch is the account's: who has signed in may want silence where the last one left music.
void followSwitch()
{
    Audio& audio = session().device.audio;
    if (!musicIsOn())
        return audio.stopMusic(true);
    audio.playMusic(session().part<Sound>().track);
    audio.setMusicVolume(MUSIC_VOLUME);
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

void playEffect(std::string_view sound)
{
    if (effectsAreOn())
        session().device.audio.playEffect(sound);
}

void playUnlessFresh(std::string_view sound)
{
    const Clock& clock = session().device.clock;
    auto& [track, last, fresh] = session().part<Sound>();
    if (!effectsAreOn() || (last == sound && !fresh.over(clock)))
        return;
    last = sound;
    fresh = EndTime(clock, FRESH);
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
