#include "realm/god_generals/friendship.hpp"

#include "realm/alliance/alliance.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/chat/chat.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"

namespace realm::gods {
namespace {

void setUpFriendship(Player& player, Words& words)
{
    const int herotype = int(words.number());
    befriend(player.world(), alliance::require(player).id, herotype, words.number());
}

void forgetDissolved(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM god_friend WHERE alliance = ?", id);
}

// Its table is one of the trials'.
const Feature feature({
    .name = "god friendship",
    .hooks = {alliance::Dissolved{forgetDissolved},
              Setup{"friendship", "GOD POINTS", "a god-general grows fonder of the alliance",
                    setUpFriendship}},
});

} // namespace

Friendship friendshipOf(const World& world, std::int64_t allianceId, int herotype)
{
    const Config& config = world.config();
    Friendship friendship{godGeneralOf(config, herotype)};
    if (!friendship.god)
        throw Refusal{"UNKNOWN_DEFTYPE"};
    for (const DbRow& row : world.db().query(
             "SELECT god, exp FROM god_friend WHERE alliance = ? AND type = ?", allianceId, herotype))
        friendship = {&config[GodGeneralId(row.integer(0))], row.integer(1)};
    return friendship;
}

void befriend(const World& world, std::int64_t allianceId, int herotype, std::int64_t gain)
{
    Friendship now = friendshipOf(world, allianceId, herotype);
    now.exp += gain;
    while (const GodGeneralRow* const next = world.config().find(now.god->nextid)) {
        if (now.exp < next->exp)
            break;
        now = {next, now.exp - next->exp};
    }
    world.db().run("INSERT OR REPLACE INTO god_friend VALUES (?, ?, ?, ?)", allianceId, herotype,
                   now.god->id.number(), now.exp);
}

const GodGeneralRow& friendOf(const Player& member, int herotype)
{
    return *friendshipOf(member.world(), alliance::idOf(member), herotype).god;
}

bool holdsFortOf(const Player& member, int herotype)
{
    return std::ranges::any_of(
        alliance::fortsOf(member.world(), alliance::idOf(member)),
        [herotype](const alliance::HeldFort& held) { return held.row->herotype == herotype; });
}

void requireFortOf(const Player& member, int herotype)
{
    if (!holdsFortOf(member, herotype))
        throw Refusal{"NOT_USER_FORTRESS"};
}

void proclaim(const Player& lord, NoticeId notice, std::vector<Wording> values)
{
    const std::optional<Alliance> own = alliance::of(lord);
    values.insert(values.begin(), {own ? concat('[', own->shortName, ']') : std::string(), nameOf(lord)});
    chat::broadcast(lord.world(), notice, values);
}

} // namespace realm::gods
