// A ranking: medals for the first three, and the player's own row always in sight below the others. A tap on
// that one scrolls to its place, where a frame blinks.
//
//     <use layout="rankTable" name="Panel_ranks" columns="lordRankColumns" top="40" bottom="0"/>
//
//     showRanks(the("Panel_ranks"), {.count = int(lords.size()),
//                                    .fill = [this](const Form& row, int i) {
//                                        row.setText("Text_name", lords[i].name);
//                                        row.setText("Text_figure", lords[i].power);
//                                    },
//                                    .own = findOwn(lords, &Lord::uid, user.lord.uid)});
//
// `columns` is a layout of yours with all that follows the place. Without it, a row has Text_name and
// Text_figure.
#pragma once

#include "kit/form.hpp"

#include <algorithm>

struct Ranks
{
    int count = 0;                                        // how many rows are shown; the first has rank 1
    std::function<void(const Form& row, int index)> fill; // also fills the own row
    std::optional<int> own{};                             // its index, which may lie behind those shown
    bool hasOwnRow = true;                   // false where the player can't be ranked: it isn't missed either
    std::function<void(int index)> tapped{}; // a row, but no button in it
    bool isAnother = false;                  // than the one before: it begins at its top
};

void showRanks(Node& rankTable, Ranks ranks);
// Scrolls to that row and lets a frame blink around it.
void pointAtRank(Node& rankTable, int index);

// --- rankPlace, for lists of your own: a medal for the first three, and the number ---
void showPlace(Node& place, int rank);

// Where `key` of a row is `own`: findOwn(lords, &Lord::uid, user.lord.uid).
template<class Rows, class Key, class Value>
[[nodiscard]] std::optional<int> findOwn(const Rows& rows, Key key, const Value& own)
{
    const auto found = std::ranges::find(rows, own, key);
    return found == std::ranges::end(rows) ? std::nullopt
                                           : std::optional(int(found - std::ranges::begin(rows)));
}
