// What an alliance switches on for all its members: it costs activity, runs for a time, and then rests.
#include "realm/buffs.hpp"
#include "data/config/boosts.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/buff_list.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"

namespace realm::alliance {
namespace {

constexpr std::string_view ENDS = "alliance's buff ends";

enum Phase // the `familyBuffType`
{
    RESTS = 0,
    RUNS = 1
};

struct SharedBuff
{
    std::int64_t id = 0;
    std::int64_t allianceId = 0;
    const FamilyBuffRow* row = nullptr; // never null
    Phase phase{};
    Millis ends{0}; // the phase
};

std::vector<SharedBuff> select(const World& world, std::string_view where, std::int64_t value)
{
    std::vector<SharedBuff> buffs;
    for (const DbRow& kept : world.db().query(
             concat("SELECT id, alliance, buff, phase, ends FROM alliance_buff WHERE ", where), value))
        if (const FamilyBuffRow* const row = world.config().find(FamilyBuffId(kept.integer(2))))
            buffs.push_back(
                {kept.integer(0), kept.integer(1), row, Phase(kept.integer(3)), Millis(kept.integer(4))});
    return buffs;
}

// Also those that have rested.
std::vector<SharedBuff> sharedBuffsOf(const World& world, std::int64_t id)
{
    return select(world, "alliance = ?", id);
}

JsonWriter describe(const World& world, const SharedBuff& buff)
{
    return JsonWriter()
        .member("familyBuffId", buff.row->id)
        .member("familyBuffTime", std::max(0ms, buff.ends - world.now()).count())
        .member("familyBuffType", int(buff.phase));
}

void writeActivity(const World& world, const Alliance& alliance, JsonWriter& reply)
{
    reply.member("active", alliance.activity).member("maxActive", levelOf(world, alliance).maxActive);
}

void tellPhase(World& world, const SharedBuff& buff)
{
    JsonWriter news = describe(world, buff);
    writeActivity(world, find(world, buff.allianceId).value(), news);
    for (const Player& member : presentMembers(world, buff.allianceId)) {
        member.send(MsgCode::ALLIANCEWHOLEINFO_ACTIVE, news);
        tellRunning(member);
    }
}

// --- Its phases ---

void requireRested(const World& world, std::int64_t id, const FamilyBuffRow& row)
{
    for (const SharedBuff& buff : sharedBuffsOf(world, id))
        if (buff.row == &row && buff.ends > world.now())
            throw Refusal{buff.phase == RUNS ? "FAMILY_BUFF_IN_USE" : "FAMILY_BUFF_IN_CD"};
}

void start(Player& player, const Json& content)
{
    World& world = player.world();
    const Alliance own = require(player, AllianceRight::StartBuff);
    const FamilyBuffRow* const row = player.config().find(FamilyBuffId(content["id"].toInt()));
    if (!row || own.level < row->level)
        throw Refusal{"FAMILY_BUFF_NOT_HAVE"};
    requireRested(world, own.id, *row);
    changeActivity(world, own.id, -row->use);
    const Millis ends = world.now() + row->time;
    changePropertiesOfAll(world, own.id, [&] {
        world.db().run(
            "INSERT OR REPLACE INTO alliance_buff (alliance, buff, phase, ends) VALUES (?, ?, ?, ?)", own.id,
            row->id.number(), int(RUNS), ends.count());
    });
    log(world, own.id, AllianceLog::BuffStarted,
        {nameOf(player), inEachLanguage(row->name), concat(row->use)});
    for (const SharedBuff& buff : sharedBuffsOf(world, own.id))
        if (buff.row == row) {
            world.setTimer(ENDS, buff.id, ends);
            tellPhase(world, buff);
        }
}

void end(World& world, std::int64_t id)
{
    for (SharedBuff& buff : select(world, "id = ?", id)) {
        buff.phase = RESTS;
        buff.ends += buff.row->rest;
        changePropertiesOfAll(world, buff.allianceId, [&] {
            world.db().run("UPDATE alliance_buff SET phase = ?, ends = ? WHERE id = ?", int(buff.phase),
                           buff.ends.count(), id);
        });
        tellPhase(world, buff);
    }
}

void forget(World& world, std::int64_t id)
{
    for (const SharedBuff& buff : sharedBuffsOf(world, id))
        world.stopTimer(ENDS, buff.id);
    world.db().run("DELETE FROM alliance_buff WHERE alliance = ?", id);
}

// --- What other features ask ---

void grant(Player& player, Properties& properties)
{
    for (const SharedBuff& buff : sharedBuffsOf(player.world(), idOf(player)))
        if (buff.phase == RUNS)
            addTo(properties, buff.row->effect);
}

void writeRunning(const Player& player, std::vector<JsonWriter>& entries)
{
    for (const SharedBuff& buff : sharedBuffsOf(player.world(), idOf(player)))
        if (buff.phase == RUNS)
            entries.push_back(JsonWriter()
                                  .member("id", buff.row->id)
                                  .member("type", int(BuffKind::Alliance))
                                  .member("cd", (buff.ends - player.now()).count()));
}

void writeTab(const Player& player, JsonWriter& reply)
{
    const World& world = player.world();
    const std::optional<Alliance> own = of(player);
    if (!own)
        return;
    std::vector<FamilyBuffId> usable;
    std::vector<JsonWriter> prices, phases;
    for (const FamilyBuffRow& row : player.config().all<FamilyBuffRow>())
        if (own->level >= row.level) {
            usable.push_back(row.id);
            prices.push_back(JsonWriter().member("id", row.id).member("use", row.use));
        }
    for (const SharedBuff& buff : sharedBuffsOf(world, own->id))
        phases.push_back(describe(world, buff));
    const Privileges* const office = privilegesOf(player);
    writeActivity(world, *own, reply);
    reply.member("official", office ? describeBonuses(*office) : std::vector<JsonWriter>())
        .member("familyBuffUse", usable)
        .member("familyBuffUseActive", prices)
        .member("useBuffList", phases);
}

const Feature feature({
    .name = "alliance buffs",
    .tables = {"CREATE TABLE alliance_buff (id INTEGER PRIMARY KEY, alliance INTEGER, buff INTEGER,"
               " phase INTEGER, ends INTEGER, UNIQUE (alliance, buff))"},
    .requests = {{MsgCode::ALLIANCEWHOLEINFO_ACTIVE, start}},
    .realmTimers = {{ENDS, end}},
    .hooks = {BuffTab{WholeBuffKind::NEWWHOLEBUFF_ALLIANCE, writeTab}, Runs{writeRunning},
              Joined{[](const Player& player, std::int64_t) { tellRunning(player); }},
              Left{[](const Player& player, std::int64_t) { tellRunning(player); }}, Dissolved{forget}},
    .grant = grant,
});

} // namespace
} // namespace realm::alliance
