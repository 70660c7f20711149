// What the phone holds follows from the player's record: whatever begins, moves, halts or ends some work,
// the notifications are compared with it afterwards.
#include "settings/notifications.hpp"

#include "engine/io/native_bridge.hpp"
#include "kit/build.hpp"
#include "kit/owner.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"

namespace settings {
namespace {

constexpr Millis AFTER_THE_END = 5s; // a game that runs has heard of it by then, and takes it back
constexpr Millis SAME_MOMENT = 500ms;

struct RecvPush
{
    std::map<int, bool> opened; // by the switches' types
};

void setRecvPushData(Session& session, const Content& content)
{
    auto& opened = session.user.get<RecvPush>().opened;
    opened.clear();
    if (isAndroidChannelInReviewState(session.device.profile))
        return;
    const auto& switches = session.config.all<PushSwitchRow>();
    for (const PushSwitchRow& row : switches)
        opened[row.type] = true;
    for (const Json id : content["notificationPushState"])
        if (const PushSwitchRow* const row = switches.find(int(id.toInt())))
            opened[row->type] = false;
}

const Handles choice({{MsgCode::ROLE_INFO, setRecvPushData},
                      {MsgCode::NOTIFICATION_STATES, setRecvPushData}});

const PushRow* rowFor(const BuildingWork& work)
{
    if (work.state == BuildingState::BUILDINGSTATE_NORMAL || work.end.halted())
        return nullptr;
    const auto& rows = session().config.all<PushRow>();
    switch (work.kind) {
    case WorkKind::Building:
        return rows.find(int(BUILDING_COMPLETED));
    case WorkKind::Training:
    case WorkKind::Traps:
        return rows.find(int(TRAINNING_COMPLETED));
    case WorkKind::Research:
        return rows.find(int(RESEARCH_COMPLETED));
    default:
        return nullptr;
    }
}

class JPushAction : public Owner
{
public:
    JPushAction()
    {
        if (session().device.profile.platform == Platform::Desktop)
            return;
        bridge_.request(native::removeAllLocalNotification, JsonWriter().member("delivered", false));
        on<DataChanged>([this](const DataChanged&) { updateNotifications(); });
    }

private:
    void updateNotifications()
    {
        const auto& city = session().user.city;
        std::map<std::string, Millis> former = std::exchange(pending_, {});
        for (const auto& [plot, building] : city.building)
            follow(plot, former);
        for (const auto& [plot, site] : city.buildingDateLine)
            if (!city.building.contains(plot))
                follow(plot, former);
        for (const auto& [id, end] : former)
            removeLocalNotification(id);
    }

    // Takes its notification out of `former`, unless that is to go.
    void follow(PlotId plot, std::map<std::string, Millis>& former)
    {
        const BuildingWork work = workAt(plot);
        const PushRow* const row = rowFor(work);
        if (!row)
            return;
        const Clock& clock = session().device.clock;
        const std::string id = concat(row->requestIdentifier, plot.number());
        const Millis left = work.end.left(clock), end = clock.elapsed() + left;
        if (const auto known = former.extract(id)) {
            const bool stands = left == 0ms ? known.mapped() <= end : abs(known.mapped() - end) < SAME_MOMENT;
            if (stands) {
                pending_[id] = known.mapped();
                return;
            }
            removeLocalNotification(id);
        }
        if (left > 0ms && isOpened(row->categoryIdentifier)) {
            addLocalNotification(*row, id, left);
            pending_[id] = end;
        }
    }

    void addLocalNotification(const PushRow& row, const std::string& id, Millis left)
    {
        bridge_.request(native::addLocalNotification,
                        JsonWriter()
                            .member("title", row.title)
                            .member("subtitle", row.subtitle)
                            .member("body", row.body)
                            .member("categoryIdentifier", row.categoryIdentifier)
                            .member("requestIdentifier", id)
                            .member("timeInterval", double((left + AFTER_THE_END).count()) / 1000));
    }

    void removeLocalNotification(const std::string& id)
    {
        bridge_.request(native::removeLocalNotification,
                        JsonWriter().member("identifiers", id).member("delivered", false));
    }

    NativeBridge& bridge_ = session().device.bridge;
    std::map<std::string, Millis> pending_; // when their work ends, by their ids
};
const InEverySession<JPushAction> notifications;

} // namespace

bool isOpened(int type)
{
    const auto& opened = session().user.get<RecvPush>().opened;
    return opened.contains(type) && opened.at(type);
}

} // namespace settings
