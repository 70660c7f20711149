// The account, tasks and the tutorial.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using AchievementId = Id<struct AchievementRow>;
using AvatarId = Id<struct AvatarRow>;

namespace msg {

inline Request lordRename(std::string_view name) { return Request(LORD_RENAME).with("name", name); }
inline Request msgLordChargeIcon(AvatarId defId)
{
    return Request(MSG_LOARDCHANGE_ICON).with("defId", defId);
}
inline Request notificationStates(std::string_view switchedOff)
{
    return Request(NOTIFICATION_STATES).with("notificationPushState", switchedOff);
}
// What the login server has made of the typed code, as it came.
inline Request inviteCodeExchange(const Json& code)
{
    return Request(INVITE_CODE_EXCHANGE).with("code", code);
}
inline Request QQPackage() { return Request(MSG_QQ_PACKAGE); }
inline Request QQUnbindAction() { return Request(MSG_QQ_UNBIND_ACTION); }
inline Request completedTask(std::int64_t taskId) { return Request(TASK_COMPLETE).with("taskDefId", taskId); }
inline Request msgeverydaytaskinit() { return Request(MSG_EVERYDAY_TASKINIT); }
inline Request msgeverygetrewards(int id) { return Request(MSG_EVERYDAY_GETREWARDS).with("id", id); }
inline Request achieveview_init() { return Request(ACHIEVEVIEW_INITDATA); }
inline Request achieveview_getRwards(AchievementId id)
{
    return Request(ACHIEVEVIEW_GETRWARDS).with("achievementId", id);
}
inline Request uploadGuideIndex(int step) { return Request(UPLOAD_GUIDE_INDEX).with("guideIndex", step); }
inline Request guideStepRecord(int step) { return Request(GUIDE_STEP_RECORD).with("id", step); }
inline Request skipGuide() { return Request(MSG_SKIP_GUIDE); }

} // namespace msg
