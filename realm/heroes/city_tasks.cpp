// The tasks of the city-states. A lord has one at a time, and his troop of heroes explores its place, round
// after round, until the goals are met.
#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "data/config/hero_tasks.hpp"
#include "data/map/footprints.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/heroes/troop.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/setups.hpp"
#include "realm/war/orders.hpp"
#include "rules/march_time.hpp"

namespace realm::heroes {
namespace {

using war::March;

// The troop's work, its loot and the hooks at the end are all filed under this action.
constexpr HeroTroopAction EXPLORES = HERO_TROOP_ACTION_EXPLORE;
constexpr ConstKey FREE_REFRESHES{2814}, PRICES_OF_REFRESHES{2815};
constexpr MailTemplateId DONE_BUT_UNCLAIMED{24}, RUN_OUT{2811};
constexpr EventNoticeId GOALS_MET{283}, OUT_OF_ENERGY{284};
// TIMER names the timer that leads to runOut and also begins the key that roundOf builds.
constexpr std::string_view TIMER = "heroTask", COMPLETED = "completePveTask";
// One place on the board for each entry, so a city-state offers at most six tasks, two each of
// qualities 1 and 2 and one each of 3 and 4.
constexpr int QUALITIES_ON_OFFER[]{1, 1, 2, 2, 3, 4};
constexpr int NEAREST_PLACE = 3, FARTHEST_PLACE = 8; // in tiles from the city-state
constexpr int LEAST_CHANCE = 25;                     // per cent, in any fight

// --- The task ---

struct Task
{
    // Points into the configuration and isn't owned. taskOf and beginTask both set it, and lacks
    // and isDone need it.
    const HeroTaskRow* row = nullptr;
    Tile cityState;
    Tile place;
    // A moment on the clock of player.now(), not a duration.
    Millis ends{0};
    std::int64_t rounds = 0;
    // A condition without an entry counts as 0, which is how a new task starts.
    std::map<int, std::int64_t> reached{}; // by condition

