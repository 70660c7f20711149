// The throne and the kingdom.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using PolicyId = Id<struct PolicyRow>;
using StrategyId = Id<struct StrategyRow>;

namespace msg {

inline Request worldthronecreate() { return Request(WORLD_THRONE_CREATE); }
inline Request worldthroneinit() { return Request(WORLD_THRONE_INIT); }
inline Request worldthronestartegy() { return Request(WORLD_THRONE_STRATEGY); }
inline Request worldthronestartegystart(StrategyId id)
{
    return Request(WORLD_THRONE_STRATEGY_START).with("strategyId", id).answerNames("strategyId", id);
}
inline Request kingdom_detail_type(int page)
{
    return Request(KINGDOM_TYPE_DETAIL).with("type", page).answerNames("type", page);
}
inline Request kingdom_change_motto(std::string_view words)
{
    return Request(KINGDOM_CHANGE_MOTTO).with("kingWorlds", words);
}
inline Request kingdom_foundation_donate() { return Request(KINGDOM_FOUNDATION_DONATE); }
inline Request kingdom_donate_item(ItemId defId, int count)
{
    return Request(KINGDOM_DONATE_ITEM).with("defId", defId).with("count", count);
}
inline Request kingdom_given_item(std::string_view target, std::int64_t food, std::int64_t wood,
                                  std::int64_t stone, std::int64_t gold)
{
    return Request(KINGDOM_GIVEN_ITEM)
        .with("target", target)
        .with("food", food)
        .with("wood", wood)
        .with("stone", stone)
        .with("gold", gold);
}
inline Request kingdom_admin_officer(std::string_view target, int degree, bool appoint)
{
    return Request(KINGDOM_ADMIN_OFFICER)
        .with("type", appoint ? 1 : 2)
        .with("target", target)
        .with("degree", degree);
}
inline Request kingdom_policy_publish(PolicyId defId, std::string_view name = "")
{
    return Request(KINGDOM_NATIONAL_POLICY_PUBLISH).with("defId", defId).with("name", name);
}

} // namespace msg
