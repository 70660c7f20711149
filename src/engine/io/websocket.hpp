// WebSockets over Boost.Beast, plain and encrypted. Certificates are checked.
#pragma once

#include "engine/io/network.hpp"

class WebSocketClient
{
public:
    WebSocketClient();
    ~WebSocketClient();

    // As Network says.
    [[nodiscard]] std::unique_ptr<Socket> connect(const std::string& url, SocketEvents events);
    void poll();

private:
    struct State;
    std::unique_ptr<State> state_;
};
