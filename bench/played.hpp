// The whole game with its realm in one process, as fast as it runs. Whoever plays can skip time.
#pragma once

#include "city/city_view.hpp"
#include "compare.hpp"
#include "engine/draw/window.hpp"
#include "engine/io/files.hpp"
#include "engine/ui/driver.hpp"
#include "game/open/start.hpp"
#include "net/codes.hpp"
#include "realm/world.hpp"
#include "start/client.hpp"
#include "start/drive.hpp"

#include <cstdlib>
#include <unistd.h>

// Runs the realm, the network between and the client in one process and plays by tapping buttons
// by name. The constructor loads the tables, opens the realm, serves it on a local address, points
// the client's profile there and taps its way into the city. Whatever waits does so by running
// frames, since the realm advances and the client works just within frame(). A step that fails
// goes through require(), which prints the reason and ends the program.
inline void require(bool worked, std::string_view what)
{
    if (worked)
        return;
    // The precision is needed because a string_view need not end in a zero.
    std::printf("%.*s\n", int(what.size()), what.data());
    std::exit(1);
}

// Owns both sides of the game. The members' order matters: the clock comes first because the
// network and the realm are built on it, and it is destroyed last.
class Played
{
public:
    // In the city of a new lord; see res/preset.
    explicit Played(std::string_view preset = "")
    {
        std::string problem;
        require(config_.loadAll(resources(), "en"), "there are no tables");
        world_ = realm::World::open({.port = PORT, .preset = std::string(preset), .quickPasswords = true},
                                    config_, clock, &problem);
        require(world_ != nullptr, problem);
        // Serves before the client exists, so that its first request already finds someone at the
        // address.
        served_ = network_.serve(concat("127.0.0.1:", PORT), countingTime(world_->handlers()));
        window_ = Window::open({.size = DESIGN_SIZE}, &problem);
        require(window_ != nullptr, problem);
        auto profile = loadProfile(resources(), "desktop", &problem);
        require(profile.has_value(), problem);
        // Replaces the address from the desktop profile, which would lead elsewhere than to the
        // realm served above.
        profile->http_ip = concat("http://127.0.0.1:", PORT);
        client_ = std::make_unique<Client>(
            clock, network_,
            ClientOptions{.folder = folder_, .profile = *profile, .language = "en", .silent = true});
        driver_ = std::make_unique<Driver>(client_->stage(), [this](int) { frame(); });
        for (const std::string_view button : WAY_INTO_THE_CITY)
            tap(button);
        waitForCity();
    }
    ~Played()
    {
        // The driver works on the client's stage, so it goes first; the client was given the
        // folder, so it goes before the folder is deleted.
        driver_.reset();
        client_.reset();
        std::filesystem::remove_all(folder_);
    }

    void logOut()
    {
        {
            // The inner block ends RunningSession before frame() is called.
            const RunningSession running(client_->session());
            backToLogin();
        }
        frame();
    }
    // From the game server's answer until the clouds have parted.
    Seconds signInAgain()
    {
        // Listens before the tap, so that the answer cannot slip by. Both times come from the
        // game's clock, so skipped time counts too.
        std::optional<Millis> answered;
        const Scoped heard = client_->session().messages.on(
            MsgCode::AUTH_ENTRY_GAME, [&](const Content&) { answered = clock.elapsed(); });
        tap("Button_begin");
        waitForCity();
        require(answered.has_value(), "the game server has not let us in");
        return clock.elapsed() - *answered;
    }

    void frame()
    {
        frame([this](Stage& stage) { return window_->frame(stage); });
        usleep(2000); // other threads read pictures
    }
    // Gives back what the client took of this thread, in milliseconds.
    double frame(const std::function<bool(Stage&)>& show)
    {
        world_->advance();
        // Set to zero after the realm's own advance, so that the sum starts anew with what it
        // hears during the client's frame.
        takenByRealm_ = 0;
        return cpuMillisecondsOf([&] { client_->frame(show); }) - takenByRealm_;
    }
    void tap(std::string_view name)
    {
        // Gives the button up to MOST_FRAMES frames to appear. If it never does, the tap is tried
        // all the same, and a problem it reports ends the program.
        for (int i = 0; i < MOST_FRAMES && !driver_->shows(name); ++i)
            frame();
        const RunningSession running(client_->session());
        const std::string problem = driver_->tap(name);
        require(problem.empty(), concat(name, ": ", problem));
    }
    void waitForCity()
    {
        // Looks after each frame, as mainCity() may still be null or the city not yet open. With 2
        // ms of sleep a frame, giving up takes 10 seconds or more.
        for (int i = 0; i < MOST_FRAMES; ++i) {
            frame();
            const RunningSession running(client_->session());
            if (const CityView* const city = mainCity(); city && city->opened())
                return;
        }
        require(false, "the city does not open");
    }

    [[nodiscard]] Client& client() { return *client_; }
    [[nodiscard]] Driver& driver() { return *driver_; }

    SkippingClock clock;

private:
    static constexpr int PORT = 4000;
    static constexpr int MOST_FRAMES = 5000;

    // The realm answers within the client's frames.
    ServerHandlers countingTime(const ServerHandlers& realm)
    {
        // The realm must accept first, because that sets the onMessage that is wrapped here. The
        // handlers are captured by value, as the parameter is gone by the time a client connects.
        // Requests through get pass unwrapped and add nothing to takenByRealm_.
        return {.get = realm.get, .accept = [this, realm](const std::shared_ptr<ServerSocket>& socket) {
                    realm.accept(socket);
                    socket->onMessage = [this, hear = socket->onMessage](std::string_view text) {
                        takenByRealm_ += cpuMillisecondsOf([&] { hear(text); });
                    };
                }};
    }

    // The process number keeps two runs at the same time out of each other's folder.
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / concat("cairnhold-bench-", getpid());
    LocalNetwork network_{clock};
    Config config_;
    std::unique_ptr<realm::World> world_;
    double takenByRealm_ = 0;
    Scoped served_;
    std::unique_ptr<Window> window_;
    std::unique_ptr<Client> client_;
    std::unique_ptr<Driver> driver_;
};
