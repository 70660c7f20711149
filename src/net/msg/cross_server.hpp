// The cross-server war.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request getNetBattleDataMsg() { return Request(ACTIVITY_CROSS_APPLY_AUTH); }
// The game server's ticket, word for word: only the two servers know how to read it.
inline Request NetBattlePlayerAuthMsg(const Json& ticket)
{
    return Request(MSG_CROSS_PLAYER_AUTH)
        .with("uid", ticket["uid"])
        .with("time", ticket["time"])
        .with("sid", ticket["sid"])
        .with("token", ticket["token"]);
}
inline Request NetBattleEnterMsg() { return Request(MSG_CROSS_PLAYER_ENTRY); }
inline Request Cross_Fight_Record() { return Request(CROSS_SEVER_FIGHT_RECORD); }
inline Request Cross_Sever_Score_Rank(int rankType)
{
    return Request(CROSS_SEVER_SCORE_RANK).with("typeId", rankType);
}
inline Request Cross_Sever_Reward(int type, int step)
{
    return Request(CROSS_SEVER_REWARD).with("type", type).with("stp", step);
}
inline Request Cross_Sever_onExit() { return Request(CROSS_SEVER_ONEXIT); }
inline Request mapMarkKing(Tile tile) { return Request(MAP_MARK_KING).at(tile); }

} // namespace msg
