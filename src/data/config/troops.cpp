/*
 * Reads the rows of soldiers and of their skills, and adds up the soldiers in a map of counts.
 */
#include "data/config/troops.hpp"

#include "data/config_row.hpp"

const Table<SoldierRow> SoldierRow::TABLE("soldier");
const Table<SoldierSkillRow> SoldierSkillRow::TABLE("soldierSkill");

void SoldierRow::read(ConfigRow& in)
{
    in("id", id)("bigType", bigType)("icon", icon)("level", level);
    in.text("name", name).text("desc", desc);
    in("attack", attack)("defense", defense)("hp", hp)("speed", speed)("carry", carry)("power", power);
    in("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold);
    in("traintime", traintime)("traintime2", traintime2);
    in.optional("miracleSoldier", miracleSoldier).optional("skill", skill);
    // Column `cost` goes to `upkeep`; the field `cost` was filled from the four columns of goods
    // above.
    in.optional("atkRange", atkRange).optional("cost", upkeep);
    in.optional("specialId", specialId).optional("specialCount", specialCount);
}

void SoldierSkillRow::read(ConfigRow& in)
{
    in("id", id)("against", against)("attack", attack)("defense", defense);
    in.text("name", name).text("desc", desc);
}

std::int64_t sumOf(const SoldierCounts& soldiers)
{
    std::int64_t sum = 0;
    // The kind makes no difference: 100 of one and 250 of another give 350, and an empty map 0.
    for (const auto& [kind, count] : soldiers)
        sum += count;
    return sum;
}
