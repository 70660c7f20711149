// An alliance opens a trial at one of its forts, and its members march against the god-general, layer by
// layer. Nobody dies in a trial.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/forts/forts.hpp"
#include "realm/god_generals/friendship.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"
#include "realm/war/battle.hpp"
#include "rules/troops.hpp"

namespace realm::gods {
namespace {

using war::March;

constexpr std::string_view TRIAL_ENDS = "trial ends";
constexpr Millis LASTS = 8h, REST = 10min;
constexpr std::int64_t ACTIVITY_TO_OPEN = 100; // its refusal names it
constexpr int ATTEMPTS = 5, BLOWS_IN_AN_ATTEMPT = 2;
constexpr double BONUS_OF_A_KILL = 0.05;
constexpr std::int64_t FRIENDSHIP_OF_A_KILL = 250, DAMAGE_FOR_A_POINT = 100;
constexpr MailTemplateId MAIL_LAYERS{3302}, MAIL_RANK{3303};
constexpr std::int64_t GODS_AMONG_SOLDIERS = 6000; // and the type of each: his row there
constexpr NoticeId TRIAL_OPENED{523}, TRIAL_WON{524};

struct Trial
{
    std::int64_t id = 0;
    std::int64_t allianceId = 0;
    const FortRow* fort = nullptr;      // never null
    const GodGeneralRow* god = nullptr; // as he was when it began; never null
    Millis ends{0};
    int kills = 0;
    std::int64_t hp = 0;
    bool isOver = false;

