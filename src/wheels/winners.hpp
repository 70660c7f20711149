// What the wheels show of who has won what.
#pragma once

#include "engine/scene/node.hpp"
#include "model/activity_records.hpp"

namespace wheels {

// The latest winners, the newest on top. It fills its parent, whose "Text_nobody" shows while there is none.
class Feed : public Node
{
public:
    struct Setup
    {
        int rows;
        Seconds delay;                 // before each step
        std::function<NodePtr()> take; // the row of the oldest winner who waits, or none
    };
    // Those who wait fill it from the top; who has no room is dropped.
    Feed(Node& holder, Setup setup);

    // Brings in those who wait, one after the other.
    void addNewRewarders();
    // While a wheel is to stop, the player's own prize would give its result away.
    void hold(bool held);

private:
    void step();
    void addRow(NodePtr row, int place);
    [[nodiscard]] float rowHeight() const { return size().height / float(setup_.rows); }

    Node& nobody_;
    const Setup setup_;
    bool busy_ = false, held_ = false;
};

// Each takes the first of the queue.
[[nodiscard]] NodePtr takeWinner(std::deque<Winner>& queue);
[[nodiscard]] NodePtr takeJackpotWinner(std::deque<JackpotWinner>& queue);

// What one spin has brought, or ten.
void showResults(const ItemAmounts& results);

} // namespace wheels
