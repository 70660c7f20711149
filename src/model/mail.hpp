// The mails that each server has told of, and what the device keeps: sent letters and event notices.
#pragma once

#include "data/config/mail.hpp"
#include "data/mail_kinds.hpp"
#include "data/reports.hpp"
#include "model/map.hpp"

class Session;

struct MailData
{
    MailData() = default;
    explicit MailData(const Json& entry);

    [[nodiscard]] bool isUnread() const { return status == MailStatus::Unread; }
    [[nodiscard]] bool holdsItems() const { return !itemList.empty() && status != MailStatus::Collected; }

    MailId uid;
    MailType type = MAILPERSONAL;
    MailStatus status = MailStatus::Read;
    bool sent = false; // by the player
    PlayerId roleuid;
    HeroId face;        // of its sender
    std::string source; // its sender; of a sent one the recipients
    Millis time{0};
    std::string title;
    std::string text; // of a shared one the share's JSON

    // Of the system.
    MailTemplateId words;
    std::vector<std::string> param;
    ItemAmounts itemList;

    // Of a report.
    int property = 0; // the status of the march that made it
    BattleReport report;
    Findings findings;
};

struct Mailbox
{
    [[nodiscard]] MailData* find(MailId uid);
    [[nodiscard]] bool has(MailType tab) const;
    [[nodiscard]] bool hasUnread(MailType tab) const;
    [[nodiscard]] bool getMailHintRed() const { return hasUnread(MAILFIGHT); }
    [[nodiscard]] bool getMailSystemHintRed() const; // something waits to be collected

    std::map<MailId, MailData> mailList;
    std::map<MailType, int> newMail; // by tab: how many the server has announced and nobody has fetched
};

// The servers number their mails alike, so each has a mailbox of its own.
[[nodiscard]] Mailbox& mailboxOf(Session& session, Server server);

struct MailWritten // the device keeps one more
{};
// The last twenty, the oldest first.
[[nodiscard]] std::vector<MailData> getWroteMail(const Session& session);
void setWroteMail(Session& session, MailType type, std::string_view recipients, std::string_view title,
                  std::string_view text);

struct EventNotice // also raised when it arrives
{
    EventNoticeId id;
    Millis time{0};
    std::vector<std::string> text{};
    MapKind map = MapKind::Home; // of the places that it names
};
// The last twenty of the last six hours, the newest first.
[[nodiscard]] std::vector<EventNotice> getNoticeInfo(const Session& session);
