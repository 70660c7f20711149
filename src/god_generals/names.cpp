// How mails and notices name the god-generals and the sides of their battles.
#include "data/config/god_generals.hpp"
#include "engine/base/text.hpp"
#include "game/row_names.hpp"

namespace {

RowName nameOfGodGeneral(std::int64_t id, std::string_view detail)
{
    const GodGeneralRow* const row = session().config.find(GodGeneralId(id));
    if (!row)
        return {};
    return detail == "leveltxt" ? row->leveltxt : row->name;
}

RowName nameOfSide(std::int64_t id, std::string_view side)
{
    const GodFightRow* const row = session().config.find(GodFightId(id));
    if (!row)
        return {};
    const bool isFirst = side == "A" || parseInt(side) == row->sides[0].heroId.number();
    return row->sides[isFirst ? 0 : 1].name;
}

const NamesRows godGenerals(CfgType::HERO, nameOfGodGeneral);
const NamesRows sides(CfgType::GODGENERAL_FIGHT, nameOfSide);

} // namespace
