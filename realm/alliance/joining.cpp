// The two ways into an alliance: a lord applies and is admitted, or is invited and agrees.
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"

namespace realm::alliance {
namespace {

// Runs both ways into an alliance and the conditions on them. An application waits in its table
// until a member with the Admit right judges it, an invitation until the guest agrees or declines.
// Both ways end in requireFreeToJoin and then join, whose hook endSearch clears whatever else the
// lord had open. The conditions are tested when he applies and again when he is let in, as much
// can change in between. The wait that beginWait sets holds off both ways until it is over.
constexpr int NOT_APPLIED = 0, APPLIED = 2, INVITED = 1;
constexpr int ACCEPTS = 1, RECRUITS = 1;
constexpr int ASKED_FOR = 0, POPS_UP = 1; // the `type` of a list of invitations
constexpr int MOST_CANDIDATES = 50;

Alliance allianceIn(const Player& player, const Json& content)
{
    // The client may name an alliance that has been dissolved since it was listed, which gives a
    // refusal here.
    if (std::optional<Alliance> alliance = find(player.world(), content["uid"].toInt()))
        return *std::move(alliance);
    throw Refusal{"FAMILY_IS_GONE"};
}

Millis waitOf(const Player& player)
{
    const Millis ends(player.db().integer("SELECT ends FROM alliance_wait WHERE lord = ?", player.id()));
    // An end that has passed would give a negative time, which tellWait would send on.
    return std::max(0ms, ends - player.now());
}

// --- Applications ---

bool hasApplied(const Player& player, std::int64_t id)
{
    return player.db().has("SELECT 1 FROM alliance_application WHERE alliance = ? AND lord = ?", id,
                           player.id());
}

JsonWriter applications(World& world, std::int64_t id)
{
    std::vector<JsonWriter> list;
    for (const Player& applicant : applicantsOf(world, id))
        list.push_back(describe(applicant, "nickName", "leve"));
    return JsonWriter().member("list", list);
}

void tellAdmitters(World& world, std::int64_t id, MsgCode code, const JsonWriter& content)
{
    for (const Player& member : membersOf(world, id))
        if (hasRight(degreeOf(member), AllianceRight::Admit))
            member.send(code, content);
}

void tellApplications(World& world, std::int64_t id)
{
    // An empty list is not sent. That the last application is gone is told by endApplication
    // instead.
    if (!applicantsOf(world, id).empty())
        tellAdmitters(world, id, MsgCode::FAMILY_INVITE_LIST, applications(world, id));
}

void endApplication(const Player& applicant, std::int64_t id)
{
    applicant.db().run("DELETE FROM alliance_application WHERE alliance = ? AND lord = ?", id,
                       applicant.id());
    // The admitters get only the uid of the lord to strike off, not the whole list. The applicant
    // himself hears nothing here; judge tells him if he is turned down.
    tellAdmitters(applicant.world(), id, MsgCode::FAMILY_APPLY_INVITE,
                  JsonWriter().member("uid", applicant.id()));
}

void tellStatus(const Player& applicant, std::int64_t id, int status)
{
    applicant.send(MsgCode::FAMILY_APPLY, JsonWriter().member("uid", id).member("status", status));
}

void listAlliances(Player& player, const Json&)
{
    std::vector<Alliance> alliances = all(player.world());
    // Alliances that do not recruit are left out, as apply would refuse them.
    std::erase_if(alliances, [](const Alliance& alliance) { return !alliance.recruits; });
    std::ranges::stable_sort(alliances, {},
                             [&](const Alliance& alliance) { return powerOf(player.world(), alliance.id); });
    std::vector<JsonWriter> list;
    // The size is read before the entry is added, so `sort` counts from 1.
    for (const Alliance& alliance : alliances)
        list.push_back(describe(player.world(), alliance)
                           .member("appalyStatus", hasApplied(player, alliance.id) ? APPLIED : NOT_APPLIED)
                           .member("sort", list.size() + 1));
    did(player, "seekAlliance");
    player.send(MsgCode::FAMILY_LIST, JsonWriter().member("list", list));
}

void apply(Player& player, const Json& content)
{
    const Alliance alliance = allianceIn(player, content);
    // Every test, the hooks of other features included, comes before the INSERT, so a refused lord
    // leaves no row behind.
    requireFreeToJoin(player, alliance);
    if (!alliance.recruits)
        throw Refusal{"FAMILY_NOT_RECRUITING"};
    if (levelOf(player) < alliance.minLevel)
        throw Refusal{"FAMILY_APPLY_LEVEL_SATISFY"};
    if (powerOf(player) < alliance.minPower)
        throw Refusal{"FAMILY_APPLY_POWER_SATISFY"};
    for (const MayApply& other : hooks<MayApply>())
        other.check(player, alliance);
    // Applying twice leaves one row, as the pair is UNIQUE; the lord and the admitters are told
    // again all the same.
    player.db().run("INSERT OR IGNORE INTO alliance_application VALUES (?, ?)", alliance.id, player.id());
    did(player, "applyToAlliance", 1, alliance.id);
    tellStatus(player, alliance.id, APPLIED);
    tellApplications(player.world(), alliance.id);
}

void listApplications(Player& player, const Json&)
{
    const Alliance alliance = require(player, AllianceRight::Admit);
    player.send(MsgCode::FAMILY_INVITE_LIST, applications(player.world(), alliance.id));
}

void judge(Player& player, const Json& content)
{
    const Alliance alliance = require(player, AllianceRight::Admit);
    const Player applicant(player.world(), content["uid"].toInt());
    // Another admitter may have judged him meanwhile, or he may have joined elsewhere, which ends
    // his applications.
    if (!hasApplied(applicant, alliance.id))
        throw Refusal{"FAMILY_APPLICATION_GONE"};
    // The application ends whatever the verdict, and any number other than ACCEPTS turns him down.
    endApplication(applicant, alliance.id);
    if (content["RefuseAggree"].toInt() != ACCEPTS)
        return tellStatus(applicant, alliance.id, NOT_APPLIED);
    // Since he applied he may have joined another alliance, or this one may have filled up. His
    // level and power are not compared with the limits again here.
    requireFreeToJoin(applicant, alliance);
    join(applicant, alliance.id);
}

// --- Invitations ---

bool isInvited(const Player& player, std::int64_t id)
{
    return player.db().has("SELECT 1 FROM alliance_invitation WHERE alliance = ? AND lord = ?", id,
                           player.id());
}

void tellInvitations(const Player& player, int type)
{
    std::vector<JsonWriter> list;
    for (const Alliance& alliance : invitationsOf(player))
        list.push_back(describe(player.world(), alliance));
    player.send(MsgCode::FAMILY_REQUEST_LIST, JsonWriter().member("type", type).member("list", list));
}

// The strongest first.
std::vector<Player> lordsWithoutAlliance(World& world)
{
    // The id decides between lords of equal power, so that the order does not shift from one
    // request to the next.
    return lordsFrom(world, "SELECT id FROM lord WHERE id NOT IN (SELECT lord FROM alliance_member)"
                            " ORDER BY power DESC, id");
}

void listCandidates(Player& player, const Json&)
{
    const Alliance alliance = require(player, AllianceRight::Invite);
    const std::vector<Player> lords = lordsWithoutAlliance(player.world());
    std::vector<JsonWriter> list;
    // The lords come sorted, so the cut leaves the 50 strongest. An invited one gets status 1, the
    // same value as INVITED.
    for (const Player& lord : lords | std::views::take(MOST_CANDIDATES))
        list.push_back(describe(lord).member("status", int(isInvited(lord, alliance.id))));
    player.send(MsgCode::FAMILY_REQUEST_INIT, JsonWriter().member("list", list));
}

void invite(const Player& host, const Player& guest)
{
    // The right is tested here and not by the callers, so every way of inviting needs Invite;
    // inviteAll needs InviteAll besides.
    const std::int64_t id = require(host, AllianceRight::Invite).id;
    if (nameOf(guest).empty())
        throw Refusal{"NOT_FOUND_PLAYER"};
    if (idOf(guest) != 0)
        throw Refusal{"HAVE_FAMILY"};
    // One who is already invited gets no second row, which UNIQUE would reject, and no second
    // pop-up. The host is answered with INVITED either way.
    if (!isInvited(guest, id)) {
        host.db().run("INSERT INTO alliance_invitation VALUES (?, ?)", id, guest.id());
        did(host, "inviteToAlliance");
        tellInvitations(guest, POPS_UP);
    }
    host.send(MsgCode::FAMILY_REQUEST, JsonWriter().member("uid", guest.id()).member("status", INVITED));
}

void inviteCandidate(Player& player, const Json& content)
{
    invite(player, {player.world(), content["uid"].toInt()});
}

void inviteByName(Player& player, const Json& content)
{
    invite(player, {player.world(), findLord(player.world(), content["name"].toText())});
    player.send(MsgCode::FAMILY_INVITE_NAME);
}

void inviteAll(Player& player, const Json&)
{
    const Alliance alliance = require(player, AllianceRight::InviteAll);
    // The guests are gathered before anything is paid, so that a search that finds nobody costs
    // nothing. Those already invited are left out, as invite would do nothing new for them.
    std::vector<Player> guests;
    for (const Player& lord : lordsWithoutAlliance(player.world()))
        if (!isInvited(lord, alliance.id))
            guests.push_back(lord);
    if (guests.empty())
        throw Refusal{"FAMILY_NOBODY_TO_INVITE"};
    // The price does not depend on the number of guests.
    payDiamonds(player, INVITE_ALL_PRICE);
    for (const Player& guest : guests)
        invite(player, guest);
}

void answerInvitation(Player& player, const Json& content)
{
    const Alliance alliance = allianceIn(player, content);
    if (content["agree"].toBool()) {
        // Agreeing takes an open invitation, as otherwise nobody would have to apply. Declining
        // takes none: without a row the DELETE does nothing, and the answer is sent all the same.
        if (!isInvited(player, alliance.id))
            throw Refusal{"FAMILY_NOT_INVITED"};
        requireFreeToJoin(player, alliance);
        // The invitation is not deleted here, because endSearch removes it along with the lord's
        // others.
        join(player, alliance.id);
    } else {
        player.db().run("DELETE FROM alliance_invitation WHERE alliance = ? AND lord = ?", alliance.id,
                        player.id());
    }
    player.send(MsgCode::FAMILY_AGREE, JsonWriter().member("uid", alliance.id));
}

// --- Recruitment ---

void switchRecruitment(Player& player, const Json& content)
{
    Alliance alliance = require(player, AllianceRight::Admit);
    // Any number but 1 closes the alliance to applications. The answer uses 1 for open and 2 for
    // closed, not 0.
    alliance.recruits = content["recruit"].toInt() == RECRUITS;
    keepAndTell(player.world(), alliance);
    player.send(MsgCode::FAMILY_RECRUIT_OPEN, JsonWriter().member("recruit", alliance.recruits ? 1 : 2));
}

void setLimits(Player& player, const Json& content)
{
    Alliance alliance = require(player, AllianceRight::Admit);
    // Clamped as 64 bits before it becomes an int: 5000000000 turns into HIGHEST_JOIN_LEVEL, where
    // narrowing first would give an unrelated number. Negative limits become 0.
    alliance.minLevel = int(std::clamp<std::int64_t>(content["minLevel"].toInt(), 0, HIGHEST_JOIN_LEVEL));
    alliance.minPower = std::max<std::int64_t>(content["minPower"].toInt(), 0);
    alliance.needsPack = content["needBuyPackage"].toInt() == 1;
    // What has been changed so far is a local copy, so this refusal leaves the stored limits as
    // they were, level and power included.
    if (alliance.needsPack && alliance.level < PACK_LEVEL)
        throw Refusal{"SET_JOINPAK_LEVEL_NOT_ENOUGH", {concat(PACK_LEVEL)}};
    keepAndTell(player.world(), alliance);
    player.send(MsgCode::FAMILY_SET_RESTRI, JsonWriter().member("isSuccess", true));
}

// --- The rest ---

void tellWait(Player& player, const Json&)
{
    // Rounded up, so that a wait with 1 ms left is told as 1 second and 0 means that it is over.
    player.send(MsgCode::ALLIANCE_CD,
                JsonWriter().member("time", std::chrono::ceil<std::chrono::seconds>(waitOf(player)).count()));
}

void showAlliance(Player& player, const Json& content)
{
    player.send(MsgCode::RANK_FAMILY_INFO, describe(player.world(), allianceIn(player, content)));
}

void tell(Player& player)
{
    if (!invitationsOf(player).empty())
        tellInvitations(player, ASKED_FOR);
    // The right is tested first because listApplications requires it, and a lord without it should
    // simply be told nothing.
    if (hasRight(degreeOf(player), AllianceRight::Admit))
        listApplications(player, {});
}

void endSearch(const Player& player, std::int64_t)
{
    // The applications end one by one, so that the admitters of each alliance hear of it. The
    // invitations go in one statement, without a word to their hosts.
    for (const Alliance& alliance : all(player.world()))
        if (hasApplied(player, alliance.id))
            endApplication(player, alliance.id);
    player.db().run("DELETE FROM alliance_invitation WHERE lord = ?", player.id());
}

void forget(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance_application WHERE alliance = ?", id);
    // RETURNING names the guests whose invitations were just deleted; each then gets the list of
    // those that remain.
    for (const Player& guest :
         lordsFrom(world, "DELETE FROM alliance_invitation WHERE alliance = ? RETURNING lord", id))
        tellInvitations(guest, ASKED_FOR);
}

// Applications and invitations are sorted by rowid, so their tables must keep it and cannot be
// made WITHOUT ROWID like those of the calls for help.
const Feature feature({
    .name = "alliance joining",
    .tables = {"CREATE TABLE alliance_application (alliance INTEGER, lord INTEGER, UNIQUE (alliance, lord))",
               "CREATE TABLE alliance_invitation (alliance INTEGER, lord INTEGER, UNIQUE (lord, alliance))",
               "CREATE TABLE alliance_wait (lord INTEGER PRIMARY KEY, ends INTEGER)"},
    .requests = {{MsgCode::ALLIANCE_CD, tellWait},
                 {MsgCode::FAMILY_LIST, listAlliances},
                 {MsgCode::RANK_FAMILY_INFO, showAlliance},
                 {MsgCode::FAMILY_APPLY, apply},
                 {MsgCode::FAMILY_INVITE_LIST, listApplications},
                 {MsgCode::FAMILY_APPLY_INVITE, judge},
                 {MsgCode::FAMILY_REQUEST_INIT, listCandidates},
                 {MsgCode::FAMILY_REQUEST, inviteCandidate},
                 {MsgCode::FAMILY_INVITE_NAME, inviteByName},
                 {MsgCode::FAMILY_INVITE_ALL, inviteAll},
                 {MsgCode::FAMILY_REQUEST_LIST,
                  [](Player& player, const Json&) { tellInvitations(player, ASKED_FOR); }},
                 {MsgCode::FAMILY_AGREE, answerInvitation},
                 {MsgCode::FAMILY_RECRUIT_OPEN, switchRecruitment},
                 {MsgCode::FAMILY_SET_RESTRI, setLimits}},
    .hooks = {Joined{endSearch}, Dissolved{forget}, Changed{tellApplications}},
    .tell = tell,
});

} // namespace

// Stops at the first condition that fails, so a lord with several obstacles hears of one at a
// time. In judge it tests the applicant, though the refusal goes out from the admitter's request.
void requireFreeToJoin(const Player& player, const Alliance& alliance)
{
    if (idOf(player) != 0)
        throw Refusal{"HAVE_FAMILY"};
    if (waitOf(player) > 0ms)
        throw Refusal{"FAMILY_JOIN_TOO_SOON"};
    if (alliance.dissolvedAt != 0ms)
        throw Refusal{"CAN_NOT_JOIN_FAMILY_BY_DISSOLUTION"};
    // With room for 30, an alliance of 29 takes one more and one of 30 takes none.
    if (std::ssize(membersOf(player.world(), alliance.id)) >= levelOf(player.world(), alliance).maxMember)
        throw Refusal{"FAMILY_MAX_PLAYER"};
    for (const MayJoin& other : hooks<MayJoin>())
        other.check(player, alliance);
}

void beginWait(const Player& player)
{
    // A lord has one row, so leaving again replaces the old end with one counted from now.
    player.db().run("INSERT OR REPLACE INTO alliance_wait VALUES (?, ?)", player.id(),
                    (player.now() + WAIT_AFTER_LEAVING).count());
}

std::vector<Player> applicantsOf(World& world, std::int64_t id)
{
    // The rowid grows with each INSERT, so whoever applied first stands first.
    return lordsFrom(world, "SELECT lord FROM alliance_application WHERE alliance = ? ORDER BY rowid", id);
}

std::vector<Alliance> invitationsOf(const Player& player)
{
    std::vector<Alliance> alliances;
    for (const DbRow& row : player.db().query(
             "SELECT alliance FROM alliance_invitation WHERE lord = ? ORDER BY rowid DESC", player.id()))
        alliances.push_back(find(player.world(), row.integer(0)).value());
    return alliances;
}

} // namespace realm::alliance
