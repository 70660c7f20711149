#include "realm/password_brake.hpp"

#include "realm/feature.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr std::int64_t SLIPS = 5; // that anybody may make in a row
constexpr Millis FIRST_WAIT = 5s;
constexpr std::int64_t DOUBLINGS = 6; // and no more: a stranger's guesses keep the owner out too

const Feature brake({
    .name = "password brake",
    .tables = {"CREATE TABLE wrong_password (account INTEGER PRIMARY KEY, tries INTEGER, last "
               "INTEGER)"},
});

} // namespace

Millis brakeLeft(World& world, std::int64_t account)
{
    DbRows rows = world.db().query("SELECT tries, last FROM wrong_password WHERE account = ?", account);
    const DbRow* const wrong = rows.first();
    if (!wrong || wrong->integer(0) < SLIPS)
        return 0ms;
    const Millis wait = FIRST_WAIT * (1 << std::min(wrong->integer(0) - SLIPS, DOUBLINGS));
    return std::clamp(Millis(wrong->integer(1)) + wait - world.now(), 0ms, wait);
}

void noteWrongPassword(World& world, std::int64_t account)
{
    world.db().run("INSERT INTO wrong_password VALUES (?, 1, ?)"
                   " ON CONFLICT (account) DO UPDATE SET tries = tries + 1, last = excluded.last",
                   account, world.now().count());
}

void releaseBrake(World& world, std::int64_t account)
{
    world.db().run("DELETE FROM wrong_password WHERE account = ?", account);
}

} // namespace realm
