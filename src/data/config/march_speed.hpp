// The ways to hurry a march. Each is paid with its item, or with diamonds by a lord who has none.
#pragma once

#include "data/config.hpp"

struct MarchSpeedRow
{
    static const Table<MarchSpeedRow> TABLE;

    enum Use : int // column `usetype`
    {
        WayOut = 1,
        WayHome = 2,
        BothWays = 3,
        AdvancedRecall = 4
    };

    MarchSpeedId id;
    Use usetype = WayOut;
    // "pve": only against monsters and events; "pvp": only against lords; "QuickReturn": home at once;
    // "advanceReturn": turns a rally back.
    std::string type;
    ItemId itemId;
    int gem = 0;
    double share = 0; // of the time left, which it takes away

    [[nodiscard]] bool isQuickReturn() const { return type == "QuickReturn"; }
    [[nodiscard]] bool isAdvanceReturn() const { return type == "advanceReturn"; }
    void read(ConfigRow& in);
};

inline constexpr MarchSpeedId QUICK_RETURN{7};
