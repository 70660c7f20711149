/*
 * Reads technologies and the fields of research; a required column that is missing, or one that
 * can't be read, costs the table that row.
 */
#include "data/config/research.hpp"

#include "data/config_row.hpp"

const Table<TechRow> TechRow::TABLE("tech");

void TechRow::read(ConfigRow& in)
{
    in("id", id)("techid", techid)("level", level)("type", type)("countryId", countryId)("icon", icon);
    in.text("name", name).text("desc", desc).text("beforetxt", beforetxt).text("successtxt", successtxt);
    // `needtekId` unpacks into pairs: "12:3,15:1" asks for level 3 of technology 12 and level 1 of
    // 15.
    in("posi", posi)("sort", sort)("nextid", nextid)("buildLevel", buildLevel)
        .optional("needtekId", needtekId);
    in("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold)("time1", time1);
    in("exttype", exttype)("ext", ext)("power", power).optional("item", item);
}

const Table<TechTypeRow> TechTypeRow::TABLE("techType");

void TechTypeRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("icon", icon)("sort", sort).text("name", name);
}
