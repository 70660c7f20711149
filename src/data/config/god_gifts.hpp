// What the god-generals bring a lord: their book with its skills and materials, the rewards of their trials,
// and their soldiers. tools/config/gods.py writes these tables.
#pragma once

#include "data/config/god_generals.hpp"
#include "data/config/troops.hpp"

inline constexpr int ITEM_HERO_BOOK_MATERIAL = 24; // column `type`
inline constexpr int MOST_MIRACLE_RECRUITS = 200;  // in one order
// Of the book: a share on top of the attack with all its bonuses.
inline constexpr std::string_view PROPERTYVALUE_DAMAGE = "Damage";

using GodSkillId = Id<struct GodSkillRow>;
struct GodSkillRow
{
    static const Table<GodSkillRow> TABLE;

    enum Type : int
    {
        Passive = 1,
        Active = 2
    };

    GodSkillId id;
    std::string skillname;
    std::string skilldesc;
    std::string skillicon;
    Type skilltype = Passive;
    int star = 0;
    int typeId = 0; // column `typeid`: what an active one does, and which values its `suctips` take
    std::chrono::seconds coldtime{0};
    std::string suctips;
    std::string failtips;
    std::vector<Attribute> effect; // a passive one's for good, an active one's for its `time`
    std::chrono::seconds time{0};
    ItemAmounts goods;
    SoldierId soldier;
    std::int64_t nums = 0;

    void read(ConfigRow& in);
};

enum HeroBookStatus : int
{
    Hero_NoEnough = 0, // his trial hasn't been won
    Hero_Activating = 1,
    Hero_Using = 2
};

// One god-general at one level of the book.
using HeroBookId = Id<struct HeroBookRow>;
struct HeroBookRow
{
    static const Table<HeroBookRow> TABLE;

    struct Skill
    {
        GodSkillId id;
        bool isOpen = false;
    };

    HeroBookId id;
    int herobookid = 0; // his `herotype`
    int herobooklv = 0;
    HeroBookId nextbookid;
    std::string herobookname;
    int herobookicon = 0;
    double atkplus = 0; // percent
    double defplus = 0;
    double dmgplus = 0;
    std::vector<Skill> showskill;
    GodSkillId openskill;
    // What one attempt to reach this level takes.
    std::pair<ItemId, std::int64_t> needitem;
    std::int64_t itemprice = 0;
    std::pair<ItemId, std::int64_t> needsource;

    void read(ConfigRow& in);
};

// A god-general's place in the book.
struct HeroBookPageRow
{
    static const Table<HeroBookPageRow> TABLE;

    Id<HeroBookPageRow> id;
    HeroBookId herobookid; // his first level
    int needherotypeid = 0;
    int needherolevel = 1; // of the trial that must be won

    void read(ConfigRow& in);
};

using HeroMaterialId = Id<struct HeroMaterialRow>;
struct HeroMaterialRow
{
    static const Table<HeroMaterialRow> TABLE;

    HeroMaterialId id;
    ItemId soureid;
    std::vector<ItemId> destid;

    void read(ConfigRow& in);
};

struct TrialRewardRow
{
    static const Table<TrialRewardRow> TABLE;

    struct RankTier
    {
        std::pair<int, int> ranks; // both included
        std::pair<ItemId, std::int64_t> boxes;
    };

    Id<TrialRewardRow> id;
    std::vector<RankTier> reward;

    void read(ConfigRow& in);
};
// What the boxes of that rank hold.
[[nodiscard]] ItemAmounts trialRewardOf(const Config& config, const GodGeneralRow& god, int rank);

using SoldierOrderId = Id<struct SoldierOrderRow>; // a `herotype`; a greater one while refreshing is free
struct SoldierOrderRow
{
    static const Table<SoldierOrderRow> TABLE;

    SoldierOrderId id;
    int needherolevel = 0;
    std::string herolvtxt;
    std::string daytxt;
    std::int64_t refreshcost = 0;

    void read(ConfigRow& in);
};

// One level of a god-general's soldiers. What they cost stands in their row of the soldiers.
struct MiracleRecruitRow
{
    static const Table<MiracleRecruitRow> TABLE;

    Id<MiracleRecruitRow> id; // the soldier's
    int type = 0;             // the `herotype` of the forts that train them
    int level = 0;            // of the town centre
    std::string desc;

    [[nodiscard]] SoldierId soldier() const { return SoldierId(id.number()); }
    void read(ConfigRow& in);
};
// The lowest first.
[[nodiscard]] std::vector<const MiracleRecruitRow*> recruitsOf(const Config& config, int type);
