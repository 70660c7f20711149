#include "city/buildings/build_screen.hpp"

#include "data/texts.hpp"
#include "game/open/buildings.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

#include <algorithm>

namespace {

void goTo(const BuildingRow& needed)
{
    closeScreens();
    goToKind({.type = needed.type, .choice = BuildingWanted::Choice::ToRaise, .level = needed.level});
}

// Offers the second crew, or shows what keeps the first one busy.
void findBuilders(int preferred)
{
    if (isSecondBuildingQueueLocked())
        return openHireBuilders();
    const BuildingQueue* const queue = nextBuilders(preferred);
    closeScreens();
    if (queue)
        goToBuilding(queue->buildId);
}

} // namespace

void BuildScreen::addCosts(Needs& needs, const BuildingRow& target)
{
    for (const Cost& cost : costsOf(target.cost))
        needs.push_back({cost.have >= cost.need, [cost](Node& line) { showCost(line, cost); }});
}

void BuildScreen::addBuildings(Needs& needs, const BuildingRow& target)
{
    const Config& config = session().config;
    for (const BuildingNeed& need : target.buildLevel) {
        const BuildingRow& row = config[need.building];
        const bool met = isMet(config, standingBuildings(), need);
        needs.push_back({met, [&row, count = need.count, met](Node& line) {
                             const std::string level = tr("USE_LEVEL", row.level);
                             showCondition(line, buildSmallIcon(row), row.name,
                                           count > 1 ? concat(count, " × ", level) : level, met,
                                           [&row] { goTo(row); });
                         }});
    }
}

void BuildScreen::addBuilders(Needs& needs)
{
    const bool free = getFreeBuildingQueue() != nullptr;
    needs.push_back({free, [this, free](Node& line) {
                         showCondition(line, "icon/build", tr("BUILDLEVELUPLAYER_BLEVELUPNEEDITEM_DESC_P1"),
                                       "1", free, [this] { freeBuilders(); });
                     }});
}

void BuildScreen::showNeeds(std::string_view list, const Needs& needs) const
{
    the<ListView>(list).show(int(needs.size()), [&](Node& line, int i) { needs[std::size_t(i)].show(line); });
}

std::int64_t BuildScreen::priceOf(const BuildingRow& target)
{
    const Session& now = session();
    Seconds byCrew = target.time;
    for (const auto& [number, queue] : now.user.city.buildingQueue)
        if (queue.free(now.device.clock))
            byCrew = std::min(byCrew, Seconds(getBuildTime(target, queue)));
    return getGemCost(now.config, target, byCrew, now.user.wealth.stock, now.user.lord.propertyValue);
}

bool BuildScreen::checkReady(const BuildingRow& target, int queue)
{
    if (!checkEnough(target.cost))
        return false;
    if (getFreeBuildingQueue())
        return true;
    findBuilders(queue);
    return false;
}

// Ends what keeps a crew busy; the screen stays.
void BuildScreen::freeBuilders()
{
    for (const auto& [number, queue] : session().user.city.buildingQueue) {
        const PlotId site = queue.buildId;
        const BuildingWork work = workAt(site);
        if (!work.building() || !queue.hired(session().device.clock))
            continue;
        if (canFree(work))
            return send(msg::buildQuickFree(site));
        return finishForDiamonds(site);
    }
}
