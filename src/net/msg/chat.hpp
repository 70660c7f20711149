// Chat and ranks.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request worldChat(std::string_view text) { return Request(WORLD_CHAT_INFO).with("c", text); }
inline Request famliyChat(std::string_view text) { return Request(FAMLIY_CHAT_INFO).with("c", text); }
inline Request getChatRecord() { return Request(GET_CHAT_RECORD); }
inline Request Cross_Chat_Record() { return Request(CROSS_CHAT_RECORD); }
inline Request Camp_Chat_Info(std::string_view text) { return Request(CAMOP_CHAT_INFO).with("c", text); }
inline Request Cross_Chat_Info(std::string_view text) { return Request(CROSS_CHAT_INFO).with("c", text); }
inline Request Cross_Chat_Trumpet(int type, std::string_view content)
{
    return Request(CROSS_CHAT_TRUMPET).with("type", type).with("content", content);
}
inline Request rankList(int rankType, PlayerId uid = {})
{
    return Request(WORLD_RANK_LIST)
        .with("typeId", rankType)
        .with("duid", uid)
        .answerNames("typeId", rankType);
}
inline Request rankallianceInfor(AllianceId uid) { return Request(RANK_FAMILY_INFO).with("uid", uid); }

} // namespace msg
