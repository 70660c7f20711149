// What can be worn, and what enhancing it takes. Client and realm ask the same functions.
#pragma once

#include "data/config/gear.hpp"

// The use types of the digging tools. Speed-ups share some of these numbers, but are no finds.
enum ToolKind : int
{
    TOOL_SHOVEL = 1,
    TOOL_HOE = 2,
    TOOL_SAW = 3,
    TOOL_PICK = 4
};
inline constexpr int HERO_SLOTS = 4;
inline constexpr int SMITHY_FOR_ENCHANTING = 8;

// The five kinds of a lord's gear.
[[nodiscard]] bool isArtifact(const ItemRow& item);
// Those, tools and hero items.
[[nodiscard]] bool isWearable(const ItemRow& item);
// Whether that will do where `tool` is asked for: it is of its kind, and no worse.
[[nodiscard]] bool servesAs(const ItemRow& item, const ItemRow& tool);

// nullptr when it has all the holes that it can have.
[[nodiscard]] const ItemAmounts* nextHoleCost(const Config& config, ItemId artifact, int holeNum);
[[nodiscard]] std::vector<const AdditionRollRow*> rollPool(const Config& config, ItemId scroll);
