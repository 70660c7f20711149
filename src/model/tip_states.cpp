#include "model/tip_states.hpp"

#include "data/settings_keys.hpp"
#include "engine/base/text.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

constexpr std::pair<std::string_view, std::optional<int> TipsStateDatas::*> STATES[]{
    {"monthSign", &TipsStateDatas::signInState},
    {"monthlyCard", &TipsStateDatas::monthlyCardState},
    {"weeklyCard", &TipsStateDatas::weeklyCardState},
    {"growthFund", &TipsStateDatas::growthFund},
    {"sevenDayLoginState", &TipsStateDatas::sevenDayLoginState},
    {"loginNewYearsState", &TipsStateDatas::loginNewYearsState},
    {"loginChristmasState", &TipsStateDatas::loginChristmasState},
    {"shopFreeCount", &TipsStateDatas::shopFreeTimes},
};

// What counts of an activity's report. Of all others nothing does.
struct Reported
{
    std::initializer_list<ActivityId> activities;
    ActivityState::Group gp;
    bool startTime = false;
    bool state = false;
    bool point = false;
};
const Reported REPORTED[]{
    {.activities = {ACTIVITY_ID_DIAMOND_BONUS, ACTIVITY_ID_RECHARGE_RANK, ACTIVITY_ID_ARCHAEOLOGY_BONUS},
     .gp = ActivityState::Recharge,
     .startTime = true},
    {.activities = {ACTIVITY_ID_BOSS, ACTIVITY_ID_DAILY_HAPPY, ACTIVITY_ID_SEAWAR, ACTIVITY_ID_CROSSSERVER,
                    ACTIVITY_ID_FORTFIGHT, ACTIVITY_ID_ALLIANCEATTACK},
     .gp = ActivityState::Centre,
     .startTime = true},
    {.activities = {ACTIVITY_ID_RECHARGE_REWARD, ACTIVITY_ID_DAILY_RECHARGE, ACTIVITY_ID_SPEND_REWARD},
     .gp = ActivityState::Recharge,
     .startTime = true,
     .state = true},
    {.activities = {ACTIVITY_ID_LINGZHUXUANJU, ACTIVITY_ID_PLUNDER, ACTIVITY_ID_TIMELIMIT},
     .gp = ActivityState::Centre,
     .startTime = true,
     .state = true},
    {.activities = {ACTIVITY_ID_FRESHMEAT, ACTIVITY_ID_NEWFRESHMEAT},
     .gp = ActivityState::Centre,
     .state = true},
    {.activities = {ACTIVITY_ID_TURNPLATE}, .gp = ActivityState::Centre, .point = true},
};

ActivityState stateOf(ActivityId activity, const Json& report)
{
    for (const Reported& counts : REPORTED)
        if (std::ranges::count(counts.activities, activity) > 0)
            return {.gp = counts.gp,
                    .startTime = Millis(counts.startTime ? report["startTime"].toInt() : 0),
                    .state = counts.state ? int(report["state"].toInt()) : 0,
                    .point = counts.point ? report["point"].toInt() : 0};
    return {};
}

void setTipsStateDatas(Session& session, const Content& c)
{
    auto& tips = session.user.get<TipsStateDatas>();
    for (const auto& [name, state] : STATES)
        if (c.has(name))
            tips.*state = int(c[name].toInt());
    take(c["achievementState"], tips.achievementState);
    tips.vipPakgState = c["vipPakgState"].toBool(); // servers name it only while a pack waits

    if (c.has("speedUpMsg")) {
        tips.speedUpMsg.clear();
        for (const Json pack : c["speedUpMsg"]["list"])
            tips.speedUpMsg[pack["rid"].toInt()] = pack["num"].toInt();
    }
    if (isList(c["activityState"])) {
        tips.activityState.clear();
        for (const Json report : c["activityState"]) {
            const ActivityId activity(report["id"].toInt());
            tips.activityState[activity] = stateOf(activity, report);
        }
    }
}

void noteRefresh(Session& session, const Content& c)
{
    if (c["needPrice"].toInt() != 0)
        session.user.get<TipsStateDatas>().shopFreeTimes = 0;
}

const Handles tipStates({{MsgCode::UPDATE_STATE, setTipsStateDatas},
                         {MsgCode::GOLD_SHOP_REFLASH, noteRefresh}});

// --- Pages that have been seen ---

constexpr Millis NO_START(-1);

// Read from the settings when first asked for.
struct ActivityTipsRecord
{
    ActivityTipsRecord()
    {
        const Json kept = session().device.settings.getJson(keys::activityTipsRecord);
        for (const auto& [key, start] : kept.members())
            seen.emplace(key, Millis(start.toInt()));
    }
    void save() const
    {
        JsonWriter json;
        for (const auto& [key, start] : seen)
            json.member(key, start.count());
        session().device.settings.set(keys::activityTipsRecord, json.text());
    }

    std::map<std::string, Millis> seen;
};

std::string keyOf(CheckedGroup group, int id)
{
    return concat(int(group), '_', id);
}

} // namespace

bool IsActivityNotChecked(CheckedGroup group, int id, std::optional<Millis> startTime)
{
    const auto& seen = session().user.get<ActivityTipsRecord>().seen;
    const auto entry = seen.find(keyOf(group, id));
    return entry == seen.end() || (startTime >= Millis(0) && entry->second != startTime);
}

void setActivityChecked(CheckedGroup group, int id, bool seen, std::optional<Millis> startTime)
{
    auto& record = session().user.get<ActivityTipsRecord>();
    const auto before = record.seen;
    if (seen)
        record.seen[keyOf(group, id)] = startTime.value_or(NO_START);
    else
        record.seen.erase(keyOf(group, id));
    if (record.seen == before)
        return;
    record.save();
    session().changed();
}
