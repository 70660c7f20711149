// The neighbours join their allies' rallies, call their own against other neighbours while a person of their
// alliance is there to join, and reinforce a person who is threatened. The set-up commands do the same at
// once. A captive who speaks to his allies is rescued.
#include "realm/neighbours.hpp"

#include "realm/alliance/captives.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/setups.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/errands.hpp"

namespace realm::rally {
namespace {

using war::March;

constexpr int JOINERS = 2, HELPERS = 1; // who answer at once
constexpr int CALLS_A_DAY = 3;          // that one person sees
constexpr std::chrono::minutes NEIGHBOURS_WAIT = 15min;
constexpr double SHARE = 0.5; // of a neighbour's army

// Of the neighbours who have a city on the map of that lord's connection, the nearest first.
std::vector<Player> byDistanceFrom(const Player& lord,
                                   bool (*suits)(const Player& lord, const Player& neighbour))
{
    std::multimap<double, Player> sorted;
    for (const Player& known : neighboursOf(lord.world()))
        if (const Player neighbour = known.on(lord.link());
            neighbour.id() != lord.id() && findCity(neighbour) && suits(lord, neighbour))
            sorted.emplace(getMarchDis(cityOf(lord), cityOf(neighbour)), neighbour);
    std::vector<Player> found;
    for (const auto& [distance, neighbour] : sorted)
        found.push_back(neighbour);
    return found;
}

std::vector<Player> alliesOf(const Player& lord)
{
    return byDistanceFrom(lord, alliance::areAllies);
}

std::vector<Player> enemiesOf(const Player& lord)
{
    return byDistanceFrom(
        lord, [](const Player& one, const Player& other) { return war::areEnemies(one, other.id()); });
}

// He leaves a place and half of the room to people, and stays at home if he would be late or has been
// sent back.
bool join(const Player& neighbour, const Rally& rally)
{
    const std::vector<March> members = war::marchesOfRally(neighbour.world(), rally.id);
    const March& leader = members.front();
    const int speed = slowestSpeed(neighbour.config(), war::detach(neighbour, SHARE));
    return tally(neighbour, "joinRally", rally.id) == 0 && std::ssize(members) + 1 < rally.mostLords &&
           neighbour.now() + marchTime(getMarchDis(cityOf(neighbour), leader.origin), speed, 0) <
               leader.ends &&
           war::setOut(neighbour, TEAM_ARMY_JOIN, leader.origin, SHARE,
                       (rally.mostSoldiers - soldiersIn(members)) / 2, {.joins = rally.id});
}

// Gives how many have come.
std::int64_t gatherAround(const Player& leader, std::int64_t wanted)
{
    std::int64_t come = 0;
    for (const March& march : war::marchesOf(leader))
        if (waits(march))
            for (const Player& ally : alliesOf(leader.on(march.link())))
                come += come < wanted && join(ally, require(leader.world(), march.rally));
    return come;
}

std::int64_t sendHelp(const Player& host, std::int64_t wanted)
{
    std::int64_t come = 0;
    for (const Player& ally : alliesOf(host)) {
        const std::int64_t room = capacityOf(host, AID_FLAG) - soldiersIn(reinforcementsOf(host));
        come += come < wanted && war::setOut(ally, TEAM_ARMY_DEFENS, homeOf(host), SHARE, room / 2);
    }
    return come;
}

bool call(const Player& leader, MarchStatus status, Tile target, std::chrono::minutes wait)
{
    return war::setOut(leader, status, target, SHARE, capacityOf(leader, RALLY_FLAG) / 2, {.wait = wait});
}

bool callAgainst(const Player& leader, const Player& target, std::chrono::minutes wait)
{
    return call(leader, TEAM_WAIT, homeOf(target), wait);
}

// Of those who have been left in peace today.
bool callOnNearestEnemy(const Player& leader, std::chrono::minutes wait)
{
    for (const Player& enemy : enemiesOf(leader))
        if (tally(enemy, "facedRally", ANY_SUBJECT, today(enemy)) == 0 && callAgainst(leader, enemy, wait))
            return true;
    return false;
}

// --- Habits ---

void takePart(Player& neighbour)
{
    const std::int64_t own = alliance::idOf(neighbour);
    for (const Rally& rally : all(neighbour.world()))
        if (const Player there = neighbour.on(rally.link); rally.alliance == own && findCity(there)) {
            join(there, rally);
            return;
        }
    for (const Player& person : alliance::presentMembers(neighbour.world(), own))
        if (tally(person, "calledToRally", ANY_SUBJECT, today(person)) < CALLS_A_DAY &&
            callOnNearestEnemy(neighbour, NEIGHBOURS_WAIT)) {
            gatherAround(neighbour, 1);
            return did(person, "calledToRally");
        }
}

void help(Player& person)
{
    if (!war::marchesAgainst(person).empty())
        sendHelp(person, HELPERS);
}

// The strongest who can comes with his whole army: half of it might not beat the occupiers.
void rescue(Player& person)
{
    if (!alliance::isCaptive(person))
        return;
    std::multimap<std::int64_t, Player, std::greater<>> sorted;
    for (const Player& ally : alliesOf(person)) {
        for (const March& march : war::marchesOf(ally))
            if (march.status == EXPED_STATE_OCC && march.target == homeOf(person))
                return; // one is on his way
        sorted.emplace(powerOf(ally), ally);
    }
    for (const auto& [power, ally] : sorted)
        if (war::setOut(ally, EXPED_STATE_OCC, homeOf(person), 1))
            return;
}

// --- Set-up ---

void setUpCall(Player& player, Words& words)
{
    const std::string_view who = words.atEnd() ? "" : words.word();
    if (!who.empty() && who != "ally" && who != "foe")
        throw SetupMistake{"WHO is ally or foe"};
    dropShield(player);
    for (const Player& neighbour : neighboursOf(player.world()))
        dropShield(neighbour);
    for (const Player& leader : who.empty()     ? std::vector{player}
                                : who == "ally" ? alliesOf(player)
                                                : enemiesOf(player))
        if (who == "foe" ? callAgainst(leader, player, 5min) : callOnNearestEnemy(leader, 5min)) {
            gatherAround(leader, who.empty() ? 0 : JOINERS);
            return;
        }
    throw SetupMistake{"no such rally can be called"};
}

void setUpHelp(Player& player, Words& words)
{
    if (const std::int64_t wanted = words.number(); sendHelp(player, wanted) < wanted)
        throw SetupMistake{"not so many allies can come"};
}

const Feature feature({
    .name = "neighbours' rallies",
    .hooks = {Habit{.name = "rally",
                    .turn = takePart,
                    .answers = "callRally",
                    .answer = [](Player& leader) { gatherAround(leader, JOINERS); }},
              Habit{.name = "help against raids", .answers = "raided", .answer = help},
              Habit{.name = "help against rallies", .answers = "facedRally", .answer = help},
              Habit{.name = "rescue", .answers = "allianceChat", .answer = rescue},
              Setup{"rally", "[WHO]",
                    "the lord or an ally calls a rally on a neighbour, or a foe one on the lord", setUpCall},
              Setup{"reinforcements", "COUNT", "so many allied neighbours reinforce the city", setUpHelp}},
});

} // namespace

void callNeighbours(const Player& leader, MarchStatus status, Tile target)
{
    if (call(leader, status, target, NEIGHBOURS_WAIT))
        gatherAround(leader, JOINERS);
}

} // namespace realm::rally
