#include "realm/war/lines.hpp"

#include "net/codes.hpp"
#include "realm/cross/war.hpp"
#include "realm/entry.hpp"
#include "realm/lord.hpp"
#include "realm/map/view.hpp"
#include "realm/properties.hpp"
#include "realm/save.hpp"
#include "rules/march_time.hpp"
#include "rules/rallies.hpp"

#include <cmath>

namespace realm::war {
namespace {

enum LineType // how a viewer stands to a march
{
    OWN_LINE = 1,
    ALLIED_LINE = 0,
    AGAINST_VIEWER = -1,
    FOREIGN_LINE = -2,
    AGAINST_ALLY = -3
};

// Whether the lord whom it comes for has anything there: land, a city or an army.
bool threatens(World& world, const March& march)
{
    return march.against != 0 &&
           (cellAt(world, march.place()).lord == march.against ||
            std::ranges::count(marchesStayingAt(world, march.place()), march.against, &March::lord) > 0);
}

LineType typeOf(const Player& viewer, const March& march)
{
    if (march.lord == viewer.id())
        return OWN_LINE;
    const std::int64_t threatened = threatens(viewer.world(), march) ? march.against : 0;
    if (threatened == viewer.id())
        return AGAINST_VIEWER;
    if (relationOf(viewer, march.lord) == OCC_STATE_ALLIED)
        return ALLIED_LINE;
    return relationOf(viewer, threatened) == OCC_STATE_ALLIED ? AGAINST_ALLY : FOREIGN_LINE;
}

// With his alliance's names, as the map has them.
JsonWriter describeLord(World& world, std::int64_t id)
{
    const Player lord(world, id);
    JsonWriter entry = JsonWriter().member("uid", id).member("name", nameOf(lord));
    for (const LordOnMap& feature : hooks<LordOnMap>())
        feature.tell(lord, entry);
    return entry;
}

Millis timeLeft(const World& world, const March& march)
{
    return std::max(0ms, march.ends - world.now());
}

void sendLine(const Player& viewer, const March& march)
{
    const MarchKind& kind = kindOf(march);
    const Tile from = kind.way == MarchKind::Out ? march.origin : march.target;
    const Tile to = kind.way == MarchKind::Home ? march.origin : march.target;
    std::vector<SoldierId> kinds;
    for (const auto& [soldier, count] : march.soldiers)
        kinds.push_back(soldier);
    JsonWriter line = describeLord(viewer.world(), march.lord);
    line.member("id", march.id)
        .member("status", int(march.status))
        .member("type", int(typeOf(viewer, march)))
        .member("armyType", int(march.armyType()))
        .member("ox", from.x)
        .member("oy", from.y)
        .member("x", to.x)
        .member("y", to.y)
        .member("time", std::max(0ms, march.ends - march.begins).count())
        .member("countdown", timeLeft(viewer.world(), march).count())
        .member("speed", march.speed)
        .member("pro", march.bonus)
        .member("power", powerOf(viewer.world(), march))
        .member("army", kinds)
        .member("servants", march.heroes);
    if (kind.tell)
        kind.tell(viewer, march, line);
    viewer.send(kind.code.value_or(MsgCode::WORLD_ARMY_DP), line);
    viewer.db().run("INSERT OR IGNORE INTO march_seen VALUES (?, ?)", march.id.number(), viewer.id());
}

// Until it sets out, the clock runs for its assembling only.
Millis wayAhead(World& world, const March& march)
{
    if (march.status != TEAM_WAIT)
        return 0ms;
    return march.timeThere(rallySpeedBonus(propertiesOf({world, march.lord})));
}

void warn(const Player& target, const March& march)
{
    if (!threatens(target.world(), march))
        return;
    target.db().run("INSERT OR IGNORE INTO march_feared VALUES (?)", march.id.number());
    const Millis ahead = wayAhead(target.world(), march);
    const Json lord = Json::parse(describeLord(target.world(), march.lord).text()).value();
    JsonWriter alert = entryAt(march.target)
                           .member("uid", march.id)
                           .member("name", lord["name"].toText())
                           .member("family", lord["shorName"].toText())
                           .member("status", int(march.status == TEAM_WAIT ? TEAM_RUN : march.status))
                           .member("ox", march.origin.x)
                           .member("oy", march.origin.y)
                           .member("time", march.begins.count())
                           .member("allTime", (march.ends - march.begins + ahead).count())
                           .member("countTime", (timeLeft(target.world(), march) + ahead).count());
    if (cellAt(target.world(), march.place()).type == POINT_CITY)
        alert.member("city", 1);
    target.send(MsgCode::ROLE_BE_ATTACK_ALERT, alert);
}

void endWarning(const Player& target, const March& march)
{
    target.db().run("DELETE FROM march_feared WHERE march = ?", march.id.number());
    target.send(MsgCode::ROLE_BE_ATTACK_ALERT_REMOVE, JsonWriter().member("uid", march.id));
}

// Who has left the place that an army comes for has nothing to fear, until he comes back there. The table
// `march_feared` holds those that somebody has been warned of.
void reviewWarnings(Player& lord)
{
    World& world = lord.world();
    for (const March& march : marchesAgainst(lord)) {
        const bool isFeared = lord.db().has("SELECT 1 FROM march_feared WHERE march = ?", march.id.number());
        if (isFeared == threatens(world, march))
            continue;
        if (isFeared)
            endWarning(lord.on(march.link()), march);
        showLine(world, march); // which warns him
    }
}

// Its way comes as near to the middle as the view's corners are.
bool passesThrough(const March& march, Area view)
{
    const Tile from = kindOf(march).way == MarchKind::Staying ? march.target : march.origin;
    const double dx = march.target.x - from.x, dy = march.target.y - from.y;
    const double x = view.middle.tile.x - from.x, y = view.middle.tile.y - from.y;
    const double along = std::clamp((x * dx + y * dy) / std::max(1., dx * dx + dy * dy), 0., 1.);
    return std::hypot(x - along * dx, y - along * dy) <= getMarchDis(view.middle.tile, view.last());
}

// A client keeps a march until it hears of its end, wherever it looks meanwhile.
bool hasSeen(const Player& viewer, const March& march)
{
    return viewer.db().has("SELECT 1 FROM march_seen WHERE march = ? AND viewer = ?", march.id.number(),
                           viewer.id());
}

bool concerns(const Player& viewer, const March& march)
{
    if (viewer.id() == march.against || hasSeen(viewer, march))
        return true;
    const std::optional<Area> view = viewOf(viewer);
    return view && passesThrough(march, *view);
}

void showOwnAndHostile(const Player& viewer)
{
    for (const std::vector<March>& marches : {marchesOf(viewer), marchesAgainst(viewer)})
        for (const March& march : marches)
            if (Link(march.map) == viewer.link())
                sendLine(viewer, march);
}

// A client that loads a map forgets all marches, so each block brings them anew.
void showInView(const Player& viewer, Area view)
{
    showOwnAndHostile(viewer);
    for (const March& march : marchesAround(viewer.world(), view))
        if (march.lord != viewer.id() && march.against != viewer.id() && passesThrough(march, view))
            sendLine(viewer, march);
}

void forgetSeen(Player& player)
{
    player.db().run(
        "DELETE FROM march_seen WHERE viewer = ? AND march IN (SELECT id FROM march WHERE map = ?)",
        player.id(), mapOf(player));
}

void greet(Player& player)
{
    showOwnAndHostile(player);
    for (const March& march : marchesAgainst(player))
        if (Link(march.map) == player.link())
            warn(player, march);
}

const Feature feature({
    .name = "march lines",
    .tables = {"CREATE TABLE march_seen (march INTEGER, viewer INTEGER, PRIMARY KEY (march, viewer))"
               " WITHOUT ROWID"},
    .hooks = {InView{showInView}, Enters{forgetSeen}, cross::Tells{forgetSeen}, cross::Tells{greet},
              PassingTable{"march_feared (march INTEGER PRIMARY KEY)"}},
    .tell = greet,
    .settle = reviewWarnings,
});

} // namespace

void showLine(World& world, const March& march)
{
    if (const auto show = kindOf(march).show)
        return show(world, march, false);
    const Link link = Link(march.map);
    sendLine({world, march.lord, link}, march); // it answers his order, also where the computer plays him
    for (const std::int64_t lord : world.signedIn(link)) {
        const Player viewer(world, lord, link);
        if (lord != march.lord && concerns(viewer, march))
            sendLine(viewer, march);
    }
    warn({world, march.against, link}, march);
}

void removeLine(World& world, const March& march)
{
    if (const auto show = kindOf(march).show)
        return show(world, march, true);
    std::vector<std::int64_t> viewers;
    for (const DbRow& row :
         world.db().query("DELETE FROM march_seen WHERE march = ? RETURNING viewer", march.id.number()))
        viewers.push_back(row.integer(0));
    world.sendToAll(viewers, MsgCode::WORLD_MAP_ARMY_REMOVE, JsonWriter().member("id", march.id),
                    Link(march.map));
}

void callOffWarning(World& world, March& march)
{
    if (const std::int64_t warned = std::exchange(march.against, 0); warned != 0)
        endWarning({world, warned, march.link()}, march);
}

} // namespace realm::war
