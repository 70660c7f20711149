#include "game/gear_pieces.hpp"

#include "data/config/lord.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/pieces.hpp"
#include "model/finds.hpp"
#include "model/session.hpp"

#include <cmath>

static void showAttribute(const Form& line, const Attribute& attribute, AttributeKind kind)
{
    line.setText("Text_itemName", propertyName(attribute.first));
    line.setText("Text_itemNum", attributeValueText(attribute.second, kind));
}

std::string attributeValueText(double value, AttributeKind kind)
{
    const char* const sign = value < 0 ? "-" : "+";
    const double size = std::abs(value);
    if (size == std::floor(size))
        return concat(sign, numberText(std::llround(size)));
    if (kind == AttributeKind::Base)
        return concat(sign, percentText(std::round(size * 100)));
    return concat(sign, percentText(size * 100, 1));
}

std::string propertyName(const std::string& property)
{
    const LordInfoRow* const row = session().config.all<LordInfoRow>().find(property);
    return row ? row->name : "";
}

void showImageStar(Node& stars, int holeNum)
{
    stars.setVisible(holeNum > 0);
    for (int star = 1; star <= MOST_HOLES; ++star)
        Form(stars).setShown(numbered("star", star), star <= holeNum);
}

void showGearCell(Node& node, StackId uid)
{
    const Form cell(node);
    const EtcItemData* const piece = findOf(uid);
    piece ? showItem(cell.the("Image_quality"), piece->defid, {}, ItemTap::Nothing)
          : showNoItem(cell.the("Image_quality"));
    showImageStar(cell.the("Panel_stars"), piece ? piece->holeNum : 0);
    cell.setShown("Image_Bar", piece && piece->isWorn());
}

GridSetup<StackId> gearShelf(int places, std::function<void(std::optional<StackId>)> selected)
{
    return {.fill = showGearCell,
            .selected = std::move(selected),
            .leastSlots = places,
            .fillEmpty = [](Node& cell) { showGearCell(cell, {}); }};
}

void showGearSlot(Node& node, ItemId item, int holeNum)
{
    const Form slot(node);
    slot.setShown("left_dress", !item);
    slot.setShown("Image_quality", bool(item));
    if (item)
        showItem(slot.the("Image_quality"), item, {}, ItemTap::Nothing);
    showImageStar(slot.the("Panel_stars"), holeNum);
}

std::string holeText(int holeNum)
{
    return holeNum > 0 ? tr("ADDITIONREFINEDVIEW_TIPS_P4", holeNum) : tr("ADDITIONREFINEDVIEW_TIPS_P5");
}

void showGearDetails(const Form& details, const EtcItemData* piece)
{
    details.setShown("Panel_piece", piece != nullptr);
    if (!piece)
        return;
    const ItemRow& item = session().config[piece->defid];
    showGearCell(details.the("pitch_quilty"), piece->uid);
    details.setText("pitch__name", item.name);
    details.setText("pitch_have", holeText(piece->holeNum));
    showAttribute(Form(details.the("text_equip_att_1")), item.attribute, AttributeKind::Base);
    details.setShown("text_magic_att", !piece->pro.empty());
    for (std::size_t line = 0; line < MOST_HOLES; ++line) {
        Panel& row = details.the(numbered("text_magic_att_", int(line) + 1));
        row.setVisible(line < piece->pro.size());
        if (line < piece->pro.size())
            showAttribute(Form(row), piece->pro[line], AttributeKind::Magic);
    }
}
