#include "activities/tile.hpp"

#include "data/config/activities.hpp"
#include "kit/activity_list.hpp"
#include "kit/form.hpp"
#include "model/session.hpp"

namespace activities {

void showTile(Node& tile, ActivityId id, const TileState& state)
{
    const Form cell(tile);
    const ActivityRow& row = session().config[id];
    tile.setName(concat("activity_", id.number()));
    cell.setPicture("ImageView_cell_normal", concat("offer-tile/", row.banner));
    cell.the<Node>("ImageView_cell_normal").setTint(state.closed ? Colour::hex(0x585858) : WHITE);
    cell.setText("Text_Name", row.name);
    cell.setShown("ImageView_cell_select", state.selected);
    showMark(cell.the<Node>("ImageView_new"), state.mark);
    cell.setShown("Image_lock", state.closed);
}

} // namespace activities
