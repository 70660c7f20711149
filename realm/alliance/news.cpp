// What lords are told of their alliance, of its members and of other alliances.
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/presence.hpp"
#include "realm/profile.hpp"

namespace realm::alliance {
namespace {

// Describes lords, members and alliances as JSON and sends it to those concerned. At a tell the
// player first gets his belonging, then his own member record, then the alliance's page; the
// member list goes to the whole alliance through sendToMembers. The describing functions build on
// each other: describe gives a lord's basic entry, describeMember adds rank, contribution and what
// InMember hooks write, and memberList gathers those records. A lord without an alliance is
// described with a default Alliance, whose id 0 says so.
JsonWriter describeMember(const Player& member)
{
    JsonWriter record = describe(member);
    record.member("degree", int(degreeOf(member)))
        .member("contribution", contributionOf(member))
        .member("lastlogout", lastLogoutOf(member).count());
    for (const InMember& feature : hooks<InMember>())
        feature.write(member, record);
    return record;
}

void describeLord(Player& player, JsonWriter& record)
{
    const Alliance alliance = of(player).value_or(Alliance());
    record.member("familyUid", alliance.id).member("familyName", alliance.name);
    if (alliance.id != 0)
        record.member("degree", int(degreeOf(player)));
}

// Also a client that has lost its connection for a while learns what has happened.
void tell(Player& player)
{
    // Comes before the check because a lord without an alliance has to learn that too. The other
    // two need one: tellAlliance calls require.
    tellBelonging(player);
    if (idOf(player) == 0)
        return;
    tellMembership(player);
    tellAlliance(player);
}

void settle(Player& player)
{
    if (idOf(player) != 0)
        player.sendIfNew(MsgCode::FAMILY_MEMBER, describeMember(player));
}

// His allies read it in the list of members, and a leader's also on the alliance's page.
void tellNewName(const Player& lord, const Deed& deed)
{
    if (deed.kind != "changeName" || idOf(lord) == 0)
        return;
    // Done for a rename of any member, since nothing here asks whether he leads; it matters for a
    // leader, whose name describe writes as ownerName.
    keepAndTell(lord.world(), require(lord));
    tellMemberList(lord.world(), idOf(lord));
}

const Feature feature({
    .name = "alliance news",
    .requests = {{MsgCode::FAMILY_INIT, [](Player& player, const Json&) { tellAlliance(player); }}},
    .hooks = {LordOnMap{writeAllianceOf}, Hears{tellNewName}},
    .tell = tell,
    .describe = describeLord,
    .settle = settle,
    .comesFirst = 10, // a client must know its alliance before it hears more of it
});

} // namespace

void tellBelonging(const Player& player)
{
    const Alliance alliance = of(player).value_or(Alliance());
    player.send(MsgCode::FAMILY_UPDATA_INFO,
                JsonWriter().member("familyUid", alliance.id).member("familyName", alliance.name));
}

void tellMembership(const Player& member)
{
    member.send(MsgCode::FAMILY_MEMBER, describeMember(member));
}

void writeAllianceOf(const Player& lord, JsonWriter& entry)
{
    // Without an alliance the flag is set to 0 explicitly, not left to the struct's default. The
    // degree is written in that case too, unlike in describeLord.
    const Alliance alliance = of(lord).value_or(Alliance{.flag = 0});
    entry.member("familyName", alliance.name)
        .member("shorName", alliance.shortName)
        .member("familyFlag", alliance.flag)
        .member("degree", int(degreeOf(lord)));
}

void sendToMembers(World& world, std::int64_t id, MsgCode code, const JsonWriter& content,
                   std::int64_t except, Link link)
{
    for (const Player& member : membersOf(world, id))
        if (member.id() != except)
            member.on(link).send(code, content);
}

JsonWriter describe(const Player& player, std::string_view nameKey, std::string_view levelKey)
{
    return entryAt(homeOf(player))
        .member("uid", player.id())
        .member(nameKey, nameOf(player))
        .member("faceIcon", faceOf(player))
        .member(levelKey, levelOf(player))
        .member("power", powerOf(player));
}

JsonWriter describe(World& world, const Alliance& alliance)
{
    const AllianceLevelRow& level = levelOf(world, alliance);
    // recruit is 1 for yes and 2 for no, while needBuyPackage is a plain 0 or 1. levelExp and
    // maxMember belong to the row of the level, not to the alliance.
    return JsonWriter()
        .member("uid", alliance.id)
        .member("name", alliance.name)
        .member("shorName", alliance.shortName)
        .member("ownerName", nameOf(leaderOf(world, alliance.id)))
        .member("notice", noticeOf(world, alliance))
        .member("familyFlag", alliance.flag)
        .member("level", alliance.level)
        .member("exp", alliance.exp)
        .member("levelExp", level.exp)
        .member("power", powerOf(world, alliance.id))
        .member("memberNumber", membersOf(world, alliance.id).size())
        .member("maxMember", level.maxMember)
        .member("recruit", alliance.recruits ? 1 : 2)
        .member("minLevel", alliance.minLevel)
        .member("minPower", alliance.minPower)
        .member("needBuyPackage", int(alliance.needsPack))
        .member("buyPackageLevelLimit", PACK_LEVEL);
}

void tellAlliance(const Player& member)
{
    const Alliance alliance = require(member);
    JsonWriter record = describe(member.world(), alliance);
    record.member("freeFlagNum", alliance.freeFlags)
        .member("nowActive", alliance.activity)
        .member("maxActive", levelOf(member.world(), alliance).maxActive)
        .member("quitTime", WAIT_AFTER_LEAVING / 1s)
        .member("time", dissolutionTime(member.world(), alliance));
    for (const InRecord& other : hooks<InRecord>())
        other.write(member, record);
    member.send(MsgCode::FAMILY_INIT, record);
}

JsonWriter memberList(World& world, const Alliance& alliance)
{
    std::vector<JsonWriter> members;
    for (const Player& member : membersOf(world, alliance.id))
        members.push_back(describeMember(member));
    JsonWriter list;
    // The key is left out when no handover is pending; otherwise it holds the time that remains.
    if (alliance.heir != 0)
        list.member("abdicate", (alliance.handedOverAt - world.now()).count());
    return list.member("list", members);
}

void tellMemberList(World& world, std::int64_t id)
{
    // value() throws for an id without an alliance, so the alliance must still exist. The list is
    // built once and sent alike to each member.
    sendToMembers(world, id, MsgCode::MSG_FAMILY_INIT_MEMBER_LIST,
                  memberList(world, find(world, id).value()));
}

std::int64_t dissolutionTime(const World& world, const Alliance& alliance)
{
    // 0ms stands for no dissolution and goes out as -1, which keeps it apart from one that is due
    // just now, where the difference is 0.
    return alliance.dissolvedAt == 0ms ? -1 : (alliance.dissolvedAt - world.now()).count();
}

void showOnMap(const Player& lord)
{
    // A set, so that someone who watches several of his tiles gets one view; he himself is in it
    // even if he watches none of them.
    std::set<std::int64_t> viewers{lord.id()};
    std::vector<Tile> tiles = landsOf(lord);
    tiles.push_back(homeOf(lord));
    for (const Tile tile : tiles)
        for (const Player& watcher : watchersOf(lord.world(), {tile}))
            viewers.insert(watcher.id());
    // Going through signedIn leaves out those who aren't there to receive a view, the lord himself
    // included.
    for (const std::int64_t viewer : lord.world().signedIn())
        if (viewers.contains(viewer))
            showView({lord.world(), viewer});
}

} // namespace realm::alliance
