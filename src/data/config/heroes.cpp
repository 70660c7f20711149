#include "data/config/heroes.hpp"

#include "data/config_row.hpp"

const Table<HeroRow> HeroRow::TABLE("servant");

void HeroRow::read(ConfigRow& in)
{
    in("id", id)("quality", quality)("icon", icon)("modal", modal)("countryId", countryId);
    in.text("name", name).text("desc", desc).text("descriptionForchoosen", descriptionForchoosen);
    in("featureHero", featureHero)("materials", materials)("soldierId", soldierId)("skills", skills);
    in("atkAdd", atkAdd)("defAdd", defAdd)("hpAdd", hpAdd);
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
    in("levelLimit", levelLimit).optional("materials", materials);
}

const Table<HeroSkillRow> HeroSkillRow::TABLE("heroSkill");

void HeroSkillRow::read(ConfigRow& in)
{
    in("id", id)("skillicon", skillicon)("exttype", exttype)("ext", ext);
    in.text("skillname", skillname).text("skilldesc", skilldesc);
}
