// The god-generals' battle. Each run of its row of the calendar is between the two forts of a row of
// godGeneralFight.json, in rounds: the hosts gather, march and meet, and rest. An alliance signs up for one
// side. It ends with the run, or when a god-general has fallen.
#pragma once

#include "data/config/god_generals.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/war/marches.hpp"

namespace realm::god_battle {

using Side = std::size_t; // 0 or 1
inline constexpr Side SIDES[]{0, 1};
// As mails and notices name it.
[[nodiscard]] inline std::string letterOf(Side side)
{
    return side == 0 ? "A" : "B";
}

struct Battle
{
    calendar::Run run;
    const GodFightRow* row = nullptr;     // never null
    MarchStatus status = GODGENERAL_OVER; // also before it begins
    Millis ends{0};                       // of that status
    std::array<std::int64_t, 2> hp{};
    std::array<Tile, 2> forts{};

    [[nodiscard]] bool runs() const { return status != GODGENERAL_OVER; }
    // It runs, or its result is still shown.
    [[nodiscard]] bool isShown() const { return run.listed && run.state != ACTIVITY_OPEN_STATE_WILL_OPEN; }
    [[nodiscard]] Side winner() const { return hp[0] > hp[1] ? 0 : 1; }
};
// The one that runs or has just ended, else the next.
[[nodiscard]] Battle current(const World& world);
[[nodiscard]] Battle battleOf(const World& world, const calendar::Run& run);

[[nodiscard]] std::optional<Side> sideOf(const World& world, const Battle& battle, std::int64_t allianceId);
[[nodiscard]] bool maySignUp(const Player& member);
// Whoever has an alliance. The others hear nothing of it.
[[nodiscard]] bool mayTakePart(const Player& lord);
// The marches that wait or fight with a god-general.
[[nodiscard]] std::vector<war::March> hostOf(const World& world, const Battle& battle, Side side);

struct Score
{
    std::int64_t lord = 0;
    std::int64_t damage = 0;
};
// By the damage that they have done, the best first.
[[nodiscard]] std::vector<Score> standingsOf(const World& world, const Battle& battle, Side side);
[[nodiscard]] std::int64_t meritOf(const Player& player, const Battle& battle);

// The hosts march and meet, and the survivors strike at the other god-general.
void fightRound(World& world, const Battle& battle);
// Mails, and the winners' favour.
void reward(World& world, const Battle& battle);

// The neighbours' alliances choose their sides, and some of each set out.
void musterNeighbours(World& world, const Battle& battle);

} // namespace realm::god_battle
