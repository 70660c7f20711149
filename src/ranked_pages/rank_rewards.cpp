#include "ranked_pages/rank_rewards.hpp"

#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "game/open/rank_rewards.hpp"
#include "kit/tabbed_screen.hpp"
#include "model/activity_records.hpp"
#include "net/msg/activities.hpp"

namespace ranked_pages {
namespace {

constexpr int stagedRewardType = 1, singleRewardType = 11, totalRewardType = 12;
constexpr std::string_view TABS[]{"Button_first", "Button_second"};

std::vector<RangeReward> rangesOfBands(const Json& bands)
{
    std::vector<RangeReward> ranges;
    for (const Json& band : sortedBy(bands, "min"))
        ranges.push_back(
            {rankRange(band["min"].toInt(), band["max"].toInt()), readItemAmounts(band["rangeRewards"])});
    return ranges;
}

// Each key is the last rank of its band.
std::vector<RangeReward> rangesOfAward(const Json& award)
{
    std::map<std::int64_t, ItemAmounts> byLast;
    for (const auto& [last, items] : award.members())
        byLast[parseInt(last).value_or(0)] = readItemAmounts(items);
    std::vector<RangeReward> ranges;
    std::int64_t first = 1;
    for (const auto& [last, items] : byLast)
        ranges.push_back({rankRange(std::exchange(first, last + 1), last), items});
    return ranges;
}

class Activity_TongyongRewards : public TabbedScreen
{
public:
    explicit Activity_TongyongRewards(const std::vector<RewardList>& lists)
        : TabbedScreen("Activity_TongyongRewards", {.popIn = "bg"})
    {
        std::vector<Tab> tabs;
        for (std::size_t i = 0; i < lists.size(); ++i) {
            setText(TABS[i], lists[i].caption);
            tabs.push_back({.button = std::string(TABS[i]), .chosen = [this, bands = lists[i].bands] {
                                showRangeRewards(the("Panel_table"), rangesOfBands(bands));
                            }});
        }
        setShown(TABS[1], lists.size() > 1);
        setShown("Panel_tabs", !lists.front().caption.empty());
        setTabs(std::move(tabs));
    }
};

class timeLimitRewardSubcell : public TabbedScreen
{
public:
    explicit timeLimitRewardSubcell(int rewardType = singleRewardType)
        : TabbedScreen("Activity_TongyongRewards", {.popIn = "bg"})
    {
        setText(TABS[0], tr("TIMELIMITCELL_REWARDS_STAGERANK"));
        setText(TABS[1], tr("TIMELIMITCELL_REWARDS_TOTALRANK"));
        setTabs({tabOf(TABS[0], singleRewardType), tabOf(TABS[1], totalRewardType)},
                TABS[rewardType == totalRewardType ? 1 : 0]);
    }

private:
    [[nodiscard]] Tab tabOf(std::string_view button, int rewardType)
    {
        return {.button = std::string(button),
                .chosen = [this] { showRangeRewards(the("Panel_table"), {}); },
                .asks = msg::CheckActivity_Limit_Reward(rewardType),
                .answered =
                    [this](const Content& c) {
                        if (c["award"].size() == 0)
                            logError("The election has no prizes for its ranks");
                        showRangeRewards(the("Panel_table"), rangesOfAward(c["award"]));
                    }};
    }
};

const Provides limitRewards(openTimeLimitRewards, [](int rewardType) {
    if (rewardType != stagedRewardType && !openScreen<timeLimitRewardSubcell>())
        open<timeLimitRewardSubcell>(rewardType);
});

} // namespace

void showRankRewards(const std::vector<RewardList>& lists)
{
    open<Activity_TongyongRewards>(lists);
}

void askForRewardsOfStagedEvent()
{
    askInScene(msg::CheckActivity_Limit_Reward(stagedRewardType), [](const Content&) {});
}

void askForRewardsOfElection()
{
    open<timeLimitRewardSubcell>();
}

void showToldRewards(const Json& reply)
{
    if (reply.has("award2"))
        showRankRewards({{tr("ACTIVITYPVEREWARDVIEW_REWARD2"), reply["award2"]}});
    else
        openTimeLimitRewards(int(reply["type"].toInt()));
}

} // namespace ranked_pages
