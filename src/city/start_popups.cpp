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

std::vector<std::pair<StartPopup::Flag, void (*)()>>& popups()
{
    static std::vector<std::pair<StartPopup::Flag, void (*)()>> all;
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

void showFirstDue()
{
    if (!openScreens().empty() || session().user.get<GuidePart>().isCurrentInGuideState ||
        (openFirstPopup && openFirstPopup()))
        return;
    std::optional<EventPopAction> record = updatedRecord();
    if (!record || townCentreLevel() < FROM_CENTRE_LEVEL)
        return;
    for (const StartPopup::Flag due : ORDER)
        for (const auto& [flag, show] : popups())
            if (flag == due && (*record).*flag == DUE) {
                (*record).*flag = SHOWN;
                setEventPopAction(session().device.settings, *record);
                return show();
            }
}

class StartPopups : public CityFeature
{
public:
    explicit StartPopups(CityView& theCity) : CityFeature(theCity)
    {
        on<CityOpened>([](const CityOpened&) {
            if (session().part<PendingJump>().goal.empty())
                showFirstDue();
        });
    }
};
const InCity<StartPopups> startPopups;

} // namespace

StartPopup::StartPopup(Flag flag, void (*open)())
{
    popups().emplace_back(flag, open);
}

FirstPopup::FirstPopup(bool (*open)())
{
    openFirstPopup = open;
}

void armStartPopup(StartPopup::Flag flag)
{
    session().user.get<ArmedPopups>().flags.push_back(flag);
    updatedRecord();
}
