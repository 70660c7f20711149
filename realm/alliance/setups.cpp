#include "realm/setups.hpp"

#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"

namespace realm::alliance {
namespace {

void enter(Player& player, Words& words)
{
    const std::string name(words.rest());
    const std::optional<Alliance> alliance = findByName(player.world(), name);
    if (idOf(player) != 0)
        throw SetupMistake{"the lord is in an alliance already"};
    if (alliance)
        join(player, alliance->id);
    else
        establish(player, {.name = name});
}

void setRank(Player& player, Words& words)
{
    const std::int64_t rank = words.number();
    const Alliance alliance = require(player);
    if (rank < DEGREE_LEADER || rank > DEGREE_MEMBER || degreeOf(player) == DEGREE_LEADER)
        throw SetupMistake{"ranks go from 1 to 4, and a leader keeps his"};
    if (rank == DEGREE_LEADER)
        makeLeader(player);
    else
        setDegree(player, Degree(rank));
    tellMemberList(player.world(), alliance.id);
}

void raiseLevel(Player& player, Words& words)
{
    const std::int64_t level = words.number();
    if (level > std::int64_t(player.config().all<AllianceLevelRow>().size()))
        throw SetupMistake{"there is no such level"};
    for (Alliance alliance = require(player); alliance.level < level; alliance = require(player))
        gainExp(player.world(), alliance.id, levelOf(player.world(), alliance).exp - alliance.exp);
}

void beExpelled(Player& player, Words&)
{
    const Player leader = leaderOf(player.world(), require(player).id);
    insist(player.world().act(leader.id(), MsgCode::FAMILY_KICK, JsonWriter().member("uid", player.id())));
}

void beInvited(Player& player, Words& words)
{
    const std::optional<Alliance> alliance = findByName(player.world(), words.rest());
    if (!alliance)
        throw SetupMistake{"no alliance has that name"};
    const Player leader = leaderOf(player.world(), alliance->id);
    insist(player.world().act(leader.id(), MsgCode::FAMILY_REQUEST, JsonWriter().member("uid", player.id())));
}

const Feature feature({
    .name = "alliance set-ups",
    .hooks = {Setup{"alliance", "NAME", "joins the alliance of that name, or founds it", enter},
              Setup{"alliance-rank", "RANK", "1 leader, 2 deputy, 3 officer, 4 member", setRank},
              Setup{"alliance-level", "LEVEL", "raises the alliance to that level", raiseLevel},
              Setup{"alliance-expelled", "", "its leader expels the lord", beExpelled},
              Setup{"alliance-invites", "NAME", "that alliance invites the lord", beInvited}},
});

} // namespace
} // namespace realm::alliance
