// The abbey heals the wounded that their lord chooses, all of them together.
#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/city/prices.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"

namespace realm::army {
namespace {

// The one that heals, if there are several.
PlotId abbeyOf(const Player& player)
{
    for (const Work& work : workOf(player))
        if (work.kind == WorkKind::Healing)
            return work.plot;
    for (const Building& building : buildingsOf(player))
        if (building.row->type == BUILDING_TYPE_ABBEY)
            return building.plot;
    throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
}

JsonWriter describeHealing(const Player& player, const Work& work)
{
    return JsonWriter()
        .member("bid", work.plot)
        .member("time", work.whole.count())
        .member("ptime", (work.whole - work.left(player.now())).count())
        .member("army", asPairs(at(player, Place::Healing)));
}

void showWounded(Player& player, const Json&)
{
    player.send(MsgCode::CITY_P_REVERT_SOLDIER_VIEW, JsonWriter()
                                                         .member("bid", abbeyOf(player))
                                                         .member("treatNumAdd", beds(player))
                                                         .member("list", describe(inHospital(player))));
}

void discharge(const Player& player, Process why)
{
    const SoldierCounts healed = at(player, Place::Healing);
    for (const auto& [kind, count] : healed)
        did(player, "help", count, kind.number());
    transfer(player, Place::Healing, Place::Home, healed, why);
}

void heal(Player& player, const Json& content)
{
    const PlotId abbey = abbeyOf(player);
    const SoldierCounts chosen = readSoldiers(player, content["army"]);
    if (workAt(player, abbey))
        throw Refusal{"BUILDING_PRODUCTION_BUSY"};
    if (sumOf(chosen) > beds(player))
        throw Refusal{"BUILDING_PRODUCTION_THAN_MAX"};
    const GemRequest healing = healingOf(player.config(), chosen, propertiesOf(player));
    transfer(player, Place::Wounded, Place::Healing, chosen);
    if (content["quick"].toBool()) {
        payAtOnce(player, asItems(healing.needed), getGemCost(player.config(), healing, stockOf(player)));
        return discharge(player, Process::HealedAtOnce);
    }
    pay(player, healing.needed);
    beginWork(player, {.plot = abbey,
                       .kind = WorkKind::Healing,
                       .ends = player.now() + std::chrono::round<Millis>(healing.time)});
    player.send(MsgCode::CITY_P_REVERT_SOLDIER, describeHealing(player, *workAt(player, abbey)));
}

void finish(Player& player, const Work& work)
{
    discharge(player, Process::Usual);
    player.send(MsgCode::CITY_P_REVERT_SOLDIER_FINISH, JsonWriter().member("bid", work.plot));
}

void callOff(Player& player, const Work&)
{
    const SoldierCounts patients = at(player, Place::Healing);
    transfer(player, Place::Healing, Place::Wounded, patients);
    refundCalledOff(player, asItems(healingOf(player.config(), patients, propertiesOf(player)).needed));
}

void tellHealing(Player& player)
{
    for (const Work& work : workOf(player))
        if (work.kind == WorkKind::Healing)
            player.send(MsgCode::CITY_P_REVERT_SOLDIER_LINE, describeHealing(player, work));
}

const Feature hospital({
    .name = "hospital",
    .requests = {{MsgCode::CITY_P_REVERT_SOLDIER_VIEW, showWounded}, {MsgCode::CITY_P_REVERT_SOLDIER, heal}},
    .hooks = {WorkRules{WorkKind::Healing, finish, callOff}},
    .tell = tellHealing,
});

} // namespace
} // namespace realm::army
