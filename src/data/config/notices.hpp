// Texts that the client keeps for what the server and the device announce, and the languages it speaks.
#pragma once

#include "data/config.hpp"

using NoticeId = Id<struct SysNoticeRow>;

// What is announced to all. The template's arguments stand between its pieces.
struct SysNoticeRow
{
    static const Table<SysNoticeRow> TABLE;

    NoticeId id;
    std::vector<std::string> data; // pieces, with markup
    int pri = 0;                   // a higher one is shown first
    std::string icon;              // for trumpets

    void read(ConfigRow& in);
};

// What the device tells while the game sleeps: 1 training, 2 building, 3 research.
struct PushRow
{
    static const Table<PushRow> TABLE;

    int id = 0;
    std::string title;
    std::string subtitle;
    std::string body;
    int categoryIdentifier = 0;    // the switch that governs it
    std::string requestIdentifier; // begins the notification's id

    void read(ConfigRow& in);
};

// The switches of these in the settings.
struct PushSwitchRow
{
    static const Table<PushSwitchRow> TABLE;

    int id = 0;
    int type = 0;
    int order = 0;
    std::string title;
    std::string content;

    void read(ConfigRow& in);
};

struct LanguageRow
{
    static const Table<LanguageRow> TABLE;

    std::string id;     // column `code`
    std::string name;   // in the language itself
    std::string gtCode; // what the translation service calls it
    int sort = 0;

    void read(ConfigRow& in);
};
