// The finds of archaeology: the atlas, and what screens ask about gear, tools and materials.
#pragma once

#include "data/player/items.hpp"
#include "rules/gear.hpp"

#include <functional>
#include <set>

struct bookAltasData // an entry of the atlas
{
    ItemId id;
    int status = 0; // 1: the server has opened it
};

struct AtlasPart
{
    std::set<int> bookHand;                    // the books that are open
    int bookHandId = 0;                        // the one that was last asked for
    std::map<ItemId, bookAltasData> bookAtlas; // and its entries
    double asdefficiency = 0;                  // the share by which heroes dig better
};

// --- What the lord has. The records last until the next message. ---

using Finds = std::vector<const EtcItemData*>;

// nullptr for one that is gone.
[[nodiscard]] const EtcItemData* findOf(StackId uid);
// What is worn first, then the better before the worse. Items that this client doesn't know are left out.
[[nodiscard]] Finds findsWhere(const std::function<bool(const ItemRow&)>& wanted);
[[nodiscard]] Finds findsOfKind(int useType);
[[nodiscard]] std::vector<StackId> uidsOf(const Finds& finds);
// The one that is worn in that slot, or nullptr.
[[nodiscard]] const EtcItemData* getEquip(int useType);
// The bag holds something for that slot which is better than what is worn there, if anything is.
[[nodiscard]] bool bagHoldsBetter(int useType);
// Worn or not.
[[nodiscard]] std::int64_t getArchItemHaveNum(ItemId item);
// The lord owns that tool, or one that will do for it.
[[nodiscard]] bool betterThan(ItemId tool);

// --- The atlas ---

// How often the bag holds all of a recipe. Stacks of one material aren't added up.
[[nodiscard]] std::int64_t getBookNum(const ItemAmounts& recipe);
[[nodiscard]] bool isArchItemUnlocked(const BookRow& entry);
// What is worth making just now; none if nothing is.
[[nodiscard]] ItemId haveArchItemsToForge();
// Whether that is put on as soon as it has been made.
[[nodiscard]] bool getDressEquip(const ItemRow& made);
