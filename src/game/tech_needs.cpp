#include "game/tech_needs.hpp"

#include "data/texts.hpp"
#include "game/open/tasks.hpp"
#include "kit/copies.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "model/items.hpp"
#include "model/research.hpp"

namespace {

void showBuilding(Node& line, const BuildingRow& needed, const TechWays& ways)
{
    showCondition(line, buildSmallIcon(needed), needed.name, tr("USE_LEVEL", needed.level),
                  bHaveLevelBuilding(standingBuildings(), needed.type, needed.level),
                  [&needed, go = ways.toBuilding] { go(needed); });
}

void showTechnology(Node& line, const TechRow& needed)
{
    showCondition(line, techIcon(needed), needed.name, tr("USE_LEVEL", needed.level),
                  levelOf(session().config, lordsResearch().researched, needed.techid) >= needed.level);
}

} // namespace

void goToNeeded(const BuildingRow& building)
{
    closeScreens();
    taskContinue(concat("creOrUpBuilding:", building.id.number()));
}

bool showTechConditions(Node& holder, const TechRow& tech, const TechWays& ways)
{
    const Config& config = session().config;
    std::vector<std::function<void(Node&)>> lines;
    for (const BuildingId id : tech.buildLevel)
        lines.emplace_back([&, id](Node& line) { showBuilding(line, config[id], ways); });
    for (const auto& [techid, level] : tech.needtekId)
        if (const TechRow* const needed = findTech(config, techid, level, tech.countryId))
            lines.emplace_back([needed](Node& line) { showTechnology(line, *needed); });
    bool hasItems = true;
    for (const auto& need : tech.item) {
        const std::int64_t have = session().user.get<ItemsPart>().countOf(need.first);
        hasItems = hasItems && have >= need.second;
        lines.emplace_back([&, need, have](Node& line) {
            showCost(line,
                     {getItemIcon(need.first), config[need.first].name, need.second, have, ways.toItems});
        });
    }
    showCopies(holder, "techNeed", lines.size(), [&lines](Node& line, std::size_t i) { lines[i](line); });
    return hasItems && hasBuildingsFor(config, standingBuildings(), tech) &&
           hasPrerequisites(config, lordsResearch().researched, tech);
}

void goToScholars(const TechRow& tech, std::string_view building)
{
    taskContinue(concat("studyTech:", building, '|', tech.countryId.number(), ',', tech.id.number()));
}

std::int64_t priceOfResearchAtOnce(const TechRow& tech, PlotId plot)
{
    return getGemCost(session().config, {WorkKind::Research, tech.cost, getTechUpgradeTime(tech, plot)},
                      session().user.wealth.stock);
}
