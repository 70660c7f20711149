#include "realm/alliance/captives.hpp"

#include "data/config/constants.hpp"
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/chat/chat.hpp"
#include "realm/city/buildings.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/land/holding.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"

namespace realm::alliance {
namespace {

constexpr std::string_view FREED = "captivity ends";
constexpr MailTemplateId MAIL_OF_FALL{2702}, MAIL_OF_FREEDOM{2703}, MAIL_OF_RANSOM{2704};
constexpr std::int64_t DEFENCE = 100, OCCUPIERS = 50; // for each level of the town centre,
constexpr std::int64_t REVOLT_POINTS = 1000;          // and for each level squared
constexpr Millis WHOLE_REPAIR = 10h, REPAIR_OF_A_BREACH = 4h;
constexpr Millis CAPTIVITY = 24h, TRUCE = 30min;
constexpr int DAYS_OF_REVENGE = 2;

struct Captivity
{
    std::int64_t master = 0;
    std::int64_t alliance = 0; // his at that time
    Millis ends{0};
    std::int64_t paid = 0; // points of the revolt
    std::int64_t needed = 0;
};

std::optional<Captivity> captivityOf(const Player& lord)
{
    for (const DbRow& row : lord.db().query(
             "SELECT master, alliance, ends, paid, needed FROM captive WHERE lord = ?", lord.id()))
        return Captivity{row.integer(0), row.integer(1), Millis(row.integer(2)), row.integer(3),
                         row.integer(4)};
    return std::nullopt;
}

// 0 for a lord whose city stands.
std::int64_t masterOf(const Player& lord)
{
    return mapOf(lord) == CROSS_MAP ? cross::captorOf(lord) : captivityOf(lord).value_or(Captivity()).master;
}

std::vector<Player> captivesOf(World& world, std::int64_t id)
{
    return lordsFrom(world, "SELECT lord FROM captive WHERE alliance = ?", id);
}

JsonWriter describeCaptives(World& world, std::int64_t id)
{
    std::vector<JsonWriter> list;
    for (const Player& captive : captivesOf(world, id))
        list.push_back(entryAt(homeOf(captive))
                           .member("name", nameOf(captive))
                           .member("fname", of(captive).value_or(Alliance()).name)
                           .member("clv", centreOf(captive).id)
                           .member("landSize", landsOf(captive).size()));
    return JsonWriter().member("list", list);
}

void tellCaptors(World& world, std::int64_t id)
{
    sendToMembers(world, id, MsgCode::FAMILY_CAPTIVE_LIST, describeCaptives(world, id));
}

void tellCaptivity(const Player& lord, const Captivity& captivity)
{
    lord.send(MsgCode::FAMILY_CAPTIVE, JsonWriter()
                                           .member("name", nameOf({lord.world(), captivity.master}))
                                           .member("time", (captivity.ends - lord.now()).count())
                                           .member("resource", captivity.paid)
                                           .member("maxResource", captivity.needed));
}

void keepAndTell(const Player& lord, const Captivity& captivity)
{
    lord.db().run("INSERT OR REPLACE INTO captive VALUES (?, ?, ?, ?, ?, ?)", lord.id(), captivity.master,
                  captivity.alliance, captivity.ends.count(), captivity.paid, captivity.needed);
    lord.setTimer(FREED, 0, captivity.ends);
    tellCaptivity(lord, captivity);
}

// Until the city's defence is whole again.
Millis repairOf(const Player& lord)
{
    const Millis ends(lord.db().integer("SELECT ends FROM city_repair WHERE lord = ?", lord.id()));
    return std::max(0ms, ends - lord.now());
}

void setRepair(const Player& lord, Millis time)
{
    lord.db().run("INSERT OR REPLACE INTO city_repair VALUES (?, ?)", lord.id(), (lord.now() + time).count());
    showCell(lord.world(), {homeOf(lord)});
}

std::string placeOf(const Player& lord)
{
    return concat(homeOf(lord).x, ',', homeOf(lord).y);
}

void capture(const Player& victor, const Player& lord)
{
    const Alliance masters = require(victor);
    const std::int64_t level = centreLevel(lord);
    const std::optional<Captivity> former = captivityOf(lord);
    keepAndTell(lord, {.master = victor.id(),
                       .alliance = masters.id,
                       .ends = lord.now() + CAPTIVITY,
                       .needed = REVOLT_POINTS * level * level});
    tellCaptors(lord.world(), masters.id);
    if (former)
        tellCaptors(lord.world(), former->alliance);
    setRepair(lord, 0ms);
    shieldFallenCity(lord, TRUCE);
    showOnMap(lord);
    did(victor, "captureCity", 1, idOf(lord));
    did(lord, "loseCity");
    mail(lord, MAIL_OF_FALL, {}, {nameOf(victor), masters.name});
    const std::vector<Wording> values{nameOf(lord), placeOf(lord), nameOf(victor)};
    log(lord.world(), masters.id, AllianceLog::EnemyCaptured, values);
    if (idOf(lord) != 0)
        log(lord.world(), idOf(lord), AllianceLog::MemberCaptured, values);
}

// The lord has lately taken a city of that neighbour's alliance.
bool takesRevenge(const Player& neighbour, const Player& lord)
{
    return idOf(neighbour) != 0 &&
           tally(lord, "captureCity", idOf(neighbour), {.first = dayOf(lord.now()) - DAYS_OF_REVENGE}) > 0;
}

// --- Requests ---

// What is paid goes to the captor.
void revolt(Player& player, const Json& content)
{
    std::optional<Captivity> captivity = captivityOf(player);
    if (!captivity)
        throw Refusal{"NOT_CAPTIVE"};
    ItemAmounts gifts;
    for (const Resource& resource : RESOURCES)
        if (const std::int64_t amount = content[resource.key].toInt(); amount > 0)
            gifts.emplace_back(resource.item, amount);
    take(player, gifts, Process::Spent);
    double points = 0;
    for (const auto& [item, amount] : gifts)
        points += double(amount) *
                  constantFor(player.config(), ConstKey::CK_REVOLT_RESOURCE, double(item.number()));
    if (!gifts.empty())
        mailMore({player.world(), captivity->master}, MAIL_OF_RANSOM, gifts, {nameOf(player)});
    captivity->paid += std::int64_t(points);
    if (captivity->paid >= captivity->needed)
        liberate(player);
    else
        keepAndTell(player, *captivity);
}

void listCaptives(Player& player, const Json&)
{
    player.send(MsgCode::FAMILY_CAPTIVE_LIST, describeCaptives(player.world(), require(player).id));
}

// --- What other features ask ---

// A client that was cut off may still think itself captive.
void tell(Player& player)
{
    if (const std::optional<Captivity> captivity = captivityOf(player))
        tellCaptivity(player, *captivity);
    else if (tally(player, "loseCity") > 0)
        player.send(MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS);
}

void tellNewName(const Player& master, const Deed& deed)
{
    if (deed.kind != "changeName")
        return;
    for (const Player& captive :
         lordsFrom(master.world(), "SELECT lord FROM captive WHERE master = ?", master.id()))
        tellCaptivity(captive, captivityOf(captive).value());
}

void describeCity(const Player& lord, JsonWriter& entry)
{
    if (mapOf(lord) != HOME_MAP)
        return;
    const std::int64_t whole = DEFENCE * centreLevel(lord);
    const std::optional<Captivity> captivity = captivityOf(lord);
    entry.member("cityDefense", whole - whole * repairOf(lord) / WHOLE_REPAIR)
        .member("cityMaxDefense", whole)
        .member("cityMasterName", captivity ? nameOf({lord.world(), captivity->master}) : "");
}

void describeSpeaker(const Player& lord, JsonWriter& line)
{
    line.member("fall", isCaptive(lord));
}

std::optional<OccState> relation(const Player& viewer, std::int64_t holder)
{
    const Player lord(viewer.world(), holder);
    const std::optional<Captivity> captivity = captivityOf(lord);
    if (captivity && captivity->alliance == idOf(viewer))
        return OCC_STATE_CAPTIVE;
    if (captivity && areAllies(viewer, lord))
        return OCC_STATE_CAPTIVE_ALLYED;
    return std::nullopt;
}

void checkJoining(const Player& player, const Alliance& alliance)
{
    if (isCaptive(player))
        throw Refusal{"CAPTIVE_CANT_ADDINFAMILY"};
    if (isCaptive(leaderOf(player.world(), alliance.id)))
        throw Refusal{"OWNER_CAPTIVE_NOT_REQUEST"};
}

void checkLeaving(const Player& player)
{
    if (isCaptive(leaderOf(player.world(), idOf(player))))
        throw Refusal{"OWNER_CAPTIVE_NOT_ESC"};
}

void releaseCaptives(World& world, std::int64_t id)
{
    for (const Player& captive : captivesOf(world, id))
        liberate(captive);
}

void setUpCaptive(Player& player, Words&)
{
    for (const Alliance& alliance : all(player.world()))
        if (alliance.id != idOf(player))
            return capture(leaderOf(player.world(), alliance.id), player);
    throw SetupMistake{"there is no other alliance"};
}

const Feature feature({
    .name = "captives",
    .tables =
        {"CREATE TABLE captive (lord INTEGER PRIMARY KEY, master INTEGER, alliance INTEGER, ends INTEGER,"
         " paid INTEGER, needed INTEGER)",
         "CREATE TABLE city_repair (lord INTEGER PRIMARY KEY, ends INTEGER)"},
    .requests = {{MsgCode::FAMILY_CAPTIVE_REVERT, revolt}, {MsgCode::FAMILY_CAPTIVE_LIST, listCaptives}},
    .timers = {{FREED, [](Player& captive, std::int64_t) { liberate(captive); }}},
    .hooks = {LordOnMap{describeCity}, Relation{relation}, MayJoin{checkJoining}, MayLeave{checkLeaving},
              Dissolved{releaseCaptives}, Hears{tellNewName}, chat::InLine{describeSpeaker},
              Setup{"captive", "", "the city falls to the first alliance that isn't its lord's",
                    setUpCaptive}},
    .tell = tell,
    .comesFirst = 11, // a fallen ally is seen as fallen, not as an ally
});

} // namespace

bool isCaptive(const Player& lord)
{
    return masterOf(lord) != 0;
}

// A lord without an alliance can hold no city. Neighbours take one only in revenge, but then at once.
void breach(const Player& victor, const Player& lord)
{
    if (mapOf(lord) == CROSS_MAP)
        return cross::breach(victor, lord);
    const Millis repair = std::min(repairOf(lord) + REPAIR_OF_A_BREACH, WHOLE_REPAIR);
    if (isNeighbour(victor) ? takesRevenge(victor, lord) : repair == WHOLE_REPAIR && idOf(victor) != 0)
        capture(victor, lord);
    else
        setRepair(lord, repair);
}

bool comesToRescue(const Player& attacker, const Cell& cell)
{
    return cell.type == POINT_CITY && relationOf(attacker, cell.lord) == OCC_STATE_CAPTIVE_ALLYED;
}

war::Party occupiersOf(const Player& captive)
{
    const Player master(captive.world(), masterOf(captive));
    const int level = centreLevel(master);
    return war::wildParty(nameOf(master), cityOf(captive), 1 + level / 4, OCCUPIERS * level);
}

void liberate(const Player& captive)
{
    if (mapOf(captive) == CROSS_MAP)
        return cross::liberate(captive);
    tellCaptors(captive.world(),
                captive.db().integer("DELETE FROM captive WHERE lord = ? RETURNING alliance", captive.id()));
    captive.stopTimer(FREED, 0);
    captive.send(MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS);
    showOnMap(captive);
    land::partGarrisons(captive);
    mail(captive, MAIL_OF_FREEDOM);
    if (idOf(captive) != 0)
        log(captive.world(), idOf(captive), AllianceLog::MemberFreed, {nameOf(captive), placeOf(captive)});
}

} // namespace realm::alliance
