// The god-generals' active skills. One that finds nothing to work on fails, and doesn't cool down.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/god_generals/friendship.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/properties.hpp"

namespace realm::gods {
namespace {

constexpr std::string_view BOON_ENDS = "god's boon ends";
constexpr NoticeId TOLD_BOON{527}, TOLD_GOODS{528}, TOLD_CARRIAGE{529}, TOLD_BUILDING{530},
    TOLD_RESEARCH{531}, TOLD_LEVY{532}, TOLD_HEALING{533};

enum SkillKind // `typeid` of those that neither give goods nor improve properties
{
    LEVY = 102,
    HEALING = 103,
    CARRIAGE = 104,
    FASTER_BUILDING = 106,
    FASTER_RESEARCH = 107
};

Millis coolingOf(const Player& player, const GodSkillRow& skill)
{
    const Millis readyAt(player.db().integer("SELECT ready_at FROM god_skill WHERE player = ? AND id = ?",
                                             player.id(), skill.id.number()));
    return std::max(0ms, readyAt - player.now());
}

JsonWriter describeTime(GodSkillId id, Millis left)
{
    return JsonWriter().member("id", id).member("tm", left.count());
}

void proclaimUse(const Player& player, const GodSkillRow& skill, NoticeId notice, std::vector<Wording> values)
{
    values.insert(values.begin(), concat(skill.id.number()));
    proclaim(player, notice, std::move(values));
}

void proclaimSoldiers(const Player& player, const GodSkillRow& skill, NoticeId notice, std::int64_t count)
{
    const Tile home = homeOf(player);
    proclaimUse(player, skill, notice, {concat(count), concat(home.x), concat(home.y)});
}

std::string minutesOf(const GodSkillRow& skill)
{
    return concat(std::int64_t(skill.time / 1min));
}

// --- Boons: they stand beside the buffs of items, and end none of those ---

std::vector<std::pair<GodSkillId, Millis>> boonsOf(const Player& player)
{
    std::vector<std::pair<GodSkillId, Millis>> boons;
    for (const DbRow& row : player.db().query("SELECT id, ends FROM god_boon WHERE player = ?", player.id()))
        boons.emplace_back(GodSkillId(row.integer(0)), Millis(row.integer(1)));
    return boons;
}

std::vector<JsonWriter> describeBoons(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const auto& [id, ends] : boonsOf(player))
        list.push_back(describeTime(id, ends - player.now()));
    return list;
}

void tellBoons(const Player& player)
{
    player.send(MsgCode::WORLD_FORT_HERO_BUFF, JsonWriter().member("list", describeBoons(player)));
}

// Everybody sees on the map what works for a lord.
void writeBoons(const Player& lord, JsonWriter& entry)
{
    if (const std::vector<JsonWriter> boons = describeBoons(lord); !boons.empty())
        entry.member("buffs", boons);
}

void tellChangedBoons(const Player& player)
{
    tellBoons(player);
    const Player atHome = player.on(Link::Game);
    showCell(player.world(), {homeOf(atHome)});
    for (const land::Stronghold& hold : land::strongholdsOf(atHome))
        showCell(player.world(), {hold.tile});
}

void beginBoon(const Player& player, const GodSkillRow& skill)
{
    const Millis ends = player.now() + skill.time;
    changeProperties(player, [&] {
        player.db().run("INSERT OR REPLACE INTO god_boon VALUES (?, ?, ?)", player.id(), skill.id.number(),
                        ends.count());
    });
    player.setTimer(BOON_ENDS, skill.id.number(), ends);
    tellChangedBoons(player);
    proclaimUse(player, skill, TOLD_BOON, {alliance::of(player).value_or(Alliance()).name, minutesOf(skill)});
}

void endBoon(Player& player, std::int64_t id)
{
    changeProperties(player, [&] {
        player.db().run("DELETE FROM god_boon WHERE player = ? AND id = ?", player.id(), id);
    });
    tellChangedBoons(player);
}

void grant(Player& player, Properties& properties)
{
    for (const auto& [id, ends] : boonsOf(player))
        addTo(properties, player.config()[id].effect);
}

// --- What the others do. Each returns the values of its notices, and none when it fails. ---

using Notices = std::vector<JsonWriter>;

Notices hasten(Player& player, const GodSkillRow& skill, WorkKind kind)
{
    std::vector<Work> work = workOf(player);
    std::erase_if(work, [kind](const Work& each) { return each.kind != kind; });
    if (work.empty())
        return {};
    const Work longest =
        std::ranges::max(work, {}, [&player](const Work& each) { return each.left(player.now()); });
    const BuildingId building =
        kind == WorkKind::Building ? BuildingId(longest.subject) : buildingAt(player, longest.plot).row->id;
    shorten(player, longest, skill.time);
    proclaimUse(player, skill, kind == WorkKind::Building ? TOLD_BUILDING : TOLD_RESEARCH,
                {minutesOf(skill)});
    return {JsonWriter().member("buildId", building)};
}

JsonWriter tellSoldiers(SoldierId kind, std::int64_t count)
{
    return JsonWriter().member("soilderId", kind).member("nums", count);
}

// A notice names one kind of soldier, so each has its own.
Notices heal(const Player& player, const GodSkillRow& skill)
{
    Notices notices;
    SoldierCounts wounded = army::at(player, army::Place::Wounded), healed;
    while (!wounded.empty() && sumOf(healed) < skill.nums) {
        const auto best = std::ranges::max_element(
            wounded, {}, [&player](const auto& each) { return player.config()[each.first].power; });
        const std::int64_t count = std::min(best->second, skill.nums - sumOf(healed));
        notices.push_back(tellSoldiers(best->first, count));
        healed[best->first] = count;
        wounded.erase(best);
    }
    if (!healed.empty()) {
        army::transfer(player, army::Place::Wounded, army::Place::Home, healed);
        proclaimSoldiers(player, skill, TOLD_HEALING, sumOf(healed));
    }
    return notices;
}

Notices callCarriage(const Player& player, const GodSkillRow& skill)
{
    World& world = player.world();
    std::vector<const MapEventRow*> carriages;
    for (const MapEventRow& row : player.config().all<MapEventRow>())
        if (row.isCarriage() && row.level == skill.nums)
            carriages.push_back(&row);
    for (const Tile tile : freeLandBeside(player))
        if (!carriages.empty() && cellAt(world, {tile}).isBare()) {
            const MapEventRow* const row = world.anyOf(carriages);
            player.send(MsgCode::WORLD_POINT, entryAt(tile).member("fromSkill", 1));
            keepAndTell(world, {tile},
                        {.row = row, .left = row->load.second, .ends = player.now() + skill.time});
            proclaimUse(player, skill, TOLD_CARRIAGE, {concat(tile.x), concat(tile.y)});
            return Notices(1);
        }
    return {};
}

Notices work(Player& player, const GodSkillRow& skill)
{
    switch (skill.typeId) {
    case LEVY:
        army::enlist(player, {{skill.soldier, skill.nums}});
        proclaimSoldiers(player, skill, TOLD_LEVY, skill.nums);
        return {tellSoldiers(skill.soldier, skill.nums)};
    case HEALING:
        return heal(player, skill);
    case CARRIAGE:
        return callCarriage(player, skill);
    case FASTER_BUILDING:
        return hasten(player, skill, WorkKind::Building);
    case FASTER_RESEARCH:
        return hasten(player, skill, WorkKind::Research);
    }
    if (!skill.effect.empty())
        beginBoon(player, skill);
    if (skill.goods.empty())
        return Notices(1);
    const std::int64_t count = skill.goods.front().second;
    give(player, skill.goods, Process::Reward);
    proclaimUse(player, skill, TOLD_GOODS, {concat(count)});
    return {JsonWriter().member("nums", count)};
}

// --- Requests ---

void showSkills(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const GodSkillRow* const skill : skillsOf(player, GodSkillRow::Active))
        list.push_back(describeTime(skill->id, coolingOf(player, *skill)));
    player.send(MsgCode::WORLD_FORT_HERO_SKILL_LIST, JsonWriter().member("list", list));
}

