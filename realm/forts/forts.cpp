#include "realm/forts/forts.hpp"

#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/buff_list.hpp"
#include "realm/buffs.hpp"
#include "realm/cross/war.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/locate.hpp"
#include "realm/map/view.hpp"
#include "realm/war/marches.hpp"

namespace realm::forts {
namespace {

using alliance::HeldFort;

constexpr std::string_view ABANDONED = "fort given up", STATE_ENDS = "fort's state ends";
constexpr Millis GIVING_UP_TAKES = 30min;
constexpr double WEAKEST = 0.3; // with all defenders of a ring fallen
constexpr int COLOURS = 12;

enum Debuff // rows of that table
{
    STRONG_RINGS = 1,
    GODS_FAVOUR = 2,
    CASTELLAN = 3
};

std::int64_t colourOf(std::int64_t allianceId)
{
    return 1 + (allianceId - 1) % COLOURS;
}

std::int64_t castellanOf(const World& world, const Fort& fort)
{
    for (const HeldFort& held : alliance::fortsOf(world, fort.holder))
        if (held.row == fort.row)
            return held.castellan;
    return 0;
}

// --- What clients see ---

// What the map and the overview both tell.
void writeHolder(const Player& viewer, const Fort& fort, JsonWriter& entry)
{
    World& world = viewer.world();
    entry.member("type", int(fort.stateAt(world.now())));
    for (const InEntry& writer : hooks<InEntry>())
        writer.write(viewer, *fort.row, entry);
    const std::optional<Alliance> holder = alliance::find(world, fort.holder);
    if (!holder)
        return;
    const std::int64_t castellan = castellanOf(world, fort);
    entry.member("name", holder->name)
        .member("shorName", holder->shortName)
        .member("mine", int(holder->id == alliance::idOf(viewer)))
        .member("familyFlag", holder->flag)
        .member("familyColor", colourOf(holder->id))
        .member("appointName", castellan != 0 ? nameOf({world, castellan}) : "");
}

void tellFort(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    const Fort fort = fortOf(viewer.world(), viewer.config()[fortAt(cell.centre.x, cell.centre.y)]);
    const Millis now = viewer.now();
    writeHolder(viewer, fort, entry);
    entry.member("countDown", std::max(0ms, std::max(fort.protectedUntil, fort.mendedAt) - now).count())
        .member("defense", fort.defense)
        .member("srcDefense", fort.row->defense)
        .member("npc", fort.waves)
        .member("srcNpc", fort.row->npc)
        .member("firstOccupy", int(fort.wasTaken))
        .member("abandonTime", fort.abandonedAt > now ? (fort.abandonedAt - now).count() : -1);
    if (fort.holder != 0 && fort.holder == alliance::idOf(viewer))
        entry.member("familyDegree", int(alliance::degreeOf(viewer)));
}

// The roads are paved from the forts of his alliance; those of lost ones close again.
void tellRoads(const Player& member, const std::vector<HeldFort>& lost = {})
{
    std::vector<JsonWriter> list;
    for (const HeldFort& fort : lost)
        list.push_back(entryAt({fort.row->x, fort.row->y}).member("occ", 0));
    for (const HeldFort& fort : alliance::fortsOf(member.world(), alliance::idOf(member)))
        list.push_back(entryAt({fort.row->x, fort.row->y}).member("occ", 1));
    if (!list.empty())
        member.sendIfNew(MsgCode::WORLD_FORTRESS_UPDATE,
                         JsonWriter().member("all", true).member("list", list));
}

using Points = std::vector<std::vector<int>>;

void addLands(const Player& lord, Points& points)
{
    for (const Tile tile : landsOf(lord))
        points.push_back({tile.x, tile.y});
}

void tellOverview(Player& player, const Json&)
{
    if (mapOf(player) == CROSS_MAP)
        return cross::tellOverview(player);
    World& world = player.world();
    JsonWriter reply;
    std::vector<JsonWriter> lands;
    for (const Alliance& each : alliance::all(world)) {
        Points held;
        for (const Player& member : alliance::membersOf(world, each.id))
            addLands(member, held);
        lands.push_back(JsonWriter().member("fmpoint", held).member("fmcolor", colourOf(each.id)));
    }
    if (const std::int64_t own = alliance::idOf(player); own != 0) {
        Points cities, captives;
        for (const Player& member : alliance::membersOf(world, own)) {
            const Tile home = homeOf(member);
            cities.push_back({home.x, home.y, int(member.id() == alliance::leaderOf(world, own).id())});
            if (alliance::isCaptive(member))
                captives.push_back({home.x, home.y});
        }
        reply.member("mpoint", cities).member("cpoint", captives);
    }
    Points plots;
    addLands(player, plots);
    player.send(MsgCode::WORLD_FORTRESS_INIT, reply.member("point", plots).member("list", lands));
    tellHolders(player);
}

struct RingState
{
    bool isTaken = true;  // all its forts are
    std::int64_t all = 0; // waves of guards
    std::int64_t left = 0;
};

// The guards of a fort that is taken have fallen.
RingState stateOf(const World& world, int ring)
{
    RingState state;
    for (const FortRow& row : world.config().all<FortRow>())
        if (row.huan == ring) {
            state.all += row.npc;
            if (const Fort fort = fortOf(world, row); fort.holder == 0) {
                state.left += fort.waves;
                state.isTaken = false;
            }
        }
    return state;
}

std::map<int, std::int64_t> fortsByRing(const Config& config)
{
    std::map<int, std::int64_t> rings;
    for (const FortRow& row : config.all<FortRow>())
        ++rings[row.huan];
    return rings;
}

// --- The list of buffs ---

void writeWarfare(const Player& player, JsonWriter& reply)
{
    const std::int64_t own = alliance::idOf(player);
    const BuffId favour(std::int64_t(constant(player.config(), ConstKey::CK_HEROATTACKBUFFID)));
    std::vector<int> ids;
    if (own != 0)
        ids.push_back(STRONG_RINGS);
    for (const Buff& buff : buffsOf(player))
        if (buff.row->id == favour)
            ids.push_back(GODS_FAVOUR);
    for (const HeldFort& fort : alliance::fortsOf(player.world(), own))
        if (fort.castellan == player.id()) {
            ids.push_back(CASTELLAN);
            reply.member("appoint", fort.row->id);
        }
    reply.member("ids", ids);
}

void tellRings(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const int ring : fortsByRing(player.config()) | std::views::keys) {
        const RingState state = stateOf(player.world(), ring);
        list.push_back(JsonWriter()
                           .member("huan", ring)
                           .member("allOccupy", int(state.isTaken))
                           .member("lastNpc", state.left)
                           .member("npc", state.all)
                           .member("weakeningDeg", weakeningOf(player.world(), ring)));
    }
    player.send(MsgCode::ALLIANCE_DEBUFFITEM, JsonWriter().member("list", list));
}

// --- Giving up ---

// The same request calls it off again.
void giveUp(Player& player, const Json& content)
{
    World& world = player.world();
    Fort fort = fortNamedBy(world, content);
    if (fort.holder != alliance::require(player).id)
        throw Refusal{"NOT_USER_FORTRESS"};
    if (alliance::leaderOf(world, fort.holder).id() != player.id())
        throw Refusal{"FORTRESS_LEADER_GIVES_UP"};
    const bool begins = fort.abandonedAt == 0ms;
    fort.abandonedAt = begins ? player.now() + GIVING_UP_TAKES : 0ms;
    if (begins)
        world.setTimer(ABANDONED, fort.row->id.number(), fort.abandonedAt);
    else
        world.stopTimer(ABANDONED, fort.row->id.number());
    keepAndTell(world, fort);
    player.send(MsgCode::GIVEUPL_FORTRESS,
                JsonWriter().member("abandonTime", begins ? GIVING_UP_TAKES.count() : -1));
}

// --- Other hands ---

void callOffGarrison(World& world, const FortRow& row, std::int64_t onlyOf = 0)
{
    for (war::March& march : war::marchesStayingAt(world, {{row.x, row.y}}))
        if (march.status == EXPED_STATE_STATIONED && (onlyOf == 0 || march.lord == onlyOf))
            war::turnHome(world, march);
}

void beginAnew(World& world, const FortRow& row, std::int64_t from, std::int64_t to)
{
    world.stopTimer(ABANDONED, row.id.number());
    keepAndTell(world, {.row = &row, .wasTaken = true});
    callOffGarrison(world, row);
    for (const std::int64_t id : world.signedIn()) {
        const Player lord(world, id);
        if (const std::int64_t own = alliance::idOf(lord); own != 0 && (own == from || own == to))
            tellRoads(lord, own == from ? std::vector{HeldFort{&row}} : std::vector<HeldFort>());
    }
}

void leaveForts(const Player& lord, std::int64_t former)
{
    const std::vector<HeldFort> forts = alliance::fortsOf(lord.world(), former);
    for (const HeldFort& fort : forts)
        callOffGarrison(lord.world(), *fort.row, lord.id());
    tellRoads(lord, forts);
}

// Whoever looks on sees that its protection has ended, or that it is whole again.
void awaitNextState(World& world, const Fort& fort)
{
    for (const Millis end : {fort.mendedAt, fort.protectedUntil})
        if (end > world.now())
            world.setTimer(STATE_ENDS, fort.row->id.number(), end);
}

void showNextState(World& world, std::int64_t id)
{
    const Fort fort = fortOf(world, world.config()[FortId(id)]);
    showCell(world, {fort.tile()});
    awaitNextState(world, fort);
}

std::optional<Located> findOwnFort(const Player& player, std::int64_t)
{
    const Tile home = homeOf(player);
    std::optional<Located> nearest;
    for (const HeldFort& fort : alliance::fortsOf(player.world(), alliance::idOf(player)))
        if (const Tile tile{fort.row->x, fort.row->y};
            !nearest || getMarchDis(home, tile) < getMarchDis(home, nearest->tile))
            nearest = Located{tile};
    return nearest;
}

void describe(Player& player, JsonWriter& record)
{
    std::map<int, int> held;
    for (const auto& [ring, forts] : fortsByRing(player.config()))
        held[ring] = 0; // a client keeps the count of a ring that isn't named
    for (const HeldFort& fort : alliance::fortsOf(player.world(), alliance::idOf(player)))
        ++held[fort.row->huan];
    std::vector<JsonWriter> list;
    for (const auto& [ring, count] : held)
        list.push_back(JsonWriter().member("huan", ring).member("fortress", count));
    record.member("list", list);
}

const Feature feature({
    .name = "forts",
    .tables = {"CREATE TABLE fort (id INTEGER PRIMARY KEY, waves INTEGER, defense INTEGER, mended_at INTEGER,"
               " protected_until INTEGER, abandoned_at INTEGER, was_taken INTEGER)"},
    .requests = {{MsgCode::WORLD_FORTRESS_INIT, tellOverview},
                 {MsgCode::GIVEUPL_FORTRESS, giveUp},
                 {MsgCode::ALLIANCE_DEBUFFITEM, tellRings}},
    .realmTimers = {{ABANDONED,
                     [](World& world, std::int64_t id) { alliance::handFortTo(world, FortId(id), 0); }},
                    {STATE_ENDS, showNextState}},
    .hooks = {Site{POINT_FORT, tellFort},
              InView{[](const Player& viewer, Area) { tellRoads(viewer.on(Link::Game)); }},
              alliance::FortHandedOver{beginAnew}, alliance::Left{leaveForts},
              Locates{CROOD_OWN_FORT, findOwnFort},
              BuffTab{WholeBuffKind::NEWWHOLEBUFF_DEBUFF, writeWarfare}},
    .describe = describe,
});

} // namespace

