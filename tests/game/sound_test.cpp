#include "data/settings_keys.hpp"
#include "game/sound.hpp"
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
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
    EXPECT_EQ(playsSince(), 2);
    pass(2100ms);
    playUnlessFresh(MUSIC_EFFECT_CITY_BARRACK);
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

} // namespace
