#include "realm/rally/rallies.hpp"

#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/cross/war.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/profile.hpp"
#include "realm/properties.hpp"
#include "realm/rally/stages.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"

namespace realm::rally {
namespace {

using war::March;

void refuseToLeave(const Player& player)
{
    if (std::ranges::any_of(war::marchesOf(player), &March::rally))
        throw Refusal{"IN_TEAM_CANT_ESC_FAMILY"};
}

// A rally against him is now the concern of other allies.
void recount(const Player& lord, std::int64_t allianceId)
{
    for (const Player& there : {lord.on(Link::Game), lord.on(Link::Cross)}) {
        tellCounts(there);
        if (std::ranges::count(allAround(there), lord.id(), &Rally::against) > 0)
            for (const Player& member : alliance::membersOf(lord.world(), allianceId))
                tellCounts(member.on(there.link()));
    }
}

void withdraw(const Player& lord, std::int64_t allianceId)
{
    for (March& march : war::marchesOf(lord))
        if (march.rally != 0)
            war::turnHome(lord.world(), march);
    recount(lord, allianceId);
}

const Feature feature({
    .name = "rallies",
    .tables = {"CREATE TABLE rally (id INTEGER PRIMARY KEY, alliance INTEGER, against INTEGER,"
               " soldiers INTEGER, lords INTEGER)",
               "ALTER TABLE rally ADD COLUMN link INTEGER DEFAULT 0"},
    .hooks = {alliance::MayLeave{refuseToLeave}, alliance::Left{withdraw}, alliance::Joined{recount},
              cross::Tells{[](Player& player) { tellCounts(player); }}},
    .tell = [](Player& player) { tellCounts(player); },
});

} // namespace

std::optional<Rally> find(const World& world, std::int64_t id)
{
    for (const Rally& rally : all(world))
        if (rally.id == id)
            return rally;
    return {};
}

std::vector<Rally> all(const World& world)
{
    std::vector<Rally> rallies;
    for (const DbRow& row :
         world.db().query("SELECT id, alliance, against, soldiers, lords, link FROM rally ORDER BY id"))
        rallies.push_back({row.integer(0), row.integer(1), row.integer(2), row.integer(3),
                           int(row.integer(4)), Link(row.integer(5))});
    return rallies;
}

std::vector<Rally> allAround(const Player& lord)
{
    std::vector<Rally> rallies = all(lord.world());
    std::erase_if(rallies, [&lord](const Rally& rally) { return rally.link != lord.link(); });
    return rallies;
}

Rally require(const World& world, std::int64_t id)
{
    const std::optional<Rally> rally = find(world, id);
    if (!rally)
        throw Refusal{"TEAM_NOT_FOUND"};
    return *rally;
}

bool leads(const March& march)
{
    return march.rally == march.id.number();
}

March leaderOf(const World& world, const Rally& rally)
{
    return war::findMarch(world, MarchId(rally.id)).value();
}

bool waits(const March& leaders)
{
    return leaders.status == TEAM_WAIT || leaders.status == THRONE_TEAM_WAIT;
}

bool threatens(const Rally& rally, const Player& lord)
{
    return rally.against == lord.id() ||
           (rally.against != 0 && alliance::areAllies(lord, {lord.world(), rally.against}));
}

// --- Telling ---

void sendToAttackers(World& world, const Rally& rally, MsgCode code, JsonWriter content, std::int64_t except)
{
    alliance::sendToMembers(world, rally.alliance, code, content.member("teamId", rally.id), except,
                            rally.link);
}

void sendToDefenders(World& world, const Rally& rally, MsgCode code, JsonWriter content)
{
    if (rally.against == 0)
        return;
    content.member("teamId", rally.id);
    if (const std::int64_t defenders = alliance::idOf({world, rally.against}); defenders == 0)
        world.send(rally.against, code, content, rally.link);
    else if (defenders != rally.alliance)
        alliance::sendToMembers(world, defenders, code, content, 0, rally.link);
}

// Clients add these counts to what they have, unless they are told that this is all.
void tellCounts(const Player& lord)
{
    int attacks = 0, defences = 0;
    for (const Rally& rally : allAround(lord))
        if (rally.alliance == alliance::idOf(lord))
            ++attacks;
        else
            defences += threatens(rally, lord);
    lord.send(MsgCode::ALLIANCE_CONVERGE_HINT,
              JsonWriter().member("atc", attacks).member("def", defences).member("all", true));
}

void tell(World& world, const Rally& rally, MsgCode code, std::int64_t except)
{
    sendToAttackers(world, rally, code, {}, except);
    sendToDefenders(world, rally, code, {});
}

void tellLine(const Player&, const March& march, JsonWriter& line)
{
    const std::int64_t rally = march.rally != 0 ? march.rally : march.id.number(); // in its first moment
    line.member("teamUid", rally).member("leader", int(rally == march.id.number()));
}

JsonWriter describeArmy(World& world, const March& march, std::string_view name)
{
    const bool isOnItsWay = war::kindOf(march).turnsFreely;
    const MarchStatus status = march.rally != 0 && !isOnItsWay ? TEAM_ARMY_WAIT : march.status;
    return JsonWriter()
        .member("armyId", march.id)
        .member("status", int(status))
        .member("counttime", isOnItsWay ? (march.ends - world.now()).count() : 0)
        .member("time", isOnItsWay ? (march.ends - march.begins).count() : 0)
        .member("army", asPairs(march.soldiers))
        .member("name", name)
        .member("faceIcon", faceOf({world, march.lord}));
}

// --- Size and speed ---

void reckonWay(const Config& config, March& march)
{
    march.speed = slowestSpeed(config, march.soldiers);
    march.way = march.timeThere();
}

void equipAs(int armyType, const Player& player, March& march, const Json& content)
{
    war::equip(player, march, content);
    const Properties lords = war::propertiesAtWar(player);
    march.bonus += speedBonus(armyType, lords, {}) - speedBonus(march.armyType(), lords, {});
    reckonWay(player.config(), march);
}

// Before any research it is as much as one level adds.
std::int64_t capacityOf(const Player& lord, FlagTech flag)
{
    const CountryId country = countryOf(lord);
    const TechRow* const first = findTech(lord.config(), getFlagTechIdByCountryID(flag, country), 1, country);
    return first ? wholePart(first->ext + propertyOf(propertiesOf(lord), first->exttype)) : 0;
}

} // namespace realm::rally
