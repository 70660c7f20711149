#include "realm/city/work.hpp"

#include "net/codes.hpp"
#include "realm/city/builders.hpp"
#include "realm/goods.hpp"

#include <stdexcept>

namespace realm {
namespace {

constexpr std::string_view TIMER = "work";
constexpr Millis CLOCKS_DIFFER = 1s; // between a client and the realm, when work is short enough to be free

void keep(const Player& player, const Work& work)
{
    player.db().run("INSERT OR REPLACE INTO work VALUES (?, ?, ?, ?, ?, ?, ?)", player.id(),
                    work.plot.number(), int(work.kind), work.subject, work.ends.count(), work.whole.count(),
                    work.halted.value_or(0ms).count());
    if (work.halted)
        player.stopTimer(TIMER, work.plot.number());
    else
        player.setTimer(TIMER, work.plot.number(), work.ends);
}

const WorkRules& rulesOf(WorkKind kind)
{
    const WorkRules* rules = findHook<WorkRules>(int(kind));
    if (!rules)
        throw std::logic_error(concat("no feature has rules for work of kind ", int(kind)));
    return *rules;
}

void end(Player& player, const Work& work, void (*then)(Player&, const Work&))
{
    player.db().run("DELETE FROM work WHERE player = ? AND plot = ?", player.id(), work.plot.number());
    player.stopTimer(TIMER, work.plot.number());
    then(player, work);
}

// In the three requests, work that has just ended by itself leaves nothing to do, and costs nothing.

void finishForDiamonds(Player& player, const Json& content)
{
    const auto work = workAt(player, PlotId(content["bid"].toInt()));
    if (!work)
        return;
    payDiamonds(player,
                getImmeCost(player.config(), work->kind, work->left(player.now()), propertiesOf(player)));
    end(player, *work, rulesOf(work->kind).finish);
}

void finishFree(Player& player, const Json& content)
{
    const auto work = workAt(player, PlotId(content["bid"].toInt()));
    if (!work)
        return;
    const bool isFree = work->kind == WorkKind::Building &&
                        work->left(player.now()) <= freeTime(propertiesOf(player)) + CLOCKS_DIFFER;
    if (!isFree)
        throw Refusal{"BUILD_LINE_BUYSY"};
    end(player, *work, rulesOf(work->kind).finish);
}

void callOff(Player& player, const Json& content)
{
    const auto work = workAt(player, PlotId(content["bid"].toInt()));
    if (!work)
        return player.send(MsgCode::CITY_BUILDING_CANCEL); // of no plot
    player.send(MsgCode::CITY_BUILDING_CANCEL, JsonWriter().member("bid", work->plot.number()));
    end(player, *work, rulesOf(work->kind).callOff);
}

// Clients assume the usual time only while they are told none: research and the like must add to it.
void grantFreeTime(Player&, Properties& properties)
{
    properties[std::string(PROPERTYVALUE_FREETIME)] += double(freeTime({}).count());
}

const Feature feature({
    .name = "work",
    .tables = {"CREATE TABLE IF NOT EXISTS work (player INTEGER, plot INTEGER, kind INTEGER, subject INTEGER,"
               " ends INTEGER, PRIMARY KEY (player, plot)) WITHOUT ROWID",
               "ALTER TABLE work ADD COLUMN whole INTEGER DEFAULT 0",
               "ALTER TABLE work ADD COLUMN halted INTEGER DEFAULT 0"},
    .requests = {{MsgCode::CITY_QUICK_GEM, finishForDiamonds},
                 {MsgCode::CITY_QUICK_FREE, finishFree},
                 {MsgCode::CITY_BUILDING_CANCEL, callOff}},
    .timers = {{TIMER, [](Player& player, std::int64_t plot) { finishWork(player, PlotId(plot)); }}},
    .grant = grantFreeTime,
});

Work fromRow(const DbRow& row)
{
    return {.plot = PlotId(row.integer(0)),
            .kind = WorkKind(row.integer(1)),
            .subject = row.integer(2),
            .ends = Millis(row.integer(3)),
            .whole = Millis(row.integer(4)),
            .halted = row.integer(5) > 0 ? std::optional(Millis(row.integer(5))) : std::nullopt};
}

} // namespace

std::vector<Work> workOf(const Player& player)
{
    std::vector<Work> list;
    for (const DbRow& row : player.db().query(
             "SELECT plot, kind, subject, ends, whole, halted FROM work WHERE player = ?", player.id()))
        list.push_back(fromRow(row));
    return list;
}

std::optional<Work> workAt(const Player& player, PlotId plot)
{
    DbRows rows = player.db().query(
        "SELECT plot, kind, subject, ends, whole, halted FROM work WHERE player = ? AND plot = ?",
        player.id(), plot.number());
    return rows.first() ? std::optional(fromRow(*rows.first())) : std::nullopt;
}

void beginWork(const Player& player, Work work)
{
    if (workAt(player, work.plot))
        throw Refusal{"BUILDING_PRODUCTION_BUSY"};
    if (work.kind != WorkKind::Building && buildingAt(player, work.plot).staff().tooFew())
        throw Refusal{"WORKER_NOT_ENOUGH"};
    work.whole = std::max(work.whole, work.left(player.now()));
    keep(player, work);
}

void shorten(Player& player, Work work, Millis time)
{
    if (time >= work.left(player.now()))
        return finishWork(player, work.plot);
    work.ends -= time;
    keep(player, work);
    player.send(MsgCode::CITY_BUILDING_FARMERCHANGE,
                JsonWriter().member("list", std::vector{describeTimes(player, work)}));
    if (work.kind == WorkKind::Building)
        tellQueues(player); // builders in overtime leave with their job
}

Work retime(const Player& player, Work work, const Staff& before, int count)
{
    const Millis now = player.now();
    work.ends = now + before.retimed(work.left(now), count);
    work.whole = before.retimed(work.whole, count);
    work.halted = before.with(count).tooFew() ? std::optional(now) : std::nullopt;
    keep(player, work);
    return work;
}

JsonWriter describeTimes(const Player& player, const Work& work)
{
    const bool builds = work.kind == WorkKind::Building;
    JsonWriter entry;
    entry.member("index", work.plot)
        .member("build", int(builds))
        .member("farmer", builds ? buildersAt(player, work.plot) : buildingAt(player, work.plot).workers);
    if (const auto describe = rulesOf(work.kind).describe)
        describe(player, work, entry);
    else
        entry.member("countdown", work.left(player.now()).count()).member("time", work.whole.count());
    return entry;
}

void finishWork(Player& player, PlotId plot)
{
    if (const auto work = workAt(player, plot))
        end(player, *work, rulesOf(work->kind).finish);
}

} // namespace realm
