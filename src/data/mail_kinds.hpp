// What client and server call the kinds and states of mail.
#pragma once

#include <cstddef>

enum MailType : int
{
    MAILPERSONAL = 1,
    MAILSYSTEM = 2,
    MAILFIGHT = 3,
    MAILSPY = 4,
    MAILINFORTION = 5, // the tab of the event notices; no mail is of it
    MAILPERSONALSHARE = 6,
    MAILSYSTEMTEMPLATE = 7,
    MAILCARAVAN = 8
};

// The kind that names the tab on which mails of this kind stand.
[[nodiscard]] constexpr MailType tabOf(MailType type)
{
    switch (type) {
    case MAILPERSONALSHARE:
        return MAILPERSONAL;
    case MAILSYSTEMTEMPLATE:
        return MAILSYSTEM;
    case MAILSPY:
    case MAILCARAVAN:
        return MAILFIGHT;
    default:
        return type;
    }
}

enum class MailStatus
{
    Unread = 0,
    Read = -1,
    Collected = -2
};

// The limits of a letter, by getStringLength.
inline constexpr int LONGEST_MAIL_TITLE = 25, LONGEST_MAIL = 200;

// Event notices that a device keeps, so that a server needn't tell more at once.
inline constexpr std::size_t MOST_NOTICES = 20;

// How the server answers a letter: its `alertId`.
enum class MailAnswer
{
    BadName = 202,
    Illegal = 463,
    NoSuchLord = 557,
    ToOneself = 558,
    Sent = 559
};
