#include "game/tech_needs.hpp"

#include "data/texts.hpp"
#include "game/open/buildings.hpp"
#include "game/scenes.hpp"
#include "kit/copies.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/items.hpp"
#include "model/research.hpp"

namespace {

void goTo(const BuildingRow& needed)
{
    if (!checkInCity())
        return;
    closeScreens();
    goToKind({.type = needed.type, .level = needed.level});
}

void showBuilding(Node& line, const BuildingRow& needed)
{
    showCondition(line, buildSmallIcon(needed), needed.name, tr("USE_LEVEL", needed.level),
                  bHaveLevelBuilding(standingBuildings(), needed.type, needed.level),
                  [&needed] { goTo(needed); });
}

void showTechnology(Node& line, const TechRow& needed)
{
    showCondition(line, techIcon(needed), needed.name, tr("USE_LEVEL", needed.level),
                  levelOf(session().config, lordsResearch().researched, needed.techid) >= needed.level);
}

} // namespace

bool showTechConditions(Node& holder, const TechRow& tech, const std::function<void()>& getItems)
{
    const Config& config = session().config;
    std::vector<std::function<void(Node&)>> lines;
    for (const BuildingId id : tech.buildLevel)
        lines.emplace_back([&config, id](Node& line) { showBuilding(line, config[id]); });
    for (const auto& [techid, level] : tech.needtekId)
        if (const TechRow* const needed = findTech(config, techid, level, tech.countryId))
            lines.emplace_back([needed](Node& line) { showTechnology(line, *needed); });
    bool hasItems = true;
    for (const auto& need : tech.item) {
        const std::int64_t have = session().user.get<ItemsPart>().countOf(need.first);
        hasItems = hasItems && have >= need.second;
        lines.emplace_back([&config, &getItems, need, have](Node& line) {
            showCost(line, {getItemIcon(need.first), config[need.first].name, need.second, have, getItems});
        });
    }
    showCopies(holder, "techNeed", lines.size(), [&lines](Node& line, std::size_t i) { lines[i](line); });
    return hasItems && hasBuildingsFor(config, standingBuildings(), tech) &&
           hasPrerequisites(config, lordsResearch().researched, tech);
}

bool checkInCity()
{
    const bool inCity = currentGameState() == GameState::GAME_STATE_CITY;
    if (!inCity)
        showTips(tr("TCN1_LHFGRHSH"));
    return inCity;
}

std::int64_t priceOfResearchAtOnce(const TechRow& tech, PlotId plot)
{
    return getGemCost(session().config, {WorkKind::Research, tech.cost, getTechUpgradeTime(tech, plot)},
                      session().user.wealth.stock);
}
