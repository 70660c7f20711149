// The hiring of the second crew of builders.
#include "city/city_view.hpp"
#include "data/texts.hpp"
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

} // namespace
