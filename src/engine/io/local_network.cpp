/*
 * Plays servers, requests and WebSockets inside one process, without real sockets. Requests, texts
 * and news of links become functions in the queue `underWay`, and `poll` runs them in order, so
 * call-backs come from there and not from inside `send` or `connect`. A reply takes two polls: one
 * asks the server, the next brings the answer. The state is shared, and sockets and the handles of
 * `serve` hold it weakly, so they may outlive the network.
 */
#include "engine/io/local_network.hpp"

#include "engine/io/files.hpp"
#include "engine/io/url.hpp"

#include <algorithm>
#include <deque>
#include <map>

namespace {

// One WebSocket, known to both ends. Each end forgets its call-backs when it goes, so nothing reaches it
// later.
struct Link
{
    std::string address;
    Millis deadline{}; // for being accepted
    // Empty once the client's socket is gone or the link has been broken off.
    std::shared_ptr<SocketEvents> client;
    std::shared_ptr<ServerSocket> server;
    bool open = false;
};

struct Call
{
    Millis deadline{};
    Network::Reply then;
};

} // namespace

struct LocalNetwork::State
{
    const Clock& clock;
    std::map<std::string, ServerHandlers> servers{};
    // Each one gets the State as an argument; if it held a shared pointer instead, the state would
    // keep itself alive through its own queue.
    std::deque<std::function<void(State&)>> underWay{}; // frames, replies and news of links, in their order
    std::vector<std::shared_ptr<Link>> links{};
    std::vector<std::shared_ptr<Call>> calls{};
    bool silent = false;

    // `call` must not be an element of `calls` itself, as the erase would change it under this
    // reference. The exchange lets only the first answer through: a reply that comes after the
    // time-out finds nothing to call.
    void answer(const std::shared_ptr<Call>& call, const HttpReply& reply)
    {
        std::erase(calls, call);
        if (const Reply then = std::exchange(call->then, nullptr))
            then(reply);
    }

    // The client hears of a link's end only if it hasn't ended the link itself.
    void breakOff(const std::shared_ptr<Link>& link, const std::string& error = "")
    {
        std::erase(links, link);
        link->open = false;
        link->server.reset();
        // Taken out before the calls, so that nothing is told twice, while the local pointer keeps
        // the call-backs alive even if one of them destroys the socket.
        const auto client = std::exchange(link->client, nullptr);
        if (client && !error.empty() && client->onError)
            client->onError(error);
        if (client && client->onClose)
            client->onClose();
    }

    void giveUpWhatTakesTooLong()
    {
        const Millis now = clock.elapsed();
        // This and the loop below go over copies, because the call-backs may begin or end others.
        for (const auto& call : std::vector(calls))
            if (now >= call->deadline)
                answer(call, {});
        for (const auto& link : std::vector(links))
            if (!link->open && now >= link->deadline)
                breakOff(link, "the server doesn't answer");
    }
};

namespace {

class LocalServerSocket : public ServerSocket
{
public:
    LocalServerSocket(std::function<void(std::string)> deliver, std::function<void()> end)
        : deliver_(std::move(deliver)), end_(std::move(end))
    {}
    void send(std::string text) override { deliver_(std::move(text)); }
    void close() override
    {
        // A server that closes by itself isn't told of it. The client hears through the queue,
        // after the texts sent before.
        onClose = nullptr;
        end_();
    }

private:
    std::function<void(std::string)> deliver_;
    std::function<void()> end_;
};

class LocalSocket : public Socket
{
public:
    LocalSocket(std::shared_ptr<Link> link, std::function<void(std::string)> deliver,
                std::function<void()> end)
        : link_(std::move(link)), deliver_(std::move(deliver)), end_(std::move(end))
    {}
    ~LocalSocket() override
    {
        // From here on nothing reaches the client, not even what is already queued. The server
        // learns of it through `end_`, after the texts that were sent first.
        link_->client.reset();
        link_->open = false;
        end_();
    }
    [[nodiscard]] bool isOpen() const override { return link_->open; }
    void send(std::string text) override
    {
        // Texts are dropped, not kept, while the link isn't open yet.
        if (link_->open)
            deliver_(std::move(text));
    }

private:
    std::shared_ptr<Link> link_;
    std::function<void(std::string)> deliver_;
    std::function<void()> end_;
};

} // namespace

LocalNetwork::LocalNetwork(const Clock& clock) : state_(std::make_shared<State>(State{.clock = clock})) {}

LocalNetwork::~LocalNetwork() = default;

Scoped LocalNetwork::serve(const std::string& address, ServerHandlers handlers)
{
    state_->servers[address] = std::move(handlers);
    return Scoped([address, weak = std::weak_ptr(state_)] {
        const auto there = weak.lock();
        if (!there)
            return;
        there->servers.erase(address);
        for (const auto& link : there->links) {
            if (link->address != address)
                continue;
            // The server's end goes at once and without `onClose`; the client hears of it in a
            // later `poll`.
            link->server.reset();
            there->underWay.emplace_back([link](State& state) { state.breakOff(link); });
        }
    });
}

