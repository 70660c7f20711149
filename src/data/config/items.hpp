// Items: what lies in a lord's bag, in shops and in rewards.
#pragma once

#include "data/config.hpp"

#include <chrono>
#include <utility>

// What using an item does: column `useType`.
enum ItemUse : int
{
    ITEM_USE_TYPE_NONE = 0,
    // Speed-ups carry the key of the work that they shorten.
    USETYPE_BUILD = 2,
    USETYPE_LEVELUP = 3,
    USETYPE_CHANGE = 4,
    USETYPE_ALL = 112,
    USETYPE_STUDY = 113,
    USETYPE_TRAIN = 114,
    USETYPE_TREAT = 115,
    USETYPE_PRODUCE = 116,
    // A lord's gear: weapon, helmet, clothes, shoes, artifact.
    ITEM_USE_TYPE_ARTIFACT4 = 5,
    ITEM_USE_TYPE_ARTIFACT1 = 6,
    ITEM_USE_TYPE_ARTIFACT2 = 7,
    ITEM_USE_TYPE_ARTIFACT3 = 8,
    ITEM_USE_TYPE_ARTIFACT5 = 9,
    ITEM_USE_TYPE_HERO = 10, // lies in one of the four slots for hero items
    ITEM_USE_TYPE_VIPEXP = 106,
    ITEM_USE_TYPE_VIPTIME = 107,
    ITEM_USE_TYPE_GOLD = 108,
    ITEM_USE_TYPE_FOOD = 109,
    ITEM_USE_TYPE_WOOD = 110,
    ITEM_USE_TYPE_STONE = 111,
    ITEM_USE_TYPE_DIAMOND = 120,
    ITEM_USE_TYPE_WORKER = 121, // more workers
    ITEM_USE_TYPE_ENERGY = 122,
    ITEM_USE_TYPE_LORDEXP = 123,
    ITEM_USE_TYPE_BUFF = 130,
    ITEM_USE_TYPE_BOX = 131,
    ITEM_USE_TYPE_RENAME = 132,
    ITEM_USE_TYPE_ACTIVELINE = 133, // hires the second building queue
    ITEM_USE_TYPE_SERVANTEXP = 140,
    ITEM_USE_TYPE_HEROFRAGMENT = 141,
    ITEM_USE_TYPE_SUMMONSSCROLL = 142,
    ITEM_USE_TYPE_MOVECITY = 150,
    RAND_PLACE_CITYMOVE = 151,
    ITEM_MOVECITYHIGH = 152,
    ITEM_WARHORN = 153,
    ITEM_TRIBUTE = 154,
    ITEM_BOOST = 155, // is spent on the boost of a building
    ITEM_HEROFIGHTCOINS = 156,
    ITEM_HEROBLOOD = 157,
    // Finds of archaeology that nobody wears: pets for expeditions, and whole books.
    ITEM_USE_TYPE_ANIMAL = 161,
    ITEM_USE_TYPE_BOOKMENU = 162,
    // What gear is enhanced with.
    ITEM_ISMAGIC1 = 171,
    ITEM_ISMAGIC2 = 172,
    ITEM_ISMAGIC3 = 173,
    ITEM_ISMAGIC4 = 174,
    ITEM_ISMAGIC5 = 175
};

inline constexpr int ITEM_BOOK_TYPE = 2; // column `type`: a find of archaeology

// Rewards and prices name resources as items.
inline constexpr ItemId FOOD_GET{9001};
inline constexpr ItemId WOOD_GET{9002};
inline constexpr ItemId STONE_GET{9003};
inline constexpr ItemId GOLD_GET{9004};
inline constexpr ItemId DIAMOND_GET{9008};

using ItemAmounts = std::vector<std::pair<ItemId, std::int64_t>>;

// A property of the lord and what is added to it: a whole number is an amount, a fraction a share.
using Attribute = std::pair<std::string, double>;

struct ItemRow
{
    static const Table<ItemRow> TABLE;

    ItemId id;
    std::string name;
    std::string describe;
    std::string source; // where it is found; may be empty
    std::string icon;
    int quality = 1;     // 1 to 7
    std::string showtxt; // a short text on the icon, such as "1h"
    bool isUse = false;  // has a use button in the bag
    int type = 0;
    int useType = ITEM_USE_TYPE_NONE;
    double useEffect = 0;              // how much of it; a buff's id
    ItemAmounts contents;              // what a box holds, also in column `useEffect`
    Attribute attribute;               // what gear does for who wears it, in that column too
    int maxPile = 0;                   // the forge suggests no more than so many
    std::chrono::seconds seeEffect{0}; // what a speed-up takes off; how long a buff lasts
    int sort = 0;                      // place in the bag
    int price = 0;                     // in diamonds, where the shop sells it

    void read(ConfigRow& in);
};
