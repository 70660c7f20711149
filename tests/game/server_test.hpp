// A client with a game server that answers what the test tells it to.
#pragma once

#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

class ServerTest : public KitTest
{
protected:
    ServerTest()
    {
        serve();
        session_->game.connect(GAME);
        pass(100ms);
    }

    // Until it is reset, as when the server's process ends.
    void serve()
    {
        server_ =
            network_.serve("127.0.0.1:4000", {.get =
                                                  [this](std::string_view) {
                                                      return HttpReply{200, login_};
                                                  },
                                              .accept = [this](auto link) { accept(std::move(link)); }});
    }
    // A message from the server; `content` is JSON.
    void say(MsgCode code, std::string_view content = "{}")
    {
        link_->send(concat(R"({"t":)", int(code), R"(,"v":1,"c":)", content, '}'));
        pass(40ms);
    }

    static constexpr const char* GAME = "ws://127.0.0.1:4000/";
    std::string login_ = R"({"rs":1,"cn":{"pid":1,"gid":2,"sid":3,"time":4,"token":"secret"}})";
    std::vector<MsgCode> arrived_; // but pings
    Scoped server_;

private:
    void accept(std::shared_ptr<ServerSocket> link)
    {
        link->onMessage = [this, back = link.get()](std::string_view text) {
            const auto code = MsgCode((*Json::parse(text))["t"].toInt());
            if (code == MsgCode::PING)
                back->send(concat(R"({"t":)", int(MsgCode::PONG), R"(,"v":1,"c":{"t":1700000000000}})"));
            else
                arrived_.push_back(code);
        };
        link_ = std::move(link);
    }

    std::shared_ptr<ServerSocket> link_; // the newest one
};
