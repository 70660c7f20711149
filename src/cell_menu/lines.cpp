#include "cell_menu/lines.hpp"

#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "model/session.hpp"

namespace cell_menu {

Node& Lines::addCopy(std::string_view kind)
{
    if (std::exchange(divides_, false))
        add("Panel_line");
    isEmpty_ = false;
    return column_.add(copyOf(Form(column_).the<Node>(kind)));
}

Form Lines::add(std::string_view kind)
{
    return Form(addCopy(kind));
}

void Lines::table(int count, int inSight, TableView::Fill fill)
{
    constexpr float NEXT = 0.5f; // of a row, so that the player knows of it
    auto& table = dynamic_cast<TableView&>(addCopy("Table_lines"));
    table.show(count, std::move(fill));
    const float rows = std::min(float(count), float(inSight) + NEXT);
    table.setSize({table.size().width, rows * table.placeOf(0).height});
}

Form Lines::fact(std::string_view picture, std::string_view label, std::string_view value,
                 std::string_view colour)
{
    const Form line = add("mapOptInfoItem");
    line.setPicture("icon", picture);
    line.setText("Text_info", label);
    line.setText("Text_value", value);
    line.the<Text>("Text_value").setColourName(colour);
    return line;
}

void Lines::timeLeft(std::string_view picture, std::string_view label, const EndTime& end)
{
    if (end.over(session().device.clock))
        return;
    const Form line = fact(picture, label, "", "bad");
    line.countDown("Text_value", end, [row = column_.children().back().get()] { row->setVisible(false); });
}

void Lines::heading(std::string_view text)
{
    note(text, "teal");
}

void Lines::note(std::string_view text, std::string_view colour)
{
    const Form line = add("Panel_note");
    line.setText("Text_Info", text);
    line.the<Text>("Text_Info").setColourName(colour);
}

void Lines::items(const ItemAmounts& amounts)
{
    const Form line = add("Panel_items");
    for (const auto& [item, count] : amounts) {
        Node& cell = line.the<Panel>("Panel_Reward").add(copyOf(line.the<Node>("Panel_item")));
        if (session().config.find(item)) {
            showItem(cell, item, count > 0 ? std::optional(count) : std::nullopt, ItemTap::Name);
        } else {
            showNoItem(cell);
            Form(cell).setPicture("Image_icon", UNKNOWN_ICON);
            Form(cell).setShown("Image_icon", true);
        }
    }
}

void Lines::divide()
{
    divides_ = !isEmpty();
}

} // namespace cell_menu
