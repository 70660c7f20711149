#include "kit/soldier_cell.hpp"

#include "data/config/lord.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"

bool isSpecialUnit(SoldierKind bigType)
{
    const CountryRow& country = session().config[session().user.lord.countryId];
    return bigType != SoldierKind::None && int(bigType) == country.specialUnit;
}

bool isSpecialUnit(const SoldierRow& soldier)
{
    return isSpecialUnit(soldier.bigType) ||
           (soldier.miracleSoldier && isSpecialUnit(SoldierKind::OfAWonder));
}

void showSoldier(Node& cell, SoldierId id, std::optional<std::int64_t> count, Whose whose)
{
    const SoldierRow& soldier = session().config[id];
    const bool special = whose == Whose::Own && isSpecialUnit(soldier);
    const Form form(cell);
    form.setPicture("Image_Icon", soldierIcon(soldier));
    form.setShown("Image_spBg", soldier.miracleSoldier);
    form.setShown("Image_spUnitMark", special);
    form.setText("Text_Name", soldier.name);
    form.the<Text>("Text_Name").setColourName(special ? "warn" : "ink");
    form.setText("Text_lever", tr("TID_SOLDIER_LEVEL", soldier.level));
    form.setText("Text_Num", count ? numberText(*count) : "");
}

void showSoldiers(Node& holder, const std::vector<std::pair<SoldierId, std::int64_t>>& army)
{
    holder.removeChildren();
    for (const auto& [soldier, count] : army)
        showSoldier(holder.add(loadLayout("soldierCell")), soldier, count);
}
