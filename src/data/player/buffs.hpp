// The buffs that work for the lord just now.
#pragma once

#include "data/config/buffs.hpp"
#include "data/end_time.hpp"
#include "net/ids.hpp"

#include <map>

struct RunningBuff
{
    BuffId id;
    EndTime countDown;
};

// As the head-up display shows it.
struct OwnedBuff
{
    std::int64_t id = 0; // in the table of its kind
    BuffKind type = BuffKind::Personal;
    EndTime cd;
};

struct BuffsPart
{
    std::vector<RunningBuff> list; // in the server's order
    std::vector<OwnedBuff> ownerBuffData;
    std::map<BuffId, EndTime> Role_Buff; // also those that are over
};

// The offer of more output for one building.
struct BoostSale
{
    BuffSaleId id;
    std::map<int, std::int64_t> useGem; // by level
    Millis time{0};
    ItemId itemId;                                    // is taken in place of the diamonds
    std::vector<std::pair<std::string, double>> list; // properties, and by how much
};

struct BoostsPart
{
    std::vector<BoostSale> resbuildbuffdata;                         // sawmill, mill, quarry, coach yard
    std::map<PlotId, std::vector<RunningBuff>> resbuildbuffdatalist; // also those that are over

    // Nothing where none runs.
    [[nodiscard]] std::optional<EndTime> endAt(PlotId plot, const Clock& clock) const;
};
