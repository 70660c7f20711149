// Activities and events.
#pragma once

#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "net/request.hpp"

namespace thing {
struct ActivityEntry;
struct ActivityStage;
} // namespace thing
using ActivityEntryId = Id<thing::ActivityEntry>;
using ActivityStageId = Id<thing::ActivityStage>;

namespace msg {

inline Request activityList(ActivityGroup group) { return Request(ACTIVITY_LIST).with("gp", int(group)); }
inline Request activityDetail(ActivityId id)
{
    return Request(ACTIVITY_INIT_VIEW).with("id", id).answerNames("activityId", id);
}
inline Request activityTaskFinish(ActivityId activityId, ActivityEntryId defId)
{
    return Request(ACTIVITY_UPDATE_DETAIL)
        .with("activityId", activityId)
        .with("defid", defId)
        .answerNames("activityId", activityId);
}
inline Request updateActivityDetail(ActivityId activityId, ActivityEntryId defId = {},
                                    ActivityStageId stageId = {})
{
    return activityTaskFinish(activityId, defId).with("typeid", stageId);
}
inline Request activityExchangeGift(ActivityId activityId, ActivityEntryId defId, int count)
{
    return activityTaskFinish(activityId, defId).with("num", count);
}
inline Request getVigourInfo() { return Request(ACTIVITY_VIGOUR_INFO); }
inline Request CheckActivity_Limit_Reward(int type)
{
    return Request(ACTIVITY_LIMIT_REWARDS).with("type", type);
}
inline Request initTurntableView() { return Request(DIMOND_TURNTABLE); }
inline Request startTurntable(int type) { return Request(TURNTABLE_START).with("type", type); }
inline Request InitPveInfo() { return Request(INITPVE_INFO); }
inline Request InitPveAllData(ActivityId id) { return Request(INITPVE_ALLDATA).with("id", id); }
inline Request PveRewardData(ActivityId id, std::int64_t key)
{
    return Request(PVE_REWARDDATA).with("id", id).with("key", key);
}
inline Request PveAllReward(ActivityId id) { return Request(PVE_ALLREWARD).with("id", id); }
inline Request PveweekallRank(int type) { return Request(PVE_WEEKALLRANK).with("type", type); }
inline Request PvenowRank(ActivityId id) { return Request(PVE_NOWRANK).with("id", id); }
inline Request InitPvPWeekActInfo()
{
    return Request(INITPVPWEEKACT_INFO).with("gp", int(ActivityGroup::WeeklyPvp));
}
inline Request InitPvPWeekActAllData(ActivityId id) { return Request(INITPVPWEEKACT_ALLDATA).with("id", id); }
inline Request PvPWeekActnowRank(ActivityId id) { return Request(PVPWEEKACT_NOWRANK).with("id", id); }
inline Request PvPRewardData(ActivityId id, int box)
{
    return Request(PVPWEEKACT_GERREWARD).with("activityId", id).with("boxId", box);
}
inline Request msgonlinerewardsinit() { return Request(MSG_ONLINEREWARDS_INIT); }
inline Request msgonlinerewardsGet(int id) { return Request(MSG_ONLINEREWARDS_GET).with("id", id); }
inline Request activityredeem(std::string_view code) { return Request(ACTIVITY_REDEEM).with("code", code); }
inline Request newPowerInfo() { return Request(NEW_POWER_INFO); }
inline Request newPowerBuy() { return Request(NEW_POWER_BUY); }
inline Request msgBigbrotherInit() { return Request(MSG_BIGBROTHER_INIT); }
inline Request msgBigbrotherGetrewards(int vipLevel)
{
    return Request(MSG_BIGBROTHER_GETREWARDS).with("vipLevel", vipLevel);
}
inline Request msgmumborankinit() { return Request(MSG_MUMBO_RANKINIT); }

} // namespace msg
