// The real network: HTTP over libcurl, WebSockets over Boost.Beast.
#pragma once

#include "engine/io/http.hpp"
#include "engine/io/websocket.hpp"

// Joins two independent clients into one Network: requests and downloads go to the HTTP client,
// connections to the WebSocket client, and callbacks are moved along untouched. It adds no state
// of its own, and each poll gives both clients their turn, HTTP first.
class SystemNetwork : public Network
{
public:
    [[nodiscard]] Scoped get(const std::string& url, Reply then) override
    {
        return http_.get(url, std::move(then));
    }
    [[nodiscard]] Scoped download(const std::string& url, const std::filesystem::path& file,
                                  Progress progress, Reply then) override
    {
        return http_.download(url, file, std::move(progress), std::move(then));
    }
    [[nodiscard]] std::unique_ptr<Socket> connect(const std::string& url, SocketEvents events) override
    {
        return sockets_.connect(url, std::move(events));
    }
    void poll() override
    {
        http_.poll();
        sockets_.poll();
    }

private:
    HttpClient http_;
    WebSocketClient sockets_;
};
