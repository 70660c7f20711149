#include "model/ships.hpp"

#include "data/player/army.hpp"
#include "model/city.hpp"
#include "model/reconnect.hpp"
#include "net/codes.hpp"

namespace {

ShipsPart& shipsOf(Session& session)
{
    return session.user.get<ShipsPart>();
}

ShipJob* jobAt(Session& session, PlotId plot)
{
    std::optional<ShipJob>& job = shipsOf(session).produceShipData;
    return job && job->bid == plot ? &*job : nullptr;
}

void storeShip(Session& session, const Content& c)
{
    shipsOf(session).shipData = {.shipId = SoldierId(c["shipId"].toInt()),
                                 .bid = PlotId(c["index"].toInt()),
                                 .shipState = int(c["shipState"].toInt()),
                                 .maxHP = c["shipMaxHP"].toBool()};
}

template<bool IS_REPAIR>
void storeJob(Session& session, const Content& c)
{
    const SoldierId ship(c["defId"].toInt());
    if (!ship)
        return;
    const Millis whole = readTime(c["time"]);
    shipsOf(session).produceShipData = {PlotId(c["bid"].toInt()), ship, IS_REPAIR,
                                        EndTime(session.device.clock, whole - readTime(c["ptime"]), whole)};
}

void endJob(Session& session, const Content& c)
{
    if (jobAt(session, PlotId(c["bid"].toInt())))
        shipsOf(session).produceShipData.reset();
}

void productionShipComplete(Session& session, const Content& c)
{
    endJob(session, c);
    shipsOf(session).shipData = {.shipId = SoldierId(c["defId"].toInt()),
                                 .bid = PlotId(c["bid"].toInt()),
                                 .shipState = 1,
                                 .maxHP = true};
}

void repairShipComplete(Session& session, const Content& c)
{
    endJob(session, c);
    shipsOf(session).shipData.maxHP = true;
}

void noteDamage(Session& session, const Content& c)
{
    ShipData& own = shipsOf(session).shipData;
    const ShipRow* const ship = findShip(session.config, own.shipId);
    if (ship && PlayerId(c["uid"].toInt()) == session.user.lord.uid)
        own.maxHP = c["ownHp"].toInt(ship->hp) >= ship->hp;
}

const ForgottenOnReconnect production([](Session& session) -> auto& {
    return shipsOf(session).produceShipData;
});

const Handles dock({
    {MsgCode::CITY_BUILDING_INIT, storeShip},
    {MsgCode::MSG_SHIP_START, storeJob<false>},
    {MsgCode::MSG_SHIP_END, productionShipComplete},
    {MsgCode::MSG_REPAIR_START, storeJob<true>},
    {MsgCode::MSG_REPAIR_END, repairShipComplete},
    {MsgCode::MSG_REPAIR_END_QUICK, repairShipComplete},
    {MsgCode::CITY_BUILDING_CANCEL, endJob},
    {MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT, noteDamage},
});

std::optional<BuildingWork> shipWorkAt(Session& session, PlotId plot)
{
    const ShipJob* const job = jobAt(session, plot);
    if (!job)
        return std::nullopt;
    if (job->isRepair)
        return BuildingWork{BuildingState::BUILDINGSTATE_WORK_TREAT, job->end, WorkKind::Healing};
    return BuildingWork{BuildingState::BUILDINGSTATE_WORK_PRODUCE, job->end, WorkKind::Training};
}

EndTime* endOfShipWork(Session& session, PlotId plot)
{
    ShipJob* const job = jobAt(session, plot);
    return job ? &job->end : nullptr;
}

const FindsWork shipWork(shipWorkAt, endOfShipWork);

} // namespace

const ShipsPart& ships()
{
    return shipsOf(session());
}

const ShipRow* ownShip()
{
    return findShip(session().config, ships().shipData.shipId);
}
