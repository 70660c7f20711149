/*
 * Serves the realm's pages and runs the sockets of its clients. Each accepted socket gets a
 * session. Its messages are checked, then go to sign-in until the session has a player, and to the
 * world after that. What the world has to tell a lord comes back through deliver, which finds the
 * session by lord and link. The sessions are owned by sessions_, while seats_ only points into it,
 * so a seat must go before its session does.
 */
#include "realm/gate.hpp"

#include "realm/catalog.hpp"
#include "realm/frame.hpp"
#include "realm/language.hpp"
#include "realm/presence.hpp"

#include <algorithm>

namespace realm {

ServerHandlers Gate::handlers()
{
    return {.get =
                [this](std::string_view target) {
                    // The target is copied because get may run again after slow work, when the
                    // view may no longer be valid.
                    return get(std::string(target), std::make_shared<World::PageWork>());
                },
            .accept = [this](std::shared_ptr<ServerSocket> socket) { accept(std::move(socket)); }};
}

HttpReply Gate::get(const std::string& target, const std::shared_ptr<World::PageWork>& work)
{
    world_.advance();
    const std::string_view address = target;
    // Without a question mark this is the whole length, and the query below is empty. For "/a?x=1"
    // it is 2, which gives the page "/a" and the query "x=1".
    const std::size_t question = std::min(address.find('?'), address.size());
    const Page* page = world_.catalog_->findPage(address.substr(0, question));
    if (!page)
        return {404, ""};
    const Query query(address.substr(std::min(question + 1, address.size())));
    HttpReply reply{200, "", std::string(page->contentType)};
    world_.page_ = work.get();
    const auto refusal = world_.transact([&] { reply.body = page->write(world_, query); });
    world_.page_ = nullptr;
    // A page that lacks a slow result leaves the work in next. Once that has run, get starts over
    // with the same PageWork, where the page finds the result in done under its name. This comes
    // before the refusal is looked at, so an unfinished page isn't answered with 503.
    if (work->next)
        throw SlowWork{.work = [work] { work->done[work->name] = std::exchange(work->next, nullptr)(); },
                       .then = [this, target, work] { return get(target, work); },
                       .forWhom = work->forWhom};
    return refusal ? HttpReply{503, ""} : reply;
}

void Gate::accept(std::shared_ptr<ServerSocket> socket)
{
    // The callbacks hold the bare pointer, since a shared one would make the socket own itself and
    // never be freed.
    ServerSocket* const key = socket.get();
    socket->onMessage = [this, key](std::string_view text) { received(key, text); };
    socket->onClose = [this, key] { forget(key); };
    sessions_[key].socket = std::move(socket);
}

// May be called twice for a socket, as when received drops it and its closing is then reported;
// the second call finds nothing. Only seats of this very socket go, so a lord who has moved to a
// newer session keeps that seat.
void Gate::forget(ServerSocket* socket)
{
    if (const auto found = sessions_.find(socket); found != sessions_.end() && found->second.player != 0)
        notePresence({world_, found->second.player});
    std::erase_if(seats_, [socket](const auto& seat) { return seat.second->socket.get() == socket; });
    sessions_.erase(socket);
}

// A connection to the cross server serves its map, and nothing of the home world. Who hasn't signed in yet
// has still to say which one it is.
bool Gate::isAskedHere(const Session& session, const MsgInfo& info)
{
    return session.player == 0 || info.route == Route::Map || info.code == MsgCode::PING ||
           (info.route == Route::Cross) == (session.link == Link::Cross);
}

void Gate::received(ServerSocket* socket, std::string_view text)
{
    world_.advance(); // what that sends may cut this client off
    const auto found = sessions_.find(socket);
    if (found == sessions_.end())
        return; // closed already
    Session& session = found->second;
    const std::optional<Json> message = Json::parse(text);
    if (!message || !(*message)["t"].isNumber() || !(*message)["c"].isObject()) {
        world_.fault("a client's frame is no message");
        // Keeps the socket alive until it is closed, because forget destroys the session that
        // holds it.
        const auto last = session.socket;
        forget(socket);
        last->close();
        return;
    }
    const std::int64_t number = (*message)["t"].toInt();
    const Json content = (*message)["c"];
    const MsgInfo* info = findMessage(number);
    // The order matters: the later checks use info, which is null for an unknown number. Unlike a
    // frame that can't be read, a wrong request is only answered with an alert.
    const std::string wrong = !info || !info->sent           ? "no such request"
                              : !isAskedHere(session, *info) ? "it belongs on the other connection"
                                                             : misfit(*info, content);
    if (!wrong.empty()) {
        world_.fault(concat("a client's message ", number, ": ", wrong));
        socket->send(alertFrame({"SYSTEM_BUSY"}));
    } else if (info->code == MsgCode::PING) {
        // Comes before the sign-in branch, so a client without a player gets its answer too.
        socket->send(frame(MsgCode::PONG, JsonWriter().member("t", world_.now().count())));
    } else if (session.player == 0) {
        signIn(session, info->code, content);
    } else {
        handle(session, *info, content);
    }
}

void Gate::handle(Session& session, const MsgInfo& info, const Json& content)
{
    if (const auto refusal = world_.serve(session.player, session.link, info, content, &session.lastPurchase))
        session.socket->send(alertFrame(*refusal));
}

std::vector<std::int64_t> Gate::signedIn(Link link) const
{
    std::vector<std::int64_t> lords;
    for (const auto& [seat, session] : seats_)
        if (seat.second == link)
            lords.push_back(seat.first);
    return lords;
}

void Gate::deliver(Letter letter)
{
    const auto seat = seats_.find({letter.lord, letter.link});
    if (seat == seats_.end())
        return;
    speakTo({world_, letter.lord}, letter.text);
    const std::size_t hash = std::hash<std::string>()(letter.text);
    // The hash is of the text as it goes out, after speakTo, and is kept for every letter. Only
    // the latest one counts for each code: after A and B, a second A is new again, but A straight
    // after A is dropped if onlyIfNew is set.
    const bool isNew = std::exchange(seat->second->lastSent[letter.code], hash) != hash;
    if (isNew || !letter.onlyIfNew)
        seat->second->socket->send(std::move(letter.text));
}

} // namespace realm
