// Beside the watchtower a badge leads to the rallies, while the alliance has any.
#include "city/building_pictures.hpp"
#include "city/buildings/on_plot.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/city_view.hpp"
#include "engine/ui/layout.hpp"
#include "game/open/backpack.hpp"
#include "kit/form.hpp"
#include "model/alliance.hpp"
#include "model/plots.hpp"

namespace {

constexpr Vec2 BESIDE_THE_ROOF{-84, -48}; // the bar of its work has the place above it

class TowerBadge : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        keepFresh([this] { seeGain(); });
    }

private:
    void seeGain()
    {
        const PlotId plot = plotOf(BUILDING_TYPE_TOWER);
        Node* const signs = plot ? buildingSigns(plot) : nullptr;
        if (!signs)
            return;
        const Form form(*signs);
        if (!signs->find<Node>("towerBtn"))
            signs->add(loadLayout("towerBadge"));
        form.the("towerBadge")
            .setPosition(Vec2{signs->size().width / 2, signs->size().height} + BESIDE_THE_ROOF);
        const bool calls = rallyHint().any();
        form.setShown("towerBtn", calls);
        if (!calls)
            return;
        form.onClick("towerBtn", [this] {
            city().feature<OptionBar>()->clearnButton();
            openConvergeView();
        });
        bob(form.the("towerBtn"));
    }
};
const InCity<TowerBadge> towerBadge;

} // namespace
