#include "realm/buffs.hpp"

#include "net/codes.hpp"
#include "realm/item_use.hpp"
#include "realm/presence.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "rules/work.hpp"

namespace realm {
namespace {

constexpr std::string_view TIMER = "buff";

JsonWriter listOf(const std::vector<JsonWriter>& entries)
{
    return JsonWriter().member("list", entries);
}

JsonWriter describe(const Player& player, const Buff& buff)
{
    return JsonWriter().member("id", buff.row->id).member("countDown", (buff.ends - player.now()).count());
}

std::vector<JsonWriter> describeAll(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const Buff& buff : buffsOf(player))
        list.push_back(describe(player, buff));
    return list;
}

void tellBuffs(Player& player)
{
    const JsonWriter running = listOf(describeAll(player));
    player.send(MsgCode::ROLE_BUFF_UPDATE, running);
    player.send(MsgCode::BUFF_TIPSINIT, running);
    tellRunning(player);
}

void remove(const Player& player, const BuffRow& row)
{
    player.db().run("DELETE FROM buff WHERE player = ? AND def = ?", player.id(), row.id.number());
    player.stopTimer(TIMER, row.id.number());
    // A client keeps what isn't named.
    player.send(MsgCode::ROLE_BUFF_UPDATE, listOf({describe(player, {&row, player.now()})}));
}

// A lord who is away hears of it when he comes back.
void tellWorkersGone(const Player& player)
{
    if (isSignedIn(player))
        player.send(MsgCode::BUFF_OVER_SHOW);
    else
        player.db().run("INSERT OR IGNORE INTO workers_gone VALUES (?)", player.id());
}

void tellAtEntry(Player& player)
{
    tellBuffs(player);
    if (player.db().has("DELETE FROM workers_gone WHERE player = ? RETURNING 1", player.id()))
        player.send(MsgCode::BUFF_OVER_SHOW);
}

void runOut(Player& player, std::int64_t id)
{
    const BuffRow* const row = player.config().find(BuffId(id));
    if (!row)
        return;
    changeProperties(player, [&] { remove(player, *row); });
    tellBuffs(player);
    if (row->property() == PROPERTYVALUE_FARMERADD)
        tellWorkersGone(player);
}

void grantEffects(Player& player, Properties& properties)
{
    for (const Buff& buff : buffsOf(player))
        addTo(properties, buff.row->effect);
}

void useBuffItems(Player& player, const ItemRow& item, std::int64_t count)
{
    startBuff(player, BuffId(std::int64_t(item.useEffect)), item.seeEffect * count);
}

void setUpBuff(Player& player, Words& words)
{
    const BuffId id = words.row<BuffRow>(player.config()).id;
    startBuff(player, id, words.time());
}

const Feature feature({
    .name = "buffs",
    .tables = {"CREATE TABLE buff (player INTEGER, def INTEGER, ends INTEGER,"
               " PRIMARY KEY (player, def)) WITHOUT ROWID",
               "CREATE TABLE workers_gone (player INTEGER PRIMARY KEY)"},
    .requests = {{MsgCode::BUFF_INIT,
                  [](Player& player, const Json&) {
                      player.send(MsgCode::BUFF_INIT, listOf(describeAll(player)));
                  }}},
    .timers = {{TIMER, runOut}},
    .hooks = {ItemEffect{ITEM_USE_TYPE_BUFF, useBuffItems},
              Setup{"buff", "BUFF TIME", "starts a buff, or lengthens it", setUpBuff}},
    .tell = tellAtEntry,
    .grant = grantEffects,
});

} // namespace

std::vector<Buff> buffsOf(const Player& player)
{
    std::vector<Buff> list;
    for (const DbRow& row : player.db().query("SELECT def, ends FROM buff WHERE player = ?", player.id()))
        if (const BuffRow* const known = player.config().find(BuffId(row.integer(0))))
            list.push_back({known, Millis(row.integer(1))});
    return list;
}

void tellRunning(const Player& player)
{
    std::vector<JsonWriter> entries;
    for (const Buff& buff : buffsOf(player))
        entries.push_back(JsonWriter()
                              .member("id", buff.row->id)
                              .member("type", int(BuffKind::Personal))
                              .member("cd", (buff.ends - player.now()).count()));
    for (const Runs& other : hooks<Runs>())
        other.write(player, entries);
    player.send(MsgCode::HOWMANYBUFFS_HAVEACTIVE, listOf(entries));
}

void startBuff(Player& player, BuffId id, Millis time)
{
    const BuffRow* const row = player.config().find(id);
    if (!row || time <= 0ms)
        throw Refusal{"UNKNOWN_DEFTYPE"};
    changeProperties(player, [&] {
        Millis ends = player.now() + time;
        for (const Buff& running : buffsOf(player)) {
            if (running.row->property() != row->property())
                continue;
            if (running.row->type == row->type)
                ends += running.ends - player.now();
            remove(player, *running.row);
        }
        player.db().run("INSERT INTO buff VALUES (?, ?, ?)", player.id(), id.number(), ends.count());
        player.setTimer(TIMER, id.number(), ends);
    });
    tellBuffs(player);
}

} // namespace realm
