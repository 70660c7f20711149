#include "realm/tickets.hpp"

#include "engine/io/signature.hpp"
#include "realm/world.hpp"

#include <sodium.h>

#include <algorithm>
#include <array>

namespace realm {
namespace {

constexpr Millis LASTS = 7 * 24h, CROSS_LASTS = 2min;

using Key = std::array<unsigned char, crypto_auth_KEYBYTES>;

// Made when the first ticket is.
Key keyOf(World& world)
{
    Key key{};
    for (const DbRow& row : world.db().query("SELECT bytes FROM token_key"))
        if (row.text(0).size() == key.size()) {
            std::copy_n(row.text(0).begin(), key.size(), key.begin());
            return key;
        }
    randombytes_buf(key.data(), key.size());
    const std::string_view bytes(reinterpret_cast<const char*>(key.data()), key.size());
    world.db().run("INSERT OR REPLACE INTO token_key VALUES (1, ?)", DbBytes{bytes});
    return key;
}

std::string tokenFor(World& world, std::string_view bearer, Millis time)
{
    const std::string subject = concat(bearer, ' ', time.count());
    std::array<unsigned char, crypto_auth_BYTES> mark{};
    crypto_auth(mark.data(), reinterpret_cast<const unsigned char*>(subject.data()), subject.size(),
                keyOf(world).data());
    std::array<char, 2 * crypto_auth_BYTES + 1> text{};
    return sodium_bin2hex(text.data(), text.size(), mark.data(), mark.size());
}

bool isProven(World& world, const Json& ticket, std::string_view bearer, Millis lasts)
{
    const Millis time(ticket["time"].toInt());
    return isSameSecret(ticket["token"].toText(), tokenFor(world, bearer, time)) &&
           world.now() - time < lasts;
}

// A ticket names how many passwords the account has had. Those of the first are as old saves have made them.
std::string bearerOf(std::int64_t account, std::int64_t passwords)
{
    return passwords == 0 ? concat(account) : concat(account, " after ", passwords);
}

struct Validity
{
    std::int64_t passwords = 0;
    std::int64_t kept = 0; // when the one ticket was made that has outlived the last change
};

Validity validityOf(const World& world, std::int64_t account)
{
    for (const DbRow& row :
         world.db().query("SELECT passwords, kept FROM ticket_validity WHERE account = ?", account))
        return {row.integer(0), row.integer(1)};
    return {};
}

const Feature feature({
    .name = "tickets",
    .tables = {"CREATE TABLE ticket_validity (account INTEGER PRIMARY KEY, passwords INTEGER, kept INTEGER)"},
});

} // namespace

void writeTicket(World& world, std::int64_t account, JsonWriter& reply)
{
    const std::string bearer = bearerOf(account, validityOf(world, account).passwords);
    reply.member("pid", account)
        .member("sid", SERVER_ID)
        .member("time", world.now().count())
        .member("token", tokenFor(world, bearer, world.now()));
}

std::int64_t accountOf(World& world, const Json& ticket)
{
    const std::int64_t account = ticket["pid"].toInt();
    const auto [passwords, kept] = validityOf(world, account);
    const bool proven = isProven(world, ticket, bearerOf(account, passwords), LASTS) ||
                        (kept != 0 && ticket["time"].toInt() == kept &&
                         isProven(world, ticket, bearerOf(account, passwords - 1), LASTS));
    return proven ? account : 0;
}

std::int64_t signedInAccount(World& world, const Query& query)
{
    return accountOf(world, Json::parse(query["ticket"]).value_or(Json()));
}

void endTickets(World& world, std::int64_t account, const Query& request)
{
    const bool isOwner = signedInAccount(world, request) == account;
    const std::int64_t kept = isOwner ? Json::parse(request["ticket"]).value()["time"].toInt() : 0;
    world.db().run("REPLACE INTO ticket_validity VALUES (?, ?, ?)", account,
                   validityOf(world, account).passwords + 1, kept);
}

JsonWriter crossTicketFor(World& world, std::int64_t lord)
{
    return JsonWriter()
        .member("uid", lord)
        .member("time", world.now().count())
        .member("sid", SERVER_ID)
        .member("token", tokenFor(world, concat("cross ", lord), world.now()))
        .member("url", OWN_HOST)
        .member("port", world.options().port);
}

std::int64_t lordOfCrossTicket(World& world, const Json& ticket)
{
    const std::int64_t lord = ticket["uid"].toInt();
    return isProven(world, ticket, concat("cross ", lord), CROSS_LASTS) ? lord : 0;
}

std::string pathInBrowsers(const std::string& realmPath)
{
    return realmPath.empty() ? "" : concat('/', sha256Of(realmPath));
}

bool isSameSecret(std::string_view shown, std::string_view genuine)
{
    return !genuine.empty() && shown.size() == genuine.size() &&
           sodium_memcmp(shown.data(), genuine.data(), genuine.size()) == 0;
}

} // namespace realm
