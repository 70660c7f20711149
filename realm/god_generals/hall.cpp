// What a fort's hall shows of the god-generals, their trials and who has struck them.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/forts/forts.hpp"
#include "realm/god_generals/trials.hpp"
#include "realm/lord.hpp"

namespace realm::gods {
namespace {

constexpr std::int64_t DAMAGE_FOR_A_POINT = 100;

std::int64_t leftUntil(const Player& player, Millis moment)
{
    return std::max(0ms, moment - player.now()).count();
}

void writeProgress(const Player& player, const Trial& trial, JsonWriter& entry)
{
    entry.member("tm", leftUntil(player, trial.ends))
        .member("hp", trial.hp)
        .member("nowNum", trial.layer())
        .member("allNum", trial.god->bossnum)
        .member("addHurt", trial.bonus());
}

JsonWriter describeGod(const Player& player, int herotype)
{
    const Alliance own = alliance::of(player).value_or(Alliance());
    const auto [god, exp] = friendshipOf(player.world(), own.id, herotype);
    const std::optional<Trial> trial = trialOf(player.world(), own.id, herotype);
    JsonWriter entry;
    entry.member("id", god->id).member("lv", god->level).member("exp", exp).member("active", own.activity);
    entry.member("own", int(holdsFortOf(player, herotype))).member("st", int(trial.has_value()));
    if (!trial)
        return entry.member("allNum", god->bossnum);
    const Challenger who = challengerOf(player, *trial);
    entry.member("stid", trial->god->id).member("x", trial->fort->x).member("y", trial->fort->y);
    entry.member("nm", ATTEMPTS - who.attempts).member("ct", leftUntil(player, who.restsUntil));
    writeProgress(player, *trial, entry);
    return entry;
}

void showHall(Player& player, const Json& content)
{
    const int here = forts::fortNamedBy(player.world(), content).row->herotype;
    std::vector<JsonWriter> list;
    for (int type = 1; type <= GOD_GENERAL_TYPES; ++type)
        list.emplace_back(describeGod(player, type)).member("cur", int(type == here));
    player.send(MsgCode::WORLD_FORT_HERO_GENERAL, JsonWriter().member("list", list));
    forts::tellHolders(player);
}

void showRanks(Player& player, const Json& content)
{
    const Trial trial = requireTrial(player, forts::fortNamedBy(player.world(), content).tile());
    const Challenger own = challengerOf(player, trial);
    JsonWriter reply;
    reply.member("id", trial.god->id).member("cnm", ATTEMPTS - own.attempts);
    reply.member("cd", leftUntil(player, own.restsUntil));
    writeProgress(player, trial, reply);
    std::vector<JsonWriter> list;
    for (const Challenger& each : standingsOf(player.world(), trial)) {
        JsonWriter& entry = list.emplace_back();
        entry.member("rk", std::ssize(list)).member("nm", nameOf({player.world(), each.lord}));
        entry.member("ht", each.damage);
        if (each.lord == player.id())
            reply.member("mrk", entry);
    }
    player.send(MsgCode::WORLD_FORT_HERO_RANK, reply.member("list", list));
}

void showLastTrial(Player& player, const Json& content)
{
    World& world = player.world();
    JsonWriter reply;
    if (const auto trial = trialOf(world, alliance::require(player).id, int(content["type"].toInt()), true)) {
        std::vector<std::string> rows;
        for (const Challenger& each : standingsOf(world, *trial)) {
            const Player lord(world, each.lord);
            rows.push_back(concat(each.lord, ',', nameOf(lord), ',', levelOf(lord), ',', each.damage, ',',
                                  each.damage / DAMAGE_FOR_A_POINT));
        }
        reply.member("id", trial->god->id).member("nm", trial->god->id).member("tm", trial->opened() / 1s);
        reply.member("kn", trial->kills).member("nowNum", trial->layer());
        reply.member("allNum", trial->god->bossnum).member("dt", rows);
    }
    player.send(MsgCode::WORLD_FORT_HERO_HOSTORY_GENERAL, reply);
}

void writeFort(const Player& viewer, const FortRow& fort, JsonWriter& entry)
{
    const World& world = viewer.world();
    entry.member("start", int(trialAt(world, fort, alliance::holderOf(world, fort.id)).has_value()));
}

const Feature feature({
    .name = "god hall",
    .requests = {{MsgCode::WORLD_FORT_HERO_GENERAL, showHall},
                 {MsgCode::WORLD_FORT_HERO_RANK, showRanks},
                 {MsgCode::WORLD_FORT_HERO_HOSTORY_GENERAL, showLastTrial}},
    .hooks = {forts::InEntry{writeFort}},
});

} // namespace
} // namespace realm::gods
