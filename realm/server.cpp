#include "realm/server.hpp"

#include "engine/base/text.hpp"
#include "engine/io/files.hpp"
#include "engine/io/web_server.hpp"
#include "realm/tickets.hpp"

#include <future>
#include <thread>

namespace realm {
namespace {

ServerHandlers below(const std::string& path, ServerHandlers all)
{
    all.get = [path, shop = pathInBrowsers(path), get = std::move(all.get)](std::string_view target) {
        if (target.starts_with(path))
            return get(target.substr(path.size()));
        return target.starts_with(concat(shop, "/j-pay/")) ? get(target.substr(shop.size()))
                                                           : HttpReply{404, ""};
    };
    return all;
}

} // namespace

struct Server::Running
{
    Scoped folder; // nobody else's realm: two would each know only half of what happens
    std::optional<Rescue> rescue;
    std::optional<Backup> backup; // makes its last copy when the world has ended
    SkippingClock clock;
    Config config;
    std::unique_ptr<WebServer> web;
    std::unique_ptr<World> world; // holds sockets of the web server, so it goes first
    std::thread thread;
};

std::unique_ptr<Server> Server::start(WorldOptions options, int port, std::string* problem)
{
    auto running = std::make_unique<Running>();
    running->folder = lockFile(concat(options.file.string(), ".lock"));
    if (!running->folder) {
        *problem = concat(options.file.string(), IN_USE);
        return nullptr;
    }
    if (!running->config.loadAll(resources(), "en")) {
        *problem =
            "Some of the game's own files are missing or damaged, see above. Install or build it anew.";
        return nullptr;
    }
    running->web = WebServer::listen(port, problem);
    if (!running->web)
        return nullptr;
    options.port = running->web->port();
    options.seed = std::random_device()();
    options.hasHelper = true;
    running->rescue = prepareSave(options.file);
    running->world = World::open(std::move(options), running->config, running->clock, problem);
    if (!running->world)
        return nullptr;
    running->backup.emplace(running->world->options().file);
    running->thread = std::thread([&web = *running->web, &world = *running->world] {
        web.run(below(world.options().path, world.handlers()), [&world] { return world.advance(); });
    });
    return std::unique_ptr<Server>(new Server(std::move(running)));
}

Server::Server(std::unique_ptr<Running> running) : running_(std::move(running)) {}

Server::~Server()
{
    running_->web->stop();
    running_->thread.join();
}

const std::optional<Rescue>& Server::rescue() const
{
    return running_->rescue;
}

void Server::pass(Millis time)
{
    running_->web->post([&clock = running_->clock, time] { clock.pass(time); });
}

std::string Server::setUp(std::int64_t lord, std::string_view commands)
{
    const auto task = std::make_shared<std::packaged_task<std::string()>>(
        [&] { return running_->world->setUp(lord, commands); });
    std::future<std::string> problem = task->get_future();
    running_->web->post([task] { (*task)(); });
    return problem.get();
}

int Server::port() const
{
    return running_->world->options().port;
}

} // namespace realm
