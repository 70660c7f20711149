// All that a lord can be given or pay with is an item, and `give` and `take` are the only way. Resources,
// diamonds, experience, energy and the currencies (data/config/currencies.hpp) lie in purses, all else in the
// bag. Both tell the client, and count as the deeds GAINED and SPENT with the item as their subject, but for
// what is refunded or lost.
#pragma once

#include "data/config/items.hpp"
#include "data/stock.hpp"
#include "net/process.hpp"
#include "realm/player.hpp"

namespace realm {

inline constexpr std::string_view GAINED = "gained", SPENT = "spent";

[[nodiscard]] std::int64_t owned(const Player& player, ItemId item);
void give(const Player& player, const ItemAmounts& items, Process process);
// Refuses where there is too little of one. Take a price in one call: a second that asks for diamonds within
// one request is taken for a finger that taps twice.
void take(const Player& player, const ItemAmounts& items, Process process);

// Short forms.
[[nodiscard]] Stock stockOf(const Player& player);
void pay(const Player& player, const Stock& price);
void payDiamonds(const Player& player, std::int64_t price);

[[nodiscard]] ItemAmounts asItems(const Stock& stock);
// [[id, count], …], as messages list rewards and most of them soldiers.
[[nodiscard]] std::vector<std::vector<std::int64_t>> asPairs(const auto& amounts)
{
    std::vector<std::vector<std::int64_t>> pairs;
    for (const auto& [id, count] : amounts)
        pairs.push_back({id.number(), count});
    return pairs;
}

// A hook for an item that doesn't lie in the bag:
//
//     .hooks = {Purse{.item = PRESTIGE, .shortage = {"PRESTIGE_NOT_ENOUGH"}, .tell = tellPrestige}},
struct Purse
{
    ItemId item;
    Refusal shortage{"ITEM_NOT_ENOUGH"};
    // When all of a `give` or `take` is booked; purses that share a function are told of in one call. What is
    // taken is below 0. Without it, the client learns the amount when it asks.
    void (*tell)(const Player&, const ItemAmounts& changes, Process) = nullptr;
    // Both or neither: only for what is more than a number, or has a place of its own.
    std::int64_t (*amount)(const Player&, ItemId) = nullptr;
    void (*add)(const Player&, ItemId, std::int64_t change, Process) = nullptr;

    [[nodiscard]] std::int64_t key() const { return item.number(); }
};

} // namespace realm
