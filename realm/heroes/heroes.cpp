// Heroes are summoned from fragments, fed with experience, and promoted.
#include "realm/heroes/heroes.hpp"

#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"
#include "rules/hero_growth.hpp"
#include "rules/heroes.hpp"

namespace realm::heroes {
namespace {

// The level counts for what a hero in office grants.
void save(const Player& player, const ServantData& hero)
{
    changeProperties(player, [&] {
        player.db().run("INSERT OR REPLACE INTO hero VALUES (?, ?, ?, ?, ?, ?)", player.id(),
                        hero.id.number(), hero.lv, hero.exp, hero.step, int(hero.state));
    });
}

JsonWriter recordOf(const ServantData& hero)
{
    return JsonWriter()
        .member("id", hero.id)
        .member("exp", hero.exp)
        .member("lv", hero.lv)
        .member("step", hero.step)
        .member("state", int(hero.state));
}

void tellHeroes(const Player& player)
{
    std::vector<JsonWriter> list;
    for (const ServantData& hero : all(player))
        list.push_back(recordOf(hero));
    player.send(MsgCode::SERVANT_LIST, JsonWriter().member("list", list));
}

ServantData ownHero(const Player& player, HeroId id)
{
    const std::optional<ServantData> hero = find(player, id);
    if (!hero)
        throw Refusal{"HERO_NOT_FOUND"};
    return *hero;
}

void summon(Player& player, const Json& content)
{
    const HeroRow* const book = player.config().all<HeroRow>().find(HeroId(content["defId"].toInt()));
    if (!book || !canServe(*book, countryOf(player)) || find(player, book->id))
        throw Refusal{"HERO_CANT_BE_SUMMONED"};
    take(player, {{book->materials.first, book->materials.second}}, Process::Spent);
    ServantData hero;
    hero.id = book->id;
    save(player, hero);
    did(player, "summon", 1, hero.id.number());
    player.send(MsgCode::SERVANT_SUMMON, recordOf(hero));
}

void feed(Player& player, const Json& content)
{
    ServantData hero = ownHero(player, HeroId(content["defId"].toInt()));
    const ItemRow& item = itemOfStack(player, content["itemUid"]);
    if (item.useType != ITEM_USE_TYPE_SERVANTEXP)
        throw Refusal{"CANT_USE_ETC"};
    const int before = hero.lv;
    const std::int64_t count = feedHero(player.config(), hero, item, countOfItems(content["num"]));
    if (count == 0)
        throw Refusal{"ALREADY_MAX_LEVEL"};
    take(player, {{item.id, count}}, Process::ItemUsed);
    save(player, hero);
    if (hero.lv > before)
        did(player, "servantLevelUp", hero.lv - before, hero.id.number());
    player.send(MsgCode::SERVANT_UPGRADE,
                JsonWriter().member("id", hero.id).member("level", hero.lv).member("exp", hero.exp));
}

void promote(Player& player, const Json& content)
{
    ServantData hero = ownHero(player, HeroId(content["defId"].toInt()));
    const HeroStageRow* const next = getStageAttribute(player.config(), hero.id, hero.step + 1);
    if (!next)
        throw Refusal{"STEP_IS_MAX"};
    if (hero.lv < next->levelLimit)
        throw Refusal{"SERVANT_STEP_UNDO_LEVEL"};
    for (const auto& [item, count] : next->materials)
        if (owned(player, item) < count)
            throw Refusal{"LACK_OF_NATERIAL"};
    take(player, next->materials, Process::Spent);
    ++hero.step;
    save(player, hero);
    did(player, "servantStageUp", 1, hero.id.number());
    player.send(MsgCode::SERVANT_STAGE_UP, JsonWriter().member("id", hero.id).member("step", hero.step));
}

std::int64_t powerOfHeroes(const Player& player)
{
    std::int64_t power = 0;
    for (const ServantData& hero : all(player))
        power += getPower(player.config(), hero);
    return power;
}

void setUpHero(Player& player, Words& words)
{
    const HeroId id = words.row<HeroRow>(player.config()).id;
    ServantData hero = find(player, id).value_or(ServantData());
    hero.id = id;
    hero.lv = int(std::clamp<std::int64_t>(words.numberOr(1), 1, maxHeroLevel(player.config())));
    hero.exp = 0;
    hero.step = int(words.numberOr(1));
    if (hero.step != 1 && !getStageAttribute(player.config(), id, hero.step))
        throw SetupMistake{"the hero has no such stage"};
    save(player, hero);
    tellHeroes(player);
}

const Feature feature({
    .name = "heroes",
    .tables = {"CREATE TABLE hero (player INTEGER, id INTEGER, level INTEGER, exp INTEGER, stage INTEGER,"
               " state INTEGER, PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .requests = {{MsgCode::SERVANT_SUMMON, summon},
                 {MsgCode::SERVANT_UPGRADE, feed},
                 {MsgCode::SERVANT_STAGE_UP, promote}},
    .hooks = {Setup{"hero", "ID [LEVEL [STAGE]]", "gives the lord that hero", setUpHero}},
    .tell = [](Player& player) { tellHeroes(player); },
    .power = powerOfHeroes,
});

} // namespace

std::vector<ServantData> all(const Player& player)
{
    std::vector<ServantData> heroes;
    for (const DbRow& row : player.db().query(
             "SELECT id, level, exp, stage, state FROM hero WHERE player = ? ORDER BY id", player.id())) {
        ServantData& hero = heroes.emplace_back();
        hero.id = HeroId(row.integer(0));
        hero.lv = int(row.integer(1));
        hero.exp = row.integer(2);
        hero.step = int(row.integer(3));
        hero.state = ServantState(row.integer(4));
    }
    return heroes;
}

std::optional<ServantData> find(const Player& player, HeroId id)
{
    for (const ServantData& hero : all(player))
        if (hero.id == id)
            return hero;
    return {};
}

void sendOut(const Player& player, const std::vector<HeroId>& heroes, ServantState state)
{
    for (const HeroId id : heroes)
        if (ownHero(player, id).state != ServantState::SERVANT_STATE_FREE ||
            std::ranges::count(heroes, id) > 1)
            throw Refusal{"SERVANT_NOT_FREE"};
    setState(player, heroes, state);
}

void setState(const Player& player, const std::vector<HeroId>& heroes, ServantState state)
{
    for (const HeroId id : heroes)
        player.db().run("UPDATE hero SET state = ? WHERE player = ? AND id = ?", int(state), player.id(),
                        id.number());
    if (!heroes.empty())
        tellHeroes(player);
}

} // namespace realm::heroes
