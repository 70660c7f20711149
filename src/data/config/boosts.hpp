// Boosts of single buildings, and the rows of the list of all that works for or against a lord.
#pragma once

#include "data/config/buffs.hpp"
#include "net/shop_types.hpp"

#include <chrono>

// Clients know these by their places: sawmill, mill, quarry, coach yard.
struct BuffSaleRow
{
    static const Table<BuffSaleRow> TABLE;

    BuffSaleId id;
    std::string building; // its type
    // Diamonds by the building's level, from 1; for the coach yard by that of the town centre.
    std::vector<std::int64_t> useGem;
    std::chrono::seconds time{0};
    BuffId bufId;  // what it does
    ItemId itemId; // is taken in place of the diamonds

    void read(ConfigRow& in);
};

// The tabs of that list.
enum class WholeBuffKind
{
    NEWWHOLEBUFF_PERSON = 1,
    NEWWHOLEBUFF_ALLIANCE = 2,
    NEWWHOLEBUFF_FORT = 3,
    NEWWHOLEBUFF_DEBUFF = 4
};

// What an entry of the personal tab stands for, and how its offers are bought.
enum class BuffCode
{
    CountryTalent = -1,
    Boost = 1,
    ShopItem = 2
};

// A row of the personal tab: a boost, the buffs on a property, or else the people's talent.
struct BuffListRow
{
    static const Table<BuffListRow> TABLE;

    BuffListId id;
    std::string name;
    std::string desc;
    std::string icon;
    BuffSaleId sale;
    std::string property;
    ShopId shop; // that sells the property's buffs

    void read(ConfigRow& in);
};

using FamilyBuffId = Id<struct FamilyBuffRow>;

// What an alliance switches on for its members with its activity points.
struct FamilyBuffRow
{
    static const Table<FamilyBuffRow> TABLE;

    FamilyBuffId id;
    std::string name;
    std::string desc;
    std::string icon;
    int level = 1;                                      // from which on the alliance may use it
    std::int64_t use = 0;                               // what that costs of its activity
    std::chrono::seconds time{0};                       // for so long
    std::chrono::seconds rest{0};                       // and then not again for so long
    std::vector<std::pair<std::string, double>> effect; // on the members' properties

    void read(ConfigRow& in);
};

using DebuffId = Id<struct DebuffRow>;

// What the wars for forts bring on a lord.
struct DebuffRow
{
    static const Table<DebuffRow> TABLE;

    enum class Kind // column `isarrow`
    {
        GodGeneral = 0,
        FortRings = 1,
        Castellan = 2,
        CrossServer = 3
    };

    DebuffId id;
    std::string name;
    std::string desc;
    std::string icon;
    Kind isarrow{};

    void read(ConfigRow& in);
};
