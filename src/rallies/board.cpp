// The alliance's war board: the tower's research, the rallies, and who reinforces the city.
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/backpack.hpp"
#include "game/open/rallies.hpp"
#include "kit/tabbed_screen.hpp"
#include "model/alliance.hpp"
#include "net/msg/marches.hpp"
#include "rallies/rallies.hpp"

namespace rallies {
namespace {

// Up to three tabs share "Panel_bottom". The rallies and the reinforcements are asked of the
// server first, and their page is put up when the answer is there, so that it doesn't start on old
// records.
class ConvergeView : public TabbedScreen
{
public:
    // showFlagView offers the research tab; without it the board has the two other tabs.
    explicit ConvergeView(bool showFlagView) : TabbedScreen("convergeView", {.popIn = "bg"})
    {
        setTabs({{.button = "Button_flag",
                  .chosen = [this] { showPage<TowerTechs>("Panel_bottom"); },
                  .offered = [showFlagView] { return showFlagView; }},
                 {.button = "Button_battle",
                  .asks = msg::worldTeamInfo(),
                  .answered = [this](const Content&) { showPage<RallyList>("Panel_bottom"); }},
                 {.button = "Button_reinforce",
                  .asks = msg::worldTeamCityArmy(),
                  .answered = [this](const Content&) { showPage<CityReinforcements>("Panel_bottom"); }}});
        // The hint about rallies belongs to the board with the research tab, and stays hidden on
        // the other.
        keepFresh(
            [this, showFlagView] { setShown("allianceConvergeHint", showFlagView && rallyHint().any()); });
    }
};

// The same board by two ways: from the city with the research, from the alliance without it.
const Provides inTheCity(openConvergeView, [] { open<ConvergeView>(true); });
const Provides ofTheAlliance(openAllianceRallies, [] { open<ConvergeView>(false); });
const BuildingOptions war({{.id = BTN_WAR,
                            .icon = "icon/option-war",
                            .caption = "IMG_BUILDMENU_ALLIANCE_WAR"_key,
                            .open = [](PlotId) { openConvergeView(); }}});

} // namespace
} // namespace rallies
