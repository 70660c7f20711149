// What the red dots of offers and activities are made of: what the server says is waiting, and which pages
// the player has seen. A dot is a function of both; nobody switches one.
#pragma once

#include "engine/base/clock.hpp"
#include "net/activity_ids.hpp"

#include <cstdint>
#include <map>
#include <optional>

struct ActivityState
{
    enum Group : int // the window whose button carries its dot
    {
        None = 0,
        Centre = 1,
        Recharge = 3
    };
    Group gp = None;
    Millis startTime{0}; // of this run, on the server's clock; 0 if it has none
    int state = 0;
    std::int64_t point = 0; // of the turnplate
};

// What the dot of a page tells, if it has one; the later one wins.
enum PageMark : int
{
    NO_MARK,
    MARK_UNSEEN, // only that the player hasn't looked at it: a quiet dot
    MARK_WAITS   // that something waits there
};
[[nodiscard]] constexpr PageMark pageMark(bool unseen, bool waits)
{
    return waits ? MARK_WAITS : unseen ? MARK_UNSEEN : NO_MARK;
}

// `session().user.get<TipsStateDatas>()`. What the server hasn't reported yet is empty.
struct TipsStateDatas
{
    static constexpr int CLAIMABLE = 1; // of every state

    std::optional<int> signInState;
    std::optional<int> monthlyCardState;
    std::optional<int> weeklyCardState;
    std::optional<int> growthFund;
    std::optional<int> sevenDayLoginState;
    std::optional<int> loginNewYearsState;
    std::optional<int> loginChristmasState;
    std::optional<int> shopFreeTimes;
    bool achievementState = false;
    bool vipPakgState = false;
    std::map<std::int64_t, std::int64_t> speedUpMsg; // purchases left, by the id of the pack
    std::map<ActivityId, ActivityState> activityState;
};

// --- Pages that have been seen: the device keeps them for the account ---

enum class CheckedGroup // stored, and not the numbers of ActivityState::Group
{
    ActivityCentre = 1,
    RechargeActivities = 2,
    Welfare = 3 // its pages go by OpenButtonID
};
// With a start time, a page is new again in every run.
[[nodiscard]] bool IsActivityNotChecked(CheckedGroup group, int id, std::optional<Millis> startTime = {});
void setActivityChecked(CheckedGroup group, int id, bool seen, std::optional<Millis> startTime = {});
