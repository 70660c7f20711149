#include "ranks/rows.hpp"

#include "data/config/buildings.hpp"
#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "kit/era_text.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"

#include <cmath>

namespace ranks {
namespace {

std::string centrePicture(BuildingId centre)
{
    const BuildingRow* const row = session().config.find(centre);
    return row ? buildIcon(*row) : "icon/lord";
}

std::string flagPicture(FlagId flag)
{
    return session().config.find(flag) ? concat("heraldry/flag-", flag.number()) : "icon/alliance";
}

void showAge(const Form& row, BuildingId centre)
{
    const BuildingRow* const known = session().config.find(centre);
    row.setPicture("Image_centre", centrePicture(centre));
    row.setText("R_cell_times", eraText(known ? known->era : 0));
}

std::string distanceText(Tile city)
{
    const HomePart& home = session().user.home;
    const double distance = std::hypot(double(city.x) - home.x, double(city.y) - home.y);
    return tr("LABEL_AND_VALUE", tr("USE_DISTENCE"), fixedText(distance, 1));
}

} // namespace

void showRow(const Form& row, const RankData& lord)
{
    const BuildingRow* const centre = session().config.find(lord.defId);
    row.setText("R_cell_name", lord.rname);
    row.setText("R_cell_level", centre ? tr("USE_LEVEL", centre->level) : "");
    showAge(row, lord.defId);
    row.setText("R_cell_land", lord.landbnum);
    row.setText("R_cell_fight", lord.fight);
}

void showRow(const Form& row, const RankAllianceData& alliance)
{
    row.setShown("Image_flag", session().config.find(alliance.familyFlag) != nullptr);
    row.setPicture("Image_flag", flagPicture(alliance.familyFlag));
    row.setText("R_cell_name", alliance.rname);
    row.setText("R_cell_level", tr("USE_LEVEL", alliance.level));
    row.setText("R_cell_times", alliance.maxmember > 0 ? concat(alliance.member, '/', alliance.maxmember)
                                                       : concat(alliance.member));
    row.setText("R_cell_land", alliance.fortnum);
}

void showRow(const Form& row, const RankPlunderData& lord)
{
    row.setText("P_cell_name", lord.rname);
    row.setText("P_cell_level", lord.level);
    row.setText("P_cell_num", lord.num);
    row.setText("P_cell_food", shortNumber(lord.loot.food));
    row.setText("P_cell_wood", shortNumber(lord.loot.wood));
    row.setText("P_cell_stone", shortNumber(lord.loot.stone));
    row.setText("P_cell_gold", shortNumber(lord.loot.gold));
    row.setText("P_cell_fight", lord.fight);
    row.setText("P_cell_point", coordinatesText(lord.city));
    row.setText("P_cell_distance", distanceText(lord.city));
    row.onClick("Button_point", [city = lord.city] { jumpToPlace({city, MapKind::Home}); });
}

void showRow(const Form& row, const ScoreData& lord)
{
    row.setText("R_cell_name", lord.rname);
    row.setText("R_cell_level", tr("USE_LEVEL", lord.level));
    showAge(row, lord.defId);
    row.setText("R_cell_land", lord.fighttime);
    row.setText("R_cell_fight", lord.score);
}

void showRow(const Form& row, const LimitData& lord)
{
    row.setText("R_cell_name", lord.name);
    row.setText("R_cell_level", lord.level);
    row.setText("R_cell_unit", lord.unit);
    row.setText("R_cell_num", lord.num);
}

Winner winnerOf(const RankData& lord)
{
    return {centrePicture(lord.defId), lord.rname, shortNumber(lord.fight)};
}

Winner winnerOf(const RankAllianceData& alliance)
{
    return {flagPicture(alliance.familyFlag), alliance.rname, tr("USE_LEVEL", alliance.level)};
}

Winner winnerOf(const ScoreData& lord)
{
    return {centrePicture(lord.defId), lord.rname, shortNumber(lord.score)};
}

Winner winnerOf(const LimitData& lord)
{
    return {"icon/trophy", lord.name, shortNumber(lord.num)};
}

} // namespace ranks
