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
// These two ask the server: for the event in stages that runs, and for the election's stage and whole.
void showRewardsOfStagedEvent();
void showRewardsOfElection();

} // namespace ranked_pages
