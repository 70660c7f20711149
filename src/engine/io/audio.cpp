/*
 * Plays one piece of music and up to 32 effects at a time through SDL_mixer; without Inside its
 * calls do nothing. Whatever needs a device goes through ready(), which opens one as soon as it
 * can and then starts the music asked for meanwhile. Effects stay in a map from their first use
 * on; preload lets another thread fill a second map, which effect() merges in later. playEffect
 * gives out counted ids, and channelOf leads them back to mixer channels.
 */
#include "engine/io/audio.hpp"

#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <algorithm>
#include <array>
#include <functional>
#include <future>
#include <map>
#include <SDL.h>
#include <SDL_mixer.h>

namespace {

constexpr int FREQUENCY = 44'100;
constexpr int BUFFER = 1024;
constexpr int CHANNELS = 32;

struct FreeMusic
{
    void operator()(Mix_Music* music) const { Mix_FreeMusic(music); }
};
struct FreeEffect
{
    void operator()(Mix_Chunk* effect) const { Mix_FreeChunk(effect); }
};

// Nothing where the file is missing or damaged; the log tells.
template<class Sound>
Sound* load(std::string_view file, Sound* (*read)(const char*))
{
    // The last dot and what follows it go: "click.wav" becomes "sound/click.ogg", and a name
    // without a dot stays whole.
    const std::string name = concat("sound/", file.substr(0, file.rfind('.')), ".ogg");
    const auto path = resources().find(name);
    Sound* const sound = path ? read(path->c_str()) : nullptr;
    if (!sound)
        logWarning(name, " can't be heard: ", path ? Mix_GetError() : "there is no such file");
    return sound;
}

using Effects = std::map<std::string, std::unique_ptr<Mix_Chunk, FreeEffect>, std::less<>>;

Effects loadEffects(const std::vector<std::string>& files)
{
    Effects effects;
    for (const std::string& file : files)
        effects.emplace(file, load<Mix_Chunk>(file, Mix_LoadWAV));
    return effects;
}

} // namespace

struct Audio::Inside
{
    std::unique_ptr<Mix_Music, FreeMusic> music;
    std::string musicFile;
    std::function<void()> missed; // plays the music that had no device yet
    Effects effects;
    std::future<Effects> ahead;           // those that another thread reads
    std::array<PlayId, CHANNELS> plays{}; // the last one of each channel
    int count = 0;
    bool hushed = false;
    bool open = false;
    int devices = -1; // when that was last tried

    ~Inside()
    {
        // Giving up a future from std::async waits for its thread, so nothing is still being read
        // when the mixer closes.
        ahead = {};
        effects.clear();
        music.reset();
        if (open) // sounds end before their device
            Mix_CloseAudio();
    }

