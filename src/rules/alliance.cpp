#include "rules/alliance.hpp"

#include "data/config/constants.hpp"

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

ItemAmounts foundingPrice(const Config& config)
{
    ItemAmounts price;
    if (const ConstRow* const row = config.all<ConstRow>().find(ConstKey::CK_CREATE_ALLIANCE_SPEND))
        for (const auto& [item, amount] : row->param)
            price.emplace_back(ItemId(std::int64_t(item)), std::int64_t(amount));
    return price;
}

std::optional<std::int64_t> renamingPrice(const Config& config, AllianceText which)
{
    const ConstRow* const row = config.all<ConstRow>().find(ConstKey::CK_ALLIANCE_NAME_COST);
    if (!row || row->param.empty())
        return std::nullopt;
    const auto [shortName, name] = row->param.front();
    return std::int64_t(which == ALLIANCE_TEXT_SHORT_NAME ? shortName : name);
}

std::int64_t flagPrice(const Config& config, int freeChanges)
{
    return freeChanges > 0 ? 0 : std::int64_t(constant(config, ConstKey::CK_CHANGE_ALLIANCE_FLAG_COST));
}
