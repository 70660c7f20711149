// Loading a carriage. What a march has gathered follows from its rates and the time; the carriage loses it
// when the march leaves.
#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/properties.hpp"
#include "realm/war/events.hpp"
#include "realm/war/reports.hpp"

#include <cmath>

namespace realm::war {
namespace {

constexpr double FIRST_RATE = 7.5; // of load a second, from a carriage of the first grade
constexpr double FASTER_A_GRADE = 1.7;
constexpr int LUCKY_LOAD = 3; // times what the carriage loses

std::optional<Event> carriageAt(const World& world, Place place)
{
    const std::optional<Event> event = cellAt(world, place).event;
    return event && event->row && event->row->isCarriage() ? event : std::nullopt;
}

// All that the march can take of it.
std::int64_t fillOf(const Config& config, const March& march, const Event& carriage)
{
    return std::min(carriage.left, roomIn(config, march) / weightOf(config, carriage.row->reward));
}

std::int64_t gatheredBy(const World& world, const March& march, const Event& carriage)
{
    const Seconds passed = world.now() - march.begins;
    return std::min(fillOf(world.config(), march, carriage),
                    march.amount + wholePart(passed.count() * (march.rate + march.extraRate)));
}

// The carriage waits for as long as it is being loaded.
void gatherOn(World& world, March& march, Event carriage)
{
    const auto missing = double(fillOf(world.config(), march, carriage) - march.amount);
    const Millis time =
        std::max(1ms, std::chrono::ceil<Millis>(Seconds(missing / (march.rate + march.extraRate))));
    if (carriage.ends <= world.now() + time) {
        carriage.ends = world.now() + time + 1s;
        keepAndTell(world, march.place(), carriage);
    }
    stay(world, march, EXPED_STATE_COLLECTING, time);
}

// On top of its plain rate.
double extraRateOf(const Player& player, const March& march, const MapEventRow& carriage)
{
    const Config& config = player.config();
    double share = propertyOf(propertiesOf(player), concat(carriage.mapOutType, "Pct"));
    if (relationOf(player, cellAt(player.world(), march.place()).lord) == OCC_STATE_HOSTILE)
        share += constant(config, ConstKey::CK_COLLECTING_SPEED_UP_HOSTILE);
    if (march.isBoosted)
        share += constant(config, ConstKey::CK_COLLECTING_SPEED_UP_PERCENT);
    return march.rate * std::max(0., share);
}

// What they have so far came at the old rate; the rest is timed anew.
void reckonAnew(const Player& player, March& march, const Event& carriage)
{
    march.amount = gatheredBy(player.world(), march, carriage);
    march.extraRate = extraRateOf(player, march, *carriage.row);
    gatherOn(player.world(), march, carriage);
}

std::optional<Event> carriageLoadedBy(const World& world, const March& march)
{
    return march.status == EXPED_STATE_COLLECTING ? carriageAt(world, march.place()) : std::nullopt;
}

// A buff that begins or ends, or research, also counts for who is at work already.
void followProperties(const Player& player)
{
    for (March& march : marchesOf(player))
        if (const std::optional<Event> carriage = carriageLoadedBy(player.world(), march);
            carriage && extraRateOf(player, march, *carriage->row) != march.extraRate)
            reckonAnew(player, march, *carriage);
}

// Who have beaten off an attack are fewer, and laden sooner.
void followLosses(World& world, const BattleReport& battle)
{
    for (const Member& defender : battle.defenders)
        if (std::optional<March> march = findMarch(world, defender.party.march))
            if (const std::optional<Event> carriage = carriageLoadedBy(world, *march))
                reckonAnew({world, march->lord}, *march, *carriage);
}

void takeFrom(World& world, Place place, Event carriage, std::int64_t amount)
{
    carriage.left -= amount;
    if (carriage.left > 0)
        keepAndTell(world, place, carriage);
    else
        endEvent(world, place);
}

void loadUp(const Player& player, March& march)
{
    World& world = player.world();
    const std::optional<Event> carriage = carriageAt(world, march.place());
    const std::int64_t gathered = carriage ? gatheredBy(world, march, *carriage) : 0;
    march.amount = gathered;
    if (gathered == 0)
        return;
    const MapEventRow& row = *carriage->row;
    takeFrom(world, march.place(), *carriage, gathered);
    const std::int64_t won = march.isLucky ? LUCKY_LOAD * gathered : gathered;
    const HaulReport haul{player.id(), march.place(), HaulReport::Gathered, row.id, {{row.reward, won}}};
    addTo(march.load, haul.goods);
    did(player, "carriageCollect", won, row.reward.number());
    report(&HearsOfWar::haul, world, haul);
}

void tellGathering(const Player& viewer, const March& march, JsonWriter& line)
{
    const std::optional<Event> carriage = carriageAt(viewer.world(), march.place());
    line.member("cTotalData", carriage ? carriage->left : 0)
        .member("cData", carriage ? gatheredBy(viewer.world(), march, *carriage) : 0)
        .member("cSpeed", march.rate)
        .member("aSpeed", march.extraRate)
        .member("gatherSpeedUpState", int(march.isBoosted))
        .member("isLight", march.isBoosted)
        .member("isAdd", int(march.isLucky));
}

void boost(Player& player, const Json& content)
{
    const Config& config = player.config();
    March march = ownMarch(player, content["auid"]);
    const std::optional<Event> carriage = carriageLoadedBy(player.world(), march);
    if (!carriage)
        throw Refusal{"NOT_RESOURCE"};
    if (march.isBoosted)
        throw Refusal{"ADD_SPEED"};
    payDiamonds(player, wholePart(constantFor(config, ConstKey::CK_COLLECTING_SPEED_UP_DIAMOND_SPEND,
                                              carriage->row->carriageLv)));
    march.isBoosted = true;
    player.send(MsgCode::COLLECTING_SPEED_UP);
    reckonAnew(player, march, *carriage);
}

const Feature feature({
    .name = "gathering",
    .requests = {{MsgCode::COLLECTING_SPEED_UP, boost}},
    .hooks = {MarchKind{.status = EXPED_STATE_COLLECTING,
                        .way = MarchKind::Staying,
                        .leave = loadUp,
                        .tell = tellGathering},
              GrowsByProperties{[](const Player&) {}, followProperties}, HearsOfWar{.battle = followLosses}},
});

} // namespace

void beginGathering(const Player& player, March& march)
{
    const Config& config = player.config();
    const Cell cell = cellAt(player.world(), march.place());
    const MapEventRow& row = *cell.event->row;
    march.amount = 0;
    march.rate =
        FIRST_RATE * std::pow(FASTER_A_GRADE, row.carriageLv - 1) / double(weightOf(config, row.reward));
    march.extraRate = extraRateOf(player, march, row);
    gatherOn(player.world(), march, *cell.event);
}

ItemAmounts robGatherers(World& world, const March& beaten, const Event& carriage, std::int64_t room)
{
    const Config& config = world.config();
    const ItemId cargo = carriage.row->reward;
    const double share = constant(config, ConstKey::CK_GATHER_STRIKE_RESOURCE_PERCENT);
    const std::int64_t gathered = gatheredBy(world, beaten, carriage);
    const std::int64_t taken =
        std::min(-wholePart(-share * double(gathered)), room / weightOf(config, cargo));
    // What the survivors couldn't carry is still in the carriage, and is taken first.
    std::optional<March> survivors = findMarch(world, beaten.id);
    const std::int64_t carried = survivors ? survivors->amount : 0;
    const std::int64_t fromThem = std::max<std::int64_t>(0, taken - (gathered - carried));
    if (fromThem > 0) {
        addTo(survivors->load, {{cargo, -fromThem}});
        keepAndTell(world, *survivors);
    }
    if (taken > fromThem)
        takeFrom(world, beaten.place(), carriageAt(world, beaten.place()).value(), taken - fromThem);
    ItemAmounts loot;
    addTo(loot, {{cargo, taken}});
    return loot;
}

} // namespace realm::war
