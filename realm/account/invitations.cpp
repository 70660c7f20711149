// Each lord has a code for friends, and may enter one other's. Both get a gift when the friend has grown.
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/account/gifts.hpp"
#include "realm/accounts.hpp"
#include "realm/buttons.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/passwords.hpp"
#include "realm/tickets.hpp"

namespace realm {
namespace {

constexpr ConstKey CK_INVITE_GIFT{2501}, CK_INVITE_OPEN_LEVEL{2502};
constexpr MailTemplateId MAIL_TO_THE_HOST{2502}, MAIL_TO_THE_GUEST{2503};
constexpr int CODE_LENGTH = 8;

enum Result
{
    NOBODY_ASKS = 0,
    NO_SUCH_CODE = -1,
    NOT_FOR_THIS_LORD = -2
};

// The lord whom a request names, if it comes from his account; else 0.
std::int64_t askingLord(World& world, const Query& query)
{
    const std::int64_t account = signedInAccount(world, query);
    const std::int64_t lord = account == 0 ? 0 : playerOf(world, account);
    return query["uid"] == concat(lord) ? lord : 0;
}

std::string codeOf(const Player& player)
{
    for (;;) {
        if (DbRows rows = player.db().query("SELECT code FROM invite_code WHERE player = ?", player.id());
            rows.first())
            return std::string(rows.first()->text(0));
        player.db().run("INSERT OR IGNORE INTO invite_code VALUES (?, ?)", player.id(),
                        randomWord(CODE_LENGTH));
    }
}

std::int64_t ownerOf(const World& world, const std::string& code)
{
    return world.db().integer("SELECT player FROM invite_code WHERE code = lower(?)", code);
}

std::int64_t hostOf(const Player& guest)
{
    return guest.db().integer("SELECT host FROM invited WHERE player = ?", guest.id());
}

bool mayInvite(const Player& host, const Player& guest)
{
    return host.id() != 0 && host.id() != guest.id() && hostOf(guest) == 0 && hostOf(host) != guest.id();
}

std::string tellCode(World& world, const Query& query)
{
    const Player player(world, askingLord(world, query));
    if (player.id() == 0)
        return refused(NOBODY_ASKS);
    const std::string rewards = writeItemAmounts(account::giftOf(world.config(), CK_INVITE_GIFT));
    return granted(JsonWriter().member("inviteCode", codeOf(player)).member("rewards", rewards));
}

std::string checkCode(World& world, const Query& query)
{
    const Player guest(world, askingLord(world, query)), host(world, ownerOf(world, query["code"]));
    if (guest.id() == 0)
        return refused(NOBODY_ASKS);
    if (host.id() == 0)
        return refused(NO_SUCH_CODE);
    return mayInvite(host, guest) ? granted(query["code"]) : refused(NOT_FOR_THIS_LORD);
}

void exchange(Player& guest, const Json& content)
{
    const Player host(guest.world(), ownerOf(guest.world(), content["code"].toText()));
    const bool success = mayInvite(host, guest);
    if (success)
        guest.db().run("INSERT INTO invited VALUES (?, ?, 0)", guest.id(), host.id());
    guest.send(MsgCode::INVITE_CODE_EXCHANGE,
               JsonWriter().member("success", int(success)).member("beenInvited", int(hostOf(guest) == 0)));
}

void rewardBoth(Player& guest)
{
    if (!guest.db().has("SELECT 1 FROM invited WHERE player = ? AND NOT rewarded", guest.id()) ||
        levelOf(guest) < constant(guest.config(), ConstKey::CK_INVITE_USER_LEVEL))
        return;
    guest.db().run("UPDATE invited SET rewarded = 1 WHERE player = ?", guest.id());
    const Player host(guest.world(), hostOf(guest));
    const ItemAmounts gift = account::giftOf(guest.config(), CK_INVITE_GIFT);
    mail(host, MAIL_TO_THE_HOST, gift, {nameOf(guest)});
    mail(guest, MAIL_TO_THE_GUEST, gift, {nameOf(host)});
}

void describeInvitations(Player& player, JsonWriter& record)
{
    record
        .member("invitedNum", player.db().integer("SELECT count(*) FROM invited WHERE host = ?", player.id()))
        .member("beenInvited", int(hostOf(player) == 0));
}

bool isOpen(const Player& player)
{
    return levelOf(player) >= constant(player.config(), CK_INVITE_OPEN_LEVEL);
}

const Feature invitations({
    .name = "invitations",
    .tables = {"CREATE TABLE invite_code (player INTEGER PRIMARY KEY, code TEXT UNIQUE)",
               "CREATE TABLE invited (player INTEGER PRIMARY KEY, host INTEGER, rewarded INTEGER)"},
    .pages = {{"/g-uc/invite/code", tellCode}, {"/g-uc/invite/valid", checkCode}},
    .requests = {{MsgCode::INVITE_CODE_EXCHANGE, exchange}},
    .hooks = {Opens{OpenButtonID_InviteCode, isOpen}},
    .describe = describeInvitations,
    .settle = rewardBoth,
});

} // namespace
} // namespace realm
