// The army at home: its soldiers, those in training, the wounded and their healing.
#include "data/player/army.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "model/events.hpp"
#include "model/reconnect.hpp"
#include "model/session.hpp"
#include "net/msg/troops.hpp"
#include "net/process.hpp"

namespace {

ArmyPart& armyOf(Session& session)
{
    return session.user.get<ArmyPart>();
}

// Counts are totals; kinds that aren't named stay as they are.
void storeSoldiers(Session& session, const Json& list)
{
    for (const Json entry : list) {
        const SoldierId kind(entry["defId"].toInt());
        if (const int count = readCount(entry["num"]); count > 0)
            armyOf(session).soldierData[kind] = count;
        else
            armyOf(session).soldierData.erase(kind);
    }
}

// An order that has no units left is none.
void storeTraining(Session& session, const Json& record)
{
    const TrainData order(record, session.device.clock);
    if (order.num > 0)
        armyOf(session).produceSoldierData[order.bindex] = order;
    else
        armyOf(session).produceSoldierData.erase(order.bindex);
}

void initSoldier(Session& session, const Content& c)
{
    storeSoldiers(session, c["soldier"]);
    armyOf(session).produceSoldierData.clear();
    for (const Json order : c["prod"])
        storeTraining(session, order);
}

void announceGains(Session& session, const Json& list)
{
    for (const Json entry : list) {
        const SoldierId kind(entry["defId"].toInt());
        const std::int64_t gain = readCount(entry["num"]) - armyOf(session).countOf(kind);
        if (gain <= 0)
            continue;
        session.signals.raise(ShortNews{tr("LABEL_AND_VALUE", tr("USE_OBTAIN"),
                                           concat(session.config[kind].name, '+', numberText(gain)))});
    }
}

void updateSoldier(Session& session, const Content& c)
{
    if (causeOf(c) == Process::ItemUsed)
        announceGains(session, c["list"]);
    armyOf(session).costFood = c["costFood"].toNumber();
    storeSoldiers(session, c["list"]);
}

void initProduceSoldierView(Session& session, const Content& c)
{
    const TrainViewData view(c);
    armyOf(session).produceSoldierLockData[view.bindex] = view;
}

void revertSoldierInit(Session& session, const Content& c)
{
    ArmyPart& army = armyOf(session);
    const bool heals = army.revertingSoldiers.contains(PlotId(c["bid"].toInt()));
    army.desableSoldiers.clear();
    for (const Json entry : c["list"])
        if (const int count = readCount(entry["num"]); count > 0)
            army.desableSoldiers[SoldierId(entry["defId"].toInt())] = {count, heals ? count : 0};
    army.treatNumAdd = readCount(c["treatNumAdd"]);
}

void revertSoldier(Session& session, const Content& c)
{
    const RevertingData healing(c, session.device.clock);
    armyOf(session).revertingSoldiers[healing.bid] = healing;
}

void revertSoldierFinish(Session& session, const Content& c)
{
    armyOf(session).revertingSoldiers.erase(PlotId(c["bid"].toInt()));
}

const ForgottenOnReconnect soldiers(
    [](Session& session) -> auto& { return armyOf(session).soldierData; },
    [](Session& session) -> auto& { return armyOf(session).revertingSoldiers; });

void revertSoldierdisbanded(Session& session, const Content& c)
{
    auto& wounded = armyOf(session).desableSoldiers;
    for (const Json entry : c["list"]) {
        const auto known = wounded.find(SoldierId(entry["defId"].toInt()));
        if (known == wounded.end())
            continue;
        known->second.num = readCount(entry["num"]);
        if (known->second.num == 0)
            wounded.erase(known);
    }
}

const Handles army({
    {MsgCode::CITY_P_SOLDIER_INIT, initSoldier},
    {MsgCode::CITY_SOLDIER_UPDATE, updateSoldier},
    {MsgCode::CITY_P_SOLDIER_VIEW, initProduceSoldierView},
    {MsgCode::CITY_P_SOLDIER, [](Session& s, const Content& c) { storeTraining(s, c); }},
    {MsgCode::CITY_P_SOLDIER_FINISH, [](Session& s, const Content& c) { storeTraining(s, c); }},
    {MsgCode::CITY_P_REVERT_SOLDIER_VIEW, revertSoldierInit},
    {MsgCode::CITY_P_REVERT_SOLDIER, revertSoldier},
    {MsgCode::CITY_P_REVERT_SOLDIER_LINE, revertSoldier},
    {MsgCode::CITY_P_REVERT_SOLDIER_FINISH, revertSoldierFinish},
    {MsgCode::WOUNDED_SOLDIERS_DISBANDED, revertSoldierdisbanded},
    {MsgCode::CITY_ARMY_INFO, [](Session& s, const Content& c) { armyOf(s).armyData = ArmySummary(c); }},
    {MsgCode::ENTER_TOWNNOTICE,
     [](Session& s, const Content& c) { armyOf(s).isDesableSolider = c["isDesableSolider"].toBool(); }},
});

} // namespace
