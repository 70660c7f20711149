/*
 * Keeps a row in alliance_fort for each fort that is held; a fort without a row is nobody's. Forts
 * change hands through handFortTo, while the requests list them and appoint or dismiss castellans.
 * The grant function turns the rows into properties of the members, which is why handFortTo and
 * keepAndTell write inside changePropertiesOfAll. When a lord leaves, the hooks vacate his post,
 * and when an alliance is dissolved, they release its forts.
 */
#include "realm/alliance/forts.hpp"

#include "data/config/buffs.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/buff_list.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/map/view.hpp"
#include "realm/profile.hpp"
#include "realm/setups.hpp"

namespace realm::alliance {
namespace {

constexpr Millis APPOINTMENT_COOLS = 1h;
// Pairs of a ring and the most forts an alliance may hold in it. For a ring that isn't listed,
// hasRoomFor finds no room at all.
constexpr std::pair<int, int> MOST_IN_RING[] = {{2, 4}, {3, 4}, {4, 3}, {5, 2}, {6, 1}};

// The numbers go to the client as they are, in showPost, so they can't be reordered.
enum Post
{
    NO_POST = 0,
    THIS_FORT = 1,
    ANOTHER_FORT = 2
};

int mostForts(const Alliance& alliance)
{
    // The division drops the half: level 1 allows one fort, levels 2 and 3 allow two, level 4
    // allows three.
    return 1 + alliance.level / 2;
}

std::int64_t countInRing(const std::vector<HeldFort>& forts, int ring)
{
    return std::ranges::count(forts, ring, [](const HeldFort& fort) { return fort.row->huan; });
}

// The one that the request names.
HeldFort ownFort(const Player& player, const Json& content)
{
    const FortId id(content["defId"].toInt());
    for (const HeldFort& fort : fortsOf(player.world(), require(player).id))
        if (fort.row->id == id)
            return fort;
    // Tells a fort that exists but isn't held by his alliance from an id that the configuration
    // doesn't know.
    throw Refusal{player.config().find(id) ? "NOT_USER_FORTRESS" : "NOT_FOUND_FORTRESS"};
}

Post postOf(const Player& member, const HeldFort& fort)
{
    // This fort is asked about first, since the query below finds any post, including the one
    // here.
    if (fort.castellan == member.id())
        return THIS_FORT;
    return member.db().has("SELECT 1 FROM alliance_fort WHERE castellan = ?", member.id()) ? ANOTHER_FORT
                                                                                           : NO_POST;
}

JsonWriter describeCooling(const World& world, const HeldFort& fort)
{
    // The rest of the wait in milliseconds, and 0 once it is over. A fort just taken has 0 stored,
    // so it never starts with a wait.
    return JsonWriter().member("cooling", std::max(0ms, fort.coolsUntil - world.now()).count());
}

void keepAndTell(const Player& by, const HeldFort& fort)
{
    // A new castellan gains the fort's buff and the former one loses it. Both are members, so
    // changing the properties of all covers the two of them.
    changePropertiesOfAll(by.world(), idOf(by), [&] {
        by.db().run("UPDATE alliance_fort SET castellan = ?, cools_until = ? WHERE fort = ?", fort.castellan,
                    fort.coolsUntil.count(), fort.row->id.number());
    });
    showCell(by.world(), {{fort.row->x, fort.row->y}});
}

// --- Requests ---

void listForts(Player& player, const Json&)
{
    const Alliance alliance = require(player);
    const std::vector<HeldFort> forts = fortsOf(player.world(), alliance.id);
    std::vector<JsonWriter> rings, list;
    for (const auto& [ring, most] : MOST_IN_RING)
        rings.push_back(JsonWriter()
                            .member("rim", ring)
                            .member("curNum", countInRing(forts, ring))
                            .member("totalNum", most));
    for (const HeldFort& fort : forts)
        list.push_back(
            JsonWriter()
                .member("x", fort.row->x)
                .member("y", fort.row->y)
                .member("mine", 1)
                .member("appointName", fort.castellan != 0 ? nameOf({player.world(), fort.castellan}) : ""));
    player.send(MsgCode::FAMILY_FORT_LIST, JsonWriter()
                                               .member("rimList", rings)
                                               .member("fortressNum", mostForts(alliance))
                                               .member("list", list));
}

void showPost(Player& player, const Json& content)
{
    const HeldFort fort = ownFort(player, content);
    std::vector<JsonWriter> members;
    for (const Player& member : membersOf(player.world(), idOf(player)))
        members.push_back(JsonWriter()
                              .member("uid", member.id())
                              .member("name", nameOf(member))
                              .member("faceIcon", faceOf(member))
                              .member("level", levelOf(member))
                              .member("power", powerOf(member))
                              .member("contribution", contributionOf(member))
                              .member("appoint", int(postOf(member, fort))));
    player.send(MsgCode::ALLIANCEFORTINFO_INIT, describeCooling(player.world(), fort).member("fm", members));
}

void appointCastellan(Player& player, const Json& content)
{
    const std::int64_t id = require(player, AllianceRight::AppointCastellan).id;
    HeldFort fort = ownFort(player, content);
    const Player member(player.world(), content["appointUid"].toInt());
    if (!areAllies(player, member))
        throw Refusal{"NOT_IN_FAMILY"};
    // An appointment at 12:00 blocks the next one until 13:00; at 13:00 sharp it is allowed again.
    if (fort.coolsUntil > player.now())
        throw Refusal{"FORTRESS_APPOINT_IN_COOLING"};
    // A lord holds one post at most. Being castellan of this very fort is no obstacle here.
    if (postOf(member, fort) == ANOTHER_FORT)
        throw Refusal{"FORTRESS_APPOINT_ONELY_ONE"};
    fort.castellan = member.id();
    fort.coolsUntil = player.now() + APPOINTMENT_COOLS;
    keepAndTell(player, fort);
    log(player.world(), id, AllianceLog::CastellanAppointed,
        {nameOf(player), nameOf(member), inEachLanguage(fort.row->name)});
    player.send(MsgCode::ALLIANCEFORTINFO_SEND,
                describeCooling(player.world(), fort).member("appointUid", member.id()));
}

void dismissCastellan(Player& player, const Json& content)
{
    require(player, AllianceRight::AppointCastellan);
    HeldFort fort = ownFort(player, content);
    // The wait is left as it was: dismissing someone 10 minutes after his appointment still leaves
    // 50 minutes before the next. If the post was vacant, the reply names 0.
    const std::int64_t former = std::exchange(fort.castellan, 0);
    keepAndTell(player, fort);
    player.send(MsgCode::ALLIANCEFORTINFO_GIVEUP,
                describeCooling(player.world(), fort).member("appointUid", former));
}

// --- What other features ask ---

void grant(Player& player, Properties& properties)
{
    // The fort's own bonus goes to each member, the buff only to the castellan, and only if the
    // fort has one. Both depend on the rows as they are now, so a write to them that skips
    // changePropertiesOfAll can leave members with old properties.
    for (const HeldFort& fort : fortsOf(player.world(), idOf(player))) {
        addTo(properties, fort.row->ext);
        if (fort.castellan == player.id() && fort.row->castellanBuff)
            addTo(properties, player.config()[fort.row->castellanBuff].effect);
    }
}

void writeBonuses(const Player& player, JsonWriter& reply)
{
    std::vector<JsonWriter> list;
    for (const HeldFort& fort : fortsOf(player.world(), idOf(player)))
        list.push_back(JsonWriter().member("frrId", fort.row->id));
    reply.member("list", list);
}

// He is no longer a member when this hook runs, so his former alliance has to be passed in. As
// grant looks only at forts of a lord's present alliance, the buff doesn't depend on this row any
// more, and a plain update is enough.
void vacatePost(const Player& player, std::int64_t former)
{
    for (const HeldFort& fort : fortsOf(player.world(), former))
        if (fort.castellan == player.id()) {
            player.db().run("UPDATE alliance_fort SET castellan = 0 WHERE fort = ?", fort.row->id.number());
            showCell(player.world(), {{fort.row->x, fort.row->y}});
        }
}

void releaseForts(World& world, std::int64_t id)
{
    // The loop runs over a list made beforehand, so deleting the rows on the way doesn't disturb
    // it. The alliance itself is already gone here; handing a fort to 0 doesn't look it up.
    for (const HeldFort& fort : fortsOf(world, id))
        handFortTo(world, fort.row->id, 0);
}

void setUpForts(Player& player, Words& words)
{
    World& world = player.world();
    const std::int64_t id = require(player).id, count = words.number();
    // The forts are counted anew for each candidate, because every handover changes the count.
    // Those already held count too, and those of other alliances are passed over. At level 5,
    // asking for 10 stops at 3, as hasRoomFor allows no more.
    for (const FortRow& fort : world.config().all<FortRow>())
        if (std::ssize(fortsOf(world, id)) < count && holderOf(world, fort.id) == 0 &&
            hasRoomFor(world, id, fort))
            handFortTo(world, fort.id, id);
}

// With the fort as primary key, it can't have two holders: a second row for it would be rejected.
const Feature feature({
    .name = "alliance forts",
    .tables = {"CREATE TABLE alliance_fort (fort INTEGER PRIMARY KEY, alliance INTEGER, castellan INTEGER,"
               " cools_until INTEGER)"},
    .requests = {{MsgCode::FAMILY_FORT_LIST, listForts},
                 {MsgCode::ALLIANCEFORTINFO_INIT, showPost},
                 {MsgCode::ALLIANCEFORTINFO_SEND, appointCastellan},
                 {MsgCode::ALLIANCEFORTINFO_GIVEUP, dismissCastellan}},
    .hooks = {Left{vacatePost}, Dissolved{releaseForts},
              BuffTab{WholeBuffKind::NEWWHOLEBUFF_FORT, writeBonuses},
              Setup{"alliance-forts", "COUNT", "the alliance holds so many forts, as far as it may",
                    setUpForts}},
    .grant = grant,
});

} // namespace

std::vector<HeldFort> fortsOf(const World& world, std::int64_t id)
{
    std::vector<HeldFort> forts;
    for (const DbRow& row :
         world.db().query("SELECT fort, castellan, cools_until FROM alliance_fort WHERE alliance = ?", id))
        if (const FortRow* const fort = world.config().find(FortId(row.integer(0))))
            forts.push_back({fort, row.integer(1), Millis(row.integer(2))});
    return forts;
}

std::int64_t holderOf(const World& world, FortId fort)
{
    return world.db().integer("SELECT alliance FROM alliance_fort WHERE fort = ?", fort.number());
}

bool hasRoomFor(const World& world, std::int64_t id, const FortRow& fort)
{
    const std::vector<HeldFort> forts = fortsOf(world, id);
    // Both limits must leave room. At level 6 four forts are allowed, so with four in ring 2 an
    // empty ring 5 is of no use; at level 20 eleven are allowed, yet a third in ring 5 is refused.
    // The alliance must exist, or value() throws.
    const auto limit = std::ranges::find(MOST_IN_RING, fort.huan, &std::pair<int, int>::first);
    return limit != std::end(MOST_IN_RING) && countInRing(forts, fort.huan) < limit->second &&
           std::ssize(forts) < mostForts(find(world, id).value());
}

// Doesn't ask whether there is room: that is up to the caller, through hasRoomFor.
void handFortTo(World& world, FortId fort, std::int64_t id)
{
    const std::int64_t former = holderOf(world, fort);
    // The old row has to go before the new one is inserted, as both have the same key. Each write
    // is wrapped for the alliance it concerns, so the former members lose the bonus and the new
    // ones gain it.
    changePropertiesOfAll(world, former,
                          [&] { world.db().run("DELETE FROM alliance_fort WHERE fort = ?", fort.number()); });
    if (id != 0) {
        changePropertiesOfAll(world, id, [&] {
            world.db().run("INSERT INTO alliance_fort VALUES (?, ?, 0, 0)", fort.number(), id);
        });
        log(world, id, AllianceLog::FortTaken, {concat(fort.number())});
    }
    // The hooks come after both writes, so holderOf already gives them the new holder; the former
    // one is known only from the argument.
    for (const FortHandedOver& hearer : hooks<FortHandedOver>())
        hearer.hear(world, world.config()[fort], former, id);
}

} // namespace realm::alliance
