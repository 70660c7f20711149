#include "game/cell_actions.hpp"

#include "engine/base/log.hpp"

#include <algorithm>
#include <vector>

// Both are filled before main().
static std::vector<CellAction>& allActions()
{
    static std::vector<CellAction> actions;
    return actions;
}

static std::vector<void (*)(Tile, CellNews&)>& allTellers()
{
    static std::vector<void (*)(Tile, CellNews&)> tellers;
    return tellers;
}

static const CellAction* findAction(CellButton button, std::optional<MapKind> onlyOn)
{
    const auto found = std::ranges::find_if(allActions(), [button, onlyOn](const CellAction& action) {
        return action.button == button && action.onlyOn == onlyOn;
    });
    return found == allActions().end() ? nullptr : &*found;
}

CellActions::CellActions(std::initializer_list<CellAction> actions)
{
    for (const CellAction& action : actions) {
        if (findAction(action.button, action.onlyOn))
            declaredTwice(concat("the cell action ", int(action.button)));
        allActions().push_back(action);
    }
}

const CellAction* cellAction(CellButton button, MapKind map)
{
    const CellAction* const own = findAction(button, map);
    return own ? own : findAction(button, {});
}

TellsOfCells::TellsOfCells(void (*tell)(Tile, CellNews&))
{
    allTellers().push_back(tell);
}

CellNews newsOf(Tile tile)
{
    CellNews news;
    for (const auto tell : allTellers())
        tell(tile, news);
    return news;
}
