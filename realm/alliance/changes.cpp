/*
 * Stores each change to an alliance or its membership in the database first, then tells the
 * members and runs the hooks of other features. Whatever can alter a lord's properties, such as
 * joining, leaving, a new degree or a new level, runs inside the function handed to
 * changeProperties. Messages to members read the tables again, so they must follow the write.
 * Leaving can end in dissolution, which has hooks of its own.
 */
#include "realm/alliance/changes.hpp"

#include "net/codes.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"

namespace realm::alliance {
namespace {

void tellMembers(World& world, std::int64_t id)
{
    for (const Player& member : presentMembers(world, id))
        tellAlliance(member);
}

void reportChange(World& world, std::int64_t id)
{
    for (const Changed& feature : hooks<Changed>())
        feature.hear(world, id);
}

void dissolve(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance WHERE id = ?", id);
    for (const Dissolved& feature : hooks<Dissolved>())
        feature.hear(world, id);
}

} // namespace

// Taken by value because keep may write a new id into it. The caller never sees that id, so
// establish calls keep itself.
void keepAndTell(World& world, Alliance alliance)
{
    keep(world, alliance);
    tellMembers(world, alliance.id);
}

void changeLooks(World& world, const Alliance& alliance)
{
    keepAndTell(world, alliance);
    // Goes through all members, not just those signed in, because others see the cell of an absent
    // lord too.
    for (const Player& member : membersOf(world, alliance.id)) {
        tellBelonging(member);
        showCell(world, {homeOf(member)});
    }
    reportChange(world, alliance.id);
}

void gainExp(World& world, std::int64_t id, std::int64_t exp)
{
    Alliance alliance = find(world, id).value();
    const int before = alliance.level;
    const int highest = int(world.config().all<AllianceLevelRow>().size());
    alliance.exp += exp;
    // The price is that of the level being left, so it is subtracted before the level rises. If
    // level 1 asks 100 and level 2 asks 150, then 270 at level 1 becomes level 3 with 20 over.
    while (alliance.level < highest && alliance.exp >= levelOf(world, alliance).exp) {
        alliance.exp -= levelOf(world, alliance).exp;
        ++alliance.level;
    }
    if (alliance.level == highest)
        alliance.exp = levelOf(world, alliance).exp; // nothing is missing for another one
    if (alliance.level == before)
        return keepAndTell(world, alliance);
    log(world, id, AllianceLog::LevelReached, {concat(alliance.level)});
    changePropertiesOfAll(world, id, [&] { changeLooks(world, alliance); });
}

void changePropertiesOfAll(World& world, std::int64_t id, const std::function<void()>& alter)
{
    changeProperties(membersOf(world, id), alter);
}

void changeActivity(World& world, std::int64_t id, std::int64_t points)
{
    Alliance alliance = find(world, id).value();
    // Points may be negative, to spend. With 30 in hand, -50 is refused before anything is stored;
    // with a maximum of 1000, 950 and 80 more give 1000, and the rest is lost.
    if (alliance.activity + points < 0)
        throw Refusal{"ACTIVE_CONTRIBUTION_NOT_ENOUGH"};
    alliance.activity = std::min(alliance.activity + points, levelOf(world, alliance).maxActive);
    keepAndTell(world, alliance);
}

void join(const Player& player, std::int64_t id, Degree degree)
{
    World& world = player.world();
    changeProperties(player, [&] {
        player.db().run("INSERT INTO alliance_member VALUES (?, ?, ?, 0, ?)", player.id(), id, int(degree),
                        player.now().count());
    });
    log(world, id, degree == DEGREE_LEADER ? AllianceLog::Founded : AllianceLog::Joined, {nameOf(player)});
    tellBelonging(player);
    tellMembership(player);
    tellMembers(world, id);
    tellMemberList(world, id);
    showOnMap(player);
    for (const Joined& other : hooks<Joined>())
        other.hear(player, id);
}

void leave(const Player& player)
{
    World& world = player.world();
    // Read before the row is deleted: afterwards he has no alliance to ask for.
    const std::int64_t id = require(player).id;
    changeProperties(player,
                     [&] { player.db().run("DELETE FROM alliance_member WHERE lord = ?", player.id()); });
    tellBelonging(player);
    sendToMembers(world, id, MsgCode::MSG_FAMILY_UPDATA_MEMBER_LIST, JsonWriter().member("uid", player.id()));
    tellMembers(world, id);
    showOnMap(player);
    for (const Left& other : hooks<Left>())
        other.hear(player, id);
    // Comes last, so that the hooks of Left still find the alliance, while those of Dissolved get
    // only the id of one already deleted.
    if (membersOf(world, id).empty())
        dissolve(world, id);
}

void setDegree(const Player& member, Degree degree)
{
    changeProperties(member, [&] {
        member.db().run("UPDATE alliance_member SET degree = ? WHERE lord = ?", int(degree), member.id());
    });
    tellMembership(member);
    reportChange(member.world(), idOf(member));
}

} // namespace realm::alliance