void use(Player& player, const Json& content)
{
    const GodSkillRow* const skill = player.config().find(GodSkillId(content["id"].toInt()));
    if (std::ranges::count(skillsOf(player, GodSkillRow::Active), skill) == 0)
        throw Refusal{"NOT_LEARN_SKILL"};
    if (coolingOf(player, *skill) > 0ms)
        throw Refusal{"SKILL_COLDING"};
    Notices notices = work(player, *skill);
    const bool success = !notices.empty();
    if (success) {
        player.db().run("INSERT OR REPLACE INTO god_skill VALUES (?, ?, ?)", player.id(), skill->id.number(),
                        (player.now() + skill->coldtime).count());
        did(player, "godSkill", 1, skill->id.number());
    } else {
        notices.emplace_back();
    }
    for (JsonWriter& notice : notices)
        player.send(MsgCode::HERO_SKILL_NOTICE, notice.member("skillId", skill->id)
                                                    .member("time", Millis(skill->time).count())
                                                    .member("success", success));
    player.send(MsgCode::WORLD_FORT_HERO_USE_SKILL, describeTime(skill->id, coolingOf(player, *skill)));
}

void tell(Player& player)
{
    if (!boonsOf(player).empty())
        tellBoons(player);
}

const Feature feature({
    .name = "god skills",
    .tables =
        {"CREATE TABLE god_skill (player INTEGER, id INTEGER, ready_at INTEGER, PRIMARY KEY (player, id))",
         "CREATE TABLE god_boon (player INTEGER, id INTEGER, ends INTEGER, PRIMARY KEY (player, id))"},
    .requests = {{MsgCode::WORLD_FORT_HERO_SKILL_LIST, showSkills},
                 {MsgCode::WORLD_FORT_HERO_USE_SKILL, use}},
    .timers = {{BOON_ENDS, endBoon}},
    .hooks = {LordOnMap{writeBoons}},
    .tell = tell,
    .grant = grant,
});

} // namespace
} // namespace realm::gods
