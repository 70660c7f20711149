// Stands between a client and its realm, and does what another server might: it says more, less, something
// else, later or twice. What it wasn't told of passes as it is.
//
//     game.relay().hold(MsgCode::ACTIVITY_INIT_VIEW);
//     game.tapThrough({"activityBtn/Button_open"});        // the page's content is late
//     game.relay().say(MsgCode::ERROR_ALERT, R"({"alert":"SYSTEM_BUSY","alertType":2})");
//     game.relay().pass(MsgCode::ACTIVITY_INIT_VIEW);      // now it arrives
//     game.pass(1s);
#pragma once

#include "engine/io/local_network.hpp"
#include "net/content.hpp"

#include <map>

// The server's end of a link. Whoever stands in between hears what both sides say and passes on what he
// likes.
class RelayedLink : public ServerSocket, public std::enable_shared_from_this<RelayedLink>
{
public:
    struct Ears
    {
        std::function<void(RelayedLink&, const std::string& text)> serverSays;
        std::function<void(RelayedLink&, const std::string& text)> clientSays;
    };
    // The server as its clients find it behind those ears.
    [[nodiscard]] static ServerHandlers before(const ServerHandlers& server, const Ears& ears);

    RelayedLink(std::shared_ptr<ServerSocket> inner, Ears ears)
        : inner_(std::move(inner)), ears_(std::move(ears))
    {}
    void toClient(const std::string& text) { inner_->send(text); }
    void toServer(const std::string& text) { onMessage(text); }

    void send(std::string text) override { ears_.serverSays(*this, text); }
    void close() override { inner_->close(); }

private:
    std::shared_ptr<ServerSocket> inner_;
    Ears ears_;
};

class Relay
{
public:
    // As if the realm had said so; `content` is JSON.
    void say(MsgCode code, std::string_view content = "{}", Server from = Server::Game);

    // What becomes of all that the realm says with this code, until pass().
    void drop(MsgCode code);
    void hold(MsgCode code);
    void repeat(MsgCode code);
    void edit(MsgCode code, std::function<JsonWriter(const Json& content)> change);
    // It arrives again, and first whatever was held back.
    void pass(MsgCode code);

    // The client hears this instead of what the realm would answer, which never learns of the request.
    void answer(MsgCode request, MsgCode code, std::string_view content = "{}");
    void refuse(MsgCode request);
    void ignore(MsgCode request);
    void delay(MsgCode request); // nobody answers it yet
    // The realm hears it again, and first whatever was delayed.
    void grant(MsgCode request);

    // What the client has asked with this code, oldest first.
    [[nodiscard]] const std::vector<Json>& asked(MsgCode code) { return asked_[code]; }

    [[nodiscard]] ServerHandlers before(const ServerHandlers& realm);

private:
    using Link = std::weak_ptr<RelayedLink>;

    void realmSays(RelayedLink& link, const std::string& text);
    void clientSays(RelayedLink& link, const std::string& text);

    std::map<Server, Link> links_; // the newest to each
    std::map<MsgCode, std::function<void(RelayedLink&, const std::string& text)>> ways_;
    std::map<MsgCode, std::vector<std::pair<Link, std::string>>> held_, delayed_; // answers, requests
    std::map<MsgCode, std::string> ownAnswers_; // frames by their request; none where it is empty
    std::map<MsgCode, std::vector<Json>> asked_;
};

// The same content with another value for one member.
template<class Value>
[[nodiscard]] JsonWriter changed(const Json& content, std::string_view member, const Value& value)
{
    JsonWriter written;
    for (const auto& [name, old] : content.members())
        if (name != member)
            written.member(name, old);
    return written.member(member, value);
}
