// Alliances.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using AllianceTechId = Id<struct AllianceTechRow>;

namespace msg {

inline Request createFamily(std::string_view name, std::string_view notice, int flag)
{
    return Request(FAMILY_CREATE).with("name", name).with("notice", notice).with("familyFlag", flag);
}
inline Request getListFamily() { return Request(FAMILY_LIST); }
inline Request getFamilyInfor() { return Request(FAMILY_INIT); }
inline Request getListMember() { return Request(MSG_FAMILY_INIT_MEMBER_LIST); }
inline Request applyFamily(AllianceId uid) { return Request(FAMILY_APPLY).with("uid", uid); }
inline Request agreeFamily(AllianceId uid, bool agree)
{
    return Request(FAMILY_AGREE).with("uid", uid).with("agree", agree);
}
inline Request requestListFamily() { return Request(FAMILY_REQUEST_LIST); }
inline Request requestMemberFamily() { return Request(FAMILY_REQUEST_INIT); }
inline Request requestFamily(PlayerId uid) { return Request(FAMILY_REQUEST).with("uid", uid); }
inline Request applyinviteFamily(PlayerId uid, bool accept)
{
    return Request(FAMILY_APPLY_INVITE).with("uid", uid).with("RefuseAggree", accept ? 1 : 2);
}
inline Request inviteMemberFamily() { return Request(FAMILY_INVITE_LIST); }
inline Request inviteNameFamily(std::string_view name)
{
    return Request(FAMILY_INVITE_NAME).with("name", name);
}
inline Request inviteAllFamily() { return Request(FAMILY_INVITE_ALL); }
inline Request escFamily() { return Request(FAMILY_MEMBER_ESC); }
inline Request kickFamily(PlayerId uid) { return Request(FAMILY_KICK).with("uid", uid); }
inline Request updateDegreeFamily(PlayerId uid, int degree)
{
    return Request(FAMILY_SET_DEGREE).with("uid", uid).with("degree", degree);
}
inline Request cancelDegreeFamily() { return Request(FAMILY_SET_CANCELL); }
inline Request recruitOpenFamily(bool open)
{
    return Request(FAMILY_RECRUIT_OPEN).with("recruit", open ? 1 : 2);
}
inline Request setFamily(int minLevel, std::int64_t minPower, bool needsPack)
{
    return Request(FAMILY_SET_RESTRI)
        .with("minLevel", minLevel)
        .with("minPower", minPower)
        .with("needBuyPackage", int(needsPack));
}
inline Request updateNoticeFamily(int type, std::string_view content)
{
    return Request(FAMILY_NOTICE_EDIT).with("type", type).with("content", content);
}
inline Request Family_Change_Flag(int flag) { return Request(FAMILY_CHANGE_FLAG).with("familyFlag", flag); }
inline Request allianceLog() { return Request(ALLIANCE_LOG); }
inline Request getAllianceCd() { return Request(ALLIANCE_CD); }
inline Request requestHelpFamily(PlotId index) { return Request(FAMILY_HELP).with("index", index); }
inline Request helpListFamily() { return Request(FAMILY_HELP_LIST); }
inline Request setHelp(PlotId uid, PlayerId roleUid)
{
    return Request(FAMILY_SET_HELP).with("uid", uid).with("roleUid", roleUid);
}
inline Request allHelp() { return Request(FAMILY_HELP_ALL); }
inline Request getFamily_Alliance() { return Request(FAMILY_TECH); }
inline Request alliceaward(AllianceTechId techId)
{
    return Request(UNION_CONTRIBUTION).with("techId", techId);
}
struct Donation
{
    int resourceId = 0;
    std::int64_t amount = 0;
    int multiple = 1; // of the reward
};
inline Request giveTech_Alliance(AllianceTechId techId, const Donation& donation)
{
    return Request(FAMILY_TECH_GIVEN)
        .with("techId", techId)
        .with("resourceId", donation.resourceId)
        .with("num", donation.amount)
        .with("number", donation.multiple);
}
inline Request clearCoolDownTime() { return Request(FAMILY_TECH_CLEAR_TIME); }
inline Request upgradeAllianceTech(AllianceTechId techId, bool quick)
{
    return Request(FAMILY_TECH_UPDATING).with("techId", techId).with("quick", int(quick));
}
inline Request speedUpAllianceTech(AllianceTechId techId)
{
    return Request(FAMILY_TECH_UPDATING_SPEED).with("techId", techId);
}
inline Request allianceBouns(int level) { return Request(ALLIANCE_BOUNS).with("level", level); }
inline Request allianceBounsget() { return Request(ALLIANCE_GETBOUNS); }
inline Request getFortList() { return Request(FAMILY_FORT_LIST); }
inline Request alliancefortinfo_init(FortId defId)
{
    return Request(ALLIANCEFORTINFO_INIT).with("defId", defId);
}
inline Request alliancefortinfo_Send(FortId defId, PlayerId uid)
{
    return Request(ALLIANCEFORTINFO_SEND).with("defId", defId).with("appointUid", uid);
}
inline Request alliancefortinfo_giveUp(FortId defId)
{
    return Request(ALLIANCEFORTINFO_GIVEUP).with("defId", defId);
}
inline Request getCaptiveList() { return Request(FAMILY_CAPTIVE_LIST); }
inline Request revertCaptive(std::optional<std::int64_t> food = {}, std::optional<std::int64_t> wood = {},
                             std::optional<std::int64_t> stone = {}, std::optional<std::int64_t> gold = {})
{
    return Request(FAMILY_CAPTIVE_REVERT)
        .with("food", food)
        .with("wood", wood)
        .with("stone", stone)
        .with("gold", gold);
}

} // namespace msg
