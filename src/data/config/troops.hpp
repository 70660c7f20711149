// Soldiers and traps.
#pragma once

#include "data/config.hpp"
#include "data/stock.hpp"

#include <chrono>
#include <map>

enum class SoldierKind // column `bigType`
{
    None = 0,
    Infantry = 1,
    Cavalry = 2,
    Archers = 3,
    Siege = 4,
    Hero = 6,
    OfAWonder = 98, // in no row: what a wonder trains, whatever their kind
    Trap = 99,
    Ship = 100
};

using SoldierSkillId = Id<struct SoldierSkillRow>;
using SoldierCounts = std::map<SoldierId, std::int64_t>;

struct SoldierRow
{
    static const Table<SoldierRow> TABLE;

    SoldierId id;
    SoldierKind bigType = SoldierKind::None;
    std::string name;
    std::string desc;
    std::string icon; // its figure is "bing_" + icon
    int level = 0;    // from 1, each better than the one before
    int attack = 0;
    int defense = 0;
    int hp = 0;
    int speed = 0; // of one with 1, a field of the world map takes 48 seconds
    int carry = 0;
    int power = 0; // what one adds to the lord's power
    int atkRange = 0;
    int upkeep = 0;                     // column `cost`: tenths of food that one eats an hour
    Stock cost;                         // columns food, wood, stone and gold
    std::chrono::seconds traintime{0};  // for one, with the building's fewest workers
    std::chrono::seconds traintime2{0}; // what healing one takes a share of
    bool miracleSoldier = false;        // belongs to a wonder
    ItemId specialId;                   // an item that it costs besides, and how many for one
    int specialCount = 0;
    std::vector<SoldierSkillId> skill;

    [[nodiscard]] bool isTrap() const { return bigType == SoldierKind::Trap; }
    void read(ConfigRow& in);
};

// What a kind of soldiers is good at.
struct SoldierSkillRow
{
    static const Table<SoldierSkillRow> TABLE;

    SoldierSkillId id;
    std::string name;
    std::string desc;
    SoldierKind against = SoldierKind::None; // none: against all
    double attack = 0;                       // the shares that it adds
    double defense = 0;

    void read(ConfigRow& in);
};

[[nodiscard]] std::int64_t sumOf(const SoldierCounts& soldiers);
