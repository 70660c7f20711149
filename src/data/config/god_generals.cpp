/*
 * Loads the god-generals, their fights, their health and their rewards, and answers the lookups
 * between them. A fight keeps its two sides in an array, and sideOf and sideAt turn a soldier or a
 * fort into an index of it. The other two lookups build a row's id from a number that the caller
 * already has.
 */
#include "data/config/god_generals.hpp"

#include "data/config_row.hpp"

const Table<GodGeneralRow> GodGeneralRow::TABLE("godGeneral");
const Table<GodFightRow> GodFightRow::TABLE("godGeneralFight");
const Table<GodFightHpRow> GodFightHpRow::TABLE("godGeneralFightHp");
const Table<GodRewardRow> GodRewardRow::TABLE("godGeneralBattleReward");

void GodGeneralRow::read(ConfigRow& in)
{
    in("id", id)("herotype", herotype)("icon", icon)("level", level);
    in.text("name", name).text("leveltxt", leveltxt);
    in("nextid", nextid)("exp", exp)("hp", hp)("bookstar", bookstar)("qijistar", qijistar);
    in("pilesRewards", pilesRewards)("libaolib", libaolib)("bossnum", bossnum);
}

const GodGeneralRow* godGeneralOf(const Config& config, int herotype)
{
    // Type 3 asks for id 31, his row at level 1. Widening before the multiplication keeps a large
    // type from overflowing int.
    return config.find(GodGeneralId(std::int64_t(herotype) * 10 + 1));
}

void GodFightRow::read(ConfigRow& in)
{
    in("id", id).text("nameA", sides[0].name).text("nameB", sides[1].name);
    // Steps along with the sides: index 0 reads heroIdA, buildIdA and posA, index 1 the same
    // columns in B. The indices that sideOf and sideAt return rest on this order.
    char letter = 'A';
    for (Side& side : sides) {
        std::pair<int, int> pos;
        in(concat("heroId", letter), side.heroId)(concat("buildId", letter), side.buildId);
        in(concat("pos", letter), pos);
        side.pos = {pos.first, pos.second};
        ++letter;
    }
}

std::optional<std::size_t> GodFightRow::sideOf(SoldierId godGeneral) const
{
    // The lower index wins if both sides match.
    for (std::size_t side = 0; side < sides.size(); ++side)
        if (sides[side].heroId == godGeneral)
            return side;
    return {};
}

std::optional<std::size_t> GodFightRow::sideAt(FortId fort) const
{
    for (std::size_t side = 0; side < sides.size(); ++side)
        if (sides[side].buildId == fort)
            return side;
    return {};
}

void GodFightHpRow::read(ConfigRow& in)
{
    in("id", id)("hp", hp);
}

std::int64_t fullHealthOf(const Config& config, SoldierId godGeneral)
{
    // A health row has the same number as its soldier, but ids of different tables are different
    // types, so the number is wrapped anew.
    return config[Id<GodFightHpRow>(godGeneral.number())].hp;
}

void GodRewardRow::read(ConfigRow& in)
{
    in("id", id)("awardCondition", awardCondition)("award", award)("awards", awards);
}
