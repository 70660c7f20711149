// The troop of heroes digs. Each dig takes a point of energy, so the troop's `stamina` is what is left of the
// `amount` that was ordered.
#include "data/config/constants.hpp"
#include "data/config/hero_tasks.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/heroes/troop.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/digging.hpp"
#include "realm/war/orders.hpp"
#include "realm/war/reports.hpp"
#include "rules/march_time.hpp"

namespace realm::heroes {
namespace {

using war::March;

constexpr HeroTroopAction DIGS = HERO_TROOP_ACTION_ARCHAEOLOGY;
constexpr ConstKey SLOWER_THAN_ARMIES{2813};
constexpr std::string_view TIMER = "heroDig";
// Heroes of levels 10 and 3 bring 15 and 8, together 23 per cent.
constexpr int FOR_A_HERO = 5; // per cent, and one more for each of his levels
// Sent to the client in place of an event id.
constexpr std::int64_t NO_EVENT = -1;
constexpr int DIGS_WITHOUT_EVENT = 2; // for each that has one

// A share, not a percentage: 23 per cent comes out as 0.23. An id that isn't one of the lord's
// heroes adds nothing.
double efficiencyOf(const Player& player, const std::vector<HeroId>& heroes)
{
    int percent = 0;
    for (const HeroId id : heroes)
        if (const std::optional<ServantData> hero = find(player, id))
            percent += FOR_A_HERO + hero->lv;
    return percent / 100.;
}

// The distance is measured from the lord's home, not from where the troop stands. Efficiency
// divides the time: 100 s at 0.23 is 81.3 s, rounded up to 82 s.
Millis timeOfADig(const Player& player, const std::vector<HeroId>& heroes, Tile tile)
{
    const Config& config = player.config();
    const auto time =
        digTime(config, getMarchDis(homeOf(player), tile)) * constant(config, SLOWER_THAN_ARMIES);
    return std::chrono::ceil<std::chrono::seconds>(time / (1 + efficiencyOf(player, heroes)));
}

// Uses the same calculation as beginDigs, so the time shown beforehand is the one the digs will
// take with the same heroes.
void tellTime(Player& player, const Json& content)
{
    const Millis time = timeOfADig(player, war::readHeroes(content["defIds"].toText()),
                                   war::readTile(content["x"], content["y"]));
    player.send(MsgCode::MSG_SEND_ONCE_PVETIME, JsonWriter().member("oneTime", time.count()));
}

std::int64_t priceOfDigs(const Player& player, const March& troop)
{
    war::checkDigSite(player, troop.place());
    // The amount comes from the client. Refusing 0 and less also keeps awaitNextFind from dividing
    // by 0.
    if (troop.amount <= 0)
        throw Refusal{"LAND_CANNOT_ARCH"};
    return troop.amount;
}

// The last dig ends with the march's own time.
void awaitNextFind(const Player& player, const March& troop)
{
    // Counts back from the end. With 4 digs over 400 s, a stamina of 4 sets the timer to 100 s
    // after the start, 3 to 200 s and 2 to 300 s; at 1 none is set.
    if (troop.stamina > 1)
        player.setTimer(TIMER, 0,
                        troop.ends - (troop.ends - troop.begins) / troop.amount * (troop.stamina - 1));
}

void beginDigs(const Player& player, March& troop)
{
    // Finds are gathered over one order, so those of the last are cleared before the first dig.
    forgetLoot(player, DIGS);
    player.send(MsgCode::SERVANT_PVE_ARCHAEOLOGY_ACTION,
                JsonWriter().member("efficiency", efficiencyOf(player, troop.heroes)));
    // Covers all digs together. awaitNextFind divides the troop's time by the amount, so it has to
    // follow this.
    work(player, troop, DIGS, timeOfADig(player, troop.heroes, troop.target) * troop.amount);
    awaitNextFind(player, troop);
}

// Something to tell, which changes nothing.
std::int64_t drawEvent(const Player& player)
{
    World& world = player.world();
    std::vector<PveEventId> events;
    for (const PveEventRow& event : player.config().all<PveEventRow>())
        if (event.type == PveEventRow::SEEN_ON_A_DIG)
            events.push_back(event.id);
    // One of three rolls brings an event, the other two don't.
    if (events.empty() || world.random(1 + DIGS_WITHOUT_EVENT) > 0)
        return NO_EVENT;
    return world.anyOf(events).number();
}

// Completes a single dig. It lowers stamina only if the place has something to find, and digOn
// takes an unchanged stamina as the sign to stop.
void finishADig(const Player& player, March& troop)
{
    const ItemAmounts& finds = cellAt(player.world(), troop.place()).land->kaoguItems;
    if (finds.empty())
        return;
    const ItemAmounts found = war::digOnce(player.world(), finds, player.now());
    --troop.stamina;
    giveLoot(player, DIGS, found);
    did(player, "dig");
    player.send(MsgCode::SERVANT_PVE_GET_ARCHREWARDS,
                JsonWriter().member("iteams", asPairs(found)).member("evenId", drawEvent(player)));
}

// Reached after the last dig, on the lord's order, or when the place yields nothing more. The
// timer is stopped first, so that no dig comes after the report.
void endDigs(const Player& player, March& troop)
{
    player.stopTimer(TIMER, 0);
    const war::HaulReport haul{.lord = player.id(),
                               .place = troop.place(),
                               .kind = war::HaulReport::Dug,
                               .goods = lootOf(player, DIGS)};
    war::report(&war::HearsOfWar::haul, player.world(), haul);
    standBy(player, troop);
}

void digOn(Player& player, std::int64_t)
{
    // The troop may have been given other work since the timer was set; then there is nothing to
    // dig.
    std::optional<March> troop = troopThat(player, DIGS);
    if (!troop)
        return;
    const std::int64_t before = troop->stamina;
    finishADig(player, *troop);
    if (troop->stamina == before)
        return endDigs(player, *troop);
    // The lowered stamina must be stored, because the next timer reads the troop afresh.
    war::keepAndTell(player.world(), *troop);
    awaitNextFind(player, *troop);
}

// Called when the march's time is up, which is the end of the last dig. awaitNextFind sets no
// timer for that one.
void digLast(Player& player, March& troop)
{
    finishADig(player, troop);
    endDigs(player, troop);
}

void digHere(Player& player, const Json& content)
{
    // Only a troop that is waiting can start, and the client must name that very troop.
    std::optional<March> troop = troopThat(player, HERO_TROOP_ACTION_WAIT);
    if (!troop || troop->id != MarchId(content["armyId"].toInt()))
        throw Refusal{"SERVANTDATELINE_NOT_FREE"};
    // Set before setToWork, since priceOfDigs and beginDigs both read it from the troop.
    troop->amount = content["count"].toInt();
    setToWork(player, *troop, DIGS);
}

// Breaks off the digs still to come. The finds so far go into the report as usual.
void stop(Player& player, const Json&)
{
    std::optional<March> troop = troopThat(player, DIGS);
    if (!troop)
        throw Refusal{"SERVANTDATELINE_NOT_ARCHAEOLOGY"};
    endDigs(player, *troop);
}

void tellFinds(Player& player, const Json&)
{
    player.send(MsgCode::SERVANT_PVE_ARCHREWARDS,
                JsonWriter().member("iteams", asPairs(lootOf(player, DIGS))));
}

const Feature feature({
    .name = "hero digs",
    .requests = {{MsgCode::MSG_SEND_ONCE_PVETIME, tellTime},
                 {MsgCode::SERVANT_PVE_ARCHAEOLOGY_ACTION, digHere},
                 {MsgCode::SERVANT_PVE_ARCHAEOLOGY_STOP, stop},
                 {MsgCode::SERVANT_PVE_ARCHREWARDS, tellFinds}},
    .timers = {{TIMER, digOn}},
    .hooks = {TroopWork{DIGS, priceOfDigs, beginDigs}, troopKind(DIGS, war::MarchKind::Staying, digLast)},
});

} // namespace
} // namespace realm::heroes
