/*
 * Loads the book of the god-generals, their skills, trial rewards and soldiers. Most reads copy
 * columns straight into fields; the skills of a book level and the tiers of a trial are packed
 * into text, which is taken apart here. Two lookups then work on the loaded rows: trialRewardOf
 * goes from a god-general through his reward row to the contents of boxes, and recruitsOf gathers
 * the soldiers of one type.
 */
#include "data/config/god_gifts.hpp"

#include "data/config_row.hpp"

#include <algorithm>

const Table<GodSkillRow> GodSkillRow::TABLE("godSkill");
const Table<HeroBookRow> HeroBookRow::TABLE("heroBookType");
// The table names don't follow the row types: heroBookType holds the levels, heroBook the pages.
const Table<HeroBookPageRow> HeroBookPageRow::TABLE("heroBook");
const Table<HeroMaterialRow> HeroMaterialRow::TABLE("heroMaterial");
const Table<TrialRewardRow> TrialRewardRow::TABLE("trialReward");
const Table<SoldierOrderRow> SoldierOrderRow::TABLE("soldierOrder");
const Table<MiracleRecruitRow> MiracleRecruitRow::TABLE("miracleRecruit");

void GodSkillRow::read(ConfigRow& in)
{
    in("id", id)("skillicon", skillicon)("skilltype", skilltype)("star", star);
    in.text("skillname", skillname).text("skilldesc", skilldesc);
    in.text("suctips", suctips).text("failtips", failtips);
    in.optional("typeid", typeId).optional("coldtime", coldtime).optional("effect", effect);
    in.optional("time", time).optional("goods", goods).optional("soldier", soldier).optional("nums", nums);
}

void HeroBookRow::read(ConfigRow& in)
{
    // Raw entries such as 12/0, which the loop below splits into a skill and its flag.
    std::vector<std::string> skills;
    in("id", id)("herobookid", herobookid)("herobooklv", herobooklv)("nextbookid", nextbookid);
    in.text("herobookname", herobookname)("herobookicon", herobookicon);
    in("atkplus", atkplus)("defplus", defplus)("dmgplus", dmgplus)("showskill", skills);
    in.optional("openskill", openskill).optional("needitem", needitem).optional("itemprice", itemprice);
    in.optional("needsource", needsource);
    for (const std::string& skill : skills) {
        const std::vector<std::string_view> parts = split(skill, '/');
        // The size is checked first, so a wrong number of parts adds no skill, whereas a bad id
        // leaves a blank one at the end. Either way the remaining entries are skipped.
        if (parts.size() != 2 || !unpack(parts[0], showskill.emplace_back().id))
            return in.report("showskill", "needs a skill and a flag, as in 12/0");
        // The flag is compared as text: 12/0 gives skill 12 closed, and anything but a single 0
        // opens it.
        showskill.back().isOpen = parts[1] != "0";
    }
}

void HeroBookPageRow::read(ConfigRow& in)
{
    in("id", id)("herobookid", herobookid)("needherotypeid", needherotypeid)("needherolevel", needherolevel);
}

void HeroMaterialRow::read(ConfigRow& in)
{
    in("id", id)("soureid", soureid)("destid", destid);
}

void TrialRewardRow::read(ConfigRow& in)
{
    std::string tiers;
    in("id", id)("reward", tiers);
    for (const std::string_view text : split(tiers, ';')) {
        const std::vector<std::string_view> parts = split(text, '|');
        // The tier is added before its text is checked, so a bad entry leaves an incomplete one
        // behind. From 2:3|3311:1 come ranks 2 to 3 and one box of item 3311.
        RankTier& tier = reward.emplace_back();
        if (parts.size() != 2 || !unpack(parts[0], tier.ranks) || !unpack(parts[1], tier.boxes))
            return in.report("reward", "needs ranks and boxes, as in 2:3|3311:1");
    }
}

// Tiers are tried in the order of the column. A rank outside them all gets an empty list, and
// where tiers overlap the last match replaces the earlier ones instead of adding to them.
ItemAmounts trialRewardOf(const Config& config, const GodGeneralRow& god, int rank)
{
    ItemAmounts items;
    for (const auto& [ranks, boxes] : config[god.libaolib].reward)
        if (rank >= ranks.first && rank <= ranks.second) {
            // A copy, so that the multiplication leaves the config as it is. If a box holds 5 of
            // an item and the tier gives 2 boxes, the result is 10. Only items with the use type
            // of a box have contents.
            items = config[boxes.first].contents;
            for (auto& item : items)
                item.second *= boxes.second;
        }
    return items;
}

void SoldierOrderRow::read(ConfigRow& in)
{
    in("id", id)("needherolevel", needherolevel)("refreshcost", refreshcost);
    in.text("herolvtxt", herolvtxt).text("daytxt", daytxt);
}

void MiracleRecruitRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("level", level).text("desc", desc);
}

// The result points at rows of the config and owns none, so it must not outlive them. It is empty
// for a type without soldiers.
std::vector<const MiracleRecruitRow*> recruitsOf(const Config& config, int type)
{
    std::vector<const MiracleRecruitRow*> rows;
    for (const MiracleRecruitRow& row : config.all<MiracleRecruitRow>())
        if (row.type == type)
            rows.push_back(&row);
    // Stable, so soldiers of the same level stay in the order of the table.
    std::ranges::stable_sort(rows, {}, &MiracleRecruitRow::level);
    return rows;
}
