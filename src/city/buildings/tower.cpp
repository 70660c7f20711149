// Beside the watchtower a badge leads to the rallies, while the alliance has any.
#include "city/buildings/on_plot.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/city_view.hpp"
#include "game/open/backpack.hpp"
#include "kit/form.hpp"
#include "model/alliance.hpp"

namespace {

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
        Node* const badge = badgeOver(BUILDING_TYPE_TOWER, "towerBadge");
        if (!badge)
            return;
        const Form form(*badge);
        const bool calls = rallyHint().any();
        badge->setVisible(calls);
        if (!calls)
            return;
        form.onClick("towerBtn", [this] {
            city().feature<OptionBar>().clearnButton();
            openConvergeView();
        });
        bob(form.the("towerBtn"));
    }
};
const InCity<TowerBadge> towerBadge;

} // namespace
