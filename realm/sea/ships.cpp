#include "realm/sea/ships.hpp"

#include "net/codes.hpp"
#include "realm/city/prices.hpp"
#include "realm/city/work.hpp"
#include "realm/neighbours.hpp"
#include "realm/sea/fleets.hpp"
#include "realm/setups.hpp"

namespace realm::sea {
namespace {

constexpr std::string_view REFITS = "ShipRefit"; // the property: how many kinds beyond the first

void keep(const Player& player, const Ship& ship)
{
    player.db().run("INSERT OR REPLACE INTO ship VALUES (?, ?, ?)", player.id(), ship.row->id.number(),
                    ship.damage);
}

// From 0; the greatest stands for all beyond it.
const ShipRow& kindNumbered(const Config& config, std::int64_t number)
{
    const auto& kinds = config.all<ShipRow>();
    return *std::next(kinds.begin(), std::clamp<std::int64_t>(number, 0, std::int64_t(kinds.size()) - 1));
}

Building requireDock(const Player& player, const Json& plot)
{
    const Building dock = buildingAt(player, PlotId(plot.toInt()));
    if (dock.row->type != BUILDING_TYPE_DOCK)
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    return dock;
}

JsonWriter describeJob(PlotId dock, std::int64_t ship, Millis whole = 0ms, Millis left = 0ms)
{
    return JsonWriter()
        .member("bid", dock)
        .member("bindex", dock)
        .member("defId", ship)
        .member("num", int(left > 0ms))
        .member("time", whole.count())
        .member("ptime", (whole - left).count());
}

std::optional<Work> jobOf(const Player& player)
{
    for (const Work& work : workOf(player))
        if (work.kind == SHIP_BUILDING || work.kind == SHIP_REPAIR)
            return work;
    return std::nullopt;
}

void tellJob(Player& player)
{
    if (const std::optional<Work> job = jobOf(player))
        player.send(job->kind == SHIP_REPAIR ? MsgCode::MSG_REPAIR_START : MsgCode::MSG_SHIP_START,
                    describeJob(job->plot, job->subject, job->whole, job->left(player.now())));
}

void refuseWhileBusy(const Player& player, const Building& dock)
{
    if (workAt(player, dock.plot))
        throw Refusal{"BUILDING_PRODUCTION_BUSY"};
}

void begin(Player& player, const Building& dock, WorkKind kind, const ShipRow& ship, const GemRequest& price)
{
    pay(player, price.needed);
    beginWork(player, {.plot = dock.plot,
                       .kind = kind,
                       .subject = ship.id.number(),
                       .ends = player.now() + std::chrono::round<Millis>(price.time)});
    tellJob(player);
}

// --- Building ---

// A dock builds the first of its ships; the others come of it by research.
const ShipRow& offerOf(const Player& player, const Building& dock)
{
    const auto& show = dock.row->show;
    const ShipRow* const ship = show.empty() ? nullptr : findShip(player.config(), show.front().first);
    if (!ship || show.front().second > 0)
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
    return *ship;
}

Millis buildingTime(const Player& player, const Building& dock, const ShipRow& ship)
{
    return std::chrono::round<Millis>(getCostTime(dock.workers, dock.row->infarmer, dock.row->inmaxfarmer,
                                                  player.config()[ship.soldierId].traintime,
                                                  propertiesOf(player)));
}

void showDock(Player& player, const Json& content)
{
    const Building dock = requireDock(player, content["bid"]);
    const ShipRow& ship = offerOf(player, dock);
    const JsonWriter offer = JsonWriter()
                                 .member("defid", ship.id)
                                 .member("time", buildingTime(player, dock, ship).count())
                                 .member("ptime", 0);
    player.send(
        MsgCode::MSG_DOCK_INIT,
        JsonWriter().member("bindex", dock.plot).member("list", std::vector{offer}).member("tranum", 1));
}

void build(Player& player, const Json& content)
{
    const Building dock = requireDock(player, content["bid"]);
    const ShipRow& ship = offerOf(player, dock);
    if (findShipOf(player))
        throw Refusal{"SHIP_EXIST"};
    if (findShip(player.config(), SoldierId(content["sid"].toInt())) != &ship)
        throw Refusal{"SHIP_NOT_MATE"};
    refuseWhileBusy(player, dock);
    const GemRequest price{WorkKind::Training, ship.cost, buildingTime(player, dock, ship)};
    if (!content["quick"].toBool())
        return begin(player, dock, SHIP_BUILDING, ship, price);
    payAtOnce(player, asItems(price.needed), getGemCost(player.config(), price, stockOf(player)));
    launch(player, ship);
    refit(player);
}

void finishBuilding(Player& player, const Work& work)
{
    launch(player, player.config()[Id<ShipRow>(work.subject)]);
    refit(player);
}

void callOffBuilding(Player& player, const Work& work)
{
    refundCalledOff(player, asItems(player.config()[Id<ShipRow>(work.subject)].cost));
}

// --- Repairs ---

GemRequest priceOfRepair(const Ship& ship)
{
    return repairOf(*ship.row, repairTimeOf(*ship.row, ship.damage));
}

void showDamage(Player& player, const Json&)
{
    const Ship ship = shipOf(player);
    const Millis time = repairTimeOf(*ship.row, ship.damage);
    player.send(MsgCode::MSG_INIT_REPAIR_SHIP,
                describeJob(dockOf(player), ship.row->id.number(), time, time));
}

void mend(const Player& player, MsgCode code)
{
    const ShipRow& kind = *shipOf(player).row;
    keep(player, Ship{&kind});
    player.send(code, describeJob(dockOf(player), kind.id.number()));
}

void repair(Player& player, const Json& content)
{
    const Building dock = requireDock(player, content["bid"]);
    const Ship ship = shipOf(player);
    if (findShip(player.config(), SoldierId(content["sid"].toInt())) != ship.row)
        throw Refusal{"SHIP_NOT_FOUND"};
    if (fleetOf(player))
        throw Refusal{"SHIP_NOT_IN_CITY"};
    if (ship.damage == 0)
        throw Refusal{"SHIP_MAX_HP"};
    refuseWhileBusy(player, dock);
    const GemRequest price = priceOfRepair(ship);
    if (!content["quick"].toBool())
        return begin(player, dock, SHIP_REPAIR, *ship.row, price);
    payAtOnce(player, asItems(price.needed),
              getGemCost(player.config(), price, stockOf(player), propertiesOf(player)));
    mend(player, MsgCode::MSG_REPAIR_END_QUICK);
}

void finishRepair(Player& player, const Work&)
{
    mend(player, MsgCode::MSG_REPAIR_END);
}

void callOffRepair(Player& player, const Work&)
{
    refundCalledOff(player, asItems(priceOfRepair(shipOf(player)).needed));
}

// --- Telling and setting up ---

void describeShip(const Player& player, JsonWriter& content)
{
    if (const std::optional<Ship> ship = findShipOf(player))
        content.member("shipId", ship->row->id)
            .member("bid", ship->row->id)
            .member("index", dockOf(player))
            .member("shipState", 1)
            .member("shipMaxHP", ship->damage == 0);
}

void setUpShip(Player& player, Words& words)
{
    const ShipRow& kind = kindNumbered(player.config(), words.numberOr(1) - 1);
    if (const std::optional<Work> job = jobOf(player))
        finishWork(player, job->plot);
    if (!fleetOf(player))
        launch(player, kind);
}

void setUpDamage(Player& player, Words& words)
{
    damageShip(player, shipOf(player).row->hp * words.number() / 100);
}

std::string neighboursShip(int level)
{
    constexpr int LEVELS_A_KIND = 12;
    return concat("ship ", 1 + level / LEVELS_A_KIND);
}

const Feature feature({
    .name = "ships",
    .tables = {"CREATE TABLE ship (lord INTEGER PRIMARY KEY, kind INTEGER, damage INTEGER)"},
    .requests = {{MsgCode::MSG_DOCK_INIT, showDock},
                 {MsgCode::MSG_SHIP_START, build},
                 {MsgCode::MSG_INIT_REPAIR_SHIP, showDamage},
                 {MsgCode::MSG_REPAIR_START, repair}},
    .hooks = {WorkRules{SHIP_BUILDING, finishBuilding, callOffBuilding},
              WorkRules{SHIP_REPAIR, finishRepair, callOffRepair}, WithBuildings{describeShip},
              GrowsByProperties{[](const Player&) {}, refit}, Lift{neighboursShip},
              Setup{"ship", "[KIND]", "a whole ship of the first, second or third kind lies in the harbour",
                    setUpShip},
              Setup{"ship-damage", "PERCENT", "damages the ship; a client learns of it when it next enters",
                    setUpDamage}},
    .tell = tellJob,
});

} // namespace

std::optional<Ship> findShipOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT kind, damage FROM ship WHERE lord = ?", player.id());
    const DbRow* const row = rows.first();
    return row ? std::optional(Ship{&player.config()[Id<ShipRow>(row->integer(0))], row->integer(1)})
               : std::nullopt;
}

