// The resources that a cell of the map brings, by their keys in its list of "key:value".
#pragma once

#include "data/resources.hpp"

struct IncomeKind
{
    enum Way : int
    {
        Gather, // a share on top of what the city's buildings make
        Collect // an amount an hour
    };
    std::string_view key;
    Way way;
    ItemId item;
    std::string_view name; // a text's key

    [[nodiscard]] const Resource& resource() const { return *findResource(&Resource::item, item); }
};

inline constexpr std::array<IncomeKind, 7> RESOURCE_TYPE_KEYS{{
    {"OutType2", IncomeKind::Gather, FOOD_GET, "TIPSMGR_OUTTYPE2"_key},
    {"OutType1", IncomeKind::Gather, WOOD_GET, "TIPSMGR_OUTTYPE1"_key},
    {"OutType3", IncomeKind::Gather, STONE_GET, "TIPSMGR_OUTTYPE3"_key},
    {"MapOutTypeFood", IncomeKind::Collect, FOOD_GET, "TIPSMGR_OUTTYPE2VALUE"_key},
    {"MapOutTypeWood", IncomeKind::Collect, WOOD_GET, "TIPSMGR_OUTTYPE1VALUE"_key},
    {"MapOutTypeStone", IncomeKind::Collect, STONE_GET, "TIPSMGR_OUTTYPE3VALUE"_key},
    {"MapOutTypeGold", IncomeKind::Collect, GOLD_GET, "TIPSMGR_OUTTYPE4VALUE"_key},
}};

// nullptr for another property of the lord.
[[nodiscard]] constexpr const IncomeKind* findIncomeKind(std::string_view key)
{
    for (const IncomeKind& kind : RESOURCE_TYPE_KEYS)
        if (kind.key == key)
            return &kind;
    return nullptr;
}
