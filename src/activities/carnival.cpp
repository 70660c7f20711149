// The carnival: each day some events count points, which open chests and decide three rankings.
#include "activities/event_board.hpp"
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/rank_kinds.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/open/activities.hpp"
#include "game/rewards.hpp"
#include "kit/countdown.hpp"
#include "kit/range_rewards.hpp"
#include "kit/rank_table.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/time_text.hpp"
#include "net/msg/activities.hpp"
#include "net/msg/chat.hpp"

namespace activities {
namespace {

// Sent with PveweekallRank to tell the week's ranking from the overall one; the tab on
// Button_month asks for the latter.
constexpr int RANKS_OF_THE_WEEK = 1, RANKS_OF_ALL = 2;

// Where the values stand in an `item`.
struct Columns
{
    // Each number is an index into the array `item`, so both layouts must match the order in which
    // the server sends the values.
    std::size_t uid, name, level, alliance, points;
    bool hasPower = false; // in place of the alliance
};
// An item here reads uid, points, name, alliance, level.
constexpr Columns OF_AN_EVENT{.uid = 0, .name = 2, .level = 4, .alliance = 3, .points = 1};
// An item here reads name, level, power, points, uid; `alliance` points at the power, which
// ranksOf then reads as a number.
constexpr Columns OF_THE_CENTRES{
    .uid = 4, .name = 0, .level = 1, .alliance = 2, .points = 3, .hasPower = true};

// Shows either an event's three rankings, each asked for when its tab is chosen, or the ranking of
// the centres, which has no tabs and comes from another message.
class ActivityPveRankView : public TabbedScreen
{
public:
    explicit ActivityPveRankView(ActivityId id) : TabbedScreen("activityPveRankView", {.popIn = "bg_frame"})
    {
        setText("rank_not", tr("ACTIVITYPVERANKVIEW_NOTLIST"));
        if (id == ACTIVITY_ID_CITYLEVEL)
            askForCentres();
        else
            setTabs({tab("Button_activity1", msg::PvenowRank(id)),
                     tab("Button_week", msg::PveweekallRank(RANKS_OF_THE_WEEK)),
                     tab("Button_month", msg::PveweekallRank(RANKS_OF_ALL))});
    }

private:
    // Choosing a tab empties the table first, so the former tab's ranks don't stand under the new
    // one until the answer arrives. The answer then brings both the list and the time left.
    Tab tab(std::string button, Request request)
    {
        return {.button = std::move(button),
                .chosen = [this] { clear(); },
                .asks = std::move(request),
                .answered =
                    [this](const Content& c) {
                        showRanks(the("Panel_tableview"), ranksOf(c["list"], OF_AN_EVENT));
                        updateTime(Millis(c["countdown"].toInt()));
                    }};
    }

    // Uses the same window for the centres: hides the tabs and rewrites the column titles. The
    // handler is registered before the request goes out, so the answer finds it in place.
    void askForCentres()
    {
        clear();
        setShown("Panel_tabs", false);
        setText("alliance_title", tr("ACTIVITYPVERANKVIEW_CITY_TITLE"));
        setText("Text_25", tr("TID_ATTACK"));
        setText("Text_activityScore", tr("ACTIVITYPVERANKVIEW_CITY_LEVEL"));
        on(MsgCode::WORLD_RANK_LIST, [this](const Content& c) {
            // The message carries the kind of ranking it answers for; lists of another kind are
            // passed over.
            if (c["typeId"].toInt() == rankView::CITY_LEVEL)
                showCentres(ranksOf(c["list"], OF_THE_CENTRES));
        });
        send(msg::rankList(rankView::CITY_LEVEL));
    }

    // The player's own place goes into a line of its own, not into the table. It counts from 0, so
    // 0 is written as 1; a player outside the list gets no line.
    void showCentres(Ranks ranks)
    {
        setShown("Text_newmyRank", ranks.own.has_value());
        if (ranks.own)
            setText("Text_newmyRank", tr("ACTIVITYPVERANKVIEW_MYRANKING", concat(*ranks.own + 1)));
        // Only after the text above has used it: from here on the table is told of no own place
        // and no own row.
        ranks.own.reset();
        ranks.hasOwnRow = false;
        showRanks(the("Panel_tableview"), std::move(ranks));
    }

    void clear()
    {
        showRanks(the("Panel_tableview"), {.fill = {}, .hasOwnRow = false});
        setShown("Panel_nobody", false); // not known yet
        setShown("Text_rankInfo", false);
    }

    // Turns a list from the server into what showRanks needs. The fill function holds its own
    // `list` and `columns`, because it is handed on inside the result and runs after this call has
    // returned.
    static Ranks ranksOf(const Json& list, const Columns& columns)
    {
        Ranks ranks{.count = int(list.size()), .fill = [list, columns](const Form& row, int index) {
                        const Json item = list.at(std::size_t(index))["item"];
                        row.setText("Text_name", item.at(columns.name).toText());
                        row.setText("Text_level", item.at(columns.level).toInt());
                        row.setText("Text_point", item.at(columns.points).toInt());
                        const Json alliance = item.at(columns.alliance);
                        row.setText("Text_allice",
                                    columns.hasPower ? numberText(alliance.toInt()) : alliance.toText());
                    }};
        // `own` stays empty if the player isn't in the list.
        for (std::size_t index = 0; index < list.size(); ++index)
            if (PlayerId(list.at(index)["item"].at(columns.uid).toInt()) == session().user.lord.uid)
                ranks.own = int(index);
        return ranks;
    }

