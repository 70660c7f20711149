// The neighbours follow each attempt of a person in a trial, so they never win one without him. Where one of
// them leads, he opens the trials for the people of his alliance.
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/errands.hpp"

namespace realm::gods {
namespace {

constexpr int FOLLOWERS = 2;
constexpr double SHARE = 0.5;               // of a neighbour's army
constexpr std::int64_t MOST_SOLDIERS = 150; // the trial is left to the people

void follow(Player& person)
{
    World& world = person.world();
    const std::int64_t own = alliance::idOf(person);
    int sent = 0;
    for (const alliance::HeldFort& fort : alliance::fortsOf(world, own))
        for (const Player& ally : alliance::membersOf(world, own))
            if (sent < FOLLOWERS && isNeighbour(ally))
                sent += war::setOut(ally, HERO_EXPER, {fort.row->x, fort.row->y}, SHARE, MOST_SOLDIERS);
}

void openTrial(Player& neighbour)
{
    World& world = neighbour.world();
    const std::int64_t own = alliance::idOf(neighbour);
    if (own == 0 || alliance::presentMembers(world, own).empty())
        return;
    const Player leader = alliance::leaderOf(world, own);
    if (!isNeighbour(leader))
        return;
    for (const alliance::HeldFort& fort : alliance::fortsOf(world, own))
        if (!world.act(leader.id(), MsgCode::WORLD_FORT_HERO_OPEN, entryAt({fort.row->x, fort.row->y})))
            return;
}

const Feature feature({
    .name = "neighbours' trials",
    .hooks = {Habit{.name = "trial", .turn = openTrial, .answers = "godTrial", .answer = follow}},
});

} // namespace
} // namespace realm::gods
