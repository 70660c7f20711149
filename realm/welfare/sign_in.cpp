// The month of signing in: a gift for each day on which a lord comes, and four chests for their number.
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/welfare/welfare.hpp"

namespace realm::welfare {
namespace {

using namespace calendar;

// Each id serves twice: it finds the rows of rewards in the configuration, and it is the activity
// under which a lord's claims are noted.
constexpr ActivityId DAYS{303}, CHESTS{304};
constexpr std::string_view SIGNED = "signed", LAST_DAY = "lastDay";

// It has no number of a month, so the same note is found whatever the month, while the runs in
// Month change with the calendar.
const Run EVER{.id = DAYS}; // for the month of his latest sign-in
constexpr std::string_view LATEST_MONTH = "latestMonth";

struct Month
{
    Run days, chests; // numbered by the month, so that each begins empty
    std::int64_t length = 0;
    // Also the place of the last gift taken, so the next one is index + 1.
    std::int64_t index = 0; // days signed
    bool signedToday = false;

    [[nodiscard]] bool waits() const { return !signedToday && index < length; }
};

Month monthOf(const Player& player)
{
    namespace time = std::chrono;
    const std::int64_t day = dayOf(player.now());
    const time::year_month_day date{time::sys_days(time::days(day))};
    // Consecutive months get consecutive numbers, across a new year too: December 2024 is 2024 *
    // 12 + 12 = 24300, January 2025 is 24301.
    const std::int64_t number = int(date.year()) * 12 + std::int64_t(unsigned(date.month()));
    Month month{.days = {.id = DAYS, .number = number}, .chests = {.id = CHESTS, .number = number}};
    month.length = unsigned((date.year() / date.month() / time::last).day());
    month.index = noted(player, month.days, SIGNED);
    // Whole days are compared, so the next sign-in opens with the next day, not 24 hours after the
    // last.
    month.signedToday = noted(player, month.days, LAST_DAY) == day;
    return month;
}

// Clients reckon the way to the next chest from `continuity`. Here a missed day doesn't set it back.
JsonWriter describeProgress(std::int64_t index, bool signedToday)
{
    return JsonWriter().member("index", index).member("continuity", index).member("sign", signedToday);
}

void showMonth(Player& player, const Json&)
{
    const Month month = monthOf(player);
    std::vector<JsonWriter> days, chests;
    // The rows serve months of every length; those past its last day are left out, such as place
    // 31 in April.
    for (const ActivityStepRow* const day : stepsOf(player.config(), DAYS))
        if (day->place() <= month.length)
            days.push_back(
                JsonWriter().member("day", day->place()).member("rewards", writeItemAmounts(day->items)));
    // A chest is shown by the days it needs, not by its place. Clients send that number back, and
    // openChest looks for it.
    for (const ActivityStepRow* const chest : stepsOf(player.config(), CHESTS))
        chests.push_back(JsonWriter()
                             .member("day", chest->need)
                             .member("state", isClaimed(player, month.chests, chest->place()))
                             .member("rewards", writeItemAmounts(chest->items)));
    player.send(MsgCode::MONTHLY_SIGN_IN_INFOS, describeProgress(month.index, month.signedToday)
                                                    .member("dayAward", days)
                                                    .member("addupAward", chests));
}

void signIn(Player& player, const Json&)
{
    requireEarned(player, OpenButtonID_MonthlySignIn);
    const Month month = monthOf(player);
    if (!month.waits())
        throw Refusal{"ACTIVITY_TASK_REWAR_OVER"};
    // Gifts go by the number of sign-ins and not by the date: who has signed 4 days and comes on
    // the 20th gets gift 5.
    const ItemAmounts gift = claimStep(player, month.days, month.index + 1, 0);
    // `month` was read before the claim and doesn't change with the notes, so here and in the
    // reply the new count is index + 1.
    note(player, month.days, SIGNED, 0, month.index + 1);
    note(player, month.days, LAST_DAY, 0, dayOf(player.now()));
    // Tells mailLatestMonth whose chests to look after. It overwrites an earlier month, so that
    // one must have been mailed before.
    note(player, EVER, LATEST_MONTH, 0, month.days.number);
    player.send(MsgCode::MONTHLY_SIGN_IN_DAILY,
                describeProgress(month.index + 1, true).member("items", asPairs(gift)));
}

void openChest(Player& player, const Json& content)
{
    requireEarned(player, OpenButtonID_MonthlySignIn);
    const Month month = monthOf(player);
    for (const ActivityStepRow* const chest : stepsOf(player.config(), CHESTS))
        if (chest->need == content["day"].toInt()) {
            // The step is claimed by its place, with the days signed this month as what he has
            // reached.
            const ItemAmounts items = claimStep(player, month.chests, chest->place(), month.index);
            return player.send(MsgCode::MONTHLY_SIGN_IN_TOTAL,
                               JsonWriter().member("day", chest->need).member("items", asPairs(items)));
        }
    throw Refusal{"EVENT_NOT_REWARD"};
}

// The chests that he has left closed, as soon as he comes in another month.
void mailLatestMonth(Player& player)
{
    const std::int64_t latest = noted(player, EVER, LATEST_MONTH);
    // Zero means that no month is left to settle. In the current month he can still open the
    // chests himself.
    if (latest == 0 || latest == monthOf(player).days.number)
        return;
    // Both `tell` and `settle` come here; with the month cleared, the second finds nothing to
    // mail.
    note(player, EVER, LATEST_MONTH, 0, 0);
    // Both runs are built from the old number, since monthOf would give those of the new month,
    // with its own count of days.
    mailStepsLeft(player, {.id = CHESTS, .number = latest},
                  noted(player, {.id = DAYS, .number = latest}, SIGNED));
}

void writeState(const Player& player, JsonWriter& tips)
{
    if (!hasEarned(player, OpenButtonID_MonthlySignIn))
        return;
    const Month month = monthOf(player);
    // 1 while today's sign-in waits or a chest is within reach of the days signed, else 0.
    tips.member("monthSign", int(month.waits() || hasStepWithin(player, month.chests, month.index)));
}

const Feature feature({
    .name = "monthly sign-in",
    .requests = {{MsgCode::MONTHLY_SIGN_IN_INFOS, showMonth},
                 {MsgCode::MONTHLY_SIGN_IN_DAILY, signIn},
                 {MsgCode::MONTHLY_SIGN_IN_TOTAL, openChest}},
    .hooks = {TipState{writeState}},
    .tell = mailLatestMonth,
    .settle = mailLatestMonth, // the calendar settles a lord who plays through midnight
});

} // namespace
} // namespace realm::welfare
