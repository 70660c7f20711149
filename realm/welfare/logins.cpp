// Gifts for the days on which a lord has come: his first seven, and those of two festivals. A gift waits for
// as long as its run lasts, and then comes by mail.
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/presence.hpp"
#include "realm/welfare/welfare.hpp"

namespace realm::welfare {
namespace {

using namespace calendar;

// Both are noted for each run: the number of days on which the lord came, and the last of those
// days.
constexpr std::string_view VISITS = "visits", LAST_VISIT = "lastVisit";

// What sets one login event apart from another. The handlers below are shared and take everything
// that differs from here.
struct Login
{
    ActivityId id;
    MsgCode shows, claims;
    std::string_view state; // in UPDATE_STATE
};
constexpr Login SEVEN_DAYS{ACTIVITY_ID_SEVENSIGN, MsgCode::SEVENDAYS_LOGANINIT, MsgCode::SEVENDAYS_LOGANGET,
                           "sevenDayLoginState"};
constexpr Login FESTIVAL{ActivityId(301), MsgCode::CHINA_ZERO_ACTINIT, MsgCode::CHINA_ZERO_ACTGET,
                         "loginNewYearsState"};
constexpr Login HOLIDAY{ActivityId(302), MsgCode::GLOBAL_ZERO_ACTINIT, MsgCode::GLOBAL_ZERO_ACTGET,
                        "loginChristmasState"};
constexpr Login LOGINS[]{SEVEN_DAYS, FESTIVAL, HOLIDAY};

// Each run counts today once.
void countVisit(Player& player)
{
    // A lord can be settled while he is away, and that is no visit.
    if (!isSignedIn(player))
        return;
    const std::int64_t day = dayOf(player.now());
    // This function runs both when a lord is told his state and when he is settled, so it can come
    // several times a day. The noted day lets only the first one count.
    for (const Login& login : LOGINS)
        if (const Run run = runOf(player, login.id); run.isOpen() && noted(player, run, LAST_VISIT) != day) {
            note(player, run, LAST_VISIT, 0, day);
            // The number only rises, and the days needn't follow each other. A lord who comes on
            // the first, second and fifth day has 3 visits, so a missed day delays a gift but
            // doesn't lose it.
            note(player, run, VISITS, 0, noted(player, run, VISITS) + 1);
        }
}

bool giftWaits(const Player& player, const Run& run)
{
    // A run that is closed has no gift waiting, whatever was noted for it.
    return run.isOpen() && hasStepWithin(player, run, noted(player, run, VISITS));
}

void describeDays(const Player& player, const Run& run, JsonWriter& record)
{
    constexpr int NOT_YET = 0, CLAIMABLE = 1, CLAIMED = 2;
    std::vector<JsonWriter> days;
    for (const ActivityStepRow* const day : stepsOf(player.config(), run.id)) {
        // The visits are what each day's need is measured against. Any state other than claimed or
        // claimable reaches clients as not yet.
        const ClaimState state = stateOf(player, run, *day, noted(player, run, VISITS));
        days.push_back(JsonWriter()
                           .member("rewards", asPairs(day->items))
                           .member("state", state == ClaimState::Claimed     ? CLAIMED
                                            : state == ClaimState::Claimable ? CLAIMABLE
                                                                             : NOT_YET));
    }
    record.member("dayAward", days);
    // Only this festival's page is sent the time that its run has left.
    if (run.id == FESTIVAL.id)
        record.member("countDown", run.left(player.now()).count());
}

// The request table holds plain functions that get just the player and the message. The login is
// therefore a template argument, and each event gets a handler of its own.
template<const Login& LOGIN>
void showDays(Player& player, const Json&)
{
    JsonWriter record;
    describeDays(player, openRunOf(player, LOGIN.id), record);
    player.send(LOGIN.shows, record);
}

// The seven days also have a page in the opening's window.
void requirePage(const Player& player, const Login& login)
{
    // The festivals need the welfare window. For the seven days it is enough to take part in the
    // opening; a lord who doesn't must have earned the button.
    if (login.id != SEVEN_DAYS.id)
        requireWindow(player);
    else if (!takesPart(player))
        requireEarned(player, OpenButtonID_MonthlySignIn);
}

template<const Login& LOGIN>
void claimDay(Player& player, const Json& content)
{
    requirePage(player, LOGIN);
    const Run run = openRunOf(player, LOGIN.id);
    // The visits are read from the same run that is claimed from, so those of an earlier run can't
    // count.
    const ItemAmounts gift = claimStep(player, run, content["day"].toInt(), noted(player, run, VISITS));
    JsonWriter record = JsonWriter()
                            .member("receivedRewards", asPairs(gift))
                            .member("sevenDayLoginState", int(giftWaits(player, run)));
    // Described after the claim, so that the list in the answer shows this day as claimed.
    describeDays(player, run, record);
    player.send(LOGIN.claims, record);
}

// Passes on the visits noted for the run that is ending, as the measure of which gifts he had
// reached.
void mailGiftsLeft(Player& player, const Run& run)
{
    mailStepsLeft(player, run, noted(player, run, VISITS));
}

template<const Login& LOGIN>
bool isOpen(const Player& player)
{
    return hasWindow(player) && runOf(player, LOGIN.id).isOpen();
}

bool hasSevenDays(const Player& player)
{
    // Unlike giftWaits, this doesn't look at the visits. The button so stays between two gifts,
    // while none can be claimed.
    return hasEarned(player, OpenButtonID_MonthlySignIn) && hasStepLeft(player, runOf(player, SEVEN_DAYS.id));
}

void writeStates(const Player& player, JsonWriter& tips)
{
    if (hasWindow(player))
        for (const Login& login : LOGINS)
            tips.member(login.state, int(giftWaits(player, runOf(player, login.id))));
}

// Only the two festivals have something to do at the end of a run, which is to mail the gifts. The
// seven days have no such step, and are offered while a step is left.
const Feature feature({
    .name = "login gifts",
    .requests = {{SEVEN_DAYS.shows, showDays<SEVEN_DAYS>},
                 {SEVEN_DAYS.claims, claimDay<SEVEN_DAYS>},
                 {FESTIVAL.shows, showDays<FESTIVAL>},
                 {FESTIVAL.claims, claimDay<FESTIVAL>},
                 {HOLIDAY.shows, showDays<HOLIDAY>},
                 {HOLIDAY.claims, claimDay<HOLIDAY>}},
    .hooks = {Activity{.id = SEVEN_DAYS.id, .describe = describeDays, .isOffered = hasStepLeft},
              Activity{.id = FESTIVAL.id, .ends = mailGiftsLeft},
              Activity{.id = HOLIDAY.id, .ends = mailGiftsLeft}, Opens{OpenButtonID_SevenLogin, hasSevenDays},
              Opens{OpenButtonID_ChinaZeroLogin, isOpen<FESTIVAL>},
              Opens{OpenButtonID_GlobelZeroLogin, isOpen<HOLIDAY>}, TipState{writeStates}},
    .tell = countVisit,
    .settle = countVisit, // the calendar settles a lord who plays through midnight
});

} // namespace
} // namespace realm::welfare
