#include "realm/items.hpp"

namespace realm {
namespace {

constexpr ItemId EXPERIENCE{9006};

struct Stack
{
    std::int64_t uid = 0;
    std::int64_t count = 0;
};

Stack stackOf(const Player& player, ItemId item)
{
    DbRows rows = player.db().query("SELECT uid, count FROM item WHERE player = ? AND def = ?", player.id(),
                                    item.number());
    return rows.first() ? Stack{rows.first()->integer(0), rows.first()->integer(1)} : Stack();
}

JsonWriter describe(std::int64_t uid, std::int64_t item, std::int64_t count)
{
    return JsonWriter().member("uid", uid).member("defId", item).member("count", count);
}

void tellChange(const Player& player, MsgCode code, const Stack& stack, ItemId item, Process process)
{
    player.send(code, JsonWriter()
                          .member("processValue", int(process))
                          .member("iteminfo", describe(stack.uid, item.number(), stack.count)));
}

void putIntoBag(const Player& player, ItemId item, std::int64_t count, Process process)
{
    const bool isNew = stackOf(player, item).uid == 0;
    player.db().run("INSERT INTO item (player, def, count) VALUES (?, ?, ?)"
                    " ON CONFLICT (player, def) DO UPDATE SET count = count + excluded.count",
                    player.id(), item.number(), count);
    tellChange(player, isNew ? MsgCode::ROLE_BACKPACK_ITEM_ADD : MsgCode::ROLE_BACKPACK_ITEM_CHANGE,
               stackOf(player, item), item, process);
}

void tellItems(Player& player)
{
    std::vector<JsonWriter> list;
    for (const DbRow& row :
         player.db().query("SELECT uid, def, count FROM item WHERE player = ?", player.id()))
        list.push_back(describe(row.integer(0), row.integer(1), row.integer(2)));
    player.send(MsgCode::ROLE_BACKPACK_ITEM, JsonWriter().member("list", list));
}

const Feature items({
    .name = "items",
    .tables = {"CREATE TABLE IF NOT EXISTS item (uid INTEGER PRIMARY KEY, player INTEGER, def INTEGER,"
               " count INTEGER, UNIQUE (player, def))"},
    .tell = tellItems,
});

} // namespace

void give(const Player& player, const ItemAmounts& list, Process process)
{
    Stock stock;
    for (const auto& [item, count] : list) {
        if (item == FOOD_GET)
            stock.food += count;
        else if (item == WOOD_GET)
            stock.wood += count;
        else if (item == STONE_GET)
            stock.stone += count;
        else if (item == GOLD_GET)
            stock.gold += count;
        else if (item == DIAMOND_GET)
            gainDiamonds(player, count, process);
        else if (item == EXPERIENCE)
            gainExperience(player, count);
        else
            putIntoBag(player, item, count, process);
    }
    if (stock != Stock())
        gain(player, stock, process);
}

void take(const Player& player, ItemId item, std::int64_t count, Process process)
{
    Stack stack = stackOf(player, item);
    if (stack.count < count)
        throw Refusal{"ITEM_NOT_ENOUGH"};
    stack.count -= count;
    if (stack.count > 0) {
        player.db().run("UPDATE item SET count = ? WHERE uid = ?", stack.count, stack.uid);
        tellChange(player, MsgCode::ROLE_BACKPACK_ITEM_CHANGE, stack, item, process);
    } else {
        player.db().run("DELETE FROM item WHERE uid = ?", stack.uid);
        player.send(MsgCode::ROLE_BACKPACK_ITEM_REMOVE,
                    JsonWriter().member("processValue", int(process)).member("uid", stack.uid));
    }
}

std::vector<std::vector<std::int64_t>> asPairs(const ItemAmounts& list)
{
    std::vector<std::vector<std::int64_t>> pairs;
    for (const auto& [item, count] : list)
        pairs.push_back({item.number(), count});
    return pairs;
}

} // namespace realm
