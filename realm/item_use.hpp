// What items do when they are used up. A feature brings the uses that are its own:
//
//     .hooks = {ItemEffect{ITEM_USE_TYPE_VIPEXP, addVipPoints}},
#pragma once

#include "realm/goods.hpp"

namespace realm {

struct ItemEffect
{
    int useType;
    // So many have just been taken from the bag; a refusal puts them back.
    void (*use)(Player&, const ItemRow&, std::int64_t count);
    // How much of what they bring the lord has use for; more of them stay in the bag. None: of any amount.
    std::int64_t (*room)(const Player&) = nullptr;

    [[nodiscard]] int key() const { return useType; }
};

// How many of them the lord has use for.
[[nodiscard]] std::int64_t countOfUse(const Player& player, ItemId item);
// Refuses what can bring the lord nothing more, such as VIP points at their highest level.
void requireUseFor(const Player& player, ItemId item);
// Refuses what the lord lacks, and what no feature has a use for.
void useItems(Player& player, ItemId item, std::int64_t count);

// The item of a stack that a client names. Refuses one that isn't this lord's.
[[nodiscard]] const ItemRow& itemOfStack(const Player& player, const Json& uid);
// A count of items that a client names. Refuses what is none.
[[nodiscard]] std::int64_t countOfItems(const Json& count);

} // namespace realm
