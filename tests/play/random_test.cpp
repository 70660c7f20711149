// Somebody plays at random through every preset, under the worst circumstances. Afterwards nothing may be
// left waiting, and what the client holds is what the realm tells whoever signs in anew.
#include "kit/screen.hpp"
#include "random_player.hpp"
#include "realm/setups.hpp"
#include "tests/play/record.hpp"

namespace {

class RandomPlay : public testing::TestWithParam<std::string>
{};

TEST_P(RandomPlay, LeavesNothingWaitingAndBothSidesAgreed)
{
    Soak chance(1);
    Game game(GetParam());
    RandomPlayer player(game, chance);
    while (chance.goesOn()) {
        for (std::int64_t steps = 20 + chance.below(60); steps > 0 && !HasFailure(); --steps)
            player.act();
        ASSERT_TRUE(player.comeToRest()) << player.story() << game.driver().tree();

        game.pass(1min); // neighbours have answered what he has asked of them
        awaitQuietMinute(game);
        std::string waits;
        for (int seconds = 0; seconds == 0 || (seconds < 120 && !waits.empty()); ++seconds) {
            game.pass(1s);
            waits = whatWaits(game.stage().scene());
        }
        EXPECT_EQ(waits, "");

        closeScreens(); // some save then what was chosen there
        fetchMail(game);
        const Record held = recordOf(game);
        player.comeBack();
        fetchMail(game);
        const Record anew = recordOf(game);
        if (!anew.hasNewsSince(held)) {
            EXPECT_EQ(held.differencesFrom(anew), "") << "here: the running client, there: a new one";
        }
        ASSERT_FALSE(HasFailure()) << player.story();
    }
}
INSTANTIATE_TEST_SUITE_P(Play, RandomPlay, testing::ValuesIn(realm::presetNames()),
                         [](const auto& preset) { return preset.param; });

} // namespace
