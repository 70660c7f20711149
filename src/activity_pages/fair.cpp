// The day's fair: tasks that give points in four steps, and what the points bring. Nothing is claimed
// here.
#include "data/config/activity_tasks.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/milestone_bar.hpp"

namespace activity_pages {
namespace {

constexpr std::size_t STEPS = 4;
constexpr std::size_t PREVIEWED = 4; // items, of a tier that has more

struct DailyHappyData : ActivityDetail
{
    struct Task
    {
        Id<DailyHappyRow> smallId;
        std::int64_t num = 0;
    };
    struct Prize
    {
        std::int64_t integeral = 0; // the points that it needs
        ItemAmounts items{};
    };

    DailyHappyData(const Json& c, const Clock& clock)
        : open(c["open"].toInt() == ACTIVITY_OPEN_STATE_OPENING), score(c["numIntegral"].toInt())
    {
        end = endInSeconds(c["countDown"], clock);
        for (const Json task : c["list"])
            list.push_back({Id<DailyHappyRow>(task["smallId"].toInt()), task["num"].toInt()});
        for (const Json tier : c["integralItems"]) {
            integralItems.push_back({tier["integeral"].toInt()});
            for (const Json item : tier["Items"])
                integralItems.back().items.emplace_back(ItemId(item["defId"].toInt()),
                                                        item["defNum"].toInt());
        }
    }

    bool open;
    std::int64_t score;
    std::vector<Task> list;
    std::vector<Prize> integralItems;
};

void showTask(const Form& form, const DailyHappyData::Task& task)
{
    const DailyHappyRow& row = session().config[task.smallId];
    form.setText("Text_name", row.stage);
    form.setText("Text_desc", row.desc);
    form.setText("Text_done", task.num);
    std::vector<std::int64_t> needs;
    for (std::size_t index = 0; index < STEPS; ++index) {
        Panel& panel = form.the(numbered("Panel_step", int(index) + 1));
        panel.setVisible(index < row.perAward.size());
        if (index >= row.perAward.size())
            continue;
        const auto [count, points] = row.perAward[index];
        const Form step(panel);
        step.setText("Text_need", concat('(', shortNumber(count), ')'));
        step.setText("Text_target", concat('+', points));
        step.the<Text>("Text_target").setColourName(task.num >= count ? "good" : "faint");
        needs.push_back(count);
    }
    const float share = needs.empty() ? 0 : milestoneShare(task.num, needs) * float(needs.size()) / STEPS;
    form.the<Bar>("LoadingBar_progress").setPercent(100 * share);
}

void showPrize(Node& node, const DailyHappyData::Prize& prize, std::int64_t score)
{
    const Form row(node);
    dynamic_cast<Panel&>(node).setLook(score >= prize.integeral ? "row-gold" : "row");
    row.setText("Text_current_score", concat(numberText(prize.integeral), ' ', tr("TID_POINTS")));
    row.setShown("Image_reached", score >= prize.integeral);
    showRewardStrip(row.the("Panel_items"), prize.items);
}

class highVeryDaySubcell : public ActivityPage
{
public:
    explicit highVeryDaySubcell(const PageSetup& setup) : ActivityPage("highVeryDayCell", setup)
    {
        const auto& record = detail<DailyHappyData>();
        setShown("Image_open", record.open);
        setShown("Image_close", !record.open);
        if (record.open)
            initOpenViewData(record);
        else
            initCloseViewData(record);
    }

private:
    void initCloseViewData(const DailyHappyData& record) const
    {
        showTimeToStart(head(), *record.end);
        ItemAmounts best;
        for (const DailyHappyData::Prize& prize : record.integralItems)
            if (prize.items.size() > PREVIEWED)
                best.assign(prize.items.rbegin(), prize.items.rbegin() + PREVIEWED);
        showRewards(the("Panel_preview"), best);
    }

    void initOpenViewData(const DailyHappyData& record) const
    {
        showTimeToEnd(head(), *record.end);
        showHeadFigure(head(), tr("LABEL_AND_VALUE", tr("CN2_25"), numberText(record.score)));
        showEach(the<TableView>("Panel_Progress"), record.list, showTask);
        std::vector<DailyHappyData::Prize> prizes = record.integralItems;
        std::ranges::stable_sort(prizes, {}, &DailyHappyData::Prize::integeral);
        the<TableView>("Table_tiers").show(int(prizes.size()), [prizes, &record](Node& row, int index) {
            showPrize(row, prizes[std::size_t(index)], record.score);
        });
    }
};

const KeepsDetails details({ACTIVITY_ID_DAILY_HAPPY}, readDetail<DailyHappyData>);
const ActivityPages pages({{.id = ACTIVITY_ID_DAILY_HAPPY, .make = makePage<highVeryDaySubcell>}});

} // namespace
} // namespace activity_pages
