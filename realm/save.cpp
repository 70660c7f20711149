#include "realm/save.hpp"

#include "realm/housekeeping.hpp"

namespace realm {
namespace {

using Steps = std::map<std::string, std::size_t, std::less<>>; // how many of them, by feature

// What the realm itself keeps.
const Feature core({
    .name = "realm",
    .tables = {"CREATE TABLE IF NOT EXISTS realm_time (id INTEGER PRIMARY KEY, noted INTEGER)",
               "CREATE TABLE IF NOT EXISTS timer (due INTEGER, name TEXT, player INTEGER, subject INTEGER,"
               " PRIMARY KEY (name, player, subject)) WITHOUT ROWID",
               "CREATE INDEX IF NOT EXISTS timer_due ON timer (due)",
               "CREATE TABLE realm (id INTEGER PRIMARY KEY, seed INTEGER, founded INTEGER)",
               "CREATE TABLE founded (player INTEGER, feature TEXT, PRIMARY KEY (player, feature))"
               " WITHOUT ROWID",
               "ALTER TABLE realm_time ADD COLUMN device INTEGER", // its date as `noted` was noted
               "UPDATE realm_time SET device = noted WHERE device IS NULL"},
    .hooks = {Forgets{[](World& world) {
        world.db().run("DELETE FROM realm_time WHERE noted < ?", (world.now() - REMEMBERED_FOR).count());
    }}},
    .comesFirst = 1000,
});

Steps stepsTaken(Database& db)
{
    Steps taken;
    for (const DbRow& row : db.query("SELECT feature, taken FROM save_steps"))
        taken.emplace(row.text(0), std::size_t(row.integer(1)));
    return taken;
}

bool isNewer(Steps taken)
{
    for (const FeatureParts& feature : Feature::all())
        if (const auto noted = taken.find(feature.name);
            noted != taken.end() && noted->second <= feature.tables.size())
            taken.erase(noted);
    return !taken.empty();
}

// The first saves counted no steps, which is why the oldest say IF NOT EXISTS, and noted no foundings.
void noteFirstFoundings(Database& db)
{
    for (const char* feature : {"buildings", "builders", "resource points", "tasks"})
        db.run("INSERT INTO founded SELECT id, ? FROM lord", feature);
}

} // namespace

std::string upgradeSave(Database& db)
{
    DbTransaction upgrade(db);
    const bool countsSteps = db.has("SELECT 1 FROM sqlite_master WHERE name = 'save_steps'");
    if (!countsSteps)
        db.run("CREATE TABLE save_steps (feature TEXT PRIMARY KEY, taken INTEGER) WITHOUT ROWID");
    Steps taken = stepsTaken(db);
    if (isNewer(taken))
        return "it was saved by a newer version of the game, which is needed to play on";
    for (const FeatureParts& feature : Feature::all())
        for (std::size_t step = taken[std::string(feature.name)]; step < feature.tables.size(); ++step) {
            if (!db.run(feature.tables[step]))
                return concat("step ", step + 1, " of ", feature.name, " failed: ", db.problem());
            db.run("INSERT OR REPLACE INTO save_steps VALUES (?, ?)", feature.name, step + 1);
        }
    for (const PassingTable& table : hooks<PassingTable>())
        if (!db.run(concat("CREATE TEMP TABLE ", table.definition)))
            return db.problem();
    if (!countsSteps)
        noteFirstFoundings(db);
    return upgrade.commit() ? "" : db.problem();
}

void foundFeatures(Player& player)
{
    for (const FeatureParts& feature : Feature::all()) {
        if (!feature.found || player.db().has("SELECT 1 FROM founded WHERE player = ? AND feature = ?",
                                              player.id(), feature.name))
            continue;
        player.db().run("INSERT INTO founded VALUES (?, ?)", player.id(), feature.name);
        feature.found(player);
    }
    player.changed();
}

} // namespace realm
