#include "model/items.hpp"

#include "engine/base/log.hpp"
#include "model/session.hpp"

std::vector<EtcItemData> getBackpackDatasByType(ItemUse work)
{
    const Config& config = session().config;
    std::vector<EtcItemData> stacks;
    for (const auto& [uid, stack] : session().user.get<ItemsPart>().pkg)
        if (const int use = config[stack.defid].useType; use == work || use == USETYPE_ALL)
            stacks.push_back(stack);
    std::ranges::sort(stacks, {}, [&](const EtcItemData& stack) {
        const ItemRow& item = config[stack.defid];
        return std::pair(item.useType == USETYPE_ALL, item.useEffect);
    });
    return stacks;
}

bool hasSpeedUpFor(ItemUse work)
{
    return !getBackpackDatasByType(work).empty();
}

const EtcItemData* stackFor(ItemUse use)
{
    for (const auto& [uid, stack] : session().user.get<ItemsPart>().pkg)
        if (session().config[stack.defid].useType == use && stack.count > 0)
            return &stack;
    return nullptr;
}

ItemAmounts knownOf(ItemAmounts items)
{
    std::erase_if(items, [](const auto& entry) {
        const bool isUnknown = !session().config.find(entry.first);
        if (isUnknown)
            logError("A list has the unknown item ", entry.first.number());
        return isUnknown;
    });
    return items;
}
