// Research: a row for each level of each technology.
#pragma once

#include "data/config.hpp"
#include "data/stock.hpp"

#include <chrono>
#include <utility>

struct TechRow
{
    static const Table<TechRow> TABLE;

    TechId id;
    int techid = 0; // the technology
    int level = 0;
    int type = 0; // its field
    CountryId countryId;
    std::string name;
    std::string desc;
    std::string icon;
    int posi = 0; // column of the tree, from 1
    int sort = 0; // row: 1 bottom, 2 middle, 3 top
    TechId nextid;
    std::vector<std::pair<int, int>> needtekId; // technologies and their levels
    std::vector<BuildingId> buildLevel;
    Stock cost;                                        // columns food, wood, stone and gold
    std::vector<std::pair<ItemId, std::int64_t>> item; // that it takes besides; diamonds don't make up for it
    std::chrono::seconds time1{0};
    std::string exttype; // the property that it improves, and by how much altogether
    double ext = 0;
    std::string beforetxt; // that effect in words, before and after
    std::string successtxt;
    int power = 0;

    void read(ConfigRow& in);
};

// The fields of research and the building that each belongs to.
struct TechTypeRow
{
    static const Table<TechTypeRow> TABLE;

    int id = 0;
    std::string type; // the building
    std::string name;
    std::string icon;
    int sort = 0;

    void read(ConfigRow& in);
};
