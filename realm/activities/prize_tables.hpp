// The tables of prizes that clients ask for by their kind.
#pragma once

#include "data/config/activities.hpp"

namespace realm::calendar {

// A hook. A kind that nobody brings has an empty table.
struct PrizeTable
{
    int type;
    std::vector<const ActivityPrizeRow*> (*rows)(const Config&);

    [[nodiscard]] int key() const { return type; }
};

template<const ActivityId& ACTIVITY>
[[nodiscard]] std::vector<const ActivityPrizeRow*> prizesFor(const Config& config)
{
    return prizesOf(config, ACTIVITY);
}

} // namespace realm::calendar
