#include "realm/bag.hpp"

#include "net/codes.hpp"

namespace realm {
namespace {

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

std::int64_t countInBag(const Player& player, ItemId item)
{
    return stackOf(player, item).count;
}

ItemId itemInBag(const Player& player, StackId stack)
{
    return ItemId(player.db().integer("SELECT def FROM item WHERE player = ? AND uid = ?", player.id(),
                                      stack.number()));
}

void addToBag(const Player& player, ItemId item, std::int64_t change, Process process)
{
    const bool isNew = stackOf(player, item).uid == 0;
    player.db().run("INSERT INTO item (player, def, count) VALUES (?, ?, ?)"
                    " ON CONFLICT (player, def) DO UPDATE SET count = count + excluded.count",
                    player.id(), item.number(), change);
    const Stack stack = stackOf(player, item);
    JsonWriter news;
    news.member("processValue", int(process));
    if (stack.count > 0) {
        player.send(isNew ? MsgCode::ROLE_BACKPACK_ITEM_ADD : MsgCode::ROLE_BACKPACK_ITEM_CHANGE,
                    news.member("iteminfo", describe(stack.uid, item.number(), stack.count)));
    } else {
        player.db().run("DELETE FROM item WHERE uid = ?", stack.uid);
        player.send(MsgCode::ROLE_BACKPACK_ITEM_REMOVE, news.member("uid", stack.uid));
    }
}

} // namespace realm
