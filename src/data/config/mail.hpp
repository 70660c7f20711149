// The words of what the server tells one lord. It sends an id and values; each "|" in a text stands for the
// next value.
#pragma once

#include "data/config.hpp"

using MailTemplateId = Id<struct MailTemplateRow>;
struct MailTemplateRow
{
    static const Table<MailTemplateRow> TABLE;

    MailTemplateId id;
    std::string title;
    std::string content;
    std::string titleStyle; // such as "color:255,0,0"
    std::string contentStyle;

    void read(ConfigRow& in);
};

// An event that concerns the lord: below 500, or 534.
using EventNoticeId = Id<struct NoticeInfoRow>;
struct NoticeInfoRow
{
    static const Table<NoticeInfoRow> TABLE;

    EventNoticeId id;
    std::string title;
    std::string data; // with markup
    std::string icon;

    void read(ConfigRow& in);
};

// The words around what a player shares, by the kind of share.
struct ChatNoticeRow
{
    static const Table<ChatNoticeRow> TABLE;

    int id = 0;
    std::string data; // with markup

    void read(ConfigRow& in);
};
