// A lord's stamina, the item ENERGY. It comes back point by point up to a limit, which gifts may exceed.
#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/presence.hpp"
#include "realm/properties.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr std::string_view TIMER = "energy";
constexpr std::int64_t FULL_ENERGY = 100;
constexpr std::int64_t PORTION = 50, FIRST_PRICE = 50, PRICE_STEP = 25;

struct Energy
{
    std::int64_t points = FULL_ENERGY;
    Millis next{0}; // when another comes, unless it is full

    [[nodiscard]] bool isFull() const { return points >= FULL_ENERGY; }
};

Millis timeForAPoint(const Player& player)
{
    return std::max<Millis>(1s, energyRecoveryTime(player.config(), propertiesOf(player)));
}

Energy energyOf(const Player& player)
{
    Energy energy;
    for (const DbRow& row :
         player.db().query("SELECT points, next FROM energy WHERE player = ?", player.id()))
        energy = {row.integer(0), Millis(row.integer(1))};
    if (energy.isFull() || player.now() < energy.next)
        return energy;
    const Millis each = timeForAPoint(player);
    const std::int64_t come = 1 + (player.now() - energy.next) / each;
    return {std::min(FULL_ENERGY, energy.points + come), energy.next + come * each};
}

// A client counts nothing up by itself, so it hears of each point; for an absent lord no timer runs.
void keep(const Player& player, const Energy& energy)
{
    player.db().run("INSERT OR REPLACE INTO energy VALUES (?, ?, ?)", player.id(), energy.points,
                    energy.next.count());
    if (!energy.isFull() && isSignedIn(player))
        player.setTimer(TIMER, 0, energy.next);
    else
        player.stopTimer(TIMER, 0);
}

std::int64_t points(const Player& player, ItemId = ENERGY)
{
    return energyOf(player).points;
}

void addEnergy(const Player& player, ItemId, std::int64_t change, Process)
{
    const Energy before = energyOf(player);
    keep(player,
         {before.points + change, before.isFull() ? player.now() + timeForAPoint(player) : before.next});
}

void tellEnergy(const Player& player, const ItemAmounts&, Process process)
{
    player.send(MsgCode::ROLE_POWER_UPDATE, JsonWriter()
                                                .member("value", points(player))
                                                .member("maxPower", FULL_ENERGY)
                                                .member("process", int(process)));
}

void recover(Player& player, std::int64_t)
{
    keep(player, energyOf(player));
    tellEnergy(player, {}, Process::Recovered);
}

void describeEnergy(Player& player, JsonWriter& record)
{
    const Energy energy = energyOf(player);
    if (!energy.isFull())
        keep(player, energy); // its timer runs again
    const Millis left = energy.isFull() ? 0ms : energy.next - player.now();
    record.member("power", energy.points)
        .member("maxPower", FULL_ENERGY)
        .member("updatePowerTime", std::chrono::ceil<std::chrono::seconds>(left).count());
}

// Each portion of a day costs more than the one before.
std::int64_t priceOfPortion(const Player& player)
{
    return FIRST_PRICE + PRICE_STEP * tally(player, "buyEnergy", ANY_SUBJECT, today(player));
}

void offerPortion(Player& player, const Json&)
{
    player.send(MsgCode::NEW_POWER_INFO,
                JsonWriter().member("energy", PORTION).member("gem", priceOfPortion(player)));
}

void sellPortion(Player& player, const Json&)
{
    payDiamonds(player, priceOfPortion(player));
    give(player, {{ENERGY, PORTION}}, Process::Reward);
    did(player, "buyEnergy");
    player.send(MsgCode::NEW_POWER_BUY, JsonWriter()
                                            .member("addPower", PORTION)
                                            .member("nextGem", priceOfPortion(player))
                                            .member("power", points(player))
                                            .member("maxPower", FULL_ENERGY));
}

const Feature energy({
    .name = "energy",
    .tables = {"CREATE TABLE energy (player INTEGER PRIMARY KEY, points INTEGER, next INTEGER)"},
    .requests = {{MsgCode::NEW_POWER_INFO, offerPortion}, {MsgCode::NEW_POWER_BUY, sellPortion}},
    .timers = {{TIMER, recover}},
    .hooks = {Purse{.item = ENERGY,
                    .shortage = {"ARCH_POWER_NOT_ENOUGH"},
                    .tell = tellEnergy,
                    .amount = points,
                    .add = addEnergy}},
    .describe = describeEnergy,
});

} // namespace
} // namespace realm
