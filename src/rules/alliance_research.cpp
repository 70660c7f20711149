#include "rules/alliance_research.hpp"

#include "rules/price.hpp"

const AllianceTechRow* findAllianceTech(const Config& config, int techid, int level)
{
    for (const AllianceTechRow& row : config.all<AllianceTechRow>())
        if (row.techid == techid && row.level == level)
            return &row;
    return nullptr;
}

int getMaxFamilyTechLevelByTechId(const Config& config, int techid)
{
    int highest = 0;
    for (const AllianceTechRow& row : config.all<AllianceTechRow>())
        if (row.techid == techid)
            highest = std::max(highest, row.level);
    return highest;
}

const Resource& resourceToDonate(Millis since1970)
{
    constexpr std::array IN_TURN{FOOD_GET, STONE_GET, WOOD_GET, GOLD_GET};
    return *findResource(&Resource::item, IN_TURN[std::size_t(since1970 / 15min) % IN_TURN.size()]);
}

std::int64_t studyPrice(const Config& config, Millis time)
{
    return getGemCost(
        config, {.kind = WorkKind::Research, .time = std::chrono::floor<std::chrono::seconds>(time)}, {});
}
