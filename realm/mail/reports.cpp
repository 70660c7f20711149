#include "realm/mail/reports.hpp"

#include "net/codes.hpp"
#include "realm/deeds.hpp"

namespace realm {
namespace {

constexpr int SUMMARY = 1, TROOPS = 2;

Json read(const Player& player, std::int64_t mail, MailType type)
{
    DbRows rows =
        player.db().query("SELECT content, index1, index2 FROM mail JOIN report ON report.id = report"
                          " WHERE mail.id = ? AND player = ? AND link = ? AND type = ?",
                          mail, player.id(), int(player.link()), int(type));
    const DbRow* const row = rows.first();
    if (!row)
        throw Refusal{"MAIL_GONE"};
    return Json::parse(concat(R"({"share":)", row->text(0), R"(,"index1":)", row->text(1), R"(,"index2":)",
                              row->text(2), '}'))
        .value_or(Json());
}

template<MsgCode code, MailType type>
void tell(Player& player, const Json& content)
{
    const int index = content["index"].toInt() == TROOPS ? TROOPS : SUMMARY;
    const Json record = read(player, content["uid"].toInt(), type);
    JsonWriter answer;
    answer.member("uid", content["uid"].toInt()).member("index", index);
    for (const auto& [key, value] : record[numbered("index", index)].members())
        answer.member(key, value);
    if (index == SUMMARY)
        did(player, "readReport");
    player.send(code, answer);
}

const Feature feature({
    .name = "mailReports",
    .tables =
        {"CREATE TABLE report (id INTEGER PRIMARY KEY AUTOINCREMENT, index1 TEXT, index2 TEXT)",
         "CREATE INDEX mail_of_report ON mail (report)",
         "CREATE TRIGGER report_unread AFTER DELETE ON mail BEGIN DELETE FROM report WHERE id = OLD.report"
         " AND NOT EXISTS (SELECT 1 FROM mail WHERE report = OLD.report); END"},
    .requests = {{MsgCode::ROLE_MAIL_BATTTLE_REPORT, tell<MsgCode::ROLE_MAIL_BATTTLE_REPORT, MAILFIGHT>},
                 {MsgCode::ROLE_MAIL_SPY_REPORT, tell<MsgCode::ROLE_MAIL_SPY_REPORT, MAILSPY>},
                 {MsgCode::ROLE_MAIL_CARAVAN_REPORT, tell<MsgCode::ROLE_MAIL_CARAVAN_REPORT, MAILCARAVAN>}},
});

} // namespace

std::int64_t reports::keep(const World& world, const JsonWriter& index1, const JsonWriter& index2)
{
    world.db().run("INSERT INTO report VALUES (NULL, ?, ?)", index1.text(), index2.text());
    return world.db().integer("SELECT last_insert_rowid()");
}

Json reports::recordOf(const Player& player, MailId mail)
{
    return read(player, mail.number(), MAILFIGHT);
}

} // namespace realm
