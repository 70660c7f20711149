// Music and sound effects from `res/sound`. Without an audio device, or with a file that is missing, there is
// silence and never an error.
#pragma once

#include "engine/base/clock.hpp"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Audio
{
public:
    // One play of an effect; 0 where nothing is heard.
    using PlayId = int;

    explicit Audio(bool silent = false);
    ~Audio();
    Audio(const Audio&) = delete;
    Audio& operator=(const Audio&) = delete;

    // Names are those of the files; whatever ending they have, the file ends in .ogg.
    void playMusic(std::string_view file, bool loop = true);
    void setMusicVolume(float volume); // 0 to 1
    void pauseMusic();
    void resumeMusic();
    void stopMusic(bool release = false);
    void fadeMusic(Millis time);                  // dies away; what is played next needn't wait for it
    [[nodiscard]] std::string_view music() const; // what plays; nothing once it dies away

    PlayId playEffect(std::string_view file, bool loop = false);
    // An id whose play is over means nothing to these.
    void stopEffect(PlayId id);
    void pauseEffect(PlayId id);
    void resumeEffect(PlayId id);
    void stopAllEffects();
    [[nodiscard]] bool playing(PlayId id) const;

    // While the player is elsewhere: music waits, and effects pass unheard.
    void setHushed(bool hushed);

    // Effects are read when they are first heard, which takes longer than a frame, or before that on another
    // thread.
    void preload(std::vector<std::string> effects);

private:
    struct Inside;
    std::unique_ptr<Inside> inside_; // none: silent
};
