// How a battle goes. It is reckoned in whole numbers and without dice, and reads nothing but its arguments:
//
//     const Outcome outcome = fight(config, {raiders}, {garrison, reinforcement});
//
// Who can shoot does so first; then both sides strike at once, round after round, until one has lost four
// fifths of its health and runs. What follows from it is booked by `battle` (battle.hpp).
#pragma once

#include "net/ids.hpp"
#include "rules/marches.hpp"

#include <span>

namespace realm::war {

// Shoots at whoever attacks its city, and can't be hit.
struct Tower
{
    BuildingId building; // none where no tower stands
    int attack = 0;
    int shots = 0; // in a round
};

// One lord's share of a side, or those who live in the wild.
struct Party
{
    std::int64_t lord = 0; // 0 for the wild
    std::string name{};    // the lord's, or a reference to a row such as "npc_point:103"
    int level = 0;
    Tile home{};
    MarchId march{}; // none for who fights at home

    SoldierCounts soldiers{}; // with traps
    std::vector<ServantData> heroes{};
    Properties properties{}; // the lord's, and the skills of these heroes
    bool isHungry = false;
    int wall = 0; // percent on their defence, but not against siege engines
    Tower tower{};
    int woundedPercent = 0; // of the fallen; the others die
    bool isOne = false;     // a boss, whose health is counted in place of the fallen
};

struct Fate
{
    std::int64_t alive = 0;
    std::int64_t wounded = 0;
    std::int64_t dead = 0;
    std::int64_t kills = 0; // enemies whom they have wounded or killed
};

struct PartyOutcome
{
    std::map<SoldierId, Fate> stacks{};
    std::vector<std::int64_t> heroKills{}; // in the order of the party's heroes, who never come to harm
    std::int64_t towerKills = 0;
    std::int64_t damage = 0; // the health that the enemy has lost to this party

    // One column of the stacks, without those of which it has none: count(&Fate::alive).
    [[nodiscard]] SoldierCounts count(std::int64_t Fate::*column) const;
    [[nodiscard]] std::int64_t kills() const;
};

struct Outcome
{
    bool attackersWin = false;
    std::vector<PartyOutcome> attackers{}; // in the order of the parties
    std::vector<PartyOutcome> defenders{};
};

// Heroes and towers hold nothing alone: a side without soldiers and traps loses without a blow.
[[nodiscard]] Outcome fight(const Config& config, std::span<const Party> attackers,
                            std::span<const Party> defenders);

} // namespace realm::war
