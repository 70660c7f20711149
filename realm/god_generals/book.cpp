// The book of the god-generals. It is the lord's own, and stays his whatever becomes of his alliance.
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/god_generals/friendship.hpp"
#include "realm/goods.hpp"
#include "realm/item_use.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "rules/price.hpp"

namespace realm::gods {
namespace {

constexpr NoticeId BOOK_OPENED{525}, BOOK_COMPLETE{526};
constexpr int WHOLE = 10'000; // progress is kept in hundredths of a percent
constexpr int LEAST_GAIN = 1200, GAIN_SPREAD = 1200;
constexpr Millis PROGRESS_LASTS = 24h;

struct Entry
{
    const HeroBookRow* row = nullptr; // never null
    HeroBookStatus status = Hero_Activating;
    int progress = 0;
    Millis lostAt{0};
};

std::vector<Entry> bookOf(const Player& player)
{
    std::vector<Entry> book;
    for (const DbRow& row : player.db().query(
             "SELECT book, status, progress, lost_at FROM god_book WHERE player = ? ORDER BY type",
             player.id())) {
        Entry& entry = book.emplace_back();
        entry = {&player.config()[HeroBookId(row.integer(0))], HeroBookStatus(row.integer(1))};
        if (const Millis lostAt(row.integer(3)); lostAt > player.now()) {
            entry.progress = int(row.integer(2));
            entry.lostAt = lostAt;
        }
    }
    return book;
}

Entry entryNamedBy(const Player& player, const Json& content, HeroBookStatus status)
{
    for (const Entry& entry : bookOf(player))
        if (entry.row->id.number() == content["heroBookId"].toInt() && entry.status == status)
            return entry;
    throw Refusal{"GOD_BOOK_NOT_READY"};
}

const HeroBookRow& nextOf(const Player& player, const Entry& entry)
{
    const HeroBookRow* const next = player.config().find(entry.row->nextbookid);
    if (!next)
        throw Refusal{"GOD_BOOK_AT_TOP"};
    return *next;
}

void keep(const Player& player, const Entry& entry)
{
    player.db().run("INSERT OR REPLACE INTO god_book VALUES (?, ?, ?, ?, ?, ?)", player.id(),
                    entry.row->herobookid, entry.row->id.number(), int(entry.status), entry.progress,
                    entry.lostAt.count());
}

bool hasActiveSkill(const Player& player)
{
    return !skillsOf(player, GodSkillRow::Active).empty();
}

void reach(const Player& player, const HeroBookRow& level)
{
    const bool hadSkill = hasActiveSkill(player);
    changeProperties(player, [&] { keep(player, {&level, Hero_Using}); });
    did(player, "godBook", 1, level.herobookid);
    if (!hadSkill && hasActiveSkill(player))
        player.send(MsgCode::WORLD_FORT_HERO_OPEN_SKILL, JsonWriter().member("hss", 1));
}

JsonWriter describeEntry(const HeroBookRow& row, HeroBookStatus status)
{
    return JsonWriter().member("herobookId", row.id).member("herobookStatus", int(status));
}

void showBook(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const Entry& entry : bookOf(player))
        list.push_back(describeEntry(*entry.row, entry.status));
    player.send(MsgCode::WORLD_FORT_HERO_IDENTIFY_LIST, JsonWriter().member("list", list));
}

void activate(Player& player, const Json& content)
{
    const HeroBookRow& row = *entryNamedBy(player, content, Hero_Activating).row;
    reach(player, row);
    proclaim(player, BOOK_OPENED, {concat(row.id.number())});
    player.send(MsgCode::WORLD_FORT_HERO_ACTIVITION, describeEntry(row, Hero_Using));
}

// --- Upgrading ---

// What stands in for the resource of an attempt.
std::int64_t diamondCostOf(const Config& config, const HeroBookRow& next)
{
    Stock needed;
    if (const Resource* const resource = findResource(&Resource::item, next.needsource.first))
        needed.*resource->amount = next.needsource.second;
    return getGemCost(config, {.needed = needed}, {});
}

JsonWriter describeProgress(const Player& player, const Entry& entry)
{
    return JsonWriter()
        .member("heroBookId", entry.row->id)
        .member("advancedValue", entry.progress * 100.0 / WHOLE)
        .member("time", std::max(0ms, entry.lostAt - player.now()).count());
}

void showDetail(Player& player, const Json& content)
{
    const Entry entry = entryNamedBy(player, content, Hero_Using);
    const std::int64_t cost = diamondCostOf(player.config(), nextOf(player, entry));
    player.send(MsgCode::WORLD_FORT_HERO_UPGRADE_DETIAL,
                describeProgress(player, entry).member("diamondCost", cost));
}

// Nothing where something is missing that may not be bought.
std::optional<ItemAmounts> priceOfAttempt(const Player& player, const HeroBookRow& next, bool buys)
{
    const auto& [material, count] = next.needitem;
    const std::int64_t held = std::min(count, owned(player, material));
    const bool hasResource = owned(player, next.needsource.first) >= next.needsource.second;
    if (!buys && (held < count || !hasResource))
        return {};
    const std::int64_t diamonds =
        (count - held) * next.itemprice + (hasResource ? 0 : diamondCostOf(player.config(), next));
    ItemAmounts price{{material, held}, {DIAMOND_GET, diamonds}};
    if (hasResource)
        price.push_back(next.needsource);
    std::erase_if(price, [](const auto& part) { return part.second == 0; });
    return price;
}

void upgrade(Player& player, const Json& content)
{
    Entry entry = entryNamedBy(player, content, Hero_Using);
    const HeroBookRow& next = nextOf(player, entry);
    const std::optional<ItemAmounts> price = priceOfAttempt(player, next, content["autoBuy"].toInt() == 1);
    if (!price)
        return player.send(MsgCode::WORLD_FORT_HERO_UPGRADE);
    take(player, *price, Process::Spent);
    const std::uint64_t luck =
        player.world().dice("god book", player.id(), next.id.number() * WHOLE + entry.progress);
    entry.progress =
        std::min(WHOLE, entry.progress + (LEAST_GAIN + int(luck % GAIN_SPREAD)) / entry.row->herobooklv);
    entry.lostAt = player.now() + PROGRESS_LASTS;
    keep(player, entry);
    player.send(
        MsgCode::WORLD_FORT_HERO_UPGRADE,
        describeProgress(player, entry).member("voluntarily", int(content["voluntarily"].toInt() == 1)));
    if (entry.progress < WHOLE)
        return;
    player.send(MsgCode::WORLD_FORT_HERO_UPGRADE_FINISH, JsonWriter().member("heroBookId", next.id));
    reach(player, next);
    if (!player.config().find(next.nextbookid))
        proclaim(player, BOOK_COMPLETE, {concat(next.id.number())});
}

// One for one.
void exchange(Player& player, const Json& content)
{
    const HeroMaterialRow* const row = player.config().find(HeroMaterialId(content["buyId"].toInt()));
    const ItemId wanted(content["sellId"].toInt());
    if (!row || std::ranges::count(row->destid, wanted) == 0)
        throw Refusal{"ITEM_NOT_MATCH"};
    const std::int64_t count = countOfItems(content["number"]);
    take(player, {{row->soureid, count}}, Process::Spent);
    give(player, {{wanted, count}}, Process::Refunded);
    player.send(MsgCode::WORLD_FORT_HERO_EXCHANGE, JsonWriter().member("result", 1));
}

void grant(Player& player, Properties& properties)
{
    for (const Entry& entry : bookOf(player))
        if (entry.status == Hero_Using) {
            properties[std::string(PROPERTYVALUE_ATKBIGTYPE5)] += entry.row->atkplus / 100;
            properties[std::string(PROPERTYVALUE_DEFBIGTYPE5)] += entry.row->defplus / 100;
            properties[std::string(PROPERTYVALUE_DAMAGE)] += entry.row->dmgplus / 100;
        }
    for (const GodSkillRow* const skill : skillsOf(player, GodSkillRow::Passive))
        addTo(properties, skill->effect);
}

const Feature feature({
    .name = "god book",
    .tables = {"CREATE TABLE god_book (player INTEGER, type INTEGER, book INTEGER, status INTEGER,"
               " progress INTEGER, lost_at INTEGER, PRIMARY KEY (player, type))"},
    .requests = {{MsgCode::WORLD_FORT_HERO_IDENTIFY_LIST, showBook},
                 {MsgCode::WORLD_FORT_HERO_ACTIVITION, activate},
                 {MsgCode::WORLD_FORT_HERO_UPGRADE_DETIAL, showDetail},
                 {MsgCode::WORLD_FORT_HERO_UPGRADE, upgrade},
                 {MsgCode::WORLD_FORT_HERO_EXCHANGE, exchange}},
    .hooks = {Setup{
        "god-book", "ID", "a god-general stands in the book: his number and level, such as 42",
        [](Player& player, Words& words) { reach(player, words.row<HeroBookRow>(player.config())); }}},
    .describe = [](Player& player, JsonWriter& record) { record.member("hss", int(hasActiveSkill(player))); },
    .grant = grant,
});

} // namespace

void noteTrialWon(const Player& player, const GodGeneralRow& god)
{
    for (const HeroBookPageRow& page : player.config().all<HeroBookPageRow>())
        if (page.needherotypeid == god.herotype && page.needherolevel <= god.level)
            player.db().run("INSERT OR IGNORE INTO god_book VALUES (?, ?, ?, ?, 0, 0)", player.id(),
                            god.herotype, page.herobookid.number(), int(Hero_Activating));
}

std::vector<const GodSkillRow*> skillsOf(const Player& player, GodSkillRow::Type type)
{
    std::vector<const GodSkillRow*> skills;
    for (const Entry& entry : bookOf(player))
        for (const auto& [id, isOpen] : entry.row->showskill)
            if (entry.status == Hero_Using && isOpen && player.config()[id].skilltype == type)
                skills.push_back(&player.config()[id]);
    return skills;
}

} // namespace realm::gods
