/*
 * Moves items in and out of a lord's hands. give and take merge their lists with summed and pass
 * signed changes to book, which stores them, counts the deeds and then calls the purses' tell
 * functions. Each item has one place: the gear finds, the bag, the purse table, or wherever its
 * Purse hook keeps it. owned has to read where add writes, because take relies on it to refuse a
 * price that is too high.
 */
#include "realm/goods.hpp"

#include "data/item_amounts.hpp"
#include "data/resources.hpp"
#include "realm/bag.hpp"
#include "realm/deeds.hpp"
#include "realm/gear/finds.hpp"
#include "realm/setups.hpp"

#include <algorithm>
#include <stdexcept>

namespace realm {
namespace {

// Null is an ordinary answer: such an item lies in the bag or among the gear finds.
const Purse* purseOf(ItemId item)
{
    return findHook<Purse>(item.number());
}

bool isFind(const Player& player, ItemId item)
{
    return player.config()[item].type == ITEM_BOOK_TYPE;
}

// Each item once, and none of which there is nothing.
ItemAmounts summed(const Config& config, const ItemAmounts& items)
{
    // Entries are checked before they are merged, so 3 and -1 of one item throw instead of passing
    // as 2.
    for (const auto& [item, count] : items)
        if (count < 0 || !config.find(item)) // whoever lets a client choose has to check
            throw std::invalid_argument(
                concat("nobody can give or take ", count, " of item ", item.number()));
    ItemAmounts sums;
    addTo(sums, items);
    return sums;
}

// The change is signed, and nothing here stops an amount from falling below 0; take checks that
// beforehand. In the purse table the first change makes the row and later ones add to it: 40 with
// a change of -15 becomes 25.
void add(const Player& player, ItemId item, std::int64_t change, Process process)
{
    const Purse* const purse = purseOf(item);
    if (isFind(player, item))
        gear::addFinds(player, item, change, process);
    else if (!purse)
        addToBag(player, item, change, process);
    else if (purse->add)
        purse->add(player, item, change, process);
    else
        player.db().run("INSERT INTO purse VALUES (?, ?, ?)"
                        " ON CONFLICT (player, item) DO UPDATE SET amount = amount + excluded.amount",
                        player.id(), item.number(), change);
}

void tell(const Player& player, const ItemAmounts& changes, Process process)
{
    using Telling = std::pair<decltype(Purse::tell), ItemAmounts>;
    // One entry for each tell function, in the order they first turn up. If items A and C share
    // one and B has another, the first is called once with A and C, the second with B.
    std::vector<Telling> tellings;
    for (const auto& change : changes) {
        const Purse* const purse = purseOf(change.first);
        if (!purse || !purse->tell)
            continue;
        const auto known = std::ranges::find(tellings, purse->tell, &Telling::first);
        (known == tellings.end() ? tellings.emplace_back(purse->tell, ItemAmounts()) : *known)
            .second.push_back(change);
    }
    for (const auto& [tellOf, its] : tellings)
        tellOf(player, its, process);
}

void book(const Player& player, const ItemAmounts& changes, Process process)
{
    // Empty lists and counts of 0 end here, with no deed and no message.
    if (changes.empty())
        return;
    player.changed();
    for (const auto& [item, change] : changes)
        add(player, item, change, process);
    // The sign picks the deed and the count is positive: -30 counts as 30 SPENT. No change is 0,
    // as summed has dropped those.
    if (process != Process::Refunded && process != Process::Lost)
        for (const auto& [item, change] : changes)
            did(player, change > 0 ? GAINED : SPENT, std::abs(change), item.number());
    // Comes after all changes are stored, so a tell function that reads an amount finds the final
    // one.
    tell(player, changes, process);
}

ItemAmounts readItems(const Player& player, Words& words)
{
    const ItemId item = words.row<ItemRow>(player.config()).id;
    return {{item, words.numberOr(1)}};
}

void giveItems(Player& player, Words& words)
{
    give(player, readItems(player, words), Process::Reward);
}

void takeItems(Player& player, Words& words)
{
    take(player, readItems(player, words), Process::Spent);
}

// Neither gained nor spent: tallies stay as they are.
void setAmount(const Player& player, ItemId item, std::int64_t wanted)
{
    // With 30 owned and 10 wanted, more is -20 and 20 are taken. If the amount is right already, a
    // take of 0 changes nothing. A wanted amount below 0 asks for more than is owned and is
    // refused.
    const std::int64_t more = wanted - owned(player, item);
    if (more > 0)
        give(player, {{item, more}}, Process::Refunded);
    else
        take(player, {{item, -more}}, Process::Lost);
}

void setItems(Player& player, Words& words)
{
    const ItemId item = words.row<ItemRow>(player.config()).id;
    setAmount(player, item, words.number());
}

void setDiamonds(Player& player, Words& words)
{
    setAmount(player, DIAMOND_GET, words.number());
}

void setStock(Player& player, Words& words)
{
    const std::int64_t wanted = words.number();
    for (const Resource& resource : RESOURCES)
        setAmount(player, resource.item, wanted);
}

const Feature goods({
    .name = "goods",
    .tables = {"CREATE TABLE purse (player INTEGER, item INTEGER, amount INTEGER,"
               " PRIMARY KEY (player, item)) WITHOUT ROWID"},
    .hooks = {Setup{"give", "ITEM [COUNT]", "gives items, resources or currencies as a reward", giveItems},
              Setup{"take", "ITEM [COUNT]", "spends them", takeItems},
              Setup{"own", "ITEM COUNT", "leaves exactly so many", setItems},
              Setup{"diamonds", "COUNT", "leaves exactly so many diamonds", setDiamonds},
              Setup{"stock", "COUNT", "leaves exactly so much of each resource", setStock}},
});

} // namespace

std::int64_t owned(const Player& player, ItemId item)
{
    // A purse with an amount function answers for itself; the others are read from the table. Of
    // the gear finds, only unworn pieces count, so worn ones can't be spent.
    const Purse* const purse = purseOf(item);
    if (!purse)
        return isFind(player, item) ? gear::countUnworn(player, item) : countInBag(player, item);
    if (purse->amount)
        return purse->amount(player, item);
    return player.db().integer("SELECT amount FROM purse WHERE player = ? AND item = ?", player.id(),
                               item.number());
}

void give(const Player& player, const ItemAmounts& items, Process process)
{
    book(player, summed(player.config(), items), process);
}

void take(const Player& player, const ItemAmounts& items, Process process)
{
    // Merging matters for the check below: two entries of 3 would each pass against 5 owned, but 6
    // don't.
    ItemAmounts changes = summed(player.config(), items);
    for (auto& [item, count] : changes) {
        // Each item is checked before book stores the first change, so a refusal leaves nothing
        // half taken. A purse names its own shortage.
        if (owned(player, item) < count)
            throw purseOf(item) ? purseOf(item)->shortage : Refusal{"ITEM_NOT_ENOUGH"};
        count = -count;
    }
    book(player, changes, process);
}

Stock stockOf(const Player& player)
{
    Stock stock;
    for (const Resource& resource : RESOURCES)
        stock.*resource.amount = owned(player, resource.item);
    return stock;
}

void pay(const Player& player, const Stock& price)
{
    // One take for all resources: if one is short, none is paid.
    take(player, asItems(price), Process::Spent);
}

void payDiamonds(const Player& player, std::int64_t price)
{
    take(player, {{DIAMOND_GET, price}}, Process::Spent);
}

ItemAmounts asItems(const Stock& stock)
{
    ItemAmounts items;
    // Leaves out zeros, so a free price becomes an empty list and pay does nothing.
    for (const Resource& resource : RESOURCES)
        if (stock.*resource.amount != 0)
            items.emplace_back(resource.item, stock.*resource.amount);
    return items;
}

} // namespace realm
