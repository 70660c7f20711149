#include "game/train_pieces.hpp"

#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/player/items.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "game/open/troops.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"

void showTrainItem(const Form& cell, const SoldierRow& kind, bool isOpen, bool isChosen)
{
    const std::int64_t owned = session().user.get<ArmyPart>().countOf(kind.id);
    for (const std::string_view picture : {"Image_icon", "Image_large"}) {
        cell.setPicture(picture, soldierIcon(kind));
        cell.the<Image>(picture).setGrey(!isOpen);
    }
    cell.setShown("Image_icon", !isChosen);
    for (const std::string_view mark : {"Image_large", "Image_shine", "Image_chosen"})
        cell.setShown(mark, isChosen);
    cell.setText("Text_level", tr("TID_SOLDIER_LEVEL", kind.level));
    cell.setShown("Panel_open", isOpen);
    cell.setText("Text_name", kind.name);
    cell.setText("Text_num", concat(tr("POSSESS"), ' ', numberText(owned)));
    cell.setShown("Panel_locked", !isOpen);
    cell.setShown("Image_mask", !isOpen);
    cell.setText("Text_lockedName", kind.name);
    cell.onClick("btn_desc", [id = kind.id, owned] { openSoldierCard(id, owned); });
}

std::int64_t affordable(const SoldierRow& soldier, std::int64_t most)
{
    for (const Resource& resource : RESOURCES)
        if (const std::int64_t each = soldier.cost.*resource.amount; each > 0)
            most = std::min(most, session().user.wealth.stock.*resource.amount / each);
    if (soldier.specialId && soldier.specialCount > 0)
        most =
            std::min(most, session().user.get<ItemsPart>().countOf(soldier.specialId) / soldier.specialCount);
    return std::max<std::int64_t>(1, most);
}
