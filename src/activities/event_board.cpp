/*
 * Runs a list of events and the panel of the chosen one. initPanel takes the list and selects an
 * event, select asks for its detail, and the subclass hands the answer to updateInfo, which draws
 * the head, the points and the chests. selected_ is the event the player wants, awaited_ the one
 * asked for and shown_ the one on the panel; they can differ while an answer is under way. When
 * the shown event's time runs out, the list is asked for again.
 */
#include "activities/event_board.hpp"

#include "activities/tile.hpp"
#include "data/item_amounts.hpp"
#include "engine/ui/lists.hpp"
#include "kit/activity_head.hpp"
#include "kit/activity_list.hpp"
#include "kit/milestone_bar.hpp"
#include "kit/motion.hpp"
#include "model/activity_records.hpp"

namespace activities {

EventBoard::Box::Box(std::int64_t points, const Json& status, const Json& rewards)
    : need(points), state(claimStateOf(status.toInt(-1))), items(readItemAmounts(rewards))
{}

EventBoard::EventBoard() : Screen("activityPveView", {.popIn = "Image_bg"})
{
    setShown("Panel_event", false);
    wobble(the<Node>("Image_gift"));
    // A closed event's tile is only brought into view; tapping the selected one again sends
    // nothing.
    the<TableView>("Table_activities").onTap([this](int place) {
        const Entry& entry = entries_[std::size_t(place)];
        revealTile(the<TableView>("Table_activities"), place);
        if (entry.open && entry.id != selected_)
            select(entry.id);
    });
}

void EventBoard::initPanel(std::vector<Entry> entries, bool alsoClosed)
{
    entries_ = std::move(entries);
    // Events without a row in the config are dropped, because updateInfo looks the row up without
    // a check.
    std::erase_if(entries_, [](const Entry& entry) { return !session().config.find(entry.id); });
    selected_ = {};
    the<TableView>("Table_activities").show(int(entries_.size()), [this](Node& tile, int place) {
        const Entry& entry = entries_[std::size_t(place)];
        showTile(tile, entry.id, {.selected = entry.id == selected_, .closed = !entry.open});
    });
    const auto first =
        std::ranges::find_if(entries_, [alsoClosed](const Entry& entry) { return entry.open || alsoClosed; });
    setShown("Panel_empty", first == entries_.end());
    if (first != entries_.end())
        select(first->id);
    else
        setShown("Panel_event", false);
}

// While another answer is awaited, this only notes the wish; askForDetail acts on it when that
// request ends.
void EventBoard::select(ActivityId id)
{
    selected_ = id;
    the<TableView>("Table_activities").refresh();
    if (id && !awaited_)
        askForDetail(id);
}

// An answer doesn't say whose it is, so one is awaited at a time. The chests belong to the former event until
// then, and take no taps.
void EventBoard::askForDetail(ActivityId id)
{
    awaited_ = id;
    const auto answered = [this, id](const Content& detail) {
        if (id == selected_)
            showDetail(id, detail);
    };
    // Tap A, then B before A's answer: A's detail is ignored, and B is asked for here. awaited_
    // must be cleared first, or select wouldn't ask. If the request failed, the selection goes
    // back to the event whose chests are still shown.
    const auto ended = [this, id](Outcome outcome) {
        awaited_ = {};
        if (id != selected_)
            return select(selected_);
        if (outcome == Outcome::Answered)
            return;
        selected_ = shown_;
        the<TableView>("Table_activities").refresh();
    };
    ask(detailOf(id), answered, {.locks = "Panel_event", .wheelOver = this, .ended = ended});
}

void EventBoard::updateInfo(ActivityId id, std::int64_t points, Millis left, std::vector<Box> boxes)
{
    if (id != selected_)
        return;
    const ActivityRow& row = session().config[id];
    // Set before setBoxShow, which ignores chests of any event but the shown one.
    shown_ = id;
    points_ = points;
    setShown("Panel_event", true);
    showActivityHead(the("Panel_head"), row.banner, row.name, row.desc);
    showTimeToEnd(the("Panel_head"), EndTime(session().device.clock, left));
    setText("Text_Point", points);
    setBoxShow(id, std::move(boxes));
    // Asks a second after the end: with 90 s left, after 91 s. With no time left no timer starts,
    // so an ended event that is still listed doesn't cause request after request.
    ending_ = left > 0ms ? after(left + 1s, [this] { askForList(); }) : Started();
}

void EventBoard::setBoxShow(ActivityId id, std::vector<Box> boxes)
{
    if (id != shown_)
        return;
    std::ranges::stable_sort(boxes, {}, &Box::need);
    std::vector<Milestone> milestones;
    // `place` is the number of milestones before this one is added: chests for 30, 10 and 20
    // points get places 2, 0 and 1.
    for (const Box& box : boxes)
        milestones.push_back(
            {box.need, box.items, box.state,
             [this, id, place = int(milestones.size()), need = box.need] { claim(id, place, need); }});
    showMilestones(the("Image_process"), points_, milestones);
}

} // namespace activities
