// Client and realm in one process, and a link between them that damages what it carries.
#include "engine/base/log.hpp"
#include "game.hpp"
#include "impatient.hpp"
#include "tests/expected_log.hpp"
#include "tests/soak.hpp"
#include "tests/test_folder.hpp"

namespace {

constexpr int PORT = 4000;

// The realm's end of a link.
class NoisyLink : public ServerSocket
{
public:
    NoisyLink(std::shared_ptr<ServerSocket> inner, Soak& chance) : inner_(std::move(inner)), chance_(chance)
    {}

    static std::shared_ptr<NoisyLink> around(const std::shared_ptr<ServerSocket>& inner, Soak& chance)
    {
        const auto link = std::make_shared<NoisyLink>(inner, chance);
        inner->onMessage = [here = std::weak_ptr(link)](std::string_view text) {
            if (const auto there = here.lock())
                there->onMessage(there->carried(std::string(text)));
        };
        inner->onClose = [here = std::weak_ptr(link)] {
            if (const auto there = here.lock())
                there->onClose();
        };
        return link;
    }

    void send(std::string text) override { inner_->send(carried(std::move(text))); }
    void close() override { inner_->close(); }

private:
    [[nodiscard]] std::string carried(std::string text)
    {
        return chance_.below(10) == 0 ? chance_.damaged(std::move(text)) : text;
    }

    std::shared_ptr<ServerSocket> inner_;
    Soak& chance_;
};

TEST(Noise, DamagedMessagesCrashNeitherSide)
{
    const ToleratedLog anything("");
    Soak chance(500ms);
    SCOPED_TRACE(chance.name());
    ManualClock clock;
    LocalNetwork network(clock);
    std::string problem;
    const auto world =
        realm::World::open({.port = PORT, .quickPasswords = true, .onFault = [](std::string_view) {}},
                           realmConfig(), clock, &problem);
    ASSERT_TRUE(world) << problem;
    const ServerHandlers handlers = world->handlers();
    const Scoped served = network.serve(
        concat("127.0.0.1:", PORT), {.get = handlers.get, .accept = [&](std::shared_ptr<ServerSocket> link) {
                                         handlers.accept(NoisyLink::around(link, chance));
                                     }});
    const TestFolder folder("noise");
    Impatient player(clock, network, folder, PORT);
    int answers = 0;
    const auto latest = std::chrono::steady_clock::now() + 20s; // pictures take real time to load
    while (chance.goesOn() || (answers == 0 && std::chrono::steady_clock::now() < latest)) {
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
