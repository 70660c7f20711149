#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/draw/window.hpp"
#include "engine/io/files.hpp"
#include "engine/io/simulated_phone.hpp"
#include "engine/io/system_network.hpp"
#include "engine/ui/text_input.hpp"
#include "gallery/gallery.hpp"
#include "game/scenes.hpp"
#include "kit/app_life.hpp"
#include "pay/simulated_channel.hpp"
#include "realm/accounts.hpp"
#include "realm/server.hpp"
#include "realm/setups.hpp"
#include "realm/tickets.hpp"
#include "start/client.hpp"
#include "start/drive.hpp"
#include "start/options.hpp"
#include "start/troubles.hpp"
#include "start/updates.hpp"

#include <cstdio>
#include <sys/stat.h>

namespace {

constexpr int WRONG_OPTION = 2;

// How the player left the window; 0: there was none yet.
constexpr keys::Number WINDOW_WIDTH{.key = "windowWidth"}, WINDOW_HEIGHT{.key = "windowHeight"};
constexpr keys::Flag FULLSCREEN{.key = "fullscreen"};

int fail(std::string_view problem, int code = 1)
{
    std::fprintf(stderr, "%.*s\n", int(problem.size()), problem.data());
    return code;
}

class Game
{
public:
    explicit Game(const Options& options) : options_(options), folder_(options.data) {}

    int run()
    {
        umask(S_IRWXG | S_IRWXO); // saves, settings and their keys are nobody else's
        std::string problem;
        if (folder_.empty())
            folder_ = userFolder("cairnhold");
        if ((options_.anew || !options_.preset.empty()) && !findPreset(problem))
            return fail(problem, WRONG_OPTION);
        auto profile =
            loadProfile(resources(), options_.profile.empty() ? "desktop" : options_.profile, &problem);
        if (!profile)
            return fail(problem);
        if (profile->OPEN_ONLINE_UPDATE()) // the realm inside the game reads the same tables
            searchUpdatesOf(folder_);
        if (profile->QGSDK_INTEGRATION)
            phone_.installQQEdition();
        const bool headless = options_.headless || !options_.shot.empty();
        std::string obstacle;
        const int result = startRealm(*profile, obstacle) ? 0 : fail(obstacle);
        if (result != 0 && headless)
            return result;
        // It never ends: the search for a server's name can't be broken off, and would hold up the program's
        // end.
        static SystemNetwork& network = *new SystemNetwork;
        const Scoped channel = pay::simulateChannelServer(phone_, network, profile->http_ip);
        Client client(clock_, network,
                      {.folder = folder_,
                       .profile = *profile,
                       .language = options_.language,
                       .silent = headless,
                       .phone = profile->platform == Platform::Desktop ? nullptr : &phone_});
        const auto window = openWindow(client.settings(), headless, problem);
        if (!window)
            return fail(problem);
        client.stage().resize(window->stageSize());
        if (!showSamples(client))
            return fail(concat("There is no layout ", options_.layout, "."));
        tellTroubles(client, obstacle);
        const int ended = play(client, *window);
        if (!headless)
            keepWindow(client.settings(), *window);
        return std::max(ended, result);
    }

private:
    [[nodiscard]] std::unique_ptr<Window> openWindow(const Settings& settings, bool headless,
                                                     std::string& problem) const
    {
        WindowOptions wanted{.title = "Cairnhold",
                             .icon = readBitmap(resources().read("icon.png").value_or("")),
                             .size = options_.window,
                             .fullscreen = options_.fullscreen,
                             .headless = headless};
        if (!headless && !options_.window) {
            const Size last{float(settings.get(WINDOW_WIDTH)), float(settings.get(WINDOW_HEIGHT))};
            wanted.size = last.width > 0 && last.height > 0 ? std::optional(last) : std::nullopt;
            wanted.fullscreen = options_.fullscreen || settings.get(FULLSCREEN);
        }
        return Window::open(wanted, &problem);
    }

    static void keepWindow(Settings& settings, const Window& window)
    {
        settings.set(FULLSCREEN, window.fullscreen());
        settings.set(WINDOW_WIDTH, std::int64_t(window.sizeAsWindow().width));
        settings.set(WINDOW_HEIGHT, std::int64_t(window.sizeAsWindow().height));
    }

    // A save in a folder of its own: the player's stays as it is.
    bool findPreset(std::string& problem)
    {
        const std::vector<std::string> presets = realm::presetNames();
        if (!options_.login.empty() || std::ranges::find(presets, options_.preset) == presets.end()) {
            problem = "--preset needs the realm inside the game, and one of:";
            for (const std::string& name : presets)
                problem += concat(' ', name);
            return false;
        }
        folder_ /= concat("preset-", options_.preset);
        return !options_.anew || !exists(folder_) || setAside(folder_, problem);
    }

