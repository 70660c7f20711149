// What can be bought for money: shops, offers, activities and alliances all name these products by their ids.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/json.hpp"

#include <map>
#include <set>

struct RechargeData
{
    RechargeData() = default;
    explicit RechargeData(const Json& c);

    std::int64_t id = 0;
    int limit = 0; // purchases left
    int type = 0;
    std::int64_t rmb = 0; // the price, in hundredths
    std::int64_t diamond = 0;
    std::int64_t give = 0;      // diamonds on top
    std::int64_t limitGive = 0; // and in their place, while `limit` lasts
    std::string icon;
    std::string gid; // what the store calls it
    ItemAmounts items;
    std::int64_t originPrice = 0; // what the items are worth, in diamonds
    double pricePercent = 0;      // the list price against the price
};

// A card that gives something every day.
struct MonthWeekData
{
    enum class Kind
    {
        Week = 1,
        Month = 2,
        HalfMonth = 3
    };
    enum class Status
    {
        NotBought = -1,
        Claimable = 0,
        Claimed = 1 // today
    };
    MonthWeekData() = default;
    explicit MonthWeekData(const Json& c);

    std::int64_t id = 0; // also that of its product
    Kind type = Kind::Week;
    Status status = Status::NotBought;
    std::string title;
    std::string content;
    std::int64_t buyNum = 0; // diamonds that come with the purchase
    ItemAmounts items;       // each day
    int day = 0;
    int total = 0;
    int rnm = 0; // times bought, and the most
    int limit = 0;
};

struct RechargePart
{
    std::map<std::int64_t, RechargeData> recharge;
    std::vector<MonthWeekData> monthWeekInfos; // of each kind those told last, in the server's order

    std::map<std::string, std::string> iaplocalize; // prices as the phone's store words them, by `gid`

    std::set<int> paymentIOSChanels; // the stores that are open, by `OrderSource`
    std::set<int> paymentAndroidChanels;

    // nullptr for a product that isn't on sale.
    [[nodiscard]] const RechargeData* find(std::int64_t product) const;
};
