/*
 * Loads heroes, their levels, stages and skills, and the offices they can hold. Nearly all columns
 * go straight into fields. The exception is a hero's attribute column, whose text readBonuses
 * flattens into one list of bonuses, each with its own building type.
 */
#include "data/config/heroes.hpp"

#include "data/config_row.hpp"

// From farm-food:5;hp:2|camp-atk:1 come three bonuses: food 5 and hp 2 for farm, atk 1 for camp.
// An entry that can't be read is reported with its whole group, and the loop goes on with the
// next.
static std::vector<OfficeBonus> readBonuses(std::string_view text, ConfigRow& in)
{
    std::vector<OfficeBonus> bonuses;
    for (const std::string_view group : split(text, '|')) {
        // Without a dash, find gives npos, which is cut down to the length of the group. The
        // second min does the same for dash + 1, as substr throws when it starts beyond the end.
        // Such a group is all type and has no entries. In farm-food:5 the dash is 4 and the
        // entries start at 5.
        const std::size_t dash = std::min(group.find('-'), group.size());
        for (const std::string_view entry : split(group.substr(std::min(dash + 1, group.size())), ';')) {
            std::pair<std::string, double> bonus;
            if (!unpack(entry, bonus))
                in.report("attribute", concat("can't be ", group));
            else if (!bonus.first.empty())
                bonuses.push_back({std::string(group.substr(0, dash)), bonus.first, bonus.second});
        }
    }
    return bonuses;
}

const Table<HeroRow> HeroRow::TABLE("servant");

void HeroRow::read(ConfigRow& in)
{
    in("id", id)("quality", quality)("icon", icon)("modal", modal)("countryId", countryId);
    in.text("name", name).text("desc", desc).text("descriptionForchoosen", descriptionForchoosen);
    in("featureHero", featureHero)("materials", materials)("soldierId", soldierId)("skills", skills);
    in("atkAdd", atkAdd)("defAdd", defAdd)("hpAdd", hpAdd);
    std::string bonuses;
    // Read as plain text first, because the groups nest deeper than a list of pairs.
    in.optional("attribute", bonuses);
    attribute = readBonuses(bonuses, in);
}

const Table<HeroLevelRow> HeroLevelRow::TABLE("servantExp");

void HeroLevelRow::read(ConfigRow& in)
{
    in("id", id)("exp", exp);
}

const Table<HeroStageRow> HeroStageRow::TABLE("servantStage");

void HeroStageRow::read(ConfigRow& in)
{
    in("id", id)("servantId", servantId)("step", step)("propertyAddPercent", propertyAddPercent);
    // A stage may come without materials, but its levelLimit is required.
    in("levelLimit", levelLimit).optional("materials", materials);
}

const Table<HeroSkillRow> HeroSkillRow::TABLE("heroSkill");

void HeroSkillRow::read(ConfigRow& in)
{
    in("id", id)("skillicon", skillicon)("exttype", exttype)("ext", ext);
    in.text("skillname", skillname).text("skilldesc", skilldesc);
}

const Table<HeroOfficeRow> HeroOfficeRow::TABLE("heroOffice");

void HeroOfficeRow::read(ConfigRow& in)
{
    in("type", id)("militaryOrInter", militaryOrInter)("sort", sort)("opens", opens);
}
