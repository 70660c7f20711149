// What a lord has in the bag, and what the shops offer.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/json.hpp"

#include <map>

enum FindPlace : int
{
    FIND_IN_BAG = 1,
    FIND_WORN = 2,
    FIND_TAKEN_OFF = 5 // in the bag again
};

// A list of {"type", "value"}.
[[nodiscard]] std::vector<Attribute> readAttributes(const Json& list);

struct EtcItemData // one stack
{
    EtcItemData() = default;
    explicit EtcItemData(const Json& c);

    StackId uid;
    ItemId defid;
    std::int64_t count = 0;
    int locValue = 0; // a FindPlace
    std::int64_t locData = 0;
    std::int64_t remateTime = 0;
    int holeNum = 0;               // refined holes of an artifact
    std::vector<Attribute> pro;    // and its magic
    std::vector<Attribute> tmpPro; // rolled, and not yet confirmed

    [[nodiscard]] bool isWorn() const { return locValue == FIND_WORN; }
};

struct ShopItemData
{
    enum class SellType
    {
        Diamonds = 1,
        AllianceBadges = 2,
        Exchange = 3,
        Contribution = 4
    };
    ShopItemData() = default;
    explicit ShopItemData(const Json& c);

    std::int64_t uid = 0;
    ItemId defid;
    std::int64_t amount = 0; // in one purchase
    int itemtype = 0;        // the use by which shops sort
    SellType sellType{};
    std::int64_t price = 0; // unless it is exchanged for other items
    ItemAmounts gift;       // these
    int buyed = 0;
    int limit = 0;
};

struct ItemsPart
{
    std::map<StackId, EtcItemData> pkg;
    std::map<int, std::map<ItemId, ShopItemData>> shopList; // by `ShopType`
    // Archaeology: all, whether worn or not.
    std::map<StackId, EtcItemData> bookEquipData;
    Json heroEquips; // what the heroes wear, as the server lists it

    [[nodiscard]] std::int64_t countOf(ItemId item) const;
};
