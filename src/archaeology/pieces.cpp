#include "archaeology/pieces.hpp"

#include "data/number_text.hpp"
#include "engine/base/text.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"

namespace archaeology {

void showMaterial(const Form& cell, ItemId material, std::int64_t have, std::int64_t need)
{
    showItem(cell.the("pitch_group_quality"), material, {}, ItemTap::Nothing);
    cell.setText("pitch_group_num", concat(shortNumber(have), '/', need));
    cell.the<Text>("pitch_group_num").setColourName(have < need ? "bad" : "good");
}

Node& addGain(Node& holder, Vec2 place, ItemId item, std::string_view count)
{
    Panel& gain = holder.add(loadLayout("archGain"));
    Form(gain).setPicture("Image_gain", getItemIcon(item));
    Form(gain).setText("Text_gain", count);
    gain.setAnchor({0.5f, 0.5f});
    gain.setPosition(place);
    return gain;
}

} // namespace archaeology
