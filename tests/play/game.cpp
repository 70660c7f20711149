/*
 * Runs a realm and its clients in one process on a clock that moves only in frame(). Each frame
 * advances the clock, the phone if there is one, the realm and then the client of every game in
 * Shared, so games in one realm age together. Waiting, tapping and passing time all come down to
 * frame(). Methods that touch the client first call session(), which makes this game's session the
 * running one for code that asks for it globally.
 */
#include "game.hpp"

#include "data/config/buildings.hpp"
#include "engine/base/text.hpp"
#include "game/open/buildings.hpp"
#include "kit/screen.hpp"
#include "start/drive.hpp"
#include "tests/play/phone.hpp"

namespace {

constexpr int PORT = 4000;
constexpr Millis FRAME = 20ms;

std::string nextFolder()
{
    static int folders = 0; // a test may play several games at once
    return numbered("play-", ++folders);
}

// Read when a realm or a client starts, so a PlaysOnPhone has to be made before the Game that is
// to use it.
PlaysOnPhone* onPhone = nullptr;

// What lies on top, where a finger would have met it: from the ground up it would be the whole city.
std::string inReach(const Driver& driver)
{
    const std::vector<Screen*> screens = openScreens();
    const std::string top(screens.empty() ? "display" : screens.back()->name());
    return driver.tree(driver.find(top) ? top : "");
}

// Closes what greets him there. Another may follow the first one.
bool standsInCity(Game& game)
{
    for (const std::string_view greeting : GREETINGS)
        if (game.shows(greeting)) {
            // The frames that run here are not counted by the waitUntil() that asks, so greetings
            // don't use up its limit.
            game.tap(greeting);
            game.pass(1s);
            return false;
        }
    return game.shows(SIGN_OF_THE_CITY);
}

} // namespace

PlaysOnPhone::PlaysOnPhone(Platform kind) : platform(kind)
{
    onPhone = this;
}

PlaysOnPhone::~PlaysOnPhone()
{
    onPhone = nullptr;
}

const Config& realmConfig()
{
    // Loaded at the first call and kept for the whole process, so all realms share one set of
    // tables.
    static const Config loaded = [] {
        Config tables;
        EXPECT_TRUE(tables.loadAll(resources(), "en"));
        return tables;
    }();
    return loaded;
}

// What the games of one realm have in common. It ends with the last of them.
struct Game::Shared
{
    // Members go in reverse order: the running session first, then the realm, and only then the
    // folder in which its database lies.
    const TestFolder folder{nextFolder()};
    ManualClock clock;
    std::unique_ptr<realm::World> world;
    std::vector<Game*> games; // whose clients run
    std::optional<RunningSession> running;
};

// The realm comes first, since startClient() connects to it at once.
Game::Game() : shared_(std::make_shared<Shared>()), folder_(nextFolder()), network_(shared_->clock)
{
    startRealm();
    startClient();
}

Game::Game(std::string_view preset) : Game()
{
    enterCity(preset);
}

Game::Game(Game& other, std::string_view preset)
    : shared_(other.shared_), folder_(nextFolder()), network_(shared_->clock)
{
    startClient();
    enterCity(preset);
}

Game::~Game()
{
    stopClient();
}

void Game::enterCity(std::string_view preset)
{
    // Has to precede the taps, because they are what founds the lord.
    world().beginLordsWith(preset);
    for (const std::string_view button : WAY_INTO_THE_CITY) {
        wait(button);
        tap(button);
    }
    waitUntil([this] { return standsInCity(*this); }, 60s);
}

void Game::restart(Millis later)
{
    stopClient();
    // The whole pause is one frame. This game has no client then, while the realm and the other
    // games live through it.
    frame(later);
    startClient();
}

void Game::comeBack(Millis later)
{
    restart(later);
    wait("Button_begin");
    tap("Button_begin");
    waitUntil([this] { return standsInCity(*this); }, 60s);
}

void Game::comeBackIn(std::string_view language)
{
    language_ = language;
    comeBack();
}

void Game::setUp(std::string_view commands)
{
    ASSERT_EQ(world().setUp(lord().id(), commands), "");
    pass(5 * FRAME);
}

void Game::pass(Millis time)
{
    // Long enough frames for a quick test, short enough for no link to seem silent.
    const Millis step = std::clamp(time / 200, FRAME, Millis(1s));
    // Steps are whole: 30ms runs two frames of 20ms. One second gives 5ms, raised to 20ms; ten
    // seconds give 50ms; twenty minutes give 6s, cut to 1s.
    for (Millis passed{0}; passed < time; passed += step)
        frame(step);
}

bool Game::comesTrue(const std::function<bool()>& holds, Millis longest)
{
    session();
    // The condition is asked before each frame, so one that already holds costs no time.
    for (Millis passed{0}; passed < longest; passed += FRAME) {
        if (holds())
            return true;
        frame(FRAME);
    }
    return false;
}

