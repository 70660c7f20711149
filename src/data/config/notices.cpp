#include "data/config/notices.hpp"

#include "data/config_row.hpp"

const Table<SysNoticeRow> SysNoticeRow::TABLE("sysNotice");

void SysNoticeRow::read(ConfigRow& in)
{
    std::string pieces;
    in("id", id)("pri", pri).text("data", pieces).optional("icon", icon);
    for (const std::string_view piece : split(pieces, '|'))
        data.emplace_back(piece);
}

const Table<PushRow> PushRow::TABLE("push");

void PushRow::read(ConfigRow& in)
{
    in("id", id)("categoryIdentifier", categoryIdentifier)("requestIdentifier", requestIdentifier);
    in.text("title", title).text("subtitle", subtitle).text("body", body);
}

const Table<PushSwitchRow> PushSwitchRow::TABLE("pushSwitch");

void PushSwitchRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("order", order).text("title", title).text("content", content);
}

const Table<LanguageRow> LanguageRow::TABLE("language");

void LanguageRow::read(ConfigRow& in)
{
    in("code", id)("name", name)("gtCode", gtCode)("sort", sort);
}
