// Marches and rallies.
#pragma once

#include "net/codes.hpp"
#include "net/march_status.hpp"
#include "net/request.hpp"

namespace msg {

struct March
{
    Tile from{};
    Tile to{};
    MarchStatus status = EXPED_STATE_OCC;
    std::vector<Soldiers> army{};
    std::string servants{}; // ids of the heroes, each with a comma behind it but the fourth
    int petDefId = 0;
    int digs = 0;
    std::int64_t waitTime = 0; // the last three: rallies only
    RallyId teamId{};
    int teamType = 0;
    bool endsProtection = false; // the player was warned, and agreed
};

inline Request worldMapArmyDp(const March& march)
{
    return Request(WORLD_ARMY_DP)
        .at(march.to)
        .with("ox", march.from.x)
        .with("oy", march.from.y)
        .with("status", int(march.status))
        .with("army", listOf(march.army))
        .with("archtime", march.digs)
        .with("petDefId", march.petDefId)
        .with("waitTime", march.waitTime)
        .with("teamId", march.teamId)
        .with("captiveCancel", march.endsProtection)
        .with("teamType", march.teamType)
        .with("servants", unlessEmpty(march.servants));
}
inline Request heroFightRally(const March& march)
{
    return Request(HERO_FIGHT_RALLY)
        .with("ox", march.from.x)
        .with("oy", march.from.y)
        .at(march.to)
        .with("petId", march.petDefId == 0 ? std::nullopt : std::optional(march.petDefId))
        .with("armyList", listOf(march.army))
        .with("servantIds", unlessEmpty(march.servants));
}
// Spies travel without soldiers.
inline Request worldMapSpy(Tile tile) { return Request(WORLD_MAP_SPY).at(tile).with("army", JsonWriter()); }
// A recall that costs nothing carries 0, not false.
inline Request worldTeamcallbackArmy(MarchId armyId, bool paid = false)
{
    Request request = Request(WORLD_TEAM_CALL_BACK).with("auid", armyId);
    return paid ? std::move(request).with("useGem", true) : std::move(request).with("useGem", 0);
}

inline Request worldMapPath(Tile from, Tile tile, MarchStatus status)
{
    return Request(WORLD_MAP_PATH).with("status", int(status)).with("ox", from.x).with("oy", from.y).at(tile);
}
inline Request callbackArmy(MarchId armyId) { return Request(WORLD_MAP_ARMY_CALL_BACK).with("auid", armyId); }
inline Request collectingSpeedUp(MarchId armyId) { return Request(COLLECTING_SPEED_UP).with("auid", armyId); }
inline Request speedgoHome(MarchId armyId, MarchSpeedId id)
{
    return Request(SPEED_GOHOME_BUFF).with("armyUid", armyId).with("id", id);
}
inline Request speedcomeHome(MarchId armyId, MarchSpeedId id)
{
    return Request(SPEED_COMEHOME_BUFF).with("armyUid", armyId).with("id", id);
}
inline Request worldTeamHistory() { return Request(WORLD_TEAM_HISTORY); }
inline Request worldTeamInfo() { return Request(WORLD_TEAM_INFO); }
inline Request worldTeamArmyInfo(RallyId teamId, std::optional<std::int64_t> attackId = {})
{
    return Request(WORLD_TEAM_DETAIL).with("teamId", teamId).with("attackId", attackId);
}
inline Request worldTeamArmyDetail(MarchId armyId)
{
    return Request(WORLD_ARMY_DETAIL).with("armyId", armyId);
}
inline Request worldTeamArmyReject(RallyId teamId, MarchId armyId)
{
    return Request(WORLD_TEAM_REJECT_ARMY).with("teamId", teamId).with("armyId", armyId);
}
inline Request worldTeamArmyRelease(RallyId teamId)
{
    return Request(WORLD_TEAM_RELEASE).with("teamId", teamId);
}
inline Request worldTeamCityArmy() { return Request(WORLD_TEAM_CITY_ARMY); }
inline Request worldArmycallbackArmy(MarchId armyId, bool paid)
{
    return Request(WORLD_ARMY_CALL_BACK).with("auid", armyId).with("useGem", paid);
}
inline Request worldTeamCityTeam(PlayerId uid) { return Request(WORLD_CITY_TEAM_VIEW).with("uid", uid); }
inline Request worldTeamDefensHistory() { return Request(ROLE_DEFENS_HISTORY); }

} // namespace msg
