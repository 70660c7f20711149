#include "model/activities.hpp"

#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "engine/base/log.hpp"
#include "model/events.hpp"
#include "model/session.hpp"
#include "model/tip_states.hpp"
#include "net/codes.hpp"
#include "rules/wheel.hpp"

#include <algorithm>

namespace {

// Their pages present what was won.
constexpr ActivityId SHOW_THEIR_OWN[]{ACTIVITY_ID_TURNPLATE, ACTIVITY_ID_FRESHMEAT, ACTIVITY_ID_NEWFRESHMEAT};
constexpr ActivityId POP_UP[]{ACTIVITY_ID_FORTFIGHT, ACTIVITY_ID_BOSS, ACTIVITY_ID_CROSSSERVER,
                              ACTIVITY_ID_SEAWAR};

std::map<ActivityId, DetailReader>& readers()
{
    static std::map<ActivityId, DetailReader> all;
    return all;
}

ActivityId activityOf(const Json& content)
{
    return ActivityId(content["activityId"].toInt());
}

// The server's next report may be long in coming, or be older than what the page shows.
void noteClaim(Session& session, ActivityId id, const ActivityDetail& detail)
{
    auto& states = session.user.get<TipsStateDatas>().activityState;
    if (auto* const entry = findIn(states, id)) {
        entry->state = detail.hasClaim() ? TipsStateDatas::CLAIMABLE : 0;
        entry->point = 0; // the detail counts them from now on
    }
}

void activityInitView(Session& session, const Json& c)
{
    if (!activityOf(c))
        return;
    const auto* const reader = findIn(readers(), activityOf(c));
    const std::shared_ptr<ActivityDetail> detail =
        reader ? (*reader)(c, session.device.clock) : std::make_shared<ActivityDetail>();
    if (!detail)
        return;
    detail->content = c;
    session.user.get<ActivitiesPart>().activityDetail[activityOf(c)] = detail;
    noteClaim(session, activityOf(c), *detail);
}

void updateActivityDetail(Session& session, const Content& c)
{
    ActivityDetail* const detail = session.user.get<ActivitiesPart>().find(activityOf(c));
    if (!detail)
        return;
    detail->update(c, session.device.clock);
    noteClaim(session, activityOf(c), *detail);
}

void popRewardItems(Session& session, const Content& c)
{
    if (ItemAmounts items = readItemAmounts(c["items"]); !items.empty())
        session.signals.raise(ItemsReceived{std::move(items)});
}

void popActivityReward(Session& session, const Content& c)
{
    if (std::ranges::count(SHOW_THEIR_OWN, activityOf(c)) == 0)
        popRewardItems(session, c);
}

void popRewardName(Session& session, const Content& c)
{
    for (const auto& [item, count] : readItemAmounts(c["items"]))
        if (const ItemRow* const row = session.config.find(item))
            session.signals.raise(ShortNews{
                tr("LABEL_AND_VALUE", tr("USE_OBTAIN"), concat(row->name, " x ", numberText(count)))});
}

const Handles handlers({
    {MsgCode::ACTIVITY_INIT_VIEW, [](Session& s, const Content& c) { activityInitView(s, c); }},
    {MsgCode::ACTIVITY_UPDATE_DETAIL, updateActivityDetail},
    {MsgCode::ACTIVITY_FINISH_REWARD, popActivityReward},
    {MsgCode::REWARD_MONTH, popRewardItems},
    {MsgCode::GLOBAL_TIPS_POPITEM, popRewardName},
});

// --- Markers ---

std::optional<CheckedGroup> recordOf(ActivityGroup window)
{
    if (window == ActivityGroup::Centre)
        return CheckedGroup::ActivityCentre;
    if (window == ActivityGroup::Recharge)
        return CheckedGroup::RechargeActivities;
    return std::nullopt;
}

const ActivityState* stateOf(ActivityId id)
{
    return findIn(session().user.get<TipsStateDatas>().activityState, id);
}

// What is reported, but not for that window, is never new there.
bool concerns(const ActivityState& state, ActivityGroup window, ActivityId id)
{
    return int(state.gp) == int(window) || id == ACTIVITY_ID_RECHARGE_REWARD;
}

// Without one, an activity is new only once.
std::optional<Millis> startOf(const ActivityState* state)
{
    return state && state->startTime > 0ms ? std::optional(state->startTime) : std::nullopt;
}

} // namespace

KeepsDetails::KeepsDetails(std::initializer_list<ActivityId> activities, DetailReader read)
{
    for (const ActivityId id : activities)
        if (!readers().emplace(id, read).second)
            declaredTwice(concat("the detail of the activity ", id.number()));
}

void keepDetail(const Json& content)
{
    activityInitView(session(), content);
}

PageMark getTipsMarkState(ActivityGroup window, ActivityId id)
{
    const std::optional<CheckedGroup> record = recordOf(window);
    const ActivityState* const state = stateOf(id);
    if (!record || !id || (state && !concerns(*state, window, id)))
        return NO_MARK;
    return pageMark(IsActivityNotChecked(*record, int(id.number()), startOf(state)),
                    state && (state->state == TipsStateDatas::CLAIMABLE || state->point >= POINTS_OF_A_SPIN));
}

void setTipsMarkState(ActivityGroup window, ActivityId id)
{
    const std::optional<CheckedGroup> record = recordOf(window);
    const ActivityState* const state = stateOf(id);
    if (record && id && (!state || concerns(*state, window, id)))
        setActivityChecked(*record, int(id.number()), true, startOf(state));
}

PageMark activityNews()
{
    PageMark most = NO_MARK;
    for (const auto& [id, state] : session().user.get<TipsStateDatas>().activityState)
        if (state.gp == ActivityState::Centre)
            most = std::max(most, getTipsMarkState(ActivityGroup::Centre, id));
        // The way to the window of recharges leads through the centre.
        else if (state.gp == ActivityState::Recharge)
            most = std::max(most, pageMark(false, state.state == TipsStateDatas::CLAIMABLE));
    return most;
}

ActivityId activityPopId()
{
    for (const ActivityId id : POP_UP)
        if (const std::optional<Millis> start = startOf(stateOf(id));
            start && IsActivityNotChecked(CheckedGroup::ActivityCentre, int(id.number()), start))
            return id;
    return {};
}
