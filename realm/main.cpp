// realm --port P --data FOLDER: the realm alone, for several clients on this machine.
#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "realm/server.hpp"

#include <csignal>
#include <iostream>
#include <optional>
#include <span>

namespace {

constexpr const char* USAGE = R"(Usage: realm [--port PORT] [--data FOLDER] [--hotfix FILE] [--notice FILE]
  --port PORT      where clients find it on this machine (4000)
  --data FOLDER    where it keeps its players (this user's own folder)
  --hotfix FILE    a signed hot-fix text for the clients
  --notice FILE    an announcement for the login screen
)";

struct Settings
{
    int port = 4000;
    std::filesystem::path folder;
    realm::WorldOptions world{.preset = std::string(realm::NEWCOMER)};
};

// Nothing if the arguments make no sense.
std::optional<Settings> parse(std::span<char*> arguments)
{
    Settings settings;
    for (std::size_t i = 0; i < arguments.size(); i += 2) {
        const std::string_view name = arguments[i];
        if (i + 1 == arguments.size())
            return std::nullopt;
        const std::string value = arguments[i + 1];
        if (name == "--port") {
            const auto port = parseInt(value);
            if (!port || *port < 0 || *port > 65535)
                return std::nullopt;
            settings.port = int(*port);
        } else if (name == "--data") {
            settings.folder = value;
        } else if (name == "--hotfix" || name == "--notice") {
            std::string problem;
            const auto text = readFile(value, &problem);
            if (!text) {
                std::cerr << problem << '\n';
                return std::nullopt;
            }
            if (name == "--hotfix")
                settings.world.hotFix = *text;
            else // each change of the file is a newer announcement
                settings.world.announcement = {
                    .id = std::chrono::file_clock::to_sys(std::filesystem::last_write_time(value))
                              .time_since_epoch() /
                          std::chrono::seconds(1),
                    .text = *text};
        } else {
            return std::nullopt;
        }
    }
    return settings;
}

} // namespace

int main(int count, char** arguments)
{
    if (count == 2 && std::string_view(arguments[1]) == "--help") {
        std::cout << USAGE;
        return 0;
    }
    std::optional<Settings> settings = parse({arguments + 1, std::size_t(count - 1)});
    if (!settings) {
        std::cerr << USAGE;
        return 2;
    }
    const std::filesystem::path folder =
        settings->folder.empty() ? userFolder("cairnhold-realm") : settings->folder;
    settings->world.file = folder / "realm.db";

    // The server's thread inherits the mask, so that the signals wait for this one.
    sigset_t endings;
    sigemptyset(&endings);
    sigaddset(&endings, SIGINT);
    sigaddset(&endings, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    std::string problem;
    const auto server = realm::Server::start(settings->world, settings->port, &problem);
    if (!server) {
        std::cerr << "The realm can't start: " << problem << '\n';
        return 1;
    }
    if (const auto& rescue = server->rescue())
        std::cerr << "The save was damaged and is kept as " << rescue->keptAs.string()
                  << (rescue->copiedAt ? "; the realm goes on from its last good copy.\n"
                                       : "; the realm begins anew.\n");
    std::cout << "The realm is open at http://127.0.0.1:" << server->port() << std::endl;
    int signal = 0;
    sigwait(&endings, &signal);
}
