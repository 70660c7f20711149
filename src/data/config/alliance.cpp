/*
 * Reads the alliance's levels, its technologies and the sentences of its log, turning numbered
 * columns and packed text into lists.
 */
#include "data/config/alliance.hpp"

#include "data/config_row.hpp"

const Table<AllianceLevelRow> AllianceLevelRow::TABLE("allianceLevel");

void AllianceLevelRow::read(ConfigRow& in)
{
    in("id", id)("exp", exp)("maxMember", maxMember)("maxActive", maxActive).text("name", name, ',');
    // Columns count from 1 and the array from 0, so bonus1 and salary1 fill privileges[0], the
    // leader's. Both are optional: a rank without them keeps its empty lists.
    for (std::size_t rank = 1; Privileges & some : privileges) {
        in.optional(concat("bonus", rank), some.bonuses).optional(concat("salary", rank), some.salary);
        ++rank;
    }
}

const Table<AllianceTechRow> AllianceTechRow::TABLE("allianceTech");

void AllianceTechRow::read(ConfigRow& in)
{
    in("id", id)("techid", techid)("level", level)("nextid", nextid)("posi", posi)("sort", sort);
    in.optional("needtekId", needtekId)("icon", icon).text("name", name).text("desc", desc);
    in.text("beforetxt", beforetxt).text("successtxt", successtxt)("exttype", exttype)("ext", ext);
    in("point", point)("getpoint", getpoint)("time", time);
    in("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold);
    in("getgongxian", getgongxian)("reward", reward);
}

const Table<UnionLogRow> UnionLogRow::TABLE("unionLog");

void UnionLogRow::read(ConfigRow& in)
{
    std::string pieces;
    in("id", id).text("data", pieces);
    // The views point into the local text, so each piece is copied into a string of its own, in
    // the order in which the values will follow them.
    for (const std::string_view piece : split(pieces, '|'))
        data.emplace_back(piece);
}
