// The ocean war of the calendar's present run: who fights for which force, who holds which stronghold, and
// the points. It has timers only once somebody has signed up, and its end leaves nothing behind.
#pragma once

#include "realm/player.hpp"
#include "rules/ocean.hpp"

namespace realm::sea {

struct Timetable
{
    std::int64_t war = 0; // from 1: the one that is open, else the next
    SeaPhase phase = SeaPhase::Closed;
    Millis opens{0}; // for signing up
    Millis begins{0};
    Millis ends{0};

    [[nodiscard]] Millis phaseEnds() const
    {
        return phase == SeaPhase::Closed ? opens : phase == SeaPhase::SignUp ? begins : ends;
    }
};
[[nodiscard]] Timetable timetableOf(const World& world);

// --- Members ---

struct Member
{
    std::int64_t lord = 0;
    int force = 0;
    std::int64_t contribution = 0;
};
[[nodiscard]] std::optional<Member> findMember(const Player& player);
// Refuses who hasn't signed up, and everybody while there is no war.
Member combatant(const Player& player);
// Without a force: those of all.
[[nodiscard]] std::vector<Member> membersOf(const World& world, int force = 0);
void sendToMembers(World& world, MsgCode code, const JsonWriter& content, int force = 0);
[[nodiscard]] SeaSide sideOf(const Player& player);
// Into the smaller of that side's forces.
void enrol(const Player& player, SeaSide side);
void withdraw(const Player& player);
// Tells his client all of the war, which takes it to the sea.
void enter(const Player& player);

// --- Strongholds ---

struct Hold
{
    static constexpr int WHOLE = 100;

    ShipNpcId id;
    int force = 0;  // none at first
    int hp = WHOLE; // so many of a hundred of its garrison are left
    Millis protectedUntil{0};

    [[nodiscard]] Millis protection(Millis now) const { return std::max(0ms, protectedUntil - now); }
};
[[nodiscard]] Hold holdOf(const World& world, ShipNpcId id);
void keep(const World& world, const Hold& hold);
[[nodiscard]] double occupancyOf(const World& world, const OceanAreaRow& area, int force);
void tellStrongholds(const Player& player, const OceanAreaRow& area);

// --- Points and records ---

void score(World& world, int force, std::int64_t points);
void contribute(const Player& player, std::int64_t points);
// Tells all members of a battle, and keeps it for who comes later.
void recordBattle(World& world, const JsonWriter& result);

// A hook.
struct WarBegins
{
    void (*hear)(World&);
};

} // namespace realm::sea
