#include "net/connections.hpp"

#include "net/login.hpp"
#include "net/msg/cross_server.hpp"

Connections::Connections(const Clock& clock, Network& network, Surroundings surroundings, Notices notices)
    : network_(network), surroundings_(std::move(surroundings)), notices_(std::move(notices)),
      serverClock_(clock), game_(Server::Game, clock, network, eventsOf(Server::Game)),
      cross_(Server::Cross, clock, network, eventsOf(Server::Cross))
{}

Connection::Events Connections::eventsOf(Server server)
{
    return {.message =
                [this](const Content& content) {
                    // Only one clock rules: the two servers' differ.
                    if (content.code() == MsgCode::PONG && content.from() == Server::Game && content.has("t"))
                        serverClock_.set(Millis(content["t"].toInt()));
                    listeners_.deliver(content);
                },
            .closed =
                [this, server] {
                    if (server == Server::Cross)
                        notices_.connectFailed();
                },
            .dead = [this] { interrupt(); }};
}

Connection& Connections::map()
{
    return surroundings_.onCrossMap() ? cross_ : game_;
}

Connection& Connections::by(Route route)
{
    return route == Route::Game ? game_ : route == Route::Cross ? cross_ : map();
}

void Connections::joinCrossServer(const Json& invitation)
{
    const std::string url = socketUrl(invitation["url"].toText(), invitation["port"].toText());
    cross_.connect(url, [this, invitation](bool open) {
        if (!open)
            return notices_.connectFailed();
        cross_.send(msg::NetBattlePlayerAuthMsg(invitation["uid"].toInt(), invitation["time"].toInt(),
                                                invitation["sid"].toInt(), invitation["token"].toText()));
    });
}

void Connections::close()
{
    step_.reset();
    reconnecting_ = false;
    cross_.close();
    game_.close();
}

void Connections::update()
{
    game_.update();
    cross_.update();
    const bool waiting = reconnecting_ || game_.waiting() || cross_.waiting();
    if (waiting != std::exchange(toldWaiting_, waiting))
        notices_.waiting(waiting);
}

// One question serves both links, and is asked only where the player can do something about it.
void Connections::interrupt()
{
    if (asking_ || reconnecting_ || !surroundings_.inPlay())
        return;
    close();
    asking_ = true;
    notices_.interrupted();
}

void Connections::reconnect()
{
    asking_ = false;
    if (game_.state() != Connection::State::Disconnected)
        return;
    close();
    reconnecting_ = true;
    step_ = network_.get(surroundings_.lastSignIn().loginUrl, [this](const HttpReply& reply) {
        if (const auto ticket = ticketOf(LoginReply(reply)))
            findUpdate(*ticket, 3);
        else
            giveUpReconnect();
    });
}

void Connections::findUpdate(const msg::Ticket& ticket, int tries)
{
    if (!surroundings_.findUpdate)
        return connectAgain(ticket);
    if (tries == 0)
        return giveUpReconnect();
    step_ = surroundings_.findUpdate([this, ticket, tries](std::optional<bool> newer) {
        if (!newer)
            return findUpdate(ticket, tries - 1);
        if (!*newer)
            return connectAgain(ticket);
        reconnecting_ = false;
        notices_.updateFound();
    });
}

void Connections::connectAgain(const msg::Ticket& ticket)
{
    game_.connect(surroundings_.lastSignIn().gameServer, [this, ticket](bool open) {
        if (!open) {
            notices_.connectFailed();
            return giveUpReconnect();
        }
        // What the answer means is for those who listen to it: the city loads again, or the login screen
        // shows.
        const auto ended = [this](Outcome outcome) {
            reconnecting_ = false;
            if (outcome != Outcome::Answered)
                interrupt();
        };
        step_ = game_.send(msg::reSignLogin(ticket, surroundings_.device()), {.ended = ended});
    });
}

void Connections::giveUpReconnect()
{
    reconnecting_ = false;
    interrupt();
}
