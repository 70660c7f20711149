// A phone number and a QQ identity, tied to an account. Nothing leaves the machine: the code for a phone
// comes as game mail, and only a simulated phone is believed about QQ.
#include "net/binding_types.hpp"
#include "net/codes.hpp"
#include "realm/accounts.hpp"
#include "realm/chat/chat.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/passwords.hpp"
#include "realm/tickets.hpp"
#include "rules/typed_text.hpp"

#include <sodium.h>

namespace realm {
namespace {

constexpr MailTemplateId MAIL_OF_A_CODE{2501};
constexpr Millis CODE_LASTS = 10min, CODES_APART = 1min;
// Taking TRIES_A_CODE off the tries left also marks a code as used, see redeemCode().
constexpr int CODES_A_DAY = 10, TRIES_A_CODE = 5;
constexpr std::size_t SHORTEST_NUMBER = 5, LONGEST_NUMBER = 15;

// Refusals, by request.
constexpr int STATE_OF_NOBODY = -3;
// Some values occur twice, because the same number means different things by request: -3 is a
// taken number when binding and an unknown one when resetting a password.
enum Sending
{
    NO_ACCOUNT = -1,
    NO_NUMBER = -2,
    NUMBER_TAKEN = -3,
    NUMBER_UNKNOWN = -3,
    HAS_A_NUMBER = -4,
    NO_MORE_TODAY = -5,
    TOO_SOON = -6,
    NOT_ITS_NUMBER = -7
};
// WRONG_NUMBER also answers a number that another account has got since the code was sent.
// NO_ACCOUNT from above can come back here too.
enum Confirming
{
    FAILED = 0,
    WRONG_CODE = -2,
    WRONG_NUMBER = -3
};
// Binding and releasing share numbers here as well, so each request may return only its own names.
enum QQ
{
    BAD_VALUES = -1,
    NO_QQ_ACCOUNT = -2,
    HAS_QQ = -3,
    HAS_NO_QQ = -3,
    QQ_TAKEN = -4,
    UNPROVEN_TO_RELEASE = -4,
    UNPROVEN_TO_BIND = -5,
    OTHER_QQ = -5
};

struct Bindings
{
    std::string phone;
    std::string qq;
};

// A missing binding and a missing account both come back as empty strings, so callers who care
// about the difference must check the account for 0 first.
Bindings bindingsOf(World& world, std::int64_t account)
{
    DbRows rows =
        world.db().query("SELECT IFNULL(phone, ''), IFNULL(qq, '') FROM account WHERE id = ?", account);
    return rows.first() ? Bindings{std::string(rows.first()->text(0)), std::string(rows.first()->text(1))}
                        : Bindings();
}

// The account that a request names, if it comes from there.
std::int64_t askingAccount(World& world, const Query& query)
{
    const std::int64_t account = signedInAccount(world, query);
    return query["uid"] == concat(account) ? account : 0;
}

std::string tellState(World& world, const Query& query)
{
    const std::int64_t account = askingAccount(world, query);
    if (account == 0)
        return refused(STATE_OF_NOBODY);
    const Bindings bound = bindingsOf(world, account);
    // A list with commas: the phone's type, the QQ type, both, or an empty string if nothing is
    // bound.
    std::string state = bound.phone.empty() ? "" : concat(int(BINDING_TYPE_PHONE_NUMBER));
    if (!bound.qq.empty())
        state += concat(state.empty() ? "" : ",", int(BINDING_TYPE_QQ));
    return granted(JsonWriter().member("state", state));
}

// --- The phone ---

std::string mailCode(World& world, std::int64_t account, const std::string& tel, int purpose)
{
    const std::int64_t lord = playerOf(world, account);
    if (lord == 0)
        return refused(NO_ACCOUNT);
    std::int64_t sentToday = 0;
    // At most one row. Without one nothing has been sent yet, and the count stays 0.
    for (const DbRow& last :
         world.db().query("SELECT sent, that_day FROM phone_code WHERE account = ?", account)) {
        const Millis sent(last.integer(0));
        if (world.now() - sent < CODES_APART)
            return refused(TOO_SOON);
        // The count holds only for the day of the last code, by whole days of the world's clock.
        // After ten codes, the last at 23:58, a request at 00:01 starts again from 0.
        sentToday = sent / 24h == world.now() / 24h ? last.integer(1) : 0;
    }
    if (sentToday >= CODES_A_DAY)
        return refused(NO_MORE_TODAY);
    // The random part runs from 0 to 899,999, so the code always has six digits and no leading
    // zero.
    const std::string code = concat(100'000 + randombytes_uniform(900'000));
    // The values go by position and must keep the order of the columns in the table below.
    world.db().run("REPLACE INTO phone_code VALUES (?, ?, ?, ?, ?, ?, ?)", account, tel, purpose, code,
                   world.now().count(), sentToday + 1, TRIES_A_CODE);
    mail(Player(world, lord), MAIL_OF_A_CODE, {}, {code});
    return granted("");
}

// Finding an account by this text isn't enough: it must be the phone bound to it. If none is
// found, the bound phone reads as empty and can't equal the number, which sendCode() has checked
// to have digits.
std::string sendResetCode(World& world, const std::string& tel)
{
    const std::int64_t owner = findAccount(world, tel);
    return bindingsOf(world, owner).phone == tel ? mailCode(world, owner, tel, BINDING_VIEW_TYPE_RESET)
                                                 : refused(NUMBER_UNKNOWN);
}

std::string sendCode(World& world, const Query& query)
{
    const std::string tel = query["tel"];
    if (!isPureNumber(tel) || tel.size() < SHORTEST_NUMBER || tel.size() > LONGEST_NUMBER)
        return refused(NO_NUMBER);
    // Who has forgotten his password can't be signed in, so a request without a uid is one for a
    // reset.
    if (query["uid"].empty())
        return sendResetCode(world, tel);
    const std::int64_t account = askingAccount(world, query);
    if (account == 0)
        return refused(NO_ACCOUNT);
    const std::string own = bindingsOf(world, account).phone;
    // Releasing needs the number that is bound; any other type is treated as binding, which needs
    // an account without a number and a number without an account.
    if (parseInt(query["type"]) == int(BINDING_VIEW_TYPE_UNBIND))
        return own == tel ? mailCode(world, account, tel, BINDING_VIEW_TYPE_UNBIND) : refused(NOT_ITS_NUMBER);
    if (!own.empty())
        return refused(HAS_A_NUMBER);
    if (findAccount(world, tel) != 0)
        return refused(NUMBER_TAKEN);
    return mailCode(world, account, tel, BINDING_VIEW_TYPE_BIND);
}

// The refusal; or nothing, and the code is used up.
std::optional<int> redeemCode(World& world, std::int64_t account, const Query& query, int purpose)
{
    if (account == 0)
        return NO_ACCOUNT;
    std::string tel, code;
    for (const DbRow& row : world.db().query(
             "SELECT tel, code FROM phone_code WHERE account = ? AND purpose = ? AND tries > 0 AND sent > ?",
             account, purpose, (world.now() - CODE_LASTS).count())) {
        tel = row.text(0);
        code = row.text(1);
    }
    // Returns before the update, so a mistyped phone number costs no try.
    if (!code.empty() && tel != query["tel"])
        return WRONG_NUMBER;
    // An empty code must never match, or a request without a code would pass where no row was
    // found.
    const bool right = !code.empty() && code == query["code"];
    // A wrong code takes one try, so the fifth mistake ends it. The right one takes all five: with
    // 2 left the row goes to -3, and the query above no longer finds it.
    world.db().run("UPDATE phone_code SET tries = tries - ? WHERE account = ?", right ? TRIES_A_CODE : 1,
                   account);
    return right ? std::nullopt : std::optional<int>(WRONG_CODE);
}

// Who asks again for what is done has not heard the answer, and doesn't know how he signs in now.
bool isBoundSo(World& world, std::int64_t account, const Query& query)
{
    DbRows rows = world.db().query("SELECT password FROM account JOIN phone_code ON phone_code.account = id"
                                   " WHERE id = ? AND phone = ? AND code = ?",
                                   account, query["tel"], query["code"]);
    return rows.first() && isPassword(world, query["pwd"], std::string(rows.first()->text(0)), "");
}

std::string bindPhone(World& world, const Query& query)
{
    const std::int64_t account = askingAccount(world, query);
    if (isBoundSo(world, account, query))
        return granted("");
    // Comes after the check for a repeated request, since the code is used up by then and would be
    // refused.
    if (const auto refusal = redeemCode(world, account, query, BINDING_VIEW_TYPE_BIND))
        return refused(*refusal);
    if (findAccount(world, query["tel"]) != 0) // somebody was quicker
        return refused(WRONG_NUMBER);
    // The password is set before the phone, so one that is refused leaves the account without the
    // number.
    if (!choosePassword(world, account, query["pwd"], query))
        return refused(FAILED);
    world.db().run("UPDATE account SET phone = ? WHERE id = ?", query["tel"], account);
    return granted("");
}

std::string releasePhone(World& world, const Query& query)
{
    const std::int64_t account = askingAccount(world, query);
    // With the phone already gone, a repeated request needs no code and gets the same answer
    // again. Account 0 is kept out, so that redeemCode() can refuse it.
    const bool isReleased = account != 0 && bindingsOf(world, account).phone.empty();
    if (const auto refusal =
            isReleased ? std::nullopt : redeemCode(world, account, query, BINDING_VIEW_TYPE_UNBIND))
        return refused(*refusal);
    world.db().run("UPDATE account SET phone = NULL WHERE id = ?", account);
    return granted(JsonWriter().member("account", accountName(world, account)));
}

// --- QQ ---

std::string bindQQ(World& world, const Query& query)
{
    const std::int64_t account = askingAccount(world, query);
    const std::string openId = query["openid"];
    if (haveIllegalCharacter(openId) || query["token"].empty())
        return refused(BAD_VALUES);
    if (account == 0)
        return refused(NO_QQ_ACCOUNT);
    // Comes before any look at the bindings: without simulated platforms nothing is stored,
    // whatever the request claims.
    if (!world.options().simulatesPlatforms)
        return refused(UNPROVEN_TO_BIND);
    if (!bindingsOf(world, account).qq.empty())
        return refused(HAS_QQ);
    // One QQ identity belongs to one account at most.
    if (world.db().has("SELECT 1 FROM account WHERE qq = ?", openId))
        return refused(QQ_TAKEN);
    keepQQToken(world, query);
    world.db().run("UPDATE account SET qq = ?, qq_expires = ? WHERE id = ?", openId, query["expiresTime"],
                   account);
    return granted("");
}

std::string releaseQQ(World& world, const Query& query)
{
    const std::int64_t account = askingAccount(world, query);
    if (account == 0)
        return refused(NO_QQ_ACCOUNT);
    if (!world.options().simulatesPlatforms)
        return refused(UNPROVEN_TO_RELEASE);
    const std::string own = bindingsOf(world, account).qq;
    // An empty openid in the request would equal an account without QQ, so the empty case is
    // tested by itself and gets its own refusal.
    if (own != query["openid"] || own.empty())
        return refused(own.empty() ? HAS_NO_QQ : OTHER_QQ);
    world.db().run("UPDATE account SET qq = NULL, qq_expires = NULL WHERE id = ?", account);
    return granted("");
}

// Adds the speaker's QQ identity to a line of chat. Without one the query gives no row, and the
// line goes out without the member.
void writeOpenId(const Player& speaker, JsonWriter& line)
{
    for (const DbRow& row : speaker.db().query("SELECT qq FROM account JOIN lord ON lord.account = account.id"
                                               " WHERE lord.id = ? AND qq IS NOT NULL",
                                               speaker.id()))
        line.member("openId", row.text(0));
}

// Ties the functions above to their addresses and to the chat, and creates the table with one row
// for each account.
const Feature bindings({
    .name = "bindings",
    .tables = {"CREATE TABLE phone_code (account INTEGER PRIMARY KEY, tel TEXT, purpose INTEGER, code TEXT,"
               " sent INTEGER, that_day INTEGER, tries INTEGER)"},
    .pages = {{"/g-uc/accountBindState", tellState},
              {"/g-uc/tel/sendCode", sendCode},
              {"/g-uc/tel/bindAccount", bindPhone},
              {"/g-uc/tel/cancelBindAccount", releasePhone},
              {"/g-uc/qq/bindAccount", bindQQ},
              {"/g-uc/qq/unBindAccount", releaseQQ}},
    // Login server and game server are one here: it knows already.
    .requests = {{MsgCode::MSG_QQ_UNBIND_ACTION, [](Player&, const Json&) {}}},
    .hooks = {chat::InLine{writeOpenId}},
});

} // namespace
} // namespace realm
