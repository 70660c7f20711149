// Heroes: summoning, growth, the hero troop on the map, appointments, card draws.
#pragma once

#include "net/request.hpp"

namespace msg {

inline Request servantSummon(int defId) { return Request(SERVANT_SUMMON).with("defId", defId); }
inline Request servantStageUp(int defId) { return Request(SERVANT_STAGE_UP).with("defId", defId); }
inline Request servantUpgrade(int defId, int count, std::int64_t itemUid)
{
    return Request(SERVANT_UPGRADE).with("defId", defId).with("num", count).with("itemUid", itemUid);
}
inline Request servantTaskList(int cityX, int cityY)
{
    return Request(SERVANT_TASK_LIST).with("cityX", cityX).with("cityY", cityY);
}
inline Request servantGetTask(int defId, int cityX, int cityY)
{
    return Request(SERVANT_GET_TASK).with("defId", defId).with("cityX", cityX).with("cityY", cityY);
}
inline Request servantUpdateTask() { return Request(SERVANT_UPDATE_TASK); }
inline Request servantPveExploreRewards() { return Request(SERVANT_PVE_EXPLORE_REWARDS); }
inline Request servantReflashTask(int cityX, int cityY)
{
    return Request(SERVANT_REFLASH_TASK).with("cityX", cityX).with("cityY", cityY);
}
inline Request servantGiveTask() { return Request(SERVANT_GIVEUP_TASK); }
inline Request servantGetRewardsTask(int cityX, int cityY)
{
    return Request(SERVANT_GETREWARDS_TASK).with("cityX", cityX).with("cityY", cityY);
}
inline Request servantPveArchaeologyAction(std::int64_t armyId, int count)
{
    return Request(SERVANT_PVE_ARCHAEOLOGY_ACTION).with("armyId", armyId).with("count", count);
}
inline Request servantPveArchaeologyStop(std::int64_t armyId)
{
    return Request(SERVANT_PVE_ARCHAEOLOGY_STOP).with("armyId", armyId);
}
inline Request servantPveArchRewards(std::int64_t armyId)
{
    return Request(SERVANT_PVE_ARCHREWARDS).with("armyId", armyId);
}
inline Request heroenterinitdata() { return Request(HEROENTER_INITDATA); }
inline Request DrawCardInitData() { return Request(DRAWCARD_INITDATA); }
inline Request DrawCardSendMessage(int type, int times)
{
    return Request(DRAWCARD_SENDMESSAGE).with("type", type).with("times", times);
}
inline Request pveExproleStop() { return Request(PVE_EXPROLE_SHOP); }
inline Request msgsendoncepvetime(std::string_view defIds, int x, int y)
{
    return Request(MSG_SEND_ONCE_PVETIME).with("defIds", defIds).with("x", x).with("y", y);
}

// `action` is what the troop does now, `onArrival` what it does there; `digs` only counts for digging.
inline Request servantTroopsStateChange(std::string_view heroes, int x, int y, int ox, int oy, int action,
                                        std::optional<int> onArrival = {}, int digs = 0)
{
    return Request(SERVANT_TROOP_STATE_CHANGE)
        .with("defIds", heroes)
        .with("x", x)
        .with("y", y)
        .with("ox", ox)
        .with("oy", oy)
        .with("opt", action)
        .with("opt2", onArrival)
        .with("count", digs);
}

struct Appointment
{
    int buildType = 0;
    std::optional<std::vector<int>> heroes{}; // by slot
};

inline Request heroenterdatasend(const std::vector<Appointment>& appointments)
{
    std::vector<JsonWriter> list;
    for (const Appointment& post : appointments)
        list.push_back(JsonWriter().member("buildType", post.buildType).member("heros", post.heroes));
    return Request(HEROENTER_DATASEND).with("enterData", list);
}

} // namespace msg
