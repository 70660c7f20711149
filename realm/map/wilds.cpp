#include "realm/map/wilds.hpp"

#include "data/map/floor.hpp"

namespace realm {
namespace {

constexpr int PATCH = 4;
constexpr Millis PERIOD = 6h;
constexpr int TOP_LEVEL = 10;
// Of a hundred events; the rest are carriages.
constexpr int BOSSES = 4, CHESTS = 13, BANDITS = 36;

// Many small numbers from one throw.
class Rolls
{
public:
    explicit Rolls(std::uint64_t thrown) : state_(thrown) {}

    std::int64_t below(std::int64_t limit)
    {
        state_ = state_ * 6364136223846793005U + 1442695040888963407U;
        return std::int64_t(state_ >> 33) % limit;
    }
    Tile tileIn(Tile patch)
    {
        const int x = int(below(PATCH));
        return {patch.x * PATCH + x, patch.y * PATCH + int(below(PATCH))};
    }

private:
    std::uint64_t state_;
};

// Nothing stands or flows there, nor ever a wall.
bool isOpenGround(const MapFloor& floor, Tile tile)
{
    return !floor.terrain().isSea(tile) && floor.terrain().river(tile) == 0 && floor.at(tile) == FLOOR_NONE;
}

std::optional<Tile> findGround(const MapFloor& floor, Tile patch, Rolls& rolls)
{
    constexpr int TRIES = 6;
    for (int i = 0; i < TRIES; ++i)
        if (const Tile tile = rolls.tileIn(patch); isOpenGround(floor, tile))
            return tile;
    return {};
}

// Every level comes everywhere, but the high ones are rare near the coasts.
int rollLevel(Tile tile, Rolls& rolls)
{
    const int climbs = 52 + 6 * ringOf(tile); // of a hundred
    int level = 1;
    while (level < TOP_LEVEL && rolls.below(100) < climbs)
        ++level;
    return level;
}

// It has set out from the richest of some lands nearby.
Event rollCarriage(const Config& config, const MapFloor& floor, Tile patch, Tile tile, Rolls& rolls)
{
    const LandRow* origin = &getMapConfigData(config, floor, tile);
    for (std::int64_t others = rolls.below(12); others > 0; --others) {
        const LandRow& land = getMapConfigData(config, floor, rolls.tileIn(patch));
        if (!land.ext.empty() && land.landlv >= origin->landlv)
            origin = &land;
    }
    const MapEventRow* const row = carriageOf(config, *origin);
    if (!row)
        return {};
    constexpr std::int64_t STEPS = 10;
    const auto [least, most] = row->load;
    return {.row = row, .left = least + (most - least) * rolls.below(STEPS + 1) / STEPS};
}

Event rollEvent(const Config& config, const MapFloor& floor, Tile patch, Tile tile, Rolls& rolls)
{
    const std::int64_t kind = rolls.below(100);
    if (kind >= BOSSES + CHESTS + BANDITS)
        return rollCarriage(config, floor, patch, tile, rolls);
    const int level = rollLevel(tile, rolls);
    if (kind < BOSSES) {
        const BossRow* const boss = config.find(BossId(ROAMING_LEGION.number() + level - 1));
        return {.boss = boss, .left = boss ? boss->hp : 0};
    }
    const MapEventType type = kind < BOSSES + CHESTS ? EVENTSKIPLAYER_BAOPXIANG : EVENTSKIPLAYER_LIUKOU;
    return {.row = config.find(MapEventId(type * 100 + level))};
}

} // namespace

std::vector<std::pair<Tile, Event>> wildEventsIn(const World& world, Area area)
{
    const MapFloor floor(homeTerrain(), 0); // with all walls, so that their fall moves nothing
    const auto patchOf = [](int at) { return std::clamp(at, 0, HOME_GRID.width() - 1) / PATCH; };
    std::vector<std::pair<Tile, Event>> events;
    for (int y = patchOf(area.first().y); y <= patchOf(area.last().y); ++y)
        for (int x = patchOf(area.first().x); x <= patchOf(area.last().x); ++x) {
            // Each patch has hours of its own, so the land never changes all at once.
            const Millis shift(world.dice("patch", x, y) % std::uint64_t(PERIOD.count()));
            const std::int64_t period = (world.now() + shift) / PERIOD;
            Rolls rolls(world.dice("event", HOME_GRID.tile(x, y).number(), period));
            const std::optional<Tile> tile = findGround(floor, {x, y}, rolls);
            if (!tile || !area.contains(*tile))
                continue;
            Event event = rollEvent(world.config(), floor, {x, y}, *tile, rolls);
            event.ends = (period + 1) * PERIOD - shift;
            if (event.row || event.boss)
                events.emplace_back(*tile, event);
        }
    return events;
}

} // namespace realm
