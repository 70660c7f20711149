#include "model/mail.hpp"

#include "data/item_amounts.hpp"
#include "data/settings_keys.hpp"
#include "data/stored_fields.hpp"
#include "engine/base/find.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

constexpr int SEND_MAX_MAIL = 20;
constexpr Millis NOTICES_LAST = 6h;

struct MailPart
{
    Mailbox netan;
    Mailbox netBattle;
};

std::vector<std::string> textsIn(const Json& list)
{
    std::vector<std::string> texts;
    for (const Json text : list)
        texts.push_back(text.toText());
    return texts;
}

MailData* mailNamed(Session& session, const Content& c)
{
    return mailboxOf(session, c.from()).find(MailId(c["uid"].toInt()));
}

void mailList(Session& session, const Content& c)
{
    Mailbox& mailbox = mailboxOf(session, c.from());
    for (const Json entry : c["list"])
        if (entry.has("uid"))
            mailbox.mailList.insert_or_assign(MailId(entry["uid"].toInt()), MailData(entry));
}

void newMail(Session& session, const Content& c)
{
    auto& counts = mailboxOf(session, c["tp"].toInt() == 1 ? Server::Cross : Server::Game).newMail;
    counts.clear();
    for (const Json pair : c["list"]) {
        constexpr std::int64_t MOST = 1'000'000;
        const MailType tab = tabOf(MailType(pair.at(0).toInt()));
        if (tab >= MAILPERSONAL && tab <= MAILFIGHT && pair.at(1).toInt() > 0)
            counts[tab] = int(std::min(counts[tab] + std::min(pair.at(1).toInt(), MOST), MOST));
    }
}

void mailGet(Session& session, const Content& c)
{
    if (MailData* const mail = mailNamed(session, c))
        mail->status = MailStatus::Collected;
}

void mailAllGet(Session& session, const Content& c)
{
    for (const Json uid : c["uisd"])
        if (MailData* const mail = mailboxOf(session, c.from()).find(MailId(uid.toInt())))
            mail->status = MailStatus::Collected;
}

void mailBattleReport(Session& session, const Content& c)
{
    MailData* const mail = mailNamed(session, c);
    if (mail && c["index"].toInt() == 1)
        mail->report.readSummary(c);
    else if (mail)
        mail->report.readTroops(c);
}

void takeFindings(Session& session, const Content& c)
{
    if (MailData* const mail = mailNamed(session, c))
        mail->findings = Findings(c);
}

// The other ids are effects and broadcasts.
bool isEventNotice(std::int64_t id)
{
    return (id < 500 && (id < 97 || id > 99)) || id == 534;
}

constexpr std::string_view OF_THE_WAR = "@cross"; // behind the id

std::string storedForm(const EventNotice& notice)
{
    std::vector<std::string> fields{
        concat(notice.id.number(), notice.map == MapKind::Cross ? OF_THE_WAR : ""),
        concat(notice.time.count())};
    fields.insert(fields.end(), notice.text.begin(), notice.text.end());
    return joinFields(fields, '|') + (notice.text.empty() ? "|" : "");
}

void setNoticeinfo(Session& session, const Content& c)
{
    if (!c.has("id") || !isEventNotice(c["id"].toInt()))
        return;
    const EventNotice notice{EventNoticeId(c["id"].toInt()), session.serverClock.now(), textsIn(c["txt"]),
                             mapKindOf(c)};
    std::vector<EventNotice> older = getNoticeInfo(session);
    older.resize(std::min(older.size(), MOST_NOTICES - 1));
    std::string stored = storedForm(notice);
    for (const EventNotice& each : older)
        stored += ';' + storedForm(each);
    session.device.settings.set(keys::NOTICEINFO, stored);
    session.signals.raise(notice);
}

Millis momentIn(std::string_view text)
{
    constexpr double LATEST = 1e15;
    const double moment = parseNumber(text).value_or(0);
    return Millis(moment > 0 && moment < LATEST ? std::int64_t(moment) : 0);
}

const Handles handlers({
    {MsgCode::ROLE_MAIL_INFO, mailList},
    {MsgCode::ROLE_MAIL_NEW, newMail},
    {MsgCode::ROLE_MAIL_GET_ITEM, mailGet},
    {MsgCode::SYSTEM_READALL, mailAllGet},
    {MsgCode::ROLE_MAIL_BATTTLE_REPORT, mailBattleReport},
    {MsgCode::ROLE_MAIL_SPY_REPORT, takeFindings},
    {MsgCode::ROLE_MAIL_CARAVAN_REPORT, takeFindings},
    {MsgCode::ROLE_NOTICE, setNoticeinfo},
    // It may be another cross server than the last time.
    {MsgCode::MSG_CROSS_PLAYER_ENTRY,
     [](Session& s, const Content&) { mailboxOf(s, Server::Cross).mailList.clear(); }},
});

} // namespace