void LocalNetwork::setSilent(bool silent)
{
    state_->silent = silent;
}

Scoped LocalNetwork::get(const std::string& url, Reply then)
{
    const auto call = std::make_shared<Call>(Call{state_->clock.elapsed() + HTTP_TIMEOUT, std::move(then)});
    state_->calls.push_back(call);
    // The server is looked up when the request arrives, not when it is made. Without one, or with
    // an unreadable URL, the reply is the same empty one as after a time-out.
    state_->underWay.emplace_back([url, call](State& state) {
        HttpReply reply;
        if (const auto parts = parseUrl(url)) {
            const auto server = state.servers.find(concat(parts->host, ':', parts->port));
            if (server != state.servers.end() && server->second.get)
                reply = server->second.get(parts->target);
        }
        state.underWay.emplace_back([call, reply](State& later) { later.answer(call, reply); });
    });
    return Scoped([call] { call->then = nullptr; });
}

Scoped LocalNetwork::download(const std::string& url, const std::filesystem::path& file, Progress progress,
                              Reply then)
{
    // The file is written in the call-back, so a cancelled download leaves none. One that can't be
    // written counts as a failed request, with status 0.
    return get(url, [file, progress = std::move(progress), then = std::move(then)](HttpReply reply) {
        const auto size = std::int64_t(reply.body.size());
        if (reply.ok() && progress)
            progress(size, size);
        if (reply.ok() && !writeFile(file, reply.body))
            reply.status = 0;
        reply.body.clear();
        then(reply);
    });
}

std::unique_ptr<Socket> LocalNetwork::connect(const std::string& url, SocketEvents events)
{
    const auto parts = parseUrl(url);
    const auto link = std::make_shared<Link>();
    link->address = parts ? concat(parts->host, ':', parts->port) : "";
    link->deadline = state_->clock.elapsed() + CONNECT_TIMEOUT;
    link->client = std::make_shared<SocketEvents>(std::move(events));
    state_->links.push_back(link);

    // Either end may outlive this network, and the link.
    using Event = std::function<void(State&, const std::shared_ptr<Link>&)>;
    // Both sockets keep copies of this function, so it holds the link weakly: the link owns the
    // server's socket, and the two would otherwise keep each other alive. A queued event does hold
    // its link until it has run.
    const auto post = [network = std::weak_ptr(state_), weak = std::weak_ptr(link)](Event event) {
        const auto state = network.lock();
        if (const auto there = weak.lock(); there && state)
            state->underWay.emplace_back(
                [there, event = std::move(event)](State& now) { event(now, there); });
    };
    const auto toClient = [post](std::string text) {
        post([text = std::move(text)](State&, const std::shared_ptr<Link>& there) {
            if (const auto client = there->client; client && client->onMessage)
                client->onMessage(text);
        });
    };
    const auto toServer = [post](std::string text) {
        post([text = std::move(text)](State&, const std::shared_ptr<Link>& there) {
            if (const auto server = there->server; server && server->onMessage)
                server->onMessage(text);
        });
    };
    const auto endedByServer = [post] {
        post([](State& state, const std::shared_ptr<Link>& there) { state.breakOff(there); });
    };
    const auto endedByClient = [post] {
        post([](State& state, const std::shared_ptr<Link>& there) {
            std::erase(state.links, there);
            const auto server = std::exchange(there->server, nullptr);
            if (server && server->onClose)
                server->onClose();
        });
    };
    post([toClient, endedByServer](State& state, const std::shared_ptr<Link>& there) {
        // The client has gone or the link was given up meanwhile, so the server never hears of it.
        if (!there->client)
            return;
        const auto server = state.servers.find(there->address);
        if (server == state.servers.end() || !server->second.accept)
            return state.breakOff(there, "nobody answers at " + there->address);
        there->server = std::make_shared<LocalServerSocket>(toClient, endedByServer);
        there->open = true;
        server->second.accept(there->server);
        // What the server sends at once arrives after the news that the link is open.
        if (const auto client = there->client; client && client->onOpen)
            client->onOpen();
    });
    return std::make_unique<LocalSocket>(link, toServer, endedByClient);
}

void LocalNetwork::poll()
{
    // Keeps the state alive if a call-back destroys the network.
    const auto state = state_;
    if (!state->silent) {
        // Answers to what arrives now are for the next time.
        for (std::size_t count = state->underWay.size(); count > 0 && !state->silent; --count) {
            // Taken out before it runs, since it may add to the queue. With 2 waiting, a third
            // that the first one adds stays for the next poll.
            const auto next = std::move(state->underWay.front());
            state->underWay.pop_front();
            next(*state);
        }
    }
    // This runs in silence too, so that requests time out then. It comes after the queue, so a
    // reply delivered in the poll that meets its deadline still counts.
    state->giveUpWhatTakesTooLong();
}
