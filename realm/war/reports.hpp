// What comes of marches, for whoever keeps reports or scores:
//
//     .hooks = {war::HearsOfWar{.battle = mailBothSides, .scouting = mailScout}},
//
// When a hook hears of it, losses and land are booked. Loot and hauls are not its to give: they travel home
// with the march.
#pragma once

#include "data/reports.hpp"
#include "realm/map/cells.hpp"
#include "realm/war/fight.hpp"

namespace realm::war {

struct Member
{
    Party party;          // as it went into the battle
    PartyOutcome outcome; // its wounded are those who have found a bed
    ItemAmounts loot{};   // its own part, where several may share it
};

struct BattleReport
{
    Place place;
    FightKind ground = FightKind::Wilds;
    NoFight contest = NoFight::Fought;
    bool attackersWon = false;
    // The leader, or who holds the place, comes first. Neither is empty; more than one is a rally, or a
    // reinforced defence.
    std::vector<Member> attackers{};
    std::vector<Member> defenders{};
    ItemAmounts loot{};    // what the attackers carry off; the resources among it a defending lord has lost
    std::int64_t worn = 0; // what the place has lost of its walls, or a god-general of his health
    bool taken = false;    // only where the map doesn't tell whose the place is now
};

struct ScoutReport
{
    struct Store
    {
        ItemId item;
        std::int64_t total = 0;
        std::int64_t plunder = 0; // the part of it that an attacker can take
    };

    std::int64_t scout = 0; // the lord who sent them
    Place place;
    // All defenders as one, under the name of the first. Its lord, if any, learns that he was scouted.
    Party target{};
    std::int64_t power = 0; // a lord's whole power; of the wild, that of its soldiers
    std::vector<Store> stores{};
    bool tellsKinds = false; // else only how many soldiers and traps there are
};

// What a march has loaded without a battle.
struct HaulReport
{
    enum Kind
    {
        Gathered,
        Dug,
        Found // in a chest
    };

    std::int64_t lord = 0;
    Place place;
    Kind kind = Gathered;
    MapEventId event{}; // none for a dig
    ItemAmounts goods{};
};

struct HearsOfWar
{
    void (*battle)(World&, const BattleReport&) = nullptr;
    void (*scouting)(World&, const ScoutReport&) = nullptr;
    void (*haul)(World&, const HaulReport&) = nullptr;
    // A march has arrived where what it came for is no longer possible, and goes home.
    void (*turnedBack)(const Player&, Place, const Refusal& why) = nullptr;
};

// Calls that member of all hooks which have it: report(&HearsOfWar::haul, world, haul).
void report(auto HearsOfWar::*news, auto&&... what)
{
    for (const HearsOfWar& hearer : hooks<HearsOfWar>())
        if (hearer.*news)
            (hearer.*news)(what...);
}

} // namespace realm::war
