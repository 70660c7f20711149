// The fight for the throne, and the term of those who win it. Morale is reckoned when it is asked for; one
// timer waits for the holder's to be full.
#include "data/config/currencies.hpp"
#include "data/map/terrain.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/army/army.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"
#include "realm/war/battle.hpp"

namespace realm::kingdom {
namespace {

using war::March;

constexpr std::string_view WON = "throne won", TERM_OVER = "reign over";
constexpr Place SEAT{THRONE_POINT};
constexpr int LINES_KEPT = 50;
constexpr std::int64_t SPOILS = 1000; // contribution, for each member
constexpr NoticeId THRONE_WON{538};
constexpr MailTemplateId MAIL_OF_THE_THRONE{3451};

const ThroneRow& rulesOf(const World& world)
{
    return world.config()[HOME_THRONE];
}

void save(const World& world, const Throne& throne)
{
    world.db().run("INSERT OR REPLACE INTO throne VALUES (1, ?, ?, ?, ?, ?)", throne.holder,
                   throne.heldSince.count(), throne.fallenGuards, throne.reignEnds.count(),
                   int(throne.isOpenedEarly));
}

std::string nameOfAlliance(const World& world, std::int64_t id)
{
    return alliance::find(world, id).value_or(Alliance()).name;
}

// --- Morale ---

std::int64_t moraleOf(const World& world, const Throne& throne, std::int64_t allianceId)
{
    std::int64_t morale =
        world.db().integer("SELECT morale FROM throne_morale WHERE alliance = ?", allianceId);
    if (allianceId != 0 && allianceId == throne.holder && !throne.isRuled())
        morale += (world.now() - throne.heldSince) / rulesOf(world).moraleTime;
    return std::min(morale, rulesOf(world).morale);
}

// Books the holder's morale, less what he loses; from now on it grows for `next`.
void passTo(World& world, std::int64_t next, std::int64_t loss = 0)
{
    Throne throne = throneOf(world);
    if (throne.holder != 0)
        world.db().run("INSERT OR REPLACE INTO throne_morale VALUES (?, ?)", throne.holder,
                       std::max<std::int64_t>(0, moraleOf(world, throne, throne.holder) - loss));
    throne.holder = next;
    throne.heldSince = world.now();
    save(world, throne);
    const std::int64_t lacking = rulesOf(world).morale - moraleOf(world, throne, next);
    if (next != 0)
        world.setTimer(WON, 0, world.now() + lacking * rulesOf(world).moraleTime);
    else
        world.stopTimer(WON, 0);
    showCell(world, SEAT);
}

void tellMorale(const Player& lord)
{
    const World& world = lord.world();
    const Throne throne = throneOf(world);
    std::multimap<std::int64_t, Alliance, std::greater<>> ranks;
    for (const Alliance& each : alliance::all(world))
        if (const std::int64_t morale = moraleOf(world, throne, each.id);
            morale > 0 || each.id == throne.holder)
            ranks.emplace(morale, each);
    std::vector<JsonWriter> list;
    for (const auto& [morale, each] : ranks)
        list.push_back(
            JsonWriter().member("fsn", each.shortName).member("fnm", each.name).member("sc", morale));
    lord.send(MsgCode::WORLD_THRONE_MORALE, JsonWriter()
                                                .member("st", int(stateOf(world)))
                                                .member("msc", rulesOf(world).morale)
                                                .member("fnm", nameOfAlliance(world, throne.holder))
                                                .member("list", list));
}

// --- What clients ask ---

void tellThrone(Player& player, const Json&)
{
    World& world = player.world();
    const Throne throne = throneOf(world);
    const Alliance holder = alliance::find(world, throne.holder).value_or(Alliance());
    const std::optional<Player> king = kingOf(world);
    player.send(MsgCode::WORLD_THRONE_CREATE,
                JsonWriter()
                    .member("st", int(stateOf(world)))
                    .member("fsn", holder.shortName)
                    .member("fnm", holder.name)
                    .member("sc", moraleOf(world, throne, throne.holder))
                    .member("msc", rulesOf(world).morale)
                    .member("list", strategiesOf(world, alliance::idOf(player)))
                    .member("tm", std::max(0ms, throne.reignEnds - world.now()).count())
                    .member("xy", mottoOf(world))
                    .member("kingName", king ? nameOf(*king) : ""));
}

void tellChronicle(Player& player, const Json&)
{
    std::vector<std::string> lines;
    for (const DbRow& row : player.db().query("SELECT line FROM throne_chronicle ORDER BY id"))
        lines.emplace_back(row.text(0));
    player.send(MsgCode::WORLD_THRONE_INIT, JsonWriter().member("list", lines));
}

// --- The fight ---

bool isHeldBy(const Player& lord, const Cell&)
{
    const Throne throne = throneOf(lord.world());
    return throne.holder != 0 && throne.holder == alliance::idOf(lord) && !throne.isRuled() &&
           !alliance::isCaptive(lord);
}

std::int64_t checkThrone(const Player& attacker, const Cell&)
{
    const ThroneState state = stateOf(attacker.world());
    if (state == THRONE_NORMAL || state == THRONE_RULED)
        throw Refusal{state == THRONE_RULED ? "THRONE_UNDER_TRUCE" : "THRONE_NOT_OPEN"};
    alliance::require(attacker);
    if (alliance::isCaptive(attacker))
        throw Refusal{"CAPTINEING"};
    return 0;
}

war::Party guardsOf(World& world, const Cell&)
{
    const Throne throne = throneOf(world);
    return war::wildParty(concat("npc_throne:", HOME_THRONE.number()), THRONE_POINT, rulesOf(world).npclv,
                          throne.holder == 0 ? rulesOf(world).npc - throne.fallenGuards : 0);
}

void callOffDefenders(World& world, std::int64_t onlyOf = 0)
{
    for (March& march : war::marchesStayingAt(world, SEAT))
        if (onlyOf == 0 || march.lord == onlyOf)
            war::turnHome(world, march);
}

void takeThrone(const Player& victor, std::span<March> attackers, std::int64_t soldiers)
{
    World& world = victor.world();
    const Alliance own = alliance::require(victor);
    const std::int64_t former = throneOf(world).holder;
    const std::string beaten = nameOfAlliance(world, former);
    callOffDefenders(world);
    passTo(world, own.id);
    for (March& march : attackers) {
        if (sumOf(march.soldiers) > 0)
            war::standGuard(world, march);
        did({world, march.lord}, "takeThrone");
        tellMorale({world, march.lord});
    }
    chronicle(world, former != 0 ? Chronicle::TakenFromAlliance : Chronicle::TakenFromGuards,
              {own.shortName, nameOf(victor), beaten});
    if (former == 0)
        return;
    alliance::log(world, own.id, AllianceLog::ThroneTaken, {nameOf(victor), concat(soldiers), "", beaten});
    alliance::log(world, former, AllianceLog::ThroneLost, {beaten, "", own.name});
}

// The guards that fall stay fallen, so several marches can wear them down.
void storm(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    const std::int64_t soldiers = war::soldiersIn(attackers); // before the battle
    Throne throne = throneOf(world);
    std::vector<war::Party> defenders = war::defendersAt(leader, cellAt(world, SEAT));
    if (defenders.size() > 1 && throne.holder != 0)
        defenders.erase(defenders.begin()); // the guards are gone: the report names the first lord
    war::BattleReport result = war::battle(world, attackers, std::move(defenders), FightKind::Fort);
    result.taken = result.attackersWon;
    war::conclude(world, result);
    if (result.attackersWon)
        return takeThrone(leader, attackers, soldiers);
    if (throne.holder == 0) {
        throne.fallenGuards =
            rulesOf(world).npc - sumOf(result.defenders.front().outcome.count(&war::Fate::alive));
        save(world, throne);
    }
    chronicle(world, Chronicle::Repulsed, {alliance::tagOf(leader), nameOf(leader)});
}

// --- The reign ---

void beginReign(World& world, std::int64_t)
{
    passTo(world, throneOf(world).holder);
    world.stopTimer(WON, 0);
    Throne throne = throneOf(world);
    throne.reignEnds = world.now() + rulesOf(world).term;
    save(world, throne);
    world.setTimer(TERM_OVER, 0, throne.reignEnds);
    callOffDefenders(world);

    const std::string rulers = nameOfAlliance(world, throne.holder);
    chronicle(world, Chronicle::Won, {rulers});
    chat::broadcast(world, THRONE_WON, {"", rulers});
    for (const Player& member : alliance::membersOf(world, throne.holder))
        mail(member, MAIL_OF_THE_THRONE, {{CONTRIBUTION, SPOILS}});
    for (const ReignBegins& hearer : hooks<ReignBegins>())
        hearer.hear(world);
    for (const Player& watcher : watchersOf(world, SEAT))
        tellMorale(watcher);
}

void openAnew(World& world, std::int64_t)
{
    const std::vector<Player> court = courtOf(world);
    if (throneOf(world).isRuled())
        for (const ReignEnds& hearer : hooks<ReignEnds>())
            hearer.hear(world);
    callOffDefenders(world);
    world.stopTimer(WON, 0);
    world.stopTimer(TERM_OVER, 0);
    world.db().run("DELETE FROM throne_morale");
    save(world, {.isOpenedEarly = true});
    showCell(world, SEAT);
    tellPages(court);
}

// --- Alliances ---

void refuseToDesert(const Player& lord)
{
    if (std::ranges::count(war::marchesStayingAt(lord.world(), SEAT), lord.id(), &March::lord) > 0)
        throw Refusal{"THRONE_DEFENDER_NOT_ESC"};
}

void forgetAlliance(World& world, std::int64_t id)
{
    if (rulersOf(world) == id)
        openAnew(world, 0);
    else if (throneOf(world).holder == id)
        passTo(world, 0);
    world.db().run("DELETE FROM throne_morale WHERE alliance = ?", id);
}

void setUpThrone(Player& player, Words& words)
{
    World& world = player.world();
    const std::string_view how = words.word();
    const std::int64_t own = alliance::idOf(player);
    std::int64_t holder = how == "own" || how == "won" ? own : 0;
    for (const Alliance& other : alliance::all(world))
        if ((how == "enemy" || how == "lost") && other.id != own)
            holder = other.id;
    if (holder == 0 && how != "open")
        throw SetupMistake{"there is no such alliance"};
    openAnew(world, 0);
    passTo(world, holder);
    if (how == "won" || how == "lost")
        beginReign(world, 0);
}

const Feature feature({
    .name = "throne",
    .tables = {"CREATE TABLE throne (id INTEGER PRIMARY KEY, holder INTEGER, held_since INTEGER,"
               " fallen_guards INTEGER, reign_ends INTEGER, opened INTEGER)",
               "CREATE TABLE throne_morale (alliance INTEGER PRIMARY KEY, morale INTEGER)",
               "CREATE TABLE throne_chronicle (id INTEGER PRIMARY KEY, line TEXT)"},
    .requests = {{MsgCode::WORLD_THRONE_CREATE, tellThrone}, {MsgCode::WORLD_THRONE_INIT, tellChronicle}},
    .realmTimers = {{WON, beginReign}, {TERM_OVER, openAnew}},
    .hooks = {war::Target{POINT_THRONE, FightKind::Fort, checkThrone, guardsOf, nullptr, storm, isHeldBy},
              alliance::MayLeave{refuseToDesert}, alliance::Left{[](const Player& lord, std::int64_t) {
                  callOffDefenders(lord.world(), lord.id());
              }},
              alliance::Dissolved{forgetAlliance},
              Setup{
                  "throne", "open|own|enemy|won|lost",
                  "the fight for the throne begins anew: nobody, his or another alliance holds or has won it",
                  setUpThrone}},
});

} // namespace

Throne throneOf(const World& world)
{
    for (const DbRow& row :
         world.db().query("SELECT holder, held_since, fallen_guards, reign_ends, opened FROM throne"))
        return {row.integer(0), Millis(row.integer(1)), row.integer(2), Millis(row.integer(3)),
                row.integer(4) != 0};
    return {};
}

ThroneState stateOf(const World& world)
{
    const Throne throne = throneOf(world);
    if (throne.holder != 0)
        return throne.isRuled() ? THRONE_RULED : THRONE_HELD;
    return throne.isOpenedEarly || openRims(world) == LAST_RIM ? THRONE_CONTESTED : THRONE_NORMAL;
}

std::int64_t rulersOf(const World& world)
{
    const Throne throne = throneOf(world);
    return throne.isRuled() ? throne.holder : 0;
}

void requireReign(const World& world)
{
    if (rulersOf(world) == 0)
        throw Refusal{"THRONE_NOT_OCCUPY"};
}

void weakenDefenders(World& world, double share, std::int64_t morale)
{
    Throne throne = throneOf(world);
    if (throne.holder == 0) {
        throne.fallenGuards += wholePart(double(rulesOf(world).npc - throne.fallenGuards) * share);
        return save(world, throne);
    }
    passTo(world, throne.holder, morale);
    for (March& march : war::marchesStayingAt(world, SEAT)) {
        SoldierCounts hurt;
        for (auto& [kind, count] : march.soldiers)
            if (const std::int64_t some = wholePart(double(count) * share); some > 0) {
                hurt[kind] = some;
                count -= some;
            }
        if (!hurt.empty())
            std::ignore = army::wound({world, march.lord}, army::Place::Away, hurt);
        war::keepAndTell(world, march);
    }
}

void chronicle(const World& world, Chronicle event, const std::vector<std::string>& values)
{
    world.db().run("INSERT INTO throne_chronicle (line) VALUES (?)",
                   concat(int(event), ',', world.now() / 1s, asFields(values)));
    world.db().run("DELETE FROM throne_chronicle WHERE id <= (SELECT max(id) FROM throne_chronicle) - ?",
                   LINES_KEPT);
}

std::string asFields(const std::vector<std::string>& values)
{
    std::string fields;
    for (std::string value : values) {
        std::ranges::replace(value, ',', ' '); // one in a name would shift all that follows
        fields += ',' + value;
    }
    return fields;
}

} // namespace realm::kingdom
