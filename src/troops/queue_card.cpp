// The card of the training on the display: the order that ends first, or that nobody trains. A tap leads to
// that building, or to an idle one.
#include "display/display.hpp"
#include "game/open/buildings.hpp"
#include "kit/icons.hpp"
#include "model/city.hpp"
#include "rules/troops.hpp"
#include "troops/pieces.hpp"

namespace troops {
namespace {

// nullptr while nobody trains. One that stands still comes last.
const TrainData* nextToEnd()
{
    const auto rank = [](const TrainData& order) {
        return std::pair(order.end.halted(), order.end.left(session().device.clock));
    };
    const TrainData* next = nullptr;
    for (const auto& [plot, order] : army().produceSoldierData)
        if (!next || rank(order) < rank(*next))
            next = &order;
    return next;
}

// An idle one before a busy one, then by their lines; none where no building trains soldiers.
PlotId bestTrainer()
{
    std::optional<std::tuple<bool, SoldierKind, PlotId>> best;
    for (const auto& [plot, building] : session().user.city.building) {
        const SoldierKind line = trainedIn(session().config[building.defid].type);
        const std::tuple rank(workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL, line, plot);
        if (line != SoldierKind::None && line != SoldierKind::Trap && (!best || rank < *best))
            best = rank;
    }
    return best ? std::get<PlotId>(*best) : PlotId();
}

class TrainingCard : public DisplayPart
{
public:
    explicit TrainingCard(Display& display)
        : DisplayPart(display), card_(addTo(Holder::Queues, "trainingQueue"))
    {
        Display::onTap(card_, [] { goToBuilding(nextToEnd() ? nextToEnd()->bindex : bestTrainer()); });
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        const TrainData* const order = nextToEnd();
        const Form card(card_);
        card_.setVisible(order || bestTrainer());
        card.setShown("Image_TimeBoard", order);
        card.setShown("Text_free", !order);
        card.setPicture("Image_kind",
                        order ? soldierIcon(session().config[order->sid]) : "icon/option-train");
        if (!order)
            return;
        card.countDown("Text_Time", order->end);
        card.countDown("Node_Progress", order->end);
    }

    Panel& card_;
};
const OnDisplay<TrainingCard> trainingCard(IN_CITY);

} // namespace
} // namespace troops
