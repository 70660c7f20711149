// Ranks, and the ways out: leaving, being expelled, dissolving. To hand an alliance over or to dissolve it
// takes a while, in which its leader can think again.
#include "net/codes.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/presence.hpp"

namespace realm::alliance {
namespace {

// Changes ranks and takes members out of an alliance. Two steps wait for a timer of the realm: a
// new leader is first recorded as heir, and a dissolution first gets a time, so both can be called
// off. setHeir and switchDissolution keep the stored time and its timer in step. Leaving and
// dissolving both pass through walkOut, which also begins the wait; the expelled go without one.
constexpr std::string_view HANDS_OVER = "alliance is handed over", DISSOLVES = "alliance is dissolved";
constexpr Millis SECOND_THOUGHTS = 30min;
constexpr MailTemplateId MAIL_OF_EXPULSION{2701}; // for one who is away

void listMembers(Player& player, const Json&)
{
    player.send(MsgCode::MSG_FAMILY_INIT_MEMBER_LIST, memberList(player.world(), require(player)));
}

// Whom the request names, if he is the asker's to manage.
Player subordinateIn(const Player& player, const Json& content)
{
    require(player, AllianceRight::Appoint);
    const Player member(player.world(), content["uid"].toInt());
    // The alliance is tested before the rank, as degrees can only be compared within one alliance.
    if (!areAllies(player, member))
        throw Refusal{"NOT_IN_FAMILY"};
    if (!mayManage(degreeOf(player), degreeOf(member)))
        throw Refusal{"FAMILY_NOT_DEGREE"};
    return member;
}

// --- Ranks ---

// 0 for nobody.
void setHeir(World& world, Alliance alliance, std::int64_t heir)
{
    // The heir, the time and the timer have to change together. The alliance is stored whole, so a
    // caller must pass it as it stands now, or newer changes would be overwritten.
    alliance.heir = heir;
    alliance.handedOverAt = heir != 0 ? world.now() + SECOND_THOUGHTS : 0ms;
    keep(world, alliance);
    if (heir != 0)
        world.setTimer(HANDS_OVER, alliance.id, alliance.handedOverAt);
    else
        world.stopTimer(HANDS_OVER, alliance.id);
    tellMemberList(world, alliance.id);
}

void appoint(Player& player, const Json& content)
{
    const Player member = subordinateIn(player, content);
    const Alliance alliance = require(player);
    const Degree from = degreeOf(member);
    const auto to =
        Degree(std::clamp<std::int64_t>(content["degree"].toInt(), DEGREE_NONE, DEGREE_MEMBER + 1));
    if (!mayAppoint(degreeOf(player), from, to, alliance.heir != 0))
        throw Refusal{"FAMILY_NOT_DEGREE"};
    if (to == DEGREE_LEADER && isCaptive(member))
        throw Refusal{"CAPTIVE_CANT_SETOWNER"};
    // Nobody becomes leader at once: the heir keeps his rank until finishHandOver runs 30 min
    // later.
    if (to == DEGREE_LEADER)
        return setHeir(player.world(), alliance, member.id());
    setDegree(member, to);
    // A lower number is a higher rank, so to < from is a promotion.
    log(player.world(), alliance.id, to < from ? AllianceLog::Promoted : AllianceLog::Demoted,
        {nameOf(player), nameOf(member), concat(int(to))});
    tellMemberList(player.world(), alliance.id);
}

void cancelHandOver(Player& player, const Json&)
{
    setHeir(player.world(), require(player, AllianceRight::HandOver), 0);
}

void finishHandOver(World& world, std::int64_t id)
{
    const Alliance alliance = find(world, id).value();
    const Player heir(world, alliance.heir);
    if (!isCaptive(heir)) { // he may have fallen meanwhile
        // Logged before the change, while leaderOf still gives the old leader.
        log(world, id, AllianceLog::HandedOver, {nameOf(leaderOf(world, id)), nameOf(heir)});
        makeLeader(heir);
    }
    // Done even if the heir has fallen, so that the hand-over is dropped and not tried again.
    setHeir(world, alliance, 0);
}

void loseHeir(const Player& player, std::int64_t id)
{
    // Runs for everyone who leaves, but acts only for the heir. Otherwise the timer could make a
    // lord leader who is no longer a member.
    if (const Alliance alliance = find(player.world(), id).value(); alliance.heir == player.id())
        setHeir(player.world(), alliance, 0);
}

// --- The ways out ---

void expel(Player& player, const Json& content)
{
    const Player member = subordinateIn(player, content);
    log(player.world(), idOf(player), AllianceLog::Expelled, {nameOf(player), nameOf(member)});
    // This must come before leave, as the mail names the alliance that he is still in.
    if (!isNeighbour(member) && lastLogoutOf(member) != 0ms)
        mail(member, MAIL_OF_EXPULSION, {}, {nameOf(player), require(member).name});
    leave(member);
    player.send(MsgCode::FAMILY_BE_KICK, JsonWriter().member("uid", member.id()));
    member.send(MsgCode::FAMILY_NOT_INFOR_HINT, JsonWriter().member("alertId", int(ALERT_EXPELLED)));
}

void walkOut(const Player& player)
{
    // Logged before leave, while idOf still gives the alliance.
    log(player.world(), idOf(player), AllianceLog::Left, {nameOf(player)});
    player.send(MsgCode::FAMILY_MEMBER_ESC, JsonWriter().member("isSuccess", true));
    leave(player);
    beginWait(player);
}

void switchDissolution(const Player& leader, Alliance alliance)
{
    World& world = leader.world();
    // The same request starts and stops it: the first sets the time 30 min ahead, another one
    // before then clears it.
    if (alliance.dissolvedAt == 0ms) {
        alliance.dissolvedAt = world.now() + SECOND_THOUGHTS;
        world.setTimer(DISSOLVES, alliance.id, alliance.dissolvedAt);
    } else {
        alliance.dissolvedAt = 0ms;
        world.stopTimer(DISSOLVES, alliance.id);
    }
    keep(world, alliance);
    leader.send(MsgCode::FAMILY_MEMBER_DISMISS,
                JsonWriter().member("time", dissolutionTime(world, alliance)));
}

void askToLeave(Player& player, const Json&)
{
    const Alliance alliance = require(player);
    // Once a dissolution is running, this request calls it off, so the hooks that may keep a lord
    // from leaving are not asked.
    if (alliance.dissolvedAt == 0ms)
        for (const MayLeave& other : hooks<MayLeave>())
            other.check(player);
    if (!hasRight(degreeOf(player), AllianceRight::Dissolve))
        return walkOut(player);
    // A leader can dissolve only an alliance in which he is alone. While the time runs
    // requireFreeToJoin lets nobody in, so this does not stand in the way of calling it off.
    if (membersOf(player.world(), alliance.id).size() > 1)
        throw Refusal{"FAMILY_HAND_OVER_FIRST"};
    switchDissolution(player, alliance);
}

void finishDissolution(World& world, std::int64_t id)
{
    // Read once beforehand, as each walkOut takes a member away.
    const std::vector<Player> members = membersOf(world, id);
    for (const Player& member : members | std::views::reverse)
        walkOut(member);
}

const Feature feature({
    .name = "alliance members",
    .requests = {{MsgCode::MSG_FAMILY_INIT_MEMBER_LIST, listMembers},
                 {MsgCode::FAMILY_SET_DEGREE, appoint},
                 {MsgCode::FAMILY_SET_CANCELL, cancelHandOver},
                 {MsgCode::FAMILY_KICK, expel},
                 {MsgCode::FAMILY_MEMBER_ESC, askToLeave}},
    .realmTimers = {{HANDS_OVER, finishHandOver}, {DISSOLVES, finishDissolution}},
    .hooks = {Left{loseHeir}},
});

} // namespace

void makeLeader(const Player& member)
{
    // The old leader steps down first: once the new one has the rank as well, leaderOf would have
    // two to choose from.
    setDegree(leaderOf(member.world(), idOf(member)), DEGREE_DEPUTY);
    setDegree(member, DEGREE_LEADER);
    keepAndTell(member.world(), require(member));
}

} // namespace realm::alliance