    [[nodiscard]] int layer() const { return std::min(kills + 1, god->bossnum); }
    [[nodiscard]] double bonus() const { return kills * BONUS_OF_A_KILL; }
};

struct Challenger
{
    std::int64_t lord = 0;
    std::int64_t damage = 0;
    int attempts = 0;
    Millis restsUntil{0};
};

std::optional<Trial> trialOf(const World& world, std::int64_t allianceId, int herotype, bool isOver = false)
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

void keep(const World& world, const Trial& trial)
{
    world.db().run("UPDATE god_trial SET ends = ?, kills = ?, hp = ?, is_over = ? WHERE id = ?",
                   trial.ends.count(), trial.kills, trial.hp, int(trial.isOver), trial.id);
}

// Who has struck, the best first.
std::vector<Challenger> standingsOf(const World& world, const Trial& trial)
{
    std::vector<Challenger> standings;
    for (const DbRow& row : world.db().query("SELECT lord, damage FROM god_challenger WHERE trial = ? AND "
                                             "damage > 0 ORDER BY damage DESC, lord",
                                             trial.id))
        standings.push_back({row.integer(0), row.integer(1)});
    return standings;
}

Challenger challengerOf(const Player& player, const Trial& trial)
{
    for (const DbRow& row : player.db().query(
             "SELECT damage, attempts, rests_until FROM god_challenger WHERE trial = ? AND lord = ?",
             trial.id, player.id()))
        return {player.id(), row.integer(0), int(row.integer(1)), Millis(row.integer(2))};
    return {player.id()};
}

void keep(const World& world, const Trial& trial, const Challenger& who)
{
    world.db().run("INSERT OR REPLACE INTO god_challenger VALUES (?, ?, ?, ?, ?)", trial.id, who.lord,
                   who.damage, who.attempts, who.restsUntil.count());
}

// --- Friendship ---

struct Friendship
{
    const GodGeneralRow* god = nullptr; // never null
    std::int64_t exp = 0;
};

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

// --- Its beginning and its end ---

void begin(World& world, const FortRow& fort, std::int64_t allianceId)
{
    if (const std::optional<Trial> running = trialOf(world, allianceId, fort.herotype))
        throw Refusal{running->fort == &fort ? "EXPER_IS_STARTED" : "EXPER_START_EXISTS"};
    const GodGeneralRow& god = *friendshipOf(world, allianceId, fort.herotype).god;
    const Millis ends = world.now() + LASTS;
    world.db().run("INSERT INTO god_trial VALUES (NULL, ?, ?, ?, ?, ?, 0, ?, 0)", allianceId, fort.herotype,
                   fort.id.number(), god.id.number(), ends.count(), god.hp);
    world.setTimer(TRIAL_ENDS, fort.id.number(), ends);
    showCell(world, {{fort.x, fort.y}});
}

void end(World& world, Trial trial)
{
    if (const std::optional<Trial> former = trialOf(world, trial.allianceId, trial.god->herotype, true)) {
        world.db().run("DELETE FROM god_challenger WHERE trial = ?", former->id);
        world.db().run("DELETE FROM god_trial WHERE id = ?", former->id);
    }
    trial.isOver = true;
    trial.ends = world.now();
    keep(world, trial);
    world.stopTimer(TRIAL_ENDS, trial.fort->id.number());
    int rank = 0;
    for (const Challenger& each : standingsOf(world, trial)) {
        ++rank;
        mail({world, each.lord}, MAIL_RANK, trialRewardOf(world.config(), *trial.god, rank),
             {concat(trial.kills), concat(rank)});
    }
    showCell(world, {{trial.fort->x, trial.fort->y}});
}

void endAt(World& world, const FortRow& fort, std::int64_t holder, std::int64_t = 0)
{
    if (const std::optional<Trial> trial = trialAt(world, fort, holder))
        end(world, *trial);
}

void runOut(World& world, std::int64_t fort)
{
    endAt(world, world.config()[FortId(fort)], alliance::holderOf(world, FortId(fort)));
}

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
    const std::optional<Trial> last = trialOf(world, fort.holder, fort.row->herotype, true);
    if (last && dayOf(last->ends) == dayOf(world.now()))
        throw Refusal{"TRIAL_ONCE_A_DAY"};
    begin(world, *fort.row, fort.holder);
    if (alliance::require(player).activity < ACTIVITY_TO_OPEN)
        throw Refusal{"TRIAL_NEEDS_ACTIVITY"};
    alliance::changeActivity(world, fort.holder, -ACTIVITY_TO_OPEN);
    proclaim(player, TRIAL_OPENED,
             {concat(fort.row->id.number()), concat(friendOf(player, fort.row->herotype).id.number())});
    player.send(MsgCode::WORLD_FORT_HERO_OPEN,
                JsonWriter().member("x", fort.row->x).member("y", fort.row->y).member("st", 1));
}

// --- Attempts ---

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
    const Properties properties = war::partyOf(world, march).properties;
    double attack = 0;
    for (const auto& [kind, count] : march.soldiers) {
        const SoldierRow& soldier = world.config()[kind];
        attack += double(soldier.attack * count) * (1 + bonusOf(world.config(), soldier, properties).attack);
    }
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

void rewardLayers(World& world, const Trial& trial, int layers)
{
    ItemAmounts items;
    for (const ItemId item : trial.god->pilesRewards)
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
                                  .ground = war::Ground::GodTrial,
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

// --- What clients see ---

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
        reply.member("id", trial->god->id).member("nm", trial->god->id).member("tm", trial->ends / 1s);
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

void setUpTrial(Player& player, Words& words)
{
    const FortRow& fort = words.row<FortRow>(player.config());
    const std::int64_t own = alliance::require(player).id;
    if (alliance::holderOf(player.world(), fort.id) != own)
        alliance::handFortTo(player.world(), fort.id, own);
    begin(player.world(), fort, own);
}

void setUpFriendship(Player& player, Words& words)
{
    const int herotype = int(words.number());
    befriend(player.world(), alliance::require(player).id, herotype, words.number());
}

void forgetDissolved(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM god_challenger WHERE trial IN (SELECT id FROM god_trial WHERE alliance = ?)",
                   id);
    world.db().run("DELETE FROM god_trial WHERE alliance = ?", id);
    world.db().run("DELETE FROM god_friend WHERE alliance = ?", id);
}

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
    .requests = {{MsgCode::WORLD_FORT_HERO_GENERAL, showHall},
                 {MsgCode::WORLD_FORT_HERO_OPEN, open},
                 {MsgCode::WORLD_FORT_HERO_RANK, showRanks},
                 {MsgCode::WORLD_FORT_HERO_HOSTORY_GENERAL, showLastTrial}},
    .realmTimers = {{TRIAL_ENDS, runOut}},
    .hooks =
        {war::MarchKind{.status = HERO_EXPER, .check = check, .depart = depart, .arrive = arrive},
         forts::InEntry{writeFort}, alliance::FortHandedOver{endAt}, alliance::Dissolved{forgetDissolved},
         Setup{"trial", "FORT", "the alliance holds that fort, and its trial begins", setUpTrial},
         Setup{"friendship", "GOD POINTS", "a god-general grows fonder of the alliance", setUpFriendship},
         Setup{"alliance-activity", "POINTS", "the alliance has more to open trials with",
               [](Player& player, Words& words) {
                   alliance::changeActivity(player.world(), alliance::require(player).id, words.number());
               }}},
});

} // namespace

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

const GodGeneralRow& friendOf(const Player& member, int herotype)
{
    return *friendshipOf(member.world(), alliance::idOf(member), herotype).god;
}

} // namespace realm::gods
