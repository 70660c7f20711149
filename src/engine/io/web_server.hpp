// HTTP and WebSockets on one port, for clients on this machine only. What is answered, the handlers say.
//
//     const auto server = WebServer::listen(4000, &problem);
//     std::thread thread([&] { server->run(handlers, [&] { return world.advance(); }); });
#pragma once

#include "engine/io/local_network.hpp"

class WebServer
{
public:
    // Port 0 takes any that is free. Nothing where it can't be had.
    [[nodiscard]] static std::unique_ptr<WebServer> listen(int port, std::string* problem);
    // Sockets that the handlers have kept go before the server does.
    ~WebServer();
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    [[nodiscard]] int port() const;
    // Serves on the calling thread until stop(). `work` is done after every message, and again when as much
    // time has gone by as it gives back.
    void run(ServerHandlers handlers, std::function<Millis()> work);

    // For other threads: something to do between messages.
    void post(std::function<void()> task);
    void stop();

private:
    struct State;
    explicit WebServer(std::unique_ptr<State> state);
    std::unique_ptr<State> state_;
};
