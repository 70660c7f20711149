// What a client asks of the network: HTTP requests and WebSockets. SystemNetwork is the real one;
// LocalNetwork joins client and server in one process, for tests. Everything is heard from inside poll(), on
// the thread that calls it.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/json.hpp"
#include "engine/base/scoped.hpp"

#include <filesystem>

inline constexpr Millis HTTP_TIMEOUT = 40s;
inline constexpr Millis CONNECT_TIMEOUT = 30s; // until a WebSocket is open

struct HttpReply
{
    int status = 0; // 0: the server was not reached, or took too long
    std::string body;
    std::string contentType{}; // as a server of ours declares it

    [[nodiscard]] bool ok() const { return status >= 200 && status <= 206; }
    // Absent where the request failed or the body is no JSON.
    [[nodiscard]] Json json() const { return ok() ? Json::parse(body).value_or(Json()) : Json(); }
};

// A socket that can't be opened reports an error and its close, as one that is lost does.
struct SocketEvents
{
    std::function<void()> onOpen;
    std::function<void(std::string_view)> onMessage;
    std::function<void(const std::string&)> onError;
    std::function<void()> onClose;
};

// Ending it closes the link; its events are heard no more from then on.
class Socket
{
public:
    virtual ~Socket() = default;
    [[nodiscard]] virtual bool isOpen() const = 0;
    virtual void send(std::string text) = 0; // one text frame; dropped while the socket isn't open
};

class Network
{
public:
    using Reply = std::function<void(const HttpReply&)>;
    using Progress = std::function<void(std::int64_t received, std::int64_t total)>; // total 0: not known

    virtual ~Network() = default;

    // `then` is called exactly once, and never again once the handle has ended: that cancels the request.
    [[nodiscard]] virtual Scoped get(const std::string& url, Reply then) = 0;
    // The body goes into a file, which appears there only when it is whole.
    [[nodiscard]] virtual Scoped download(const std::string& url, const std::filesystem::path& file,
                                          Progress progress, Reply then) = 0;
    [[nodiscard]] virtual std::unique_ptr<Socket> connect(const std::string& url, SocketEvents events) = 0;
    virtual void poll() = 0;
};
