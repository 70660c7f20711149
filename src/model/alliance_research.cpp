#include "model/alliance_research.hpp"

#include "engine/base/find.hpp"
#include "engine/base/log.hpp"
#include "net/codes.hpp"

namespace {

using enum AllianceTechData::Status;

void store(Session& session, const Json& entry, AllianceTechData::Status status)
{
    const AllianceTechRow* const row = session.config.find(AllianceTechId(entry["id"].toInt()));
    if (!row)
        return logInfo("an alliance's technology has no row ", entry["id"].dump());
    session.user.get<AlliancePart>().familyTechServerDatas[row->techid] = {
        .defid = row->id,
        .lockStatus = status,
        .point = entry["point"].toInt(),
        .end = EndTime(session.device.clock, Millis(entry["countdown"].toInt()), row->time)};
}

void setGivenInfo(Session& session, const Json& entry)
{
    store(session, entry, entry["active"].toInt() == 0 ? TECH_GIVEN : TECH_USED);
}

void initAllianceTech(Session& session, const Content& c)
{
    for (const Json entry : c["list"])
        setGivenInfo(session, entry);
}

void updatingAllianceTech(Session& session, const Content& c)
{
    for (const Json entry : c["list"])
        store(session, entry, TECH_TECHING_UNSED);
}

// The message that clears it names no time.
void takeCooldown(Session& session, const Content& c)
{
    session.user.get<AlliancePart>().donationCooldown = endInMillis(c["countDown"], session.device.clock);
}

const Handles research({
    {MsgCode::FAMILY_TECH, initAllianceTech},
    {MsgCode::UPDATE_FAMILY_TECH, [](Session& s, const Content& c) { setGivenInfo(s, c); }},
    {MsgCode::FAMILY_TECH_UPDATING, updatingAllianceTech},
    {MsgCode::FAMILY_FINISH_UPDATING, [](Session& s, const Content& c) { store(s, c, TECH_USED); }},
    {MsgCode::FAMILY_TECH_GIVEN, takeCooldown},
    {MsgCode::FAMILY_TECH_CLEAR_TIME, takeCooldown},
});

AllianceTechData recordOf(const AllianceTechRow& first)
{
    const auto& told = ownAlliance().familyTechServerDatas;
    if (const auto* const record = findIn(told, first.techid))
        return *record;
    const bool isUnlocked = std::ranges::all_of(first.needtekId, [](const auto& need) {
        return getUseStatusByTypeAndLv_Alliance(need.first, need.second);
    });
    return {.defid = first.id, .lockStatus = isUnlocked ? TECH_UNLOCKED : TECH_UNUSED};
}

} // namespace

AllianceTech allianceTechOf(const AllianceTechRow& first)
{
    const Config& config = session().config;
    const AllianceTechData record = recordOf(first);
    const AllianceTechRow& row = config[record.defid];
    if (record.lockStatus == TECH_USED)
        return {record, &first, config.find(row.nextid), row.level};
    return {record, &first, &row, row.level - 1};
}

std::vector<AllianceTech> getFamilyTehcDatas()
{
    std::vector<AllianceTech> techs;
    for (const AllianceTechRow& row : session().config.all<AllianceTechRow>())
        if (row.level == 1)
            techs.push_back(allianceTechOf(row));
    return techs;
}

bool getUseStatusByTypeAndLv_Alliance(int techid, int level)
{
    const auto& told = ownAlliance().familyTechServerDatas;
    const auto* const record = findIn(told, techid);
    return record && record->lockStatus == TECH_USED && session().config[record->defid].level >= level;
}