    // False also for a condition that isn't among the aims, so drawEvent passes over events that
    // wouldn't help this task. With 3 needed, a count of 2 still lacks and 3 doesn't.
    [[nodiscard]] bool lacks(int condition) const
    {
        const auto aim = std::ranges::find(row->aims, condition, &HeroTaskRow::Aim::condition);
        return aim != row->aims.end() &&
               (reached.contains(condition) ? reached.at(condition) : 0) < aim->needed;
    }
    [[nodiscard]] bool isDone() const
    {
        return std::ranges::none_of(row->aims, [this](const auto& aim) { return lacks(aim.condition); });
    }
};

// The player is the primary key of hero_task, so the loop meets one row at most. The result is a
// copy, and changes to it need keep.
std::optional<Task> taskOf(const Player& player)
{
    std::optional<Task> task;
    for (const DbRow& row : player.db().query(
             "SELECT task, cx, cy, x, y, ends, rounds FROM hero_task WHERE player = ?", player.id()))
        task = Task{&player.config()[HeroTaskId(row.integer(0))],
                    {int(row.integer(1)), int(row.integer(2))},
                    {int(row.integer(3)), int(row.integer(4))},
                    Millis(row.integer(5)),
                    row.integer(6)};
    if (task)
        for (const DbRow& row :
             player.db().query("SELECT aim, reached FROM hero_task_aim WHERE player = ?", player.id()))
            task->reached[int(row.integer(0))] = row.integer(1);
    return task;
}

// For steps that make no sense without a task; taskOf is for those that can go on without one.
Task ownTask(const Player& player)
{
    const std::optional<Task> task = taskOf(player);
    if (!task)
        throw Refusal{"NO_TASK"};
    return *task;
}

// Updates the row of the task and one row for each condition reached. It deletes none, so endTask
// must have cleared the counts of an earlier task, or they would pass to the new one.
void keep(const Player& player, const Task& task)
{
    player.db().run("INSERT OR REPLACE INTO hero_task VALUES (?, ?, ?, ?, ?, ?, ?, ?)", player.id(),
                    task.row->id.number(), task.cityState.x, task.cityState.y, task.place.x, task.place.y,
                    task.ends.count(), task.rounds);
    for (const auto& [condition, count] : task.reached)
        player.db().run("INSERT OR REPLACE INTO hero_task_aim VALUES (?, ?, ?)", player.id(), condition,
                        count);
}

// Reads the task from the database, so whatever changed has to be kept before this is called.
void tellTask(const Player& player, MsgCode code = MsgCode::SERVANT_UPDATE_TASK)
{
    const std::optional<Task> task = taskOf(player);
    // The bare code, without a body, tells the client that there is no task.
    if (!task)
        return player.send(code);
    std::vector<JsonWriter> list;
    for (const auto& [condition, count] : task->reached)
        list.push_back(JsonWriter().member("tId", condition).member("tNum", count));
    // The countdown is held at 1 ms or more, even if the end has passed and the timer hasn't been
    // handled yet. The state is true once all aims are met.
    player.send(code, JsonWriter()
                          .member("id", task->row->id)
                          .member("x", task->place.x)
                          .member("y", task->place.y)
                          .member("cx", task->cityState.x)
                          .member("cy", task->cityState.y)
                          .member("countDown", std::max(1ms, task->ends - player.now()).count())
                          .member("list", list)
                          .member("state", task->isDone())
                          .member("curNum", task->rounds));
}

// Does nothing when no troop of the lord is exploring, so endTask can call it at any time.
void stopExploring(const Player& player)
{
    if (std::optional<March> troop = troopThat(player, EXPLORES))
        standBy(player, *troop);
}

// Shared by giving up, claiming and running out. It removes the rows, so those callers take their
// copy of the task first and work with that afterwards.
void endTask(const Player& player)
{
    player.db().run("DELETE FROM hero_task WHERE player = ?", player.id());
    player.db().run("DELETE FROM hero_task_aim WHERE player = ?", player.id());
    // Otherwise the old timer could still fire and end a task accepted later.
    player.stopTimer(TIMER, 0);
    stopExploring(player);
}

// --- The board. What has been accepted is off it until the next day or refresh, unless it is given up. ---

std::int64_t refreshesToday(const Player& player)
{
    // A row from an earlier day doesn't match, so its count has no bearing on today.
    return player.db().integer("SELECT refreshes FROM hero_board WHERE player = ? AND day = ?", player.id(),
                               dayOf(player.now()));
}

// Names the present board, for instance heroTask20000/2 on day 20000 after two refreshes. A new
// day or a refresh changes the key, and with it the rolls and the list of accepted tasks that
// applies.
std::string roundOf(const Player& player)
{
    return concat(TIMER, dayOf(player.now()), '/', refreshesToday(player));
}

// The number of the centre tile stands for the city-state, both in the dice and in hero_task_done.
std::int64_t idOf(Tile cityState)
{
    return HOME_GRID.tile(cityState).number();
}

// Works the offer out afresh each time instead of storing it. Round, place on the board, player
// and city-state go into the dice, so accept finds the same tasks that showBoard has shown.
std::vector<HeroTaskId> offerAt(const Player& player, Tile cityState)
{
    std::vector<HeroTaskId> offer;
    const std::string round = roundOf(player);
    for (const int quality : QUALITIES_ON_OFFER) {
        std::vector<HeroTaskId> fitting;
        // Tasks already on offer are left out, so two places of the same quality don't show the
        // same task.
        for (const HeroTaskRow& row : player.config().all<HeroTaskRow>())
            if (row.quality == quality && std::ranges::count(offer, row.id) == 0)
                fitting.push_back(row.id);
        // The size of the offer so far is part of the key, which gives each filled place a roll of
        // its own.
        const std::uint64_t roll =
            player.world().dice(concat(round, '/', offer.size()), player.id(), idOf(cityState));
        // A roll of 17 among 5 fitting tasks picks index 2. Without the test, a quality that has
        // no task left would divide by 0.
        if (!fitting.empty())
            offer.push_back(fitting[roll % fitting.size()]);
    }
    // Accepted tasks are struck off only after the drawing. Left out earlier, they would change
    // the choice for the remaining places, and the board would shift with each acceptance.
    for (const DbRow& row :
         player.db().query("SELECT task FROM hero_task_done WHERE player = ? AND round = ? AND state = ?",
                           player.id(), round, idOf(cityState)))
        std::erase(offer, HeroTaskId(row.integer(0)));
    return offer;
}

// Below 0 while refreshes are free.
std::int64_t paidRefreshes(const Player& player)
{
    // With 3 free refreshes, one already made gives -2, so two are left; after three it is 0, the
    // index of the first price.
    return refreshesToday(player) - std::int64_t(constant(player.config(), FREE_REFRESHES));
}

// One number yields both fields: below 0 it is the count of free refreshes, from 0 on the index of
// the price. While some are free, the first price is shown.
JsonWriter describeBoard(const Player& player, Tile cityState)
{
    const std::int64_t paid = paidRefreshes(player);
    return JsonWriter()
        .member("cx", cityState.x)
        .member("cy", cityState.y)
        .member("pveTask", offerAt(player, cityState))
        .member("freeNum", std::max<std::int64_t>(0, -paid))
        .member("cost", constantAt(player.config(), PRICES_OF_REFRESHES, std::max<std::int64_t>(0, paid)));
}

Tile cityStateNamed(const Player& player, const Json& content)
{
    // The client may name any tile of the city-state. The centre is returned, so ids and
    // comparisons agree whichever tile was meant.
    const Cell cell = cellAt(player.world(), {war::readTile(content["cityX"], content["cityY"])});
    if (cell.type != POINT_UNIONCITY && cell.type != POINT_UNIONCITY_BASE)
        throw Refusal{"NOT_VAILD_POINT"};
    return cell.centre;
}

void showBoard(Player& player, const Json& content)
{
    player.send(MsgCode::SERVANT_TASK_LIST, describeBoard(player, cityStateNamed(player, content)));
}

void refresh(Player& player, const Json& content)
{
    // The price goes by the refreshes made before this one, so it has to be read before the count
    // rises below.
    if (const std::int64_t paid = paidRefreshes(player); paid >= 0)
        payDiamonds(player, constantAt(player.config(), PRICES_OF_REFRESHES, paid));
    // The count belongs to the player, not to one city-state, so a refresh changes the boards of
    // all of them. The row of an earlier day is replaced.
    player.db().run("INSERT OR REPLACE INTO hero_board VALUES (?, ?, ?)", player.id(), dayOf(player.now()),
                    refreshesToday(player) + 1);
    player.send(MsgCode::SERVANT_REFLASH_TASK, describeBoard(player, cityStateNamed(player, content)));
}

// Picks a random tile for the troop to explore, at least NEAREST_PLACE by march distance from the
// city-state and within the reach of tilesAround.
Tile placeNear(World& world, Tile cityState)
{
    std::vector<Tile> free;
    // Near the edge of the map the surroundings can reach beyond it, so the grid is asked before
    // the cell is looked up.
    for (const Tile tile : tilesAround(cityState, FARTHEST_PLACE))
        if (HOME_GRID.contains(tile.x, tile.y) && getMarchDis(cityState, tile) >= NEAREST_PLACE)
            if (const Cell cell = cellAt(world, {tile}); cell.isBare() && cell.land->isTaken)
                free.push_back(tile);
    if (free.empty())
        throw Refusal{"NO_TASK"};
    return world.anyOf(free);
}

// The common way into a task for accept and setUpTask. It refuses a second one, as keep would
// simply overwrite the first.
void beginTask(const Player& player, const HeroTaskRow& row, Tile cityState)
{
    if (taskOf(player))
        throw Refusal{"RECEIVED_TASK"};
    // Rounds start at 0 and the counts empty. placeNear can refuse, and does so before this
    // function has stored anything.
    const Task task{&row, cityState, placeNear(player.world(), cityState), player.now() + row.time};
    keep(player, task);
    // When this fires, runOut ends the task, whether its goals are met or not.
    player.setTimer(TIMER, 0, task.ends);
    // Loot is gathered over all rounds of a task, so what the last one brought must not show up
    // under the new one.
    forgetLoot(player, EXPLORES);
    did(player, "getPveTask");
    tellTask(player, MsgCode::SERVANT_GET_TASK);
}

void accept(Player& player, const Json& content)
{
    const Tile cityState = cityStateNamed(player, content);
    const HeroTaskId id(content["defId"].toInt());
    // The offer is worked out again here, so only a task that is on this board now can be
    // accepted.
    if (std::ranges::count(offerAt(player, cityState), id) == 0)
        throw Refusal{"NO_TASK"};
    const std::string round = roundOf(player);
    // Rows of earlier rounds no longer affect any offer. Dropping them here keeps the table down
    // to the player's present round.
    player.db().run("DELETE FROM hero_task_done WHERE player = ? AND round <> ?", player.id(), round);
    player.db().run("INSERT INTO hero_task_done VALUES (?, ?, ?, ?)", player.id(), round, idOf(cityState),
                    id.number());
    beginTask(player, player.config()[id], cityState);
}

// Deleting the row of the acceptance puts the task back on the board, as offerAt no longer strikes
// it off. The answer therefore shows the board after the deletion.
void giveUp(Player& player, const Json&)
{
    const Task task = ownTask(player);
    endTask(player);
    player.db().run("DELETE FROM hero_task_done WHERE player = ? AND state = ? AND task = ?", player.id(),
                    idOf(task.cityState), task.row->id.number());
    player.send(MsgCode::SERVANT_GIVEUP_TASK, describeBoard(player, task.cityState));
}

// The reward is handed out only at the city-state that gave the task and only once all aims are
// met. Both are checked before endTask removes it.
void claim(Player& player, const Json& content)
{
    const Task task = ownTask(player);
    if (task.cityState != cityStateNamed(player, content))
        throw Refusal{"NOT_CITY_STATE_PVE_TASK"};
    if (!task.isDone())
        throw Refusal{"TASK_NOT_FINISH"};
    endTask(player);
    // The quality goes along as the subject of the deed, here as in runOut.
    did(player, COMPLETED, 1, task.row->quality);
    give(player, task.row->rewards, Process::WonByHeroes);
    player.send(MsgCode::SERVANT_GETREWARDS_TASK,
                describeBoard(player, task.cityState).member("rewards", asPairs(task.row->rewards)));
}

// What has been earned isn't lost.
void runOut(Player& player, std::int64_t)
{
    // The timer is set with the task and stopped with it, so a task is expected here. The copy is
    // needed below, after endTask has removed the rows.
    const Task task = ownTask(player);
    endTask(player);
    if (task.isDone()) {
        did(player, COMPLETED, 1, task.row->quality);
        mail(player, DONE_BUT_UNCLAIMED, task.row->rewards, {concat(task.row->id.number())});
    } else {
        mail(player, RUN_OUT, {}, {concat(task.place.x), concat(task.place.y)});
    }
    // The rows are gone by now, so this sends the bare code and the client drops the task.
    tellTask(player);
}

// --- Exploring ---

std::int64_t priceOfARound(const Player& player, const March& troop)
{
    // The troop must stand at the very place of the task, and a finished task takes no more
    // rounds. drawEvent depends on the latter, since it needs an aim that is still lacking.
    const std::optional<Task> task = taskOf(player);
    if (!task || task->place != troop.target || task->isDone())
        throw Refusal{"NOT_CITY_STATE_PVE_TASK"};
    return energyForARound(player.config());
}

void beginRound(const Player& player, March& troop)
{
    // Sets one round only. endRound decides whether another follows.
    work(player, troop, EXPLORES,
         std::chrono::seconds(std::int64_t(constant(player.config(), ConstKey::CK_PVE_EXPLORE_TIME))));
}

// Draws only among events whose condition is still lacking, so each round that succeeds brings the
// task forward. At least one event must fit, as the chosen pointer is dereferenced.
const PveEventRow& drawEvent(const Player& player, const Task& task)
{
    std::vector<const PveEventRow*> useful;
    for (const PveEventRow& event : player.config().all<PveEventRow>())
        if (task.lacks(event.condition))
            useful.push_back(&event);
    return *player.world().anyOf(useful);
}

bool winsFight(const Player& player, const March& troop, const Task& task)
{
    // In whole per cent: a power of 300 against a suggested 400 gives 75, and 50 against 400 gives
    // 12, which is raised to LEAST_CHANCE. From the suggested power on, the fight is won. The max
    // keeps a suggested 0 from dividing.
    const std::int64_t chance =
        100 * war::powerOf(player.world(), troop) / std::max<std::int64_t>(1, task.row->sugForce);
    return player.world().random(100) < std::max<std::int64_t>(chance, LEAST_CHANCE);
}

ItemAmounts drawLoot(const Player& player, const Task& task)
{
    const std::vector<ItemId>& items = player.config()[task.row->buildId].lootInfo;
    // A place without loot leaves the heroes empty-handed, though the round still counts.
    if (items.empty())
        return {};
    return {{player.world().anyOf(items), 1}};
}

// Settles a round and then either starts the next by itself or lets the troop stand by. The lord
// gives no order between rounds.
void endRound(Player& player, March& troop)
{
    Task task = ownTask(player);
    const PveEventRow& event = drawEvent(player, task);
    // Only a fight can fail; any other event succeeds without a roll.
    const bool succeeds = event.type != PveEventRow::FIGHT || winsFight(player, troop, task);
    const ItemAmounts loot = succeeds ? drawLoot(player, task) : ItemAmounts();
    troop.stamina = 0;
    ++task.rounds;
    // Adds 1 or 0. Even a failure creates the entry, so the client then sees the condition with a
    // count of 0.
    task.reached[event.condition] += succeeds;
    // Has to come before tellTask, which reads the task from the database and not from this copy.
    keep(player, task);
    giveLoot(player, EXPLORES, loot);
    player.send(MsgCode::SERVANT_PVE_EXPLORE_ACTION, JsonWriter()
                                                         .member("type", event.type)
                                                         .member("isSu", succeeds)
                                                         .member("eventId", event.id)
                                                         .member("rewards", asPairs(loot)));
    tellTask(player);
    // The energy is checked here so that a lord who runs short gets a notice instead of a refused
    // order.
    if (!task.isDone() && owned(player, ENERGY) >= energyForARound(player.config()))
        return setToWork(player, troop, EXPLORES);
    // The notice points to where the lord is needed next: the city-state to claim the reward, or
    // the place to go on exploring.
    const Tile next = task.isDone() ? task.cityState : task.place;
    notify(player, task.isDone() ? GOALS_MET : OUT_OF_ENERGY, {concat(next.x, ':', next.y)});
    standBy(player, troop);
}

// The loot stays readable after the troop has stopped, until beginTask forgets it.
void tellLoot(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const auto& [item, count] : lootOf(player, EXPLORES))
        list.push_back(JsonWriter().member("id", item).member("num", count));
    player.send(MsgCode::SERVANT_PVE_EXPLORE_REWARDS, JsonWriter().member("list", list));
}

void setUpTask(Player& player, Words& words)
{
    // The first of the nearest city-states by march distance from the lord's home. The result is
    // dereferenced at once, so the configuration must hold at least one.
    const UnionCityRow& nearest = *std::ranges::min_element(
        player.config().all<UnionCityRow>(), {}, [home = homeOf(player)](const UnionCityRow& state) {
            return getMarchDis(home, {state.x, state.y});
        });
    // Goes past the board: the task needn't be on offer there, and no acceptance is recorded.
    beginTask(player, words.row<HeroTaskRow>(player.config()), {nearest.x, nearest.y});
}

// The tables are written by position, so their columns must keep the order used in keep, refresh
// and accept. hero_board has one row for each player, hero_task_done one for each accepted task.
const Feature feature({
    .name = "hero tasks",
    .tables = {"CREATE TABLE hero_task (player INTEGER PRIMARY KEY, task INTEGER, cx INTEGER, cy INTEGER,"
               " x INTEGER, y INTEGER, ends INTEGER, rounds INTEGER)",
               "CREATE TABLE hero_task_aim (player INTEGER, aim INTEGER, reached INTEGER,"
               " PRIMARY KEY (player, aim)) WITHOUT ROWID",
               "CREATE TABLE hero_board (player INTEGER PRIMARY KEY, day INTEGER, refreshes INTEGER)",
               "CREATE TABLE hero_task_done (player INTEGER, round TEXT, state INTEGER, task INTEGER)",
               "CREATE INDEX hero_task_done_player ON hero_task_done (player)"},
    .requests = {{MsgCode::SERVANT_TASK_LIST, showBoard},
                 {MsgCode::SERVANT_REFLASH_TASK, refresh},
                 {MsgCode::SERVANT_GET_TASK, accept},
                 {MsgCode::SERVANT_GIVEUP_TASK, giveUp},
                 {MsgCode::SERVANT_GETREWARDS_TASK, claim},
                 {MsgCode::SERVANT_UPDATE_TASK, [](Player& player, const Json&) { tellTask(player); }},
                 {MsgCode::PVE_EXPROLE_SHOP, [](Player& player, const Json&) { stopExploring(player); }},
                 {MsgCode::SERVANT_PVE_EXPLORE_REWARDS, tellLoot}},
    .timers = {{TIMER, runOut}},
    .hooks = {TroopWork{EXPLORES, priceOfARound, beginRound},
              troopKind(EXPLORES, war::MarchKind::Staying, endRound),
              Setup{"hero-task", "ID", "accepts that task at the nearest city-state", setUpTask}},
});

} // namespace
} // namespace realm::heroes
