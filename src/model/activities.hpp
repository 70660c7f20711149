// What is known of the activities: the detail of each whose page was asked for. An activity says in its own
// file what its detail is:
//
//     struct FeastData : ActivityDetail
//     {
//         FeastData(const Json& c, const Clock& clock) : open(c["open"].toBool())
//         {
//             end = endInMillis(c["endTime"], clock);
//         }
//         void update(const Json& c, const Clock&) override { take(c["open"], open); }
//         bool hasClaim() const override { return open; }
//         bool open;
//     };
//     const KeepsDetails feast({ACTIVITY_ID_FRESHMEAT}, readDetail<FeastData>);
//
// Any other has a plain ActivityDetail. An update reaches only the detail of the activity that it names.
#pragma once

#include "data/end_time.hpp"
#include "engine/base/json.hpp"
#include "model/tip_states.hpp"
#include "net/activity_ids.hpp"

#include <map>

struct ActivityDetail
{
    ActivityDetail() = default;
    ActivityDetail(const ActivityDetail&) = default;
    ActivityDetail& operator=(const ActivityDetail&) = default;
    virtual ~ActivityDetail() = default;

    // ACTIVITY_UPDATE_DETAIL.
    virtual void update(const Json&, const Clock&) {}
    // Where the server reports whether something waits there, the row's marker follows this from now on.
    [[nodiscard]] virtual bool hasClaim() const { return false; }

    Json content; // as it came; set after the constructor
    // When this stops being true, such as the end of the run: an open window then asks again.
    std::optional<EndTime> end;
};

// `session().user.get<ActivitiesPart>()`
struct ActivitiesPart
{
    std::map<ActivityId, std::shared_ptr<ActivityDetail>> activityDetail;

    // Nothing before it has come.
    template<class Detail = ActivityDetail>
    [[nodiscard]] Detail* find(ActivityId id) const
    {
        const auto found = activityDetail.find(id);
        return found == activityDetail.end() ? nullptr : dynamic_cast<Detail*>(found->second.get());
    }
};

// From ACTIVITY_INIT_VIEW. Nothing leaves the former detail as it was.
using DetailReader = std::shared_ptr<ActivityDetail> (*)(const Json&, const Clock&);
template<class Detail>
[[nodiscard]] std::shared_ptr<ActivityDetail> readDetail(const Json& content, const Clock& clock)
{
    return std::make_shared<Detail>(content, clock);
}

class KeepsDetails
{
public:
    KeepsDetails(std::initializer_list<ActivityId> activities, DetailReader read);
};

// What the handler of ACTIVITY_INIT_VIEW does; for the gallery, which has no server.
void keepDetail(const Json& content);

// --- Markers: only the centre and the window of recharges have them ---

[[nodiscard]] PageMark getTipsMarkState(ActivityGroup window, ActivityId id);
// The player has seen its page.
void setTipsMarkState(ActivityGroup window, ActivityId id);
// For the centre's button.
[[nodiscard]] PageMark activityNews();
// A war or a boss whose run the player hasn't looked at; none if there is none.
[[nodiscard]] ActivityId activityPopId();
