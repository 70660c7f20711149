#include "city/start_popups.hpp"

#include "city/city_feature.hpp"
#include "city/city_view.hpp"
#include "data/player/guide.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "model/pending_jump.hpp"

namespace {

constexpr int NOT_DUE = 0, DUE = 1, SHOWN = 2;
constexpr int FROM_CENTRE_LEVEL = 4;
constexpr StartPopup::Flag ORDER[]{&EventPopAction::firstPop,    &EventPopAction::limitPop,
                                   &EventPopAction::servenLogin, &EventPopAction::checkInPop,
                                   &EventPopAction::farmerBuff,  &EventPopAction::activityPop};

std::vector<StartPopup>& popups()
{
    static std::vector<StartPopup> all; // filled before main()
    return all;
}

bool (*openFirstPopup)() = nullptr;

// At sign-in, news may come before the server has told the day that they belong to.
struct ArmedPopups
{
    std::vector<StartPopup::Flag> flags;
};

// Today's, with all that was armed; nothing until the day is known.
std::optional<EventPopAction> updatedRecord()
{
    const std::optional<std::string> today = getEventTimeMark();
    if (!today)
        return std::nullopt;
    EventPopAction record = getEventPopAction(session().device.settings, *today);
    if (record.mark != *today)
        record = {.mark = *today};
    for (const StartPopup::Flag flag : std::exchange(session().user.get<ArmedPopups>().flags, {}))
        if (record.*flag == NOT_DUE) {
            record.*flag = DUE;
            setEventPopAction(session().device.settings, record);
        }
    return record;
}

bool mayShow()
{
    return openScreens().empty() && !session().user.get<GuidePart>().isCurrentInGuideState;
}

void showFirstDue()
{
    if (!mayShow())
        return;
    std::optional<EventPopAction> record = updatedRecord();
    if (!record || townCentreLevel() < FROM_CENTRE_LEVEL)
        return;
    for (const StartPopup::Flag flag : ORDER) {
        const auto popup = std::ranges::find(popups(), flag, &StartPopup::flag);
        if ((*record).*flag == DUE && popup != popups().end() && popup->stillDue()) {
            (*record).*flag = SHOWN;
            setEventPopAction(session().device.settings, *record);
            return popup->open();
        }
    }
}

class StartPopups : public CityFeature
{
public:
    explicit StartPopups(CityView& theCity) : CityFeature(theCity)
    {
        on<CityOpened>([this](const CityOpened&) {
            if (!session().part<PendingJump>().goal.empty())
                return;
            greets_ = mayShow() && openFirstPopup && openFirstPopup();
            if (!greets_)
                showFirstDue();
        });
        on<WindowsChanged>([this](const WindowsChanged& windows) {
            if (!windows.any && std::exchange(greets_, false))
                after(0s, showFirstDue); // this one hasn't quite gone
        });
    }

private:
    bool greets_ = false; // the first one is open, and the day's follows it
};
const InCity<StartPopups> startPopups;

} // namespace

StartPopup::StartPopup(Flag ofFlag, void (*toOpen)(), bool (*isStillDue)())
    : flag(ofFlag), open(toOpen), stillDue(isStillDue)
{
    if (std::ranges::count(popups(), flag, &StartPopup::flag) > 0)
        declaredTwice("a start-up pop-up's flag");
    popups().push_back(*this);
}

FirstPopup::FirstPopup(bool (*open)())
{
    if (std::exchange(openFirstPopup, open))
        declaredTwice("the first pop-up");
}

void armStartPopup(StartPopup::Flag flag)
{
    session().user.get<ArmedPopups>().flags.push_back(flag);
    updatedRecord();
}
