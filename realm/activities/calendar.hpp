// When the activities run, and what a lord has done in a run. An activity is a row of calendar.json and a
// hook in its own file, which only writes its fields:
//
//     void describeHunt(const Player& player, const calendar::Run& run, JsonWriter& detail)
//     {
//         detail.member("num", pointsOf(player, run)).member("endTime", run.left(player.now()).count());
//     }
//     ItemAmounts claimHunt(Player& player, const calendar::Run& run, const Json& asked, JsonWriter& reply)
//     {
//         reply.member("id", asked["defid"]);
//         return claimStep(player, run, asked["defid"].toInt(), pointsOf(player, run));
//     }
//     .hooks = {calendar::Activity{.id = HUNT, .describe = describeHunt, .claim = claimHunt}},
//
// All that is noted is noted by run, so nothing is ever reset. `realm open ID` skips to a run.
#pragma once

#include "data/claim_state.hpp"
#include "data/config/activities.hpp"
#include "data/config/mail.hpp"
#include "realm/ranks/ranks.hpp"

namespace realm::calendar {

struct Run
{
    ActivityId id;
    std::int64_t number = 0; // from 0
    ActivityOpenState state = ACTIVITY_OPEN_STATE_ENDED;
    bool listed = false;
    Millis begins{0};
    Millis ends{0};      // of an endless one: far away
    int phase = 0;       // from 0, while it is open
    Millis phaseEnds{0}; // the same

    [[nodiscard]] bool isOpen() const { return state == ACTIVITY_OPEN_STATE_OPENING; }
    [[nodiscard]] Days days() const { return {dayOf(begins), dayOf(ends - 1ms)}; }
    // Which of its days that is, from 1.
    [[nodiscard]] int dayAt(Millis now) const { return int(dayOf(now) - dayOf(begins)) + 1; }
    // Until it begins, and then until it ends.
    [[nodiscard]] Millis left(Millis now) const
    {
        return std::max(0ms, (now < begins ? begins : ends) - now);
    }
    [[nodiscard]] std::int64_t secondsLeft(Millis now) const
    {
        return std::chrono::ceil<std::chrono::seconds>(left(now)).count();
    }
};

// The run that is open or lingers, else the next, else the last. `founded` is when the lord or realm began.
[[nodiscard]] Run runOf(const CalendarRow& row, Millis founded, Millis now);
// One that has no row has ended.
[[nodiscard]] Run runOf(const Player& player, ActivityId id);
// For the activities that all lords share.
[[nodiscard]] Run runOf(const World& world, ActivityId id);
[[nodiscard]] Run runOf(const World& world, ActivityId id, Millis at);
// Of earlier ones nobody asks any more.
[[nodiscard]] std::int64_t oldestRun(const World& world, ActivityId id);
// Refuses while none is open.
[[nodiscard]] Run openRunOf(const Player& player, ActivityId id);
// An earlier or later run of the same activity, as it is now.
[[nodiscard]] Run runNumbered(const Player& player, ActivityId id, std::int64_t number);
[[nodiscard]] bool isListed(const Player& player, ActivityId id);
// The one whose page he has opened last, since the realm started.
[[nodiscard]] ActivityId lastPageOf(const Player& player);
// The activities are open to him.
[[nodiscard]] bool takesPart(const Player& player);
// The runs that a window lists for this lord.
[[nodiscard]] std::vector<Run> listedIn(const Player& player, ActivityGroup group);

// A hook. An activity without one isn't listed.
struct Activity
{
    ActivityId id;
    // The members of ACTIVITY_INIT_VIEW beside `activityId`, for a run that is listed.
    void (*describe)(const Player&, const Run&, JsonWriter& detail) = nullptr;
    // ACTIVITY_UPDATE_DETAIL, while the run is open. Returns what it has given: ACTIVITY_FINISH_REWARD.
    ItemAmounts (*claim)(Player&, const Run&, const Json& asked, JsonWriter& reply) = nullptr;
    // For the markers, asked after every change of the lord: something can be claimed; the wheel's points.
    bool (*waits)(const Player&, const Run&) = nullptr;
    std::int64_t (*point)(const Player&, const Run&) = nullptr;
    // In place of the deeds that its row names.
    std::int64_t (*score)(const Player&, Days) = nullptr;
    // Beside the calendar, such as only until its one reward is taken.
    bool (*isOffered)(const Player&, const Run&) = nullptr;
    // When a lord is first signed in during a run; and once it has ended, if he was or has done something.
    void (*begins)(Player&, const Run&) = nullptr;
    void (*ends)(Player&, const Run&) = nullptr;
    // Once for the whole realm, whoever is signed in.
    void (*opens)(World&, const Run&) = nullptr;
    void (*closes)(World&, const Run&) = nullptr;

