// Marches and rallies.
#pragma once

#include "net/march_status.hpp"
#include "net/request.hpp"

namespace msg {

struct March
{
    int ox = 0; // from here
    int oy = 0;
    int x = 0; // to there
    int y = 0;
    MarchStatus status = EXPED_STATE_OCC;
    std::vector<Soldiers> army{};
    std::string servants{}; // ids of the heroes, each with a comma behind it but the fourth
    int petDefId = 0;
    int digs = 0;
    std::int64_t waitTime = 0; // the last three: rallies only
    std::int64_t teamId = 0;
    int teamType = 0;
    bool endsProtection = false; // the player was warned, and agreed
};

inline Request worldMapArmyDp(const March& march)
{
    return Request(WORLD_ARMY_DP)
        .with("x", march.x)
        .with("y", march.y)
        .with("ox", march.ox)
        .with("oy", march.oy)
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
        .with("ox", march.ox)
        .with("oy", march.oy)
        .with("x", march.x)
        .with("y", march.y)
        .with("petId", march.petDefId == 0 ? std::nullopt : std::optional(march.petDefId))
        .with("armyList", listOf(march.army))
        .with("servantIds", unlessEmpty(march.servants));
}
// Spies travel without soldiers.
inline Request worldMapSpy(int x, int y)
{
    return Request(WORLD_MAP_SPY).with("x", x).with("y", y).with("army", JsonWriter());
}
// A recall that costs nothing carries 0, not false.
inline Request worldTeamcallbackArmy(std::int64_t armyId, bool paid = false)
{
    Request request = Request(WORLD_TEAM_CALL_BACK).with("auid", armyId);
    return paid ? std::move(request).with("useGem", true) : std::move(request).with("useGem", 0);
}

inline Request worldMapPath(int ox, int oy, int x, int y, int status)
{
    return Request(WORLD_MAP_PATH)
        .with("status", status)
        .with("ox", ox)
        .with("oy", oy)
        .with("x", x)
        .with("y", y);
}
inline Request callbackArmy(std::int64_t armyId)
{
    return Request(WORLD_MAP_ARMY_CALL_BACK).with("auid", armyId);
}
inline Request collectingSpeedUp(std::int64_t armyId)
{
    return Request(COLLECTING_SPEED_UP).with("auid", armyId);
}
inline Request speedgoHome(std::int64_t armyId, int id)
{
    return Request(SPEED_GOHOME_BUFF).with("armyUid", armyId).with("id", id);
}
inline Request speedcomeHome(std::int64_t armyId, int id)
{
    return Request(SPEED_COMEHOME_BUFF).with("armyUid", armyId).with("id", id);
}
inline Request worldTeamHistory() { return Request(WORLD_TEAM_HISTORY); }
inline Request worldTeamInfo() { return Request(WORLD_TEAM_INFO); }
inline Request worldTeamArmyInfo(std::int64_t teamId, std::optional<std::int64_t> attackId = {})
{
    return Request(WORLD_TEAM_DETAIL).with("teamId", teamId).with("attackId", attackId);
}
inline Request worldTeamArmyDetail(std::int64_t armyId)
{
    return Request(WORLD_ARMY_DETAIL).with("armyId", armyId);
}
inline Request worldTeamArmyReject(std::int64_t teamId, std::int64_t armyId)
{
    return Request(WORLD_TEAM_REJECT_ARMY).with("teamId", teamId).with("armyId", armyId);
}
inline Request worldTeamArmyRelease(std::int64_t teamId)
{
    return Request(WORLD_TEAM_RELEASE).with("teamId", teamId);
}
inline Request worldTeamCityArmy() { return Request(WORLD_TEAM_CITY_ARMY); }
inline Request worldArmycallbackArmy(std::int64_t armyId, bool paid)
{
    return Request(WORLD_ARMY_CALL_BACK).with("auid", armyId).with("useGem", paid);
}
inline Request worldTeamCityTeam(std::int64_t uid) { return Request(WORLD_CITY_TEAM_VIEW).with("uid", uid); }
inline Request worldTeamDefensHistory() { return Request(ROLE_DEFENS_HISTORY); }

} // namespace msg