    // Under the first name that is free.
    static bool setAside(const std::filesystem::path& folder, std::string& problem)
    {
        const Scoped unused = lockFile(folder / "realm.db.lock");
        if (!unused)
            return true; // the realm says who has it
        std::filesystem::path aside;
        for (int number = 1; aside.empty() || exists(aside); ++number)
            aside = concat(folder.string(), "-before-", number);
        std::error_code failure;
        std::filesystem::rename(folder, aside, failure);
        if (failure)
            problem = concat(folder.string(), " can't be renamed: ", failure.message());
        return !failure;
    }

    // The gallery, or a single layout, in place of the login screen.
    bool showSamples(Client& client)
    {
        if (!options_.gallery && options_.layout.empty())
            return true;
        const RunningSession running(client.session());
        client.stage().play(std::make_unique<Node>());
        if (options_.gallery)
            gallery::openGallery(client.stage());
        return options_.layout.empty() || gallery::showLayout(client.stage(), options_.layout);
    }

    void tellTroubles(Client& client, const std::string& obstacle) const
    {
        const RunningSession running(client.session());
        if (!obstacle.empty())
            tellWhyNothingStarts(
                obstacle.ends_with(realm::Server::IN_USE) ? tr("START_IN_USE", folder_.string()) : obstacle);
        else if (realm_ && realm_->rescue())
            tellOfDamagedSave(realm_->rescue()->keptAs.string(), realm_->rescue()->copiedAt);
    }

    // Without another login server, the game brings its own.
    bool startRealm(BuildProfile& profile, std::string& problem)
    {
        if (!options_.login.empty())
            profile.http_ip = options_.login;
        if (const std::string address = profile.addressInTheClear(); !address.empty()) {
            problem =
                concat(address, " can't be used: it needs https://, unless it is on this machine or the "
                                "profile sets plainAddresses.");
            return false;
        }
        if (!profile.http_ip.empty())
            return true;
        profile.realmKey = realm::drawOwnerKey();
        // Others on this machine, and pages in its browser, are no guests of this realm. The owner's key
        // would keep them out too, but the log notes addresses.
        const std::string path = concat('/', realm::drawOwnerKey());
        realm_ = realm::Server::start(
            {.file = folder_ / "realm.db",
             .path = path,
             .ownerKey = profile.realmKey,
             .preset = options_.preset.empty() ? std::string(realm::NEWCOMER) : options_.preset,
             .simulatesPlatforms = profile.platform != Platform::Desktop},
            0, &problem);
        if (!realm_)
            return false;
        const std::string address = concat("http://127.0.0.1:", realm_->port());
        profile.http_ip = address + path;
        profile.IAP_URL = profile.WEXIN_IAP_URL = address + realm::pathInBrowsers(path);
        return true;
    }

    int play(Client& client, Window& window)
    {
        const Scoped phoneRuns =
            client.stage().scheduler().every(0s, [this](Seconds) { phone_.advance(clock_.elapsed()); });
        const Scoped typing = connectTyping(window, client.stage());
        window.onBackground = onApplicationDidEnterBackground;
        window.onForeground = [] { applicationWillEnterForeground(isOnScene()); };
        window.onLowMemory = [] { purgeCachedData(Purge::AtOnce); };
        const auto frame = [&] { return client.frame([&](Stage& stage) { return window.frame(stage); }); };
        if (!options_.shot.empty()) {
            std::string problem;
            frame();
            return window.saveShot(client.stage(), options_.shot, &problem) ? 0 : fail(problem);
        }
        if (options_.drive)
            drive(client, window, backstage());
        else
            window.run(frame);
        return 0;
    }

    Backstage backstage()
    {
        if (!realm_)
            return {.pass = [this](Millis time) { clock_.pass(time); }};
        return {.pass =
                    [this](Millis time) {
                        clock_.pass(time);
                        realm_->pass(time);
                    },
                .setUp = [this](PlayerId lord,
                                std::string_view commands) { return realm_->setUp(lord.number(), commands); },
                .setUpHelp = realm::World::setUpHelp()};
    }

    const Options& options_;
    std::filesystem::path folder_;
    SkippingClock clock_;
    SimulatedPhone phone_;
    std::unique_ptr<realm::Server> realm_;
};

} // namespace

int main(int count, char** arguments)
{
    std::string problem;
    const auto options = readOptions({arguments + 1, std::size_t(count - 1)}, problem);
    if (!options)
        return fail(problem, WRONG_OPTION);
    if (options->help || options->version) {
        std::fputs(options->help ? optionsHelp().c_str() : "Cairnhold 1.0\n", stdout);
        return 0;
    }
    return Game(*options).run();
}
