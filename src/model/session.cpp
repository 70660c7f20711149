#include "model/session.hpp"

#include "net/codes.hpp"

#include <cassert>

namespace {

thread_local Weak<Session> running;

} // namespace

Session& session()
{
    assert(running);
    return *running;
}

RunningSession::RunningSession(Session& session) : before_(std::exchange(running, Weak<Session>(&session))) {}
RunningSession::~RunningSession()
{
    running = before_;
}

Session::Session(Device& theDevice)
    : device(theDevice), serverClock(device.clock),
      game(Server::Game, device.clock, device.network, eventsOf(Server::Game)),
      cross(Server::Cross, device.clock, device.network, eventsOf(Server::Cross))
{
    const RunningSession first(*this);
    for (const auto join : companions())
        join(*this);
}

Session::~Session()
{
    const RunningSession last(*this); // what ends now may look at the session once more
    parts_.clear();
}

std::vector<void (*)(Session&)>& Session::companions()
{
    static std::vector<void (*)(Session&)> all; // filled before main()
    return all;
}

void Session::update()
{
    game.update();
    cross.update();
    if (std::exchange(changed_, false))
        signals.raise(DataChanged{});
}

Connection::Events Session::eventsOf(Server server)
{
    return {.message = [this](const Content& content) { receive(content); },
            .lost = [this, server] { signals.raise(ConnectionLost{server}); }};
}

void Session::receive(const Content& content)
{
    if (content.code() == MsgCode::PONG) {
        // Both servers keep the same time, but a scene may only change over a living game connection.
        if (const Millis time(content["t"].toInt()); time > 0ms)
            serverClock.set(time);
        if (content.from() == Server::Game)
            signals.raise(ServerAnswers{});
        return;
    }
    if (content.code() == MsgCode::ERROR_ALERT) {
        signals.raise(ServerRefused{content});
        return;
    }
    messages.receive(*this, content);
    changed();
}

Connection& Session::connectionFor(Route route)
{
    const bool toCross = route == Route::Cross || (route == Route::Map && crossMapShown);
    return toCross ? cross : game;
}

void Session::send(const Request& request)
{
    connectionFor(request.route()).send(request);
}

Scoped Session::send(const Request& request, Waiting waiting)
{
    return connectionFor(request.route()).send(request, std::move(waiting));
}
