// The pop-up that tells what the ranks of an event earn.
#pragma once

#include "engine/base/json.hpp"
#include "kit/range_rewards.hpp"

namespace ranked_pages {

struct RewardList
{
    std::string caption; // of its tab; one list without a caption has no tab
    Json bands;          // each {min, max, rangeRewards}
};

// One list or two.
void showRankRewards(const std::vector<RewardList>& lists);
// The server tells those of an event in stages and of an election, also unasked (ACTIVITY_LIMIT_REWARDS).
void askForToldRewards(bool ofElection);
void showToldRewards(const Json& reply);

} // namespace ranked_pages
