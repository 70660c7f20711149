// The VIP levels, from 0 without gaps, and what each brings while a lord's VIP time runs.
#pragma once

#include "data/config.hpp"

struct VipLevelRow
{
    static const Table<VipLevelRow> TABLE;

    int id = 0;
    std::int64_t exp = 0; // the points, counted from the very first, that lead beyond it

    void read(ConfigRow& in);
};
[[nodiscard]] int topVipLevel(const Config& config);

struct VipPrivilegeRow
{
    static const Table<VipPrivilegeRow> TABLE;

    int id = 0; // its order
    std::string property;
    std::string name;
    std::string icon;
    std::vector<double> values; // by level

    [[nodiscard]] double at(int level) const;
    void read(ConfigRow& in);
};
// The first level above that one which adds a march slot, or 0.
[[nodiscard]] int nextVipWithMarchSlot(const Config& config, int level);
