// The lessons of the world map: taking land, reading the report, and marching to an event.
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "data/map/marches.hpp"
#include "data/player/army.hpp"
#include "data/settings_keys.hpp"
#include "guide/steps.hpp"
#include "model/mail.hpp"
#include "model/strongholds.hpp"
#include "world/world_view.hpp"

namespace guide {
namespace {

Step goWorldMap()
{
    return {.name = "GoWorldMap",
            .where = Where::CityOrWorld,
            .target = named("battleBtn/Button_open"),
            .passed = [] { return pWorldMap() != nullptr; }};
}

// The tile right of the city, unless the lord's first soldiers would lose there: then the weakest beside it,
// rather in front of the city than behind it, where its roofs hide the land.
std::optional<Tile> conquestLand()
{
    const MapState& map = gameMap();
    const auto guardsOf = [&map](Tile tile) {
        const LandRow& land = getMapConfigData(session().config, map.get<MapFloor>(), tile);
        const bool isFree =
            land.isTaken && !land.wall && !getMapCellData(map, tile) && isBorder(map, tile, false);
        return isFree ? land.npc : std::numeric_limits<std::int64_t>::max();
    };
    const Tile home = majorCityCrood();
    Tile best{home.x + 1, home.y};
    if (guardsOf(best) <= sumOf(session().user.get<ArmyPart>().soldierData) / 2)
        return best;
    for (int x = home.x + 1; x >= home.x - 2; --x)
        for (int y = home.y + 1; y >= home.y - 2; --y)
            if (guardsOf({x, y}) < guardsOf(best))
                best = {x, y};
    return best;
}

Step march()
{
    return {.name = "ClickMarchButton", .where = Where::World, .target = handedAndConfirmed, .passed = [] {
                return queueNum(gameMap(), session().user.lord.uid) > 0;
            }};
}

bool canMarch()
{
    return queueNum(gameMap(), session().user.lord.uid) == 0 &&
           sumOf(session().user.get<ArmyPart>().soldierData) > 0;
}

Chain conquest()
{
    return {.base = guideConquest,
            .ready = canMarch,
            .steps = {talk("Talk_1", 9), goWorldMap(), chooseLand("ChooseLand", Where::World, conquestLand),
                      clickBattle("ClickBattleOpt", Where::World), march()}};
}

Chain report()
{
    return {.base = guideReport,
            .steps = {talk("Talk_1", 10, {}, Where::CityOrWorld),
                      {.name = "ClickMailButton",
                       .where = Where::CityOrWorld,
                       .target = named("mailBtn/Button_open"),
                       .enter = [] { session().device.settings.set(keys::userMailType, MAILFIGHT); },
                       .until = GuideEvent::ReportsListed},
                      {.name = "ClickBattleReport",
                       .where = Where::CityOrWorld,
                       .target = firstReport,
                       .until = GuideEvent::ReportOpened}}};
}

// With a stronghold, a march first asks where it shall begin; these lessons know nothing of that.
std::optional<Tile> eventCell()
{
    WorldMapView& map = *pWorldMap();
    return strongholds().empty() ? map.getEventCell() : std::nullopt;
}

std::optional<Tile> collectableCell()
{
    const std::optional<Tile> tile = eventCell();
    const bool suits = tile && session().config[getMapCellData(gameMap(), *tile)->eventId].isCarriage();
    return suits ? tile : std::nullopt;
}

Step chooseEvent(std::optional<Tile> (*tile)())
{
    Step step = chooseLand("ChooseLand", Where::World, tile);
    step.endsWithout = true;
    return step;
}

Step clickEvent(std::string name)
{
    Step step = clickBattle(std::move(name), Where::World);
    step.target = inHanded("Button_Eexplore");
    return step;
}

Chain explore()
{
    return {.base = guideExplore,
            .steps = {talk("Talk_1", 11, {}, Where::CityOrWorld), goWorldMap(), chooseEvent(eventCell),
                      clickEvent("BattleOpt"), march()}};
}

Chain collect()
{
    return {.base = guideCollect,
            .steps = {talk("Talk_1", 22, {}, Where::CityOrWorld), goWorldMap(), chooseEvent(collectableCell),
                      clickEvent("ColletOpt"), march()}};
}

const Chains chains{conquest, report, explore, collect};

} // namespace
} // namespace guide
