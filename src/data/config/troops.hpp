// Soldiers and traps.
#pragma once

#include "data/config.hpp"
#include "data/stock.hpp"

#include <chrono>
#include <utility>

enum class SoldierKind // column `bigType`
{
    None = 0,
    Infantry = 1,
    Cavalry = 2,
    Archers = 3,
    Siege = 4,
    Trap = 99,
    Ship = 100
};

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
    int speed = 0; // fields of the world map an hour
    int carry = 0;
    int power = 0;                      // what one adds to the lord's power
    double costFood = 0;                // what one eats a minute
    Stock cost;                         // columns food, wood, stone and gold
    std::chrono::seconds traintime{0};  // for one, with the building's fewest workers
    std::chrono::seconds traintime2{0}; // and with its most
    bool miracleSoldier = false;        // belongs to a wonder
    std::pair<ItemId, int> special;     // items that one costs besides

    void read(ConfigRow& in);
};
