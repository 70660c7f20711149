// Both links of a session: to the game server, and to the cross server while the player takes part in the
// cross-server war. When one is lost in play the player is asked, and this signs in again.
#pragma once

#include "net/connection.hpp"
#include "net/listeners.hpp"
#include "net/msg/session.hpp"
#include "net/server_clock.hpp"

class Connections
{
public:
    struct LastSignIn
    {
        std::string loginUrl; // with account, password and server
        std::string gameServer;
    };

    // What the links need to know of the game around them.
    struct Surroundings
    {
        std::function<bool()> inPlay;     // the city or a map is shown, and no login or loading screen
        std::function<bool()> onCrossMap; // the map being shown is kept by the cross server
        std::function<LastSignIn()> lastSignIn;
        std::function<msg::Device()> device;
        // Where the game can be updated while it is installed: calls back with whether there is a newer
        // version, or nothing when that couldn't be found out.
        std::function<Scoped(std::function<void(std::optional<bool>)>)> findUpdate{};
    };

    // What a player must see of it.
    struct Notices
    {
        std::function<void(bool)> waiting;   // the wait layer
        std::function<void()> interrupted;   // ask: reconnect(), or end the game
        std::function<void()> connectFailed; // a tip
        std::function<void()> updateFound;   // back to the login screen, which installs it
    };

    Connections(const Clock& clock, Network& network, Surroundings surroundings, Notices notices);

    [[nodiscard]] Connection& game() { return game_; }
    [[nodiscard]] Connection& cross() { return cross_; }
    // The server that keeps the map being shown.
    [[nodiscard]] Connection& map();

    // By the request's own route.
    void send(const Request& request) { by(request.route()).send(request); }
    [[nodiscard]] Scoped send(const Request& request, Waiting waiting)
    {
        return by(request.route()).send(request, std::move(waiting));
    }

    // Follows the game server's answer to getNetBattleDataMsg().
    void joinCrossServer(const Json& invitation);
    // The player's answer to `interrupted`.
    void reconnect();
    void close();
    void update(); // once a frame

    [[nodiscard]] Listeners& listeners() { return listeners_; }
    [[nodiscard]] ServerClock& serverClock() { return serverClock_; }

private:
    [[nodiscard]] Connection::Events eventsOf(Server server);
    [[nodiscard]] Connection& by(Route route);
    void interrupt();
    void signInAgain();
    void findUpdate(const msg::Ticket& ticket, int tries);
    void connectAgain(const msg::Ticket& ticket);
    void giveUpReconnect();

    Network& network_;
    const Surroundings surroundings_;
    const Notices notices_;
    Listeners listeners_;
    ServerClock serverClock_;
    Connection game_;
    Connection cross_;

    bool toldWaiting_ = false;
    bool asking_ = false; // the player hasn't answered yet
    bool reconnecting_ = false;
    Scoped step_; // of the reconnect: the request that it waits for
};
