// Where clients come in: the realm's pages, and its sockets with whom each speaks for.
#pragma once

#include "realm/world.hpp"

#include <map>

namespace realm {

class Gate
{
public:
    explicit Gate(World& world) : world_(world) {}

    [[nodiscard]] ServerHandlers handlers();
    [[nodiscard]] std::vector<std::int64_t> signedIn(Link link) const;
    void deliver(Letter letter);

private:
    struct Session
    {
        std::shared_ptr<ServerSocket> socket;
        Link link = Link::Game;
        std::int64_t account = 0; // 0 until signed in, and on a cross connection
        std::int64_t player = 0;  // 0 until a country is chosen
        World::Purchase lastPurchase;
        std::map<MsgCode, std::size_t> lastSent; // hashes
    };

    [[nodiscard]] HttpReply get(const std::string& target, const std::shared_ptr<World::PageWork>& work);
    void accept(std::shared_ptr<ServerSocket> socket);
    [[nodiscard]] static bool isAskedHere(const Session& session, const MsgInfo& info);
    void received(ServerSocket* socket, std::string_view text);
    void handle(Session& session, const MsgInfo& info, const Json& content);
    void forget(ServerSocket* socket);

    void signIn(Session& session, MsgCode code, const Json& content);
    void admitToCross(Session& session, const Json& ticket);
    void chooseCountry(Session& session, CountryId country);
    void seat(Session& session, std::int64_t player);
    void endOtherSessions(const Session& newest);

    World& world_;
    std::map<ServerSocket*, Session> sessions_;
    std::map<std::pair<std::int64_t, Link>, Session*> seats_; // by lord
};

} // namespace realm
