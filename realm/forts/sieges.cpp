// An attack on a fort meets the soldiers who are stationed there, then its guards wave by wave, and who is
// left wears down its walls. What it has lost it lacks for an hour, so an alliance can take it in several
// marches.
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/forts/forts.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/setups.hpp"
#include "realm/war/battle.hpp"
#include "rules/troops.hpp"

namespace realm::forts {
namespace {

using war::March;

// With TIERS_ABOVE_RING this sizes the guards: a wave in ring 3 has 1000 * 3 = 3000 soldiers of
// tier 3 + 3 = 6.
constexpr std::int64_t IN_A_WAVE = 1000; // times the fort's ring
constexpr int TIERS_ABOVE_RING = 3;
constexpr std::int64_t SHARE_OF_A_RING = 50; // contribution, for each member
// The hour runs from the first attack on a whole fort, and later marches don't prolong it.
constexpr Millis MENDS_AFTER = 1h, PROTECTED_FOR = 2h;

constexpr int OCCUPIED = 97; // the notice that the map shows as a banner
constexpr NoticeId FORT_TAKEN{501}, FORT_STORMED{507};
constexpr MailTemplateId MAIL_OF_A_FORT{22}, MAIL_OF_ITS_TREASURY{25};

// Gives a copy, so what is changed in it lasts only once keepAndTell has saved it.
Fort fortOn(const World& world, const Cell& cell)
{
    return fortOf(world, world.config()[fortAt(cell.centre.x, cell.centre.y)]);
}

// The first rule that is broken decides which alert the player sees. The checks of other features
// come last, so they run only for a fort that these rules leave open.
std::int64_t checkFort(const Player& attacker, const Cell& cell)
{
    const World& world = attacker.world();
    const Fort fort = fortOn(world, cell);
    const std::int64_t own = alliance::require(attacker).id;
    if (alliance::isCaptive(attacker))
        throw Refusal{"CAPTINEING"};
    if (fort.holder == own)
        throw Refusal{"FORTRESS_FAMILY"};
    // The rings open from the lowest number up: with 2 of them open, a fort of ring 2 passes and
    // one of ring 3 is refused.
    if (fort.row->huan > openRims(world))
        throw Refusal{"FORTRESS_RING_SHUT"};
    if (fort.stateAt(world.now()) == FORT_PROTECTED)
        throw Refusal{"FORTRESS_PROTECTED"};
    if (!alliance::hasRoomFor(world, own, *fort.row))
        throw Refusal{"FORTRESS_NO_ROOM"};
    for (const MayAttack& rule : hooks<MayAttack>())
        rule.check(attacker);
    return 0;
}

// The number of waves changes how many soldiers there are, not their tier: 3 waves in ring 2 are
// 1000 * 2 * 3 = 6000 of tier 5. With 0 waves the party has no soldiers, which breach uses to get
// a report without a fight.
war::Party guardsOf(const World& world, const Fort& fort, int waves)
{
    const FortRow& row = *fort.row;
    war::Party guards = war::wildParty(concat("npc_fort:", row.id.number()), fort.tile(),
                                       row.huan + TIERS_ABOVE_RING, IN_A_WAVE * row.huan * waves);
    // The lost share goes in as a negative bonus, so a share of 0.2 becomes -0.2.
    guards.properties["DefBigType5"] = -weakeningOf(world, row.huan);
    return guards;
}

// All its waves, as scouts count them.
war::Party garrisonOf(World& world, const Cell& cell)
{
    const Fort fort = fortOn(world, cell);
    return guardsOf(world, fort, fort.waves);
}

// Here fort is still as it was before it fell: its holder is the alliance that loses it, and
// wasTaken tells whether anybody had it earlier. The number of soldiers is passed in because the
// battles are over by now.
void fall(const Player& victor, const Fort& fort, std::span<const March> attackers, std::int64_t soldiers)
{
    World& world = victor.world();
    const FortRow& row = *fort.row;
    const Alliance own = alliance::require(victor);
    if (fort.holder != 0)
        alliance::log(world, fort.holder, AllianceLog::FortLost,
                      {inEachLanguage(row.name), own.shortName, nameOf(victor), concat(soldiers)});
    alliance::handFortTo(world, row.id, own.id);
    // keepAndTell doesn't save the holder, hence handFortTo as well. Fields that aren't named here
    // return to their defaults, so an abandonment that the former holder had begun ends, and no
    // mending time is carried over.
    keepAndTell(world, {.row = &row, .protectedUntil = world.now() + PROTECTED_FOR, .wasTaken = true});

    const std::string id = concat(row.id.number());
    // The whole alliance gets the deed and the mail, not only those who marched.
    for (const Player& member : alliance::membersOf(world, own.id)) {
        did(member, "occupy_fort", 1, row.huan);
        // Only the first alliance ever to take the fort gets its firstDrop. Later ones get
        // contribution by ring, such as 50 * 3 = 150 for each member in ring 3. The record saved
        // above already says wasTaken, but this copy doesn't.
        if (fort.wasTaken)
            mail(member, MAIL_OF_A_FORT, {{CONTRIBUTION, SHARE_OF_A_RING * row.huan}}, {id});
        else
            mail(member, MAIL_OF_ITS_TREASURY, row.firstDrop, {id});
    }
    chat::broadcast(world, FORT_TAKEN, {nameOf(victor), own.name, id});
    for (const March& march : attackers)
        world.send(march.lord, MsgCode::ROLE_NOTICE, JsonWriter().member("id", OCCUPIED));
}

// Each battle has its report; the last one is the one that the map shows.
bool beatDefenders(const Player& leader, Fort& fort, std::span<March> attackers)
{
    World& world = leader.world();
    std::vector<war::Party> lords = war::defendersAt(leader, cellAt(world, {fort.tile()}));
    // Parties without a lord are left out, because the guards fight below, one wave at a time. If
    // no stationed lord remains, that battle is skipped.
    std::erase_if(lords, [](const war::Party& party) { return party.lord == 0; });
    if (!lords.empty()) {
        const war::BattleReport result = war::battle(world, attackers, std::move(lords), FightKind::Fort);
        war::conclude(world, result);
        if (!result.attackersWon)
            return false;
    }
    // Each round either ends the attack or removes a wave, so the loop ends. The same attackers go
    // on from wave to wave.
    while (fort.waves > 0) {
        const war::BattleReport result =
            war::battle(world, attackers, {guardsOf(world, fort, 1)}, FightKind::Fort);
        if (!result.attackersWon) {
            war::conclude(world, result);
            return false;
        }
        // This changes the caller's fort, so beaten waves stay beaten even if the attack fails
        // later: of 5 waves, two won battles and a lost third leave 3. A beaten wave is only
        // reported, while conclude is for the battle that ends the attack.
        --fort.waves;
        war::report(&war::HearsOfWar::battle, world, result);
    }
    return true;
}

// Nobody is left to defend the walls, but what they lose is told as a battle.
void breach(const Player& leader, Fort& fort, std::span<March> attackers)
{
    World& world = leader.world();
    war::BattleReport result = war::battle(world, attackers, {guardsOf(world, fort, 0)}, FightKind::Fort);
    // The walls can't lose more than they have. With 500 left, blows of 800 wear down 500 and the
    // fort is taken, while blows of 300 leave 200.
    result.worn = std::min(fort.defense, war::blowsOf(world.config(), attackers));
    fort.defense -= result.worn;
    result.taken = fort.defense == 0;
    war::report(&war::HearsOfWar::battle, world, result);
}

// Needs at least one march, as the first one tells which fort is meant. The fort is loaded once,
// changed by the battles, and then either saved or handed over.
void storm(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    const std::int64_t soldiers = war::soldiersIn(attackers); // before the battle
    Fort fort = fortOn(world, cellAt(world, attackers.front().place()));
    // A mending time of 0 means that nobody has attacked since the fort was last whole. Only such
    // an attack sets the time and is announced, and only if somebody holds the fort. After attacks
    // at 12:00 and 12:40, the losses of both are made good at 13:00.
    if (fort.mendedAt == 0ms) {
        fort.mendedAt = world.now() + MENDS_AFTER;
        if (const std::optional<Alliance> holder = alliance::find(world, fort.holder))
            chat::broadcast(world, FORT_STORMED,
                            {alliance::require(leader).name, holder->name, inEachLanguage(fort.row->name)});
    }
    // Counted before the battle, so a repelled attack counts too. The neighbours read this tally,
    // by the fort's id, to see whom to follow and which forts others have claimed.
    did(leader, "stormFort", 1, fort.row->id.number());
    if (beatDefenders(leader, fort, attackers))
        breach(leader, fort, attackers);
    // Walls that still stand are saved with the waves that are left. A fallen fort isn't saved
    // here, since fall writes a new state for it.
    if (fort.defense > 0)
        keepAndTell(world, fort);
    else
        fall(leader, fort, attackers, soldiers);
}

// With no waves and a defense of 1, a single blow takes the fort unless lords are stationed there.
// The mending time is set as after a real attack, so storm neither starts a new hour nor announces
// the siege.
void setUpWeakFort(Player& player, Words& words)
{
    Fort fort = fortOf(player.world(), words.row<FortRow>(player.config()));
    fort.waves = 0;
    fort.defense = 1;
    fort.mendedAt = player.now() + MENDS_AFTER;
    keepAndTell(player.world(), fort);
}

// For "enemy" the loop doesn't stop at the first match, so the last other alliance in the list
// gets the fort. "none" passes on 0, which leaves it without a holder. Any other word, or "own"
// from a player without an alliance, ends in the mistake below.
void setUpHolder(Player& player, Words& words)
{
    const FortRow& row = words.row<FortRow>(player.config());
    const std::string_view whose = words.word();
    const std::int64_t own = alliance::idOf(player);
    std::int64_t holder = whose == "own" ? own : 0;
    for (const Alliance& other : alliance::all(player.world()))
        if (whose == "enemy" && other.id != own)
            holder = other.id;
    if (holder == 0 && whose != "none")
        throw SetupMistake{"there is no such alliance"};
    alliance::handFortTo(player.world(), row.id, holder);
}

// The war code reaches this file through the Target: checkFort may refuse an attack, garrisonOf is
// what scouts count, and storm fights it out.
const Feature feature({
    .name = "sieges",
    .hooks = {war::Target{POINT_FORT, FightKind::Fort, checkFort, garrisonOf, nullptr, storm},
              Setup{"fort", "ID own|enemy|none", "hands a fort to an alliance", setUpHolder},
              Setup{"fort-breach", "ID", "a fort has lost its guards and nearly all its walls",
                    setUpWeakFort}},
});

} // namespace

bool outweighsWave(const World& world, const Fort& fort, const SoldierCounts& soldiers)
{
    // Equal power is not enough. Only the soldiers are compared, so the weakening of the guards,
    // the lords stationed there and the walls don't count.
    return fort.waves == 0 ||
           powerOf(world.config(), soldiers) > powerOf(world.config(), guardsOf(world, fort, 1).soldiers);
}

} // namespace realm::forts
