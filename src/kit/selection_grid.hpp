// Cells of which one is selected: the bag, the heroes, a book's pages. The selection belongs to a thing and
// not to a place, so it stays where it is while the list changes; when that thing is gone, the first one is
// selected.
//
//     <table name="Table_bag" columns="4" gap="12" pad="8">
//       <use layout="itemCell"/>
//       <panel role="marker" style="selected" z="-1"/>
//     </table>
//
//     SelectionGrid<StackId> bag_{the<TableView>("Table_bag"),
//                                 {.fill = [this](Node& cell, StackId stack) { showStack(cell, stack); },
//                                  .selected = [this](std::optional<StackId> stack) { showDetail(stack); },
//                                  .leastSlots = 16}};
//     keepFresh([this] { bag_.show(sortedStacks()); });
//
// It is a member of its screen. Item cells in it are filled with ItemTap::Nothing, so that a tap selects
// them.
#pragma once

#include "engine/ui/lists.hpp"
#include "kit/pieces.hpp"

#include <algorithm>

template<class Thing>
struct GridSetup
{
    std::function<void(Node& cell, Thing)> fill;
    // After a tap, select() and every show(): the details are as fresh as the cells. Nothing for no things.
    std::function<void(std::optional<Thing>)> selected{};
    int leastSlots = 0; // empty slots follow the things up to this number
    void (*fillEmpty)(Node& cell) = showNoItem;
};

template<std::equality_comparable Thing>
class SelectionGrid
{
public:
    SelectionGrid(TableView& table, GridSetup<Thing> setup) : table_(table), setup_(std::move(setup))
    {
        table_.onTap([this](int index) {
            if (index < count())
                selectAt(index);
        });
    }
    SelectionGrid(const SelectionGrid&) = delete;
    SelectionGrid& operator=(const SelectionGrid&) = delete;

    // As often as anything changes; the grid stays scrolled as it is while the selected thing is there.
    void show(std::vector<Thing> things)
    {
        const std::optional<Thing> before = selection();
        things_ = std::move(things);
        const int kept = before ? indexOf(*before) : -1;
        table_.show(std::max(count(), setup_.leastSlots), [this](Node& cell, int index) {
            index < count() ? setup_.fill(cell, things_[std::size_t(index)]) : setup_.fillEmpty(cell);
        });
        if (before && kept < 0)
            table_.scrollToStart(); // else the player would use what he doesn't see
        selectAt(things_.empty() ? -1 : std::max(0, kept));
    }
    // Another list altogether, as that of another tab: from the top, with its first thing selected.
    void showAnew(std::vector<Thing> things)
    {
        table_.mark(-1);
        show(std::move(things));
        table_.scrollToStart();
    }

    [[nodiscard]] std::optional<Thing> selection() const
    {
        return table_.marked() < 0 ? std::nullopt : std::optional(things_[std::size_t(table_.marked())]);
    }
    // Both do nothing for a thing that isn't listed. Selecting brings it into view too.
    void select(const Thing& thing)
    {
        scrollTo(thing);
        if (const int index = indexOf(thing); index >= 0)
            selectAt(index);
    }
    void scrollTo(const Thing& thing, Seconds time = Seconds(0))
    {
        if (const int index = indexOf(thing); index >= 0)
            table_.scrollToCell(index, time);
    }
    // To point at; nullptr while it can't be seen.
    [[nodiscard]] Node* cellOf(const Thing& thing) const { return table_.cellAt(indexOf(thing)); }

private:
    [[nodiscard]] int count() const { return int(things_.size()); }
    [[nodiscard]] int indexOf(const Thing& thing) const
    {
        const auto found = std::ranges::find(things_, thing);
        return found == things_.end() ? -1 : int(found - things_.begin());
    }
    void selectAt(int index)
    {
        table_.mark(index);
        if (setup_.selected)
            setup_.selected(selection());
    }

    TableView& table_;
    const GridSetup<Thing> setup_;
    std::vector<Thing> things_;
};
