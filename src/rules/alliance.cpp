#include "rules/alliance.hpp"

namespace {

Degree lowestWith(AllianceRight right)
{
    using enum AllianceRight;
    switch (right) {
    case Rename:
    case ChangeFlag:
    case InviteAll:
    case HandOver:
    case Dissolve:
        return DEGREE_LEADER;
    case Admit:
    case Appoint:
    case Study:
    case AppointCastellan:
    case StartBuff:
        return DEGREE_DEPUTY;
    case Invite:
    case WriteNotice:
        return DEGREE_OFFICER;
    }
    return DEGREE_NONE;
}

} // namespace

bool hasRight(Degree own, AllianceRight right)
{
    return own >= DEGREE_LEADER && own <= lowestWith(right);
}

bool mayManage(Degree own, Degree target)
{
    return hasRight(own, AllianceRight::Appoint) && own < target;
}

bool mayAppoint(Degree own, Degree target, Degree to, bool handsOver)
{
    if (!mayManage(own, target))
        return false;
    if (to == DEGREE_LEADER)
        return hasRight(own, AllianceRight::HandOver) && !handsOver;
    return to != target && to > own && to <= DEGREE_MEMBER;
}
