// The ocean war and its ships.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request oceanview_signupinit(int style)
{
    return Request(MSG_OCEANVIEW_SIGNUPINIT).with("style", style);
}
inline Request signup_details() { return Request(MSG_SIGNUP_DETAILS); }
inline Request oceanwar_joinus(int type) { return Request(MSG_OCEANWAR_JOINUS).with("type", type); }
inline Request cancel_signup(PlayerId uid) { return Request(MSG_CANCEL_SIGNUP).with("uid", uid); }
inline Request oceanWarHandle(OceanWarId warId, MarchId lineId, Tile tile, int status)
{
    return Request(MSG_OCEAN_WAR_UPDATE_LINE_OTHER)
        .with("ncId", warId)
        .with("lineId", lineId)
        .at(tile)
        .with("status", status);
}
inline Request oceanWarForceMemberRank() { return Request(MSG_OCEAN_WAR_FORCE_MEMBER_RANK); }
inline Request oceanWarForceRank() { return Request(MSG_OCEAN_WAR_FORCE_RANK); }
inline Request oceanPointProtectionTime(int id)
{
    return Request(MSG_OCEAN_POINT_PROTECT_TIME).with("stonId", id);
}
inline Request prodShipView(PlotId bid) { return Request(MSG_DOCK_INIT).with("bid", bid); }
inline Request prodShip(SoldierId soldierId, PlotId bid, bool quick = false)
{
    return Request(MSG_SHIP_START).with("bid", bid).with("sid", soldierId).with("quick", int(quick));
}
inline Request initRepairShipView(std::optional<SoldierId> soldierId = {})
{
    return Request(MSG_INIT_REPAIR_SHIP).with("sid", soldierId);
}
inline Request repairShip(SoldierId soldierId, PlotId bid, bool quick = false)
{
    return Request(MSG_REPAIR_START).with("bid", bid).with("sid", soldierId).with("quick", int(quick));
}

inline Request oceanWarReally(OceanWarId warId, Tile tile, int status, const std::vector<Soldiers>& army,
                              std::string_view servants = "")
{
    return Request(MSG_OCEAN_WAR_GOING)
        .with("ncId", warId)
        .at(tile)
        .with("status", status)
        .with("armyList", listOf(army))
        .with("servantIds", unlessEmpty(servants));
}
inline Request oceanWarSpeedUp(MarchId lineId, MarchSpeedId id, bool returning)
{
    return Request(returning ? MSG_OCEAN_WAR_RETURN_SPEED_UP : MSG_OCEAN_WAR_SPEED_UP)
        .with("armyUid", lineId)
        .with("id", id);
}

} // namespace msg
