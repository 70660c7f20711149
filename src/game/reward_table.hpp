// What the places of a ranking earn, as the server tells when the table opens.
#pragma once

#include "data/texts.hpp"

#include <cstdint>

struct RewardTableUse
{
    int type;                 // of the request
    std::string_view heading; // a text's key
};
inline constexpr RewardTableUse CROSSSERVEREVENT{
    7, "CROSS_TEXT_MY_RANK_REWARD"_key}; // a second tab has the conquests
inline constexpr RewardTableUse BOSSSUBBCELL_REWARDS{10, "CROSS_TEXT_MY_RANK_PARTAKE"_key};
inline constexpr RewardTableUse MUMBOCOMINGREWARDS{11, "ACTIVITYPVEVIEW_RAWARD"_key};

// `stp` says whose table it is: of the night demon its row, of the cross-server war the round.
void showRewardTable(const RewardTableUse& use, std::int64_t stp = 1);
