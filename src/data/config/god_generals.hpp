// The twelve god-generals and their battles. One number from 1 to 12 is a god-general's `herotype` and names
// all his pictures; in a battle and on the map he is a row of the soldiers' table with that `icon`.
#pragma once

#include "data/config/items.hpp"

#include <array>
#include <optional>

inline constexpr int GOD_GENERAL_TYPES = 12;

// One god-general at one level of affinity.
using GodGeneralId = Id<struct GodGeneralRow>; // his type × 10 + the level
struct GodGeneralRow
{
    static const Table<GodGeneralRow> TABLE;

    GodGeneralId id;
    int herotype = 0;
    int icon = 0;
    int level = 0;
    std::string name;
    std::string leveltxt;
    GodGeneralId nextid;  // none at the last level
    std::int64_t exp = 0; // that leads to this level
    std::int64_t hp = 0;  // in a trial
    int bookstar = 0;     // half stars
    int qijistar = 0;
    std::vector<ItemId> pilesRewards; // of each layer of a trial
    Id<struct TrialRewardRow> libaolib;
    int bossnum = 0; // layers

    void read(ConfigRow& in);
};
// At his first level; nullptr if there is no such type.
[[nodiscard]] const GodGeneralRow* godGeneralOf(const Config& config, int herotype);

// Two forts whose god-generals fight each other.
using GodFightId = Id<struct GodFightRow>;
struct GodFightRow
{
    static const Table<GodFightRow> TABLE;

    struct Side
    {
        SoldierId heroId;
        FortId buildId;
        Tile pos; // where his column sets out
        std::string name;
    };

    GodFightId id;
    std::array<Side, 2> sides; // the columns that end in A, and those in B

    // 0 or 1; nothing for who doesn't fight here.
    [[nodiscard]] std::optional<std::size_t> sideOf(SoldierId godGeneral) const;
    [[nodiscard]] std::optional<std::size_t> sideAt(FortId fort) const;
    void read(ConfigRow& in);
};

struct GodFightHpRow
{
    static const Table<GodFightHpRow> TABLE;

    Id<GodFightHpRow> id; // his soldier's
    std::int64_t hp = 0;

    void read(ConfigRow& in);
};
[[nodiscard]] std::int64_t fullHealthOf(const Config& config, SoldierId godGeneral);

// A row is a step of merit, and also what the rank of its number wins.
using GodRewardId = Id<struct GodRewardRow>;
struct GodRewardRow
{
    static const Table<GodRewardRow> TABLE;

    GodRewardId id;
    std::int64_t awardCondition = 0;
    ItemAmounts award;
    ItemAmounts awards; // of the rank

    void read(ConfigRow& in);
};
