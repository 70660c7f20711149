// The tables of the cross-server war.
#pragma once

#include "data/config/map.hpp"

// The forts of its map. What they give goes to all lords of the server that holds them.
struct CrossFortRow : FortRow
{
    static const Table<CrossFortRow> TABLE;
};

// The row of a fort on either map, whose ids never meet; nullptr if there is none.
[[nodiscard]] const FortRow* GFortData(const Config& config, FortId id);

// The rounds of a day.
using CrossRoundId = Id<struct CrossRoundRow>;
struct CrossRoundRow
{
    static const Table<CrossRoundRow> TABLE;

    CrossRoundId id; // from 1
    std::string name;
    std::string des;

    void read(ConfigRow& in);
};

enum class CrossPhase // of a round, and of its thrones
{
    ToCome,
    Open,
    Over
};

// The kinds of CROSS_SEVER_REWARD: by a lord's rank, and by the thrones that his server has taken.
inline constexpr int RankRewardType = 7, totalRewardType = 8;
// The kind of WORLD_RANK_LIST that has the lords' points.
inline constexpr int CROSS_SCORE_RANK = 12;
