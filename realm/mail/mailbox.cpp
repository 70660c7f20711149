// Mails wait here until newer ones push them out; one whose items aren't collected stays.
#include "realm/mail/mailbox.hpp"

#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/cross/war.hpp"
#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/presence.hpp"
#include "realm/profile.hpp"
#include "realm/setups.hpp"

namespace realm {
namespace {

constexpr int MAILS_ON_A_TAB = 200;
constexpr int MOST_SHOWN = 400; // the rest, which all hold goods, comes into view as these are collected
constexpr std::int64_t ALL_REPORTS = -1;

std::string packed(ItemAmounts items)
{
    std::erase_if(items, [](const auto& some) { return some.second <= 0; });
    return writeItemAmounts(items);
}

ItemAmounts unpacked(std::string_view text)
{
    return readItemAmounts(Json::parse(concat('"', text, '"')).value_or(Json()));
}

// New is what the lord has yet to read or to collect.
std::vector<std::vector<std::int64_t>> countNew(const Player& player)
{
    std::vector<std::vector<std::int64_t>> counts;
    for (const DbRow& row :
         player.db().query("SELECT type, COUNT(*) FROM mail WHERE player = ? AND link = ?"
                           " AND (status = 0 OR status = -1 AND items <> '') GROUP BY type",
                           player.id(), int(player.link())))
        counts.push_back({row.integer(0), row.integer(1)});
    return counts;
}

void tellNew(const Player& player)
{
    if (const auto counts = countNew(player); !counts.empty())
        player.send(MsgCode::ROLE_MAIL_NEW,
                    JsonWriter().member("list", counts).member("tp", int(player.link() == Link::Cross)));
}

JsonWriter describe(const DbRow& row)
{
    JsonWriter entry;
    entry.member("uid", row.integer(0))
        .member("type", row.integer(1))
        .member("status", row.integer(2))
        .member("process", row.integer(3))
        .member("time", row.integer(4) / 1000)
        .member("roleUid", row.integer(5))
        .member("source", row.text(6))
        .member("title", row.text(7))
        .member("content", Json::parse(row.text(8)).value_or(Json()));
    if (!row.text(9).empty())
        entry.member("item", asPairs(unpacked(row.text(9))));
    return entry;
}

// The newest; a sender goes by the name that he has now, so that a reply finds him.
void tellMails(Player& player, const Json& content)
{
    std::vector<JsonWriter> list;
    for (const DbRow& row : player.db().query(
             "SELECT mail.id, type, status, process, time, sender, IFNULL(lord.name, ''), title, content, "
             "items"
             " FROM mail LEFT JOIN lord ON lord.id = sender WHERE player = ? AND link = ? AND tab = ?"
             " AND (? = 0 OR status = 0 OR status = -1 AND items <> '') ORDER BY mail.id DESC LIMIT ?",
             player.id(), int(player.link()), content["type"].toInt(), content["isNew"].toInt(), MOST_SHOWN))
        list.push_back(describe(row).member("faceIcon", faceOf({player.world(), row.integer(5)})));
    std::ranges::reverse(list);
    player.send(MsgCode::ROLE_MAIL_INFO, JsonWriter().member("list", list));
}

void markRead(Player& player, const Json& content)
{
    const std::int64_t uid = content["uid"].toInt();
    player.db().run("UPDATE mail SET status = -1 WHERE player = ? AND link = ? AND status = 0"
                    " AND (id = ? OR ? AND tab = ?)",
                    player.id(), int(player.link()), uid, int(uid == ALL_REPORTS), int(MAILFIGHT));
}

// Of that mail, or of all. Gives the mails that still held something.
std::vector<std::int64_t> collect(const Player& player, std::optional<std::int64_t> only)
{
    std::vector<std::int64_t> mails;
    std::map<ItemId, std::int64_t> sums;
    for (const DbRow& row : player.db().query("SELECT id, items FROM mail WHERE player = ? AND link = ?"
                                              " AND status <> -2 AND items <> '' AND id = IFNULL(?, id)",
                                              player.id(), int(player.link()), only)) {
        mails.push_back(row.integer(0));
        for (const auto& [item, count] : unpacked(row.text(1)))
            sums[item] += count;
    }
    for (const std::int64_t uid : mails)
        player.db().run("UPDATE mail SET status = -2 WHERE id = ?", uid);
    give(player, {sums.begin(), sums.end()}, Process::Mailed);
    return mails;
}

void collectOne(Player& player, const Json& content)
{
    const std::int64_t uid = content["uid"].toInt();
    if (collect(player, uid).empty())
        throw Refusal{"REWERD_OVER"};
    player.send(MsgCode::ROLE_MAIL_GET_ITEM, JsonWriter().member("uid", uid));
}

void collectAll(Player& player, const Json&)
{
    const std::vector<std::int64_t> mails = collect(player, std::nullopt);
    player.send(MsgCode::SYSTEM_READALL, JsonWriter().member("uisd", mails));
}

// --- Event notices ---

void keepNotice(const Player& player, const JsonWriter& notice)
{
    player.db().run("INSERT INTO missed_notice VALUES (NULL, ?, ?)", player.id(), notice.text());
    player.db().run("DELETE FROM missed_notice WHERE id IN (SELECT id FROM missed_notice WHERE player = ?"
                    " ORDER BY id DESC LIMIT -1 OFFSET ?)",
                    player.id(), MOST_NOTICES);
}

void tellMissedNotices(const Player& player)
{
    for (const DbRow& row :
         player.db().query("SELECT notice FROM missed_notice WHERE player = ? ORDER BY id", player.id())) {
        const Json notice = Json::parse(row.text(0)).value_or(Json());
        player.send(MsgCode::ROLE_NOTICE,
                    JsonWriter().member("id", notice["id"]).member("txt", notice["txt"]));
    }
    player.db().run("DELETE FROM missed_notice WHERE player = ?", player.id());
}

std::string contentOf(MailTemplateId words, const std::vector<std::string>& values)
{
    return JsonWriter().member("id", words).member("param", values).text();
}

std::vector<std::string> restOf(Words& words)
{
    std::vector<std::string> values;
    while (!words.atEnd())
        values.emplace_back(words.word());
    return values;
}

void setUpMail(Player& player, Words& words)
{
    const MailTemplateId id = words.row<MailTemplateRow>(player.config()).id;
    const ItemAmounts items = words.atEnd() ? ItemAmounts() : unpacked(words.word());
    mail(player, id, items, restOf(words));
}

void setUpProclamation(Player& player, Words& words)
{
    const std::string title(words.word());
    mailbox::deliver(player, {.type = MAILSYSTEM, .content = mailbox::listOf(words.rest()), .title = title});
}

void setUpNotice(Player& player, Words& words)
{
    const EventNoticeId id = words.row<NoticeInfoRow>(player.config()).id;
    notify(player, id, restOf(words));
}

const Feature feature({
    .name = "mail",
    .tables = {"CREATE TABLE mail (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, link INTEGER,"
               " tab INTEGER, type INTEGER, status INTEGER, process INTEGER, time INTEGER, sender INTEGER,"
               " title TEXT, content TEXT, items TEXT, report INTEGER)",
               "CREATE INDEX mail_of_player ON mail (player, link, tab)",
               // Attempts in a trial have reports now; these words are gone.
               "DELETE FROM mail WHERE content LIKE '{\"id\":3301,%'",
               "CREATE TABLE missed_notice (id INTEGER PRIMARY KEY, player INTEGER, notice TEXT)",
               "CREATE INDEX missed_notice_of_player ON missed_notice (player)"},
    .requests = {{MsgCode::ROLE_MAIL_INFO, tellMails},
                 {MsgCode::ROLE_MAIL_GET, markRead},
                 {MsgCode::ROLE_MAIL_GET_ITEM, collectOne},
                 {MsgCode::SYSTEM_READALL, collectAll}},
    .hooks = {Setup{"mail", "TEMPLATE [ITEM:COUNT,… or -] [VALUE …]", "sends a system mail", setUpMail},
              Setup{"proclaim", "TITLE TEXT", "sends a system mail in these words", setUpProclamation},
              Setup{"notice", "ID [VALUE …]", "tells of an event", setUpNotice},
              cross::Tells{[](Player& player) { tellNew(player); }}},
    .tell =
        [](Player& player) {
            tellNew(player);
            tellMissedNotices(player);
        },
});

} // namespace

void mailbox::deliver(const Player& player, const Mail& mail)
{
    const int link = int(player.link()), tab = tabOf(mail.type);
    player.db().run("INSERT INTO mail VALUES (NULL, ?, ?, ?, ?, 0, ?, ?, ?, ?, ?, ?, ?)", player.id(), link,
                    tab, int(mail.type), mail.process, player.now().count(), mail.sender, mail.title,
                    mail.content, packed(mail.items), mail.report);
    player.db().run("DELETE FROM mail WHERE (items = '' OR status = -2) AND id IN (SELECT id FROM mail"
                    " WHERE player = ? AND link = ? AND tab = ? ORDER BY id DESC LIMIT -1 OFFSET ?)",
                    player.id(), link, tab, MAILS_ON_A_TAB);
    tellNew(player);
}

std::string mailbox::listOf(std::string_view text)
{
    const JsonWriter holder = JsonWriter().member("list", std::vector{text});
    return Json::parse(holder.text()).value()["list"].dump();
}

void mail(const Player& player, MailTemplateId words, const ItemAmounts& items,
          const std::vector<std::string>& values)
{
    if (!player.config().find(words))
        player.world().fault(concat("There is no mail template ", words.number()));
    // At home, where the lord will still find it when the cross server has closed.
    mailbox::deliver(player.on(Link::Game),
                     {.type = MAILSYSTEMTEMPLATE, .content = contentOf(words, values), .items = items});
}

void mailMore(const Player& player, MailTemplateId words, const ItemAmounts& items,
              const std::vector<std::string>& values)
{
    DbRows waiting = player.db().query("SELECT id, items FROM mail WHERE player = ? AND link = ? AND tab = ?"
                                       " AND content = ? AND status <> -2 AND items <> ''",
                                       player.id(), int(Link::Game), int(tabOf(MAILSYSTEMTEMPLATE)),
                                       contentOf(words, values));
    const DbRow* const last = waiting.first();
    if (!last)
        return mail(player, words, items, values);
    ItemAmounts sum = unpacked(last->text(1));
    addTo(sum, items);
    player.db().run("UPDATE mail SET items = ?, time = ?, status = 0 WHERE id = ?", packed(sum),
                    player.now().count(), last->integer(0));
    tellNew(player.on(Link::Game));
}

void notify(const Player& player, EventNoticeId words, const std::vector<std::string>& values)
{
    const JsonWriter notice = JsonWriter().member("id", words).member("txt", values);
    if (isSignedIn(player) || player.link() == Link::Cross) // what was there means nothing in the next war
        player.send(MsgCode::ROLE_NOTICE, notice);
    else if (!isNeighbour(player))
        keepNotice(player, notice);
}

std::string noticeOf(const ItemAmounts& items)
{
    std::string pairs;
    for (const auto& [item, count] : items)
        pairs += concat(pairs.empty() ? "[" : ",[", item.number(), ',', count, ']');
    return concat("3@[", pairs, ']');
}

} // namespace realm
