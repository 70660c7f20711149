#include "cell_menu/title.hpp"

#include "data/map/terrain.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/fraction.hpp"

namespace cell_menu {
namespace {

// One's own side reads the numbers, everybody else a share, which is 0 only when nothing is left.
Title defended(std::string name, std::int64_t left, std::int64_t whole, bool own)
{
    Title title{.name = std::move(name)};
    if (whole <= 0) {
        title.defence = "????";
    } else if (left >= 0 && left <= whole) {
        title.percent = float(double(left) * 100 / double(whole));
        title.defence = own ? fraction(left, whole) : percentText((left * 100 + whole - 1) / whole);
    }
    return title;
}

Title ofFort(const Facts& facts)
{
    const std::string name = facts.fortRow ? facts.fortRow->name : "";
    const FortData* const fort = facts.fort;
    if (!fort)
        return {.name = name};
    Title title = defended(name, fort->defense, fort->srcDefense, facts.isOwnFort());
    // Nor does a damaged fort look whole.
    if (!facts.isOwnFort() && title.percent > 90 && title.percent < 100)
        title.defence = percentText(fort->defense * 100 / fort->srcDefense);
    return title;
}

Title ofLand(const Config& config, const Facts& facts)
{
    if (facts.map == MapKind::Cross && crossTerrain().isSea(facts.tile))
        return {.name = tr("CROSS_RIVER")};
    const BossRow* const boss =
        facts.cell && facts.cell->boss ? config.find(facts.cell->boss->bossId) : nullptr;
    if (!boss)
        return {.name = facts.land->name, .level = facts.land->landlv};
    Title title = defended(boss->name, facts.cell->boss->bossHp, boss->hp, false);
    title.level = boss->level;
    return title;
}

} // namespace

Title initTitle(const Config& config, const Facts& facts)
{
    const OverLordData* const owner = facts.owner;
    const std::string holder = owner ? owner->name : "";
    const bool own = facts.state == OCC_STATE_OWN;
    switch (facts.type()) {
    case POINT_NONE:
    case POINT_NORMAL:
        return ofLand(config, facts);
    case POINT_FORT:
        return ofFort(facts);
    case POINT_CITY:
        return owner ? defended(holder, owner->cityDefense, owner->cityMaxDefense, own) : Title();
    case POINT_STRONG_HOLD:
        if (const auto& built = facts.cell->stronghold)
            if (const BastionRow* const row = config.find(BastionId(built->strongHoldLv)))
                return defended(holder, built->strongHoldDef, row->defense, own);
        return {.name = holder};
    case POINT_THRONE:
        if (facts.map == MapKind::Cross)
            if (const OverLordData* const throne = getCrossThroneData(gameMap(), *facts.cell))
                return defended(throne->name, throne->cityDefense, throne->cityMaxDefense, false);
        return {.name = tr("CELL_THRONE"), .defence = ""}; // its panel tells more
    case POINT_UNIONCITY:
        return {.name = config[UnionCityId(facts.cell->buildingId)].name};
    case POINT_STORY_UNIONCITY:
        return {.name = tr("STORY_ENEMY_NAME")};
    case POINT_HERO_TASK_SET:
        return {.name = config[PveBuildId(facts.cell->buildingId)].name};
    default:
        return {.name = holder};
    }
}

} // namespace cell_menu
