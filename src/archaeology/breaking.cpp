#include "archaeology/enhancing.hpp"
#include "archaeology/pieces.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/gear_pieces.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "net/msg/items.hpp"

namespace archaeology {
namespace {

constexpr Seconds RETURNS_STAND = 0.7s, RETURNS_FLY = 0.5s;

// From the middle of the screen: rows of four, each centred, the first one lowest.
Vec2 placeAmong(int index, int count)
{
    constexpr int COLUMNS = 4;
    constexpr float STEP = 170;
    const int row = index / COLUMNS, rows = (count + COLUMNS - 1) / COLUMNS;
    const int inRow = std::min(COLUMNS, count - row * COLUMNS);
    return {STEP * (float(index % COLUMNS) - float(inRow - 1) / 2),
            STEP * (float(row) - float(rows - 1) / 2)};
}

std::vector<StackId> allArtifacts()
{
    return uidsOf(findsWhere(isArtifact));
}

} // namespace

AdditionBreakView::AdditionBreakView()
    : Screen("AdditionBreakView", {.popIn = "bg_frame"}),
      grid_(the<TableView>("bg_left"),
            gearShelf(16, [this](std::optional<StackId> uid) { updateEquipDetail(uid); }))
{
    onClick("Button_Addition", [this] {
        const EtcItemData* const artifact = findOf(grid_.selection().value_or(StackId()));
        if (artifact && artifact->isWorn())
            showTips(tr("LORDCHOOSEQUIPVIEW_EQUIPED"));
        else if (artifact)
            confirm(tr("ADDITIONBREAKVIEW_TIPS_P1"), [this, uid = artifact->uid] { decompose(uid); });
    });
    keepFresh([this] { grid_.show(allArtifacts()); });
}

void AdditionBreakView::updateEquipDetail(std::optional<StackId> uid)
{
    showGearDetails(*this, uid ? findOf(*uid) : nullptr);
    setShown("Button_Addition", uid.has_value());
    setShown("Text_empty", !uid);
}

void AdditionBreakView::decompose(StackId uid)
{
    ask(msg::equipResolve(uid), [this](const Content& c) {
        grid_.showAnew(allArtifacts());
        showItemsAddEffect(readItemAmounts(c["items"]));
    });
}

void AdditionBreakView::showItemsAddEffect(const ItemAmounts& items)
{
    if (items.empty())
        return;
    Panel& overlay = add(loadLayout("archReturns"));
    overlay.setSize(size());
    overlay.run(act::sequence(act::delay(RETURNS_STAND + RETURNS_FLY), act::removeSelf()));
    int index = 0;
    for (const auto& [item, count] : items) {
        const Vec2 place = bounds().centre() + placeAmong(index++, int(items.size()));
        addGain(overlay, place, item, concat(count))
            .run(act::sequence(
                act::delay(RETURNS_STAND),
                act::parallel(act::moveTo(RETURNS_FLY, {size().width, 0}), act::scaleTo(RETURNS_FLY, 0.1f))));
    }
}

} // namespace archaeology