    // The line is visible only while time is left: a time of 0 hides it here, and the end of the
    // countdown hides it later.
    void updateTime(Millis time)
    {
        setShown("Text_rankInfo", time > 0ms);
        ::countDown(
            the<Node>("Text_rankInfo"),
            {.end = EndTime(session().device.clock, time),
             .then = [this] { setShown("Text_rankInfo", false); },
             .format = [](Millis left) { return tr("ACTIVITY_PVERANK_RANKINFO", formartSecTime(left)); }});
    }
};

// One request brings the rewards of all three tabs; after that, changing the tab only picks
// another list from the kept answer.
class ActivityPveRewardView : public TabbedScreen
{
public:
    explicit ActivityPveRewardView(ActivityId id)
        : TabbedScreen("activityPveRewardView", {.popIn = "bg", .backdropCloses = false})
    {
        // The second argument is the key of the tab's list in the answer.
        setTabs({tab("Button_daily", "current"), tab("Button_week", "week"), tab("Button_total", "finish")});
        // Both the answer and a tab call initlist, so the table gets filled whichever of the two
        // comes last.
        ask(msg::PveAllReward(id), [this](const Content& c) {
            rewards_ = c;
            initlist();
        });
    }

private:
    // `list` is kept as a view in the lambda and in list_, so it must point at text that outlives
    // the window, as the literals above do.
    Tab tab(std::string button, std::string_view list)
    {
        return {.button = std::move(button), .chosen = [this, list] {
                    list_ = list;
                    initlist();
                }};
    }

    void initlist() const
    {
        if (!rewards_.exists())
            return; // not known yet
        // Puts the ranges in order of their `index`, whatever order the server sends. Entries with
        // the same index are all kept, in the order they came: 2, 1, 2 becomes 1, 2, 2.
        std::multimap<std::int64_t, Json> sorted;
        for (const Json entry : rewards_[list_])
            sorted.emplace(entry["index"].toInt(), entry);
        std::vector<RangeReward> ranges;
        // `rankRange` holds two numbers, the bounds of the ranks that share this reward.
        for (const auto& [index, entry] : sorted)
            ranges.push_back({rankRange(entry["rankRange"].at(0).toInt(), entry["rankRange"].at(1).toInt()),
                              readItemAmounts(entry["rangeReward"])});
        showRangeRewards(the("Panel_table"), std::move(ranges));
    }

    // The whole answer, with the three lists under their keys; it doesn't exist until the answer
    // has come.
    Json rewards_;
    std::string_view list_;
};

// Supplies the requests and reads the answers; the board decides which event is selected and when
// to ask.
class ActivityPveView : public EventBoard
{
public:
    ActivityPveView()
    {
        setText("Text_empty", tr("ACTIVITIES_NONE_TODAY"));
        // shown() is read at the tap, so the window opens for the event whose chests are visible,
        // not for one that is still being waited for.
        onClick("Button_rank", [this] { openChild<ActivityPveRankView>(shown()); });
        onClick("Button_reward", [this] { openChild<ActivityPveRewardView>(shown()); });
        // Named with its class because a virtual call in a constructor doesn't go further down
        // than this class.
        ActivityPveView::askForList();
    }

private:
    void askForList() override
    {
        // Today's events are open and come first; the next ones are listed after them as closed.
        ask(msg::InitPveInfo(), [this](const Content& c) {
            std::vector<Entry> entries;
            for (const Json event : c["today"])
                entries.push_back({ActivityId(event["id"].toInt()), true});
            for (const Json event : c["next"])
                entries.push_back({ActivityId(event["id"].toInt()), false});
            initPanel(std::move(entries));
        });
    }

    [[nodiscard]] Request detailOf(ActivityId id) const override { return msg::InitPveAllData(id); }

    // Reads the answers to both detailOf and claim, so the two must have the same fields.
    void showDetail(ActivityId id, const Json& detail) override
    {
        std::vector<Box> boxes;
        for (const Json stage : detail["list"])
            boxes.emplace_back(stage["key"].toInt(), stage["status"], stage["items"]);
        updateInfo(id, detail["nm"].toInt(), Millis(detail["countDown"].toInt()), std::move(boxes));
    }

    // The server is told the points of the chest, not its place. Its answer is a full detail,
    // which redraws points and chests; updateInfo drops it if the player has chosen another event
    // meanwhile.
    void claim(ActivityId id, int, std::int64_t need) override
    {
        ask(msg::PveRewardData(id, need), [this, id](const Content& c) { showDetail(id, c); });
    }
};

void showContents(Session&, const Content& chest)
{
    getItemAnim(readItemAmounts(chest["items"]));
}
// Registered outside the window, so the items are shown whether or not it is still open.
const Handles chests({{MsgCode::PVE_REWARDDATA, showContents}});

// Opens the ranking of the centres for other parts of the game; this id takes the branch without
// tabs.
const Provides centres(openCityLevelRanks, [] { open<ActivityPveRankView>(ACTIVITY_ID_CITYLEVEL); });

const DisplayButtons button({{.name = "activityPveBtn",
                              .place = DisplayPlace::Activities,
                              .order = 50,
                              .scenes = IN_CITY,
                              .icon = "trial",
                              .caption = "IMG_CITY_CAMIVAL"_key,
                              .feature = OpenButtonID_Pve,
                              .open = [] { openOnce<ActivityPveView>(); }}});

} // namespace
} // namespace activities
