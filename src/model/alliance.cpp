// The lord's alliance, its members and those who might join it.
#include "model/alliance.hpp"

#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "model/chat.hpp"
#include "model/events.hpp"
#include "model/reconnect.hpp"
#include "net/msg/alliance.hpp"

namespace {

AlliancePart& partOf(Session& session)
{
    return session.user.get<AlliancePart>();
}

// --- Belonging ---

void familyupdatainfor(Session& session, const Content& c)
{
    HomePart& home = session.user.home;
    const AllianceId former = home.familyUid;
    take(c["familyUid"], home.familyUid);
    take(c["familyName"], home.familyName);
    if (home.familyUid == former)
        return;
    session.user.get<AlliancesPart>() = {};
    if (former.number() <= 0)
        return;
    partOf(session) = {};
    home.degree.reset();
    session.signals.raise(AllianceLeft{});
}

// Which alliance he is in changes only with the message above.
void familyMemberEsc(Session& session, const Content& c)
{
    if (!hasLeftAlliance(c))
        return;
    AlliancePart& part = partOf(session);
    part.familyTechServerDatas.clear();
    part.allianceMoveData = {};
    part.allianceBounshint = false;
    part.allianceConvergeHint = part.crossConvergeHint = {};
    session.signals.raise(AllianceLeft{});
}

void famliyMember(Session& session, const Content& c)
{
    session.user.home.degree = partOf(session).familyMember.emplace(c, c["state"]).degree;
}

void familyContribution(Session& session, const Content& c)
{
    if (auto& member = partOf(session).familyMember)
        take(c["contribution"], member->contribution);
}

// --- The alliance ---

void famliyInit(Session& session, const Content& c)
{
    partOf(session).famliyInit.emplace(c, session.device.clock);
}

void takeRecruitment(Session& session, const Content& c)
{
    if (auto& alliance = partOf(session).famliyInit)
        take(c["recruit"], alliance->recruit);
}

// The answers to such changes don't repeat them.
void askForAlliance(Session& session, const Content&)
{
    session.send(msg::getFamilyInfor());
}

void takeDissolution(Session& session, const Content& c)
{
    if (auto& alliance = partOf(session).famliyInit)
        alliance->startDissolution = FamilyData(c, session.device.clock).startDissolution;
}

void takeCityMove(Session& session, const Content& c)
{
    partOf(session).allianceMoveData = {.tm = endInMillis(c["tm"], session.device.clock),
                                        .centre = readTile(c),
                                        .value = int(c["value"].toInt()),
                                        .huan = int(c["huan"].toInt())};
}

void takeMoveRing(Session& session, const Content& c)
{
    take(c["huan"], partOf(session).allianceMoveData.huan);
}

// --- Lists ---

void familyMemberList(Session& session, const Content& c)
{
    AlliancePart& part = partOf(session);
    part.familyabdicatetime.reset();
    if (const Millis left(c["abdicate"].toInt()); left > 0ms)
        part.familyabdicatetime = EndTime(session.device.clock, left);
    for (const Json entry : c["list"]) {
        const FamilyMemberData member(entry, c["state"]);
        part.familyMemberList[member.uid] = member;
    }
}

void removeMember(Session& session, const Content& c)
{
    partOf(session).familyMemberList.erase(PlayerId(c["uid"].toInt()));
}

void addAlliances(const Session& session, const Json& list, std::map<AllianceId, FamilyData>& known)
{
    for (const Json entry : list) {
        const FamilyData alliance(entry, session.device.clock);
        known[alliance.uid] = alliance;
    }
}

void famliyList(Session& session, const Content& c)
{
    addAlliances(session, c["list"], session.user.get<AlliancesPart>().familyList);
}

void famliyApply(Session& session, const Content& c)
{
    auto& listed = session.user.get<AlliancesPart>().familyList;
    if (auto* const found = findIn(listed, AllianceId(c["uid"].toInt())))
        take(c["status"], found->appalyStatus);
}

void familyRequestList(Session& session, const Content& c)
{
    auto& inviting = session.user.get<AlliancesPart>().familyRequestList;
    inviting.clear();
    addAlliances(session, c["list"], inviting);
}

void familyRequestMemberInit(Session& session, const Content& c)
{
    for (const Json entry : c["list"]) {
        const FamilyMemberData candidate(entry, entry["status"]);
        partOf(session).familyRequestMemberInit[candidate.uid] = candidate;
    }
}

void familyRequest(Session& session, const Content& c)
{
    auto& candidates = partOf(session).familyRequestMemberInit;
    if (auto* const found = findIn(candidates, PlayerId(c["uid"].toInt())))
        take(c["status"], found->inviteStatus);
}

void forgetApplicant(Session& session, PlayerId uid)
{
    std::erase_if(partOf(session).familyInviteMemberInit,
                  [uid](const FamilyMemberData& applicant) { return applicant.uid == uid; });
}

void familyInviteMemberInit(Session& session, const Content& c)
{
    for (const Json entry : c["list"]) {
        FamilyMemberData applicant(entry, {});
        take(entry["nickName"], applicant.name);
        take(entry["leve"], applicant.level);
        forgetApplicant(session, applicant.uid);
        partOf(session).familyInviteMemberInit.push_back(applicant);
    }
}

void removeApplicant(Session& session, const Content& c)
{
    forgetApplicant(session, PlayerId(c["uid"].toInt()));
}

// --- Fallen cities ---

void updateCapticesList(Session& session, const Content& c)
{
    auto& captives = partOf(session).capticesList;
    captives.clear();
    for (const Json entry : c["list"])
        captives.emplace_back(entry);
}

void updateMasterInfo(Session& session, const Content& c)
{
    mapOf(session, c).lasting<CaptivePart>().masterInfo = {c["name"].toText(),
                                                           endInMillis(c["time"], session.device.clock),
                                                           c["resource"].toInt(), c["maxResource"].toInt()};
}

void clearMasterInfo(Session& session, const Content& c)
{
    mapOf(session, c).lasting<CaptivePart>().masterInfo.reset();
}

// --- Red dots ---

void takeBonusHint(Session& session, const Content& c)
{
    if (const std::int64_t type = c["type"].toInt(-1); type == 0 || type == 1)
        partOf(session).allianceBounshint = type == 1;
}

void countRallies(int& count, std::int64_t change)
{
    constexpr std::int64_t MOST = 1000;
    count = int(std::clamp<std::int64_t>(count + std::clamp(change, -MOST, MOST), 0, MOST));
}

AllianceConvergeHint& hintIn(Session& session, const Content& c)
{
    AlliancePart& part = partOf(session);
    return c.from() == Server::Cross ? part.crossConvergeHint : part.allianceConvergeHint;
}

void addRallyHints(Session& session, const Content& c)
{
    AllianceConvergeHint& hint = hintIn(session, c);
    if (c["all"].toBool())
        hint = {};
    countRallies(hint.attack, c["atc"].toInt());
    countRallies(hint.defener, c["def"].toInt());
}

void addRallyHint(Session& session, const Content& c)
{
    AllianceConvergeHint& hint = hintIn(session, c);
    const bool attacks = c["atc"].toInt() == 1;
    countRallies(attacks ? hint.attack : hint.defener, 1);
    if (attacks && (c.from() == Server::Cross) == session.crossMapShown) // else he can't go there
        session.signals.raise(ShortNews{tr("TCN1_YHFDSJHSH")});
}

void removeRallyHint(Session& session, const Content& c)
{
    AllianceConvergeHint& hint = hintIn(session, c);
    countRallies(c["atc"].toInt() == 1 ? hint.attack : hint.defener, -1);
}

// He may be in another one by now, or in none.
const ForgottenOnReconnect membership(
    partOf, [](Session& session) -> auto& { return session.user.get<AlliancesPart>(); },
    [](Session& session) -> auto& { return session.user.get<ChatPart>()[ChatChannel::Alliance]; });

const Handles alliance({
    {MsgCode::FAMILY_UPDATA_INFO, familyupdatainfor},
    {MsgCode::FAMILY_MEMBER_ESC, familyMemberEsc},
    {MsgCode::FAMILY_MEMBER, famliyMember},
    {MsgCode::FAMILY_MEMBER_UPDATE, familyContribution},
    {MsgCode::FAMILY_INIT, famliyInit},
    {MsgCode::FAMILY_RECRUIT_OPEN, takeRecruitment},
    {MsgCode::FAMILY_SET_RESTRI, askForAlliance},
    {MsgCode::FAMILY_NOTICE_EDIT, askForAlliance},
    {MsgCode::FAMILY_CHANGE_FLAG, askForAlliance},
    {MsgCode::FAMILY_MEMBER_DISMISS, takeDissolution},
    {MsgCode::ALLIANCE_MOVECITY, takeCityMove},
    {MsgCode::ROLE_PROPERTY_UPDATE, takeMoveRing},
    {MsgCode::MSG_FAMILY_INIT_MEMBER_LIST, familyMemberList},
    {MsgCode::MSG_FAMILY_UPDATA_MEMBER_LIST, removeMember},
    {MsgCode::FAMILY_BE_KICK, removeMember},
    {MsgCode::FAMILY_LIST, famliyList},
    {MsgCode::FAMILY_APPLY, famliyApply},
    {MsgCode::FAMILY_REQUEST_LIST, familyRequestList},
    {MsgCode::FAMILY_REQUEST_INIT, familyRequestMemberInit},
    {MsgCode::FAMILY_REQUEST, familyRequest},
    {MsgCode::FAMILY_INVITE_LIST, familyInviteMemberInit},
    {MsgCode::FAMILY_APPLY_INVITE, removeApplicant},
    {MsgCode::FAMILY_CAPTIVE_LIST, updateCapticesList},
    {MsgCode::FAMILY_CAPTIVE, updateMasterInfo},
    {MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS, clearMasterInfo},
    {MsgCode::ALLIANCE_BOUNSREDHINT, takeBonusHint},
    {MsgCode::WORLD_TEAM_CREATE, addRallyHint},
    {MsgCode::ALLIANCE_CONVERGE_HINT, addRallyHints},
    {MsgCode::ALLIANCE_CONVERGE_RENIVE_HINT, removeRallyHint},
});

} // namespace

Degree ownDegree()
{
    return hasAlliance() ? Degree(session().user.home.degree.value_or(DEGREE_NONE)) : DEGREE_NONE;
}

bool hasLeftAlliance(const Json& reply)
{
    return reply["isSuccess"].toBool() || reply["isSeccuss"].toBool(); // servers spell it in both ways
}
