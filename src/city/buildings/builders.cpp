#include "city/buildings/builders.hpp"

#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buildings.hpp"
#include "game/refusals.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/items.hpp"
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
        setText("Text_time", tr("MESSAGEBOX_BUILDINGQUEUEBUY_TEXT_HIRE",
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
        ask(msg::activeSecondBuildingQueue(CrewId(second->second.id)),
            [](const Content&) { showTips(tr("MESSAGEBOX_BUILDINGQUEUEBUY_TIPS_P1")); },
            {.locks = "Button_buy", .closes = true});
    }
};

const Provides hiring(openHireBuilders, [] { open<HireBuilders>(""); });

// The second crew would leave before the work is done.
const OnRefusal tooShort(Alert::RedTip, {"NOT_ENOUGH_TIME", "TIME_NOT_ENOUGH"}, [](const Refusal& refusal) {
    const auto second = session().user.city.buildingQueue.find(BQ_BUILDING_QUEUE_SECOND);
    if (!mainCity() || second == session().user.city.buildingQueue.end())
        return false;
    const std::string reason = tr("WITH_NOTE", refusal.text, hireLeft(second->second));
    if (const ItemId item = ownedHireItem())
        confirm(reason, [item] { openBackpackAt(item); });
    else
        open<HireBuilders>(reason);
    return true;
});

} // namespace

std::string hireLeft(const BuildingQueue& queue)
{
    return formartSecTime(
        std::chrono::ceil<std::chrono::seconds>(queue.hireEnd.left(session().device.clock)));
}

ItemId ownedHireItem()
{
    const EtcItemData* const stack = openBackpackAt ? stackFor(ITEM_USE_TYPE_ACTIVELINE) : nullptr;
    return stack ? stack->defid : ItemId();
}
