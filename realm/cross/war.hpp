// The cross-server war: in each round of the calendar four servers meet on a map of their own, each around
// its throne. All people fight for this realm's server, and neighbours stand for the others. A lord keeps his
// one army and stock; he has a second city, and his first is shielded meanwhile.
#pragma once

#include "data/config/cross.hpp"
#include "realm/map/cells.hpp"

namespace realm::cross {

using ServerId = Id<struct ServerRow>;
struct ServerRow
{
    static const Table<ServerRow> TABLE;

    ServerId id;
    std::string shortName;
    std::string name; // of a rival; ask nameOf
    Tile throne;
    int flag = 0;

    void read(ConfigRow& in);
};
inline constexpr std::int64_t EVERYBODY = 0; // a reader of English
[[nodiscard]] std::string nameOf(const Player& reader, const ServerRow& server);

// --- For other features ---

// A hook: what a client needs to be told on its cross connection, whenever it enters.
struct Tells
{
    void (*tell)(Player&);
};

// That of a lord who has his city there; none for all others.
[[nodiscard]] ServerId serverOf(const Player& lord);
// A person who has.
[[nodiscard]] bool hasLeftHome(const Player& lord);
// Refuses who has left home there, and on the cross server who can no longer fight.
void checkMayMarch(const Player& lord);
// Who has taken his city there; 0 while it stands.
[[nodiscard]] std::int64_t captorOf(const Player& lord);
// The victor has won a battle for that lord's city.
void breach(const Player& victor, const Player& lord);
void liberate(const Player& captive);
// What his server's forts add to his properties on that map.
[[nodiscard]] Properties bonusOf(const Player& lord);
void tellOverview(const Player& viewer);

} // namespace realm::cross
