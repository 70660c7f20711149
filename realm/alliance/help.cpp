// Calls for help. Each member can answer one once, which takes some time off the work that it is for. The
// neighbours play no city, so their calls stand for no work and end with time.
#include "data/config/currencies.hpp"
#include "data/player/alliance.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "rules/ocean.hpp"

namespace realm::alliance {
namespace {

// Keeps the open calls for help and lets fellow members answer them. A call is a row for one lord
// and plot, an answer a row for one helper, and the number of helps is counted from the answers. A
// request raises a call, help() answers those that callsSeenBy gives, and endCall clears both
// tables when the work is gone, the lord leaves or a timer runs out. Neighbours use the same
// functions, set going by deeds, turns and timers. After an answer or an end, the present members
// are sent their lists anew.
constexpr std::string_view CALL_ENDS = "call for help ends", NEXT_HELPER = "next neighbour helps";
constexpr Millis LEAST_SAVED = 1min;
constexpr int HELPS_FOR_WHOLE = 100; // each saves that part of the work
constexpr int LEAST_HELPS = 5;       // that a call can get; one more for two levels of the town centre
constexpr int HELPS_A_DAY = 50;
constexpr std::int64_t CONTRIBUTION_A_HELP = 5, EXP_A_HELP = 5;
constexpr Millis NEIGHBOURS_WORK = 2h, BETWEEN_HELPERS = 6s;

struct Call
{
    std::int64_t lord = 0;
    PlotId plot;
    BuildingId building;
    FamilyHelpData::Kind kind{};
    int most = 0;
    int helps = 0;
};

int helpsToday(const Player& member)
{
    return int(tally(member, "unionHelp", ANY_SUBJECT, today(member)));
}

// Of the lord's alliance: his own, and those that he can still answer.
std::vector<Call> callsSeenBy(const Player& member)
{
    // The helps are counted in the query, while `most` was fixed when the call was raised. His own
    // call stays in the list when it is full; that of another lord drops out once helps reaches
    // most or he has a row in help_given.
    std::vector<Call> calls;
    for (const DbRow& row : member.db().query(
             "SELECT lord, plot, building, kind, most, (SELECT count(*) FROM help_given g"
             " WHERE g.lord = c.lord AND g.plot = c.plot) AS helps FROM help_call c WHERE alliance = ?"
             " AND (lord = ? OR (helps < most AND NOT EXISTS (SELECT 1 FROM help_given g"
             " WHERE g.lord = c.lord AND g.plot = c.plot AND helper = ?)))",
             idOf(member), member.id(), member.id()))
        calls.push_back({.lord = row.integer(0),
                         .plot = PlotId(row.integer(1)),
                         .building = BuildingId(row.integer(2)),
                         .kind = FamilyHelpData::Kind(row.integer(3)),
                         .most = int(row.integer(4)),
                         .helps = int(row.integer(5))});
    return calls;
}

std::vector<PlotId> plotsCalledFor(const Player& player)
{
    std::vector<PlotId> plots;
    for (const DbRow& row : player.db().query("SELECT plot FROM help_call WHERE lord = ?", player.id()))
        plots.emplace_back(row.integer(0));
    return plots;
}

// --- Telling ---

void tellCalls(const Player& member)
{
    std::vector<JsonWriter> others, own;
    for (const Call& call : callsSeenBy(member))
        (call.lord == member.id() ? own : others)
            .push_back(JsonWriter()
                           .member("uid", call.plot)
                           .member("defId", call.building)
                           .member("roleUid", call.lord)
                           .member("name", nameOf({member.world(), call.lord}))
                           .member("type", int(call.kind))
                           .member("helpNumber", call.helps)
                           .member("countHelpNumber", call.most));
    member.send(MsgCode::FAMILY_HELP_LIST, JsonWriter().member("help", others).member("behelp", own));
}

void tellAll(World& world, std::int64_t id)
{
    for (const Player& member : presentMembers(world, id))
        tellCalls(member);
}

void tell(Player& player)
{
    // Outside an alliance nothing is sent, not even empty lists.
    if (idOf(player) == 0)
        return;
    std::vector<JsonWriter> list;
    for (const PlotId plot : plotsCalledFor(player))
        list.push_back(JsonWriter().member("bulidUid", plot));
    player.send(MsgCode::BULID_ID_LIST, JsonWriter().member("list", list));
    tellCalls(player);
}

void describeHelper(const Player& member, JsonWriter& record)
{
    record.member("helpNumber", helpsToday(member)).member("maxHelp", HELPS_A_DAY);
}

// --- Calling ---

void raiseCall(const Player& asker, PlotId plot, BuildingId building, FamilyHelpData::Kind kind)
{
    const std::int64_t id = require(asker).id;
    // This turns a second call from the same plot into a refusal, where the INSERT would fail on
    // the primary key.
    if (std::ranges::count(plotsCalledFor(asker), plot) > 0)
        throw Refusal{"FAMILY_HELP_ASKED"};
    // The limit does not grow with the town centre afterwards. At level 7 it is 5 + 7 / 2 = 8, as
    // the division drops the half.
    asker.db().run("INSERT INTO help_call VALUES (?, ?, ?, ?, ?, ?)", asker.id(), plot.number(), id,
                   building.number(), int(kind), LEAST_HELPS + centreLevel(asker) / 2);
    sendToMembers(asker.world(), id, MsgCode::FAMILY_HELP_CREATE, {}, asker.id());
}

void askForHelp(Player& player, const Json& content)
{
    const PlotId plot(content["index"].toInt());
    const std::optional<Work> work = workAt(player, plot);
    // Training, traps and ships are work too, but get the same refusal as a plot where nothing is
    // going on.
    if (!work || work->kind == WorkKind::Training || work->kind == WorkKind::Traps ||
        work->kind == SHIP_BUILDING)
        throw Refusal{"FAMILY_HELP_NO_WORK"};
    using enum FamilyHelpData::Kind;
    // For building work the subject is the building's id, and the plot may still be empty: whether
    // a building is found there decides between Upgrade and Construction. For other work the id
    // comes from the building on the plot.
    if (work->kind == WorkKind::Building)
        raiseCall(player, plot, BuildingId(work->subject),
                  findBuildingAt(player, plot) ? Upgrade : Construction);
    else
        raiseCall(player, plot, buildingAt(player, plot).row->id,
                  work->kind == WorkKind::Research ? Research : Healing);
    // The habit "help" answers this deed with sendHelper. Neighbours call through raiseCall
    // directly, so their calls do not record it.
    did(player, "askHelp");
    player.send(MsgCode::FAMILY_HELP);
}

// The caller names the alliance, as the hook for a leaver is given it and need not rely on idOf.
// Both tables must be cleared together: answers left behind would count towards the next call from
// this plot and hide it from those who gave them.
void endCall(const Player& asker, PlotId plot, std::int64_t id)
{
    asker.db().run("DELETE FROM help_call WHERE lord = ? AND plot = ?", asker.id(), plot.number());
    asker.db().run("DELETE FROM help_given WHERE lord = ? AND plot = ?", asker.id(), plot.number());
    // Only letNeighboursCall sets this timer. Left running, it could end a later call from the
    // same plot.
    asker.stopTimer(CALL_ENDS, plot.number());
    tellAll(asker.world(), id);
}

void endCallsWithoutWork(Player& player)
{
    // The list is a copy, so endCall may delete rows inside the loop. Neighbours are left out
    // because no work ever stands behind their calls, which would all be ended here.
    for (const PlotId plot : plotsCalledFor(player))
        if (!workAt(player, plot) && !isNeighbour(player))
            endCall(player, plot, idOf(player));
}

void endCallsOfLeaver(const Player& player, std::int64_t id)
{
    for (const PlotId plot : plotsCalledFor(player))
        endCall(player, plot, id);
}

// --- Answering ---

void answer(const Player& helper, const Call& call)
{
    Player asker(helper.world(), call.lord);
    // This row is what callsSeenBy counts, and what hides the call from this helper from now on.
    helper.db().run("INSERT INTO help_given VALUES (?, ?, ?)", call.lord, call.plot.number(), helper.id());
    asker.send(
        MsgCode::FAMILY_HELP_HINT,
        JsonWriter().member("ptype", int(call.kind)).member("name", nameOf(helper)).member("bid", call.plot));
    // Without work, as for a neighbour's call, the answer only counts. Work of 10 h is shortened
    // by 10 h / 100 = 6 min; for 30 min the hundredth is 18 s, so LEAST_SAVED raises it to 1 min.
    if (const std::optional<Work> work = workAt(asker, call.plot))
        shorten(asker, *work, std::max(LEAST_SAVED, work->whole / HELPS_FOR_WHOLE));
    asker.changed();
}

// As many as he has helps left. A call that has ended meanwhile is no reason to refuse.
void help(const Player& helper, const std::function<bool(const Call&)>& isMeant)
{
    const std::int64_t id = require(helper).id;
    const int left = HELPS_A_DAY - helpsToday(helper);
    if (left <= 0)
        throw Refusal{"FAMILY_HELP_NOT_TIMES"};
    std::vector<JsonWriter> helped;
    // The calls are read once, before the first answer. With 48 helps given today left is 2, so a
    // third call that matches is passed over without a refusal.
    for (const Call& call : callsSeenBy(helper))
        if (call.lord != helper.id() && isMeant(call) && std::ssize(helped) < left) {
            answer(helper, call);
            helped.push_back(JsonWriter()
                                 .member("bid", call.plot)
                                 .member("defId", call.building)
                                 .member("roleUid", call.lord));
        }
    if (const std::int64_t count = std::ssize(helped); count > 0) {
        // helpsToday reads this deed, so the daily limit depends on it. Three answers bring the
        // helper 3 * 5 = 15 contribution and the alliance 15 experience.
        did(helper, "unionHelp", count);
        give(helper, {{CONTRIBUTION, CONTRIBUTION_A_HELP * count}}, Process::Reward);
        gainExp(helper.world(), id, EXP_A_HELP * count);
    }
    // Sent even if no call matched, then with an empty list, so that one who asked about an ended
    // call still gets an answer and fresh lists.
    helper.send(MsgCode::BULID_HELP_REMOVE, JsonWriter().member("list", helped));
    tellAll(helper.world(), id);
}

void helpOne(Player& player, const Json& content)
{
    help(player, [&](const Call& call) {
        // Two lords can call from the same plot number, so both must match.
        return call.lord == content["roleUid"].toInt() && call.plot.number() == content["uid"].toInt();
    });
}

void helpAll(Player& player, const Json&)
{
    help(player, [](const Call&) { return true; });
    player.send(MsgCode::FAMILY_HELP_ALL);
}

// --- The neighbours ---

// One after the other, for as long as one of them can.
void sendHelper(Player& person)
{
    const auto isPersons = [&](const Call& call) { return call.lord == person.id(); };
    // One neighbour acts in each run, and the timer brings the next 6 s later. He acts through the
    // request to help all, so the daily limit holds for him and he answers the other calls he sees
    // as well. If act gives something back, the next neighbour is tried at once. When nobody is
    // left no timer is set, and the chain ends.
    for (const Player& neighbour : neighboursAlliedWith(person))
        if (std::ranges::any_of(callsSeenBy(neighbour), isPersons) &&
            !person.world().act(neighbour.id(), MsgCode::FAMILY_HELP_ALL))
            return person.setTimer(NEXT_HELPER, 0, person.now() + BETWEEN_HELPERS);
}

// Of those who have no call yet.
void letNeighboursCall(const Player& person, std::int64_t count)
{
    for (const Player& neighbour : neighboursAlliedWith(person)) {
        // The order of the tests matters: count goes down only for a neighbour without a call.
        // With count 1 and the first neighbour already calling, the second raises a call and the
        // third is passed over.
        if (!plotsCalledFor(neighbour).empty() || count-- <= 0)
            continue;
        const std::vector<Building> buildings = buildingsOf(neighbour);
        const Building& building = person.world().anyOf(buildings);
        raiseCall(neighbour, building.plot, building.row->id, FamilyHelpData::Upgrade);
        // With no work to finish, the call needs this timer to end after 2 h.
        neighbour.setTimer(CALL_ENDS, building.plot.number(), person.now() + NEIGHBOURS_WORK);
    }
}

void callWherePeopleAre(Player& neighbour)
{
    // The neighbour whose turn it is only gives access to the world; those who call are the allies
    // of each person signed in.
    for (const std::int64_t person : neighbour.world().signedIn())
        letNeighboursCall({neighbour.world(), person}, 1);
}

void welcome(const Player& player, std::int64_t)
{
    tellCalls(player);
    // The habit "call for help" answers this deed, so that up to two allied neighbours call when a
    // lord joins.
    did(player, "enterAlliance");
}

const Feature feature({
    .name = "alliance help",
    .tables = {"CREATE TABLE help_call (lord INTEGER, plot INTEGER, alliance INTEGER, building INTEGER,"
               " kind INTEGER, most INTEGER, PRIMARY KEY (lord, plot)) WITHOUT ROWID",
               "CREATE TABLE help_given (lord INTEGER, plot INTEGER, helper INTEGER,"
               " PRIMARY KEY (lord, plot, helper)) WITHOUT ROWID"},
    .requests = {{MsgCode::FAMILY_HELP, askForHelp},
                 {MsgCode::FAMILY_HELP_LIST, [](Player& player, const Json&) { tellCalls(player); }},
                 {MsgCode::FAMILY_SET_HELP, helpOne},
                 {MsgCode::FAMILY_HELP_ALL, helpAll}},
    .timers = {{CALL_ENDS,
                [](Player& asker, std::int64_t plot) { endCall(asker, PlotId(plot), idOf(asker)); }},
               {NEXT_HELPER, [](Player& person, std::int64_t) { sendHelper(person); }}},
    .hooks = {Joined{welcome}, Left{endCallsOfLeaver}, InMember{describeHelper},
              Habit{.name = "help", .answers = "askHelp", .answer = sendHelper},
              Habit{.name = "call for help",
                    .turn = callWherePeopleAre,
                    .answers = "enterAlliance",
                    .answer = [](Player& person) { letNeighboursCall(person, 2); }},
              Setup{"alliance-calls", "COUNT", "so many allied neighbours call for help",
                    [](Player& player, Words& words) { letNeighboursCall(player, words.number()); }}},
    .tell = tell,
    .settle = endCallsWithoutWork,
    .comesFirst = -1, // a client must know its work before it hears of the calls for it
});

} // namespace
} // namespace realm::alliance
