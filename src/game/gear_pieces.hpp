// How gear is shown: the layouts gearCell, gearSlot, gearDetails and propertyRow, and what fills them.
#pragma once

#include "data/player/items.hpp"
#include "kit/form.hpp"
#include "kit/selection_grid.hpp"

// "+120" for a whole number, else a share: "+5%" of an item's own attribute, "+5.0%" of magic.
enum class AttributeKind
{
    Base,
    Magic
};
[[nodiscard]] std::string attributeValueText(double value, AttributeKind kind);
// Empty for one that has no row.
[[nodiscard]] std::string propertyName(const std::string& property);

// gearStars: one for each refined hole.
void showImageStar(Node& stars, int holeNum);
// gearCell: with its stars, and a label if it is worn. A piece that is gone leaves an empty cell.
void showGearCell(Node& cell, StackId uid);
// A SelectionGrid of them, with empty places up to that number.
[[nodiscard]] GridSetup<StackId> gearShelf(int places, std::function<void(std::optional<StackId>)> selected);
// gearSlot: what is worn there, or else the shade of what belongs there.
void showGearSlot(Node& slot, ItemId item, int holeNum = 0);

[[nodiscard]] std::string holeText(int holeNum);
// gearDetails; all is hidden for nullptr.
void showGearDetails(const Form& details, const EtcItemData* piece);
