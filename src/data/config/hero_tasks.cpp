/*
 * Loads the tasks of heroes and the events they meet, and looks up the energy for a round. A
 * task's aims come from two columns, one of texts and one of conditions, which are joined by
 * position.
 */
#include "data/config/hero_tasks.hpp"

#include "data/config/constants.hpp"
#include "data/config_row.hpp"

const Table<HeroTaskRow> HeroTaskRow::TABLE("pveTask");

void HeroTaskRow::read(ConfigRow& in)
{
    in("id", id).text("name", name).text("desc", desc)("rewards", rewards)("quality", quality);
    in("sugForce", sugForce)("buildId", buildId)("time", time).optional("titleColor", titleColor);
    std::string gole;
    std::vector<std::pair<int, std::int64_t>> conditions;
    in.text("gole", gole)("comConType", conditions);
    for (const std::string_view words : split(gole, '|'))
        aims.push_back({std::string(words)});
    // The loop below indexes both lists with one counter, so it relies on equal lengths. Two texts
    // parted by | need exactly two conditions; with any other number, the aims keep their words
    // but condition and needed stay 0.
    if (aims.size() != conditions.size())
        return in.report("gole", "needs one text for each condition");
    for (std::size_t i = 0; i < aims.size(); ++i)
        std::tie(aims[i].condition, aims[i].needed) = conditions[i];
}

const Table<PveEventRow> PveEventRow::TABLE("pveEvent");

void PveEventRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("condition", condition).text("desc", desc);
    // Depends on type, which must have been read by now. Other events leave both texts empty.
    if (type == FIGHT)
        in.text("winText", winText).text("failText", failText);
}

std::int64_t energyForARound(const Config& config)
{
    // The key of the constant, not the amount of energy.
    constexpr ConstKey ENERGY_A_ROUND{2812};
    return std::int64_t(constant(config, ENERGY_A_ROUND));
}
