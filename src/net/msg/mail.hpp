// Mail, reports and sharing.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request mailList(int type, bool onlyNew = false)
{
    return Request(ROLE_MAIL_INFO).with("type", type).with("isNew", int(onlyNew));
}
inline Request readMail(MailId uid) { return Request(ROLE_MAIL_GET).with("uid", uid); }
inline Request getMailItem(MailId uid) { return Request(ROLE_MAIL_GET_ITEM).with("uid", uid); }
inline Request getMailBattleReport(MailId uid, int index)
{
    return Request(ROLE_MAIL_BATTTLE_REPORT).with("uid", uid).with("index", index);
}
inline Request loadMailSpyReport(MailId uid) { return Request(ROLE_MAIL_SPY_REPORT).with("uid", uid); }
inline Request loadMailCaravanReport(MailId uid)
{
    return Request(ROLE_MAIL_CARAVAN_REPORT).with("uid", uid);
}
inline Request systemReadall() { return Request(SYSTEM_READALL); }
inline Request socialShareSuccess() { return Request(SOCIAL_SHARE_SUCCESS); }

inline Request chatMail(const std::vector<std::string>& names, std::string_view title,
                        std::string_view content)
{
    return Request(CHAT_MAIL).with("names", names).with("title", title).with("content", content);
}

enum class ShareTo
{
    Mail = 1,
    World = 2,
    Alliance = 3
};

// `kind` is the record's own `shareId`; only a mail has recipients.
inline Request sendShareInfo(ShareTo where, const JsonWriter& record, int kind,
                             std::string_view recipients = "")
{
    return Request(SEND_SHARE_INFO)
        .with("type", int(where))
        .with("content", record)
        .with("noticeId", kind)
        .with("name", where == ShareTo::Mail ? std::optional(recipients) : std::nullopt);
}

} // namespace msg
