#include "wheels/winners.hpp"

#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/tagged_name.hpp"
#include "game/rewards.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"

namespace wheels {
namespace {

constexpr Seconds SLIDING = 0.5s, RESTING = 0.75s;

class turnTabletenceCell : public Screen
{
public:
    explicit turnTabletenceCell(const ItemAmounts& results)
        : Screen("turnTabletenceCell", {.popIn = "msgBox"})
    {
        constexpr Seconds APART = 0.1s, GROWING = 0.4s, UNTIL_IT_CLOSES = 2s;
        Seconds start{0};
        for (const auto& [item, count] : results) {
            Node& cell = the("Panel_results").add(loadLayout("itemCell"));
            showItem(cell, item, count, ItemTap::Nothing);
            cell.setScale(0.01f);
            cell.run(act::sequence(act::delay(start += APART), act::scaleTo(GROWING, 1, ease::elasticOut)));
        }
        onClick("msgBox", [this] { close(); });
        after(UNTIL_IT_CLOSES, [this] {
            staying_.reset();
            setShown("Text_goOn", true);
        });
    }

private:
    Scoped staying_ = lock();
};

} // namespace

Feed::Feed(Node& holder, Setup setup)
    : nobody_(Form(holder).the<Node>("Text_nobody")), setup_(std::move(setup))
{
    setAnchor({0, 0});
    setSize(holder.size());
    int place = 0;
    while (NodePtr row = setup_.take())
        if (place < setup_.rows)
            addRow(std::move(row), place++);
}

void Feed::addNewRewarders()
{
    if (busy_ || held_)
        return;
    busy_ = true;
    run(act::sequence(act::delay(setup_.delay), act::call([this] { step(); })));
}

void Feed::hold(bool held)
{
    held_ = held;
    addNewRewarders();
}

void Feed::step()
{
    NodePtr row = held_ ? nullptr : setup_.take();
    busy_ = row != nullptr;
    if (!row)
        return;
    addRow(std::move(row), -1);
    const float height = rowHeight();
    for (const NodePtr& moved : children())
        if (moved->position().y < height / 2)
            moved->run(act::sequence(act::moveBy(SLIDING, {-height, -height}), act::removeSelf()));
        else
            moved->run(act::moveBy(SLIDING, {0, -height}));
    run(act::sequence(act::delay(SLIDING + RESTING), act::call([this] {
                          busy_ = false;
                          addNewRewarders();
                      })));
}

void Feed::addRow(NodePtr row, int place)
{
    nobody_.setVisible(false);
    Node& added = add(std::move(row));
    added.setAnchor({0, 0});
    added.setSize({size().width, rowHeight()});
    added.setPosition({0, size().height - float(place + 1) * rowHeight()});
}

// A name is plain text, whatever it holds.
NodePtr takeWinner(std::deque<Winner>& queue)
{
    if (queue.empty())
        return nullptr;
    const Winner& winner = queue.front();
    const ItemRow* const item = session().config.find(winner.itemId);
    NodePtr row = loadLayout("winnerRow");
    const Form form(*row);
    form.setText("Text_name", winner.name);
    form.setText("Text_prize", concat(item ? item->name : "?", " x ", numberText(winner.itemNumber)));
    if (item) // the colour of its cell, "cell-blue", as it reads on a dark ground
        form.the<Text>("Text_prize")
            .setColourName(concat("light-", split(getQuality(item->quality), '-').back()));
    queue.pop_front();
    return row;
}

NodePtr takeJackpotWinner(std::deque<JackpotWinner>& queue)
{
    if (queue.empty())
        return nullptr;
    const JackpotWinner& winner = queue.front();
    NodePtr row = loadLayout("jackpotRow");
    const Form form(*row);
    form.setShown("Text_allianceflag", winner.familyFlag != 0);
    if (session().config.find(Id<FlagRow>(winner.familyFlag)))
        form.setPicture("Text_allianceflag", concat("heraldry/flag-", winner.familyFlag));
    form.setText("Text_name", taggedName(winner.shorName, winner.name));
    if (winner.winTiem)
        form.setText("Text_time", timeAgo(Millis(*winner.winTiem)));
    form.setText("Text_cellnum", winner.winningSum);
    queue.pop_front();
    return row;
}

void showResults(const ItemAmounts& results)
{
    if (results.size() > 1)
        open<turnTabletenceCell>(results);
    else
        getItemAnim(results);
}

} // namespace wheels
