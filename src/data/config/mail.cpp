#include "data/config/mail.hpp"

#include "data/config_row.hpp"

const Table<MailTemplateRow> MailTemplateRow::TABLE("mailTemplate");
const Table<NoticeInfoRow> NoticeInfoRow::TABLE("noticeInfo");
const Table<ChatNoticeRow> ChatNoticeRow::TABLE("chatNotice");

void MailTemplateRow::read(ConfigRow& in)
{
    constexpr std::string_view LINE_BREAK = "\\r\\n";
    in("id", id).text("title", title).text("content", content);
    in.optional("titleStyle", titleStyle).optional("contentStyle", contentStyle);
    for (std::size_t at = 0; (at = content.find(LINE_BREAK, at)) != content.npos;)
        content.replace(at, LINE_BREAK.size(), "\n");
}

void NoticeInfoRow::read(ConfigRow& in)
{
    in("id", id).text("title", title).text("data", data).optional("icon", icon);
}

void ChatNoticeRow::read(ConfigRow& in)
{
    in("id", id).text("data", data);
}
