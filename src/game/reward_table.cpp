#include "game/reward_table.hpp"

#include "data/item_amounts.hpp"
#include "kit/range_rewards.hpp"
#include "kit/screen.hpp"
#include "net/msg/cross_server.hpp"

namespace {

// By their keys, as numbers.
std::vector<RangeReward> rangesOf(const Json& award)
{
    std::map<std::int64_t, Json> sorted;
    for (const auto& [key, range] : award.members())
        sorted[parseInt(key).value_or(0)] = range;
    std::vector<RangeReward> ranges;
    for (const auto& [key, range] : sorted)
        ranges.push_back({rankRange(range["bg"].toInt(), range["ed"].toInt()), readItemAmounts(range["rw"])});
    return ranges;
}

class crossServerReward : public Screen
{
public:
    crossServerReward(const Content& reply, const RewardTableUse& use)
        : Screen("crossServerrewards", {.popIn = "bg"})
    {
        setText("Text_stage", tr(use.heading));
        showRangeRewards(the("Panel_table"), rangesOf(reply["award"]));
    }
};

} // namespace

void showRewardTable(const RewardTableUse& use, std::int64_t stp)
{
    askThenOpen<crossServerReward>(msg::Cross_Sever_Reward(use.type, int(stp)), use);
}
