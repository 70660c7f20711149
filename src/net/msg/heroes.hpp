// Heroes: summoning, growth, the hero troop on the map, appointments, card draws.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

#include <map>

using HeroTaskId = Id<struct HeroTaskRow>;

// For each kind of building its heroes by slot; no id stands for an empty one.
using Appointments = std::map<std::string, std::vector<HeroId>, std::less<>>;
[[nodiscard]] Appointments readAppointments(const Json& list);

namespace msg {

// The heroes of a march, as screens name them: "101,204,". A comma follows each but who stands in the last
// slot.
[[nodiscard]] std::string heroSlots(std::span<const HeroId> slots);
// "101,204", as the map's menu names them.
[[nodiscard]] std::string heroList(std::span<const HeroId> heroes);

inline Request servantSummon(HeroId defId) { return Request(SERVANT_SUMMON).with("defId", defId); }
inline Request servantStageUp(HeroId defId) { return Request(SERVANT_STAGE_UP).with("defId", defId); }
inline Request servantUpgrade(HeroId defId, int count, StackId itemUid)
{
    return Request(SERVANT_UPGRADE).with("defId", defId).with("num", count).with("itemUid", itemUid);
}
inline Request servantTaskList(Tile cityState)
{
    return Request(SERVANT_TASK_LIST).with("cityX", cityState.x).with("cityY", cityState.y);
}
inline Request servantGetTask(HeroTaskId defId, Tile cityState)
{
    return Request(SERVANT_GET_TASK)
        .with("defId", defId)
        .with("cityX", cityState.x)
        .with("cityY", cityState.y);
}
inline Request servantUpdateTask() { return Request(SERVANT_UPDATE_TASK); }
inline Request servantPveExploreRewards() { return Request(SERVANT_PVE_EXPLORE_REWARDS); }
inline Request servantReflashTask(Tile cityState)
{
    return Request(SERVANT_REFLASH_TASK).with("cityX", cityState.x).with("cityY", cityState.y);
}
inline Request servantGiveTask() { return Request(SERVANT_GIVEUP_TASK); }
inline Request servantGetRewardsTask(Tile cityState)
{
    return Request(SERVANT_GETREWARDS_TASK).with("cityX", cityState.x).with("cityY", cityState.y);
}
inline Request servantPveArchaeologyAction(MarchId armyId, int count)
{
    return Request(SERVANT_PVE_ARCHAEOLOGY_ACTION).with("armyId", armyId).with("count", count);
}
inline Request servantPveArchaeologyStop(MarchId armyId)
{
    return Request(SERVANT_PVE_ARCHAEOLOGY_STOP).with("armyId", armyId);
}
inline Request servantPveArchRewards(MarchId armyId)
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
inline Request msgsendoncepvetime(std::string_view defIds, Tile tile)
{
    return Request(MSG_SEND_ONCE_PVETIME).with("defIds", defIds).at(tile);
}

// `action` is what the troop does now, `onArrival` what it does there; `digs` only counts for digging.
inline Request servantTroopsStateChange(std::string_view heroes, Tile tile, Tile from, int action,
                                        std::optional<int> onArrival = {}, int digs = 0)
{
    return Request(SERVANT_TROOP_STATE_CHANGE)
        .with("defIds", heroes)
        .at(tile)
        .with("ox", from.x)
        .with("oy", from.y)
        .with("opt", action)
        .with("opt2", onArrival)
        .with("count", digs);
}

[[nodiscard]] std::vector<JsonWriter> listOf(const Appointments& appointments);

inline Request heroenterdatasend(const Appointments& appointments)
{
    return Request(HEROENTER_DATASEND).with("enterData", listOf(appointments));
}

} // namespace msg