Ship shipOf(const Player& player)
{
    const std::optional<Ship> ship = findShipOf(player);
    if (!ship)
        throw Refusal{jobOf(player) ? "SHIP_UNFINISHED" : "SHIP_NOT_FOUND"};
    return *ship;
}

Ship seaworthyShipOf(const Player& player)
{
    const Ship ship = shipOf(player);
    if (ship.hp() <= 0 || jobOf(player))
        throw Refusal{"SHIP_NEED_REPAIR"};
    return ship;
}

void damageShip(const Player& player, std::int64_t damage)
{
    Ship ship = shipOf(player);
    ship.damage += std::min(damage, ship.hp());
    keep(player, ship);
}

void launch(const Player& player, const ShipRow& kind)
{
    keep(player, Ship{&kind});
    player.on(Link::Game).send(MsgCode::MSG_SHIP_END, describeJob(dockOf(player), kind.id.number()));
}

void refit(const Player& player)
{
    const std::optional<Ship> ship = findShipOf(player);
    if (!ship || fleetOf(player) || jobOf(player))
        return;
    const ShipRow& due = kindNumbered(player.config(), wholePart(propertyOf(propertiesOf(player), REFITS)));
    if (due.id > ship->row->id)
        launch(player, due);
}

PlotId dockOf(const Player& player)
{
    for (const Building& building : buildingsOf(player))
        if (building.row->type == BUILDING_TYPE_DOCK)
            return building.plot;
    return {};
}

} // namespace realm::sea