FortWorldState Fort::stateAt(Millis now) const
{
    if (protectedUntil > now)
        return FORT_PROTECTED;
    if (mendedAt > now)
        return FORT_CONTESTED;
    return holder != 0 ? FORT_OCCUPIED : FORT_NORMAL;
}

Fort fortOf(const World& world, const FortRow& row)
{
    Fort fort{
        .row = &row, .holder = alliance::holderOf(world, row.id), .waves = row.npc, .defense = row.defense};
    for (const DbRow& kept : world.db().query("SELECT waves, defense, mended_at, protected_until, "
                                              "abandoned_at, was_taken FROM fort WHERE id = ?",
                                              row.id.number())) {
        if (const Millis mendedAt(kept.integer(2)); mendedAt > world.now()) {
            fort.waves = int(kept.integer(0));
            fort.defense = kept.integer(1);
            fort.mendedAt = mendedAt;
        }
        fort.protectedUntil = Millis(kept.integer(3));
        fort.abandonedAt = Millis(kept.integer(4));
        fort.wasTaken = kept.integer(5) != 0;
    }
    return fort;
}

Fort fortNamedBy(const World& world, const Json& place)
{
    for (const FortRow& row : world.config().all<FortRow>())
        if (place["x"].toInt() == row.x && place["y"].toInt() == row.y)
            return fortOf(world, row);
    throw Refusal{"NOT_FOUND_FORTRESS"};
}

