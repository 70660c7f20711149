// The marches of a trial. Nobody dies in one.
#include "realm/deeds.hpp"
#include "realm/god_generals/trials.hpp"
#include "realm/mail/mail.hpp"
#include "realm/war/battle.hpp"
#include "rules/troops.hpp"

namespace realm::gods {
namespace {

using war::March;

constexpr Millis REST = 10min;
constexpr int BLOWS_IN_AN_ATTEMPT = 2;
constexpr std::int64_t FRIENDSHIP_OF_A_KILL = 250;
constexpr MailTemplateId MAIL_LAYERS{3302};
constexpr std::int64_t GODS_AMONG_SOLDIERS = 6000; // and the type of each: his row there
constexpr NoticeId TRIAL_WON{524};

std::int64_t check(const Player& player, const March& march)
{
    requireTrial(player, march.target);
    return 0;
}

void depart(const Player& player, March& march)
{
    const Trial trial = requireTrial(player, march.target);
    Challenger who = challengerOf(player, trial);
    if (who.attempts >= ATTEMPTS)
        throw Refusal{"TRIAL_NO_ATTEMPTS"};
    if (who.restsUntil > player.now())
        throw Refusal{"EXPER_COLDING"};
    ++who.attempts;
    who.restsUntil = player.now() + REST;
    keep(player.world(), trial, who);
}

std::int64_t blowsOf(World& world, const March& march, double bonus)
{
    const double attack = war::attackOf(world.config(), war::partyOf(world, march));
    return wholePart(attack * BLOWS_IN_AN_ATTEMPT * (1 + bonus));
}

// What is left of a blow when a layer falls goes on into the next. Returns how much has told.
std::int64_t wound(Trial& trial, std::int64_t blows)
{
    std::int64_t damage = 0;
    while (damage < blows && trial.hp > 0) {
        const std::int64_t part = std::min(blows - damage, trial.hp);
        damage += part;
        trial.hp -= part;
        if (trial.hp == 0 && ++trial.kills < trial.god->bossnum)
            trial.hp = trial.god->hp;
    }
    return damage;
}

// They are those of the present friendship, which the hall shows and which may have grown in this trial.
void rewardLayers(World& world, const Trial& trial, int layers)
{
    ItemAmounts items;
    for (const ItemId item : friendshipOf(world, trial.allianceId, trial.god->herotype).god->pilesRewards)
        items.emplace_back(item, layers);
    for (const Challenger& each : standingsOf(world, trial))
        mail({world, each.lord}, MAIL_LAYERS, items, {concat(trial.kills)});
    befriend(world, trial.allianceId, trial.god->herotype, FRIENDSHIP_OF_A_KILL * trial.god->level * layers);
}

// His health stands for soldiers.
void reportAttempt(World& world, const March& march, const Trial& trial, std::int64_t damage, bool felled)
{
    const war::Party god{.name = concat("npc_hero:", trial.god->id.number()),
                         .level = int(trial.god->id.number()),
                         .home = march.target,
                         .soldiers = {{SoldierId(GODS_AMONG_SOLDIERS + trial.god->herotype), trial.hp}}};
    war::report(&war::HearsOfWar::battle, world,
                war::BattleReport{.place = march.place(),
                                  .ground = FightKind::GodTrial,
                                  .attackersWon = true,
                                  .attackers = {war::unharmed(war::partyOf(world, march))},
                                  .defenders = {war::unharmed(god)},
                                  .worn = damage,
                                  .taken = felled});
}

void arrive(Player& player, March& march)
{
    World& world = player.world();
    Trial trial = requireTrial(player, march.target);
    const int killsBefore = trial.kills;
    const std::int64_t damage = wound(trial, blowsOf(world, march, trial.bonus()));
    Challenger who = challengerOf(player, trial);
    who.damage += damage;
    keep(world, trial, who);
    keep(world, trial);
    did(player, "godTrial", 1, trial.god->herotype);
    reportAttempt(world, march, trial, damage, trial.kills > killsBefore);
    if (trial.kills > killsBefore)
        rewardLayers(world, trial, trial.kills - killsBefore);
    if (trial.kills > 0)
        for (const Challenger& each : standingsOf(world, trial))
            noteTrialWon({world, each.lord}, *trial.god);
    if (trial.hp == 0) {
        proclaim(player, TRIAL_WON,
                 {concat(trial.fort->id.number()), concat(trial.god->id.number()), concat(trial.kills),
                  concat(standingsOf(world, trial).size())});
        end(world, trial);
    }
    war::turnHome(world, march);
}

const Feature feature({
    .name = "god attempts",
    .hooks = {war::MarchKind{.status = HERO_EXPER, .check = check, .depart = depart, .arrive = arrive}},
});

} // namespace
} // namespace realm::gods
