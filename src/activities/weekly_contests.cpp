// The contests of the week, with their ranking and its rewards. Only the gallery leads here.
#include "activities/event_board.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/range_rewards.hpp"
#include "kit/rank_table.hpp"
#include "kit/tips.hpp"
#include "net/msg/activities.hpp"

namespace activities {
namespace {

constexpr ActivityId FIRST_RANKED{36}, LAST_RANKED{38};
constexpr int LAST_PLACE_TOLD = 300;

class PvpActivityRankView : public Screen
{
public:
    explicit PvpActivityRankView(const Json& reply)
        : Screen("PvPActivityRankView", {.popIn = "bg", .backdropCloses = false})
    {
        for (const Json entry : reply["rank"]["list"])
            curRank_.push_back(
                {entry["item"].at(0).toInt(), entry["item"].at(1).toInt(), entry["item"].at(2).toText()});
        std::ranges::stable_sort(curRank_, std::greater(), &Row::sc);
        const std::optional<int> own = reply.has("ownRank")
                                           ? findOwn(curRank_, &Row::uid, reply["ownRank"].at(0).toInt())
                                           : std::nullopt;
        setText("Text_myrank", own && *own < LAST_PLACE_TOLD
                                   ? tr("ACTIVITYPVERANKVIEW_MYRANKING", concat(*own + 1))
                                   : tr("ACTIVITYPVERANKVIEW_NOTLIST"));
        const auto fill = [this](const Form& row, int index) {
            row.setText("Text_name", curRank_[std::size_t(index)].name);
            row.setText("Text_figure", curRank_[std::size_t(index)].sc);
        };
        showRanks(the("Panel_tableview"), {.count = int(curRank_.size()), .fill = fill, .hasOwnRow = false});
    }

private:
    struct Row
    {
        std::int64_t uid;
        std::int64_t sc; // his points
        std::string name;
    };
    std::vector<Row> curRank_;
};

class PvpActivityRewardView : public Screen
{
public:
    explicit PvpActivityRewardView(const Json& rankList)
        : Screen("PvpActivityRewardView", {.popIn = "bg", .backdropCloses = false})
    {
        std::vector<RangeReward> ranges;
        for (const Json entry : rankList)
            ranges.push_back({entry["rank"].toText(), readItemAmounts(entry["rankReward"])});
        showRangeRewards(the("Panel_table"), std::move(ranges));
    }
};

class ActivityPvpWeekView : public EventBoard
{
public:
    ActivityPvpWeekView()
    {
        setText("Text_title", tr("ACTIVITYPVPWEEKVIEW_TITLE"));
        onClick("Button_rank", [this] { askForRanks(); });
        onClick("Button_reward", [this] { openChild<PvpActivityRewardView>(rankRewerd_); });
        ActivityPvpWeekView::askForList();
    }

    // The open ones first, and of those the later ones. The first is shown even if it isn't open.
    void showList(const Json& list)
    {
        std::vector<Entry> entries;
        for (const Json entry : list)
            entries.push_back({ActivityId(entry["id"].toInt()), entry["state"].toInt() > 0});
        std::ranges::sort(entries, std::greater(),
                          [](const Entry& entry) { return std::pair(entry.open, entry.id); });
        initPanel(std::move(entries), true);
    }

    void showDetail(ActivityId id, const Json& detail) override
    {
        const bool ranked = id >= FIRST_RANKED && id <= LAST_RANKED;
        rankRewerd_ = ranked ? detail["rankList"] : Json();
        setShown("Button_rank", ranked);
        setShown("Button_reward", ranked);
        updateInfo(id, detail["consume"].toInt(), Millis(detail["countDown"].toInt()), boxesOf(detail));
    }

private:
    static std::vector<Box> boxesOf(const Json& detail)
    {
        std::vector<Box> boxes;
        for (const Json box : detail["list"])
            boxes.emplace_back(box["needConsume"].toInt(), box["status"], box["reward"]);
        return boxes;
    }

    void askForList() override
    {
        ask(msg::InitPvPWeekActInfo(), [this](const Content& c) { showList(c["list"]); });
    }

    [[nodiscard]] Request detailOf(ActivityId id) const override { return msg::InitPvPWeekActAllData(id); }

    void claim(ActivityId id, int place, std::int64_t) override
    {
        ask(msg::PvPRewardData(id, place), [this, id](const Content& c) { setBoxShow(id, boxesOf(c)); });
    }

    void askForRanks()
    {
        ask(msg::PvPWeekActnowRank(shown()), [this](const Content& c) {
            if (c["rank"]["list"].size() == 0)
                showTips(tr("ACTIVITYPVPWEEKVIEW_NO_RANK"));
            else
                openChild<PvpActivityRankView>(c);
        });
    }

    Json rankRewerd_;
};

// --- For the gallery ---

Json sampleDetail()
{
    return *Json::parse(R"({"consume": 5200, "countDown": 273600000, "list": [
        {"needConsume": 1000, "status": 0, "reward": "[[1103,2],[1203,2]]"},
        {"needConsume": 4000, "status": 1, "reward": "[[1104,2],[1213,4]]"},
        {"needConsume": 10000, "status": 2, "reward": "[[1105,2],[1234,1]]"},
        {"needConsume": 25000, "status": 2, "reward": "[[1106,2],[9008,300]]"}], "rankList": [
        {"rank": "1", "rankReward": [[9008,1000],[1107,2],[2019,3]]},
        {"rank": "2-3", "rankReward": [[9008,500],[1106,2],[2019,2]]},
        {"rank": "4-10", "rankReward": [[9008,200],[1105,2]]},
        {"rank": "11-50", "rankReward": [[9008,50],[1104,2]]}]})");
}

void openSample()
{
    auto& view = open<ActivityPvpWeekView>();
    view.showList(*Json::parse(R"([{"id": 33, "state": 1}, {"id": 34, "state": 0}, {"id": 35, "state": 0},
        {"id": 36, "state": 1}, {"id": 37, "state": 0}, {"id": 38, "state": 0}])"));
    view.showDetail(FIRST_RANKED, sampleDetail());
}

void openSampleRanks()
{
    open<PvpActivityRankView>(*Json::parse(R"({"ownRank": [4, 5200, "Aldith"], "rank": {"list": [
        {"item": [1, 31400, "Bertha"]}, {"item": [2, 27950, "Corwin"]}, {"item": [3, 9800, "Isolde"]},
        {"item": [4, 5200, "Aldith"]}, {"item": [5, 4100, "Godric"]}, {"item": [6, 900, "Maud"]}]}})"));
}

const GalleryEntry contests("Weekly contests", openSample);
const GalleryEntry ranks("Contests: ranking", openSampleRanks);
const GalleryEntry rewards("Contests: rewards",
                           [] { open<PvpActivityRewardView>(sampleDetail()["rankList"]); });

} // namespace
} // namespace activities
