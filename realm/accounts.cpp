#include "realm/accounts.hpp"

#include "realm/password_brake.hpp"
#include "realm/passwords.hpp"
#include "realm/save.hpp"
#include "realm/tickets.hpp"
#include "realm/world.hpp"
#include "rules/typed_text.hpp"

#include <sodium.h>

namespace realm {
namespace {

constexpr int SERVER_GROUP = 1;
constexpr int SERVER_NORMAL = 1;
constexpr std::size_t LONGEST_ACCOUNT = 32, LONGEST_PASSWORD = 64;
constexpr const char* GUESTS = "guest_??????"; // as the quick start names its accounts

// Answers of the login server, by request.
enum Registration
{
    ACCOUNT_REJECTED = -1,
    PASSWORD_REJECTED = -2,
    TOO_MANY_ACCOUNTS = -3,
    ACCOUNT_EXISTS = -4
};
enum Login
{
    NO_SUCH_SERVER = -1,
    WRONG_PASSWORD = -3,
    TOO_MANY_TRIES = -5
};

bool isLegal(std::string_view word, std::size_t longest)
{
    return word.size() <= longest && !haveIllegalCharacter(word);
}

// Before anything slow is done for it.
bool mayMakeAccount(const World& world)
{
    return world.db().integer("SELECT count(*) FROM new_account WHERE made > ?", (world.now() - 1h).count()) <
           world.options().accountsAnHour;
}

std::string newAccount(World& world, const std::string& account, const Password& password)
{
    world.db().run("INSERT INTO account (name, password) VALUES (?, ?)", account, password.hash);
    world.db().run("INSERT INTO new_account VALUES (?)", world.now().count());
    return JsonWriter()
        .member("rs", 1)
        .member("cn", JsonWriter()
                          .member("uid", findAccount(world, account))
                          .member("account", account)
                          .member("pwd", password.word))
        .member("first", true) // or a sign-in through another platform wouldn't count as a registration
        .text();
}

bool isTaken(World& world, const std::string& account)
{
    return findAccount(world, account) != 0;
}

std::string registerAccount(World& world, const Query& query)
{
    const std::string account = query["account"], password = query["pwd"];
    if (!isLegal(account, LONGEST_ACCOUNT))
        return refused(ACCOUNT_REJECTED);
    if (!isLegal(password, LONGEST_PASSWORD))
        return refused(PASSWORD_REJECTED);
    if (isTaken(world, account))
        return refused(ACCOUNT_EXISTS);
    if (!mayMakeAccount(world))
        return refused(TOO_MANY_ACCOUNTS);
    return newAccount(world, account, hashed(world, password));
}

std::string registerGuest(World& world, const Query&)
{
    if (!mayMakeAccount(world))
        return refused(TOO_MANY_ACCOUNTS);
    std::string account;
    do
        account = "guest_" + randomWord(6);
    while (isTaken(world, account));
    return newAccount(world, account, drawPassword(world));
}

std::string handOver(World& world, const std::string& account, const Password& password)
{
    endTickets(world, findAccount(world, account), Query(""));
    return granted(JsonWriter().member("account", account).member("pwd", password.word));
}

// Only the device knows a guest's password, and may lose it. Whoever runs the realm could read its save
// anyway, and so may see those cities and have new passwords for them. A chosen password stays its chooser's.
std::string listGuests(World& world, const Query& query)
{
    if (!isSameSecret(query["key"], world.options().ownerKey))
        return refused(WRONG_PASSWORD);
    std::vector<JsonWriter> cities;
    for (const DbRow& row :
         world.db().query("SELECT account.name, lord.name, lord.level FROM account"
                          " JOIN lord ON lord.account = account.id"
                          " WHERE account.name GLOB ? AND NOT chosen ORDER BY account.id DESC",
                          GUESTS))
        cities.push_back(JsonWriter()
                             .member("account", row.text(0))
                             .member("name", row.text(1))
                             .member("level", row.integer(2)));
    return granted(cities);
}

std::string recoverGuest(World& world, const Query& query)
{
    const std::string account = query["account"];
    const std::int64_t guest = world.db().integer(
        "SELECT id FROM account WHERE name = ? AND name GLOB ? AND NOT chosen", account, GUESTS);
    if (!isSameSecret(query["key"], world.options().ownerKey) || guest == 0)
        return refused(WRONG_PASSWORD);
    releaseBrake(world, guest);
    const Password password = drawPassword(world);
    world.db().run("UPDATE account SET password = ?, drawn = NULL WHERE id = ?", password.hash, guest);
    return handOver(world, account, password);
}

bool isFromPlatform(const World& world, const std::string& account)
{
    return world.db().has("SELECT 1 FROM account WHERE name = ? AND from_platform", account);
}

// With another password each time, beside the one that the owner may have chosen.
std::string admitFromPlatform(World& world, const std::string& account)
{
    const Password password = drawPassword(world);
    world.db().run("UPDATE account SET drawn = ? WHERE name = ?", password.hash, account);
    return handOver(world, account, password);
}

// A simulated phone says who has signed in to another platform, and nobody can check that. So only its own
// realm believes it, and only of accounts that have come that way.
std::string exchangeIdentity(World& world, const Query& query)
{
    std::string account;
    for (const char* key : {"fbId", "userid", "openid", "uid", "token"})
        if (account.empty())
            account = query[key];
    if (!world.options().simulatesPlatforms || !isLegal(account, LONGEST_ACCOUNT))
        return refused(WRONG_PASSWORD);
    if (isTaken(world, account))
        return isFromPlatform(world, account) ? admitFromPlatform(world, account) : refused(WRONG_PASSWORD);
    if (!mayMakeAccount(world))
        return refused(TOO_MANY_ACCOUNTS);
    std::string reply = newAccount(world, account, drawPassword(world));
    world.db().run("UPDATE account SET from_platform = 1, drawn = password, password = '' WHERE name = ?",
                   account);
    return reply;
}

std::string exchangeQQIdentity(World& world, const Query& query)
{
    const std::string openId = query["openid"];
    if (!world.options().simulatesPlatforms || !isLegal(openId, LONGEST_ACCOUNT))
        return refused(WRONG_PASSWORD);
    keepQQToken(world, query);
    if (DbRows bound = world.db().query("SELECT name FROM account WHERE qq = ?", openId); bound.first())
        return admitFromPlatform(world, std::string(bound.first()->text(0)));
    const std::string reply = exchangeIdentity(world, query);
    world.db().run("UPDATE account SET qq = ?1, qq_expires = ?2 WHERE name = ?1 AND from_platform", openId,
                   query["expiresTime"]);
    return reply;
}

// The refusal, or nothing for a password of that account.
std::optional<std::string> checkPassword(World& world, std::int64_t account, const std::string& password)
{
    DbRows rows = world.db().query("SELECT password, drawn FROM account WHERE id = ?", account);
    if (!rows.first())
        return refused(WRONG_PASSWORD);
    const std::string own(rows.first()->text(0)), drawn(rows.first()->text(1));
    if (const auto wait = std::chrono::ceil<std::chrono::seconds>(brakeLeft(world, account)); wait > 0s)
        return JsonWriter()
            .member("rs", int(TOO_MANY_TRIES))
            .member("cn", JsonWriter().member("wait", wait.count()))
            .text();
    if (!isPassword(world, password, own, drawn)) {
        noteWrongPassword(world, account);
        return refused(WRONG_PASSWORD);
    }
    releaseBrake(world, account);
    return std::nullopt;
}

std::string logIn(World& world, const Query& query)
{
    const std::string server = query["sid"], account = query["account"];
    if (!server.empty() && server != concat(SERVER_ID))
        return refused(NO_SUCH_SERVER);
    const std::int64_t id = findAccount(world, account);
    if (const auto refusal = checkPassword(world, id, query["pwd"]))
        return *refusal;
    JsonWriter ticket =
        JsonWriter().member("uid", id).member("gid", SERVER_GROUP).member("account", accountName(world, id));
    writeTicket(world, id, ticket);
    for (const DbRow& row :
         world.db().query("SELECT certified, qq, IFNULL(token, ''), qq_expires FROM account"
                          " LEFT JOIN qq_token ON openid = qq WHERE id = ?",
                          id)) {
        ticket.member("idcard", row.integer(0));
        if (!row.isNull(1))
            ticket.member("qqOpenId", row.text(1))
                .member("qqAccessToken", row.text(2))
                .member("qqExpiresTime", row.text(3));
    }
    return granted(ticket);
}

std::string updateUserPwd(World& world, const Query& query)
{
    const std::int64_t account = findAccount(world, query["account"]);
    if (const auto refusal = checkPassword(world, account, query["pwd"]))
        return *refusal;
    return choosePassword(world, account, query["npwd"], query) ? granted("") : refused(PASSWORD_REJECTED);
}

// This realm has no news of any version of the app, and no pages on other networks.
std::string judgeVersion(World&, const Query&)
{
    return JsonWriter().member("rs", 0).member("ip", 0).text();
}

std::string listLinks(World&, const Query&)
{
    return JsonWriter().text();
}

std::string listServers(World& world, const Query&)
{
    return granted(std::vector{JsonWriter()
                                   .member("sid", SERVER_ID)
                                   .member("ip", OWN_HOST)
                                   .member("port", world.options().port)
                                   .member("name", world.options().serverName)
                                   .member("type", 0)
                                   .member("status", SERVER_NORMAL)});
}

std::string announce(World& world, const Query&)
{
    const Announcement& news = world.options().announcement;
    return JsonWriter().member("id", news.id).member("content", news.text).text();
}

std::string giveHotFix(World& world, const Query&)
{
    return world.options().hotFix;
}

const Feature accounts({
    .name = "accounts",
    .tables = {"CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY, name TEXT UNIQUE, password TEXT)",
               "CREATE TABLE IF NOT EXISTS token_key (id INTEGER PRIMARY KEY, bytes BLOB)",
               "ALTER TABLE account ADD COLUMN chosen INTEGER DEFAULT 0",
               "ALTER TABLE account ADD COLUMN certified INTEGER DEFAULT 0",
               "ALTER TABLE account ADD COLUMN phone TEXT",
               "CREATE UNIQUE INDEX account_phone ON account (phone)",
               "ALTER TABLE account ADD COLUMN qq TEXT", "ALTER TABLE account ADD COLUMN qq_token TEXT",
               "ALTER TABLE account ADD COLUMN qq_expires TEXT",
               "PRAGMA secure_delete = ON", // for the next step
               "ALTER TABLE account DROP COLUMN qq_token",
               "ALTER TABLE account ADD COLUMN from_platform INTEGER DEFAULT 0",
               // Whose others can't be told from those that their owners have named.
               "UPDATE account SET from_platform = 1 WHERE NOT chosen AND name NOT LIKE 'guest\\_______' "
               "ESCAPE '\\'",
               "ALTER TABLE account ADD COLUMN drawn TEXT"}, // for who has come from another platform
    .pages = {{"/g-uc/servers", listServers},
              {"/g-uc/reg", registerAccount},
              {"/g-uc/autoReg", registerGuest},
              {"/g-uc/login", logIn},
              {"/g-uc/owner/cities", listGuests},
              {"/g-uc/owner/newPassword", recoverGuest},
              {"/g-uc/fbLogin", exchangeIdentity},
              {"/g-uc/gmLogin", exchangeIdentity},
              {"/g-uc/quickLogin", exchangeIdentity},
              {"/g-uc/vdsdkLogin", exchangeIdentity},
              {"/g-uc/sorvaneLogin", exchangeIdentity},
              {"/g-uc/zelkLogin", exchangeIdentity},
              {"/g-uc/brennorLogin", exchangeIdentity},
              {"/g-uc/ovkLogin", exchangeIdentity},
              {"/g-uc/qqLogin", exchangeQQIdentity},
              {"/g-uc/updateUserPwd", updateUserPwd},
              {"/g-uc/getVersion", judgeVersion},
              {"/g-uc/likelink.jsp", listLinks},
              {"/g-uc/2/notice_", announce}, // one for each channel and language
              {"/g-uc/2/debugHotFix.jsp", giveHotFix, "text/plain; charset=utf-8"},
              {"/g-uc/2/hotFix.jsp", giveHotFix, "text/plain; charset=utf-8"}},
    .hooks = {PassingTable{"new_account (made INTEGER)"},
              PassingTable{"qq_token (openid TEXT PRIMARY KEY, token TEXT)"}},
});

} // namespace

std::string drawOwnerKey()
{
    return sodium_init() < 0 ? "" : randomWord(32);
}

std::string refused(int reason)
{
    return JsonWriter().member("rs", reason).text();
}

std::string accountName(World& world, std::int64_t account)
{
    DbRows rows = world.db().query("SELECT name FROM account WHERE id = ?", account);
    return rows.first() ? std::string(rows.first()->text(0)) : "";
}

std::int64_t findAccount(World& world, const std::string& name)
{
    return world.db().integer("SELECT id FROM account WHERE name = ?1 OR phone = ?1", name);
}

bool choosePassword(World& world, std::int64_t account, const std::string& password, const Query& request)
{
    if (!isLegal(password, LONGEST_PASSWORD))
        return false;
    world.db().run("UPDATE account SET password = ?, drawn = NULL, chosen = 1 WHERE id = ?",
                   hashed(world, password).hash, account);
    endTickets(world, account, request);
    return true;
}

void keepQQToken(const World& world, const Query& signIn)
{
    world.db().run("REPLACE INTO qq_token VALUES (?, ?)", signIn["openid"], signIn["token"]);
}

} // namespace realm
