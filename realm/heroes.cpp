// A lord's heroes: summoned from fragments, fed with experience, promoted. Fragments come from draws.
#include "rules/heroes.hpp"

#include "realm/deeds.hpp"
#include "realm/draws.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"
#include "rules/hero_growth.hpp"

namespace realm {
namespace {

// recordOf sends this for each hero, since no column of the hero table holds a state.
constexpr int STATE_FREE = 1;

// One row of the hero table without its player. It is a detached copy: a change to level,
// experience or stage lasts only once save has written it.
struct Hero
{
    HeroId id;
    HeroProgress progress;
    // Counts from 1. promote raises it by one at a time, so no stage is skipped.
    int stage = 1;
};

std::vector<Hero> heroesOf(const Player& player)
{
    std::vector<Hero> heroes;
    for (const DbRow& row :
         player.db().query("SELECT id, level, exp, stage FROM hero WHERE player = ?", player.id()))
        heroes.push_back(
            {HeroId(row.integer(0)), {int(row.integer(1)), row.integer(2)}, int(row.integer(3))});
    return heroes;
}

// Empty when the lord hasn't got the hero. summon relies on that to refuse a second summoning,
// ownHero to refuse work on a hero who isn't there.
std::optional<Hero> findHero(const Player& player, HeroId id)
{
    for (const Hero& hero : heroesOf(player))
        if (hero.id == id)
            return hero;
    return {};
}

// feed and promote begin here, so an id that isn't among the lord's heroes is refused before
// anything is taken from the bag.
Hero ownHero(const Player& player, const Json& content)
{
    const std::optional<Hero> hero = findHero(player, HeroId(content["defId"].toInt()));
    if (!hero)
        throw Refusal{"HERO_NOT_FOUND"};
    return *hero;
}

// Writes the whole row, replacing the one with the same player and id, so it serves new and
// changed heroes alike. The values go in by position and must keep the column order of CREATE
// TABLE below.
void save(const Player& player, const Hero& hero)
{
    player.db().run("INSERT OR REPLACE INTO hero VALUES (?, ?, ?, ?, ?)", player.id(), hero.id.number(),
                    hero.progress.level, hero.progress.exp, hero.stage);
    player.changed();
}

JsonWriter recordOf(const Hero& hero)
{
    return JsonWriter()
        .member("id", hero.id)
        .member("exp", hero.progress.exp)
        .member("lv", hero.progress.level)
        .member("step", hero.stage)
        .member("state", STATE_FREE);
}

void tellHeroes(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Hero& hero : heroesOf(player))
        list.push_back(recordOf(hero));
    player.send(MsgCode::SERVANT_LIST, JsonWriter().member("list", list));
}

// Each people has a hero whom no other can summon.
bool canServe(const Player& player, const HeroRow& book)
{
    // A featureHero of zero means that the hero belongs to no people and serves anyone.
    return !book.featureHero || book.featureHero == countryOf(player);
}

void summon(Player& player, const Json& content)
{
    // The id comes from the client, so find may return null. That is tested first below, as the
    // other two tests read the row.
    const HeroRow* const book = player.config().all<HeroRow>().find(HeroId(content["defId"].toInt()));
    if (!book || !canServe(player, *book) || findHero(player, book->id))
        throw Refusal{"HERO_CANT_BE_SUMMONED"};
    take(player, {{book->materials.first, book->materials.second}}, Process::Spent);
    // A new hero has default progress and, as no stage is given, stage 1.
    const Hero hero{book->id, {}};
    save(player, hero);
    player.send(MsgCode::SERVANT_SUMMON, recordOf(hero));
}

// Turns items of one stack into experience. The amount is settled first, then the items are taken,
// and only then does the hero grow and get saved.
void feed(Player& player, const Json& content)
{
    Hero hero = ownHero(player, content);
    const ItemRow& item = itemOfStack(player, content["itemUid"]);
    if (item.useType != ITEM_USE_TYPE_SERVANTEXP)
        throw Refusal{"CANT_USE_ETC"};
    // At least 1, because it is the divisor below. That division rounds up: with 250 experience to
    // go and 100 from each item, (250 + 99) / 100 gives 3 items, the last of them only partly
    // needed.
    const std::int64_t each = std::max<std::int64_t>(1, std::int64_t(item.useEffect));
    // What the highest level has no use for stays in the bag.
    const std::int64_t useful = (expToMaxLevel(player.config(), hero.progress) + each - 1) / each;
    // At the highest level nothing is missing, so useful is (0 + each - 1) / each = 0 and the hero
    // is refused below, before any item is taken.
    const std::int64_t count = std::min(countOfItems(content["num"]), useful);
    if (count <= 0)
        throw Refusal{"ALREADY_MAX_LEVEL"};
    take(player, {{item.id, count}}, Process::ItemUsed);
    hero.progress = getLvAndExp(player.config(), hero.progress, each * count);
    save(player, hero);
    player.send(MsgCode::SERVANT_UPGRADE, JsonWriter()
                                              .member("id", hero.id)
                                              .member("level", hero.progress.level)
                                              .member("exp", hero.progress.exp));
}

// Raises the hero by one stage. Level limit and materials are both read from the row of the stage
// to be reached, not from the present one.
void promote(Player& player, const Json& content)
{
    Hero hero = ownHero(player, content);
    // No row for the following stage means that the hero stands at the last one.
    const HeroStageRow* const next = getStageAttribute(player.config(), hero.id, hero.stage + 1);
    if (!next)
        throw Refusal{"STEP_IS_MAX"};
    if (hero.progress.level < next->levelLimit)
        throw Refusal{"SERVANT_STEP_UNDO_LEVEL"};
    // The loop looks at the whole list before take is called, so a lack of the last material
    // doesn't cost the lord the first ones.
    ItemAmounts price;
    for (const auto& [item, count] : next->materials) {
        if (owned(player, item) < count)
            throw Refusal{"LACK_OF_NATERIAL"};
        price.push_back({item, count});
    }
    take(player, price, Process::Spent);
    ++hero.stage;
    save(player, hero);
    player.send(MsgCode::SERVANT_STAGE_UP, JsonWriter().member("id", hero.id).member("step", hero.stage));
}

// Saves over the row of a hero the lord already has, so it can also lower a level or stage.
// Experience within the level starts at 0.
void setUpHero(Player& player, Words& words)
{
    const HeroId id = words.row<HeroRow>(player.config()).id;
    // Any number is brought into the range from 1 to the highest level, while a stage that doesn't
    // exist is reported as a mistake.
    const int level = int(std::clamp<std::int64_t>(words.numberOr(1), 1, maxHeroLevel(player.config())));
    const int stage = int(words.numberOr(1));
    // Stage 1 is accepted without a look at the table, since each hero starts there.
    if (stage != 1 && !getStageAttribute(player.config(), id, stage))
        throw SetupMistake{"the hero has no such stage"};
    save(player, {id, {level, 0}, stage});
    tellHeroes(player);
}

// --- Draws ---

constexpr std::int64_t FREE_DRAWS_A_DAY = 3;
// Runs from one free draw to the next, even when the day still has some left.
constexpr Millis FREE_DRAW_REST = std::chrono::minutes(10);
constexpr std::int64_t ONE_COST = 100;
constexpr std::int64_t TEN_COST = 900;
constexpr std::string_view FREE_DRAW = "freeHeroDraw";

// The tally is the one payForDraws raises through did. It is kept by day, so the count is full
// again each morning without a reset.
std::int64_t freeDrawsLeft(const Player& player)
{
    return FREE_DRAWS_A_DAY - tally(player, FREE_DRAW, ANY_SUBJECT, today(player));
}

// 0 means that a free draw can be had now. payForDraws decides by the same value that tellDraws
// shows as the countdown.
Millis untilFreeDraw(const Player& player)
{
    // With none left the wait lasts until the next day begins: on day 5 at 18 hours it is 6 days
    // less 5 days and 18 hours, so 6 hours.
    if (freeDrawsLeft(player) <= 0)
        return Millis(std::chrono::days(dayOf(player.now()) + 1)) - player.now();
    // Stays 0 when no free draw has been made yet or when the rest is already over, as max drops
    // negative times.
    Millis left(0);
    for (const DbRow& row : player.db().query("SELECT free FROM hero_draw WHERE player = ?", player.id()))
        left = std::max(left, Millis(row.integer(0)) - player.now());
    return left;
}

void tellDraws(Player& player)
{
    player.send(MsgCode::DRAWCARD_INITDATA, JsonWriter()
                                                .member("callCountDown", untilFreeDraw(player).count())
                                                .member("lastFreeNum", freeDrawsLeft(player))
                                                .member("freeDrawCardNum", FREE_DRAWS_A_DAY)
                                                .member("oneCost", ONE_COST)
                                                .member("tenCost", TEN_COST)
                                                .member("oneSenior", 1)
                                                .member("tenSenior", DRAWCARDLAYER_TENNUM)
                                                .member("callRoll", owned(player, SUMMON_TICKET)));
}

// Settles one order as a whole, by the first case that fits: tickets, diamonds for a grand summon,
// diamonds for a common one, and last the free draw.
void payForDraws(const Player& player, bool senior, int times)
{
    // Tickets pay for all draws or for none: with 9 tickets, ten draws are paid wholly in
    // diamonds.
    if (senior && owned(player, SUMMON_TICKET) >= times)
        return take(player, {{SUMMON_TICKET, times}}, Process::Spent);
    if (senior)
        return payDiamonds(player, SENIOR_ONEDIMOND * times);
    // Only a single draw can be free; ten at once cost TEN_COST even when a free one is waiting.
    if (times != 1 || untilFreeDraw(player) > Millis(0))
        return payDiamonds(player, times == 1 ? ONE_COST : TEN_COST);
    // Both records are needed: the tally limits the draws of the day, and the row holds the moment
    // from which the next may be free.
    did(player, FREE_DRAW);
    player.db().run("INSERT OR REPLACE INTO hero_draw VALUES (?, ?)", player.id(),
                    (player.now() + FREE_DRAW_REST).count());
}

// Keeps a lord from drawing fragments of a hero who can't serve him. The first hero whose
// fragments are in the prize decides; a prize without fragments is of use to anyone.
bool isOfUse(const Player& player, const DrawRow& prize)
{
    for (const HeroRow& book : player.config().all<HeroRow>())
        for (const auto& [item, count] : prize.goods)
            if (item == book.materials.first)
                return canServe(player, book);
    return true;
}

void drawCards(Player& player, const Json& content)
{
    const std::int64_t kind = content["type"].toInt();
    const std::int64_t times = content["times"].toInt();
    const bool senior = kind == DRAWCARDLAYER_SENIOR;
    // Only 1 and DRAWCARDLAYER_TENNUM pass, which also bounds the loop below and makes the cast to
    // int harmless.
    if ((!senior && kind != DRAWCARDLAYER_NORMAL) || (times != 1 && times != DRAWCARDLAYER_TENNUM))
        throw Refusal{"HERO_CANT_BE_SUMMONED"};
    payForDraws(player, senior, int(times));
    std::vector<std::vector<std::int64_t>> rewards;
    const auto allowed = [&player](const DrawRow& prize) { return isOfUse(player, prize); };
    for (int i = 0; i < times; ++i) {
        const ItemAmounts& goods = draw(player, senior ? "grand summon" : "summon", allowed).goods;
        give(player, goods, Process::Reward);
        // give hands over all goods of the prize, but the client is told the first pair only. at
        // throws on an empty prize, so each needs at least one item.
        rewards.push_back(asPairs(goods).at(0));
    }
    player.send(MsgCode::DRAWCARD_SENDMESSAGE, JsonWriter().member("rewards", rewards));
    // The payment may have changed tickets, free draws and countdown, so the client gets them
    // anew.
    tellDraws(player);
}

const Feature feature({
    .name = "heroes",
    .tables = {"CREATE TABLE hero (player INTEGER, id INTEGER, level INTEGER, exp INTEGER, stage INTEGER,"
               " PRIMARY KEY (player, id)) WITHOUT ROWID",
               "CREATE TABLE hero_draw (player INTEGER PRIMARY KEY, free INTEGER)"},
    .requests = {{MsgCode::SERVANT_SUMMON, summon},
                 {MsgCode::SERVANT_UPGRADE, feed},
                 {MsgCode::SERVANT_STAGE_UP, promote},
                 {MsgCode::DRAWCARD_INITDATA, [](Player& player, const Json&) { tellDraws(player); }},
                 {MsgCode::DRAWCARD_SENDMESSAGE, drawCards}},
    .hooks = {Setup{"hero", "ID [LEVEL [STAGE]]", "gives the lord that hero", setUpHero}},
    .tell = tellHeroes,
});

} // namespace
} // namespace realm
