// The button that attacks a fort.
#include "game/cell_actions.hpp"

#include "data/texts.hpp"
#include "game/open/marches.hpp"
#include "kit/tips.hpp"
#include "model/god_battle.hpp"
#include "model/session.hpp"

namespace forts {
namespace {

bool attack(Tile tile)
{
    if (gameMapKind() == MapKind::Home && session().user.get<GodBattlePart>().runs()) {
        showTips(tr("GODGENERALBATTLE_NO_BATTLEING"));
        return false;
    }
    startMarch(tile, EXPED_STATE_OCC);
    return true;
}

const CellActions actions({{.button = CellButton::BattleFort, .attempt = attack}});

} // namespace
} // namespace forts
