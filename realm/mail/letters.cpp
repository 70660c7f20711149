// What lords send each other: letters, and what they share.
#include "realm/alliance/alliance.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mailbox.hpp"
#include "realm/mail/reports.hpp"
#include "realm/mail/shares.hpp"
#include "realm/neighbours.hpp"
#include "realm/pace.hpp"
#include "realm/setups.hpp"
#include "rules/typed_text.hpp"

namespace realm {
namespace {

constexpr Millis LETTERS_APART = 5s;
constexpr std::size_t MOST_RECIPIENTS = 200, LONGEST_NAME = 64; // in bytes
constexpr std::size_t LONGEST_TITLE = 48; // in characters: one that a client makes up holds a name

struct Recipients
{
    std::set<std::int64_t> lords{};
    MailAnswer answer = MailAnswer::Sent;
};

// Commas part the names, also those of a Chinese keyboard: no lord's name holds any.
Recipients recipientsOf(const Player& sender, std::string_view typed)
{
    const std::string list = withPlainCommas(typed);
    std::vector<std::string_view> names;
    for (const std::string_view part : split(list, ','))
        if (const std::string_view name = trim(part); !name.empty())
            names.push_back(name);
    const Degree degree = alliance::degreeOf(sender);
    if (names.size() > (degree == DEGREE_LEADER || degree == DEGREE_DEPUTY ? MOST_RECIPIENTS : 1))
        throw Refusal{"MAIL_TOO_MANY"};
    Recipients found{.answer = names.empty() ? MailAnswer::BadName : MailAnswer::Sent};
    for (const std::string_view name : names) {
        if (name.size() > LONGEST_NAME)
            return {.answer = MailAnswer::BadName};
        const std::int64_t lord = findLord(sender.world(), name);
        if (lord == 0 || lord == sender.id())
            return {.answer = lord == 0 ? MailAnswer::NoSuchLord : MailAnswer::ToOneself};
        found.lords.insert(lord);
    }
    return found;
}

void post(const Player& sender, const Recipients& to, MailType type, const std::string& title,
          std::string_view text)
{
    for (const std::int64_t lord : to.lords)
        mailbox::deliver(
            {sender.world(), lord},
            {.type = type, .content = mailbox::listOf(text), .title = title, .sender = sender.id()});
}

void sendLetter(Player& player, const Json& content)
{
    const std::string text = content["content"].toText();
    if (getStringLength(text) > LONGEST_MAIL)
        throw Refusal{"CHAT_TOO_LONG"};
    std::vector<std::string> names;
    for (const Json name : content["names"])
        names.push_back(name.toText());
    const Recipients to =
        text.empty() ? Recipients{.answer = MailAnswer::Illegal} : recipientsOf(player, joined(names, ","));
    if (to.answer == MailAnswer::Sent) {
        keepPace(player, "letter", LETTERS_APART, "MAIL_TOO_FAST");
        post(player, to, MAILPERSONAL, toUtf8(fromUtf8(content["title"].toText()).substr(0, LONGEST_TITLE)),
             text);
    }
    player.send(MsgCode::CHAT_MAIL, JsonWriter().member("alertId", int(to.answer)));
}

// A report is the realm's own, whatever the client says of it.
Share completed(const Player& player, const Json& data)
{
    const std::optional<Share> share = readShare(data);
    if (!share)
        throw Refusal{"CANT_BE_SHARED"};
    const auto* const report = std::get_if<SharedReport>(&*share);
    if (!report)
        return *share;
    const Json record = reports::recordOf(player, report->uid);
    return SharedReport{record["share"]["attacker"].toText(), record["share"]["defender"].toText(),
                        report->uid, record};
}

void shareByMail(const Player& player, const Share& share, const std::string& typed)
{
    const Recipients to = recipientsOf(player, typed);
    if (to.answer != MailAnswer::Sent)
        throw Refusal{to.answer == MailAnswer::ToOneself ? "MAIL_TO_ONESELF" : "NOT_FOUND_PLAYER"};
    post(player, to, MAILPERSONALSHARE, "", written(share).text());
}

void sendShare(Player& player, const Json& content)
{
    const Share share = completed(player, content["content"]);
    const auto channel = int(content["type"].toInt());
    if (channel == int(msg::ShareTo::Mail))
        shareByMail(player, share, content["name"].toText());
    else if (const auto* const chat = findHook<CarriesShares>(channel))
        chat->post(player, share);
    else
        throw Refusal{"CANT_BE_SHARED"};
    player.send(MsgCode::SEND_SHARE_INFO, JsonWriter().member("content", written(share)));
}

void tellOfLord(Player& player, const Json& content)
{
    const Player lord(player.world(), content["uid"].toInt());
    DbRows rows = player.db().query("SELECT name, power FROM lord WHERE id = ?", lord.id());
    if (!rows.first())
        throw Refusal{"NOT_FOUND_PLAYER"};
    JsonWriter card;
    card.member("uid", lord.id()).member("name", rows.first()->text(0));
    card.member("fightPower", rows.first()->integer(1));
    if (alliance::idOf(lord) != 0)
        alliance::writeAllianceOf(lord, card);
    for (const chat::InLine& feature : hooks<chat::InLine>())
        feature.write(lord, card);
    player.send(MsgCode::ROLE_VIEW_PLAYER_INFO, card);
}

void setUpLetter(Player& player, Words& words)
{
    const std::vector<Player> neighbours = neighboursOf(player.world());
    if (neighbours.empty())
        throw SetupMistake{"there are no neighbours"};
    const std::string title(words.word());
    post(neighbours.front(), {.lords = {player.id()}}, MAILPERSONAL, title, words.rest());
}

const Feature feature({
    .name = "letters",
    .tables = {"CREATE TABLE mail_pace (player INTEGER, kind TEXT, time INTEGER, PRIMARY KEY (player, kind))",
               "DROP TABLE mail_pace"},
    .requests = {{MsgCode::CHAT_MAIL, sendLetter},
                 {MsgCode::SEND_SHARE_INFO, sendShare, {SHARE_COOL_DOWN, "SHARE_TOO_FAST"}},
                 {MsgCode::SOCIAL_SHARE_SUCCESS,
                  [](Player& player, const Json&) { did(player, "socialShare"); }},
                 {MsgCode::ROLE_VIEW_PLAYER_INFO, tellOfLord}},
    .hooks = {Setup{"letter", "TITLE TEXT", "the nearest neighbour writes to the lord", setUpLetter}},
});

} // namespace
} // namespace realm
