// The state of a round, for the war's own files. It begins when the first person enters, and its scores stay
// until the next one does.
#pragma once

#include "realm/activities/calendar.hpp"
#include "realm/cross/war.hpp"

namespace realm::cross {

inline constexpr int HALF_MAP = CROSS_GRID.width() / 2;
inline constexpr Area WHOLE_MAP{{{HALF_MAP, HALF_MAP}, CROSS_MAP}, HALF_MAP};

[[nodiscard]] calendar::Run roundOf(const World& world);
// After the round's first phase.
[[nodiscard]] bool areThronesOpen(const World& world);
[[nodiscard]] const ServerRow& ownServer(const Config& config);

// --- Lords ---

struct Fighter
{
    Player lord; // on his cross connection
    ServerId server;
    std::int64_t score = 0;
    bool isThere = false; // else he has left for good, or the round is over
};
// The best first.
[[nodiscard]] std::vector<Fighter> fightersOf(World& world);
[[nodiscard]] bool hasLeftRound(const Player& lord);

// Gives the lord a city near his server's throne, unless he has one.
void join(const Player& lord, const ServerRow& server);
// His marches are at home at once; his city and land there are gone.
void withdraw(const Player& lord);
// The server that holds his city captive; none while it stands.
[[nodiscard]] ServerId captorsOf(const Player& lord);
// Whatever state his city there was in.
void endSiege(const Player& lord);
void addScore(const Player& lord, std::int64_t points);
// CROSS_SEVER_STATUS.
void tellStatus(const Player& lord);

// --- Servers ---

struct Result
{
    const ServerRow* server = nullptr;
    std::int64_t score = 0;
    const ServerRow* fellTo = nullptr;
};
// The highest score first.
[[nodiscard]] std::vector<Result> resultsOf(World& world, const calendar::Run& round);
// nullptr while its throne stands.
[[nodiscard]] const ServerRow* conquerorOf(const World& world, const ServerRow& server);
// To a lord of either.
void tellConquest(const Player& lord, const ServerRow& victor, const ServerRow& fallen);
void tellBonus(const Player& lord);
// All forts and thrones are whole again, and nobody's.
void clearSites(const World& world);

// The neighbours come, some for each server; the allies of that person fight for his.
void musterNeighbours(const Player& person);

} // namespace realm::cross
