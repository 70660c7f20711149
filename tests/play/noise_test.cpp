// Client and realm in one process, and a link between them that damages what it carries.
#include "engine/base/log.hpp"
#include "game.hpp"
#include "impatient.hpp"
#include "tests/expected_log.hpp"
#include "tests/soak.hpp"
#include "tests/test_folder.hpp"

namespace {

constexpr int PORT = 4000;

TEST(Noise, DamagedMessagesCrashNeitherSide)
{
    const ToleratedLog anything("");
    Soak chance(2000);
    SCOPED_TRACE(chance.name());
    ManualClock clock;
    LocalNetwork network(clock);
    std::string problem;
    const auto world =
        realm::World::open({.port = PORT, .quickPasswords = true, .onFault = [](std::string_view) {}},
                           realmConfig(), clock, &problem);
    ASSERT_TRUE(world) << problem;
    const auto carried = [&chance](std::string text) {
        return chance.below(10) == 0 ? chance.damaged(std::move(text)) : text;
    };
    const RelayedLink::Ears noisy{
        .serverSays = [&](RelayedLink& link, const std::string& text) { link.toClient(carried(text)); },
        .clientSays = [&](RelayedLink& link, const std::string& text) { link.toServer(carried(text)); }};
    const Scoped served =
        network.serve(concat("127.0.0.1:", PORT), RelayedLink::before(world->handlers(), noisy));
    const TestFolder folder("noise");
    Impatient player(clock, network, folder, PORT);
    int answers = 0;
    while (chance.goesOn()) {
        clock.pass(100ms);
        world->advance();
        player.goOn();
        if (chance.below(10) == 0)
            player.tap({float(chance.below(1280)), float(chance.below(720))});
        answers += player.wasAnswered();
    }
    EXPECT_GT(answers, 0) << player.sees();
}

} // namespace