    [[nodiscard]] std::int64_t key() const { return id.number(); }
};

// Writes `open`, and `endTime` in ms; fits `describe`.
void describeRun(const Player& player, const Run& run, JsonWriter& detail);
// As chests and days are told: 0 is claimed, 1 can be, 2 isn't reached.
[[nodiscard]] int statusOf(ClaimState state);

// Unasked, such as after a purchase: ACTIVITY_UPDATE_DETAIL, and the show of what was given.
void tellUpdate(const Player& player, ActivityId id, JsonWriter update);
void tellReward(const Player& player, ActivityId id, const ItemAmounts& items);

// --- What a lord has in a run: numbers under names of the activity's own, 0 at first ---

[[nodiscard]] std::int64_t noted(const Player& player, const Run& run, std::string_view what,
                                 std::int64_t entry = 0);
void note(const Player& player, const Run& run, std::string_view what, std::int64_t entry,
          std::int64_t value);

[[nodiscard]] bool isClaimed(const Player& player, const Run& run, std::int64_t entry = 0);
// Refuses a second time.
void markClaimed(const Player& player, const Run& run, std::int64_t entry = 0);
// The same, and gives the items and returns them.
ItemAmounts claimOnce(const Player& player, const Run& run, std::int64_t entry, const ItemAmounts& items);

// --- Points, by the deeds that the calendar's row names ---

[[nodiscard]] std::int64_t pointsOf(const Player& player, const Run& run);
[[nodiscard]] std::int64_t pointsOf(const Player& player, ActivityId id, Days days);
[[nodiscard]] std::int64_t pointsFor(const Player& player, const CalendarRow::Scoring& scoring, Days days);

// --- Ladders: the rows of activityStep, each claimed under its place ---

[[nodiscard]] ClaimState stateOf(const Player& player, const Run& run, const ActivityStepRow& step,
                                 std::int64_t points);
// Refuses a place that isn't there or isn't reached.
ItemAmounts claimStep(const Player& player, const Run& run, std::int64_t place, std::int64_t points);
// An object with a member for each place that is claimed.
[[nodiscard]] JsonWriter claimedSteps(const Player& player, const Run& run);
// [{index, num, reward}, …]
[[nodiscard]] std::vector<JsonWriter> describeSteps(const Config& config, ActivityId id);
// One that so many points reach, and that isn't claimed.
[[nodiscard]] bool hasStepWithin(const Player& player, const Run& run, std::int64_t points);
// One that isn't claimed yet, reached or not; fits `isOffered`.
[[nodiscard]] bool hasStepLeft(const Player& player, const Run& run);
// By pointsOf; fits `waits`.
[[nodiscard]] bool hasStepToClaim(const Player& player, const Run& run);

// --- What a lord has reached in a run and didn't collect comes by mail when it has ended ---

// Nothing is sent where nothing is left.
void mailUncollected(const Player& player, const Run& run, const ItemAmounts& items);
void mailStepsLeft(const Player& player, const Run& run, std::int64_t points);
// By pointsOf; fits `ends`.
void mailLadderLeft(Player& player, const Run& run);

// --- Races: the rows of activityPrize ---

// All who have a score, the best first; among equals the mightier.
[[nodiscard]] std::vector<Standing> standingsOf(World& world,
                                                const std::function<std::int64_t(const Player&)>& score);
[[nodiscard]] std::vector<Standing> standingsOf(World& world, const Run& run); // by pointsOf
// From 1; 0 for who isn't among them.
[[nodiscard]] int rankIn(const std::vector<Standing>& standings, const Player& player);
[[nodiscard]] ItemAmounts prizeFor(const Config& config, ActivityId id, int rank);
inline constexpr MailTemplateId MAIL_OF_A_PRIZE{3101};
// By mail, with the activity's name and the rank. Neighbours get none.
void mailPrize(const Player& lord, ActivityId id, int rank, const ItemAmounts& prize,
               MailTemplateId words = MAIL_OF_A_PRIZE);
void mailPrizes(const std::vector<Standing>& standings, ActivityId id);
// The same by pointsOf; fits `closes`.
void payRace(World& world, const Run& run);

} // namespace realm::calendar
