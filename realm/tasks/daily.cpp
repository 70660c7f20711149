// The tasks that begin anew each day, and the chests for doing enough of them.
#include "data/config_row.hpp"
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/buttons.hpp"
#include "realm/goods.hpp"
#include "realm/housekeeping.hpp"
#include "realm/presence.hpp"
#include "realm/tasks/tasks.hpp"

#include <algorithm>

namespace realm::tasks {
namespace {

constexpr std::string_view CHEST_CLAIMED = "dailyChest"; // a deed, by the chest's id
constexpr std::string_view MIDNIGHT = "daily tasks";
constexpr ActivityId DAY_OF_QUESTS{221}; // as mails name it

struct DailyChestRow
{
    static const Table<DailyChestRow> TABLE;

    int id = 0;
    int num = 0; // of tasks that must be done
    ItemAmounts awards;

    void read(ConfigRow& in) { in("id", id)("num", num)("awards", awards); }
};
const Table<DailyChestRow> DailyChestRow::TABLE("dailyChest");

// None until a task has opened them.
std::vector<const TaskRow*> dailiesOf(const Player& player)
{
    std::vector<const TaskRow*> rows;
    if (hasEarned(player, OpenButtonID_EverydayTaskBtn))
        for (const TaskRow& row : player.config().all<TaskRow>())
            if (row.type == TASK_DAILY)
                rows.push_back(&row);
    return rows;
}

// What he had finished on the last day that he began, and not collected.
void mailLeft(const Player& player, const std::vector<const TaskRow*>& rows)
{
    const std::int64_t last = player.db().integer("SELECT day FROM task_day WHERE player = ?", player.id());
    if (last < dayOf(player.now() - REMEMBERED_FOR))
        return; // nobody knows any more what he did
    const Days day{last, last};
    ItemAmounts left;
    int done = 0;
    for (const TaskRow* const row : rows)
        if (doneFor(player, Goal(row->comConType), day) >= row->count) {
            ++done;
            if (hasTask(player, *row))
                addTo(left, row->awards);
        }
    for (const DailyChestRow& chest : player.config().all<DailyChestRow>())
        if (done >= chest.num && tally(player, CHEST_CLAIMED, chest.id, day) == 0)
            addTo(left, chest.awards);
    calendar::mailUncollected(player, {.id = DAY_OF_QUESTS}, left);
}

void beginDay(Player& player)
{
    const std::int64_t day = dayOf(player.now());
    if (player.db().has("SELECT 1 FROM task_day WHERE player = ? AND day = ?", player.id(), day))
        return;
    const std::vector<const TaskRow*> rows = dailiesOf(player);
    if (rows.empty())
        return;
    mailLeft(player, rows);
    player.db().run("INSERT OR REPLACE INTO task_day VALUES (?, ?)", player.id(), day);
    for (const TaskRow* const row : rows)
        begin(player, *row);
    player.setTimer(MIDNIGHT, 0, Millis(std::chrono::days(day + 1)));
}

// Who is away gets his new day when he comes back.
void passMidnight(Player& player, std::int64_t)
{
    if (isSignedIn(player))
        beginDay(player);
}

bool isClaimed(const Player& player, const DailyChestRow& chest)
{
    return tally(player, CHEST_CLAIMED, chest.id, today(player)) > 0;
}

void tellDay(Player& player, const Json&)
{
    std::vector<JsonWriter> chests, list;
    std::vector<int> claimed;
    for (const DailyChestRow& chest : player.config().all<DailyChestRow>()) {
        chests.push_back(JsonWriter()
                             .member("id", chest.id)
                             .member("num", chest.num)
                             .member("awards", asPairs(chest.awards)));
        if (isClaimed(player, chest))
            claimed.push_back(chest.id);
    }
    for (const TaskRow* const row : dailiesOf(player))
        list.push_back(describe(player, *row));
    player.send(MsgCode::MSG_EVERYDAY_TASKINIT, JsonWriter()
                                                    .member("allList", chests)
                                                    .member("finishList", claimed)
                                                    .member("newList", JsonWriter().member("list", list)));
}

void claimChest(Player& player, const Json& content)
{
    const DailyChestRow* const chest = player.config().all<DailyChestRow>().find(int(content["id"].toInt()));
    const auto done = std::ranges::count_if(
        dailiesOf(player), [&player](const TaskRow* row) { return progressOf(player, *row).isReached(); });
    if (!chest || done < chest->num)
        throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
    if (isClaimed(player, *chest))
        throw Refusal{"ACTIVITY_TASK_REWAR_OVER"};
    did(player, CHEST_CLAIMED, 1, chest->id);
    give(player, chest->awards, Process::Reward);
    player.send(MsgCode::MSG_EVERYDAY_GETREWARDS,
                JsonWriter().member("id", chest->id).member("awards", asPairs(chest->awards)));
}

const Feature feature({
    .name = "daily tasks",
    .tables = {"CREATE TABLE task_day (player INTEGER PRIMARY KEY, day INTEGER)"},
    .requests = {{MsgCode::MSG_EVERYDAY_TASKINIT, tellDay}, {MsgCode::MSG_EVERYDAY_GETREWARDS, claimChest}},
    .timers = {{MIDNIGHT, passMidnight}},
    .tell = beginDay,
    .settle = beginDay,
});

} // namespace
} // namespace realm::tasks
