#include "rules/gear.hpp"

bool isArtifact(const ItemRow& item)
{
    return item.useType >= ITEM_USE_TYPE_ARTIFACT4 && item.useType <= ITEM_USE_TYPE_ARTIFACT5;
}

bool isWearable(const ItemRow& item)
{
    return item.type == ITEM_BOOK_TYPE && item.useType >= TOOL_SHOVEL && item.useType <= ITEM_USE_TYPE_HERO;
}

bool servesAs(const ItemRow& item, const ItemRow& tool)
{
    return item.id && tool.id && item.useType == tool.useType && item.quality >= tool.quality;
}

const ItemAmounts* nextHoleCost(const Config& config, ItemId artifact, int holeNum)
{
    const EquipAdditionRow* const row = config.all<EquipAdditionRow>().find(artifact);
    return row && holeNum >= 0 && holeNum < std::ssize(row->holes) ? &row->holes[std::size_t(holeNum)]
                                                                   : nullptr;
}

std::vector<const AdditionRollRow*> rollPool(const Config& config, ItemId scroll)
{
    std::vector<const AdditionRollRow*> pool;
    for (const AdditionRollRow& row : config.all<AdditionRollRow>())
        if (row.bookId == scroll)
            pool.push_back(&row);
    return pool;
}
