// Who leads a rally can dismiss it, send a member home or, with a horn of retreat, turn it round.
#include "data/config/march_speed.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"
#include "realm/rally/stages.hpp"

namespace realm::rally {
namespace {

using war::March;
using war::MarchKind;

// His own march, while it waits.
March requireLeader(const Player& player, const Json& content)
{
    const March march = leaderOf(player.world(), require(player.world(), content["teamId"].toInt()));
    if (march.lord != player.id())
        throw Refusal{"TEAM_NOT_LEADER"};
    if (!waits(march))
        throw Refusal{"TEAM_RUNNING"};
    return march;
}

void dismiss(Player& player, const Json& content)
{
    March march = requireLeader(player, content);
    war::disband(player.world(), march);
}

// A reinforcement of his city, or a member of his rally.
void sendBack(Player& player, const Json& content)
{
    std::optional<March> march = war::findMarch(player.world(), MarchId(content["armyId"].toInt()));
    if (!march)
        throw Refusal{"TEAM_ARMY_NOTFOUND"};
    if (std::ranges::count(reinforcementsOf(player), march->id, &March::id) == 0) {
        if (march->rally == 0 || march->rally != requireLeader(player, content).rally)
            throw Refusal{"TEAM_ARMY_NOTFOUND"};
        if (leads(*march))
            throw Refusal{"TEAM_LEADER"};
    }
    war::turnHome(player.world(), *march);
    player.send(MsgCode::WORLD_TEAM_REJECT_ARMY, JsonWriter().member("teamId", content["teamId"].toInt()));
}

// Turning a rally round takes a horn of retreat; who holds a place goes for nothing.
void callBack(Player& player, const Json& content)
{
    March march = war::ownMarch(player, content["auid"]);
    const MarchKind::Way way = war::kindOf(march).way;
    if (way == MarchKind::Home)
        throw Refusal{"ARMY_RETURNING"};
    if (way == MarchKind::Out) {
        if (!leads(march) || waits(march))
            throw Refusal{leads(march) ? "TEAM_LEADER" : "TEAM_NOT_LEADER"};
        const auto& ways = player.config().all<MarchSpeedRow>();
        const MarchSpeedRow& horn = *std::ranges::find_if(ways, &MarchSpeedRow::isAdvanceReturn);
        if (content["useGem"].toBool())
            payDiamonds(player, horn.gem);
        else
            take(player, {{horn.itemId, 1}}, Process::ItemUsed);
    }
    war::turnHome(player.world(), march);
}

const Feature feature({
    .name = "rally orders",
    .requests = {{MsgCode::WORLD_TEAM_RELEASE, dismiss},
                 {MsgCode::WORLD_TEAM_REJECT_ARMY, sendBack},
                 {MsgCode::WORLD_TEAM_CALL_BACK, callBack}},
});

} // namespace
} // namespace realm::rally
