#include "realm/item_use.hpp"

#include "data/config/currencies.hpp"
#include "data/config/item_uses.hpp"
#include "net/codes.hpp"
#include "realm/bag.hpp"
#include "realm/deeds.hpp"

#include <algorithm>
#include <limits>

namespace realm {
namespace {

template<const ItemId& GOODS>
void unpack(Player& player, const ItemRow& item, std::int64_t count)
{
    give(player, {{GOODS, std::int64_t(item.useEffect) * count}}, Process::ItemUsed);
}

void openBoxes(Player& player, const ItemRow& box, std::int64_t count)
{
    ItemAmounts contents = box.contents;
    for (auto& [item, each] : contents)
        each *= count;
    give(player, contents, Process::ItemUsed);
}

void use(Player& player, const Json& content)
{
    const ItemId item = itemOfStack(player, content["itemUid"]).id;
    useItems(player, item, countOfItems(content["amount"]));
    player.send(MsgCode::ROLE_BACKPACK_USE, JsonWriter().member("processValue", int(Process::ItemUsed)));
}

void splitFragments(Player& player, const Json& content)
{
    const ItemId fragment = itemOfStack(player, content["itemUid"]).id;
    const std::int64_t count = countOfItems(content["amount"]);
    const ItemSplitRow* const split = player.config().all<ItemSplitRow>().find(fragment);
    if (!split)
        throw Refusal{"CANT_USE_ETC"};
    take(player, {{fragment, count}}, Process::ItemUsed);
    give(player, {{split->reward.first, split->reward.second * count}}, Process::ItemUsed);
    player.send(MsgCode::ROLE_BACKPACK_HERO_EXPLAIN);
}

void composeTokens(Player& player, const Json& content)
{
    const ItemId token = itemOfStack(player, content["itemUid"]).id;
    const std::int64_t made = countOfItems(content["amount"]) / TOKENS_FOR_ONE;
    if (!isMiracleToken(token) || made == 0)
        throw Refusal{"CANT_USE_ETC"};
    take(player, {{token, made * TOKENS_FOR_ONE}}, Process::ItemUsed);
    give(player, {{nextToken(token), made}}, Process::ItemUsed);
    player.send(MsgCode::ANTICENTHERO_COMPOSE);
}

const Feature feature({
    .name = "item use",
    .requests = {{MsgCode::ROLE_BACKPACK_USE, use},
                 {MsgCode::ROLE_BACKPACK_HERO_EXPLAIN, splitFragments},
                 {MsgCode::ANTICENTHERO_COMPOSE, composeTokens}},
    .hooks = {ItemEffect{ITEM_USE_TYPE_FOOD, unpack<FOOD_GET>},
              ItemEffect{ITEM_USE_TYPE_WOOD, unpack<WOOD_GET>},
              ItemEffect{ITEM_USE_TYPE_STONE, unpack<STONE_GET>},
              ItemEffect{ITEM_USE_TYPE_GOLD, unpack<GOLD_GET>},
              ItemEffect{ITEM_USE_TYPE_DIAMOND, unpack<DIAMOND_GET>},
              ItemEffect{ITEM_USE_TYPE_ENERGY, unpack<ENERGY>}, ItemEffect{ITEM_USE_TYPE_BOX, openBoxes}},
});

} // namespace

std::int64_t countOfUse(const Player& player, ItemId item)
{
    const ItemRow& row = player.config()[item];
    const ItemEffect* const effect = findHook<ItemEffect>(row.useType);
    if (!effect || !effect->room)
        return std::numeric_limits<std::int64_t>::max();
    const auto each = std::int64_t(row.useEffect);
    return (effect->room(player) + each - 1) / each;
}

void requireUseFor(const Player& player, ItemId item)
{
    if (countOfUse(player, item) <= 0)
        throw Refusal{"ALREADY_MAX_LEVEL"};
}

void useItems(Player& player, ItemId item, std::int64_t count)
{
    const ItemRow& row = player.config()[item];
    const ItemEffect* const effect = findHook<ItemEffect>(row.useType);
    if (!effect)
        throw Refusal{"CANT_USE_ETC"};
    requireUseFor(player, item);
    count = std::min(count, countOfUse(player, item));
    take(player, {{item, count}}, Process::ItemUsed);
    did(player, "itemUse", count, item.number());
    effect->use(player, row, count);
}

const ItemRow& itemOfStack(const Player& player, const Json& uid)
{
    const ItemRow* const item = player.config().find(itemInBag(player, StackId(uid.toInt())));
    if (!item)
        throw Refusal{"ITEM_NOT_FOUND"};
    return *item;
}

std::int64_t countOfItems(const Json& count)
{
    if (count.toInt() < 1)
        throw Refusal{"ITEM_NOT_ENOUGH"};
    return count.toInt();
}

} // namespace realm