void keepAndTell(World& world, const Fort& fort)
{
    world.db().run("INSERT OR REPLACE INTO fort VALUES (?, ?, ?, ?, ?, ?, ?)", fort.row->id.number(),
                   fort.waves, fort.defense, fort.mendedAt.count(), fort.protectedUntil.count(),
                   fort.abandonedAt.count(), int(fort.wasTaken));
    showCell(world, {fort.tile()});
    awaitNextState(world, fort);
}

double weakeningOf(const World& world, int ring)
{
    const RingState state = stateOf(world, ring);
    return std::round(100 * WEAKEST * double(state.all - state.left) / double(state.all)) / 100;
}

void tellHolders(const Player& viewer)
{
    std::vector<JsonWriter> list;
    for (const FortRow& row : viewer.config().all<FortRow>()) {
        const Fort fort = fortOf(viewer.world(), row);
        const FortWorldState state = fort.stateAt(viewer.now());
        JsonWriter& entry = list.emplace_back(entryAt(fort.tile()));
        entry.member("stid", int(state)).member("competition", int(state == FORT_CONTESTED));
        writeHolder(viewer, fort, entry);
    }
    viewer.send(MsgCode::WORLD_FORTRESS_FAMILY_INIT, JsonWriter().member("list", list));
}

} // namespace realm::forts
