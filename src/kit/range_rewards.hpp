// What the places of a ranking earn, a row for each range of them.
//
//     <use layout="rangeRewards" name="Panel_table" top="58" bottom="0"/>
//
//     showRangeRewards(the("Panel_table"), {{rankRange(1, 1), gold}, {rankRange(2, 10), silver}});
#pragma once

#include "kit/pieces.hpp"

struct RangeReward
{
    std::string ranks;
    ItemAmounts items;
};

// From the top. With `counted` the ranges are no ranks but numbers of that, and the last is the best.
void showRangeRewards(Node& rangeRewards, std::vector<RangeReward> ranges, std::string counted = {});
// "5", "4-10"
[[nodiscard]] std::string rankRange(std::int64_t first, std::int64_t last);
