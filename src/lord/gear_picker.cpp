#include "data/texts.hpp"
#include "game/gear_pieces.hpp"
#include "kit/tips.hpp"
#include "lord/screens.hpp"
#include "model/finds.hpp"
#include "net/msg/items.hpp"

namespace lord {

LordChooseEquipView::LordChooseEquipView(const GearSlot& slot)
    : Screen("LordChooseEquipView", {.popIn = "bg"}), use_(slot.use),
      grid_(the<TableView>("Table_gear"),
            gearShelf(12, [this](std::optional<StackId> uid) { setEquipInfo(uid); }))
{
    setText("Text_slot", tr(slot.label));
    setPicture("Image_slot", slot.shade);
    onClick("Button_equip", [this] { toggle(); });
    on(MsgCode::ROLE_BOOK_ITEM_CHANGE, [this](const Content& c) {
        const EtcItemData piece(c["iteminfo"]);
        if (session().config[piece.defid].useType != use_)
            return;
        tellChange(piece);
        grid_.showAnew(uidsOf(findsOfKind(use_)));
        widget("Button_equip").lock(1s); // a second tap would take off what was put on
    });
    keepFresh([this] { grid_.show(uidsOf(findsOfKind(use_))); });
}

void LordChooseEquipView::setEquipInfo(std::optional<StackId> uid)
{
    const EtcItemData* const piece = uid ? findOf(*uid) : nullptr;
    showGearDetails(*this, piece);
    setShown("Table_gear", piece != nullptr);
    setShown("Panel_empty", !piece);
    setShown("Panel_NoEquips", !piece);
    setShown("Text_equip_Info", piece != nullptr);
    setActive("Button_equip", piece != nullptr);
    setText("Button_equip",
            tr(piece && piece->isWorn() ? "LORDCHOOSEQUIPVIEW_UNEQUIP"_key : "LORDCHOOSEQUIPVIEW_EQUIP"_key));
}

void LordChooseEquipView::toggle()
{
    const EtcItemData* const piece = findOf(grid_.selection().value_or(StackId()));
    if (piece)
        session().send(piece->isWorn() ? msg::EquipUnLoad(piece->uid) : msg::bookEquip(piece->uid));
    takesOff_ = piece && piece->isWorn();
}

// The piece that makes room for another is taken off without a word.
void LordChooseEquipView::tellChange(const EtcItemData& piece) const
{
    if (piece.isWorn())
        showTips(tr("LORDCHOOSEQUIPVIEW_EQUIP_OK"));
    else if (takesOff_ && piece.locValue == FIND_TAKEN_OFF)
        showTips(tr("LORDCHOOSEQUIPVIEW_UNEQUIP_OK"));
}

} // namespace lord
