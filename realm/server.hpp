// The realm behind real sockets: login server and game server on one port, for clients on this machine only,
// on a thread of its own.
//
//     std::string problem;
//     const auto server = realm::Server::start({.file = userFolder("cairnhold") / "realm.db"}, 0, &problem);
//     login("http://127.0.0.1:" + std::to_string(server->port()));
#pragma once

#include "realm/backup.hpp"
#include "realm/world.hpp"

namespace realm {

class Server
{
public:
    // Ends the problem of who starts twice on one save, which players have words for.
    static constexpr std::string_view IN_USE =
        " is in use by another game, or can't be written; --data FOLDER takes another place.";

    // Port 0 takes any that is free. Nothing where the port, the tables or the file can't be had.
    [[nodiscard]] static std::unique_ptr<Server> start(WorldOptions options, int port, std::string* problem);
    ~Server(); // the players' state is safe at any moment

    // What became of a save that it found damaged.
    [[nodiscard]] const std::optional<Rescue>& rescue() const;
    [[nodiscard]] int port() const;
    void pass(Millis time); // moves its clock forward, for who drives the game from outside
    // World::setUp, for other threads.
    [[nodiscard]] std::string setUp(std::int64_t lord, std::string_view commands);

private:
    struct Running;
    explicit Server(std::unique_ptr<Running> running);
    std::unique_ptr<Running> running_;
};

} // namespace realm
