// The runs, the windows' requests, and what happens when a run begins or ends.
#include "realm/activities/calendar.hpp"

#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/housekeeping.hpp"
#include "realm/neighbours.hpp"
#include "realm/presence.hpp"
#include "realm/save.hpp"
#include "realm/setups.hpp"

#include <algorithm>

namespace realm::calendar {
namespace {

constexpr Millis ENDLESS = 100 * 365 * 24h;
constexpr std::string_view LORDS_TURN = "calendar", REALMS_TURN = "realmCalendar";
constexpr std::int64_t THE_REALM = 0; // in place of a lord
constexpr int OPENS_AT_CENTRE = 3;

// Clients mark these anew in every run, or while something waits. All others are new until first seen, as
// long as nothing is reported of them.
constexpr ActivityId REPORTED[]{
    ACTIVITY_ID_TURNPLATE,      ACTIVITY_ID_FRESHMEAT,     ACTIVITY_ID_PLUNDER,
    ACTIVITY_ID_ALLIANCEATTACK, ACTIVITY_ID_LINGZHUXUANJU, ACTIVITY_ID_BOSS,
    ACTIVITY_ID_DAILY_HAPPY,    ACTIVITY_ID_DIAMOND_BONUS, ACTIVITY_ID_RECHARGE_REWARD,
    ACTIVITY_ID_SPEND_REWARD,   ACTIVITY_ID_RECHARGE_RANK, ACTIVITY_ID_ARCHAEOLOGY_BONUS,
    ACTIVITY_ID_DAILY_RECHARGE, ACTIVITY_ID_FORTFIGHT,     ACTIVITY_ID_NEWFRESHMEAT,
    ACTIVITY_ID_CROSSSERVER,    ACTIVITY_ID_TIMELIMIT};

// --- Runs ---

Millis firstBeginning(const CalendarRow& row, Millis founded)
{
    return dayOf(founded) * 24h + row.first;
}

Run runAt(const CalendarRow& row, Millis founded, std::int64_t number, Millis now)
{
    Run run{.id = row.id, .number = number, .begins = firstBeginning(row, founded) + number * row.period};
    run.ends = run.phaseEnds = run.begins + (row.length > 0ms ? row.length : ENDLESS);
    run.state = now < run.begins ? ACTIVITY_OPEN_STATE_WILL_OPEN
                : now < run.ends ? ACTIVITY_OPEN_STATE_OPENING
                                 : ACTIVITY_OPEN_STATE_ENDED;
    run.listed = now >= run.begins - row.announced && now < run.ends + row.lingers;
    Millis edge = run.begins;
    for (const Millis length : row.phases) {
        edge += length;
        if (now < edge) {
            run.phaseEnds = edge;
            break;
        }
        ++run.phase;
    }
    return run;
}

Millis foundedFor(const CalendarRow& row, const Player& player)
{
    if (!row.fromLord)
        return player.world().foundedAt();
    return Millis(player.db().integer("SELECT created FROM lord WHERE id = ?", player.id()));
}

const CalendarRow* rowOf(const Config& config, ActivityId id)
{
    return config.all<CalendarRow>().find(id);
}

bool offers(const Player& player, const Activity& activity, const Run& run)
{
    return run.listed && (!activity.isOffered || activity.isOffered(player, run));
}

// When anything about it changes next.
Millis nextTurn(const CalendarRow& row, const Run& run, Millis now)
{
    for (const Millis turn : {run.begins - row.announced, run.begins, run.phaseEnds, run.ends + row.lingers})
        if (turn > now)
            return turn;
    return now + ENDLESS;
}

// --- Requests ---

std::pair<const Activity&, Run> listedActivity(const Player& player, std::int64_t id)
{
    const Activity* const activity = findHook<Activity>(id);
    const Run run = runOf(player, ActivityId(id));
    if (!activity || !offers(player, *activity, run))
        throw Refusal{"ACTIVITY_OVER"};
    return {*activity, run};
}

void showList(Player& player, const Json& content)
{
    const std::int64_t group = content["gp"].toInt();
    std::vector<JsonWriter> list;
    for (const Run& run : listedIn(player, ActivityGroup(group)))
        list.push_back(JsonWriter().member("id", run.id).member("gp", group));
    player.send(MsgCode::ACTIVITY_LIST, JsonWriter().member("list", list));
}

void showDetail(Player& player, const Json& content)
{
    const auto [activity, run] = listedActivity(player, content["id"].toInt());
    JsonWriter detail = JsonWriter().member("activityId", activity.id);
    if (activity.describe)
        activity.describe(player, run, detail);
    player.send(MsgCode::ACTIVITY_INIT_VIEW, detail);
    player.db().run("INSERT OR REPLACE INTO activity_page VALUES (?, ?)", player.id(), activity.id.number());
}

void claim(Player& player, const Json& content)
{
    if (!takesPart(player))
        throw Refusal{"PROCESS_NOT_OPEN"};
    const auto [activity, run] = listedActivity(player, content["activityId"].toInt());
    if (run.state == ACTIVITY_OPEN_STATE_ENDED)
        throw Refusal{"ACTIVITY_OVER"};
    if (!run.isOpen() || !activity.claim)
        throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
    JsonWriter reply = JsonWriter().member("activityId", activity.id);
    const ItemAmounts given = activity.claim(player, run, content, reply);
    player.send(MsgCode::ACTIVITY_UPDATE_DETAIL, reply);
    tellReward(player, activity.id, given);
}

// --- Buttons and markers ---

template<ActivityGroup GROUP>
bool hasWindow(const Player& player)
{
    return takesPart(player) && !listedIn(player, GROUP).empty();
}

// The window for new lords goes with the last activity that counts from their own first day.
bool isNewHere(const Player& player)
{
    const std::vector<Run> runs = listedIn(player, ActivityGroup::Opening);
    return takesPart(player) && std::ranges::any_of(runs, [&player](const Run& run) {
               return rowOf(player.config(), run.id)->fromLord;
           });
}

void writeTips(const Player& player, JsonWriter& tips)
{
    const bool isOpen = takesPart(player);
    std::vector<JsonWriter> list;
    for (const ActivityId id : REPORTED) {
        const Activity* const activity = findHook<Activity>(id.number());
        const Run run = runOf(player, id);
        if (!isOpen || !activity || !offers(player, *activity, run))
            continue;
        const bool waits = run.isOpen() && activity->waits && activity->waits(player, run);
        list.push_back(JsonWriter()
                           .member("id", id)
                           .member("startTime", run.isOpen() ? run.begins.count() : 0)
                           .member("state", int(waits))
                           .member("point", activity->point ? activity->point(player, run) : 0));
    }
    tips.member("activityState", list);
}

// --- Beginnings and ends ---

struct Turn
{
    std::optional<std::int64_t> ended; // the number of a run that was open at the last look
    bool begun = false;
};

Turn takeTurn(Database& db, std::int64_t lord, const Run& run)
{
    std::optional<std::int64_t> last;
    for (const DbRow& row : db.query("SELECT run FROM activity_under_way WHERE player = ? AND activity = ?",
                                     lord, run.id.number()))
        last = row.integer(0);
    if (run.isOpen() ? last == run.number : !last)
        return {};
    db.run("DELETE FROM activity_under_way WHERE player = ? AND activity = ?", lord, run.id.number());
    if (run.isOpen())
        db.run("INSERT INTO activity_under_way VALUES (?, ?, ?)", lord, run.id.number(), run.number);
    return {last, run.isOpen()};
}

void turnTo(Player& player, const Activity& activity, const Run& run)
{
    const Turn turn = takeTurn(player.db(), player.id(), run);
    if (turn.ended && activity.ends)
        activity.ends(player, runNumbered(player, activity.id, *turn.ended));
    if (turn.begun && activity.begins)
        activity.begins(player, run);
}

// Days turn too: many activities have something new at midnight.
void turnLord(Player& player)
{
    Millis next = (dayOf(player.now()) + 1) * 24h;
    for (const Activity& activity : hooks<Activity>()) {
        const CalendarRow* const row = rowOf(player.config(), activity.id);
        if (!row)
            continue;
        const Run run = runOf(player, activity.id);
        next = std::min(next, nextTurn(*row, run, player.now()));
        if (activity.begins || activity.ends)
            turnTo(player, activity, run);
    }
    player.setTimer(LORDS_TURN, 0, next);
}

// Who is away catches up at his next entry.
void turnIfSignedIn(Player& player, std::int64_t)
{
    if (!isSignedIn(player))
        return;
    turnLord(player);
    player.changed();
}

// What his builders, soldiers and marches do while he is away counts, too. Only announcements wait for him.
void turnIfAway(const Player& player, const Deed&)
{
    if (isNeighbour(player) || isSignedIn(player))
        return;
    Player away = player;
    for (const Activity& activity : hooks<Activity>())
        if (activity.ends && !activity.begins)
            turnTo(away, activity, runOf(player, activity.id));
}

void turnRealm(World& world, std::int64_t id)
{
    const Activity* const activity = findHook<Activity>(id);
    const CalendarRow* const row = rowOf(world.config(), ActivityId(id));
    if (!activity || !row)
        return;
    const Run run = runOf(world, row->id);
    const Turn turn = takeTurn(world.db(), THE_REALM, run);
    if (turn.ended && activity->closes)
        activity->closes(world, runAt(*row, world.foundedAt(), *turn.ended, world.now()));
    if (turn.begun && activity->opens)
        activity->opens(world, run);
    world.setTimer(REALMS_TURN, id, nextTurn(*row, run, world.now()));
}

void startTurning(World& world)
{
    for (const Activity& activity : hooks<Activity>())
        if (activity.opens || activity.closes)
            world.setTimer(REALMS_TURN, activity.id.number(), world.now());
}

// --- Set-up ---

void skipToRun(Player& player, Words& words)
{
    const CalendarRow& row = words.row<CalendarRow>(player.config());
    const bool next = !words.atEnd();
    if (next && words.word() != "next")
        throw SetupMistake{"only \"next\" may follow"};
    Run run = runOf(player, row.id);
    if (run.state == ACTIVITY_OPEN_STATE_ENDED || (next && run.isOpen())) {
        if (row.period == 0ms)
            throw SetupMistake{"it doesn't come again"};
        run = runNumbered(player, row.id, run.number + 1);
    }
    openButton(player, OpenButtonID_Activity);
    skipTime(player.world(), run.begins - player.now());
}

void skipToEnd(Player& player, Words& words)
{
    const CalendarRow& row = words.row<CalendarRow>(player.config());
    const Run run = runOf(player, row.id);
    if (!run.isOpen() || row.length == 0ms)
        throw SetupMistake{"it has no run that could end"};
    skipTime(player.world(), run.left(player.now()));
}

const Feature feature({
    .name = "calendar",
    .tables = {"CREATE TABLE activity_under_way (player INTEGER, activity INTEGER, run INTEGER,"
               " PRIMARY KEY (player, activity)) WITHOUT ROWID"},
    .requests = {{MsgCode::ACTIVITY_LIST, showList},
                 {MsgCode::ACTIVITY_INIT_VIEW, showDetail},
                 {MsgCode::ACTIVITY_UPDATE_DETAIL, claim}},
    .timers = {{LORDS_TURN, turnIfSignedIn}},
    .realmTimers = {{REALMS_TURN, turnRealm}},
    .hooks = {Opens{OpenButtonID_Activity, takesPart},
              Opens{OpenButtonID_NewDouble11Activity, hasWindow<ActivityGroup::Festival>},
              Opens{OpenButtonID_Pve, hasWindow<ActivityGroup::Pve>},
              Opens{OpenButtonID_OpenActivity, isNewHere}, TipState{writeTips}, Hears{turnIfAway},
              Setup{"open", "ID [next]", "skips to a run of that activity, unless one is open", skipToRun},
              Setup{"close", "ID", "skips to the end of that activity's run", skipToEnd},
              PassingTable{"activity_page (lord INTEGER PRIMARY KEY, activity INTEGER)"}},
    .open = startTurning,
    .tell = turnLord,
    .comesFirst = -2, // what a run's end sends follows the lists that it changes
});

} // namespace

Run runOf(const CalendarRow& row, Millis founded, Millis now)
{
    const Millis sinceFirstEnd = now - firstBeginning(row, founded) - row.length - row.lingers;
    const std::int64_t number = row.period > 0ms && sinceFirstEnd >= 0ms ? sinceFirstEnd / row.period + 1 : 0;
    return runAt(row, founded, number, now);
}

Run runOf(const Player& player, ActivityId id)
{
    const CalendarRow* const row = rowOf(player.config(), id);
    return row ? runOf(*row, foundedFor(*row, player), player.now()) : Run{.id = id};
}

Run runOf(const World& world, ActivityId id)
{
    return runOf(world, id, world.now());
}

Run runOf(const World& world, ActivityId id, Millis at)
{
    const CalendarRow* const row = rowOf(world.config(), id);
    return row ? runOf(*row, world.foundedAt(), at) : Run{.id = id};
}

std::int64_t oldestRun(const World& world, ActivityId id)
{
    return runOf(world, id, world.now() - REMEMBERED_FOR).number;
}

Run openRunOf(const Player& player, ActivityId id)
{
    const Run run = runOf(player, id);
    if (!run.isOpen())
        throw Refusal{"ACTIVITY_OVER"};
    return run;
}

Run runNumbered(const Player& player, ActivityId id, std::int64_t number)
{
    const CalendarRow* const row = rowOf(player.config(), id);
    return row ? runAt(*row, foundedFor(*row, player), number, player.now()) : Run{.id = id};
}

bool isListed(const Player& player, ActivityId id)
{
    const Activity* const activity = findHook<Activity>(id.number());
    return activity && offers(player, *activity, runOf(player, id));
}

ActivityId lastPageOf(const Player& player)
{
    return ActivityId(player.db().integer("SELECT activity FROM activity_page WHERE lord = ?", player.id()));
}

bool takesPart(const Player& player)
{
    return !isNeighbour(player) &&
           (hasEarned(player, OpenButtonID_Activity) || centreLevel(player) >= OPENS_AT_CENTRE);
}

std::vector<Run> listedIn(const Player& player, ActivityGroup group)
{
    std::vector<Run> runs;
    for (const CalendarRow& row : player.config().all<CalendarRow>())
        if (std::ranges::count(row.groups, group) > 0 && isListed(player, row.id))
            runs.push_back(runOf(player, row.id));
    return runs;
}

void describeRun(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("open", int(run.state))
        .member("endTime", run.state == ACTIVITY_OPEN_STATE_ENDED ? 0 : run.left(player.now()).count());
}

void tellUpdate(const Player& player, ActivityId id, JsonWriter update)
{
    player.send(MsgCode::ACTIVITY_UPDATE_DETAIL, update.member("activityId", id));
}

void tellReward(const Player& player, ActivityId id, const ItemAmounts& items)
{
    if (!items.empty())
        player.send(MsgCode::ACTIVITY_FINISH_REWARD,
                    JsonWriter().member("activityId", id).member("items", asPairs(items)));
}

} // namespace realm::calendar
