// The events whose points open four chests: in stages, the election, the festival's plunder, and the race of
// the town centres.
#include "data/config/activity_stages.hpp"
#include "data/item_amounts.hpp"
#include "data/rank_kinds.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/open/activities.hpp"
#include "game/open/chat.hpp"
#include "kit/activity_head.hpp"
#include "kit/milestone_bar.hpp"
#include "model/activity_records.hpp"
#include "net/codes.hpp"
#include "ranked_pages/rank_rewards.hpp"

namespace ranked_pages {
namespace {

constexpr std::size_t CHESTS = 4;
constexpr int STAGES_OF_AN_ELECTION = 5;

// Without stages; its time is told in ms, and may be that until it begins.
struct ChestsData : TimeLimitDetailData
{
    ChestsData(const Json& c, const Clock& clock) : TimeLimitDetailData(c, clock), open(openStateOf(c))
    {
        stageID = c["stageID"].toInt();
        end = endInMillis(c["endTime"], clock);
    }
    // Not every answer has a status.
    void update(const Json& c, const Clock&) override
    {
        for (StatusEntry& chest : rewards)
            if (chest.key == c["stage"].toInt())
                chest.status = int(c["status"].toInt(CLAIMED));
    }

    ActivityOpenState open;
};

class ChestsPage : public ActivityPage
{
protected:
    ChestsPage(std::string_view layout, const PageSetup& setup) : ActivityPage(layout, setup)
    {
        const auto* const chests = dynamic_cast<const ChestsData*>(&event());
        showTimeOfRun(head(), chests ? chests->open : ACTIVITY_OPEN_STATE_OPENING, *event().end);
        keepShown([this] { setRewardInfo(); });
    }

    [[nodiscard]] const TimeLimitDetailData& event() const { return detail<TimeLimitDetailData>(); }

private:
    void setRewardInfo()
    {
        std::vector<Milestone> milestones;
        for (const StatusEntry& chest : event().rewards)
            if (milestones.size() < CHESTS)
                milestones.push_back({.need = chest.key,
                                      .rewards = readItemAmounts(chest.content["items"]),
                                      .state = claimStateOf(chest.status),
                                      .claim = [this, key = chest.key] { claim(key, event().stageID); }});
        showMilestones(the("Panel_way"), event().number, milestones);
    }
};

class timeLimitDetailSubcell : public ChestsPage
{
public:
    explicit timeLimitDetailSubcell(const PageSetup& setup) : ChestsPage("timeLimitCell_detail", setup)
    {
        const bool election = activityId() == ACTIVITY_ID_LINGZHUXUANJU;
        leadsTo("Button_stageRank", openRankOf, int(rankView::PROMITION_SINGLE), PlayerId());
        leadsTo("Button_totalRank", openRankOf, int(rankView::PROMITION_TOTAL), PlayerId());
        leadsTo("Button_historyRank", openRankOf, int(rankView::PROMITION_HISTORY), PlayerId());
        onClick("Button_rewards", [election] { askForToldRewards(election); });
        on(MsgCode::ACTIVITY_LIMIT_REWARDS, showToldRewards);
        if (activityId() == ACTIVITY_LUEDUO_PLUNDER)
            showWithoutStages();
        else
            showStage(election ? STAGES_OF_AN_ELECTION : event().allstage);
    }

private:
    void showStage(std::int64_t stages) const
    {
        const ActivityStageRow* const stage = session().config.find(Id<ActivityStageRow>(event().stageID));
        setText("Text_stage", tr("WITH_NOTE", tr("TID_STAGE"), concat(event().stage, '/', stages)));
        setText("Text_stageInfo", stage ? stage->desc : "");
        showScore("Panel_stage", withRank(tr("TURNPLATEDETAIL_SCORE_TODAY"), event().singleRanking),
                  event().number);
        showScore("Panel_total", withRank(tr("TIMELIMITCELL_TOTAL"), event().totalRanking), event().nm);
    }

    void showWithoutStages() const
    {
        setText("Text_stage", tr("TIMELIMITCELL_CHESTS"));
        setText("Text_stageInfo", tr("RANKVIEW_REWARD_DELIVER"));
        setShown("Panel_stage", false);
        showScore("Panel_total", tr("CN2_25"), event().number);
    }

    [[nodiscard]] static std::string withRank(std::string_view label, std::int64_t rank)
    {
        return concat(label, " · ",
                      rank > 0 ? concat(tr("CN2_36"), ' ', rank) : tr("RECHARGERANKCELL_OUT_RANK"));
    }

    void showScore(std::string_view plate, std::string_view label, std::int64_t points) const
    {
        const Form form(the(plate));
        form.setText("Text_label", label);
        form.setText("Text_score", points);
    }
};

// The election before it begins.
class timeLimitSubcell : public ActivityPage
{
public:
    explicit timeLimitSubcell(const PageSetup& setup) : ActivityPage("timeLimitCell", setup)
    {
        constexpr std::size_t SHOWN = 4;
        showTimeToStart(head(), *detail().end);
        ItemAmounts rewards = readItemAmounts(detail<TimeLimitData>().rewards);
        rewards.resize(std::min(rewards.size(), SHOWN));
        showRewards(the("Panel_items"), rewards);
        leadsTo("Button_historyRank", openRankOf, int(rankView::PROMITION_HISTORY), PlayerId());
    }
};

std::unique_ptr<ActivityPage> makeElection(const PageSetup& setup)
{
    const std::int64_t open = setup.reply["open"].toInt();
    if (open == ACTIVITY_OPEN_STATE_WILL_OPEN)
        return makePage<timeLimitSubcell>(setup);
    return open == ACTIVITY_OPEN_STATE_OPENING ? makePage<timeLimitDetailSubcell>(setup) : nullptr;
}

class CityLevelUpActivityCell : public ChestsPage
{
public:
    explicit CityLevelUpActivityCell(const PageSetup& setup) : ChestsPage("CityLevelUpActivityCell", setup)
    {
        setText("Text_mynumber",
                tr("LABEL_AND_VALUE", tr("CITYLEVELUPACTIVITYCELL_MYCITYLEVEL"), event().number));
        leadsTo("Button_rank", openCityLevelRanks);
        onClick("Button_reward", [bands = setup.reply["reward"]] { showRankRewards({{"", bands}}); });
    }
};

const KeepsDetails details({ACTIVITY_LUEDUO_PLUNDER, ACTIVITY_ID_CITYLEVEL}, readDetail<ChestsData>);
const ActivityPages pages({{.id = ACTIVITY_ID_TIMELIMIT, .make = makePage<timeLimitDetailSubcell>},
                           {.id = ACTIVITY_LUEDUO_PLUNDER, .make = makePage<timeLimitDetailSubcell>},
                           {.id = ACTIVITY_ID_LINGZHUXUANJU, .make = makeElection},
                           {.id = ACTIVITY_ID_CITYLEVEL, .make = makePage<CityLevelUpActivityCell>}});

} // namespace
} // namespace ranked_pages
