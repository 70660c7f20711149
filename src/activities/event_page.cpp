// The page of the events that only tell what can be won. Their rewards come by mail.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/rich_markup.hpp"
#include "kit/tier_list.hpp"
#include "model/items.hpp"

namespace activities {
namespace {

// Marks an answer that names no time; 0 can't serve, as it is a valid time left.
constexpr std::int64_t NO_END = -1;
// Indexed by the day counted from 0; showDays writes a plain number for days beyond the last text.
constexpr std::string_view DAYS[]{
    "EVENTACTIVITYLAYER_ACTION_ONEDAY"_key,   "EVENTACTIVITYLAYER_ACTION_TWODAY"_key,
    "EVENTACTIVITYLAYER_ACTION_THREEDAY"_key, "EVENTACTIVITYLAYER_ACTION_FOURDAY"_key,
    "EVENTACTIVITYLAYER_ACTION_FIVEDAY"_key,  "EVENTACTIVITYLAYER_ACTION_SIXDAY"_key,
    "EVENTACTIVITYLAYER_ACTION_SEVENDAY"_key, "EVENTACTIVITYLAYER_ACTION_EIGHTDAY"_key};

struct EventDetail : ActivityDetail
{
    // An answer without `open` counts as an event under way.
    EventDetail(const Json& c, const Clock& clock) : open(c["open"].toInt(ACTIVITY_OPEN_STATE_OPENING))
    {
        // Either field is read as milliseconds left from now, `endTime` too, and that one wins if
        // both are there. Without either, `end` stays unset and the head shows no countdown.
        const std::int64_t left = c[c.has("endTime") ? "endTime" : "countDown"].toInt(NO_END);
        if (left != NO_END)
            end = EndTime(clock, Millis(left));
    }

    std::int64_t open;
};

// One page for five events: the id of the activity decides which part of the layout is filled, and
// events without a case of their own show the rich text of their config row.
class EventActivityLayer : public ActivityPage
{
public:
    explicit EventActivityLayer(const PageSetup& setup) : ActivityPage("EventActivityLayer", setup)
    {
        const ActivityRow& row = activity();
        setShown("Image_Reward", row.id == ACTIVITY_ID_LEVELING_ACTIVITIES);
        // This event is drawn from the config alone. It must return before detail() is used,
        // because `details` below keeps none for it.
        if (row.id == ACTIVITY_ID_CONSUMPTION) {
            showActivityHead(head(), row.banner, row.name, tr("ACTIVITY_ID_CONSUMPTION_TITLE"));
            showLines(row.desc);
            return;
        }
        showTime(detail<EventDetail>());
        if (row.id == ACTIVITY_ID_LEVELING_ACTIVITIES)
            showRewards(the("Panel_Reward"), knownOf(readItemAmounts(detail().content["reward"])));
        else if (row.id == ACTIVITY_ID_EIGHTREWARDS)
            showDays(detail().content["reward"]);
        else
            showRichText(row.richTest);
    }

private:
    // The state goes before the time: an ended event shows no countdown even if it has an `end`.
    // For an event still to open, `end` is the moment it starts.
    void showTime(const EventDetail& event) const
    {
        if (event.open == ACTIVITY_OPEN_STATE_ENDED)
            showHeadState(head(), tr("EVENTACTIVITYLAYER_ACTION_ENDED"));
        else if (event.end && event.open == ACTIVITY_OPEN_STATE_WILL_OPEN)
            showTimeToStart(head(), *event.end);
        else if (event.end)
            showTimeToEnd(head(), *event.end);
    }

    void showRichText(std::string_view markup) const
    {
        setShown("Node_middle", true);
        the<RichText>("Text_rich").show(richRuns(parseRichText(markup)));
    }

    // An empty piece ends them.
    void showLines(std::string_view text) const
    {
        // The pieces are cut at each bar, and everything from the first empty one on is dropped:
        // "a|b||c" shows a and b. Without an empty piece, find returns the end and nothing is
        // erased.
        std::vector<std::string_view> lines = split(text, '|');
        lines.erase(std::ranges::find(lines, std::string_view()), lines.end());
        setShown("Panel_rTitle", true);
        showEach(the<ListView>("Text_28"), lines,
                 [](const Form& row, std::string_view line) { row.setText("Text_line", line); });
    }

    // Each element of `reward` is one day's list of items, in order of the days.
    void showDays(const Json& reward) const
    {
        std::vector<ItemAmounts> days;
        for (const Json day : reward)
            days.push_back(knownOf(readItemAmounts(day)));
        setShown("Image_50_0", true);
        // The function takes its own copy of `days`, since the table may call it for a row after
        // showDays has returned.
        the<TableView>("Table_days").show(int(days.size()), [days](Node& node, int index) {
            const auto day = std::size_t(index);
            const Form row(node);
            // The chests are always drawn as not yet reached, as this page has no state for single
            // days and nothing to claim.
            row.setPicture("Image_chest", chestPicture(index, int(days.size()), ClaimState::BelowTarget));
            // Index 0 gets the first text of DAYS; index 8 is past the last and shows as 9.
            row.setText("Text_day", day < std::size(DAYS) ? tr(DAYS[day]) : concat(index + 1));
            showRewardStrip(row.the("Panel_3"), days[day]);
        });
    }
};

// An event whose page calls detail() has to be listed here as well as in `pages`.
const KeepsDetails details({ACTIVITY_ID_LEVELING_ACTIVITIES, ACTIVITY_ID_DAILY_LIMIT,
                            ACTIVITY_ID_LEAGUE_HEGEMONY, ACTIVITY_ID_EIGHTREWARDS},
                           readDetail<EventDetail>);
const ActivityPages pages({{.id = ACTIVITY_ID_LEVELING_ACTIVITIES, .make = makePage<EventActivityLayer>},
                           {.id = ACTIVITY_ID_DAILY_LIMIT, .make = makePage<EventActivityLayer>},
                           {.id = ACTIVITY_ID_LEAGUE_HEGEMONY, .make = makePage<EventActivityLayer>},
                           {.id = ACTIVITY_ID_CONSUMPTION, .make = makePage<EventActivityLayer>},
                           {.id = ACTIVITY_ID_EIGHTREWARDS, .make = makePage<EventActivityLayer>}});

} // namespace
} // namespace activities
