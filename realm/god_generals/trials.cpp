/*
 * Runs an alliance's trials from opening to ranks. A request passes the checks in open, begin
 * writes the row and sets a timer, and end closes the row and mails the rewards when the timer
 * runs out or the fort changes hands. The state lies in two tables and is read afresh into Trial
 * and Challenger values, so a changed value counts only once it is handed to keep. An alliance has
 * at most one running and one finished trial of a herotype; the finished one stays for the daily
 * limit.
 */
#include "realm/god_generals/trials.hpp"

#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/deeds.hpp"
#include "realm/forts/forts.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"

namespace realm::gods {
namespace {

constexpr std::string_view TRIAL_ENDS = "trial ends";
constexpr std::int64_t ACTIVITY_TO_OPEN = 100; // its refusal names it
constexpr MailTemplateId MAIL_RANK{3303};
constexpr NoticeId TRIAL_OPENED{523};

// Checks only that no trial of this herotype runs. Who holds the fort and who may open it are left
// to the caller.
void begin(World& world, const FortRow& fort, std::int64_t allianceId)
{
    // An alliance with two forts of one herotype can fight at only one of them at a time. The
    // refusal tells whether the trial runs here or at the other.
    if (const std::optional<Trial> running = trialOf(world, allianceId, fort.herotype))
        throw Refusal{running->fort == &fort ? "EXPER_IS_STARTED" : "EXPER_START_EXISTS"};
    // The row keeps this god-general's id and a copy of his hp, so a friendship that changes
    // during the trial doesn't swap the opponent.
    const GodGeneralRow& god = *friendshipOf(world, allianceId, fort.herotype).god;
    const Millis ends = world.now() + TRIAL_LASTS;
    world.db().run("INSERT INTO god_trial VALUES (NULL, ?, ?, ?, ?, ?, 0, ?, 0)", allianceId, fort.herotype,
                   fort.id.number(), god.id.number(), ends.count(), god.hp);
    // The timer carries the fort's number, not the trial's: runOut has to find the trial through
    // the alliance that holds the fort by then.
    world.setTimer(TRIAL_ENDS, fort.id.number(), ends);
    showCell(world, {{fort.x, fort.y}});
}

// Does nothing where the holder has no running trial at this very fort, so it can be called for a
// fort without one. The unnamed last id is ignored, and its default lets runOut leave it out.
void endAt(World& world, const FortRow& fort, std::int64_t holder, std::int64_t = 0)
{
    if (const std::optional<Trial> trial = trialAt(world, fort, holder))
        end(world, *trial);
}

void runOut(World& world, std::int64_t fort)
{
    endAt(world, world.config()[FortId(fort)], alliance::holderOf(world, FortId(fort)));
}

// A castellan may open only at his own fort, a leader or deputy at whichever fort is passed. The
// last line doesn't look at the fort, so open checks the holder first.
bool mayOpen(const Player& member, const FortRow& fort)
{
    const Degree degree = alliance::degreeOf(member);
    for (const alliance::HeldFort& held : alliance::fortsOf(member.world(), alliance::idOf(member)))
        if (held.row == &fort && held.castellan == member.id())
            return true;
    return degree == DEGREE_LEADER || degree == DEGREE_DEPUTY;
}

void open(Player& player, const Json& content)
{
    World& world = player.world();
    const forts::Fort fort = forts::fortNamedBy(world, content);
    if (fort.holder != alliance::require(player).id)
        throw Refusal{"NOT_USER_FORTRESS"};
    if (!mayOpen(player, *fort.row))
        throw Refusal{"EXPER_NOT_DEGREE"};
    // Looks up the finished trial only, as begin refuses while one runs. The day of opening
    // counts, not that of the end: with ends at 04:00, opened() gives 20:00 of the evening before.
    const std::optional<Trial> last = trialOf(world, fort.holder, fort.row->herotype, true);
    if (last && dayOf(last->opened()) == dayOf(world.now()))
        throw Refusal{"TRIAL_ONCE_A_DAY"};
    begin(world, *fort.row, fort.holder);
    if (alliance::require(player).activity < ACTIVITY_TO_OPEN)
        throw Refusal{"TRIAL_NEEDS_ACTIVITY"};
    alliance::changeActivity(world, fort.holder, -ACTIVITY_TO_OPEN);
    proclaim(player, TRIAL_OPENED,
             {concat(fort.row->id.number()), concat(friendOf(player, fort.row->herotype).id.number())});
    player.send(MsgCode::WORLD_FORT_HERO_OPEN, entryAt(fort.tile()).member("st", 1));
}

void setUpTrial(Player& player, Words& words)
{
    // Goes straight to begin, past the rank, the daily limit and the activity that open asks for.
    const FortRow& fort = words.row<FortRow>(player.config());
    const std::int64_t own = alliance::require(player).id;
    // begin doesn't look at the holder, but runOut finds a trial only through him. Without the
    // hand-over, the timer would miss this one.
    if (alliance::holderOf(player.world(), fort.id) != own)
        alliance::handFortTo(player.world(), fort.id, own);
    begin(player.world(), fort, own);
}

void forgetDissolved(World& world, std::int64_t id)
{
    // Challengers go first, since they are found through the trial rows that the next statement
    // deletes.
    world.db().run("DELETE FROM god_challenger WHERE trial IN (SELECT id FROM god_trial WHERE alliance = ?)",
                   id);
    world.db().run("DELETE FROM god_trial WHERE alliance = ?", id);
}

// The sweeps at the end of the tables drop what belongs to alliances that no longer exist, again
// challengers before trials. endAt hangs on the hand-over, so a trial ends early with the loss of
// its fort.
const Feature feature({
    .name = "god trials",
    .tables = {"CREATE TABLE god_trial (id INTEGER PRIMARY KEY, alliance INTEGER, type INTEGER, fort INTEGER,"
               " god INTEGER, ends INTEGER, kills INTEGER, hp INTEGER, is_over INTEGER)",
               "CREATE TABLE god_challenger (trial INTEGER, lord INTEGER, damage INTEGER, attempts INTEGER,"
               " rests_until INTEGER, PRIMARY KEY (trial, lord))",
               "CREATE TABLE god_friend (alliance INTEGER, type INTEGER, god INTEGER, exp INTEGER,"
               " PRIMARY KEY (alliance, type))",
               "DELETE FROM god_challenger WHERE trial IN"
               " (SELECT id FROM god_trial WHERE alliance NOT IN (SELECT id FROM alliance))",
               "DELETE FROM god_trial WHERE alliance NOT IN (SELECT id FROM alliance)",
               "DELETE FROM god_friend WHERE alliance NOT IN (SELECT id FROM alliance)"},
    .requests = {{MsgCode::WORLD_FORT_HERO_OPEN, open}},
    .realmTimers = {{TRIAL_ENDS, runOut}},
    .hooks = {alliance::FortHandedOver{endAt}, alliance::Dissolved{forgetDissolved},
              Setup{"trial", "FORT", "the alliance holds that fort, and its trial begins", setUpTrial},
              Setup{"alliance-activity", "POINTS", "the alliance has more to open trials with",
                    [](Player& player, Words& words) {
                        alliance::changeActivity(player.world(), alliance::require(player).id,
                                                 words.number());
                    }}},
});

} // namespace

// The first row is enough: begin refuses a second running trial, and end deletes the former
// finished one. The fort and god pointers lead into the config and aren't owned by the Trial.
std::optional<Trial> trialOf(const World& world, std::int64_t allianceId, int herotype, bool isOver)
{
    for (const DbRow& row : world.db().query("SELECT id, fort, god, ends, kills, hp FROM god_trial WHERE "
                                             "alliance = ? AND type = ? AND is_over = ?",
                                             allianceId, herotype, int(isOver)))
        return Trial{row.integer(0),
                     allianceId,
                     &world.config()[FortId(row.integer(1))],
                     &world.config()[GodGeneralId(row.integer(2))],
                     Millis(row.integer(3)),
                     int(row.integer(4)),
                     row.integer(5),
                     isOver};
    return {};
}

std::optional<Trial> trialAt(const World& world, const FortRow& fort, std::int64_t allianceId)
{
    const std::optional<Trial> trial = trialOf(world, allianceId, fort.herotype);
    // Compares addresses, so the fort passed in has to be the config's own row and not a copy.
    return trial && trial->fort == &fort ? trial : std::nullopt;
}

Trial requireTrial(const Player& member, Tile place)
{
    const FortRow* const fort = member.config().find(fortAt(place.x, place.y));
    if (!fort)
        throw Refusal{"NOT_FOUND_FORTRESS"};
    const std::optional<Trial> trial = trialAt(member.world(), *fort, alliance::require(member).id);
    if (!trial)
        throw Refusal{"ONT_OPEN_EXPER"};
    return *trial;
}

// The other columns stay as begin wrote them. Leave ends alone even when a trial finishes early,
// as opened() is reckoned from it.
void keep(const World& world, const Trial& trial)
{
    world.db().run("UPDATE god_trial SET ends = ?, kills = ?, hp = ?, is_over = ? WHERE id = ?",
                   trial.ends.count(), trial.kills, trial.hp, int(trial.isOver), trial.id);
}

void end(World& world, Trial trial)
{
    // Has to come before isOver is saved, or this query could find the trial that is just ending
    // and delete it. For the same reason, pass only a trial that still runs.
    if (const std::optional<Trial> former = trialOf(world, trial.allianceId, trial.god->herotype, true)) {
        world.db().run("DELETE FROM god_challenger WHERE trial = ?", former->id);
        world.db().run("DELETE FROM god_trial WHERE id = ?", former->id);
    }
    trial.isOver = true;
    // Saves the kills and hp of the passed value too, so a caller needn't keep them first.
    keep(world, trial);
    // A trial can end before its time, and its timer would otherwise still be waiting for this
    // fort.
    world.stopTimer(TRIAL_ENDS, trial.fort->id.number());
    int rank = 0;
    for (const Challenger& each : standingsOf(world, trial)) {
        ++rank;
        mail({world, each.lord}, MAIL_RANK, trialRewardOf(world.config(), *trial.god, rank),
             {concat(trial.kills), concat(rank)});
    }
    showCell(world, {{trial.fort->x, trial.fort->y}});
}

std::vector<Challenger> standingsOf(const World& world, const Trial& trial)
{
    std::vector<Challenger> standings;
    // Who has done no damage gets no rank and so no mail. Equal damage goes by the lower lord id:
    // lords 9 and 4 with 500 each come out as 4, then 9.
    for (const DbRow& row : world.db().query("SELECT lord, damage FROM god_challenger WHERE trial = ? AND "
                                             "damage > 0 ORDER BY damage DESC, lord",
                                             trial.id))
        standings.push_back({row.integer(0), row.integer(1)});
    return standings;
}

Challenger challengerOf(const Player& player, const Trial& trial)
{
    // A lord without a row gets zeros for damage, attempts and rest. Nothing is stored for him
    // until keep.
    for (const DbRow& row : player.db().query(
             "SELECT damage, attempts, rests_until FROM god_challenger WHERE trial = ? AND lord = ?",
             trial.id, player.id()))
        return {player.id(), row.integer(0), int(row.integer(1)), Millis(row.integer(2))};
    return {player.id()};
}

void keep(const World& world, const Trial& trial, const Challenger& who)
{
    // Replaces the whole row, so start from challengerOf. A value from standingsOf has only lord
    // and damage, and would wipe the attempts and the rest.
    world.db().run("INSERT OR REPLACE INTO god_challenger VALUES (?, ?, ?, ?, ?)", trial.id, who.lord,
                   who.damage, who.attempts, who.restsUntil.count());
}

} // namespace realm::gods
