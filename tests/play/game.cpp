#include "game.hpp"

#include "engine/base/text.hpp"

#include <thread>

namespace {

constexpr int PORT = 4000;
constexpr Millis FRAME = 20ms;

int games = 0; // a test may play several at once

} // namespace

const Config& realmConfig()
{
    static const Config loaded = [] {
        Config tables;
        EXPECT_TRUE(tables.loadAll(resources(), "en"));
        return tables;
    }();
    return loaded;
}

Game::Game() : folder_(numbered("play-", ++games))
{
    startRealm();
    startClient();
}

Game::~Game()
{
    driver_.reset();
    client_.reset();
    killRealm();
}

void Game::enterCity()
{
    for (const char* button : {"Button_fastRegister", "Button_begin", "c2", "enterGame"}) {
        wait(button);
        tap(button);
    }
    wait("buildBtn/Button_open", 60s);
}

void Game::restart(Millis later)
{
    driver_.reset();
    client_.reset();
    clock_.pass(later);
    world_->advance();
    startClient();
}

void Game::pass(Millis time)
{
    // Long enough frames for a quick test, short enough for no link to seem silent.
    const Millis step = std::clamp(time / 200, FRAME, Millis(1s));
    for (Millis passed{0}; passed < time; passed += step)
        frame(step);
}

void Game::wait(std::string_view name, Millis longest)
{
    for (Millis passed{0}; passed < longest; passed += FRAME) {
        if (shows(name))
            return;
        frame(FRAME);
        std::this_thread::sleep_for(1ms); // pictures are read on other threads
    }
    FAIL() << name << " did not appear; there is\n" << driver_->tree();
}

void Game::tap(std::string_view name)
{
    const RunningSession running(session());
    const std::string problem = driver_->tap(name);
    ASSERT_EQ(problem, "") << "at " << name;
}

void Game::type(std::string_view name, std::string_view text)
{
    tap(name);
    const RunningSession running(session());
    ASSERT_EQ(driver_->type(text), "") << "into " << name;
}

void Game::killRealm()
{
    served_.reset();
    world_.reset();
}

void Game::startRealm()
{
    std::string problem;
    world_ = realm::World::open({.file = folder_ / "realm.db",
                                 .port = PORT,
                                 .quickPasswords = true,
                                 .onFault = [](std::string_view what) { ADD_FAILURE() << what; }},
                                realmConfig(), clock_, &problem);
    ASSERT_TRUE(world_) << problem;
    served_ = network_.serve(concat("127.0.0.1:", PORT), world_->handlers());
}

void Game::startClient()
{
    std::string problem;
    auto profile = loadProfile(resources(), "desktop", &problem);
    ASSERT_TRUE(profile) << problem;
    profile->http_ip = concat("http://127.0.0.1:", PORT);
    client_ = std::make_unique<Client>(
        clock_, network_,
        ClientOptions{.folder = folder_, .profile = *profile, .language = "en", .silent = true});
    driver_ = std::make_unique<Driver>(client_->stage(), [this](int frames) {
        while (frames-- > 0)
            frame(FRAME);
    });
}

void Game::frame(Millis time)
{
    clock_.pass(time);
    if (world_)
        world_->advance();
    client_->frame([](Stage& stage) {
        stage.advance();
        return true;
    });
}
