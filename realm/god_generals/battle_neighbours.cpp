// The neighbours fight on both sides, once a person has looked at the battle.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/god_generals/battle.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/errands.hpp"

namespace realm::god_battle {
namespace {

constexpr int ON_A_SIDE = 4;
constexpr double SHARE = 0.4; // of a neighbour's army

// Where a person may choose the side, it is left to him.
bool isLedByNeighbours(World& world, std::int64_t id)
{
    return std::ranges::none_of(alliance::membersOf(world, id), [](const Player& member) {
        return !isNeighbour(member) && maySignUp(member);
    });
}

// Each takes the side that has fewer.
void signUp(World& world, const Battle& battle)
{
    std::array<int, 2> signedUp{};
    std::vector<std::int64_t> undecided;
    for (const Alliance& each : alliance::all(world))
        if (const std::optional<Side> side = sideOf(world, battle, each.id))
            ++signedUp[*side];
        else if (isLedByNeighbours(world, each.id))
            undecided.push_back(each.id);
    for (const std::int64_t id : undecided) {
        const Side side = signedUp[0] <= signedUp[1] ? 0 : 1;
        signedUp[side] += !world.act(alliance::leaderOf(world, id).id(), MsgCode::HERO_FIGHT_ADD,
                                     JsonWriter().member("heroId", battle.row->sides[side].heroId));
    }
}

bool isMustered(const Player& lord)
{
    return std::ranges::any_of(war::marchesOf(lord), [](const war::March& march) {
        return march.status == GODGENERAL_BATTLE_MASS || march.status == HERO_FIGHT_LINE_WAIT;
    });
}

} // namespace

void musterNeighbours(World& world, const Battle& battle)
{
    signUp(world, battle);
    std::array<int, 2> sent{};
    std::vector<std::pair<Player, Side>> atHome;
    for (const Player& lord : neighboursOf(world))
        if (const std::optional<Side> side = sideOf(world, battle, alliance::idOf(lord))) {
            if (isMustered(lord))
                ++sent[*side];
            else
                atHome.emplace_back(lord, *side);
        }
    for (const auto& [lord, side] : atHome)
        if (sent[side] < ON_A_SIDE)
            sent[side] += war::setOut(lord, GODGENERAL_BATTLE_MASS, battle.forts[side], SHARE);
}

} // namespace realm::god_battle
