// What the carnival and the week's contests share: a list of events, and the four chests of the chosen one.
#pragma once

#include "data/claim_state.hpp"
#include "data/config/activities.hpp"
#include "kit/screen.hpp"

namespace activities {

class EventBoard : public Screen
{
protected:
    struct Entry
    {
        ActivityId id;
        bool open = false;
    };
    struct Box
    {
        Box(std::int64_t points, const Json& status, const Json& rewards);

        std::int64_t need;
        ClaimState state;
        ItemAmounts items;
    };

    EventBoard();

    // Shows the first of them that is open; with `alsoClosed`, the first of all.
    void initPanel(std::vector<Entry> entries, bool alsoClosed = false);
    void updateInfo(ActivityId id, std::int64_t points, Millis left, std::vector<Box> boxes);
    void setBoxShow(ActivityId id, std::vector<Box> boxes);
    // The event whose chests are to be seen.
    [[nodiscard]] ActivityId shown() const { return shown_; }

    // Also when an event has ended.
    virtual void askForList() = 0;

private:
    [[nodiscard]] virtual Request detailOf(ActivityId id) const = 0;
    virtual void showDetail(ActivityId id, const Json& detail) = 0;
    // `place` counts from 0, by rising points.
    virtual void claim(ActivityId id, int place, std::int64_t need) = 0;

    void select(ActivityId id);
    void askForDetail(ActivityId id);

    std::vector<Entry> entries_;
    ActivityId selected_, awaited_, shown_;
    std::int64_t points_ = 0;
    Started ending_;
};

} // namespace activities
