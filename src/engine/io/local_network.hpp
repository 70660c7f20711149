// Client and server in one process, without threads or sockets: a test moves both by hand, and every run is
// the same. What one side sends reaches the other in the next poll().
#pragma once

#include "engine/io/network.hpp"

// The server's end of a WebSocket. Servers set the two call-backs when they accept it.
class ServerSocket
{
public:
    virtual ~ServerSocket() = default;
    virtual void send(std::string text) = 0;
    virtual void close() = 0;
    // The client has shown who it is. Servers soon part with one that doesn't.
    virtual void admit() {}

    std::function<void(std::string_view)> onMessage;
    std::function<void()> onClose; // the client has gone; not called after close()
};

// Thrown by a server's `get` where an answer takes long: others are served while another thread does that,
// and `then` gives the answer.
struct SlowWork
{
    std::function<void()> work;
    std::function<HttpReply()> then;
    std::string forWhom{}; // nobody gets more than a few at a time; empty: it isn't known who asks
};

// What a server does, whatever carries it: here, or real sockets.
struct ServerHandlers
{
    std::function<HttpReply(std::string_view target)> get; // "/path?query", still escaped
    std::function<void(std::shared_ptr<ServerSocket>)> accept;
};

class LocalNetwork : public Network
{
public:
    explicit LocalNetwork(const Clock& clock);
    ~LocalNetwork() override;

    // Answers at an address such as "127.0.0.1:4000" until the handle ends; then its links break, as when the
    // server's process is killed.
    [[nodiscard]] Scoped serve(const std::string& address, ServerHandlers handlers);
    // While it is silent nothing arrives anywhere and nobody is told, as when a phone loses its network.
    void setSilent(bool silent);

    [[nodiscard]] Scoped get(const std::string& url, Reply then) override;
    [[nodiscard]] Scoped download(const std::string& url, const std::filesystem::path& file,
                                  Progress progress, Reply then) override;
    [[nodiscard]] std::unique_ptr<Socket> connect(const std::string& url, SocketEvents events) override;
    void poll() override;

private:
    struct State;
    std::shared_ptr<State> state_;
};
