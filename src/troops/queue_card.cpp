// The card of the training on the display: the order that ends first, or that nobody trains. A tap leads to
// that building, or to an idle one.
#include "display/work_card.hpp"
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

// One with workers before one without, an idle one before a busy one, then by their lines; none where no
// building trains soldiers.
PlotId bestTrainer()
{
    std::optional<std::tuple<bool, bool, SoldierKind, PlotId>> best;
    for (const auto& [plot, building] : session().user.city.building) {
        const SoldierKind line = trainedIn(session().config[building.defid].type);
        const std::tuple rank(isInStopState(plot), workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL,
                              line, plot);
        if (line != SoldierKind::None && line != SoldierKind::Trap && (!best || rank < *best))
            best = rank;
    }
    return best ? std::get<PlotId>(*best) : PlotId();
}

class TrainingCard : public WorkCard
{
public:
    explicit TrainingCard(Display& display)
        : WorkCard(display, "trainingQueue",
                   [] { goToBuilding(nextToEnd() ? nextToEnd()->bindex : bestTrainer()); })
    {
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        if (const TrainData* const order = nextToEnd())
            show(soldierIcon(session().config[order->sid]), order->end);
        else if (bestTrainer())
            show("icon/option-train", std::nullopt);
        else
            hide();
    }
};
const OnDisplay<TrainingCard> trainingCard(IN_CITY);

} // namespace
} // namespace troops
