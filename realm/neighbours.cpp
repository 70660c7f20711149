/*
 * Runs the lords whom the computer plays, by two kinds of timer. One timer of the realm goes off
 * about once a minute: it lifts the neighbours by set-up commands when a new day has come, and
 * lets one of them follow one habit. A person's deed sets a timer of his own, after which the
 * matching habit answers him. The table ties each row of the config to its lord and notes the day
 * he was last lifted. The realm's timer lapses when nobody is signed in, so wake() has to start it
 * again.
 */
#include "realm/neighbours.hpp"

#include "data/config_row.hpp"
#include "data/resources.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/save.hpp"
#include "realm/setups.hpp"

namespace realm {
namespace {

struct NeighbourRow
{
    static const Table<NeighbourRow> TABLE;

    Id<NeighbourRow> id;
    std::string name;
    CountryId country;
    int lead = 0; // levels ahead of the people
    HeroId face;

    void read(ConfigRow& in) { in("id", id)("name", name)("country", country)("lead", lead)("face", face); }
};
const Table<NeighbourRow> NeighbourRow::TABLE("neighbour");

constexpr std::string_view TURN = "neighbours' turn", ANSWER = "neighbours' answer";
constexpr Millis FIRST_TURN = 5s, EACH_TURN = 1min;
constexpr int QUICKEST_ANSWER = 8, SLOWEST_ANSWER = 45; // seconds
constexpr int LEAST_PACE = 4;                           // they were there before anybody came
constexpr Stock STOCK{.food = 3500, .wood = 3500, .stone = 1200, .gold = 600}; // for each level squared
constexpr int TOP_LEVEL = 30;
constexpr int MOST_LANDS = 12; // once around the city, so that they hem nobody in

// The highest town centre of a person.
int paceOf(World& world)
{
    int pace = LEAST_PACE;
    // Neighbours don't count: some are ahead of the people, so their own levels would push the
    // pace up day after day.
    for (const Player& player : allLords(world))
        if (!isNeighbour(player))
            pace = std::max(pace, centreLevel(player));
    return pace;
}

void lift(const Player& neighbour, int wanted)
{
    // A neighbour never sinks, even if the wanted level is below his own. His centre mustn't be
    // above TOP_LEVEL, as clamp needs its bounds in order.
    const int level = std::clamp(wanted, centreLevel(neighbour), TOP_LEVEL);
    std::string commands =
        level > centreLevel(neighbour) ? concat("city ", level, "; level ", level, ';') : "";
    // Level 10 gives 6 lands, and from level 22 on it stays at 12.
    commands += concat("lands ", std::min(MOST_LANDS, 1 + level / 2));
    // At level 10 this makes 350000 food and 60000 gold.
    for (const Resource& resource : RESOURCES)
        commands += concat("; own ", resource.item.number(), ' ', STOCK.*resource.amount * level * level);
    for (const Lift& feature : hooks<Lift>())
        commands += ';' + feature.commands(level);
    // A command that fails is reported and the others still run, so one feature's mistake doesn't
    // keep back the rest.
    for (const std::string_view command : split(commands, ';'))
        if (const std::string problem = problemOf(neighbour, command); !problem.empty())
            neighbour.world().fault(concat("a neighbour isn't lifted: ", command, ": ", problem));
}

void liftAll(World& world)
{
    // The rows are gathered first, so that the query is over before anything is written.
    std::vector<std::pair<std::int64_t, int>> due;
    for (const DbRow& row :
         world.db().query("SELECT lord, id FROM neighbour WHERE lifted < ? ORDER BY id", dayOf(world.now())))
        due.emplace_back(row.integer(0), world.config()[Id<NeighbourRow>(row.integer(1))].lead);
    if (due.empty())
        return;
    // The day is noted before the lifting, so a neighbour whose commands fail waits until tomorrow
    // instead of being tried again each minute.
    world.db().run("UPDATE neighbour SET lifted = ?", dayOf(world.now()));
    const int pace = paceOf(world);
    for (const auto& [lord, lead] : due)
        lift({world, lord}, pace + lead);
}

void followHabit(World& world)
{
    std::vector<const Habit*> habits;
    // A habit that only answers is left out, or its minutes would pass with nothing done.
    for (const Habit& habit : hooks<Habit>())
        if (habit.turn)
            habits.push_back(&habit);
    std::vector<Player> neighbours = neighboursOf(world);
    if (habits.empty() || neighbours.empty())
        return;
    // The number of the minute picks the habit: with three of them, minute 100 takes the one at
    // place 1, and the next minute the one at place 2.
    const Habit& habit = *habits[std::size_t(world.now() / EACH_TURN) % habits.size()];
    Player& neighbour = world.anyOf(neighbours);
    std::ignore = world.transact([&] { habit.turn(neighbour); });
}

void takeTurn(World& world, std::int64_t)
{
    if (world.signedIn().empty())
        return; // until somebody enters
    if (isSomebodyThere(world)) {
        liftAll(world);
        followHabit(world);
    }
    // After a sleep the realm's clock lags behind the present. If it stands at 1:00 and the
    // present is 7:00, the next turn comes at 7:00 and not at 1:01, so the missed minutes aren't
    // played one by one.
    world.setTimer(TURN, 0, std::max(world.now() + EACH_TURN, world.present()));
}

bool isAwaited(const World& world, std::string_view timer, std::int64_t lord, std::int64_t subject)
{
    return world.db().has("SELECT 1 FROM timer WHERE name = ? AND player = ? AND subject = ?", timer, lord,
                          subject);
}

// A turn that already waits is left as it is, so entering again doesn't put it off.
void wake(Player& person)
{
    if (!neighboursOf(person.world()).empty() && !isAwaited(person.world(), TURN, 0, 0))
        person.world().setTimer(TURN, 0, person.now() + FIRST_TURN);
}

// A timer's subject is a number, so the habit's name is turned into one, the same each time. The
// shift drops the top bit and keeps it from being negative.
std::int64_t subjectOf(const World& world, const Habit& habit)
{
    return std::int64_t(world.dice(habit.name) >> 1);
}

// Deeds of neighbours are passed over. While an answer waits for this person and habit, further
// deeds set no other, so many deeds in a row get one answer.
void hear(const Player& doer, const Deed& deed)
{
    World& world = doer.world();
    for (const Habit& habit : hooks<Habit>())
        if (habit.answer && habit.answers == deed.kind && !isNeighbour(doer) &&
            !neighboursOf(world).empty() && !isAwaited(world, ANSWER, doer.id(), subjectOf(world, habit)))
            doer.setTimer(ANSWER, subjectOf(world, habit),
                          doer.now() +
                              1s * (QUICKEST_ANSWER + world.random(SLOWEST_ANSWER - QUICKEST_ANSWER)));
}

// The subject leads back to the habit. If no habit has that number any more, the timer passes
// without effect.
void answer(Player& person, std::int64_t subject)
{
    for (const Habit& habit : hooks<Habit>())
        if (habit.answer && subjectOf(person.world(), habit) == subject)
            std::ignore = person.world().transact([&] { habit.answer(person); });
}

void moveIn(World& world, const NeighbourRow& row)
{
    // No account has a number below 0, so nobody can sign in as a neighbour.
    Player neighbour(world, createLord(world, -row.id.number(), row.country));
    world.db().run("UPDATE lord SET name = ? WHERE id = ?", row.name, neighbour.id());
    // The -1 lies before any day, so the next liftAll() takes him as due.
    world.db().run("INSERT INTO neighbour VALUES (?, ?, -1)", row.id.number(), neighbour.id());
    // His row is in the table by now, so isNeighbour() already holds while the features set him
    // up.
    foundFeatures(neighbour);
}

void setUpNeighbours(Player& player, Words& words)
{
    World& world = player.world();
    const std::int64_t count = words.numberOr(std::int64_t(world.config().all<NeighbourRow>().size()));
    // The count is compared with the row's number: 3 lets rows 1 to 3 move in. Those already there
    // are skipped, and a smaller count sends nobody away.
    for (const NeighbourRow& row : world.config().all<NeighbourRow>())
        if (row.id.number() <= count && playerOf(world, -row.id.number()) == 0)
            moveIn(world, row);
    liftAll(world);
    wake(player);
}

const Feature feature({
    .name = "neighbours",
    .tables = {"CREATE TABLE neighbour (id INTEGER PRIMARY KEY, lord INTEGER UNIQUE, lifted INTEGER)"},
    .timers = {{ANSWER, answer}},
    .realmTimers = {{TURN, takeTurn}},
    .hooks = {Hears{hear}, Setup{"neighbours", "[COUNT]",
                                 "so many lords live nearby, whom the computer plays", setUpNeighbours}},
    .tell = wake,
});

} // namespace

bool isSomebodyThere(const World& world)
{
    return !world.signedIn().empty() && world.present() - world.now() < EACH_TURN;
}

bool isNeighbour(const Player& player)
{
    return player.db().has("SELECT 1 FROM neighbour WHERE lord = ?", player.id());
}

HeroId faceOfNeighbour(const Player& player)
{
    DbRows rows = player.db().query("SELECT id FROM neighbour WHERE lord = ?", player.id());
    return rows.first() ? player.config()[Id<NeighbourRow>(rows.first()->integer(0))].face : HeroId();
}

std::vector<Player> neighboursOf(World& world)
{
    return lordsFrom(world, "SELECT lord FROM neighbour ORDER BY id");
}

} // namespace realm
