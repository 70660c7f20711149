#include "data/config/alliance.hpp"

#include "data/config_row.hpp"

const Table<AllianceLevelRow> AllianceLevelRow::TABLE("allianceLevel");

void AllianceLevelRow::read(ConfigRow& in)
{
    in("id", id)("exp", exp)("maxMember", maxMember)("maxActive", maxActive);
}

const Table<UnionLogRow> UnionLogRow::TABLE("unionLog");

void UnionLogRow::read(ConfigRow& in)
{
    std::string pieces;
    in("id", id).text("data", pieces);
    for (const std::string_view piece : split(pieces, '|'))
        data.emplace_back(piece);
}
