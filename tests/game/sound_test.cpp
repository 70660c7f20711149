#include "data/settings_keys.hpp"
#include "game/sound.hpp"
#include "kit/app_life.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

#include <regex>
#include <SDL_mixer.h>

namespace {

bool playsToNobody() // but it plays
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    return false;
}

class Sounds : public KitTest
{
protected:
    Sounds() : KitTest(playsToNobody()) {}
    // Plays are numbered.
    int playsSince()
    {
        const int now = audio_.playEffect(MUSIC_EFFECT_BUTTON);
        return now - std::exchange(last_, now) - 1;
    }

private:
    int last_ = audio_.playEffect(MUSIC_EFFECT_BUTTON);
};

TEST_F(Sounds, AreAllThere)
{
    const std::string header = readFile("src/game/sound.hpp").value_or("");
    const std::regex name("MUSIC_\\w+ = \"(\\w+)\"");
    int count = 0;
    for (std::sregex_iterator found(header.begin(), header.end(), name), end; found != end; ++found, ++count)
        EXPECT_TRUE(resources().find(concat("sound/", (*found)[1].str(), ".ogg"))) << found->str();
    EXPECT_GT(count, 0);
}

TEST_F(Sounds, ATappedBuildingDoesNotRepeatItself)
{
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    EXPECT_EQ(playsSince(), 1);
    playUnlessFresh(MUSIC_EFFECT_CITY_MARKET);
    pass(100ms);
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    EXPECT_EQ(playsSince(), 2);
    pass(2100ms);
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    EXPECT_EQ(playsSince(), 1);
}

TEST_F(Sounds, WhatSeveralDoAtOnceIsHeardOnce)
{
    for (int crew = 0; crew < 3; ++crew)
        playEffect(MUSIC_EFFECT_WORKER_YES);
    EXPECT_EQ(playsSince(), 1);
    pass(100ms);
    playEffect(MUSIC_EFFECT_WORKER_YES);
    EXPECT_EQ(playsSince(), 1);
}

TEST_F(Sounds, SeveralMailsAtOnceRingOneBell)
{
    connect();
    playsSince();
    for (const int count : {0, 1, 2}) {
        const std::vector<std::vector<int>> counts(std::size_t(count), {7, 1});
        say(MsgCode::ROLE_MAIL_NEW, JsonWriter().member("list", counts));
    }
    EXPECT_EQ(playsSince(), 1);
}

TEST_F(Sounds, ObeyTheirSwitch)
{
    ASSERT_TRUE(effectsAreOn());
    switchEffects();
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    switchEffects();
    EXPECT_EQ(playsSince(), 0);
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK); // unheard, it didn't count
    EXPECT_EQ(playsSince(), 1);
}

TEST_F(Sounds, MusicEndsForAnAccountThatWantsNone)
{
    Settings& settings = session().device.settings;
    settings.set(keys::userAccount, "quiet");
    switchMusic();
    settings.set(keys::userAccount, "merry");
    playMusic(MUSIC_BACK_LOGIN);
    EXPECT_TRUE(Mix_PlayingMusic());
    settings.set(keys::userAccount, "quiet");
    playMusic(MUSIC_BACK_CITY);
    EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(Sounds, ATrackDiesAwayBeforeTheNextAndGoesOnWhereItIsShared)
{
    playMusic(MUSIC_BACK_CITY);
    playMusic(MUSIC_BACK_MAP);
    EXPECT_EQ(Mix_FadingMusic(), MIX_FADING_OUT);
    pass(1s);
    EXPECT_EQ(audio_.music(), MUSIC_BACK_MAP);
    playMusic(MUSIC_BACK_MAP);
    EXPECT_EQ(audio_.music(), MUSIC_BACK_MAP);

    playMusic(MUSIC_BACK_CITY); // and back before the map's has ended
    playMusic(MUSIC_BACK_MAP);
    EXPECT_EQ(audio_.music(), MUSIC_BACK_MAP);
}

TEST_F(Sounds, MusicWaitsWhileThePlayerIsElsewhere)
{
    playMusic(MUSIC_BACK_CITY);
    onApplicationDidEnterBackground();
    EXPECT_TRUE(Mix_PausedMusic());
    playMusic(MUSIC_BACK_MAP); // a link that was lost has brought him home, say
    pass(1s);
    EXPECT_TRUE(Mix_PausedMusic());
    applicationWillEnterForeground(false);
    EXPECT_FALSE(Mix_PausedMusic());
    EXPECT_EQ(audio_.music(), MUSIC_BACK_MAP);
}

} // namespace
