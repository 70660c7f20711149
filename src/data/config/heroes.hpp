// Heroes and how they grow.
#pragma once

#include "data/config.hpp"

#include <utility>

using HeroSkillId = Id<struct HeroSkillRow>;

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
    std::vector<std::pair<ItemId, int>> materials;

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