    // A device may come while the game runs.
    bool ready()
    {
        const int now = open ? devices : SDL_GetNumAudioDevices(0);
        // Tries again only when the number of devices has changed. Going from -1 to 0 makes one
        // attempt; later calls find 0 again and return at once, until a device makes it 1.
        if (open || std::exchange(devices, now) == now)
            return open;
        const int volume = Mix_VolumeMusic(-1); // opening forgets it
        open = Mix_OpenAudio(FREQUENCY, MIX_DEFAULT_FORMAT, 2, BUFFER) == 0;
        if (!open) {
            logInfo("no sound: ", Mix_GetError());
            return false;
        }
        Mix_AllocateChannels(CHANNELS);
        Mix_VolumeMusic(volume);
        // `open` is already true, so the playMusic in it doesn't end up here again. It clears
        // `missed`, hence the function is moved out before it runs.
        if (const auto play = std::exchange(missed, nullptr))
            play();
        return true;
    }
    Mix_Chunk* effect(std::string_view file)
    {
        // Asks without waiting. get() empties the future, which lets preload start again; for a
        // file in both maps the entry already here stays, as a channel may be playing it.
        if (ahead.valid() && ahead.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            effects.merge(ahead.get());
        const auto known = effects.find(file);
        if (known != effects.end())
            return known->second.get();
        // A failed read is stored as null too, so a missing file costs one search and one warning.
        return effects.emplace(file, load<Mix_Chunk>(file, Mix_LoadWAV)).first->second.get();
    }
    // -1 where that play is over.
    [[nodiscard]] int channelOf(PlayId id) const
    {
        // A channel used again holds a newer id: after 1 and then 5 on the same channel, 1 gives
        // -1. An id of 0 must be refused, as unused channels hold it.
        const auto found = std::ranges::find(plays, id);
        const int channel = int(found - plays.begin());
        return id != 0 && found != plays.end() && Mix_Playing(channel) ? channel : -1;
    }
};

Audio::Audio(bool silent)
{
    if (silent || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
        return;
    inside_ = std::make_unique<Inside>();
    inside_->ready();
}

Audio::~Audio()
{
    if (!inside_)
        return;
    // Closes the mixer, which must happen before SDL's audio ends.
    inside_.reset();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Audio::playMusic(std::string_view file, bool loop)
{
    if (!inside_)
        return;
    inside_->missed = nullptr;
    if (!inside_->ready()) {
        inside_->missed = [this, later = std::string(file), loop] { playMusic(later, loop); };
        return;
    }
    if (Mix_FadingMusic() == MIX_FADING_OUT)
        Mix_HaltMusic(); // or the mixer would let us wait for its end
    // After stopMusic with `release` the name is still there but the music isn't, so both are
    // checked.
    if (inside_->musicFile != file || !inside_->music) {
        inside_->music.reset(load<Mix_Music>(file, Mix_LoadMUS));
        inside_->musicFile = file;
    }
    // For music 1 means once; for effects the number counts repeats, so playEffect passes 0.
    if (inside_->music)
        Mix_PlayMusic(inside_->music.get(), loop ? -1 : 1);
    // Must follow the start, which would otherwise be heard; setHushed(false) resumes it.
    if (inside_->hushed)
        Mix_PauseMusic();
}

void Audio::setMusicVolume(float volume)
{
    if (inside_)
        Mix_VolumeMusic(int(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME));
}

void Audio::pauseMusic()
{
    if (inside_)
        Mix_PauseMusic();
}

void Audio::resumeMusic()
{
    if (inside_)
        Mix_ResumeMusic();
}

void Audio::stopMusic(bool release)
{
    if (!inside_)
        return;
    inside_->missed = nullptr;
    Mix_HaltMusic();
    if (release)
        inside_->music.reset();
}

void Audio::fadeMusic(Millis time)
{
    if (!inside_)
        return;
    inside_->missed = nullptr;
    Mix_FadeOutMusic(int(time.count()));
}

std::string_view Audio::music() const
{
    const bool plays = inside_ && Mix_PlayingMusic() && Mix_FadingMusic() != MIX_FADING_OUT;
    // The view looks into musicFile and holds until playMusic changes that.
    return plays ? std::string_view(inside_->musicFile) : "";
}

Audio::PlayId Audio::playEffect(std::string_view file, bool loop)
{
    Mix_Chunk* const effect = inside_ && !file.empty() && inside_->ready() ? inside_->effect(file) : nullptr;
    const int channel = effect ? Mix_PlayChannel(-1, effect, loop ? -1 : 0) : -1;
    // With all 32 channels busy the mixer gives -1 and the caller gets 0; real ids begin at 1.
    return channel < 0 ? 0 : inside_->plays[std::size_t(channel)] = ++inside_->count;
}

bool Audio::playing(PlayId id) const
{
    return inside_ && inside_->channelOf(id) >= 0;
}

void Audio::stopEffect(PlayId id)
{
    if (playing(id))
        Mix_HaltChannel(inside_->channelOf(id));
}

void Audio::pauseEffect(PlayId id)
{
    if (playing(id))
        Mix_Pause(inside_->channelOf(id));
}

void Audio::resumeEffect(PlayId id)
{
    if (playing(id))
        Mix_Resume(inside_->channelOf(id));
}

void Audio::stopAllEffects()
{
    if (inside_)
        Mix_HaltChannel(-1);
}

void Audio::setHushed(bool hushed)
{
    if (!inside_)
        return;
    inside_->hushed = hushed;
    Mix_MasterVolume(hushed ? 0 : MIX_MAX_VOLUME); // of the effects
    if (hushed)
        Mix_PauseMusic();
    else
        Mix_ResumeMusic();
}

void Audio::preload(std::vector<std::string> effects)
{
    // Reading needs an open device, whose format the effects are converted to. While an earlier
    // batch hasn't been merged, a new one is dropped.
    if (inside_ && inside_->ready() && !inside_->ahead.valid())
        inside_->ahead = std::async(std::launch::async, loadEffects, std::move(effects));
}
