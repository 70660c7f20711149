// Soldiers dig on land, one dig after the other. Each brings one of the land's finds, by their weights.
#include "realm/war/digging.hpp"

#include "realm/activities/calendar.hpp"
#include "realm/deeds.hpp"
#include "realm/gear/finds.hpp"
#include "realm/war/battle.hpp"

namespace realm::war {
namespace {

Millis timeOfADig(const Config& config, const March& march)
{
    return digTime(config, getMarchDis(march.origin, march.target));
}

std::int64_t checkDig(const Player& player, const March& march)
{
    checkDigSite(player, march.place());
    return 0;
}

void depart(const Player& player, March& march)
{
    const Config& config = player.config();
    if (std::ranges::count(DIG_COUNTS, march.amount) == 0)
        throw Refusal{"LAND_CANNOT_ARCH"};
    if (roomIn(config, march) < march.amount * digLoad(config))
        throw Refusal{"SOLDIER_NOT_ENOUGH"};
    march.stamina = march.amount * digStamina(config);
}

void beginDigging(Player& player, March& march)
{
    stay(player.world(), march, EXPED_STATE_ARCHING, timeOfADig(player.config(), march) * march.amount);
}

ItemId drawFind(World& world, const ItemAmounts& finds)
{
    std::int64_t all = 0;
    for (const auto& [item, weight] : finds)
        all += weight;
    std::int64_t roll = world.random(int(std::max<std::int64_t>(1, all)));
    for (const auto& [item, weight] : finds)
        if ((roll -= weight) < 0)
            return item;
    return finds.front().first;
}

// The stamina for digs that weren't finished goes home with them.
void packFinds(const Player& player, March& march)
{
    World& world = player.world();
    const ItemAmounts& finds = cellAt(world, march.place()).land->kaoguItems;
    const Millis each = timeOfADig(world.config(), march);
    const auto done = std::min<std::int64_t>(march.amount, (world.now() - march.begins) / each);
    if (done == 0 || finds.empty())
        return;
    HaulReport haul{.lord = player.id(), .place = march.place(), .kind = HaulReport::Dug};
    for (std::int64_t dig = 1; dig <= done; ++dig)
        addTo(haul.goods, digOnce(world, finds, march.begins + dig * each));
    addTo(march.load, haul.goods);
    march.stamina -= march.stamina * done / march.amount;
    did(player, "dig", done);
    report(&HearsOfWar::haul, world, haul);
}

void tellDig(const Player& viewer, const March& march, JsonWriter& line)
{
    line.member("archBookTime", timeOfADig(viewer.config(), march).count());
}

const Feature feature({
    .name = "digging",
    .hooks =
        {MarchKind{.status = EXPED_STATE_ARCH, .check = checkDig, .depart = depart, .arrive = beginDigging},
         MarchKind{
             .status = EXPED_STATE_ARCHING, .way = MarchKind::Staying, .leave = packFinds, .tell = tellDig}},
});

} // namespace

void checkDigSite(const Player& player, Place place)
{
    const Cell cell = cellAt(player.world(), place);
    if (cell.type != POINT_NORMAL || cell.land->kaoguItems.empty())
        throw Refusal{"LAND_CANNOT_ARCH"};
    if (areEnemies(player, cell.lord))
        throw Refusal{"OTHER_PLAYER_POINT"};
    if (!gear::hasToolFor(player, *cell.land))
        throw Refusal{"TOOL_NOT_MATCH"};
}

ItemAmounts digOnce(World& world, const ItemAmounts& finds, Millis at)
{
    const bool twice = calendar::runOf(world, ACTIVITY_ID_ARCHAEOLOGY_BONUS, at).isOpen();
    return {{drawFind(world, finds), twice ? 2 : 1}};
}

} // namespace realm::war
