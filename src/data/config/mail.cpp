#include "data/config/mail.hpp"

#include "data/config_row.hpp"

const Table<MailTemplateRow> MailTemplateRow::TABLE("mailTemplate");
const Table<NoticeInfoRow> NoticeInfoRow::TABLE("noticeInfo");
const Table<ChatNoticeRow> ChatNoticeRow::TABLE("chatNotice");

void MailTemplateRow::read(ConfigRow& in)
{
    in("id", id).text("title", title).text("content", content);
    in.optional("titleStyle", titleStyle).optional("contentStyle", contentStyle);
    content = replaced(std::move(content), "\\r\\n", "\n");
}

void NoticeInfoRow::read(ConfigRow& in)
{
    in("id", id).text("title", title).text("data", data).optional("icon", icon);
}

void ChatNoticeRow::read(ConfigRow& in)
{
    in("id", id).text("data", data);
}
