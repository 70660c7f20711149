// The atlas: its books and entries open with the blacksmith's levels. And where its materials lie in the
// ground.
#include "data/map/floor.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/gear/finds.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/locate.hpp"
#include "rules/gear.hpp"

namespace realm::gear {
namespace {

constexpr std::int64_t MOST_AT_ONCE = 999;

int smithyLevel(const Player& player)
{
    return highestOf(player, BUILDING_TYPE_BLACKSMITH).level;
}

std::vector<int> openBooks(const Player& player)
{
    const int smithy = smithyLevel(player);
    std::vector<int> books;
    for (const BookMenuRow& book : player.config().all<BookMenuRow>())
        if (book.lv <= smithy)
            books.push_back(book.id);
    return books;
}

void requireBook(const Player& player, std::int64_t book)
{
    if (std::ranges::count(openBooks(player), book) == 0)
        throw Refusal{"BOOK_NOT_ACTIVE"};
}

void showBook(Player& player, const Json& content)
{
    const std::int64_t book = content["id"].toInt();
    requireBook(player, book);
    const int smithy = smithyLevel(player);
    std::vector<JsonWriter> list;
    for (const BookRow& entry : player.config().all<BookRow>())
        if (entry.bookId == book)
            list.push_back(JsonWriter().member("id", entry.id).member("open", int(entry.lv <= smithy)));
    player.send(MsgCode::BOOK_INIT,
                JsonWriter().member("menu", openBooks(player)).member("menuId", book).member("list", list));
}

void tellWhatHasOpened(Player& player)
{
    const int smithy = smithyLevel(player);
    const auto told = int(player.db().integer("SELECT smithy FROM atlas WHERE player = ?", player.id()));
    if (smithy <= told)
        return;
    player.db().run("REPLACE INTO atlas VALUES (?, ?)", player.id(), smithy);
    for (const BookMenuRow& book : player.config().all<BookMenuRow>())
        if (book.lv > told && book.lv <= smithy)
            player.send(MsgCode::BOOK_MENU_ADD, JsonWriter().member("id", book.id));
    for (const BookRow& entry : player.config().all<BookRow>())
        if (entry.lv > told && entry.lv <= smithy)
            player.send(MsgCode::BOOK_ADD, JsonWriter().member("id", entry.id));
}

// --- Making things ---

// No screen of the game hands out hero items, so a new one takes the place of a lesser one for the same
// soldiers, or else a free slot.
void putToUse(const Player& player, const ItemRow& item)
{
    std::vector<Find> finds = findsOf(player);
    const Find made = finds.back();
    std::erase_if(finds, [](const Find& find) { return find.slot == 0; });
    for (const Find& used : finds)
        if (used.item->attribute.first == item.attribute.first)
            return used.item->quality < item.quality ? wear(player, made, used.slot) : void();
    for (int slot = 1; slot <= HERO_SLOTS; ++slot)
        if (std::ranges::count(finds, slot, &Find::slot) == 0)
            return wear(player, made, slot);
}

void compose(Player& player, const Json& content)
{
    const BookRow* const entry = player.config().all<BookRow>().find(ItemId(content["id"].toInt()));
    const std::int64_t count = content["num"].toInt();
    if (!entry || entry->lv > smithyLevel(player))
        throw Refusal{"BOOK_MENU_NOT_ACTIVE"};
    requireBook(player, entry->bookId);
    if (count < 1 || count > MOST_AT_ONCE)
        throw Refusal{"BOOK_OUT_LIMIT"};
    const auto isMade = [entry](const Find& find) { return find.item->id == entry->id; };
    if (entry->isUnique() && (count > 1 || std::ranges::any_of(findsOf(player), isMade)))
        throw Refusal{"BOOK_OUT_LIMIT"};

    ItemAmounts price = entry->recipe;
    for (auto& [material, need] : price)
        if (owned(player, material) < (need *= count))
            throw Refusal{"BOOK_NOT_ENOUGH"};
    take(player, price, Process::Spent);
    give(player, {{entry->id, count}}, Process::Forged);
    if (const ItemRow& item = player.config()[entry->id]; item.useType == ITEM_USE_TYPE_HERO)
        putToUse(player, item);
    did(player, "compose", count, entry->id.number());
    player.send(MsgCode::BOOK_COMPOUND, JsonWriter().member("defId", entry->id).member("amount", count));
}

// --- Dig sites ---

// Of the lands that hold it, those where it is found most often.
std::vector<const LandRow*> richestIn(const Config& config, ItemId item)
{
    std::map<std::int64_t, std::vector<const LandRow*>> byWeight;
    for (const LandRow& land : config.all<LandRow>())
        for (const auto& [find, weight] : land.kaoguItems)
            if (find == item)
                byWeight[weight].push_back(&land);
    return byWeight.empty() ? std::vector<const LandRow*>() : byWeight.rbegin()->second;
}

// The nearest tile of one of these lands on which nothing stands, in ever larger squares around the city.
std::optional<Tile> findSite(const Player& player, const std::vector<const LandRow*>& lands)
{
    const Tile home = homeOf(player);
    const MapFloor floor(homeTerrain(), openRims(player.world()));
    const auto isSite = [&](Tile tile) {
        if (std::ranges::count(lands, &getMapConfigData(player.config(), floor, tile)) == 0)
            return false;
        const Cell cell = cellAt(player.world(), {tile});
        return cell.type == POINT_NORMAL && !cell.event && (cell.lord == 0 || cell.lord == player.id());
    };
    for (int reach = 1; !lands.empty() && reach < homeTerrain().grid().width(); ++reach)
        for (int along = -reach; along < reach; ++along)
            for (const auto& [x, y] :
                 {std::pair{along, -reach}, {reach, along}, {-along, reach}, {-reach, -along}})
                if (const Tile tile{home.x + x, home.y + y};
                    homeTerrain().grid().contains(tile.x, tile.y) && isSite(tile))
                    return tile;
    return {};
}

std::optional<Located> locate(const Player& player, std::int64_t item)
{
    const std::optional<Tile> site = findSite(player, richestIn(player.config(), ItemId(item)));
    if (!site)
        return {};
    return Located{*site, hasToolFor(player, *cellAt(player.world(), {*site}).land)};
}

const Feature feature({
    .name = "atlas",
    .tables = {"CREATE TABLE atlas (player INTEGER PRIMARY KEY, smithy INTEGER)"},
    .requests = {{MsgCode::BOOK_INIT, showBook}, {MsgCode::BOOK_COMPOUND, compose}},
    .hooks = {Locates{CROOD_DIG_SITE, locate},
              Opens{OpenButtonID_Arch, [](const Player& player) { return smithyLevel(player) > 0; }}},
    .describe = [](Player& player, JsonWriter& record) { record.member("menu", openBooks(player)); },
    .settle = tellWhatHasOpened,
});

} // namespace
} // namespace realm::gear
