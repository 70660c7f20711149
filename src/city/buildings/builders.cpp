// The two queues of builders: what a tap on them leads to, and the hiring of the second crew.
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/display_buttons.hpp"
#include "game/open/buildings.hpp"
#include "game/refusals.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

namespace {

class HireBuilders : public Screen
{
public:
    explicit HireBuilders(std::string_view reason)
        : Screen("MessageBox_BuildingQueueBuy", {.popIn = "Image_frameBg"})
    {
        using std::chrono::ceil;
        const Config& config = session().config;
        const auto hours = ceil<std::chrono::hours>(getDuration(config, BQ_BUILDING_QUEUE_SECOND)).count();
        const int cost = getCost(config, BQ_BUILDING_QUEUE_SECOND);
        setText("Text_time", concat(tr("MESSAGEBOX_BUILDINGQUEUEBUY_TEXT_HIRE"), ' ',
                                    tr("MESSAGEBOX_BUILDINGQUEUEBUY_TEXT_TIME", hours)));
        setText("Text_cost", cost);
        if (!reason.empty())
            setText("Text_info", reason);
        // Without a price there is no offer.
        setActive("Button_buy", cost > 0);
        onClick("Button_buy", [this, cost] { confirmDiamonds(cost, [this] { hire(); }); });
    }

private:
    void hire()
    {
        const auto second = session().user.city.buildingQueue.find(BQ_BUILDING_QUEUE_SECOND);
        if (second == session().user.city.buildingQueue.end())
            return;
        send(msg::activeSecondBuildingQueue(int(second->second.id)),
             {.locks = "Button_buy", .ended = [this](Outcome outcome) {
                  if (outcome != Outcome::Answered)
                      return;
                  showTips(tr("MESSAGEBOX_BUILDINGQUEUEBUY_TIPS_P1"));
                  close();
              }});
    }
};

const Provides hiring(openHireBuilders, [] { open<HireBuilders>(""); });

std::string timeLeft(const BuildingQueue& queue)
{
    return formartSecTime(queue.hireEnd.left(session().device.clock));
}

// The second crew would leave before the work is done.
const OnRefusal tooShort({"NOT_ENOUGH_TIME", "TIME_NOT_ENOUGH"}, [](const Refusal& refusal) {
    const auto second = session().user.city.buildingQueue.find(BQ_BUILDING_QUEUE_SECOND);
    if (!mainCity() || second == session().user.city.buildingQueue.end())
        return false;
    open<HireBuilders>(concat(refusal.text, " (", timeLeft(second->second), ')'));
    return true;
});

// --- The display's buttons ---

// A kind that the lord could build now; empty if there is none.
std::string_view unbuiltKind()
{
    const Config& config = session().config;
    for (const BuildingShopRow& offer : config.all<BuildingShopRow>()) {
        const BuildingRow& building = config[offer.buildingId];
        if (offer.countryId == session().user.lord.countryId && !getBuildingNum(building).full() &&
            isUnlocked(config, standingBuildings(), building))
            return building.type;
    }
    return {};
}

// An idle building whose next level only takes resources; none if there is no such.
PlotId getBuildingCanUpgrade()
{
    const Config& config = session().config;
    for (const auto& [plot, building] : session().user.city.building) {
        const BuildingRow* const next = config.find(config[building.defid].nextlvid);
        if (next && workAt(plot).state == BuildingState::BUILDINGSTATE_NORMAL &&
            areNeedsMet(config, standingBuildings(), *next))
            return plot;
    }
    return {};
}

void tapQueue(int number)
{
    const auto& queues = session().user.city.buildingQueue;
    const auto queue = queues.find(number);
    if (queue == queues.end())
        return;
    if (!queue->second.hired(session().device.clock))
        return openHireBuilders();
    if (number == BQ_BUILDING_QUEUE_SECOND)
        showTips(tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME_P2", timeLeft(queue->second)));
    if (queue->second.buildId)
        return goToBuilding(queue->second.buildId);
    if (const std::string_view kind = unbuiltKind(); !kind.empty())
        openBuildShop(kind, number);
    else if (const PlotId plot = getBuildingCanUpgrade())
        goToBuilding(plot);
}

const DisplayButtons queues({
    {.name = "Button_buildingQueueFirst", .open = [] { tapQueue(BQ_BUILDING_QUEUE_FIRST); }},
    {.name = "Button_buildingQueueSecond", .open = [] { tapQueue(BQ_BUILDING_QUEUE_SECOND); }},
});

} // namespace