void Game::wait(std::string_view name, Millis longest)
{
    if (!comesTrue([&] { return driver_->hasAppeared(name); }, longest))
        FAIL() << name << " did not appear; there is\n" << inReach(*driver_);
}

void Game::waitUntil(const std::function<bool()>& holds, Millis longest)
{
    if (!comesTrue(holds, longest))
        FAIL() << "It did not come true; there is\n" << inReach(*driver_);
}

void Game::tap(std::string_view name)
{
    ASSERT_EQ(driver().tap(name), "") << "at " << name;
}

void Game::type(std::string_view name, std::string_view text)
{
    tap(name);
    ASSERT_EQ(driver().type(text), "") << "into " << name;
}

void Game::drag(std::string_view name, Vec2 way)
{
    ASSERT_EQ(driver().drag(name, way), "") << "at " << name;
}

void Game::tapThrough(std::initializer_list<std::string_view> names)
{
    for (const std::string_view name : names) {
        // A failure leaves this method only: the remaining names are not tapped, but the test's
        // body goes on.
        ASSERT_TRUE(comesTrue([&] { return shows(name); }, 20s)) << name << " can't be tapped; there is\n"
                                                                 << inReach(*driver_);
        tap(name);
    }
    pass(1s);
}

PlotId Game::plotOf(std::string_view type)
{
    for (const auto& [plot, building] : user().city.building)
        if (realmConfig()[building.defid].type == type)
            return plot;
    ADD_FAILURE() << "The city has no " << type;
    return {};
}

void Game::visit(PlotId plot)
{
    // goToBuilding() is not told which game is meant, so this one has to be the running one.
    session();
    goToBuilding(plot);
    wait("menus/Button_open");
    pass(500ms); // the options slide in
}

void Game::openOption(PlotId plot, std::string_view option)
{
    visit(plot);
    tapThrough({concat("menus/", option, "/Button_open")});
}

Driver& Game::driver()
{
    session();
    return *driver_;
}

Session& Game::session()
{
    // One slot for all games of the realm: filling it ends the former running session.
    shared_->running.emplace(client_->session());
    return client_->session();
}

realm::World& Game::world()
{
    return *shared_->world;
}

void Game::killRealm()
{
    // The handlers belong to the world, so every device lets go of them before it is destroyed.
    for (Game* const game : shared_->games)
        game->served_.reset();
    shared_->world.reset();
}

void Game::startRealm()
{
    std::string problem;
    shared_->world = realm::World::open({.file = shared_->folder / "realm.db",
                                         .port = PORT,
                                         .simulatesPlatforms = onPhone != nullptr,
                                         .quickPasswords = true,
                                         .onFault = [](std::string_view what) { ADD_FAILURE() << what; }},
                                        realmConfig(), shared_->clock, &problem);
    ASSERT_TRUE(shared_->world) << problem;
    // After killRealm() this links the clients that still run. At the first start the list is
    // empty, and startClient() makes the link.
    for (Game* const game : shared_->games)
        game->reachRealm();
}

void Game::reachRealm()
{
    // Called from both starts, in either order; it does nothing without a realm or where the link
    // already stands. The relay comes before the realm's handlers and so meets each request first.
    if (shared_->world && !served_)
        served_ = network_.serve(concat("127.0.0.1:", PORT), relay_.before(world().handlers()));
}

void Game::startClient()
{
    std::string problem;
    auto profile = loadProfile(resources(), "desktop", &problem);
    ASSERT_TRUE(profile) << problem;
    profile->http_ip = concat("http://127.0.0.1:", PORT);
    if (onPhone)
        profile->platform = onPhone->platform;
    // Comes after the platform is set, so the edition has the last word on the profile.
    if (onPhone && onPhone->edition)
        onPhone->edition(*profile);
    client_ = std::make_unique<Client>(
        shared_->clock, network_,
        ClientOptions{
            .folder = folder_, .profile = *profile, .language = language_, .silent = true, .phone = onPhone});
    // Gestures that take time run full frames, in which the realm and the other clients move too.
    driver_ = std::make_unique<Driver>(client_->stage(), [this](int frames) {
        while (frames-- > 0)
            frame(FRAME);
    });
    shared_->games.push_back(this);
    reachRealm();
    session().device.random.seed(1); // nobody in the city stands in a finger's way only now and then
}

void Game::stopClient()
{
    // Leaves the list first, so that no frame reaches a client that is gone. The driver works on
    // the client's stage and therefore goes before it.
    std::erase(shared_->games, this);
    driver_.reset();
    client_.reset();
    network_.poll(); // the realm notices
}

void Game::frame(Millis time)
{
    shared_->clock.pass(time);
    if (onPhone)
        onPhone->advance(shared_->clock.elapsed());
    if (shared_->world)
        world().advance();
    for (Game* const game : shared_->games)
        game->client_->frame([](Stage& stage) {
            stage.advance();
            return true;
        });
    if (client_)
        session(); // a log-out has brought another
}
