#include "rules/properties.hpp"
#include "data/player/cross_bonus.hpp"
#include "data/texts.hpp"
#include "kit/property_text.hpp"
#include "lord/screens.hpp"

namespace lord {
namespace {

struct Line
{
    int typeId;
    const LordInfoRow* property; // none for the title of a section
};

std::vector<Line> linesOf(const Config& config)
{
    std::vector<const LordInfoRow*> rows;
    for (const LordInfoRow& row : config.all<LordInfoRow>())
        rows.push_back(&row);
    std::ranges::stable_sort(rows, {},
                             [](const LordInfoRow* row) { return std::pair(row->typeId, row->order); });
    std::vector<Line> lines;
    for (const LordInfoRow* const row : rows) {
        if (lines.empty() || lines.back().typeId != row->typeId)
            lines.push_back({row->typeId, nullptr});
        lines.push_back({row->typeId, row});
    }
    return lines;
}

std::string titleOf(int typeId)
{
    constexpr std::string_view TYPE_NAMES[]{"TID_OVERLORD_1"_key, "TID_OVERLORD_2"_key, "TID_OVERLORD_3"_key};
    return typeId >= 1 && typeId <= std::ssize(TYPE_NAMES) ? tr(TYPE_NAMES[typeId - 1]) : "";
}

void showProperty(const Form& row, const LordInfoRow& property)
{
    const Properties& own = session().user.lord.propertyValue;
    const double value = propertyOf(own, property.id);
    row.setText("Text_itemName", property.name);
    row.setText("Text_itemNum", !property.isSwitch ? propertyValueText(property, value)
                                                   : tr(value != 0 ? "NEWWHOLEBUFF_ALLIANCEACTIVE"_key
                                                                   : "ARMYVIEW_NO_ACTIVITY"_key));
    row.the<Text>("Text_itemNum").setColourName(value != 0 ? "good" : "faint");

    const Properties& bonuses = session().user.get<CrossBonusPart>().propertyValue_Server;
    row.setShown("Text_itemNum_server",
                 !property.isSwitch && own.contains(property.id) && bonuses.contains(property.id));
    row.setText("Text_itemNum_server", "+ " + propertyValueText(property, propertyOf(bonuses, property.id)));
}

void showLine(const Form& row, const Line& line)
{
    row.setShown("Panel_section", !line.property);
    row.setShown("ImageView_Bg", line.property != nullptr);
    if (line.property)
        showProperty(row, *line.property);
    else
        row.setText("Text_section", titleOf(line.typeId));
}

} // namespace

LordMoreInfoView::LordMoreInfoView() : Screen("LordMorInfo", {.popIn = "bg"})
{
    keepFresh([this, lines = linesOf(session().config)] {
        showEach(the<TableView>("ListView_cells"), lines, showLine);
    });
}

} // namespace lord