MailData::MailData(const Json& entry)
    : uid(entry["uid"].toInt()), type(MailType(entry["type"].toInt())),
      status(MailStatus(entry["status"].toInt())), roleuid(entry["roleUid"].toInt()),
      face(entry["faceIcon"].toInt()), source(entry["source"].toText()),
      time(std::chrono::seconds(entry["time"].toInt())), title(entry["title"].toText()),
      property(int(entry["process"].toInt()))
{
    const Json content = entry["content"];
    if (tabOf(type) == MAILFIGHT) {
        report.readHead(content);
    } else if (type == MAILSYSTEMTEMPLATE) {
        words = MailTemplateId(content["id"].toInt());
        param = textsIn(content["param"]);
    } else if (type != MAILSYSTEM || entry["nvalue"].toInt() < 1) {
        text = content.at(0).toText();
    }
    if (tabOf(type) == MAILSYSTEM)
        itemList = readItemAmounts(entry["item"]);
}

MailData* Mailbox::find(MailId uid)
{
    return findIn(mailList, uid);
}

bool Mailbox::has(MailType tab) const
{
    return std::ranges::any_of(mailList, [tab](const auto& each) { return tabOf(each.second.type) == tab; });
}

bool Mailbox::hasUnread(MailType tab) const
{
    return std::ranges::any_of(mailList, [tab](const auto& each) {
        return tabOf(each.second.type) == tab && each.second.isUnread();
    });
}

bool Mailbox::getMailSystemHintRed() const
{
    return std::ranges::any_of(mailList, [](const auto& each) { return each.second.holdsItems(); });
}

Mailbox& mailboxOf(Session& session, Server server)
{
    MailPart& part = session.user.get<MailPart>();
    return server == Server::Cross ? part.netBattle : part.netan;
}

std::vector<MailData> getWroteMail(const Session& session)
{
    std::vector<MailData> mails;
    for (int slot = 1; slot <= SEND_MAX_MAIL; ++slot) {
        auto fields = splitFields(session.device.settings.get(keys::userWriteMail, slot), '|');
        if (fields.empty() || fields[0].empty())
            continue;
        fields.resize(5);
        MailData& mail = mails.emplace_back();
        mail.uid = MailId(-slot); // no server's
        mail.sent = true;
        mail.source = fields[0];
        mail.title = fields[1];
        mail.text = fields[2];
        mail.time = momentIn(fields[3]);
        mail.type = parseInt(fields[4]) == MAILPERSONALSHARE ? MAILPERSONALSHARE : MAILPERSONAL;
    }
    return mails;
}

void setWroteMail(Session& session, MailType type, std::string_view recipients, std::string_view title,
                  std::string_view text)
{
    Settings& settings = session.device.settings;
    std::vector<std::string> entries;
    for (int slot = 1; slot <= SEND_MAX_MAIL; ++slot)
        if (std::string entry = settings.get(keys::userWriteMail, slot); !entry.empty())
            entries.push_back(std::move(entry));
    if (entries.size() == SEND_MAX_MAIL)
        entries.erase(entries.begin());
    entries.push_back(joinFields({std::string(recipients), std::string(title), std::string(text),
                                  concat(session.serverClock.now().count()), concat(int(type))},
                                 '|'));
    entries.resize(SEND_MAX_MAIL);
    for (int slot = 1; slot <= SEND_MAX_MAIL; ++slot)
        settings.set(keys::userWriteMail, slot, entries[std::size_t(slot - 1)]);
    session.signals.raise(MailWritten{});
}

std::vector<EventNotice> getNoticeInfo(const Session& session)
{
    std::vector<EventNotice> notices;
    const std::string stored = session.device.settings.get(keys::NOTICEINFO);
    for (const std::string_view entry : split(stored, ';')) {
        std::vector<std::string> fields = splitFields(entry, '|');
        if (fields.size() == 3 && fields.back().empty())
            fields.pop_back();
        if (fields.size() < 2 || momentIn(fields[1]) + NOTICES_LAST < session.serverClock.now())
            continue;
        const bool ofTheWar = fields[0].ends_with(OF_THE_WAR);
        const std::string_view id(fields[0].data(), fields[0].size() - (ofTheWar ? OF_THE_WAR.size() : 0));
        notices.push_back({EventNoticeId(parseInt(id).value_or(0)),
                           momentIn(fields[1]),
                           {fields.begin() + 2, fields.end()},
                           ofTheWar ? MapKind::Cross : MapKind::Home});
    }
    std::ranges::stable_sort(notices, std::greater(), &EventNotice::time);
    notices.resize(std::min(notices.size(), MOST_NOTICES));
    return notices;
}
