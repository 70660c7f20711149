// A real name. Of the identity card only the outcome is kept, so one card may serve several accounts.
#include "data/config/constants.hpp"
#include "net/binding_types.hpp"
#include "realm/accounts.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/tickets.hpp"

namespace realm {
namespace {

using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr std::chrono::years OF_AGE{18};
// The birth date starts at BIRTH_AT in both forms: six digits in the old one, eight in the new.
constexpr std::size_t OLD_LENGTH = 15, LENGTH = 18, BIRTH_AT = 6;

enum Result
{
    NO_ACCOUNT = -1,
    WRONG_LENGTH = -3,
    NOT_GENUINE = -4,
    CERTIFIED_ALREADY = -5,
    BAD_VALUES = -7,
    NO_LORD = -8
};

// The last sign makes the sum 1 modulo 11, where each place counts twice as much as the next.
bool hasRightCheckSign(std::string_view card)
{
    int sum = 0;
    for (const char sign : card)
        sum = (2 * sum + (sign == 'x' || sign == 'X' ? 10 : sign - '0')) % 11;
    return sum == 1;
}

// Older numbers have no century and no check sign.
std::optional<year_month_day> birthOf(std::string_view card)
{
    const bool old = card.size() == OLD_LENGTH;
    const std::int64_t date =
        parseInt(concat(old ? "19" : "", card.substr(BIRTH_AT, old ? 6 : 8))).value_or(0);
    const year_month_day birth{std::chrono::year(int(date / 10000)),
                               std::chrono::month(unsigned(date / 100 % 100)),
                               std::chrono::day(unsigned(date % 100))};
    return birth.ok() && (old || hasRightCheckSign(card)) ? std::optional(birth) : std::nullopt;
}

std::string certify(World& world, const Query& query)
{
    const std::int64_t account = signedInAccount(world, query);
    const std::string card = query["idCard"];
    if (account == 0 || account != findAccount(world, query["account"]))
        return refused(NO_ACCOUNT);
    // Also keeps the reward from being given twice.
    if (world.db().has("SELECT 1 FROM account WHERE id = ? AND certified", account))
        return refused(CERTIFIED_ALREADY);
    if (card.size() != OLD_LENGTH && card.size() != LENGTH)
        return refused(WRONG_LENGTH);
    if (trim(query["name"]).empty())
        return refused(BAD_VALUES);
    const year_month_day present{sys_days(std::chrono::floor<std::chrono::days>(world.now()))};
    const auto birth = birthOf(card);
    if (!birth || *birth > present)
        return refused(NOT_GENUINE);
    const Player lord(world, playerOf(world, account));
    // Checked before anything is written, so an account without a lord stays uncertified and can
    // ask again once it has one to take the reward.
    if (lord.id() == 0)
        return refused(NO_LORD);

    // Of age from the birthday itself: born on 10 May 2000, from 10 May 2018. Who was born on 29
    // February 2000 has to wait until 1 March 2018, as the sum stays at 29 February and is
    // compared by year, month and day.
    const bool adult = *birth + OF_AGE <= present;
    world.db().run("UPDATE account SET certified = ? WHERE id = ?",
                   int(adult ? CERTIFIED_ADULT : CERTIFIED_MINOR), account);
    const auto reward = std::int64_t(constant(world.config(), ConstKey::CK_ID_CERTIFICATION_REWARDS));
    // Minors get the reward too; the answer tells which of the two it was.
    give(lord, {{DIAMOND_GET, reward}}, Process::Reward);
    return granted(adult);
}

const Feature certification({.name = "certification", .pages = {{"/g-uc/idCard/bind", certify}}});

} // namespace
} // namespace realm
