#include "engine/io/audio.hpp"

#include <gtest/gtest.h>

#include <SDL_stdinc.h>

TEST(Audio, APlayIsStoppedByItsIdAndNeverAnother)
{
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio audio;
    const Audio::PlayId first = audio.playEffect("2006", true);
    ASSERT_NE(first, 0);
    audio.stopEffect(first);
    const Audio::PlayId second = audio.playEffect("2006.mp3", true); // on the channel that became free
    ASSERT_TRUE(audio.playing(second));
    audio.stopEffect(first);
    audio.pauseEffect(second);
    EXPECT_TRUE(audio.playing(second)) << "paused, but not over";
    audio.stopAllEffects();
    EXPECT_FALSE(audio.playing(second));
}

TEST(Audio, WithoutADeviceOrAFileThereIsSilence)
{
    for (const bool silent : {true, false}) {
        Audio audio(silent);
        EXPECT_EQ(audio.playEffect("no such sound"), 0);
        audio.playMusic("no such music");
        audio.pauseMusic();
        audio.resumeMusic();
        audio.stopMusic(true);
        audio.preload({"no such sound"});
    }
}
