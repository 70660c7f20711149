// Achievements count all that a lord ever did, also before a task opened them for him.
#include "data/config/achievements.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/goods.hpp"
#include "realm/tasks/tasks.hpp"

#include <algorithm>
#include <map>

namespace realm::tasks {
namespace {

enum State // as saves and messages know them
{
    UNACHIEVED = 0,
    CLAIMABLE = 1,
    CLAIMED = 2
};

struct Achievement
{
    const AchievementRow* row;
    State state;
};

// Those that are listed for him.
std::vector<Achievement> achievementsOf(const Player& player)
{
    if (!hasEarned(player, OpenButtonID_AchieveBtn))
        return {};
    std::map<AchievementId, State> states;
    for (const DbRow& row :
         player.db().query("SELECT id, state FROM achievement WHERE player = ?", player.id()))
        states[AchievementId(row.integer(0))] = State(row.integer(1));
    std::vector<Achievement> listed;
    for (const AchievementRow& row : player.config().all<AchievementRow>())
        if (!row.after || states[row.after] == CLAIMED)
            listed.push_back({&row, states[row.id]});
    return listed;
}

void keep(const Player& player, const AchievementRow& row, State state)
{
    player.db().run("INSERT OR REPLACE INTO achievement VALUES (?, ?, ?)", player.id(), row.id.number(),
                    int(state));
}

std::int64_t countOf(const Player& player, const AchievementRow& row)
{
    const Goal goal(row.goal);
    const std::optional<Progress> measured = measure(player, goal);
    return measured ? measured->value : doneFor(player, goal);
}

// What was reached stays so, even where the count falls again. Gives the first that is new.
const AchievementRow* noteReached(const Player& player)
{
    const AchievementRow* first = nullptr;
    for (const auto& [row, state] : achievementsOf(player))
        if (state == UNACHIEVED && countOf(player, *row) >= row->time) {
            keep(player, *row, CLAIMABLE);
            first = first ? first : row;
        }
    return first;
}

void announceReached(Player& player)
{
    if (const AchievementRow* const row = noteReached(player))
        player.send(MsgCode::ACHIEVEMENT_SHOWTIPS, JsonWriter().member("achievementId", row->id));
}

bool rewardWaits(const Player& player)
{
    return std::ranges::count(achievementsOf(player), CLAIMABLE, &Achievement::state) > 0;
}

void tellList(Player& player)
{
    std::vector<JsonWriter> open, claimed;
    for (const auto& [row, state] : achievementsOf(player)) {
        const std::int64_t count = state == UNACHIEVED ? countOf(player, *row) : row->time;
        (state == CLAIMED ? claimed : open)
            .push_back(
                JsonWriter().member("defId", row->id).member("state", int(state)).member("num", count));
    }
    player.send(MsgCode::ACHIEVEVIEW_INITDATA,
                JsonWriter().member("list", open).member("finishList", claimed));
}

void claim(Player& player, const Json& content)
{
    const std::vector<Achievement> listed = achievementsOf(player);
    const auto found = std::ranges::find(listed, AchievementId(content["achievementId"].toInt()),
                                         [](const Achievement& one) { return one.row->id; });
    if (found == listed.end() || found->state == UNACHIEVED)
        throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
    if (found->state == CLAIMED)
        throw Refusal{"ACTIVITY_TASK_REWAR_OVER"};
    keep(player, *found->row, CLAIMED);
    give(player, found->row->reward, Process::Reward);
    noteReached(player); // the list shows what follows it, so no tip needs to
    player.send(MsgCode::ACHIEVEVIEW_GETRWARDS, JsonWriter()
                                                    .member("rewards", asPairs(found->row->reward))
                                                    .member("achievementState", rewardWaits(player)));
    tellList(player);
}

const Feature feature({
    .name = "achievements",
    .tables = {"CREATE TABLE achievement (player INTEGER, id INTEGER, state INTEGER,"
               " PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .requests = {{MsgCode::ACHIEVEVIEW_INITDATA, [](Player& player, const Json&) { tellList(player); }},
                 {MsgCode::ACHIEVEVIEW_GETRWARDS, claim}},
    .hooks = {TipState{[](const Player& player, JsonWriter& tips) {
        tips.member("achievementState", rewardWaits(player));
    }}},
    .settle = announceReached,
});

} // namespace
} // namespace realm::tasks
