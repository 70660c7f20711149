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

// It shows whatever the server tells of them, whoever has asked.
class timeLimitRewardSubcell : public Screen
{
public:
    explicit timeLimitRewardSubcell(const Json& reply) : Screen("Activity_TongyongRewards", {.popIn = "bg"})
    {
        setText(TABS[0], tr("TIMELIMITCELL_REWARDS_STAGERANK"));
        setText(TABS[1], tr("TIMELIMITCELL_REWARDS_TOTALRANK"));
        tabs().onChoose([this](int tab) {
            send(msg::CheckActivity_Limit_Reward(tab == 0 ? singleRewardType : totalRewardType),
                 {.ended = [this](Outcome) { tabs().choose(shown_); }});
        });
        on(MsgCode::ACTIVITY_LIMIT_REWARDS, [this](const Content& c) { show(c); });
        show(reply);
    }

private:
    void show(const Json& reply)
    {
        if (reply["award"].size() == 0)
            logError("The election has no prizes for its ranks");
        shown_ = reply["type"].toInt() == totalRewardType ? 1 : 0;
        tabs().choose(shown_);
        showRangeRewards(the("Panel_table"), rangesOfAward(reply["award"]));
    }

    [[nodiscard]] Tabs& tabs() const { return the<Tabs>("Panel_tabs"); }

    int shown_ = 0;
};

const Provides limitRewards(openTimeLimitRewards, [](const Json& reply) {
    if (reply.has("award"))
        openOnce<timeLimitRewardSubcell>(reply);
});

} // namespace

void showRankRewards(const std::vector<RewardList>& lists)
{
    open<Activity_TongyongRewards>(lists);
}

void askForToldRewards(bool ofElection)
{
    askInScene(msg::CheckActivity_Limit_Reward(ofElection ? singleRewardType : stagedRewardType), {});
}

void showToldRewards(const Json& reply)
{
    if (reply.has("award2"))
        showRankRewards({{tr("ACTIVITYPVEREWARDVIEW_REWARD2"), reply["award2"]}});
    else
        openTimeLimitRewards(reply);
}

} // namespace ranked_pages
