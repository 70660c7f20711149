#include "game/reward_table.hpp"

#include "data/config/cross.hpp"
#include "data/item_amounts.hpp"
#include "kit/range_rewards.hpp"
#include "kit/tabbed_screen.hpp"
#include "model/items.hpp"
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
        ranges.push_back(
            {rankRange(range["bg"].toInt(), range["ed"].toInt()), knownOf(readItemAmounts(range["rw"]))});
    return ranges;
}

class crossServerReward : public TabbedScreen
{
public:
    crossServerReward(const Content& reply, const RewardTableUse& use)
        : TabbedScreen("crossServerrewards", {.popIn = "bg"})
    {
        const bool hasTabs = use.type == RankRewardType;
        setShown("Tabs", hasTabs);
        setShown("Panel_heading", !hasTabs);
        setText("Text_stage", tr(use.heading));
        const int stp = int(reply["stp"].toInt());
        std::vector<Tab> tabs{tabFor("Button_stage", use.type, stp)};
        if (hasTabs)
            tabs.push_back(tabFor("Button_total", totalRewardType, stp));
        setTabs(std::move(tabs), "Button_stage", &reply);
    }

private:
    Tab tabFor(std::string button, int type, int stp)
    {
        return {.button = std::move(button),
                .asks = msg::Cross_Sever_Reward(type, stp),
                .answered = [this](const Content& reply) { setRewardInfos(reply); }};
    }

    void setRewardInfos(const Content& reply)
    {
        std::vector<RangeReward> ranges = rangesOf(reply["award"]);
        const bool ofConquests = reply["type"].toInt() == totalRewardType;
        if (ofConquests)
            for (RangeReward& range : ranges)
                range.ranks = tr("CROSS_SERVER_TEXT_BAD_NUM", range.ranks);
        showRangeRewards(the("Panel_table"), std::move(ranges),
                         ofConquests ? tr("CROSS_SERVER_TEXT_FLOOD") : "");
    }
};

} // namespace

void showRewardTable(const RewardTableUse& use, std::int64_t stp)
{
    askThenOpen<crossServerReward>(msg::Cross_Sever_Reward(use.type, int(stp)), use);
}
