// The month of signing in: a gift for each day on which a lord comes, and four chests for their number.
#include "realm/goods.hpp"
#include "realm/welfare/welfare.hpp"

namespace realm::welfare {
namespace {

using namespace calendar;

constexpr ActivityId DAYS{303}, CHESTS{304};
constexpr std::string_view SIGNED = "signed", IN_A_ROW = "inARow", LAST_DAY = "lastDay";

struct Month
{
    Run days, chests; // numbered by the month, so that each begins empty
    std::int64_t length = 0;
    std::int64_t index = 0;      // days signed
    std::int64_t continuity = 0; // up to today or yesterday
    bool signedToday = false;

    [[nodiscard]] bool waits() const { return !signedToday && index < length; }
};

Month monthOf(const Player& player)
{
    namespace time = std::chrono;
    const std::int64_t day = dayOf(player.now());
    const time::year_month_day date{time::sys_days(time::days(day))};
    const std::int64_t number = int(date.year()) * 12 + std::int64_t(unsigned(date.month()));
    Month month{.days = {.id = DAYS, .number = number}, .chests = {.id = CHESTS, .number = number}};
    month.length = unsigned((date.year() / date.month() / time::last).day());
    month.index = noted(player, month.days, SIGNED);
    const std::int64_t last = noted(player, month.days, LAST_DAY);
    month.signedToday = last == day;
    month.continuity = last >= day - 1 ? noted(player, month.days, IN_A_ROW) : 0;
    return month;
}

std::string textOf(const ItemAmounts& items)
{
    std::string text;
    for (const auto& [item, count] : items)
        text += concat(text.empty() ? "" : ",", item.number(), ':', count);
    return text;
}

void showMonth(Player& player, const Json&)
{
    const Month month = monthOf(player);
    std::vector<JsonWriter> days, chests;
    for (const ActivityStepRow* const day : stepsOf(player.config(), DAYS))
        if (day->place() <= month.length)
            days.push_back(JsonWriter().member("day", day->place()).member("rewards", textOf(day->items)));
    for (const ActivityStepRow* const chest : stepsOf(player.config(), CHESTS))
        chests.push_back(JsonWriter()
                             .member("day", chest->need)
                             .member("state", isClaimed(player, month.chests, chest->place()))
                             .member("rewards", textOf(chest->items)));
    player.send(MsgCode::MONTHLY_SIGN_IN_INFOS, JsonWriter()
                                                    .member("dayAward", days)
                                                    .member("addupAward", chests)
                                                    .member("sign", month.signedToday)
                                                    .member("index", month.index)
                                                    .member("continuity", month.continuity));
}

void signIn(Player& player, const Json&)
{
    const Month month = monthOf(player);
    if (!month.waits())
        throw Refusal{"ACTIVITY_TASK_REWAR_OVER"};
    const ItemAmounts gift = claimStep(player, month.days, month.index + 1, 0);
    note(player, month.days, SIGNED, 0, month.index + 1);
    note(player, month.days, IN_A_ROW, 0, month.continuity + 1);
    note(player, month.days, LAST_DAY, 0, dayOf(player.now()));
    player.send(MsgCode::MONTHLY_SIGN_IN_DAILY, JsonWriter()
                                                    .member("index", month.index + 1)
                                                    .member("sign", true)
                                                    .member("continuity", month.continuity + 1)
                                                    .member("items", asPairs(gift)));
}

void openChest(Player& player, const Json& content)
{
    const Month month = monthOf(player);
    for (const ActivityStepRow* const chest : stepsOf(player.config(), CHESTS))
        if (chest->need == content["day"].toInt()) {
            const ItemAmounts items = claimStep(player, month.chests, chest->place(), month.index);
            return player.send(MsgCode::MONTHLY_SIGN_IN_TOTAL,
                               JsonWriter().member("day", chest->need).member("items", asPairs(items)));
        }
    throw Refusal{"EVENT_NOT_REWARD"};
}

void writeState(const Player& player, JsonWriter& tips)
{
    if (!hasEarned(player, OpenButtonID_MonthlySignIn))
        return;
    const Month month = monthOf(player);
    tips.member("monthSign", int(month.waits() || hasStepWithin(player, month.chests, month.index)));
}

const Feature feature({
    .name = "monthly sign-in",
    .requests = {{MsgCode::MONTHLY_SIGN_IN_INFOS, showMonth},
                 {MsgCode::MONTHLY_SIGN_IN_DAILY, signIn},
                 {MsgCode::MONTHLY_SIGN_IN_TOTAL, openChest}},
    .hooks = {TipState{writeState}},
});

} // namespace
} // namespace realm::welfare
