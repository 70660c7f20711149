// All that is sold, and all that chance gives. Each feature keeps its rows in a file of its own, in the
// folders offer/ and draw/.
#pragma once

#include "data/config/items.hpp"

using OfferId = Id<struct OfferRow>;

struct OfferRow
{
    static const Table<OfferRow> TABLE;

    // What a limit holds for: column `per`, as "life", "day" or "run".
    enum class Per
    {
        Life,
        Day,
        Run // of an activity, or until a shop has new goods
    };

    OfferId id; // its shop × 1000 + its place there
    ItemAmounts goods;
    ItemAmounts price;
    std::int64_t limit = 0; // 0: none
    Per per = Per::Life;
    std::string needs; // a goal that the lord must have reached, such as "upBuilding:center|10"

    [[nodiscard]] std::int64_t shop() const { return id.number() / 1000; }
    [[nodiscard]] int level() const; // the number that `needs` ends in, or 0
    void read(ConfigRow& in);
};

struct DrawRow
{
    static const Table<DrawRow> TABLE;

    std::string id; // its pool and its place there, as "summon/3"
    std::string pool;
    int place = 0;
    int weight = 0;    // against the others of its pool
    ItemAmounts goods; // none for a blank

    void read(ConfigRow& in);
};
