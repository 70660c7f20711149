#include "model/alliance_help.hpp"

#include "data/config/buildings.hpp"
#include "data/texts.hpp"
#include "model/alliance.hpp"
#include "model/city.hpp"
#include "model/events.hpp"
#include "net/msg/alliance.hpp"

namespace {

void askForHelpList(Session& session, const Content&)
{
    session.send(msg::helpListFamily());
}

FamilyHelpData::Kind kindOf(FamilyHelpData::Kind told, const BuildingRow* building)
{
    const bool isShip = told == FamilyHelpData::Healing && building && building->type == BUILDING_TYPE_DOCK;
    return isShip ? FamilyHelpData::Repair : told;
}

FamilyHelps readHelps(const Json& list, const Config& config)
{
    FamilyHelps helps;
    for (const Json entry : list) {
        FamilyHelpData help(entry);
        help.ptype = kindOf(help.ptype, config.find(help.key.defId));
        helps[help.key] = help;
    }
    return helps;
}

void familyHelpList(Session& session, const Content& c)
{
    AlliancePart& part = session.user.get<AlliancePart>();
    part.familyHelpList = readHelps(c["help"], session.config);
    part.familyBeHelpList = readHelps(c["behelp"], session.config);
}

std::string thanksFor(const FamilyHelpData& help, const Config& config)
{
    switch (help.ptype) {
    case FamilyHelpData::Research:
        return tr("TID_ALLIANCE_HELP_OTHER_RESEARCH", help.name);
    case FamilyHelpData::Upgrade:
        return tr("TID_ALLIANCE_HELP_OTHER_UPGRADE", help.name, config[help.key.defId].name);
    case FamilyHelpData::Construction:
        return tr("TID_ALLIANCE_HELP_OTHER_BUILD", help.name, config[help.key.defId].name);
    case FamilyHelpData::Healing:
        return tr("TID_ALLIANCE_HELP_OTHER_HEAL", help.name);
    case FamilyHelpData::Repair:
        return tr("ALLIANCE_HELP_OTHER_REPAIR", help.name);
    }
    return "";
}

// The calls that the lord has just answered, one or all at once.
void removeBulid(Session& session, const Content& c)
{
    std::string thanks;
    for (const Json entry : c["list"]) {
        const auto helped = session.user.get<AlliancePart>().familyHelpList.extract(
            {PlotId(entry["bid"].toInt()), BuildingId(entry["defId"].toInt()),
             PlayerId(entry["roleUid"].toInt())});
        if (helped)
            thanks = thanksFor(helped.mapped(), session.config);
    }
    if (c["list"].size() > 1)
        thanks = tr("ALLIANCE_SUCCEED_HELP");
    if (!thanks.empty())
        session.signals.raise(ShortNews{thanks});
}

std::string helpedBy(const std::string& name, FamilyHelpData::Kind kind, const std::string& building)
{
    switch (kind) {
    case FamilyHelpData::Research:
        return tr("TID_ALLIANCE_HELP_ME_RESEARCH", name);
    case FamilyHelpData::Upgrade:
        return tr("TID_ALLIANCE_HELP_ME_UPGRADE", name, building);
    case FamilyHelpData::Construction:
        return tr("TID_ALLIANCE_HELP_ME_BUILD", name, building);
    case FamilyHelpData::Healing:
        return tr("TID_ALLIANCE_HELP_ME_HEAL", name);
    case FamilyHelpData::Repair:
        return tr("ALLIANCE_HELP_ME_REPAIR", name);
    }
    return "";
}

void allianceHelpHint(Session& session, const Content& c)
{
    const BuildingRow* const building = buildingOrSiteAt(PlotId(c["bid"].toInt()));
    const std::string news =
        helpedBy(c["name"].toText(), kindOf(FamilyHelpData::Kind(c["ptype"].toInt()), building),
                 building ? building->name : "");
    if (!news.empty())
        session.signals.raise(ShortNews{news});
}

void familyHelpedBuildList(Session& session, const Content& c)
{
    for (const Json entry : c["list"])
        session.user.get<AlliancePart>().familyHelpedBid.emplace_back(entry["bulidUid"].toInt());
}

const Handles help({
    {MsgCode::FAMILY_HELP, askForHelpList},
    {MsgCode::FAMILY_HELP_HINT, allianceHelpHint},
    {MsgCode::FAMILY_HELP_LIST, familyHelpList},
    {MsgCode::BULID_HELP_REMOVE, removeBulid},
    {MsgCode::BULID_ID_LIST, familyHelpedBuildList},
});

} // namespace

bool hasCalledForHelp(PlotId plot)
{
    return std::ranges::count(ownAlliance().familyHelpedBid, plot) > 0;
}

void noteCallForHelp(PlotId plot)
{
    ownAlliance().familyHelpedBid.push_back(plot);
}

void forgetCallForHelp(PlotId plot)
{
    std::erase(ownAlliance().familyHelpedBid, plot);
}
