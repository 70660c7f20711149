// What has happened in an alliance.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"

namespace realm::alliance {
namespace {

// Stores the events of each alliance as lines with a time and their values, and sends a member
// those of his own, newest first. Since log() trims with every line it adds, the list can be read
// without a limit.
constexpr int LONGEST_LOG = 200; // lines

void tellLog(Player& player, const Json&)
{
    // The `id` sent is the kind of event, not the key of the row. Text that does not parse becomes
    // an empty Json, so the other lines still arrive.
    std::vector<JsonWriter> lines;
    for (const DbRow& row :
         player.db().query("SELECT event, time, info FROM alliance_log WHERE alliance = ? ORDER BY id DESC",
                           require(player).id))
        lines.push_back(JsonWriter()
                            .member("id", row.integer(0))
                            .member("time", row.integer(1))
                            .member("info", Json::parse(row.text(2)).value_or(Json())["info"]));
    player.send(MsgCode::ALLIANCE_LOG, JsonWriter().member("list", lines));
}

void forget(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance_log WHERE alliance = ?", id);
}

const Feature feature({
    .name = "alliance log",
    .tables = {"CREATE TABLE alliance_log (id INTEGER PRIMARY KEY, alliance INTEGER, event INTEGER,"
               " time INTEGER, info TEXT)",
               "CREATE INDEX alliance_lines ON alliance_log (alliance, id)"},
    .requests = {{MsgCode::ALLIANCE_LOG, tellLog}},
    .hooks = {Dissolved{forget}},
});

} // namespace

void log(World& world, std::int64_t id, AllianceLog event, const std::vector<Wording>& values)
{
    world.db().run("INSERT INTO alliance_log VALUES (NULL, ?, ?, ?, ?)", id, int(event), world.now().count(),
                   JsonWriter().member("info", values).text());
    // LIMIT -1 means no limit and is there for OFFSET, which skips the newest 200. With 201 lines,
    // the oldest one goes.
    world.db().run("DELETE FROM alliance_log WHERE id IN"
                   " (SELECT id FROM alliance_log WHERE alliance = ? ORDER BY id DESC LIMIT -1 OFFSET ?)",
                   id, LONGEST_LOG);
}

} // namespace realm::alliance
