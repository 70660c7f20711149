// Items that take time off the work of a building.
#include "net/codes.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/item_use.hpp"
#include "rules/ocean.hpp"

namespace realm {
namespace {

constexpr Process SPED_UP{12};

// The speed-ups that are made for it.
ItemUse useFor(const Player& player, const Work& work)
{
    if (work.kind == SHIP_BUILDING || work.kind == SHIP_REPAIR)
        return work.kind == SHIP_REPAIR ? USETYPE_TREAT : USETYPE_PRODUCE;
    switch (work.kind) {
    case WorkKind::Training:
        return USETYPE_TRAIN;
    case WorkKind::Research:
        return USETYPE_STUDY;
    case WorkKind::Healing:
        return USETYPE_TREAT;
    case WorkKind::Traps:
        return USETYPE_PRODUCE;
    case WorkKind::Building:
        break;
    }
    const std::optional<Building> standing = findBuildingAt(player, work.plot);
    if (!standing)
        return USETYPE_BUILD;
    return standing->row->nextlvid == BuildingId(work.subject) ? USETYPE_LEVELUP : USETYPE_CHANGE;
}

// Takes no more items than the work has use for, so none where it has just ended by itself.
void speedUp(Player& player, const Json& content)
{
    const std::optional<Work> work = workAt(player, PlotId(content["bid"].toInt()));
    if (!work)
        return;
    const ItemRow& item = player.config()[ItemId(content["itemUid"].toInt())];
    if ((item.useType != USETYPE_ALL && item.useType != useFor(player, *work)) || item.seeEffect <= 0s)
        throw Refusal{"ITEM_NOT_MATCH"};
    const std::int64_t needed = (work->left(player.now()) + item.seeEffect - 1ms) / item.seeEffect;
    const std::int64_t count = std::min(countOfItems(content["itemNum"]), needed);
    take(player, {{item.id, count}}, SPED_UP);
    did(player, "useSpeedUpItem", count, item.useType);
    shorten(player, *work, item.seeEffect * count);
}

const Feature feature({.name = "speed-ups", .requests = {{MsgCode::CITY_QUICK_ITEM, speedUp}}});

} // namespace
} // namespace realm
