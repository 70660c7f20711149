#include "expedition/expedition.hpp"

#include "data/config/map.hpp"
#include "data/item_amounts.hpp"
#include "data/map/marches.hpp"
#include "data/player/army.hpp"
#include "data/player/items.hpp"
#include "data/settings_records.hpp"
#include "expedition/starts.hpp"
#include "game/march_pieces.hpp"
#include "model/cross_war.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "model/strongholds.hpp"
#include "net/msg/heroes.hpp"
#include "net/msg/marches.hpp"
#include "net/msg/ocean.hpp"
#include "rules/rallies.hpp"

namespace expedition {
namespace {

constexpr int MARCHES = 1, STAYS = -1; // as the device keeps it

Properties lords()
{
    return propertiesAtWar(session());
}

// Marches of others are told with the code of its answer.
Request order(const msg::March& march)
{
    return msg::worldMapArmyDp(march).answerNames("uid", session().user.lord.uid);
}

std::set<SoldierId> kindsLeftAtHome()
{
    std::set<SoldierId> kinds;
    for (const auto& [kind, state] : session().user.get<ArmyPart>().expedlayerTroopsState)
        if (state == STAYS)
            kinds.insert(kind);
    return kinds;
}

const BastionRow& rowOf(const BastionData& stronghold)
{
    return session().config[BastionId(stronghold.lv)];
}

} // namespace

Expedition::Expedition(MarchPlan wanted)
    : plan(std::move(wanted)), soldiers(session().config, {}, kindsLeftAtHome()),
      leavesStronghold_(strongholdAt(plan.ori) != nullptr)
{
    followArmy();
}

bool Expedition::joinsRally() const
{
    return plan.status == TEAM_ARMY_JOIN || plan.status == THRONE_TEAM_JOIN;
}

bool Expedition::isRally() const
{
    return joinsRally() || plan.status == TEAM_WAIT || plan.status == THRONE_TEAM_WAIT;
}

const MapCellData* Expedition::cell() const
{
    return plan.voyage ? nullptr : getMapCellData(gameMap(), plan.tag);
}

const MapEventRow* Expedition::event() const
{
    const MapCellData* const there = cell();
    return there && gameMapKind() != MapKind::Cross ? session().config.find(there->eventId) : nullptr;
}

std::int64_t Expedition::maxArmy() const
{
    if (plan.voyage)
        return plan.voyage->room + wholePart(propertyOf(lords(), PROPERTYVALUE_SHIPLOAD));
    const std::int64_t own =
        plan.rehearsal ? plan.rehearsal->limit : session().user.get<ArmyPart>().maxTroopsNum;
    return own + moreSoldiersBy(skillsOf(heroes, pet));
}

std::optional<std::int64_t> Expedition::room() const
{
    if (!plan.stronghold)
        return plan.rally.room;
    const std::int64_t inside = plan.stronghold->getArmyNum();
    return plan.status == STRONG_ARMY_RETURN ? inside : rowOf(*plan.stronghold).num - inside;
}

std::int64_t Expedition::limit() const
{
    return std::clamp<std::int64_t>(room().value_or(maxArmy()), 0, maxArmy());
}

double Expedition::distance() const
{
    return plan.voyage ? plan.voyage->distance : getMarchDis(plan.ori, plan.tag);
}

int Expedition::speed() const
{
    return plan.voyage ? plan.voyage->shipSpeed : slowestSpeed(session().config, soldiers.chosen());
}

double Expedition::getSpeedAddByMarchType() const
{
    if (plan.voyage) // heroes' skills speed up marches only
        return propertyOf(lords(), PROPERTYVALUE_SHIPSPEED);
    const MapCellData* const there = cell();
    return speedBonus(plan.armyType, lords(), skillsOf(heroes, pet)) +
           (isRally() && !joinsRally() ? rallySpeedBonus(lords()) : 0) +
           (there ? carriageBonus(session().config, event(), getOccState(gameMap(), *there)) : 0);
}

std::chrono::seconds Expedition::getMarchTime() const
{
    if (plan.rehearsal)
        return std::chrono::ceil<std::chrono::seconds>(plan.rehearsal->time);
    if (plan.voyage)
        return std::chrono::seconds(-wholePart(-distance() / plan.voyage->speed));
    const double roads = plan.stronghold ? rowOf(*plan.stronghold).speed / 100. : 0;
    return marchTime(distance(), speed(), getSpeedAddByMarchType() + roads);
}

std::int64_t Expedition::load() const
{
    return loadOf(session().config, soldiers.chosen(), carryFactor(lords(), skillsOf(heroes, pet)));
}

std::int64_t Expedition::stamina() const
{
    if (isDig())
        return digs * digStamina(session().config);
    const MapEventRow* const row = event();
    const bool hunts = row && row->type == EVENTSKIPLAYER_LIUKOU && plan.status != EXPED_STATE_STATION;
    return hunts && !plan.rehearsal ? banditsStamina(session().config) : 0;
}

std::int64_t Expedition::wantedLoad() const
{
    if (isDig())
        return digs * digLoad(session().config);
    const MapEventRow* const row = event();
    if (!row || !row->isCarriage() || plan.status == EXPED_STATE_STATION ||
        bHaveCollecting(gameMap(), plan.tag))
        return 0;
    return cell()->eventData * weightOf(session().config, row->reward);
}

SoldierCounts Expedition::armyAtStart() const
{
    if (plan.rehearsal)
        return plan.rehearsal->army;
    if (!leavesStronghold_)
        return cityStart().army;
    const BastionData* const stronghold = strongholdAt(plan.ori);
    return stronghold ? startAt(*stronghold).army : SoldierCounts{};
}

bool Expedition::followArmy()
{
    SoldierCounts army = armyAtStart();
    if (army == army_)
        return false;
    soldiers.follow(army);
    army_ = std::move(army);
    return true;
}

void Expedition::autoSelectArmyByExpedType()
{
    soldiers.fill(limit(), -wholePart(-double(wantedLoad()) / carryFactor(lords(), skillsOf(heroes, pet))));
}

void Expedition::saveTroopsState() const
{
    ArmyPart& army = session().user.get<ArmyPart>();
    for (const auto& [kind, count] : soldiers.available())
        army.expedlayerTroopsState[kind] = soldiers.goes(kind) ? MARCHES : STAYS;
    saveTroopPresets(session().device.settings, army);
}

Request Expedition::request(bool endsProtection) const
{
    msg::March march{.from = plan.ori, .to = plan.tag, .digs = digs};
    for (const auto& [kind, count] : soldiers.chosen())
        if (count > 0)
            march.army.push_back({kind, count});
    if (plan.voyage)
        return msg::oceanWarReally(plan.voyage->ncId, plan.tag, plan.status, march.army,
                                   msg::heroSlots(heroes));
    march.status = plan.status == STRONG_ARMY_RETURN ? EXPED_STATE_MOBILIZE : MarchStatus(plan.status);
    if (isDig())
        return order(march);
    march.servants = msg::heroSlots(heroes);
    march.petDefId = int(pet.number());
    march.endsProtection = endsProtection;
    if (isRally() || plan.status == TEAM_ARMY_DEFENS) {
        march.waitTime = plan.rally.waitTime;
        march.teamId = plan.rally.teamId;
        march.teamType = plan.teamType;
    } else if (plan.teamType == TEAM_TYPE_GOD_GENERAL) {
        return msg::heroFightRally(march);
    }
    return order(march);
}

std::int64_t marchSlots()
{
    return wholePart(propertyOf(lords(), PROPERTYVALUE_TROOPSADD));
}

std::int64_t freeMarchSlots()
{
    return std::max<std::int64_t>(0, marchSlots() - queueNum(gameMap(), session().user.lord.uid));
}

ItemAmounts ownPets()
{
    const ItemsPart& items = session().user.get<ItemsPart>();
    ItemAmounts pets;
    for (const auto* stacks : {&items.bookEquipData, &items.pkg})
        for (const auto& [uid, stack] : *stacks)
            if (const ItemRow* const row = session().config.find(stack.defid);
                row && row->useType == ITEM_USE_TYPE_ANIMAL)
                addTo(pets, {{stack.defid, stack.count}});
    return pets;
}

} // namespace expedition
