#include "realm/city/speed_up.hpp"

#include "net/codes.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/item_use.hpp"
#include "rules/ocean.hpp"

namespace realm {
namespace {

// The speed-ups that are made for it.
ItemUse useFor(const Player& player, const Work& work)
{
    if (work.kind == WorkKind::Training)
        return USETYPE_TRAIN;
    if (work.kind == WorkKind::Research)
        return USETYPE_STUDY;
    if (work.kind == WorkKind::Healing || work.kind == SHIP_REPAIR)
        return USETYPE_TREAT;
    if (work.kind == WorkKind::Traps || work.kind == SHIP_BUILDING)
        return USETYPE_PRODUCE;
    const std::optional<Building> standing = findBuildingAt(player, work.plot);
    if (!standing)
        return USETYPE_BUILD;
    return standing->row->nextlvid == BuildingId(work.subject) ? USETYPE_LEVELUP : USETYPE_CHANGE;
}

// None are taken where the work has just ended by itself.
void speedUp(Player& player, const Json& content)
{
    if (const std::optional<Work> work = workAt(player, PlotId(content["bid"].toInt())))
        shorten(player, *work,
                useSpeedUps(player, content["itemUid"], content["itemNum"], useFor(player, *work),
                            work->left(player.now())));
}

const Feature feature({.name = "speed-ups", .requests = {{MsgCode::CITY_QUICK_ITEM, speedUp}}});

} // namespace

Millis useSpeedUps(const Player& player, const Json& item, const Json& count, ItemUse work, Millis left)
{
    const ItemRow& row = player.config()[ItemId(item.toInt())];
    if ((row.useType != USETYPE_ALL && row.useType != work) || row.seeEffect <= 0s)
        throw Refusal{"ITEM_NOT_MATCH"};
    const std::int64_t needed = (left + row.seeEffect - 1ms) / row.seeEffect;
    const std::int64_t used = std::min(countOfItems(count), needed);
    take(player, {{row.id, used}}, Process::SpedUp);
    did(player, "useSpeedUpItem", used, row.useType);
    return row.seeEffect * used;
}

} // namespace realm
