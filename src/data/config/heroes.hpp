// Heroes and how they grow.
#pragma once

#include "data/config/items.hpp"

#include <utility>

using HeroSkillId = Id<struct HeroSkillRow>;

// What a hero in office does for a kind of building.
struct OfficeBonus
{
    std::string buildType;
    std::string property;
    double value = 0; // grows with the hero's level: see rules/hero_offices.hpp
};

struct HeroRow
{
    static const Table<HeroRow> TABLE;

    HeroId id;
    std::string name;
    std::string desc;
    std::string descriptionForchoosen;               // for who is still choosing a country
    int quality = 0;                                 // 1 to 4
    std::string icon;                                // of the portrait
    int modal = 0;                                   // the figure "servant_modal_…"
    CountryId countryId;                             // where they come from
    CountryId featureHero;                           // the only country that can summon them; none for all
    std::pair<ItemId, int> materials;                // the fragments that summon them
    SoldierId soldierId;                             // whose values they begin with
    std::vector<std::pair<int, HeroSkillId>> skills; // and the stage that opens each
    int atkAdd = 0;                                  // tenths, for each level
    int defAdd = 0;
    int hpAdd = 0;
    std::vector<OfficeBonus> attribute; // "type-property:value;property:value|type-…"

    void read(ConfigRow& in);
};

struct HeroLevelRow
{
    static const Table<HeroLevelRow> TABLE;

    int id = 0;           // the level
    std::int64_t exp = 0; // from the one below to it

    void read(ConfigRow& in);
};

// One row a hero and stage.
struct HeroStageRow
{
    static const Table<HeroStageRow> TABLE;

    int id = 0;
    HeroId servantId;
    int step = 0;
    int propertyAddPercent = 0; // at this stage
    int levelLimit = 0;         // lowest level that can reach it
    ItemAmounts materials;

    void read(ConfigRow& in);
};

struct HeroSkillRow
{
    static const Table<HeroSkillRow> TABLE;

    HeroSkillId id;
    std::string skillname;
    std::string skilldesc;
    std::string skillicon;
    std::string exttype; // the property that it improves
    double ext = 0;

    void read(ConfigRow& in);
};

// A kind of building in which heroes can be appointed.
struct HeroOfficeRow
{
    static const Table<HeroOfficeRow> TABLE;

    std::string id;          // column `type`
    int militaryOrInter = 0; // its tab
    int sort = 0;
    std::vector<int> opens; // the building's level that opens each slot

    void read(ConfigRow& in);
};
